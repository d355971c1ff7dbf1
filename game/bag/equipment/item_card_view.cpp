/*
 * Fills the face of a card with picture and tier, and on a tap asks for a popup with more about
 * it. Show must come first, as it keeps the info that the tap reads later. Runes go to a popup of
 * their own, while pets and equipment are wrapped as items and sent with what the hero uses now,
 * for comparison.
 */
#include "game/bag/equipment/item_card_view.h"
#include "engine/core/guard.h"
#include "game/app/signals.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/bag/runes/rune_signals.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/current_hero.h"

namespace items {

using app::SignalManager;
using player_data::CurrentHero;
using player_data::ItemInfo;
using player_data::ItemType;

static const Registered<ItemInfo3DCoreView> view;

namespace {

struct Face {
    AtlasIcon picture;
    std::string tier;
};

Face FaceOf(const ItemInfo& info) {
    // A rune has no tier; the empty text also wipes the tier of a card shown before.
    if (info.type == ItemType::Rune) return {Utils::GetRuneIcon3D(info.Rune), ""};
    if (info.type == ItemType::Pet)
        return {Utils::GetPetIcon3D(info.PetConfigId), Utils::GetEquipmentTierTitle(info.PetConfigId->Tier, false)};
    // Only equipment needs the hero, because its picture depends on his group and sub id.
    auto hero = CurrentHero();
    auto& equipment = info.EquipmentConfigId;
    return {Utils::GetEquipmentIcon3D(hero->groupId, hero->subId, equipment),
            Utils::GetEquipmentTierTitle(equipment->Tier, false)};
}

void ShowPreview(const Ref<IItem>& item, const Ref<IItem>& used) {
    SignalManager::Get<ShowPreviewPopupInShopSignal>()->Dispatch(
        ShowEquipmentPreviewParameter(item, {}, {}).SetCompareWith(used));
}

}

void ItemInfo3DCoreView::OnCreate() { OnClick(btn_detail).Add(this, &ItemInfo3DCoreView::ViewDetail); }

void ItemInfo3DCoreView::Show(const Ref<ItemInfo>& info) {
    itemInfo = info;
    const Face face = FaceOf(*info);
    tierLb->text = face.tier;
    // Without an atlas the icon is left as it was; the tier is already set by then.
    if (!face.picture.atlas) return;
    icon->atlas = face.picture.atlas;
    icon->sprite = face.picture.name;
}

void ItemInfo3DCoreView::ViewDetail() {
    Guard(LogLevel::Error, [&] { ShowInfo(); });
}

void ItemInfo3DCoreView::ShowInfo() {
    auto hero = CurrentHero();
    if (itemInfo->type == ItemType::Rune) {
        SignalManager::Get<ShowViewRuneInfoPopupInShopSignal>()->Dispatch(itemInfo->Rune);
    } else if (itemInfo->type == ItemType::Pet) {
        ShowPreview(Make<PetCollectData>(itemInfo->PetConfigId, -1),
                    hero->inventoryData->GetPetCollectData(hero->petEquippedData->GetPetCollectId()));
    } else if (itemInfo->type == ItemType::Equipment) {
        auto offered = Make<EquipmentCollectData>(itemInfo->EquipmentConfigId, -1);
        // The hero's counterpart is looked up at the tap, so it matches what he wears at that
        // moment.
        ShowPreview(offered, EquipmentTools::WornInPlaceOf(*hero, offered));
    }
}

}
