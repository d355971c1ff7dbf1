/*
 * Serves the starting rows of new heroes and the entries of the selection screen. OnMapValue sorts
 * info into elements once, so GetCharacterSelectionElementInfos has its screen order ready. The
 * other searches walk info itself, in table order, and the first match wins.
 */
#include "game/config/heroes/character_tables.h"
#include "game/config/reading/rows.h"
#include "game/records/row_key.h"
#include "game/records/sku.h"

namespace config {

static const Tables<CharacterSelectionConfig> tables;

std::string CharacterSelectionElementInfo::SkuFinal() const { return shop::Sku::PREFIX + sku; }

void CharacterSelectionConfig::OnMapValue(std::string_view) {
    elements = SortedBy(&CharacterSelectionElementInfo::order, info);
}

// Sub-id 2 reads the row of sub-id 1, so group 3 with sub-id 2 starts from 3 and 1; other sub-ids
// pass unchanged.
static Ref<CharacterInitData> StartOf(const OrderedMap<Ref<CharacterInitData>>& rows, int groupId, int subId) {
    return RowOf(rows, RowKey({groupId, subId == 2 ? 1 : subId}));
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

Ref<CharacterSelectionElementInfo> CharacterSelectionConfig::GetCharacterSelectionElementInfo(int groupId) const {
    for (auto& [key, element] : info)
        if (element->groupId == groupId) return element;
    Raise(ErrorKind::MissingKey, "Undifined: " + std::to_string(groupId));
}
// The sku is compared with the prefix on, so a bare sku from the table finds nothing and gives an
// empty Ref.
Ref<CharacterSelectionElementInfo> CharacterSelectionConfig::FindCharacterElementInfoBySku(std::string_view sku) const {
    for (auto& [key, element] : info)
        if (element->SkuFinal() == sku) return element;
    return {};
}
std::vector<std::string> CharacterSelectionConfig::GetAllSkus() const {
    std::vector<std::string> skus;
    for (auto& [key, element] : info) skus.push_back(element->SkuFinal());
    return skus;
}
int CharacterSelectionConfig::GetCharacterNewest() const {
    int newest = 0;
    for (auto& [key, element] : info)
        if (element->isNew) newest = std::max(newest, element->groupId);
    if (newest > 5) Raise(ErrorKind::BadData, "Undinfined " + std::to_string(newest));
    // Group 4 gives 3. Zero is kept apart so that no new hero doesn't become -1; group 1 also
    // gives 0.
    return newest ? newest - 1 : 0;
}

}
