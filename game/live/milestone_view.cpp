/*
 * Draws one milestone of an event from three flags, next, claimed and reached, and lets its
 * particles show only while the cell is inside its list.
 */
#include "game/live/milestone_view.h"
#include "engine/ui/key_focus.h"
#include "game/battle/effects/effect_table.h"
#include "game/ui_services/utils.h"

namespace live {

static const Registered<MilestoneView> view;

void MilestoneView::OnCreate() {
    sparkles = battle::InstantiateUIFx(battle::EffectPathIndex::EventItemCard, wg_claimable, 7, true);
}

// A list cuts off its cells, but not their particles.
void MilestoneView::OnFrame() {
    auto list = Panel::Of(gameObject);
    // Outside a list there is no panel to ask, and the sparkles stay as they are.
    if (sparkles && list) sparkles->SetActive(list->Shows(gameObject->Position()));
}

void MilestoneView::Show(const Ref<player_data::ItemInfo>& item, int threshold, State state) {
    // A reached, unclaimed milestone sparkles and hides its number; the next one keeps its number
    // and loses the mask; a claimed one has the tick.
    const bool claimable = state.reached && !state.claimed;
    const bool isNear = state.next || claimable;
    reward->Show(item);
    lb_count->text = ui_services::Utils::NumberQuantityFormat(threshold);
    Get<TouchArea>()->SetEnabled(isNear);
    NextStep::Mark(gameObject, claimable);
    wg_claimable->SetActive(claimable);
    wg_mask->SetActive(!isNear);
    wg_ahead->SetActive(!state.reached && !state.claimed);
    wg_tick->SetActive(state.claimed);
    wg_count->SetActive(!claimable && !state.claimed);
}

}
