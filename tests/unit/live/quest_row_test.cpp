#include "game/live/quest_row.h"
#include "game/records/item_info.h"
#include "tests/unit/stage.h"

using namespace live;
using player_data::ItemInfo;
using player_data::ItemType;

namespace {

// Starts at 300 of 1200, so it can't be claimed until a test raises `done`. A click only sets
// `isClaimed`.
class SampleRow : public AbsQuestRowView {
    RECORD(SampleRow, AbsQuestRowView)
    int done = 300;
    bool isClaimed = false;
    // Answers DisableRewardWhenComplete in reverse: true keeps the reward visible after the claim.
    bool keepsReward = false;

    void ClickClaim() override { isClaimed = true; }
    bool HasClaimed() override { return isClaimed; }
    bool CanClaim() override { return done >= QuestRequire(); }
    int QuestRequire() override { return 1200; }
    int CurProgress() override { return done; }
    Ref<ItemInfo> RewardItemInfo() override { return Make<ItemInfo>(ItemType::SkillPoint, 2, 1); }
    std::string AchievementIcon() override { return "icon_dailyQuest"; }
    std::string QuestName() override { return "Name"; }
    std::string QuestDesc() override { return "Task"; }
    bool DisableRewardWhenComplete() override { return !keepsReward; }
};

struct QuestRow : Stage {
    QuestRow() {
        Screen::Open(64, 64, true, "");
        auto object = GameObject::New("Row", panel);
        // Kept inactive until its fields are filled, so the row never becomes active with a widget
        // missing.
        object->SetActive(false);
        row = object->Add<SampleRow>();
        for (auto* sprite : {&row->sp_icon, &row->sp_rewardIcon}) *sprite = Box<Sprite>(object, {}, 9, 9);
        for (auto* label : {&row->lb_desc1, &row->lb_desc2, &row->lb_progress, &row->lb_rewardQuantity})
            *label = Box<Label>(object, {}, 9, 9);
        for (auto* part : {&row->wg_reward, &row->btn_claim, &row->wg_claimed}) *part = GameObject::New("Part", object);
        row->ProgressBar = GameObject::New("Bar", object)->Add<ProgressBar>();
        object->SetActive(true);
    }
    ~QuestRow() override { Screen::Close(); }
    Ref<SampleRow> row;
};

}

TEST_F(QuestRow, GoesFromProgressOverItsButtonToClaimed) {
    row->Show();
    EXPECT_EQ(row->lb_progress->text, "[b]300/1,200[/b]");
    // 300 / 1200 is exactly 0.25 as a float, so no tolerance is needed.
    EXPECT_EQ(row->ProgressBar->value, 0.25f);
    // The sprite was made 9 high, so the 40 comes from Show.
    EXPECT_EQ(row->sp_rewardIcon->Height(), 40);
    EXPECT_FALSE(row->btn_claim->Active());

    row->done = 1200;
    row->Show();
    ASSERT_TRUE(row->btn_claim->Active());
    // The click has to travel through the button to ClickClaim; the Show after it then finds
    // HasClaimed true.
    Touches::Click(row->btn_claim);
    row->Show();
    EXPECT_TRUE(row->wg_claimed->Active());
    EXPECT_FALSE(row->btn_claim->Active() || row->wg_reward->Active() || row->ProgressBar->gameObject->Active());

    row->keepsReward = true;
    row->Show();
    EXPECT_TRUE(row->wg_reward->Active());
}
