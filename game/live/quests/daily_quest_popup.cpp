/*
 * Draws the current hero's daily quests as a list with a master quest, and pays their rewards. A
 * claim signal runs a command that checks the hero's data, marks the quest, gives the reward, lets
 * the set renew and then sends UpdateDailyQuestUISignal, which the mediator turns into
 * DailyQuestPopup::Update. Views and commands meet in the hero's data, so a command must change it
 * before it sends that signal. Once a set is over, the list shows just the quests whose rewards
 * still wait. A separate notice introduces the quests to a hero who has not seen them.
 */
#include "engine/scene/mediator_of.h"
#include "engine/ui/lists.h"
#include "game/analytics/quest_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/popup_notify.h"
#include "game/items/display/item_icons.h"
#include "game/live/quest_row.h"
#include "game/live/quests/quest_signals.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/day_change.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/shop/ads/button_watch_ads.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/show_popup.h"

namespace live {

using app::LocalizationText;
using app::SignalManager;
using config::DailyQuestConfig;
using player_data::DailyQuestLogic;
using player_data::RewardReason;
using ui_services::PopupCamera;
namespace DailyQuestUtils = player_data::DailyQuestUtils;

// Looked up anew on each call, so that nothing here holds on to the data of a former hero. A
// current hero must exist.
static player_data::DailyQuestData& Data() { return *player_data::CurrentHero()->dailyQuestData; }

// A new day has begun, but rewards of the old one still wait. What the player does counts only for the next set.
static bool IsOver() { return app::Service::Get<DailyQuestLogic>()->IsOver(); }

// ---- The quests

class DailyQuestRowView : public TableQuestRow<DailyQuestConfig::QuestItem, ClaimDailyQuestSignal> {
    RECORD(DailyQuestRowView, AbsQuestRowView)
    FIELD(Ref<Sprite>, sp_deed);

    // The picture is switched both on and off, or a row shown again for a quest without a deed
    // would keep the one before.
    void Show(const Ref<DailyQuestConfig::QuestItem>& shown) {
        TableQuestRow::Show(shown);
        sp_deed->gameObject->SetActive(!shown->deed.empty());
        if (!shown->deed.empty()) items::Utils::UpdateIcon(sp_deed, shown->deed, items::AtlasName::ICON_ATLAS);
    }

private:
    // These read the hero's data at each call and keep no copy, so a claim or new progress is seen
    // as soon as the row is drawn again.
    bool HasClaimed() override { return DailyQuestUtils::IsClaimedDailyQuest(*quest, Data()); }
    bool CanClaim() override { return DailyQuestUtils::CanClaimDailyQuest(*quest, Data()); }
    int QuestRequire() override { return DailyQuestUtils::GetDailyQuestRequire(*quest); }
    int CurProgress() override { return DailyQuestUtils::GetDailyQuestProgress(*quest, Data()); }
    std::string QuestName() override { return LocalizationText::GetString(quest->localizationName, false); }
    std::string QuestDesc() override { return LocalizationText::GetString(quest->localizationDescription, false); }
};

// The quest above them, which asks for all others. Its bar and reward stay when it is claimed.
class MasterQuestView : public TableQuestRow<DailyQuestConfig::MasterQuestItem, ClaimMasterQuestSignal> {
    RECORD(MasterQuestView, AbsQuestRowView)

