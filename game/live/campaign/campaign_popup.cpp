/*
 * Shows the campaign's quests by day and lets the player claim them. ShowCampaignPopupSignal, sent
 * by the home button among others, leads to a command that opens the popup. A claim makes a round
 * trip: the row dispatches ClaimCampaignQuestSignal, its command answers with
 * UpdateCampaignPopupSignal, and the mediator turns that into Refresh. Time works on the screen by
 * two ways: OnFrame looks again at locks and remaining time, and a change of date redraws the
 * chosen tab.
 */
#include "game/live/campaign/campaign_popup.h"
#include "engine/core/time.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/remaining_time.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/doors/home_button.h"
#include "game/items/display/item_texts.h"
#include "game/live/campaign/campaign_logic.h"
#include "game/live/campaign/campaign_utils.h"
#include "game/live/gift_view.h"
#include "game/player_data/day_change.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/utils.h"

namespace live {
namespace {

using namespace ui_services;
using player_data::ItemInfo;
using player_data::ItemType;

class ShowCampaignPopupCmd : public BaseShowPopupCmd {
    Inject<ShowCampaignParameters> Parameters;
    void Execute() override {
        // Today's check-in is counted first, so the tabs and progress the popup reads while
        // opening already include it.
        CheckInListener().OnUpdateCheckIn();
        GetInstance<CampaignPopup>("GUIPrefabs/Campaign/SevenDayCampaignPopup", PopupCamera::UI_2)->Show(Parameters);
    }
};

class CampaignPopupMediator : public MediatorOf<CampaignPopup> {
    RECORD(CampaignPopupMediator, Mediator)
    void OnRegister() override {
        Listen<UpdateCampaignPopupSignal>(&CampaignPopup::Refresh);
        Listen<player_data::OnDateChangedSignal>(&CampaignPopup::BeginDay);
    }
};

void BindCampaignPopup(Context& context) {
    context.commandBinder->Bind<ShowCampaignPopupSignal>().To<ShowCampaignPopupCmd>();
    context.mediationBinder->Bind<CampaignPopup>().To<CampaignPopupMediator>();
}

const Registered<CampaignPopup, CampaignPopupTabView, CampaignPopupTabNotify, MainSceneCampaignNotify,
                 CampaignQuestContainer, CampaignRowView, CampaignRowRewardView>
    registered;
const app::Feature feature("seven-day campaign popup", BindCampaignPopup);
const lobby::HomeButton homeButton({.place = "Offers/Campaign",
                                    .open = lobby::Sending<ShowCampaignPopupSignal>(ShowCampaignParameters()),
                                    .isShown = [](auto&) { return CampaignUtils::IsOpen(); }});

}

// ---- Red dots

bool MainSceneCampaignNotify::IsNotify() { return CampaignUtils::IsCampaignClaimable(); }

bool CampaignPopupTabNotify::IsNotify() { return CampaignUtils::IsDayClaimable(day); }

// ---- The quests of a day

void CampaignRowRewardView::Show(const ItemInfo& item) {
    gameObject->SetActive(true);
    ShowGift(item, sp_rewardIcon, lb_rewardQuantity);
    if (item.type != ItemType::CraftingMaterial) return;
    items::Utils::ClearRarityStyle(lb_rewardQuantity);
    lb_rewardQuantity->text = Utils::NumberQuantityFormat(item.quantity);
}

void CampaignRowView::OnShow(const Ref<CampaignQuestItem>& quest) {
    // Set before Show(), since the overrides below answer from it.
    questItem = quest;
    Show();
    std::size_t shown = 0;
    // The views already below the container are reused: with 2 rewards and 4 views the first two
    // are filled and the others hidden. Rewards beyond the number of views are not drawn.
    for (auto& view : rewardContainer->gameObject->AllBelow<CampaignRowRewardView>(true)) {
        shown < quest->RewardItems.size() ? view->Show(*quest->RewardItems[shown]) : view->Hide();
        ++shown;
    }
    rewardContainer->Reposition();
}

void CampaignRowView::ClickClaim() { app::SignalManager::Get<ClaimCampaignQuestSignal>()->Dispatch(questItem); }
bool CampaignRowView::HasClaimed() { return CampaignUtils::IsQuestClaimed(*questItem); }
bool CampaignRowView::CanClaim() { return CampaignUtils::IsQuestClaimable(*questItem); }
int CampaignRowView::QuestRequire() { return CampaignUtils::GetQuestRequirement(*questItem); }
int CampaignRowView::CurProgress() { return CampaignUtils::GetQuestProgress(*questItem); }
Ref<ItemInfo> CampaignRowView::RewardItemInfo() { return questItem->RewardItems.at(0); }
std::string CampaignRowView::AchievementIcon() { return questItem->icon; }
std::string CampaignRowView::QuestName() { return LocalizationText::GetString(questItem->localizationName); }

static int GetCompareValue(const Ref<CampaignQuestItem>& quest) {
    // With order 3, a claimable quest sorts at -97, an open one at 3 and a claimed one at 1003.
    // Claimable quests stay ahead of open ones only while their orders differ by less than 100.
    constexpr int ahead = -100, behind = 1000;
    return quest->order + (CampaignUtils::IsQuestClaimable(*quest) ? ahead : 0) +
           (CampaignUtils::IsQuestClaimed(*quest) ? behind : 0);
}

void CampaignQuestContainer::Show(int day) {
    auto quests = CampaignUtils::GetConfig()->GetQuestsByDay(day);
    std::erase_if(quests, [](auto& quest) { return !quest->enable; });
    std::ranges::stable_sort(quests, {}, GetCompareValue);
    // The list is captured by value, so the row callback stays valid after this method has
    // returned.
    table->Show<CampaignRowView>(int(quests.size()),
                                 [quests](CampaignRowView& row, int index) { row.OnShow(quests[index]); });
}

void CampaignPopupTabView::Init(int tabDay, Callback<int> listener) {
    AbsTabView::Init(tabDay, std::move(listener));
    notify->day = tabDay;
    notify->CheckIconNotify();
}

void CampaignPopupTabView::ShowLock(int today) {
    // Before day 1 the day is taken as 1 for the tooltip, while the lock is judged by the real
    // value, so at 0 the tab of day 1 is still locked.
    currentDay = std::max(today, 1);
    unlocked = today >= tabType;
    wg_lock->SetActive(!unlocked);
    Get<Toggle>()->usable = unlocked;
}

void CampaignPopupTabView::Select() {
    if (unlocked) return AbsTabView::Select();
    // Days change at midnight, so the count starts from today's: on day 2 the tab of day 5 opens 3
    // midnights later.
    const Date start = app::TimeUtils::CurrentTime().Midnight().AddDays(tabType - currentDay);
    ShowTooltip(app::RemainingTime(start, "CAMPAIGN_TAB_TIME_UNLOCK"));
}

std::string CampaignPopupTabView::GetTabName(int day) { return LocalizationText::Format("CAMPAIGN_TAB", day); }

// ---- The screen

void CampaignPopup::OnCreate() {
    BasePopup::OnCreate();
    InitTabs();
    OnClick(btn_close).Add(this, &CampaignPopup::HidePopup);
}

void CampaignPopup::InitTabs() {
    for (int day = 1; day <= CampaignUtils::GetHighestDay(); ++day) {
        auto tab = Utils::InstantiatePrefab<CampaignPopupTabView>("GUIPrefabs/Campaign/CampaignPopupTabView",
                                                                  tabContainer->gameObject);
        tab->gameObject->name = fmt::format("Day{}", day);
        tab->Init(day, {this, &CampaignPopup::ShowQuestTab});
        tabViews.push_back(tab);
    }
}

void CampaignPopup::Show(const ShowCampaignParameters& wanted) {
    parameters = wanted;
    SetActive(true);
    // Locks come before the tab is chosen: unlocked starts as false, and a tab that is still
    // locked answers Select with a tooltip instead of its quests.
    ShowLocks();
    currentTab = GetFirstShowTab();
    ShowTab();
    masterQuestPreview->Show();
    // The timer starts anew and the text is written at once, as OnFrame would leave the old one
    // until the interval has run out.
    interval = 1;
    UpdateTimeDisplay();
}

int CampaignPopup::GetFirstShowTab() {
    const int highest = CampaignUtils::GetHighestDay();
    // The earliest day with something to claim wins.
    for (int day = 1; day <= highest; ++day)
        if (CampaignUtils::IsDayClaimable(day)) return day;
    // Otherwise it is today's tab, kept within the tabs there are: with 7 days, day 9 gives 7 and
    // day 0 gives 1. The clamp needs a highest day of at least 1.
    return std::clamp(CampaignUtils::GetCurrentDay(), 1, highest);
}

void CampaignPopup::Refresh() {
    ShowTab();
    masterQuestPreview->Refresh();
    UpdateTimeDisplay();
}

void CampaignPopup::BeginDay() {
    if (ActiveAndEnabled()) ShowTab();
}

void CampaignPopup::ShowLocks() {
    const int today = CampaignUtils::GetCurrentDay();
    for (auto& tab : tabViews) tab->ShowLock(today);
}

void CampaignPopup::ShowTab() {
    for (auto& tab : tabViews) tab->OnChangeTab(currentTab);
}

void CampaignPopup::ShowQuestTab(int day) {
    currentTab = day;
    questContainer->Show(day);
}

void CampaignPopup::OnFrame() {
    interval -= Time::Delta();
    if (interval > 0) return;
    interval = 1;
    ShowLocks();
    UpdateTimeDisplay();
}

void CampaignPopup::UpdateTimeDisplay() {
    lb_endTime->text = app::RemainingTime(CampaignUtils::GetEndTime(), "CAMPAIGN_TIME_REMAIN");
}

void CampaignPopup::HidePopup() {
    if (masterQuestPreview->CurrentMode() == CampaignMasterQuestPreview::Mode::Selector)
        return masterQuestPreview->BackToPreview();
    masterQuestPreview->Hide();
    Hide();
    // The parameters are emptied before the callback runs, so it is called once for each Show, and
    // new parameters set by a callback that opens the popup again are not wiped.
    std::exchange(parameters, {}).onClosePopup();
}

}
