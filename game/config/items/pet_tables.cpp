/*
 * Answers look-ups over the pet sheets: skills and price constants, looks, and the ranges from
 * which a new pet is rolled. PetConfig searches its maps directly, while the looks and the rolls
 * first build indexes in OnMapValue that group pointers to rows under text keys. Indexed look-ups
 * find nothing until OnMapValue has run, and their pointers hold only while the row maps stay
 * unchanged. Depending on the method, a miss raises, logs and gives something empty, or quietly
 * gives none or an empty row.
 */
#include "game/config/items/pet_tables.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/config/reading/enum_parse.h"
#include "game/config/reading/rows.h"

namespace config {
using items::EquipmentTier;
using items::Rarity;

static const Tables<PetConfig, PetVisualConfig, PetGenerationConfig, RandomPetConfig> tables;

// ---- Kinds

static std::string KeyOf(EquipmentTier tier, Rarity rarity) { return ToText(TierAndRarityKey(tier, rarity)); }

// Keeps each row's key beside it, since ListAllSkillsBy hands out keys and not rows. The sort is
// stable, so rows with the same skill id stay in table order. Each call goes through the whole
// skill sheet and sorts anew.
static auto SkillsOf(const PetConfig& table, int groupId, int subId) {
    std::vector<std::pair<std::string, Ref<PetSkillStats>>> skills;
    for (auto& [key, row] : table.skillStats)
        if (row->groupId == groupId && row->subId == subId) skills.emplace_back(key, row);
    std::ranges::stable_sort(skills, {}, [](auto& skill) { return skill.second->skillId; });
    return skills;
}

Ref<PetBasicStats> PetConfig::FindHeroAdvanceStats(int groupId, int id) const {
    return RowOf(basic, fmt::format("{}_{}", groupId, id));
}

Ref<PetSkillStats> PetConfig::FindSkillStatsById(const std::string& id) const {
    if (auto* row = skillStats.Find(id)) return *row;
    Raise(ErrorKind::MissingKey, "Not found skill of id '" + id + "'");
}

// Where two rows share a skill id, the one that comes first in the table wins.
Ref<PetSkillStats> PetConfig::GetSkillStats(int groupId, int subId, int skillId) const {
    for (auto& row : GetAllSkillStats(groupId, subId))
        if (row->skillId == skillId) return row;
    return {};
}

std::vector<Ref<PetSkillStats>> PetConfig::GetAllSkillStats(int groupId, int subId) const {
    std::vector<Ref<PetSkillStats>> rows;
    for (auto& [key, row] : SkillsOf(*this, groupId, subId)) rows.push_back(row);
    return rows;
}

std::vector<std::string> PetConfig::ListAllSkillsBy(int groupId, int subId, bool isActiveSkill) const {
    std::vector<std::string> keys;
    for (auto& [key, row] : SkillsOf(*this, groupId, subId))
        if (row->isActiveSkill == isActiveSkill) keys.push_back(key);
    return keys;
}

// Two passes put all active skills before the passive ones, each part ascending by itself. With
// active skills 1 and 4 and passive skills 2 and 3, the order is 1, 4, 2, 3.
std::vector<std::string> PetConfig::ListAllActiveAndPassiveSkills(int groupId, int subId) const {
    auto keys = ListAllSkillsBy(groupId, subId, true);
    for (auto& key : ListAllSkillsBy(groupId, subId, false)) keys.push_back(key);
    return keys;
}

const EquipmentEnhanceStatConstant& PetConfig::GetEquipmentEnhanceStatConstant(EquipmentTier tier,
                                                                               Rarity rarity) const {
    return RowAt(statEnhanceConstants, KeyOf(tier, rarity));
}

const EquipmentSellPriceBase& PetConfig::GetEquipmentSellPriceBase(EquipmentTier tier, Rarity rarity) const {
    return RowAt(priceBases, KeyOf(tier, rarity));
}

const EquipmentEnhanceStatToSoulConstant& PetConfig::GetEquipmentEnhanceStatToSoulConstant(
    items::StatType statType) const {
    return RowAt(mainStatToSoulConstants, ToText(statType));
}

// Only the row under the key 1 is read; other rows of this sheet have no effect.
const EquipmentSellPriceConstant& PetConfig::GetEquipmentSellPriceConstant() const {
    return RowAt(sellPriceConstants, "1");
}

const AwakenEquipmentExpInfo* PetConfig::GetAwakenEquipmentExpInfo(Rarity rarity, EquipmentTier tier) const {
    return awakenInfos.Find(KeyOf(tier, rarity));
}

// Takes the first row whatever its key is, unlike the constant of the selling price.
const AwakenEquipmentConstant* PetConfig::GetAwakenEquipmentConstant() const {
    return awakenConstant.empty() ? nullptr : &awakenConstant.begin()->second;
}

// ---- Looks

static const PetVisualAvailableInfo noLook;

// A look is listed once for each of its categories, so one with two categories stands in two lists
// under the same rarity. The lists hold pointers into pets and are only appended to, so this
// counts on starting with an empty index.
void PetVisualConfig::OnMapValue(std::string_view) {
    for (auto& [key, look] : pets)
        for (auto& category : look.visualCategory)
            dictVisualAvailableInfo[ToText(look.Rarity()) + "_" + category].push_back(&look);
}

// Searches pets directly, in table order, and needs no index. A rarity without looks gives an
// empty list and no log entry, unlike the overload with a category.
PetVisualConfig::Looks PetVisualConfig::GetPetVisualAvailableInfosForRarity(Rarity rarity) const {
    Looks looks;
    for (auto& [key, look] : pets)
        if (look.Rarity() == rarity) looks.push_back(&look);
    return looks;
}

// Gives back a copy of the list, so a caller may reorder or shorten it without harm to the index;
// the rows it points to are still the table's own. The text for a miss is built by the caller even
// when the key is found.
template <class Row>
static std::vector<Row> ListOrLog(const OrderedMap<std::vector<Row>>& index, const std::string& key,
                                  const std::string& miss) {
    if (auto* rows = index.Find(key)) return *rows;
    LogError("{}", miss);
    return {};
}

PetVisualConfig::Looks PetVisualConfig::GetPetVisualAvailableInfosForRarity(Rarity rarity,
                                                                            const std::string& visualCategory) const {
    return ListOrLog(dictVisualAvailableInfo, ToText(rarity) + "_" + visualCategory,
                     "Not found visual for rarity: " + ToText(rarity));
}

// All misses share the one empty row, so a caller tells them by its empty fields, not by a null.
const PetVisualAvailableInfo& PetVisualConfig::GetPetVisualAvailableInfo(int visualId) const {
    auto* look = pets.Find(ToText(visualId));
    return look ? *look : noLook;
}

// A group and sub id may occur in several rarities. The first such look in table order is given,
// so its rarity need not be that of the pet in question.
const PetVisualAvailableInfo& PetVisualConfig::GetPetVisualAvailableInfoFromId(int groupId, int subId) const {
    for (auto& [key, look] : pets)
        if (look.groupId == groupId && look.subId == subId) return look;
    return noLook;
}

// ---- Rolls

using Generation = PetGenerationConfig;

items::StatType Generation::MainStats::StatType() const {
    return EnumParseUtils::Parse(statType, items::StatType::BONUS_ATK);
}

items::StatType Generation::BonusStatValue::StatType() const {
    return EnumParseUtils::Parse(statsType, items::StatType::BONUS_ATK);
}

items::ShareStatType Generation::ShareStatValue::ShareStatType() const {
    return EnumParseUtils::Parse(shareStatsType, items::ShareStatType::SHARE_ATK);
}

items::ShareStatType Generation::ShareStatInfo::ShareStatType() const {
    return EnumParseUtils::Parse(shareStatType, items::ShareStatType::SHARE_ATK);
}

// Here the rarity comes first and the tier second, the other way round from the arguments of
// KeyOf. OnMapValue and FindMainStats must both build their key with this function, or the look-up
// misses.
static std::string MainStatKey(Rarity rarity, EquipmentTier tier) { return ToText(rarity) + "_" + ToText(tier); }

// Groups the rows by key, then sorts each group by type. The typeOf argument is a member function
// that the sort calls through each row pointer. Rows of the same type keep their table order.
template <class Row>
static void Index(const OrderedMap<Row>& rows, auto keyOf, auto typeOf, OrderedMap<std::vector<const Row*>>& index) {
    for (auto& [name, row] : rows) index[keyOf(row)].push_back(&row);
    for (auto& [key, list] : index) std::ranges::stable_sort(list, {}, typeOf);
}

void Generation::OnMapValue(std::string_view) {
    auto byRarity = [](auto& row) { return ToText(row.Rarity()); };
    auto byRarityAndTier = [](auto& row) { return MainStatKey(row.Rarity(), row.Grade()); };
    // The sheet holds the tier as a number; Grade turns it into the enumeration so that its text
    // in the key matches the one FindMainStats makes.
    Index(mainStatValues, byRarityAndTier, &MainStats::StatType, dictMainStatForRarity);
    Index(bonusStatsValues, byRarity, &BonusStatValue::StatType, dictBonusStatForRarity);
    for (auto& [key, info] : shareStatsInfos)
        if (info.alwayHas) listShareStatInfosAlwaysHas.push_back(info.ShareStatType());
    // Sorted by the order of the enumeration, as the lists of the other rolls are, and no longer
    // by that of the sheet.
    std::ranges::sort(listShareStatInfosAlwaysHas);
    Index(shareStatsValues, byRarity, &ShareStatValue::ShareStatType, dictShareStatForRarity);
}

// The first row of the rarity wins. A miss gives a row whose quantity list is empty, so callers
// must check its size before they read a least or most count. It returns a copy, because a miss
// has no row to point to.
static Generation::BonusStatQuantity QuantityOrLog(const OrderedMap<Generation::BonusStatQuantity>& rows, Rarity rarity,
                                                   std::string_view miss) {
    for (auto& [key, row] : rows)
        if (row.Rarity() == rarity) return row;
    LogError("{}{}", miss, ToText(rarity));
    return {};
}

std::vector<const Generation::MainStats*> Generation::FindMainStats(Rarity rarity, EquipmentTier tier) const {
    return ListOrLog(dictMainStatForRarity, MainStatKey(rarity, tier),
                     "Not found main stat for rarity: " + ToText(rarity) + " " + ToText(tier));
}

Generation::BonusStatQuantity Generation::FindBonusStatQuantity(Rarity rarity) const {
    return QuantityOrLog(bonusStatsQuantities, rarity, "Not found bonus stat quantity for :");
}

// The key is the rarity alone: bonus and share stats have the same ranges for every tier, and only
// main stats differ by tier.
std::vector<const Generation::BonusStatValue*> Generation::FindBonusStatValues(Rarity rarity) const {
    return ListOrLog(dictBonusStatForRarity, ToText(rarity), "Not found bonus stat for rarity: " + ToText(rarity));
}

Generation::ShareStatQuantity Generation::FindShareStatQuantity(Rarity rarity) const {
    return QuantityOrLog(shareStatsQuantities, rarity, "Not found share stat quantity for rarity: ");
}

std::vector<const Generation::ShareStatValue*> Generation::FindShareStatValues(Rarity rarity) const {
    return ListOrLog(dictShareStatForRarity, ToText(rarity), "Not found share stat for ratity: " + ToText(rarity));
}

// Compares parsed types and not the sheet's text, so a search goes through the rows and parses
// each one until it meets a match.
const Generation::ShareStatInfo* Generation::GetShareStatInfo(items::ShareStatType type) const {
    return FindWhere(shareStatsInfos, [&](auto& info) { return info.ShareStatType() == type; });
}

// Both lists are made from the texts at each call and nothing is kept in the row, so a wrong text
// shows up when a pet is rolled and not when the table is read.
std::vector<RarityDropPercentage> RandomPet::GetRarityDropPercentages() const { return ReadWeights<Rarity>(rarities); }
std::vector<TierDropPercentage> RandomPet::GetTierDropPercentages() const { return ReadWeights<EquipmentTier>(grades); }

}
