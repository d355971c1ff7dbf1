/*
 * Answers questions about the selectable heroes: their order on display, their starting data and
 * their store ids. OnMapValue builds the sorted list, while the lookups scan the mapped rows
 * directly. Some lookups raise on a miss and others return null, so check which one you call.
 */
#include "game/config/character_tables.h"
#include "engine/core/lists.h"
#include "game/records/row_key.h"
#include "game/records/sku.h"
#include <algorithm>

namespace config {

static const Tables<CharacterSelectionConfig> tables;

std::string CharacterSelectionElementInfo::SkuFinal() const { return shop::Sku::PREFIX + sku; }

void CharacterSelectionConfig::OnMapValue(std::string_view) {
    elements = ValuesOf(info);
    // Stable, so rows of equal order keep their place from the table.
    std::stable_sort(elements.begin(), elements.end(), [](auto& a, auto& b) { return a->order < b->order; });
}
// Sub-id 2 shares the row of sub-id 1: group 4 with sub-id 2 reads the row for 4 and 1. Null when
// there is no such row.
static Ref<CharacterInitData> StartOf(const OrderedMap<Ref<CharacterInitData>>& rows, int groupId, int subId) {
    auto* row = rows.Find(RowKey({groupId, subId == 2 ? 1 : subId}));
    return row ? *row : nullptr;
}
Ref<CharacterInitData> CharacterSelectionConfig::GetCharacterInitData(int groupId, int subId) const {
    return StartOf(characterInit, groupId, subId);
}
Ref<CharacterInitData> CharacterSelectionConfig::GetCharacterInitDemoData(int groupId, int subId) const {
    return StartOf(characterInitDemo, groupId, subId);
}
Ref<CharacterInitData> CharacterSelectionConfig::GetCharacterInitPaidData(int groupId, int subId) const {
    return StartOf(characterInitPaid, groupId, subId);
}

// Raises for an unknown group, unlike the search by SKU below, which returns null.
Ref<CharacterSelectionElementInfo> CharacterSelectionConfig::GetCharacterSelectionElementInfo(int groupId) const {
    for (auto& e : info)
        if (e.second->groupId == groupId) return e.second;
    Raise(ErrorKind::MissingKey, "Undifined: " + std::to_string(groupId));
}
// Expects the full SKU with its prefix, as SkuFinal builds it.
Ref<CharacterSelectionElementInfo> CharacterSelectionConfig::FindCharacterElementInfoBySku(std::string_view sku) const {
    for (auto& e : info)
        if (e.second->SkuFinal() == sku) return e.second;
    return {};
}
std::vector<std::string> CharacterSelectionConfig::GetAllSkus() const {
    std::vector<std::string> skus;
    for (auto& e : info) skus.push_back(e.second->SkuFinal());
    return skus;
}
// Takes the highest group marked new and returns it less one: groups 2 and 4 marked give 3. With
// none marked the result is 0, the same as for group 1.
int CharacterSelectionConfig::GetCharacterNewest() const {
    int newest = 0;
    for (auto& e : info)
        if (e.second->isNew) newest = std::max(newest, e.second->groupId);
    if (newest > 5) Raise(ErrorKind::BadData, "Undinfined " + std::to_string(newest));
    return newest ? newest - 1 : 0;
}

}