    void Show(const Ref<DailyQuestConfig::MasterQuestItem>& shown) {
        TableQuestRow::Show(shown);
        // Must follow the base call, as the texts of a finished day replace those of the ordinary
        // row.
        if (!IsOver()) return;
        lb_desc2->text = LocalizationText::GetString("DAILYQUEST_OVER_DESC");
        // While the claim button shows, the reward can still be taken, so just the description
        // changes. Without it nothing is left to do, and the title, bar, reward and claimed mark
        // give way to the message.
        if (btn_claim->ActiveSelf()) return;
        lb_desc1->text = LocalizationText::GetString("DAILYQUEST_OVER");
        for (auto& part : {ProgressBar->gameObject, wg_reward, wg_claimed}) part->SetActive(false);
    }

private:
    bool HasClaimed() override { return DailyQuestUtils::IsClaimedMasterQuest(Data()); }
    bool CanClaim() override { return DailyQuestUtils::CanClaimMasterQuest(Data()); }
    // The number asked for depends on the hero's data, while the rows of single quests take theirs
    // from the quest itself.
    int QuestRequire() override { return DailyQuestUtils::GetMasterQuestRequire(Data()); }
    int CurProgress() override { return DailyQuestUtils::GetMasterQuestProgress(Data()); }
    std::string QuestName() override { return LocalizationText::GetString("MASTER_QUEST_NAME"); }
    std::string QuestDesc() override { return LocalizationText::GetString("MASTER_QUEST_DESC"); }
    bool DisableRewardWhenComplete() override { return false; }
    bool DisableProgressWhenComplete() override { return false; }
};

// ---- Their list

// Another set can be had for a video until the first reward is taken.
class DailyQuestPopup : public ui_services::BasePopup {
    RECORD(DailyQuestPopup, ui_services::BasePopup)
    FIELD(Ref<ListView>, table);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, masterQuestContainer);
    FIELD(Ref<GameObject>, wg_reset);
    FIELD(Ref<GameObject>, btn_unavailableReset);

    void Show(Callback<> whenClosed);
    void Update();
    void Hide() override;
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;

private:
    void ShowFromTop();
    void UpdateData();
    void InitRow();
    void InitMasterQuest();
    void UpdateMasterQuest();
    // What the list draws now, already filtered and sorted. Rows reach into it by index, so the
    // count given to the table must be its size.
    std::vector<Ref<DailyQuestConfig::QuestItem>> quests;
    // The refresh time of the set that was last drawn from the top. Update compares it with the
    // data to notice another set.
    int drawnAt = 0;
    Ref<MasterQuestView> masterQuestView;
    Ref<shop::ButtonWatchAds> buttonWatchAds;
    // What follows the closing. There is room for one: the latest Show decides.
    Callback<> onClose;
};

// Both Init calls must be done before the first Show, since UpdateData uses the video button and
// the master quest's view without asking whether they exist.
void DailyQuestPopup::OnCreate() {
    BasePopup::OnCreate();
    InitRow();
    InitMasterQuest();
    OnClick(btn_close).Add(this, &DailyQuestPopup::Hide);
    OnClick(btn_unavailableReset).Add([] { ui_services::Refuse("DAILYQUEST_RESET_UNAVAILABLE"); });
}

// Two kinds of loss are told apart. A finished quest may be unclaimed already, and this comes
// first; or the video itself would fulfil a quest of the set that the reset then throws away.
static std::string WarnOfLostReward() {
    if (Data().AnyUnlockedQuestNotClaimed()) return LocalizationText::GetString("DAILYQUEST_RESET_LOSES_REWARD");
    const bool isFulfilling =
        app::Service::Get<DailyQuestLogic>()->WouldFulfilOne(player_data::DailyQuest::WATCH_ANY_VIDEO);
    return isFulfilling ? LocalizationText::GetString("DAILYQUEST_RESET_VIDEO_LOSES_REWARD") : "";
}

void DailyQuestPopup::InitRow() {
    buttonWatchAds = shop::InstantiateButtonWatchAds(wg_reset, LocalizationText::BTN_RESET, 1,
                                                     player_data::Reason::RefreshDailyQuest,
                                                     {this, [this] {
                                                          // The reset comes before the drawing, as ShowFromTop
                                                          // reads the quests and their refresh time from the
                                                          // data.
                                                          app::Service::Get<DailyQuestLogic>()->ManualResetQuest();
                                                          ShowFromTop();
                                                      }});
    // The function is handed over, not its text, because the answer changes with the hero's
    // progress while the button lives on.
    buttonWatchAds->warning = WarnOfLostReward;
}

void DailyQuestPopup::InitMasterQuest() {
    masterQuestView = ui_services::Utils::InstantiatePrefab<MasterQuestView>("GUIPrefabs/DailyQuest/MasterQuestRowView",
                                                                             masterQuestContainer);
}

void DailyQuestPopup::Show(Callback<> whenClosed) {
    SetActive(true);
    onClose = std::move(whenClosed);
    ShowFromTop();
}

