/*
 * Answers which looks an item may get and where their names, icons and models lie for a given
 * hero. OnMapValue runs through the sheets of looks and hands each row to Index, which files it
 * under two text keys: type with rarity, for listing candidates, and type with visual id, for
 * finding one look. The lookups read those two maps, so they find nothing before OnMapValue has
 * run. Defaults and sets are read straight from their own tables.
 */
#include "game/config/items/equipment_visuals.h"
#include "game/config/reading/rows.h"
#include "game/records/items/item.h"

namespace config {
using items::EquipmentType;
using items::Rarity;

static const Tables<EquipmentVisualConfig> tables;

// A row whose column was left out has a null text table; it yields empty text here, so the getters
// below need no check of their own.
static std::string ForHero(const Ref<ConfigWithCharacter>& texts, int groupId, int subId) {
    return texts ? texts->GetInfo(groupId, subId) : "";
}
static std::string KeyOf(EquipmentType type, Rarity rarity) { return ToText(type) + "_" + ToText(rarity); }
static std::string KeyOf(EquipmentType type, int visualId) { return ToText(type) + "_" + std::to_string(visualId); }

// ---- Rows

EquipmentType EquipmentVisualAvailableInfo::GetEquipmentType() const { return ToEnum<EquipmentType>(equipmentType); }
Rarity EquipmentVisualAvailableInfo::MinRarity() const { return ToEnum<Rarity>(minRarity); }
Rarity EquipmentVisualAvailableInfo::MaxRarity() const { return ToEnum<Rarity>(maxRarity); }

// Other gear passes whatever the category is. A cosmetic or ancient needs an exact match in its
// list, so one with an empty list fits no category.
bool EquipmentVisualAvailableInfo::IsContainVisualCategory(std::string_view category) const {
    const auto type = GetEquipmentType();
    if (!items::EquipmentTools::IsCosmeticEquipment(type) && type != EquipmentType::ANCIENT) return true;
    return std::ranges::count(visualCategory, category) > 0;
}

std::string EquipmentVisualAvailableInfo::GetLocalizeName(int groupId, int subId) const {
    return ForHero(localizeName, groupId, subId);
}

std::string EquipmentVisualAvailableInfo::GetIcon(int groupId, int subId) const {
    return ForHero(icon, groupId, subId);
}

std::string EquipmentVisualAvailableInfo::GetPrefabName(Rarity rarity) const {
    switch (rarity) {
        case Rarity::DAMAGED: return visualCommonPath;
        case Rarity::COMMON: return visualUnCommonPath;
        case Rarity::MAGIC: return visualMagicPath;
        case Rarity::RARE: return visualRarePath;
        case Rarity::LEGENDARY: return visualLegendaryPath;
        case Rarity::ULTIMATE: return visualUltimatePath;
    }
    return "";
}

// An empty name, or one with "null" anywhere in it, comes back without the folder, so callers can
// still recognise that there is no model.
std::string EquipmentVisualAvailableInfo::GetVisualPath(int groupId, int subId, Rarity rarity) const {
    std::string name = GetPrefabName(rarity);
    if (name.empty() || name.find("null") != name.npos) return name;
    return ForHero(visualFolderParent, groupId, subId) + "/" + name;
}

std::string EquipmentDefaultVisualInfo::GetVisualPath(int groupId, int subId) const {
    // Empty only if both parts are missing, as in the blank record that
    // GetEquipmentDefaultVisualInfo returns on a miss.
    if (!visualFolderParent && path.empty()) return "";
    return ForHero(visualFolderParent, groupId, subId) + "/" + path;
}

int EquipmentSetInfo::GetVisualId(EquipmentType type) const {
    switch (type) {
        case EquipmentType::COSMETIC_WEAPON: return weaponVisualId;
        case EquipmentType::COSMETIC_CHEST_ARMOR: return chestArmorVisualId;
        case EquipmentType::COSMETIC_HELMET: return helmetVisualId;
        case EquipmentType::COSMETIC_WING: return wingVisualId;
        default: return 0;
    }
}

// Inside this class the name Rarity means this method, so the enum has to be written with items::
// in front.
Rarity EquipmentSetInfo::Rarity() const { return ToEnum(rarity, items::Rarity::DAMAGED); }

std::string EquipmentSetInfo::GetIcon(int groupId, int subId) const { return ForHero(icon, groupId, subId); }

// ---- The table

void EquipmentVisualConfig::OnMapValue(std::string_view) {
    // Index appends to these lists, so without clearing, a second load would list every id twice.
    dictVisualIdAvailable.clear();
    // The loop takes addresses because a braced list of the maps themselves would copy them.
    for (auto* sheet : {&helmetAvailables, &chestArmorAvailables, &weaponAvailables, &pantAvailables, &amuletAvailables,
                        &ringAvailables, &ancientAvailables, &cosmeticHelmetAvailables, &cosmeticChestArmorAvailables,
                        &cosmeticWeaponAvailables, &cosmeticWingAvailables})
        for (auto& [key, visual] : *sheet) Index(visual);
}

void EquipmentVisualConfig::Index(const Ref<EquipmentVisualAvailableInfo>& visual) {
    const auto type = visual->GetEquipmentType();
    const int highest = int(visual->MaxRarity());
    // Both ends count. The cast back to Rarity matters: a plain int would choose the other KeyOf
    // and file the look under a number instead of a rarity name. If the lowest is above the
    // highest, the look is in no list but can still be found by id.
    for (int rarity = int(visual->MinRarity()); rarity <= highest; ++rarity)
        dictVisualIdAvailable[KeyOf(type, Rarity(rarity))].push_back(visual);
    // When two rows share a type and visual id, the earlier one answers lookups by id, while both
    // stay in the rarity lists.
    auto& first = dictEquipmentVisualInfos[KeyOf(type, visual->visualId)];
    if (!first) first = visual;
}

std::vector<int> EquipmentVisualConfig::GetListEquipmentVisualAvailable(EquipmentType type, Rarity rarity) const {
    std::vector<int> ids;
    for (auto& visual : ListOf(dictVisualIdAvailable, KeyOf(type, rarity))) ids.push_back(visual->visualId);
    return ids;
}

std::vector<int> EquipmentVisualConfig::GetListEquipmentVisualAvailable(EquipmentType type, Rarity rarity,
                                                                        std::string_view category) const {
    std::vector<int> ids;
    for (auto& visual : ListOf(dictVisualIdAvailable, KeyOf(type, rarity)))
        if (visual->IsContainVisualCategory(category)) ids.push_back(visual->visualId);
    return ids;
}

Ref<EquipmentVisualAvailableInfo> EquipmentVisualConfig::FindEquipmentVisualInfo(EquipmentType type,
                                                                                 int visualId) const {
    return RowOf(dictEquipmentVisualInfos, KeyOf(type, visualId));
}

Ref<EquipmentVisualAvailableInfo> EquipmentVisualConfig::GetEquipmentVisualInfo(EquipmentType type,
                                                                                int visualId) const {
    auto visual = FindEquipmentVisualInfo(type, visualId);
    // On a miss the caller gets a record with visual id 0 and null text tables, whose name and
    // icon are empty text.
    return visual ? visual : Make<EquipmentVisualAvailableInfo>();
}

Ref<EquipmentDefaultVisualInfo> EquipmentVisualConfig::GetEquipmentDefaultVisualInfo(EquipmentType type) const {
    auto visual = RowOf(defaults, ToText(type));
    return visual ? visual : Make<EquipmentDefaultVisualInfo>();
}

Ref<EquipmentSetInfo> EquipmentVisualConfig::GetEquipmentSetInfo(int setId) const {
    // The id is compared with the field of the row, not with the key of the table, hence the scan.
    for (auto& [key, set] : sets)
        if (set->id == setId) return set;
    return {};
}

Ref<EquipmentSetInfo> EquipmentVisualConfig::IsInSet(EquipmentType type, int visualId) const {
    for (auto& [key, set] : sets)
        if (visualId > 0 && set->GetVisualId(type) == visualId) return set;
    return {};
}

}
