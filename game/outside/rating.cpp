/*
 * Asks the player for a rating in two independent ways. For the popup, AskForRateNotify decides
 * whether a request is due, its Process dispatches a signal, and ShowAskForRatePopupCmd opens
 * AskForRatePopup, whose closing lets the queue of notices go on. RatingPopUpView is the second
 * way: its Show decides by itself whether to appear. The two share no memory of the answers: the
 * popup relies on UserData and the waiting flag in live::Adventures(), the view on two preferences
 * of its own.
 */
#include "game/outside/rating.h"
#include "engine/core/text.h"
#include "engine/io/device.h"
#include "engine/io/preferences.h"
#include "game/analytics/social_events.h"
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/doors/deeds.h"
#include "game/doors/last_places.h"
#include "game/doors/popup_notify.h"
#include "game/player_data/current_hero.h"
#include "game/records/preference_store.h"
#include "game/records/user_data.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/utils.h"

namespace services {
using app::Service;
using app::SignalManager;
using player_data::CurrentHero;
using player_data::PreferenceStore;
using player_data::UserData;
using ui_services::LocalizationText;

static const Registered<AskForRatePopup, RatingPopUpView> registered;

// Reads the preference anew at each call, and a list found there also sets the maximum of requests
// to its length. "5, 10,x" loses its spaces, gives 5 and 10, skips the piece without a number and
// sets the maximum to 2. The result refers to a member that the next call may rebuild, so don't
// keep it.
const std::vector<int>& RatingDataManager::GetDungeonIDtoShowRatingPopUpList() {
    const std::string setting = Preferences::GetString("rating_dungeons");
    if (setting.empty()) return defaultDungeonIdsToShowRating;
    dungeonIdsToShowRating.clear();
    for (const std::string& piece : Split(Replace(setting, " ", ""), ",")) {
        if (auto id = FindNumber<int>(piece)) dungeonIdsToShowRating.push_back(*id);
    }
    numberOfShowingRatingPopUpMax = int(dungeonIdsToShowRating.size());
    return dungeonIdsToShowRating;
}

// ---- The request

static int LastDungeon() { return lobby::Places()->lastAdventureDungeonId; }

class AskForRateNotify : public items::AbsPopupNotify {
    std::vector<std::string> SceneActive() override { return {"Main", "worldMap", "dungeonWin"}; }

    bool IsNotify(const std::string&) override {
        // A reference, so the result is written back: once a check fails, the flag stays down
        // until other code raises it again. The cheap tests come first, and IsDue runs only if
        // they pass.
        bool& isWaiting = live::Adventures()->enableNoticeAskForRate;
        isWaiting = isWaiting && !Service::Get<UserData>()->hasRateApp && IsDue();
        return isWaiting;
    }

    static bool IsDue() {
        const auto rules = Service::Get<RatingDataManager>();
        const auto account = Service::Get<UserData>();
        const int dungeon = LastDungeon();
        // This call must come before NumberOfShowingRatingPopUpMax below, because it may change
        // that maximum.
        const auto& asking = rules->GetDungeonIDtoShowRatingPopUpList();
        const bool isAsking = std::ranges::find(asking, dungeon) != asking.end();
        const bool isAllowed = account->numberofCloseRatePopUp < rules->NumberOfShowingRatingPopUpMax();
        return isAsking && isAllowed && !account->IsOpenedRatePopUpAtDungeon(dungeon);
    }

    // The popup receives onContinue as its closing callback, so the notices after this one wait
    // until the player has answered or closed it.
    void Process(Callback<> onContinue, Callback<>) override {
        SignalManager::Get<ShowAskForRatePopupSignal>()->Dispatch(onContinue);
    }

    // The request is counted when it appears, whatever the answer will be. Lowering the flag keeps
    // IsNotify from asking again for the same victory.
    void OnShow() override {
        live::Adventures()->enableNoticeAskForRate = false;
        Service::Get<UserData>()->IncreaseNumberOfClosingRatePopUp(LastDungeon());
    }
};

static const items::Notices notices(items::NotifyRank::AskForRate, [](items::PopupNotifyManager& manager) {
    manager.AddAbsNotify(Make<AskForRateNotify>());
});

class ShowAskForRatePopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<Callback<>> onClose;
    void Execute() override {
        GetInstance<AskForRatePopup>("GUIPrefabs/Popups/AskForRatePopup", ui_services::PopupCamera::UI_2)
            ->Show(onClose);
        Preferences::SetInt(PreferenceStore::LAST_TIME_SHOW_ASK_FOR_RATE, app::TimeUtils::CurrentTimeInSecond());
        SendSocialAskForRateShow(SocialData(), LastDungeon());
    }
};

void AskForRatePopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(button_1).Add(this, &AskForRatePopup::Rate1Star);
    OnClick(button_5).Add(this, &AskForRatePopup::Rate5Stars);
    OnClick(btn_close).Add(this, &AskForRatePopup::Close);
}

void AskForRatePopup::Show(Callback<> whenClosed) {
    SetActive(true);
    onClose = std::move(whenClosed);
    const auto mode = battle::RunningMode();
    // During a battle the avatar follows the character being played, otherwise the current hero.
    // Groups 1 to 4 get the portrait; group 5, for example, gets the arrow.
    const int group = (mode ? mode->MainCharacterData() : CurrentHero())->groupId;
    avatar->sprite = group >= 1 && group <= 4 ? "Avatar_Max" : "arrow";
}

void AskForRatePopup::Close() {
    Hide();
    // The callback is taken out before it runs. If it leads to Show again, the new callback stored
    // there is not wiped afterwards.
    std::exchange(onClose, {})();
}

// The popup stays open behind the message and closes through the message's own callback, which
// then also continues the notices.
void AskForRatePopup::Rate1Star() {
    SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Dispatch(
        {LocalizationText::GetString("RATING_1_STAR_DESC"), LocalizationText::BTN_OK, {this, &AskForRatePopup::Close}});
}

void AskForRatePopup::Rate5Stars() {
    // Set before Close, which runs the waiting callback: a check started from there already sees
    // that the player has rated.
    Service::Get<UserData>()->hasRateApp = true;
    Close();
    device::Open(ui_services::Utils::AppURL());
    SendMetric();
}

void AskForRatePopup::SendMetric() { SendSocialAskForRateRate5Star(SocialData(), LastDungeon()); }

// ---- The view

static constexpr const char* fiveStars = "5starsVote";
static constexpr const char* otherAnswers = "1starVote";
// Show compares with "greater than", so counts of 0, 1 and 2 still let the view appear and 3 ends
// it.
static constexpr int mostOtherAnswers = 2;

static void CountOtherAnswer() { Preferences::SetInt(otherAnswers, Preferences::GetInt(otherAnswers) + 1); }

void RatingPopUpView::OnCreate() {
    OnClick(button_1).Add(this, &RatingPopUpView::RespondTo1StarVote);
    OnClick(button_5).Add(this, &RatingPopUpView::RespondTo5StarsVote);
    OnClick(button_Close).Add(this, &RatingPopUpView::ClosePopUp);
    OnClick(button_Ok).Add(this, &RatingPopUpView::ClosePopUp);
}

void RatingPopUpView::Show(int nodeID, int characterSubID) {
    const bool hasRated = Preferences::GetInt(fiveStars) == 1;
    // Node 20 passes and node 25 does not. A refusal leaves the object as it is rather than hiding
    // it.
    if (nodeID % 10 != 0 || hasRated || Preferences::GetInt(otherAnswers) > mostOtherAnswers) return;
    const bool isKnown = characterSubID >= 1 && characterSubID <= 4;
    avatar_Sprite->sprite = isKnown ? fmt::format("quality_{}", characterSubID) : "arrow";
    gameObject->SetActive(true);
}

void RatingPopUpView::RespondTo5StarsVote() { Preferences::SetInt(fiveStars, 1); }

void RatingPopUpView::RespondTo1StarVote() {
    CountOtherAnswer();
    // The thanks replace the question inside the same object, which stays active until ClosePopUp.
    ThankYouPopUp->SetActive(true);
    BG->SetActive(false);
}

void RatingPopUpView::ClosePopUp() {
    CountOtherAnswer();
    gameObject->SetActive(false);
}

static void BindRating(Context& context) {
    context.commandBinder->Bind<ShowAskForRatePopupSignal>().To<ShowAskForRatePopupCmd>();
}
static const app::Feature feature("rating", BindRating);

}