// With the new day or the last claim of the old one, others may have come.
void DailyQuestPopup::Update() {
    // The signals also arrive while the popup is hidden. Nothing is lost by skipping them, as Show
    // draws everything again.
    if (!ActiveAndEnabled()) return;
    // With drawnAt 1000 and 1000 in the data, it is the same set and the list is refreshed where
    // it stands. With 2000 in the data another set has come, and the list starts anew.
    drawnAt == Data().lastRefreshTimeInSeconds ? UpdateData() : ShowFromTop();
}

void DailyQuestPopup::ShowFromTop() {
    drawnAt = Data().lastRefreshTimeInSeconds;
    // The row function looks at quests when it is called, not here, so it follows the vector that
    // UpdateData fills before it refreshes the table.
    table->Show<DailyQuestRowView>(0, [this](DailyQuestRowView& row, int index) { row.Show(quests[index]); });
    UpdateData();
}

// Builds the list from the data each time and changes nothing in the data, so it can be called as
// often as needed.
void DailyQuestPopup::UpdateData() {
    quests = config::GetConfig<DailyQuestConfig>()->GetAllDailyQuest(Data().questIds);
    // Erases from the popup's own vector, not from the hero's set. If five quests are over and two
    // still wait, two rows remain; if none waits, the list is empty.
    if (IsOver()) std::erase_if(quests, [](auto& quest) { return !Data().IsWaiting(quest->id); });
    DailyQuestUtils::SortDailyQuest(quests);
    table->Refresh(int(quests.size()));
    UpdateMasterQuest();
    // Three cases: before the first claim the video button shows, after it the button that
    // explains the refusal, and for a set that is over neither of them.
    const bool canReset = !Data().HasClaimAnyQuest();
    buttonWatchAds->gameObject->SetActive(canReset && !IsOver());
    btn_unavailableReset->SetActive(!canReset && !IsOver());
}

void DailyQuestPopup::UpdateMasterQuest() {
    // The table is keyed by text, so id 3 is looked up as "3". A missing entry gives null and
    // hides the container.
    const auto* quest = config::GetConfig<DailyQuestConfig>()->masterQuests.Find(std::to_string(Data().masterQuestId));
    masterQuestContainer->SetActive(quest != nullptr);  // an update may have taken it away
    if (quest) masterQuestView->Show(*quest);
}

void DailyQuestPopup::Hide() {
    BasePopup::Hide();
    // The callback is taken out before it runs. It may show this popup again and leave a new
    // callback, which clearing afterwards would wipe out; and a second Hide does not repeat the
    // old one.
    std::exchange(onClose, {})();
}

// Lets the start of a new day leave the old set alone while the player has it before him. Without
// a popup manager the answer is no.
bool IsDailyQuestPopupOpen() {
    const auto popups = app::Service::Get<ui_services::PopupManager>();
    return popups && popups->IsShowPopup<DailyQuestPopup>();
}

// ---- The notice of a new set

// Takes the place of the title for a moment.
class NewDailyQuestNotifyPopup : public ui_services::BasePopup {
    RECORD(NewDailyQuestNotifyPopup, ui_services::BasePopup)
    FIELD(Ref<engine::PlayTween>, PlayTween);
    void Show() { SetActive(true); }
    bool EnableBack() override { return false; }
    bool AddToListShow() override { return false; }  // or the back key would wait for it
};

// ---- Commands

namespace {

class ShowDailyQuestPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<Callback<>> whenClosed;
    void Execute() override {
        GetInstance<DailyQuestPopup>("GUIPrefabs/DailyQuest/DailyQuestPopup", PopupCamera::UI_2)->Show(*whenClosed);
        services::SendFeatureDailyMissionShow({});
    }
};

using ShowDailyQuestNotifyPopupCmd =
    ui_services::ShowPopupCmd<NewDailyQuestNotifyPopup, "GUIPrefabs/DailyQuest/NewDailyQuestNotifyPopup",
                              PopupCamera::UI_3>;

void Grant(const Ref<player_data::ItemInfo>& reward, RewardReason reason) {
    player_data::GiveRewards({reward}, reason);
}

