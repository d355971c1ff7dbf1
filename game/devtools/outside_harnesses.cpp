// Harnesses for what leads out of the game: reminders and the page of other games.
#include "engine/core/log.h"
#include "engine/io/input.h"
#include "game/config/game_constants.h"
#include "game/devtools/test_scenes.h"
#include "game/outside/cross_promotion.h"
#include "game/outside/notification.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace devtools {
namespace {

// Everything becomes ready after the same time.
class TestInfo : public services::DefaultInfo {
public:
    // Starts at 0, so until Insert is pressed everything is due at once.
    int seconds = 0;
    std::int64_t StaminaIsFullAt() override { return Soon(); }
    std::int64_t NextDayAt() override { return Soon(); }
    std::int64_t VendorShopIsRefreshedAt() override { return Soon(); }
    std::int64_t VodPointIsFullAt() override { return Soon(); }
    // A whole day shrinks to the same span: after two presses of Insert it lasts 10 seconds, or
    // 10000 milliseconds.
    std::int64_t DayInMillis() override { return 1000 * seconds; }
    int UnspentSkillPoints() override { return 3; }
    void SaveListOfNotificationIds(const std::vector<int>& ids) override { Log("{} reminders posted", ids.size()); }

private:
    // Counted from the moment of the call, so the due time moves on with the clock until a
    // reminder is set from it.
    std::int64_t Soon() { return CurrentTimeInMillis() + 1000 * seconds; }
};

// Plays through leaving and coming back without closing the game. The delay lives in the TestInfo
// that the notification service was given, so a new value counts from the next time the service
// asks for it.
class ReminderHarness : public Component {
    RECORD(ReminderHarness, Component)

protected:
    void OnFrame() override {
        // The sum is logged after the addition: the first press shows 5, the second 10.
        if (Input::Pressed("Insert")) Log("ready in {} seconds", info->seconds += 5);
        if (Input::Pressed("End")) reminders->End();
        if (Input::Pressed("Home")) reminders->Start();
    }

private:
    // Must stay declared above `reminders`: members are initialised in the order of declaration,
    // and the service is built from this object.
    Ref<TestInfo> info = Make<TestInfo>();
    Ref<services::Notification> reminders = Make<services::DefaultNotification>(info);
};

// Logs what the promotion page reports, so that its errors, rewards, clicks, opening and closing
// can be followed in the log. The listeners are added in OnCreate, before a key press can open the
// page.
class PromotionHarness : public Component {
    RECORD(PromotionHarness, Component)
    using Promotion = crosspromotion::CrossPromotion;

protected:
    void OnCreate() override {
        using crosspromotion::CrossPromotionItemConfig;
        ui_services::Utils::GetCamera(ui_services::PopupCamera::UI_4);  // for the page
        Promotion::errorAction.Add(this, [](crosspromotion::Error error, const std::string& message) {
            Log("{}: {}", ToText(error), message);
        });
        Promotion::rewardAction.Add(this, [](const std::string& type, int value) { Log("{} {}", type, value); });
        Promotion::interact.Add(this, [](crosspromotion::Interact what, const Ref<CrossPromotionItemConfig>& game) {
            // An interaction may come without a game, and is then logged with an empty name.
            Log("{} {}", ToText(what), game ? game->name : "");
        });
        Promotion::onOpen.Add(this, [] { Log("Open"); });
        Promotion::onClose.Add(this, [] { Log("Close"); });
    }
    void OnFrame() override {
        if (Input::Pressed("Insert"))
            Promotion::Show(config::GetConfig<config::GameConfigConstant>()->config.crossPromotionUrl);
    }
};

// Both components are registered here, and the tools below name them as the harness to run.
const Registered<ReminderHarness, PromotionHarness> registered;

// The texts only describe the keys; the keys themselves are read in OnFrame, so a change must be
// made in both places.
const DevTool reminders("Outside: reminders", RunHarness<ReminderHarness>({{"Insert", "Five seconds more"},
                                                                           {"End", "The player leaves"},
                                                                           {"Home", "He is back"}}));
const DevTool promotion("Outside: other games", RunHarness<PromotionHarness>({{"Insert", "Show the page"}}));

}
}
