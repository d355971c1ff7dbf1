/*
 * Declares the rows and popups for daily quests and achievements. A row's Show is given one config
 * item, and the overrides answer the base row's questions about that item: name, progress, reward
 * and whether it can be claimed. The popups hold the lists, and their UpdateData is public so that
 * they can be redrawn from outside while open.
 */
#pragma once
#include "engine/ui/lists.h"
#include "game/live/quest_row.h"
#include "game/live/quests/quest_signals.h"
#include "game/ui_services/popup.h"

namespace shop {
// Declared by name alone: the popup just holds a Ref to it, and users of this header need not
// include the shop.
class ButtonWatchAds;
}

// The lists of daily quests and achievements.
namespace live {

class DailyQuestRowView : public AbsQuestRowView {
    RECORD(DailyQuestRowView, AbsQuestRowView)
    void Show(const Ref<config::DailyQuestConfig::QuestItem>& quest);

protected:
    // What a click on the claim button does is left to the kind of row, as each kind has a claim
    // signal with its own type of item.
    void ClickClaim() override;
    bool HasClaimed() override;
    bool CanClaim() override;
    int QuestRequire() override;
    int CurProgress() override;
    Ref<player_data::ItemInfo> RewardItemInfo() override { return questItem->GetReward(); }
    std::string AchivementIcon() override { return questItem->icon; }
    std::string QuestName() override;
    std::string QuestDesc() override;

private:
    // Must be set before the base row asks for the reward or icon, since those overrides use it
    // unchecked.
    Ref<config::DailyQuestConfig::QuestItem> questItem;
};

// The quest above them, which asks for all others. Its bar and reward stay when it is claimed.
class MasterQuestView : public AbsQuestRowView {
    RECORD(MasterQuestView, AbsQuestRowView)
    void Show(const Ref<config::DailyQuestConfig::MasterQuestItem>& quest);

protected:
    void ClickClaim() override;
    bool HasClaimed() override;
    bool CanClaim() override;
    int QuestRequire() override;
    int CurProgress() override;
    Ref<player_data::ItemInfo> RewardItemInfo() override { return questItem->GetReward(); }
    std::string AchivementIcon() override { return questItem->icon; }
    std::string QuestName() override;
    std::string QuestDesc() override;
    bool DisableRewardWhenComplete() override { return false; }
    bool DisableProgressWhenComplete() override { return false; }

private:
    // Has its own item type, which is why this class does not share the field of the daily rows.
    Ref<config::DailyQuestConfig::MasterQuestItem> questItem;
};

// Another set can be had for a video until the first reward is taken.
class DailyQuestPopup : public ui_services::BasePopup {
    RECORD(DailyQuestPopup, ui_services::BasePopup)
    FIELD(Ref<ListView>, table);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, masterQuestContainer);
    FIELD(Ref<GameObject>, wg_reset);
    FIELD(Ref<GameObject>, btn_unavailableReset);

    // Takes what is to follow the closing, which lets a chain of screens wait for this one.
    void Show(Callback<> whenClosed);
    void UpdateData();
    void Hide() override;
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;

private:
    void InitRow();
    void InitMasterQuest();
    void UpdateMasterQuest();
    Ref<MasterQuestView> masterQuestView;
    Ref<shop::ButtonWatchAds> buttonWatchAds;
    Callback<> onClose;
};

// Tells that a new set has come, above that list.
class NewDailyQuestNotifyPopup : public ui_services::BasePopup {
    RECORD(NewDailyQuestNotifyPopup, ui_services::BasePopup)
    FIELD(Ref<engine::PlayTween>, PlayTween);
    void Show() { SetActive(true); }
    // The back key does not close the notice, while the list beneath it does answer to that key.
    bool EnableBack() override { return false; }
    bool AddToListShow() override { return false; }  // or the back key would wait for it
};

class AchievementRowView : public AbsQuestRowView {
    RECORD(AchievementRowView, AbsQuestRowView)
    void Show(const Ref<config::JsonAchievementConfig::AchievementItem>& achievement);

protected:
    void ClickClaim() override;
    bool HasClaimed() override;
    // Compares progress alone and does not ask whether the reward was taken; HasClaimed answers
    // that. With 10 required, 9 is too little, while 10 and 12 will do.
    bool CanClaim() override { return CurProgress() >= QuestRequire(); }
    int QuestRequire() override;
    int CurProgress() override;
    Ref<player_data::ItemInfo> RewardItemInfo() override { return itemConfig->GetReward(); }
    std::string AchivementIcon() override { return itemConfig->icon; }
    std::string QuestName() override;
    std::string QuestDesc() override;

private:
    // The achievement this row stands for, read unchecked by the reward and icon overrides.
    Ref<config::JsonAchievementConfig::AchievementItem> itemConfig;
};

// Unlike the daily list it takes no callback, so nothing can be made to wait for its closing.
class AchievementPopup : public ui_services::BasePopup {
    RECORD(AchievementPopup, ui_services::BasePopup)
    FIELD(Ref<ListView>, table);
    FIELD(Ref<GameObject>, resources_container);

    void Show();
    void UpdateData();
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;
    void onEnable() override;
};

}
