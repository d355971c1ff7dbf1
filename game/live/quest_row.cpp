/*
 * Fills one row of a quest list by asking the derived row for its state, texts and reward, so that
 * kind of row must have stored its quest before Show runs.
 */
#include "game/live/quest_row.h"
#include "game/items/display/item_icons.h"
#include "game/live/gift_view.h"

namespace live {

namespace Utils = items::Utils;

static constexpr int iconHeight = 82;

void AbsQuestRowView::OnCreate() { OnClick(btn_claim).Add(this, &AbsQuestRowView::ClickClaim); }

void AbsQuestRowView::Show() {
    const bool claimed = HasClaimed();
    btn_claim->SetActive(!claimed && CanClaim());
    wg_claimed->SetActive(claimed);
    // A claimed row loses its bar and reward unless the derived row overrides these questions,
    // which answer true by default.
    ProgressBar->gameObject->SetActive(!claimed || !DisableProgressWhenComplete());
    wg_reward->SetActive(!claimed || !DisableRewardWhenComplete());
    live::ShowProgress(CurProgress(), QuestRequire(), *ProgressBar, *lb_progress);

    Utils::UpdateIcon(sp_icon, AchievementIcon(), items::AtlasName::ICON_ATLAS);
    Utils::ResizeBaseOn(sp_icon, Aspect::HeightLeads, iconHeight);
    ShowGift(*RewardItemInfo(), sp_rewardIcon, lb_rewardQuantity);
    lb_desc1->text = QuestName();
    lb_desc2->text = QuestDesc();
}

void ShowProgress(int done, int asked, engine::ProgressBar& bar, Label& count) {
    // Divided as floats, or 3 of 7 would be 0. With 10 of 7 the bar is given about 1.43.
    bar.SetValue(float(done) / float(asked));
    count.text = "[b]" + Utils::NumberQuantityFormat(done) + "/" + Utils::NumberQuantityFormat(asked) + "[/b]";
}

}
