#pragma once
#include "engine/scene/context.h"
#include "engine/ui/controls.h"
#include "game/app/signals.h"

namespace player_data {
class ItemInfo;
}

namespace live {
using namespace engine;

// "10/7" where the player has done more than is asked.
void ShowProgress(int done, int asked, engine::ProgressBar& bar, Label& count);

// One line of a list of quests or achievements: what is asked, how far it is, and its reward. A row of its own kind
// stores its quest when the list fills it, then calls Show.
class AbsQuestRowView : public View {
    RECORD(AbsQuestRowView, View)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_desc1);
    FIELD(Ref<Label>, lb_desc2);
    FIELD(Ref<engine::ProgressBar>, ProgressBar);
    FIELD(Ref<Label>, lb_progress);
    FIELD(Ref<GameObject>, wg_reward);
    FIELD(Ref<Sprite>, sp_rewardIcon);
    FIELD(Ref<Label>, lb_rewardQuantity);
    FIELD(Ref<GameObject>, btn_claim);
    FIELD(Ref<GameObject>, wg_claimed);

    void Show();
    virtual void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;
    virtual void ClickClaim() = 0;
    virtual bool HasClaimed() = 0;
    virtual bool CanClaim() = 0;
    virtual int QuestRequire() = 0;  // at least 1
    virtual int CurProgress() = 0;
    virtual Ref<player_data::ItemInfo> RewardItemInfo() = 0;
    virtual std::string AchievementIcon() = 0;
    virtual std::string QuestName() = 0;
    virtual std::string QuestDesc() = 0;
    virtual bool DisableRewardWhenComplete() { return true; }
    virtual bool DisableProgressWhenComplete() { return true; }
};

// One whose quest is a row of a table with icon and reward, and is claimed by a signal of its own.
template <class Quest, class ClaimSignal>
class TableQuestRow : public AbsQuestRowView {
public:
    void Show(const Ref<Quest>& shown) {
        quest = shown;
        AbsQuestRowView::Show();
    }

protected:
    void ClickClaim() override { app::SignalManager::Get<ClaimSignal>()->Dispatch(quest); }
    Ref<player_data::ItemInfo> RewardItemInfo() override { return quest->GetReward(); }
    std::string AchievementIcon() override { return quest->icon; }

    Ref<Quest> quest;
};

}
