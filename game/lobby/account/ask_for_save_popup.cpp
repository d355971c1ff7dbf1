/*
 * Invites the player to link an account for a reward, at a moment when the invitation is due. A
 * flag on the adventures data makes the notifier consider it; the notifier then sends the show
 * signal with the queue's continue callback, which the popup keeps as onClose. That callback
 * travels on by one of two paths: Close runs it at once, while Reward hands it to the reward
 * command. A second, smaller popup shows a text and hides itself after a few seconds.
 */
#include "game/lobby/account/ask_for_save_popup.h"
#include "engine/core/time.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/config/account/ask_for_config.h"
#include "game/doors/deeds.h"
#include "game/doors/popup_notify.h"
#include "game/doors/save_flash.h"
#include "game/lobby/account/link_account_popup.h"
#include "game/player_data/cloud/account_logins.h"
#include "game/player_data/resource_commands.h"

namespace lobby {
namespace {

using namespace player_data;
using namespace ui_services;
using app::Service;
using app::SignalManager;
using app::TimeUtils;

// Read from the config at each call, so the amount shown and the amount granted come from the same
// source.
config::AskForSaveInfo Info() { return config::GetConfig<config::AskForSaveConfig>()->GetInfo(); }

// After a won dungeon of the map, in a longer session, and not too often.
class AskForSaveNotify : public items::AbsPopupNotify {
    std::vector<std::string> SceneActive() override { return {"Main", "worldMap"}; }

    bool IsNotify(const std::string&) override {
        // A reference to the stored flag, so the next line changes the adventures data and not a
        // copy.
        bool& isWaiting = live::Adventures()->enableNoticeAskForSave;
        // If the times are not met now, the flag is lost for good: waiting longer does not bring
        // the notice back until something raises the flag again.
        isWaiting = isWaiting && IsDue();
        return isWaiting;
    }

    static bool IsDue() {
        const auto info = Info();
        const int now = TimeUtils::CurrentTimeInSecond();
        const int playedFor = now - app::Session()->timeStartPlayCurrentCharacter;
        const int sinceAsked = now - Service::Get<UserData>()->lastTimeShowAskForSave;
        // Both limits are inclusive and turned into seconds: a session limit of 10 minutes is met
        // from 600 seconds on. Both must be met.
        return playedFor >= int(info.sessionTimeMinutes * 60) && sinceAsked >= int(info.cooldownMinutes * 60);
    }

    // The break callback is not used; this popup can only let the queue go on.
    void Process(Callback<> onContinue, Callback<>) override {
        SignalManager::Get<ShowAskForSavePopupSignal>()->Dispatch(onContinue);
    }
    // Lowered once shown, so that one raising of the flag gives one invitation.
    void OnShow() override { live::Adventures()->enableNoticeAskForSave = false; }
};

const items::Notices notices(items::NotifyRank::AskForSave, [](items::PopupNotifyManager& manager) {
    manager.AddAbsNotify(Make<AskForSaveNotify>());
});

class ShowAskForSavePopupCmd : public BaseShowPopupCmd {
    Inject<Callback<>> action;
    void Execute() override {
        GetInstance<AskForSavePopup>("GUIPrefabs/Popups/AskForSavePopup", PopupCamera::UI_2)->Show(action);
        // The cooldown starts when the popup opens, whatever the player then chooses.
        Service::Get<UserData>()->lastTimeShowAskForSave = TimeUtils::CurrentTimeInSecond();
    }
};

// The resource bar's mark is notice enough, on the screens that have it.
class ShowAutoSaveNotifyPopupCmd : public Command {
    void Execute() override {
        const std::string& scene = app::Session()->GetCurrentScene();
        // On these scenes nothing is sent at all; on any other the signal of a successful cloud
        // save goes out.
        for (auto* without : {"", "TitleScene", "SelectionScene", "Dungeon", "LoadingScene"})
            if (scene == without) return;
        SignalManager::Get<OnSaveToCloudSuccessSignal>()->Dispatch();
    }
};

const Registered<AskForSavePopup, AutoSaveNotifyPopup> registered;

}

void AskForSavePopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_close).Add(this, &AskForSavePopup::Close);
    OnClick(btn_remindMeLater).Add(this, &AskForSavePopup::Close);
    OnClick(btn_rate5Star).Add(this, &AskForSavePopup::SaveGame);
}

void AskForSavePopup::Show(Callback<> action) {
    SetActive(true);
    onClose = std::move(action);
    lb_reward->text = ToText(Info().reward);
}

void AskForSavePopup::Close() {
    Hide();
    // Emptied before it is called, so the callback runs once even if it leads back here.
    std::exchange(onClose, {})();
}

void AskForSavePopup::SaveGame() {
    // Leaves this popup open underneath. It goes away when the link popup calls Reward, or when
    // the player closes it without a reward.
    SignalManager::Get<ShowLinkAccountPopupSignal>()->Dispatch({{this, &AskForSavePopup::Reward}, true});
}

void AskForSavePopup::Reward() {
    Hide();
    const ItemList reward{Make<ItemInfo>(ItemType::Crystal, Info().reward, 1)};
    // The next announcement waits, or it would open behind this one.
    SignalManager::Get<AddRewardFromItemInfoSignal>()->Dispatch(
        Make<AddRewardParameter>(reward, std::exchange(onClose, {}), true, RewardReason::AskForSave));
}

void AutoSaveNotifyPopup::Show() {
    SetActive(true);
    // Set at each showing, because the last countdown left it at zero or below.
    timeToHide = TIME_TO_HIDE;
    textLoading = TextLoading(lb_text, LocalizationText::GetString("AUTO_SAVE_NOTICE"));
}

void AutoSaveNotifyPopup::OnFrame() {
    textLoading.Update(Time::Delta());
    timeToHide -= Time::Delta();
    // Counts frame times down from 3 seconds, so frames of 0.05 seconds hide it after about 60.
    if (timeToHide <= 0) Hide();
}

static void BindAskForSave(Context& context) {
    context.commandBinder->Bind<ShowAskForSavePopupSignal>().To<ShowAskForSavePopupCmd>();
    context.commandBinder->Bind<ShowAutoSaveNotifyPopupSignal>().To<ShowAutoSaveNotifyPopupCmd>();
}
static const app::Feature feature("ask for save", BindAskForSave);

}
