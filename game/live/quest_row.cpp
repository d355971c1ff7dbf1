#include "game/live/quest_row.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"

namespace live {

using player_data::ItemType;
namespace Utils = items::Utils;

static constexpr int iconSize = 82, skillPointSize = 40;

void AbsQuestRowView::OnCreate() { OnClick(btn_claim).Add(this, &AbsQuestRowView::ClickClaim); }

void AbsQuestRowView::Show() {
    const bool claimed = HasClaimed();
    const auto reward = RewardItemInfo();
    btn_claim->SetActive(!claimed && CanClaim());
    wg_claimed->SetActive(claimed);
    ProgressBar->gameObject->SetActive(!claimed || !DisableProgressWhenComplete());
    wg_reward->SetActive(!claimed || !DisableRewardWhenComplete());
    ShowProgress();

    Utils::UpdateIcon(sp_icon, AchivementIcon(), items::AtlasName::ICON_ATLAS);
    Utils::ResizeBaseOn(sp_icon, Aspect::HeightLeads, iconSize);
    ShowReward(*reward);
    lb_desc1->text = QuestName();
    lb_desc2->text = QuestDesc();
}

void AbsQuestRowView::ShowProgress() {
    const int done = CurProgress();
    const int asked = QuestRequire();
    ProgressBar->SetValue(float(done) / float(asked));
    lb_progress->text = "[b]" + Utils::NumberQuantityFormat(done) + "/" + Utils::NumberQuantityFormat(asked) + "[/b]";
}

void AbsQuestRowView::ShowReward(const player_data::ItemInfo& reward) {
    Utils::GetIconResources(reward.type, sp_rewardIcon, reward.value);
    Utils::ResizeIconResources(reward.type, iconSize, sp_rewardIcon);
    lb_rewardQuantity->text = Utils::NumberQuantityFormat(reward.value);
    lb_rewardQuantity->color = Color{1, 1, 1, 1};
    if (reward.type == ItemType::RandomEquipment) Utils::GetRandomEquipmentCardName(reward.value, lb_rewardQuantity);
    if (reward.type == ItemType::RandomRune) Utils::GetRandomRuneCardName(reward.value, lb_rewardQuantity);

    const bool isSkillPoint = reward.type == ItemType::SkillPoint;
    sp_rewardIcon->gameObject->SetLocalPosition(Vector3(0, isSkillPoint ? 5 : 0, 0));
    if (isSkillPoint) Utils::ResizeBaseOn(sp_rewardIcon, Aspect::HeightLeads, skillPointSize);
}

}
