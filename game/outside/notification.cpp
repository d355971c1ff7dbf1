/*
 * Posts reminders on the device when the game is paused or left, and takes them back when it
 * starts or resumes. The times come from an info object, which reads the hero and the clock; the
 * texts come from the localization, and a subclass does the posting. The ids of what was posted
 * are gathered during one round and stored with the player's data at its end. The command at the
 * bottom chooses the subclass and ties the first instance to the events of the application.
 */
#include "game/outside/notification.h"
#include "engine/core/log.h"
#include "engine/io/preferences.h"
#include "engine/io/reminders.h"
#include "game/app/application_handler.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/app/time_utils.h"
#include "game/doors/feature_unlock.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/skill_data_utils.h"
#include "game/records/preference_store.h"
#include "game/records/user_data.h"
#include "game/shop/vendor/vendor_goods.h"

namespace services {

using app::LocalizationText;
using app::Service;
using player_data::CurrentHero;
using player_data::UserData;

static constexpr int fewSkillPoints = 2;  // not worth a reminder

// While the game is in use no reminder should be waiting, so starting means clearing.
void Notification::Start() {
    Log("Notification Start");
    Clear();
}

void Notification::Clear() {
    Guard([this] {
        PerformClearNotifications(idsOfNotificationInUsed);
        // The ids are forgotten only after the clearing went through; if it throws, they stay.
        // DefaultNotification ignores them and cancels everything, which also covers reminders of
        // an earlier run.
        idsOfNotificationInUsed.clear();
    });
}

// A pause may be followed by the end of the game, so what the pause has posted is taken back first.
void Notification::End() {
    // Leaves before the clearing as well, so a disabled instance neither posts nor takes back
    // anything here.
    if (disabled) return Log("Notification End Disabled");
    Log("Notification End");
    Clear();
    Guard([this] { SendAt(info->StaminaIsFullAt(), "CORE_LOOP__FULL_STAMINA"); });
    Guard([this] { SendAt(info->NextDayAt(), "CORE_LOOP__DAILY_GIFT", info->DayInMillis()); });
    Guard([this] {
        // Two points or fewer stay silent; three are the first that count.
        if (info->UnspentSkillPoints() <= fewSkillPoints) return;
        // Counted from now, not from the change of day, so it comes a full day after the game was
        // left.
        Send(info->DayInMillis(), "CORE_LOOP__UNUSED_SKILL_POINTS", info->DayInMillis());
    });
    Guard([this] { SendAt(info->VendorShopIsRefreshedAt(), "SHOP_AND_IAP__REFRESHED_VENDOR_SHOP"); });
    Guard([this] { SendAt(info->VodPointIsFullAt(), "SHOP_AND_IAP__FULL_VIDEO_POINT"); });
    Guard([this] { SendAt(info->NextDayAt(), "FEATURE__DAILY_QUEST", info->DayInMillis()); });
    // Comes last, when every reminder of this round has added its id.
    info->SaveListOfNotificationIds(idsOfNotificationInUsed);
}

// Turns a point in time into a wait. With the clock at 1,000,000 a time of 1,060,000 is posted
// with a delay of 60,000 milliseconds; one that is now or past gives 0 or less and posts nothing.
void Notification::SendAt(std::int64_t time, const char* name, std::int64_t period) {
    const std::int64_t delay = time - info->CurrentTimeInMillis();
    if (delay > 0) Send(delay, name, period);
}

// The name is the middle of two text keys: "CORE_LOOP__FULL_STAMINA" needs
// "NOTIFICATION__CORE_LOOP__FULL_STAMINA_TITLE" and the same with "_MESSAGE". A new reminder needs
// both.
void Notification::Send(std::int64_t delay, const char* name, std::int64_t period) {
    const std::string title = LocalizationText::GetString(fmt::format("NOTIFICATION__{}_TITLE", name));
    const std::string message = LocalizationText::GetString(fmt::format("NOTIFICATION__{}_MESSAGE", name));
    // A period of 0 stands for a reminder that comes once.
    idsOfNotificationInUsed.push_back(period ? PerformSendRepeatingNotification(delay, period, title, message)
                                             : PerformSendNotification(delay, title, message));
}

// ---- The game's own times

std::int64_t DefaultInfo::CurrentTimeInMillis() { return 1000 * std::int64_t(app::TimeUtils::CurrentTimeInSecond()); }
std::int64_t DefaultInfo::StaminaIsFullAt() {
    return In(CurrentHero() ? CurrentHero()->stamina.GetTimeToRecoveryFull() : 0);
}
std::int64_t DefaultInfo::NextDayAt() { return In(app::TimeUtils::TimeToNextDayInSecond()); }
std::int64_t DefaultInfo::VodPointIsFullAt() {
    return In(CurrentHero() ? CurrentHero()->videoPoint.GetTimeToRecoveryFull() : 0);
}
std::int64_t DefaultInfo::VendorShopIsRefreshedAt() {
    // A refresh that is overdue has negative seconds, which count as 0.
    return In(CurrentHero() ? std::max(0, shop::VendorGoods::SecondsLeft(*CurrentHero())) : 0);
}
int DefaultInfo::UnspentSkillPoints() {
    // Looks at the PVE preset only. Without a hero the 0 stays below the limit for a reminder.
    return CurrentHero() ? items::SkillDataUtils::GetSkillPointRemaining(*CurrentHero(), items::SkillPreset::PVE) : 0;
}
void DefaultInfo::SaveListOfNotificationIds(const std::vector<int>& ids) {
    Service::Get<UserData>()->notificationData->idsOfNotificationInUsed = ids;
}

// ---- The way to the device

void DefaultNotification::PerformClearNotifications(const std::vector<int>&) { reminders::CancelAll(); }
int DefaultNotification::PerformSendNotification(std::int64_t delay, const std::string& title,
                                                 const std::string& message) {
    // Delays are kept in milliseconds and posted in seconds; dividing as double keeps the
    // fraction, so 90,500 becomes 90.5.
    return reminders::Post(double(delay) / 1000, title, message);
}
int DefaultNotification::PerformSendRepeatingNotification(std::int64_t delay, std::int64_t, const std::string& title,
                                                          const std::string& message) {
    return PerformSendNotification(delay, title, message);
}

// ---- The start of play

void InitNotificationSystemCmd::Execute() {
    auto info = Make<DefaultInfo>();
    // The choice is made anew at each run of the command, from whether the feature is unlocked at
    // that moment.
    const bool isOpen = lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::Notification);
    Notification::instance = isOpen ? Ref<Notification>(Make<DefaultNotification>(info))
                                    : Ref<Notification>(Make<DisableNotification>(info));
    // Later runs end here. Going on would add another set of handlers, and each pause would be
    // answered twice.
    if (Service::IsSet<Notification>()) return;
    auto first = Notification::instance;
    Service::Set<Notification>(first);
    // The stored setting is passed on before the handlers are added, so it is known by the first
    // pause.
    first->SetDisable(Preferences::GetBool(player_data::PreferenceStore::DISABLE_NOTI));
    first->Start();
    app::ApplicationHandler::onQuit.Add(first, &Notification::End);
    app::ApplicationHandler::onResume.Add(first, &Notification::Start);
    app::ApplicationHandler::onPause.Add(first, &Notification::End);
}

}