// Called after a claim, which may have been the last that held back the next set. It must run
// before the update signal, so that the popup finds the new set at once.
void RenewWhenDue() {
    if (auto logic = app::Service::Get<DailyQuestLogic>()) logic->RenewWhenDue();
}

class ClaimDailyQuestCmd : public Command {
    Inject<DailyQuestConfig::QuestItem> quest;
    Inject<UpdateDailyQuestUISignal> updated;

    void Execute() override {
        // The data is asked again here, whatever the button showed, so a signal for a quest that
        // no longer waits pays nothing.
        if (Data().IsWaiting(quest->id)) Claim();
        Log("ClaimDailyQuestCmd");
    }
    void Claim() {
        // Marked before it is paid, and both before the renewal, which may put another set in the
        // place of this one.
        Data().ClaimDailyQuest(quest->id);
        Grant(quest->GetReward(), RewardReason::ClaimDailyQuest);
        RenewWhenDue();
        updated->Dispatch();
        services::SendFeatureDailyMissionMinorQuestCompleted({});
    }
};

class ClaimMasterQuestCmd : public Command {
    Inject<DailyQuestConfig::MasterQuestItem> quest;
    Inject<UpdateDailyQuestUISignal> updated;

    void Execute() override {
        // Returns before anything is paid, redrawn or counted, if the master quest is claimed
        // already or still locked.
        if (Data().IsClaimedMasterQuest() || !Data().IsUnlockMasterQuest()) return;
        Data().ClaimMasterQuest();
        Grant(quest->GetReward(), RewardReason::ClaimMasterQuest);
        RenewWhenDue();
        updated->Dispatch();
        services::SendFeatureDailyMissionMasterQuestCompleted({});
    }
};

class DailyQuestPopupMediator : public MediatorOf<DailyQuestPopup> {
    RECORD(DailyQuestPopupMediator, Mediator)
    void OnRegister() override {
        // A claim and a change of date lead to the same method, which finds out for itself whether
        // the set is another.
        Listen<UpdateDailyQuestUISignal, player_data::OnDateChangedSignal>(&DailyQuestPopup::Update);
    }
};

// Once in a hero's life: the quests are new to him.
class NewDailyQuestNotify : public items::AbsPopupNotify {
    std::vector<std::string> SceneActive() override { return {"Main"}; }
    bool IsNotify(const std::string&) override {
        return Data().isNewDailyQuest && lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::Mission);
    }
    void Process(Callback<> onContinue, Callback<>) override {
        // The list is opened first and the notice second. The queue of notices goes on when the
        // list is closed, and the notice is put away before that, in case its time is not yet
        // over.
        SignalManager::Get<ShowDailyQuestPopupSignal>()->Dispatch([onContinue] {
            auto popups = app::Service::Get<ui_services::PopupManager>();
            if (auto notice = popups->Cached<NewDailyQuestNotifyPopup>()) notice->SetActive(false);
            onContinue();
        });
        SignalManager::Get<ShowNewDailyQuestNotifyPopupSignal>()->Dispatch();
    }
    // Clears the flag that IsNotify asks for, so the introduction does not come back.
    void OnShow() override { Data().isNewDailyQuest = false; }
};

void BindDailyQuests(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ShowDailyQuestPopupSignal>().To<ShowDailyQuestPopupCmd>();
    commands.Bind<ShowNewDailyQuestNotifyPopupSignal>().To<ShowDailyQuestNotifyPopupCmd>();
    commands.Bind<ClaimDailyQuestSignal>().To<ClaimDailyQuestCmd>();
    commands.Bind<ClaimMasterQuestSignal>().To<ClaimMasterQuestCmd>();
    context.mediationBinder->Bind<DailyQuestPopup>().To<DailyQuestPopupMediator>();
}

const Registered<DailyQuestPopup, DailyQuestRowView, MasterQuestView, NewDailyQuestNotifyPopup> registered;
const app::Feature feature("daily quests", BindDailyQuests);
const items::Notices notices(items::NotifyRank::NewDailyQuest, [](items::PopupNotifyManager& manager) {
    manager.AddAbsNotify(Make<NewDailyQuestNotify>());
});

}
}
