/*
 * Reads the drop tables of a hero class and rolls new items from them. EquipmentDropLogic::Drop
 * draws grade, rarity and type by their rates, and these three then pick the rows for stats,
 * skills and rune slots. EquipmentDropConfig chooses among the hero, cosmetic and ancient tables
 * by the type of equipment. What is missing weighs differently: without a main stat the roll
 * raises and there is no item, while a missing skill or slot row only leaves that part out.
 */
#include "game/player_data/gear/equipment_roll.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/ui_services/pick_by_rate.h"
#include <algorithm>

namespace items {
namespace {

namespace Chance = ui_services::Utils;
// Ends the search for a skill that isn't drawn yet. With two skills in the row and three places,
// the third could never be filled.
constexpr int triesForEachSkill = 50;

template <class Entry, class Rate>
const Entry& Pick(const std::vector<Entry>& entries, Rate Entry::*rate) {
    // Inside a Guard this costs only the skill being rolled; for grades, rarities or types it
    // leaves Drop and no item is made.
    if (entries.empty()) Raise(ErrorKind::Index, "there is nothing to pick from");
    return Chance::PickByRate(entries, rate);
}

int PickLevel(const std::vector<config::SkillLevelRate>& levels) {
    return Pick(levels, &config::SkillLevelRate::rate).level;
}

struct DrawnSkill {
    int id = 0, level = 0;
};

// Draws in two steps, the id by its rate and then the level by the rates listed for that id. An id
// without such a list gives nothing.
std::optional<DrawnSkill> DrawSkill(const std::vector<config::SkillIdRate>& candidates,
                                    const config::WeaponActiveSkill& row) {
    const int id = Pick(candidates, &config::SkillIdRate::rate).id;
    for (auto& levels : row.skillLevelsBySkillIdsValues)
        if (levels.skillId == id) return DrawnSkill{id, PickLevel(levels.skillLevelRates)};
    Log("Cannot find skill levels for skill id: {}", id);
    return {};
}

// A place that could not be filled keeps the id 0.
std::vector<DrawnSkill> DrawDistinctSkills(const config::WeaponActiveSkill& row) {
    const int count = Pick(row.skillCountValues, &config::SkillCountRate::rate).count;
    // A negative count would turn into a huge size.
    std::vector<DrawnSkill> places(std::max(count, 0));
    for (auto& place : places)
        for (int tried = 0; tried < triesForEachSkill && place.id == 0; ++tried) {
            auto skill = DrawSkill(row.skillIdValues, row);
            // A skill without levels is a gap in the table, so this place is given up at once; a
            // repeated skill is drawn again.
            if (!skill) break;
            // With places 12, 0, 0 another 12 is refused and a 15 gives 12, 15, 0. The open places
            // hold 0 themselves, so a skill with the id 0 is never accepted.
            if (std::ranges::count(places, skill->id, &DrawnSkill::id) == 0) place = *skill;
        }
    std::erase_if(places, [](auto& place) { return place.id == 0; });
    return places;
}

std::string NoMainStat(EquipmentType type, EquipmentTier grade, Rarity rarity) {
    return fmt::format("Cannot find main stat for equipment type '{}' grade '{}' rarity '{}'", ToText(type),
                       ToText(grade), ToText(rarity));
}

// Logs a missing count and goes on with no slots, so a gap in the table doesn't stop the item.
int SlotCountOr0(std::optional<int> count, const char* complaint, EquipmentType type, Rarity rarity) {
    if (!count) LogError("{} for equipment of type '{}' rarity '{}'", complaint, ToText(type), ToText(rarity));
    return count.value_or(0);
}

}

std::optional<DungeonDropConfig> FindDungeonDropConfig(int dungeonId) {
    if (auto* row = config::GetConfig<config::JsonDungeonDropConfig>()->FindDungeonDrop(dungeonId))
        return DungeonDropConfig{row->maxDropCount, float(row->dropPercentage), Convert(row->GradeDropPercentages()),
                                 Convert(row->RarityDropPercentages()), Convert(row->TypeDropPercentages())};
    LogError("Cannot find dungeon drop of dungeon of id {}", dungeonId);
    return {};
}

EquipmentStat StatsConfig::Roll() const { return {Chance::RandomRange(least, most), Type}; }

// ---- What the tables say

EquipmentDropConfig::EquipmentDropConfig(Ref<config::JsonEquipmentDropConfig> heroTable,
                                         Ref<config::JsonCosmeticEquipmentDropConfig> cosmeticTable,
                                         Ref<config::AncientEquipmentConfig> ancientTable)
    : heroTable(std::move(heroTable)), cosmeticTable(std::move(cosmeticTable)), ancientTable(std::move(ancientTable)) {}

// Types that are neither cosmetic nor ancient fall to the hero's table. The reference stays valid
// as long as this object holds the tables.
const config::JsonEquipmentDropConfig& EquipmentDropConfig::TableOf(EquipmentType type) const {
    switch (EquipmentTypeMethods::SubType(type)) {
        case EquipmentSubType::Cosmetic: return *cosmeticTable;
        case EquipmentSubType::Ancient: return *ancientTable;
        default: return *heroTable;
    }
}

// Null means that the table has no such row, while a type without a case raises. Where a normal
// and a cosmetic type share a case, TableOf picks the table.
const config::MainStats* EquipmentDropConfig::FindMainStats(EquipmentType type, int grade, Rarity rarity) const {
    using enum EquipmentType;
    switch (type) {
        case WEAPON:
        case COSMETIC_WEAPON: return TableOf(type).FindWeaponMainStats(grade, rarity);
        case CHEST_ARMOR:
        case COSMETIC_CHEST_ARMOR: return TableOf(type).FindChestMainStats(grade, rarity);
        case HELMET:
        case COSMETIC_HELMET: return TableOf(type).FindHelmetMainStats(grade, rarity);
        case PANT: return heroTable->FindPantMainStats(grade, rarity);
        // Rings and amulets share a range; GetStatType tells which stat it is for.
        case RING:
        case AMULET: return heroTable->FindAccessoryMainStats(grade, rarity);
        case COSMETIC_WING: return cosmeticTable->FindWingsMainStats(grade, rarity);
        case ANCIENT: return ancientTable->FindAncientMainStats(grade, rarity);
        default: Raise(ErrorKind::NotSupported, "Not support equipment of type " + ToText(type));
    }
}

std::optional<StatsConfig> EquipmentDropConfig::FindMainStatsConfigOf(EquipmentType type, EquipmentTier grade,
                                                                      Rarity rarity) const {
    // A missing row is left to the caller: RollMainStat raises on it, whereas Limit sets the stat
    // to 0.
    if (auto* row = FindMainStats(type, int(grade), rarity))
        return StatsConfig{EquipmentTools::GetStatType(type), float(row->min), float(row->max)};
    LogError("{}", NoMainStat(type, grade, rarity));
    return {};
}

std::optional<EquipmentDropConfig::Count> EquipmentDropConfig::FindBonusStatsCount(EquipmentType type,
                                                                                   Rarity rarity) const {
    if (auto* row = TableOf(type).FindBonusStatsQuantity(rarity))
        return Count{row->quantity.at(0), row->quantity.at(1)};
    Log("Cannot find bonus stats count for rarity of {}", ToText(rarity));
    return {};
}

std::vector<StatType> EquipmentDropConfig::FindAvailableStatTypesForBonusStats(EquipmentType type) const {
    std::vector<StatType> statTypes;
    for (auto* row : TableOf(type).FindBonusStatsTypes(type)) statTypes.push_back(row->StatsType());
    return statTypes;
}

std::optional<StatsConfig> EquipmentDropConfig::FindStatsConfigOfBonusStats(EquipmentType type, StatType statType,
                                                                            Rarity rarity) const {
    if (auto* row = TableOf(type).FindBonusStatsValue(rarity, statType))
        return StatsConfig{statType, float(row->value.at(0)), float(row->value.at(1))};
    Log("Cannot find stats config of bonus stats for stats type '{}' rarity '{}'", ToText(statType), ToText(rarity));
    return {};
}

const config::WeaponActiveSkill* EquipmentDropConfig::FindWeaponActiveSkill(int groupId, int subId, EquipmentType type,
                                                                            EquipmentTier grade, Rarity rarity) const {
    // The cosmetic weapon is looked up too, in its own table, though Drop rolls active skills only
    // for WEAPON.
    if (type == EquipmentType::WEAPON || type == EquipmentType::COSMETIC_WEAPON)
        return TableOf(type).FindWeaponActiveSkill(groupId, subId, int(grade), rarity);
    Log("Cannot find weapon active skill for equipment of type {}", ToText(type));
    return nullptr;
}

bool EquipmentDropConfig::IsPassiveSkillAvailableForWeaponOf(Rarity rarity) const {
    return heroTable->IsPassiveSkillAvailableForWeaponOf(rarity);
}

const config::WeaponPassiveSkill* EquipmentDropConfig::FindWeaponPassiveSkill(int groupId, int subId,
                                                                              EquipmentType type, EquipmentTier grade,
                                                                              Rarity rarity) const {
    // Passive skills come from the hero's table alone; a cosmetic weapon gets none.
    if (type == EquipmentType::WEAPON) return heroTable->FindWeaponPassiveSkill(groupId, subId, int(grade), rarity);
    Log("Cannot find weapon passive skill for equipment of type {}", ToText(type));
    return nullptr;
}

const config::AncientActiveSkill* EquipmentDropConfig::FindAncientActiveSkill(EquipmentType type, EquipmentTier grade,
                                                                              Rarity rarity) const {
    if (type == EquipmentType::ANCIENT) return ancientTable->FindAncientActiveSkill(rarity, int(grade));
    Log("Cannot find ancient active skill for equipment of type {}", ToText(type));
    return nullptr;
}

// The slots an item has when it drops. An ancient starts with none, though GetMaxRuneSlotCount may
// allow it some.
int EquipmentDropConfig::GetRuneSlotCount(EquipmentType type, Rarity rarity) const {
    switch (EquipmentTypeMethods::SubType(type)) {
        case EquipmentSubType::Basic:
            return SlotCountOr0(heroTable->FindRuneSlotCount(type, rarity), "Not found rune slot count", type, rarity);
        case EquipmentSubType::Cosmetic:
        case EquipmentSubType::Ancient: return 0;
        default: return SlotCountOr0({}, "Missing logic to find rune slot count", type, rarity);
    }
}

int EquipmentDropConfig::GetMaxRuneSlotCount(EquipmentType type, Rarity rarity) const {
    switch (EquipmentTypeMethods::SubType(type)) {
        case EquipmentSubType::Basic:
        case EquipmentSubType::Ancient:
            // Ancients are looked up in the hero's table, not in their own. Limit uses this number
            // to shorten runeSlots.
            return SlotCountOr0(heroTable->FindMaxRuneSlotCount(type, rarity), "Not found max rune slot count", type,
                                rarity);
        case EquipmentSubType::Cosmetic: return 0;
        default: return SlotCountOr0({}, "Missing logic to find max rune slot count", type, rarity);
    }
}

// ---- The roll

Ref<EquipmentConfigId> EquipmentDropLogic::Drop(HeroClass hero, const std::vector<GradeDropConfig>& grades,
                                                const std::vector<RarityDropConfig>& rarities,
                                                const std::vector<TypeDropConfig>& types,
                                                const std::string& visualCategory,
                                                const std::vector<int>& visualIdIgnore) const {
    auto item = Make<EquipmentConfigId>();
    // The category must be set before RollAncientSkill, which may take the skill from it. Grade,
    // rarity and type follow at once, as the rolls below read them from the item to find their
    // rows.
    item->visualCategory = visualCategory;
    item->Tier = Pick(grades, &GradeDropConfig::DropRate).value;
    item->Rarity = Pick(rarities, &RarityDropConfig::DropRate).value;
    item->EquipmentType = Pick(types, &TypeDropConfig::DropRate).value;
    item->MainStat = RollMainStat(*item);
    item->Stats = RollBonusStats(*item);
    if (item->EquipmentType == EquipmentType::WEAPON) {
        RollActiveSkills(hero, *item);
        if (tables.IsPassiveSkillAvailableForWeaponOf(item->Rarity)) RollPassiveSkill(hero, *item);
    }
    if (item->EquipmentType == EquipmentType::ANCIENT) RollAncientSkill(*item, visualIdIgnore);
    item->runeSlotCount = tables.GetRuneSlotCount(item->EquipmentType, item->Rarity);
    return item;
}

EquipmentStat EquipmentDropLogic::RollMainStat(const EquipmentConfigId& item) const {
    const StatType type = EquipmentTools::GetStatType(item.EquipmentType);
    auto range = tables.FindMainStatsConfigOf(item.EquipmentType, item.Tier, item.Rarity);
    // Not guarded: Drop ends here and gives no item.
    if (!range) Raise(ErrorKind::MissingKey, NoMainStat(item.EquipmentType, item.Tier, item.Rarity));
    return {range->Roll().value, type};
}

std::vector<EquipmentStat> EquipmentDropLogic::RollBonusStats(const EquipmentConfigId& item) const {
    auto [least, most] =
        tables.FindBonusStatsCount(item.EquipmentType, item.Rarity).value_or(EquipmentDropConfig::Count());
    // The upper end of RandomRange is left out for whole numbers, hence the + 1: least 1 and most
    // 3 give 1, 2 or 3.
    const int count = most == 0 ? 0 : Chance::RandomRange(least, most + 1);
    auto candidates = tables.FindAvailableStatTypesForBonusStats(item.EquipmentType);
    std::vector<EquipmentStat> stats;
    for (int place = 0; place < count && !candidates.empty(); ++place) {
        auto chosen = candidates.begin() + Chance::RandomRange(0, int(candidates.size()));
        if (auto range = tables.FindStatsConfigOfBonusStats(item.EquipmentType, *chosen, item.Rarity))
            stats.push_back(range->Roll());
        // Struck off whether or not it had a range. So no stat comes twice, but a type without a
        // range uses up a place: three places with one such type give two stats.
        candidates.erase(chosen);
    }
    return stats;
}

void EquipmentDropLogic::RollActiveSkills(HeroClass hero, EquipmentConfigId& item) const {
    // A skill that fails costs the player that skill, not the item.
    Guard(LogLevel::Error, [&] {
        auto* row = tables.FindWeaponActiveSkill(hero.groupId, hero.subId, item.EquipmentType, item.Tier, item.Rarity);
        if (!row) return;
        // The skills are all drawn before the first is added, so a failed draw leaves the weapon
        // with none rather than with a part.
        for (auto [id, level] : DrawDistinctSkills(*row)) {
            const std::string fullId = SkillConfigId(hero.groupId, hero.subId, id).ParseConfigId();
            item.AddActiveSkill(fullId, level);
            Log("generate skill for weapon: {} {}", fullId, level);
        }
    });
}

void EquipmentDropLogic::RollPassiveSkill(HeroClass hero, EquipmentConfigId& item) const {
    Guard(LogLevel::Error, [&] {
        auto* row = tables.FindWeaponPassiveSkill(hero.groupId, hero.subId, item.EquipmentType, item.Tier, item.Rarity);
        if (!row) return;
        const auto name = Pick(row->skillNameValues, &config::SkillNameRate::rate).name;
        // The name is drawn first and its levels are found by that name; the return ends the
        // search at the first match.
        for (auto& levels : row->skillLevelsBySkillNamesValues)
            if (levels.name == name) return item.AddPassiveSkill(ToText(name), PickLevel(levels.skillLevelRates));
        Log("Cannot find skill levels for skill name: {}", ToText(name));
    });
}

void EquipmentDropLogic::RollAncientSkill(EquipmentConfigId& item, const std::vector<int>& visualIdIgnore) const {
    Guard(LogLevel::Error, [&] {
        auto* row = tables.FindAncientActiveSkill(item.EquipmentType, item.Tier, item.Rarity);
        if (!row) return;
        // A copy, since the table is shared and must keep the ids struck off here.
        auto candidates = row->skillIdValues;
        // If the ignored looks cover all skills, Pick raises in DrawSkill, and the Guard leaves
        // the item without an ancient skill.
        std::erase_if(candidates, [&](auto& entry) { return std::ranges::count(visualIdIgnore, entry.id); });
        auto skill = DrawSkill(candidates, *row);
        if (!skill) return;
        // A category such as ancient_7003 names the skill.
        if (auto parts = Split(item.GetVisualCategory(), "_"); parts.size() == 2) skill->id = ToNumber<int>(parts[1]);
        // Keeps the category in step with the skill: 7001 gives ancient_7001, from which
        // GenerateVisualId lists the looks. The level drawn above stays, even when the category
        // has replaced the id.
        item.visualCategory = fmt::format("ancient_{}", skill->id);
        item.AddAncientSkill(skill->id, skill->level);
        Log("generate skill for ancient: {} {}", skill->id, skill->level);
    });
}

}
