/*
 * Fills one icon and its amount from an ItemInfo, and registers the component.
 */
#include "game/items/display/amount_view.h"
#include "game/items/display/item_icons.h"

namespace lobby {
using player_data::ItemInfo;
using ui_services::Utils::NumberQuantityFormat;

static constexpr int rewardIconSize = 38;
static const Registered<CharacterLevelUpRewardView> registered;

void CharacterLevelUpRewardView::Show(const ItemInfo& item) {
    // Undoes an earlier Hide, so a view can be used again for another item.
    gameObject->SetActive(true);
    lb_quantity->text = "[b]x" + NumberQuantityFormat(item.value);
    items::Utils::GetIconResources(item.type, sp_icon, item.value);
    items::Utils::ResizeIconResources(item.type, rewardIconSize, sp_icon);
}

}
