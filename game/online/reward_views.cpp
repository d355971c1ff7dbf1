/*
 * Fills the reward views that already lie below a row and lights up reward buttons. ShowRewards
 * deals the list out in order, hides the views left over and lays the row out again; rewards
 * beyond the number of views aren't shown.
 */
#include "game/online/reward_views.h"
#include "engine/scene/tween.h"
#include "game/battle/effects/effect_table.h"
#include "game/live/gift_view.h"

namespace online {

using battle::EffectPathIndex;

static const Registered<RewardListItemView> registered;

RewardButton::RewardButton(Ref<GameObject> shown)
    : button(std::move(shown)), fx(battle::InstantiateUIFx(EffectPathIndex::Spark, button, 3, true)) {
    if (fx) fx->SetLocalPosition({0, 0, -10});
}

void RewardButton::Beckon(bool on) {
    for (auto& tween : button->All<Tweener>()) {
        // Reset also when switched off, so the button rests at the start of its tweens and not
        // midway.
        tween->ResetToBeginning();
        tween->SetEnabled(on);
    }
    if (fx) fx->SetActive(on);
}

void RewardListItemView::Show(const player_data::ItemInfo& item) {
    gameObject->SetActive(true);
    const bool isAmount = live::ShowGift({item.type, item.value, 1}, sp_icon, lb_name, box);
    // Must follow ShowGift, which fills the label and tells whether it holds an amount.
    if (isAmount) lb_name->text = beforeAmount + lb_name->text;
    lb_number->text = item.quantity > 1 ? fmt::format("x{}", item.quantity) : "";
}

void ShowRewards(const player_data::ItemList& rewards, const Ref<Table>& row) {
    std::size_t shown = 0;
    for (auto& view : row->gameObject->AllBelow<RewardListItemView>(true)) {
        if (shown < rewards.size()) view->Show(*rewards[shown]);
        else view->gameObject->SetActive(false);
        ++shown;
    }
    row->Reposition();
}

Color ColourOfPlace(int place) {
    static const Color colours[] = {Color::Hex(0xffc46b), Color::Hex(0xd9dce3), Color::Hex(0xe0a070),
                                    Color::Hex(0xbdb6d6)};
    // Places from 3 on share the fourth colour; `place` must not be negative.
    return colours[std::min(place, 3)];
}

}
