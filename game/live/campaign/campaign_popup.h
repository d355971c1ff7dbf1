/*
 * Declares the screen on which the campaign's quests are laid out day by day. CampaignPopup owns
 * one tab for each day; choosing an unlocked tab fills the quest container with rows, and each row
 * fills its reward views. The classes keep only what is on display, such as a row's quest or the
 * chosen day, while progress, claims and red dots are asked of CampaignUtils whenever they are
 * needed.
 */
#pragma once
#include "engine/core/date.h"
#include "engine/ui/lists.h"
#include "game/doors/campaign_signals.h"
#include "game/live/campaign/final_reward.h"
#include "game/live/quest_row.h"
#include "game/ui_services/badge.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/tab_view.h"

namespace live {

// ---- Red dots

class MainSceneCampaignNotify : public ui_services::AbsButtonNotify {
    RECORD(MainSceneCampaignNotify, ui_services::AbsButtonNotify)
    bool IsNotify() override;
};

// The tab's Init sets day and only then has the dot checked; until that happens day is 0.
class CampaignPopupTabNotify : public ui_services::AbsButtonNotify {
    RECORD(CampaignPopupTabNotify, ui_services::AbsButtonNotify)
    int day = 0;
    bool IsNotify() override;
};

// ---- The quests of a day

class CampaignRowRewardView : public Component {
    RECORD(CampaignRowRewardView, Component)
    FIELD(Ref<Sprite>, sp_rewardIcon);
    FIELD(Ref<Label>, lb_rewardQuantity);

    void Show(const player_data::ItemInfo& item);
    void Hide() { gameObject->SetActive(false); }
};

class CampaignRowView : public AbsQuestRowView {
    RECORD(CampaignRowView, AbsQuestRowView)
    FIELD(Ref<Grid>, rewardContainer);

    void OnShow(const Ref<config::CampaignQuestItem>& quest);

protected:
    void ClickClaim() override;
    bool HasClaimed() override;
    bool CanClaim() override;
    int QuestRequire() override;
    int CurProgress() override;
    Ref<player_data::ItemInfo> RewardItemInfo() override;
    std::string AchievementIcon() override;
    std::string QuestName() override;
    std::string QuestDesc() override { return ""; }

private:
    // Null until OnShow; the overrides read it without a check, so a row must be given its quest
    // before they are called.
    Ref<config::CampaignQuestItem> questItem;
};

class CampaignQuestContainer : public Component {
    RECORD(CampaignQuestContainer, Component)
    FIELD(Ref<ListView>, table);
    void Show(int day);  // first what can be claimed, last what was
};

// A day that has not come yet only says when it does.
class CampaignPopupTabView : public ui_services::AbsTabView<int> {
    RECORD(CampaignPopupTabView, ui_services::TabView)
    FIELD(Ref<GameObject>, wg_lock);
    FIELD(Ref<CampaignPopupTabNotify>, notify);

    void Init(int tabDay, Callback<int> onSelect);
    void ShowLock(int today);
    void Select() override;
    std::string GetTabName(int day) override;

private:
    // Today as last given to ShowLock, raised to at least 1; Select reckons the opening date from
    // it.
    int currentDay = 0;
    // A tab counts as locked until ShowLock has been called for it.
    bool unlocked = false;
};

// ---- The screen

class CampaignPopup : public ui_services::BasePopup {
    RECORD(CampaignPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_endTime);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<Table>, tabContainer);
    FIELD(Ref<CampaignQuestContainer>, questContainer);
    FIELD(Ref<CampaignMasterQuestPreview>, masterQuestPreview);

    void Show(const ShowCampaignParameters& parameters);
    // Redraws after a claim and keeps the chosen tab.
    void Refresh();
    void BeginDay();  // which may have met a goal
    bool EnableBack() override { return true; }
    void ExecuteBack() override { HidePopup(); }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void InitTabs();
    void ShowLocks();  // midnight opens another day's tab
    void ShowTab();
    void ShowQuestTab(int day);
    static int GetFirstShowTab();
    void UpdateTimeDisplay();
    void HidePopup();  // from the choice of the final reward it first leads back

    ShowCampaignParameters parameters;
    std::vector<Ref<CampaignPopupTabView>> tabViews;
    // A day, counted from 1, and not an index into tabViews, where day 1 stands at 0.
    int currentTab = 1;
    float interval = 0;  // until the next look at the clock
};

}
