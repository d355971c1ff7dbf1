/*
 * Puts one reward into an icon and a label: the type decides picture, size and whether the text is
 * a name or an amount.
 */
#include "game/live/gift_view.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"

namespace live {

using player_data::ItemInfo;
using player_data::ItemType;
namespace Utils = items::Utils;

static constexpr int skillPointHeight = 40;

static void ShowIcon(const ItemInfo& gift, const Ref<Sprite>& icon, int box) {
    const bool isSkillPoint = gift.type == ItemType::SkillPoint;
    Utils::GetIconResources(gift.type, icon, gift.value);
    Utils::ResizeIconResources(gift.type, box, icon);
    // Replaces the size just set from the box: a skill point is 40 high even in a box of 82.
    if (isSkillPoint) Utils::ResizeBaseOn(icon, Aspect::HeightLeads, skillPointHeight);
    icon->gameObject->SetLocalPosition(Vector3(0, isSkillPoint ? 5 : 0, 0));
}

bool ShowGift(const ItemInfo& gift, const Ref<Sprite>& icon, const Ref<Label>& name, int box) {
    bool isAmount = false;
    ShowIcon(gift, icon, box);
    // A reused label may still carry the rarity style of its last gift, and the amount case sets
    // just the text.
    Utils::ClearRarityStyle(name);
    switch (gift.type) {
        case ItemType::RandomEquipment: Utils::GetRandomEquipmentCardName(gift.value, name); break;
        case ItemType::RandomRune: Utils::GetRandomRuneCardName(gift.value, name); break;
        case ItemType::RandomPet: Utils::GetRandomPetCardName(gift.value, name); break;
        case ItemType::CraftingMaterial: Utils::GetMaterialName(gift.value, name); break;
        default: isAmount = true; name->text = Utils::NumberQuantityFormat(gift.value);
    }
    // Has to follow the switch, which sets the text anew. A quantity of 3 adds " (x3)", while 1
    // adds nothing.
    if (gift.quantity > 1) name->text += fmt::format(" (x{})", gift.quantity);
    return isAmount;
}

}
