/*
 * Runs one card from its place in the pack to its open face, and picks the art for its kind. Show
 * fills it in face down, FlyTo brings it to its place, and Activate lets a tap reach TurnOver,
 * which can also be called directly. The turn is a motion that calls Turn, and Reveal swaps back
 * for front halfway through. OnFrame then counts down to the moment when the item's details can be
 * opened.
 */
#include "game/shop/cards/card_view.h"
#include "game/app/service.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/current_hero.h"
#include "game/ui_services/sound_manager.h"

namespace shop {

using items::Rarity;
using player_data::ItemInfo;
using player_data::ItemType;
using ui_services::UISfx;

static const Registered<DrawCardChangeTexture, DrawShopBoughtCardView> views;

// ---- The art

DrawCardType GetDrawCardType(const ItemInfo& item) {
    switch (item.type) {
        case ItemType::Pet: return DrawCardType::PET;
        case ItemType::Rune: {
            // A rune is an ore if the name of its type contains REFORGE. Without rune data it
            // counts as an ordinary rune.
            const bool isOre = item.Rune && ToText(item.Rune->type).find("REFORGE") != std::string::npos;
            return isOre ? DrawCardType::ORE_RUNE : DrawCardType::RUNE;
        }
        // Converted by name, not by number, so the two enums may differ in order but have to share
        // their names.
        default: return ToEnum(ToText(item.EquipmentConfigId->EquipmentType), DrawCardType::WEAPON);
    }
}

static const char* SuffixOf(DrawCardType type) {
    switch (type) {
        case DrawCardType::WEAPON: return "weapon";
        case DrawCardType::CHEST_ARMOR:
        case DrawCardType::HELMET:
        case DrawCardType::PANT: return "armor";
        case DrawCardType::AMULET:
        case DrawCardType::RING: return "accessory";
        case DrawCardType::COSMETIC_WEAPON: return "cosmeticWeapon";
        case DrawCardType::COSMETIC_HELMET:
        case DrawCardType::COSMETIC_CHEST_ARMOR: return "cosmeticArmor";
        case DrawCardType::COSMETIC_WING: return "cosmeticWing";
        case DrawCardType::RUNE: return "rune";
        case DrawCardType::PET: return "pet";
        case DrawCardType::ORE_RUNE: return "oreRune";
        case DrawCardType::ANCIENT: return "ancient";
    }
    return "";
}

void DrawCardChangeTexture::SetCardType(DrawCardType type) {
    for (auto& picture : gameObject->AllBelow<Sprite>(true)) {
        if (!picture->sprite.starts_with("card_texture")) continue;
        // Everything up to the last underscore stays: card_texture_back_weapon becomes
        // card_texture_back_pet for PET. The prefix checked above guarantees that there is an
        // underscore.
        auto name = picture->sprite.substr(0, picture->sprite.rfind('_') + 1) + SuffixOf(type);
        // Art that has no variant for this kind keeps the sprite it had.
        if (picture->atlas->Holds(name)) picture->sprite = name;
    }
}

// ---- The card

static Rarity RarityOf(const ItemInfo& item) {
    if (item.type == ItemType::Rune) return items::Utils::ConvertRarity(item.Rune->rarity);
    return item.type == ItemType::Pet ? item.PetConfigId->Rarity : item.EquipmentConfigId->Rarity;
}

bool DrawShopBoughtCardView::IsHighQuality(const ItemInfo& item) {
    return RarityOf(item) >= (item.type == ItemType::Rune ? Rarity::RARE : Rarity::LEGENDARY);
}

void DrawShopBoughtCardView::OnCreate() {
    touch = TouchArea::Of(gameObject);
    // A card in flight ignores taps until Activate is called.
    touch->SetEnabled(false);
    touch->onClick.Add(this, &DrawShopBoughtCardView::TurnOver);
}

// Leaves isOpen alone, so a card that has been turned stays spent and a new item needs a new card.
void DrawShopBoughtCardView::Show(const Ref<ItemInfo>& item) {
    isHigh = IsHighQuality(*item);
    back->SetActive(true);
    front->SetActive(false);
    flash->SetActive(false);
    light->SetActive(isHigh);
    ShowFace(item);
}

void DrawShopBoughtCardView::ShowFace(const Ref<ItemInfo>& item) {
    itemView->EnableViewInfo(false);
    itemView->Show(item);
    front->Get<Sprite>()->sprite = fmt::format("rank_{}", int(RarityOf(*item)));
    items::Utils::GetEquipmentBgRarity(RarityOf(*item), sp_rarity);
    items::Utils::GetEquipmentRarityTitle(RarityOf(*item), lb_rarity);
    // Read for every kind of item, though only equipment names use it, so there must be a current
    // hero.
    const int group = player_data::CurrentHero()->groupId;
    if (item->type == ItemType::Rune) items::Utils::GetRuneName(item->Rune->type, item->Rune->rarity, lb_name);
    else if (item->type == ItemType::Pet) items::Utils::GetPetName(item->PetConfigId, lb_name);
    else items::Utils::GetEquipmentName(item->EquipmentConfigId, group, lb_name);
}

// On a bow, spinning down from the mouth of the pack.
void DrawShopBoughtCardView::FlyTo(const Vector3& from, const Vector3& place, float delay) {
    constexpr float duration = 0.5f, height = 110, smallest = 0.35f, spin = 200;
    // Time below 0 is the wait before the flight, when the card sits at `from` with size 0. The
    // flight itself is 0 to 1.
    auto fly = [this, from, place](float time) {
        const float part = Ease(Easing::CubicOut, std::clamp(time, 0.0f, 1.0f));
        // The factor 4p(1 - p) is 0 at both ends and 1 in the middle, so the bow peaks at the full
        // height of 110.
        const float bow = height * 4 * part * (1 - part);
        gameObject->SetLocalPosition(from + (place - from) * part + Vector3(0, bow, 0));
        gameObject->SetLocalEulerAngles({0, 0, spin * (1 - part) * (place.x < from.x ? 1 : -1)});
        const float size = time < 0 ? 0 : smallest + (1 - smallest) * part;
        gameObject->SetLocalScale({size, size, 1});
    };
    // Applied at once, so the card is not seen at its old place and size before the motion's first
    // step. With a delay of 0.1 the time starts at -0.2 and covers 1.2 in 0.6 seconds, which
    // leaves exactly 0.5 for the flight.
    fly(-delay / duration);
    Motion::Start(gameObject, -delay / duration, 1, delay + duration, Easing::Linear, fly);
}

void DrawShopBoughtCardView::TurnOver() {
    // A tap and a call from the popup may both arrive; only the first one gets through.
    if (std::exchange(isOpen, true)) return;
    touch->SetEnabled(false);
    countdown = detailDelay;
    if (auto& sounds = app::Service::Get<ui_services::SoundManager>())
        sounds->PlaySfx(isHigh ? UISfx::SHOP_CHEST_REVEAL_HIGH_GRADE_ITEM : UISfx::SHOP_CHEST_REVEAL_ITEM,
                        {.checkInterrupt = true});
    Motion::Start(gameObject, -1, 1, isHigh ? highTurnDuration : turnDuration, Easing::SineInOut,
                  {this, &DrawShopBoughtCardView::Turn});
}

// From -1, face down, to 1, face up. On its edge it is nearest to the player.
void DrawShopBoughtCardView::Turn(float progress) {
    // Growth is 0 at both ends and greatest on the edge, 1.3 for a precious card and 1.1 for
    // others. At -0.5 a precious card has size 1.225 and is 0.6125 wide.
    const float size = 1 + (isHigh ? 0.3f : 0.1f) * (1 - progress * progress);
    card->SetLocalScale({std::max(std::abs(progress) * size, 0.01f), size, 1});
    // The motion may step over 0 exactly, so the first value at or past it counts. The check on
    // `front` keeps Reveal to one call.
    if (progress >= 0 && !front->ActiveSelf()) Reveal();
}

void DrawShopBoughtCardView::Reveal() {
    back->SetActive(false);
    front->SetActive(true);
    if (!isHigh) return;
    flash->SetActive(true);
    onHighGrade();
}

void DrawShopBoughtCardView::OnFrame() {
    if (countdown <= 0) return;
    countdown -= Time::Delta();
    // Happens once, since the early return above catches every later frame.
    if (countdown <= 0) itemView->EnableViewInfo(true);
}

}
