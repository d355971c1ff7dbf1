/*
 * Fills the widgets that show equipment, pets, runes and materials, both in the shared ItemCell
 * and in layouts of other screens. An ItemCell first clears what the former item left, then passes
 * its widgets through WidgetsOf to InventoryTools, which does the drawing. Equipment and pets
 * finish with ShowAwakening, which may put a badge in place of the level text just written.
 * ShowGain and ShowSocketsAndSkills are separate calls, and ShowGain must follow the item's Show
 * because it looks at the level that is on display.
 */
#include "game/items/display/item_cell.h"
#include "game/app/localization.h"
#include "game/config/items/ancient_formulas.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/items/equipment/item_logic.h"
#include "game/player_data/current_hero.h"
#include "game/ui_services/utils_screens.h"

namespace items {

using player_data::CurrentHero;
using Widgets = InventoryTools::Widgets;

static const Registered<ItemCell, AwakenLevelView> registered;

// mostEnhanceShown has two uses: it caps the "+" text, and it is the enhancement an item must
// reach before its awakening is shown.
static constexpr int mostEnhanceShown = 20, tierFontSize = 22;
static constexpr int socketsShown = 2;
static const Vector3 awakenBadgePlace{-24, 32, 0};

// ---- The badge of awakening

void AwakenLevelView::Show(int level) {
    gameObject->SetActive(true);
    // Level 0 leaves the badge visible but without a number.
    lb_awaken->text = level == 0 ? "" : "+" + ToText(level);
}

Ref<AwakenLevelView> EquipmentTools::InstantiateAwakenLevelView(const Ref<GameObject>& parent, Vector3 position) {
    auto badge = Utils::InstantiatePrefab<AwakenLevelView>("GUIPrefabs/Equipment/AwakenLevelView", parent);
    badge->gameObject->SetLocalPosition(position);
    // Starts hidden; ShowAwakenLevel decides whether an item gets to show it.
    badge->Hide();
    return badge;
}

// ---- The cell

static Widgets WidgetsOf(const ItemCell& cell) {
    // The values go by position and must follow the field order of Widgets. lb_rightTop serves as
    // lb_rarity and lb_leftTop as lb_enhance; two swapped labels would still compile.
    return {cell.lb_name,     cell.lb_tier,   cell.lb_rightTop, cell.lb_leftTop,
            cell.lb_quantity, cell.sp_rarity, cell.sp_icon};
}

// Cells are reused, so whatever one kind sets and another does not must be reset here: a rune
// after a sword would otherwise keep its tier and level. The marks are left alone, as they belong
// to the screen.
void ItemCell::Clear() {
    for (auto& label : {lb_name, lb_leftTop, lb_rightTop, lb_tier, lb_quantity}) label->text.clear();
    Utils::ClearRarityStyle(lb_name);
    wg_tier->SetActive(false);
    if (awakenLevelView) awakenLevelView->Hide();
}

void ItemCell::ShowAwakening(const IItem& item) {
    if (!awakenLevelView && item.awakenExp() > 0)
        awakenLevelView = EquipmentTools::InstantiateAwakenLevelView(gameObject, awakenBadgePlace);
    // An item without awakening may get here with no badge made yet, which ShowAwakenLevel
    // accepts. A badge from an earlier item is used again.
    InventoryTools::ShowAwakenLevel(item, lb_leftTop, awakenLevelView);
}

void ItemCell::ShowGain(const std::string& now, const std::string& promised) {
    constexpr float besideLevel = 13, alone = 32;
    // The level shows either as text or as the badge, and both count. The marks then sit at height
    // 13 instead of 32; their x stays as the template has it.
    const bool hasLevel = !lb_leftTop->text.empty() || (awakenLevelView && awakenLevelView->gameObject->ActiveSelf());
    auto show = [&](const Ref<GameObject>& mark, const std::string& gain) {
        mark->GetBelow<Label>(true)->text = gain;
        // An empty gain hides its mark, so a caller picks one of the two by leaving the other
        // empty.
        mark->SetActive(!gain.empty());
        mark->SetLocalPosition({mark->LocalPosition().x, hasLevel ? besideLevel : alone, 0});
    };
    show(wg_statDiff, now);
    show(lb_promise->gameObject, promised);
}

void ItemCell::ShowSocketsAndSkills(const Ref<EquipmentCollectData>& item) {
    auto row = table_rune->gameObject;
    // No item counts as no sockets, and an item with three shows two.
    int count = item ? std::min(int(item->runeSlots.size()), socketsShown) : 0;
    while (int(row->Children().size()) < count) Utils::AddChild("GUIPrefabs/Rune/SocketIcon", row);
    // Runs over all children, not just count, to hide icons left from an item with more sockets.
    // Those past count must skip the rest, since runeSlots may have no entry for them.
    for (int i = 0; i < int(row->Children().size()); ++i) {
        row->Child(i)->SetActive(i < count);
        if (i >= count) continue;
        auto& socket = item->runeSlots[std::size_t(i)];
        auto icon = row->Child(i)->Find("Rune");
        // An empty socket keeps its frame and hides only the rune inside.
        icon->SetActive(!socket.IsEmpty());
        if (!socket.IsEmpty()) Utils::GetRuneIcon(socket.runeType, socket.runeRarity, icon->Get<Sprite>());
    }
    if (item) return Utils::ShowEquipmentSkillIcon(skillIcon, item->configId);
    for (auto& icon : skillIcon) icon->gameObject->SetActive(false);
}

void ItemCell::ShowEquipment(const Ref<EquipmentCollectData>& item, bool isCraftMode) {
    auto hero = CurrentHero();
    ShowEquipment(hero->groupId, hero->subId, item, isCraftMode);
}

void ItemCell::ShowEquipment(int groupId, int subId, const Ref<EquipmentCollectData>& item, bool isCraftMode) {
    Clear();
    InventoryTools::ShowEquipmentInSlot(groupId, subId, item, WidgetsOf(*this), isCraftMode);
    // ShowEquipmentInSlot writes no name, so it is added here, for the given group and not for the
    // current hero's.
    Utils::GetEquipmentName(item->configId, groupId, lb_name);
    wg_tier->SetActive(true);
    // Has to come last: it clears the level text that ShowEquipmentInSlot has just written.
    ShowAwakening(*item);
}

void ItemCell::ShowPet(const Ref<PetCollectData>& pet) {
    Clear();
    InventoryTools::ShowPetInInventory(pet, WidgetsOf(*this));
    wg_tier->SetActive(true);
    ShowAwakening(*pet);
}

void ItemCell::ShowRune(const Ref<Rune>& rune) { ShowRune(rune->type, rune->rarity, rune->count()); }

void ItemCell::ShowRune(RuneType type, RuneRarity rarity, int count) {
    Clear();
    InventoryTools::ShowRuneInInventory(type, rarity, count, WidgetsOf(*this));
}

void ItemCell::ShowMaterial(const Ref<CraftingMaterial>& material) {
    ShowMaterial(material->type, material->rarity, material->quantity);
}

void ItemCell::ShowMaterial(CraftingMaterialType type, Rarity rarity, int count) {
    Clear();
    InventoryTools::ShowMaterialInInventory(type, rarity, count, WidgetsOf(*this));
}

void ItemCell::ShowEmpty(EquipmentType slot) {
    ShowEmpty();
    // The outline goes in after the plain ShowEmpty, which clears the icon's sprite.
    Utils::GetEquipmentSlotIconDefault(slot, sp_icon);
}

void ItemCell::ShowEmpty() {
    Clear();
    sp_rarity->atlas = Utils::GetAtlas("Atlases/Theme");
    sp_rarity->sprite = "slot_empty";
    sp_icon->sprite.clear();
}

// ---- Widgets of any layout

static std::string EnhanceText(int level) {
    // 7 gives "+7", 25 gives "+20", and 0 or less gives no text.
    level = std::clamp(level, 0, mostEnhanceShown);
    return level == 0 ? "" : fmt::format("[b]+{}[/b]", level);
}

static void ShowRank(const IItem& item, const Widgets& on) {
    if (on.lb_tier) {
        on.lb_tier->text = Utils::GetEquipmentTierTitle(item.Tier(), true);
        on.lb_tier->fontSize = tierFontSize;
    }
    if (on.lb_rarity) {
        Utils::GetEquipmentRarityTitle(item.Rarity(), on.lb_rarity);
        // The title is emptied again at once; only what else the call sets on the label can
        // remain.
        on.lb_rarity->text.clear();
    }
}

void InventoryTools::ShowEquipmentInSlot(int groupId, int subId, const Ref<EquipmentCollectData>& item,
                                         const Widgets& on, bool isCraftMode) {
    ShowRank(*item, on);
    if (on.lb_enhance) ShowEquipmentEnhanceLevel(item, on.lb_enhance);
    // Labels are tested for none, but sp_rarity and sp_icon are passed on untested, so each layout
    // should bring both.
    Utils::GetEquipmentBgRarity(item->Rarity(), on.sp_rarity);
    Utils::GetEquipmentIcon(groupId, subId, item->configId, on.sp_icon, isCraftMode);
}

void InventoryTools::ShowEquipmentInInventory(const Ref<EquipmentCollectData>& item, const Widgets& on,
                                              bool isCraftMode) {
    auto hero = CurrentHero();
    ShowEquipmentInSlot(hero->groupId, hero->subId, item, on, isCraftMode);
    if (on.lb_name) Utils::GetEquipmentName(item->configId, hero->groupId, on.lb_name);
}

void InventoryTools::ShowEquipmentEnhanceLevel(const Ref<EquipmentCollectData>& item, const Ref<Label>& lb_enhance) {
    // Ancients show LV with the level of their skill, which the cap of EnhanceText does not touch.
    if (item->configId->EquipmentType == EquipmentType::ANCIENT)
        lb_enhance->text =
            Format("[b]{0} {1}[/b]", std::string(app::LocalizationText::LV), AncientUtils::GetSkillPowerLevel(*item));
    else lb_enhance->text = EnhanceText(item->enhanceLevel());
}

void InventoryTools::ShowAwakenLevel(const IItem& item, const Ref<Label>& lb_enhance,
                                     const Ref<AwakenLevelView>& badge) {
    if (!badge) return;
    // Both conditions must hold: at enhancement 19 the badge stays hidden whatever the awakening,
    // and the level text remains.
    if (item.enhanceLevel() < mostEnhanceShown || item.awakenExp() < 1) return badge->Hide();
    lb_enhance->text.clear();
    auto logic = GetIItemLogic(item.EnhanceItemType());
    // The progress is cut to whole levels: 2.7 shows "+2", and 0.4 shows the badge without a
    // number.
    badge->Show(int(logic->GetAwakenLvProgress(item.awakenExp(), item.Rarity(), item.Tier())));
}

void InventoryTools::ShowPetInSlot(const Ref<PetCollectData>& pet, const Widgets& on) {
    ShowRank(*pet, on);
    if (on.lb_enhance) on.lb_enhance->text = EnhanceText(pet->enhanceLevel());
    Utils::GetPetBgRarity(pet->Rarity(), on.sp_rarity);
    Utils::GetPetIcon(pet->PetConfigId, on.sp_icon);
}

void InventoryTools::ShowPetInInventory(const Ref<PetCollectData>& pet, const Widgets& on) {
    if (on.lb_name) Utils::GetPetName(pet->PetConfigId, on.lb_name);
    ShowPetInSlot(pet, on);
}

void InventoryTools::ShowRuneInInventory(RuneType type, RuneRarity rarity, int count, const Widgets& on) {
    // Runes print their count even when it is 0, whereas materials leave the label empty below 1.
    if (on.lb_quantity) on.lb_quantity->text = ToText(count);
    Utils::GetRuneBgRarity(type, rarity, on.sp_rarity);
    Utils::GetRuneIcon(type, rarity, on.sp_icon);
    if (on.lb_name) Utils::GetRuneName(type, rarity, on.lb_name);
}

void InventoryTools::ShowMaterialInInventory(CraftingMaterialType type, Rarity rarity, int count, const Widgets& on) {
    // A count below 1 lets a caller show a material without an amount.
    if (on.lb_quantity) on.lb_quantity->text = count < 1 ? "" : Utils::NumberQuantityFormat(count);
    Utils::GetMaterialBgRarity(type, rarity, on.sp_rarity);
    Utils::GetMaterialIcon(type, rarity, on.sp_icon);
    if (on.lb_name) Utils::GetMaterialName(type, rarity, on.lb_name);
}

}
