/*
 * Turns the text columns of the gear generation tables into typed values and answers lookups by
 * hero, grade, rarity or skill. OnMapValue parses the rows and raises an error when the rates of a
 * row don't add up; only then are the parsed lists ready to use. Most lookups scan a table and
 * return a pointer to the row itself, null on a miss, so the tables must outlive those pointers
 * and keep their rows in place. Active skill stats go through two maps of such pointers. Two
 * lookups roll the dice, so asking them again can give another answer. The last part picks the
 * table by hero group.
 */
#include "game/config/items/generation_tables.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "game/config/reading/rows.h"
#include "game/records/row_key.h"
#include <algorithm>

namespace config {
using items::EquipmentType;
using items::Rarity;
using items::WeaponPassiveSkillName;

static const Tables<JsonEquipmentDropConfig, EquipmentGenerationConfigChar2, EquipmentGenerationConfigChar3,
                    EquipmentGenerationConfigChar4, EquipmentGenerationConfigChar5, JsonCosmeticEquipmentDropConfig,
                    AncientEquipmentConfig>
    tables;

namespace {

// Spaces are dropped before the split, so "12 = 30" gives "12" and "30". Exactly two parts are
// required: a text without the separator, or with a second one, raises an error that quotes it.
std::pair<std::string, std::string> Halves(std::string_view written, const char* separator, const char* what) {
    const std::string text = Replace(written, " ", "");
    auto parts = Split(text, separator);
    if (parts.size() != 2) Raise(ErrorKind::BadData, fmt::format("Invalid {}: '{}'", what, text));
    return {parts[0], parts[1]};
}

// Reads entries of the form key=percent: "12=30" becomes key 12 with rate 0.3. Passive skills are
// keyed by enum name and the others by number, which is settled at compile time by the type of
// Entry. An empty column gives an empty list, which the rate checks then refuse.
template <class Entry>
std::vector<Entry> ParseRates(const std::vector<std::string>& texts, const char* what) {
    std::vector<Entry> entries;
    for (auto& text : texts) {
        auto [key, percent] = Halves(text, "=", what);
        const double rate = ToNumber<double>(percent) / 100;
        if constexpr (std::is_same_v<Entry, SkillNameRate>)
            entries.push_back({ToEnum<WeaponPassiveSkillName>(key), rate});
        else entries.push_back({ToNumber<int>(key), rate});
    }
    return entries;
}

std::vector<SkillLevelRate> ParseLevels(const std::vector<std::string>& texts) {
    return ParseRates<SkillLevelRate>(texts, "skill level_1_1 rate");
}

// The checks of one row. All of them report before the load ends.
class RateChecks {
public:
    explicit RateChecks(int rowId) : rowId(rowId) {}

    void Counts(const std::vector<SkillCountRate>& counts) {
        Expect(Total(counts), fmt::format("skill counts is not 100. Id: '{}'", rowId));
    }
    void Ids(const std::vector<SkillIdRate>& ids) {
        // Each rate is scaled by 10 before it is narrowed to float, and the sum is scaled back:
        // 0.3 and 0.7 add up as 3 and 7, then 10 / 10 is 1. The scaling affects rounding, and with
        // it which rows pass the exact comparison in Expect.
        float total = 0;
        for (auto& entry : ids) total += float(entry.rate * 10);
        Expect(total / 10, fmt::format("skill ids is not 100. Id: {}", rowId));
    }
    void Names(const std::vector<SkillNameRate>& names) {
        float total = 0;
        for (auto& entry : names) total += float(entry.rate) * 100;
        Expect(total / 100, fmt::format("skill ids is not 100. Id: {}", rowId));
    }
    void Levels(const std::vector<SkillLevelRate>& levels, const std::string& skill) {
        Expect(Total(levels), fmt::format("skill level_1_1 is not 100. Id: {} skill : {}", rowId, skill));
    }
    // Has to be called after the other checks, since they only log and set the flag; without this
    // call a row with a wrong total would load.
    void RaiseIfFailed() const {
        if (failed) Raise(ErrorKind::BadData, "error of total rate");
    }

private:
    template <class Entry>
    static float Total(const std::vector<Entry>& entries) {
        float total = 0;
        for (auto& entry : entries) total += float(entry.rate);
        return total;
    }
    // The comparison is exact, with no tolerance. Percentages of 50, 25 and 25 total 1 and pass;
    // an empty list totals 0 and fails. A failure doesn't stop the checks, so the log names every
    // wrong total of the row.
    void Expect(float total, const std::string& complaint) {
        if (total == 1) return;
        LogError("Total rate of {}", complaint);
        failed = true;
    }

    int rowId;
    bool failed = false;
};

template <class Row>
const Row* RowOfRarity(const OrderedMap<Row>& rows, Rarity rarity) {
    return FindWhere(rows, [&](auto& row) { return row.RarityValue() == rarity; });
}

// A hero here is the text made by CharacterKey, compared with characterId as written in the row. A
// miss is logged but still returns null, so callers have to check the result.
template <class Row>
const Row* SkillRow(const OrderedMap<Row>& rows, const char* kind, const std::string& hero, int grade, Rarity rarity) {
    auto* found = FindWhere(
        rows, [&](auto& row) { return row.characterId == hero && row.grade == grade && row.RarityValue() == rarity; });
    if (!found)
        LogError("Cannot find weapon {} skill for character id '{}' grade '{}' rarity '{}'", kind, hero, grade,
                 ToText(rarity));
    return found;
}

}

// ---- Rows

Rarity RarityRow::RarityValue() const {
    // The text is parsed on first use and the enum kept in the row, which spares the scans from
    // parsing it again. Changing the text afterwards has no effect on the value returned.
    if (!parsedRarity) parsedRarity = ToEnum<Rarity>(rarity);
    return *parsedRarity;
}

// Fills the parsed lists from the text columns, then checks them. The totals are of the parsed
// rates, so the checks must come after the parsing.
void WeaponActiveSkill::Parse() {
    skillCountValues = ParseRates<SkillCountRate>(skillCounts, "skill count rate");
    skillIdValues = ParseRates<SkillIdRate>(skillIds, "skill id rate");
    skillLevelsBySkillIdsValues.clear();
    // The row has one column of levels, shared by its skills: with ids 1 and 2 and levels "1=75"
    // and "2=25", both skills get level 1 at 0.75 and level 2 at 0.25.
    for (auto& skill : skillIdValues) skillLevelsBySkillIdsValues.push_back({skill.id, ParseLevels(skillLevels)});

    RateChecks checks(id);
    checks.Counts(skillCountValues);
    checks.Ids(skillIdValues);
    for (auto& levels : skillLevelsBySkillIdsValues) checks.Levels(levels.skillLevelRates, ToText(levels.skillId));
    checks.RaiseIfFailed();
}

void WeaponPassiveSkill::Parse() {
    // One text of levels is expected for each skill name. The lengths are compared before anything
    // is parsed, so a mismatch leaves the parsed lists untouched.
    if (skillNames.size() != skillLevelsBySkillNames.size())
        Raise(
            ErrorKind::BadData,
            fmt::format("Mismatch dimension between 2 arrays: skillIds & skillLevelsBySkillIds. Config id: '{}'", id));
    skillNameValues = ParseRates<SkillNameRate>(skillNames, "skill id rate");
    skillLevelsBySkillNamesValues.clear();
    // Three separators nest here. "NAME:1=75;2=25" is cut at the colon into name and levels, the
    // levels at the semicolons, and ParseRates cuts each piece at the equals sign, giving level 1
    // at 0.75 and level 2 at 0.25.
    for (auto& text : skillLevelsBySkillNames) {
        auto [name, levels] = Halves(text, ":", "skill levels by skill id");
        skillLevelsBySkillNamesValues.push_back(
            {ToEnum<WeaponPassiveSkillName>(name), ParseLevels(Split(levels, ";"))});
    }

    RateChecks checks(id);
    checks.Names(skillNameValues);
    for (auto& levels : skillLevelsBySkillNamesValues) checks.Levels(levels.skillLevelRates, ToText(levels.name));
    checks.RaiseIfFailed();
}

// Unlike the rates, these numbers are kept as written: 30 stays 30 and is not divided by 100, and
// no total is checked.
void WeaponPassiveSkillStats::Parse() {
    v.clear();
    for (auto& text : value) {
        auto [valueName, number] = Halves(text, "=", "passive skill value");
        v.push_back({ToEnum<items::WeaponPassiveSkillValueEnum>(valueName), ToNumber<double>(number)});
    }
}

// The pointer leads into v, so it is good only until Parse fills the list again. Null means that
// the skill has no value of that name.
const WeaponPassiveSkillValue* WeaponPassiveSkillStats::Find(items::WeaponPassiveSkillValueEnum valueName) const {
    for (auto& entry : v)
        if (entry.name == valueName) return &entry;
    return nullptr;
}

// ---- A hero's table

void JsonEquipmentDropConfig::OnMapValue(std::string_view) {
    for (auto& [key, row] : weaponActiveSkills) row.Parse();
    for (auto& [key, row] : weaponPassiveSkillsStats) {
        row.NameValue();
        row.Parse();
    }
    for (auto& [key, row] : weaponPassiveSkills) row.Parse();
    for (auto& [key, row] : weaponPassivSkillAvailability) row.RarityValue();
    CacheWeaponActiveSkillStats();
}

// Indexes the stats by hero, skill and level, and also by hero and skill for the highest level.
// Both maps hold addresses of rows in weaponActiveSkillsStats, so that table must not be changed
// while they are in use.
void JsonEquipmentDropConfig::CacheWeaponActiveSkillStats() {
    for (auto& [key, row] : weaponActiveSkillsStats) {
        const std::string skill = fmt::format("{}_{}", row.characterId, row.skillId);
        auto& ofLevel = statsBySkillAndLevel[fmt::format("{}_{}", skill, row.skillLevel)];
        // The first row of a level is kept if another repeats it.
        if (!ofLevel) ofLevel = &row;
        auto& highest = highestStatsBySkill[skill];
        // Levels may come in any order: 1, 3, 2 leaves the row of level 3. On a tie the earlier
        // row stays.
        if (!highest || highest->skillLevel < row.skillLevel) highest = &row;
    }
}

// Gives the hero in the form used by the characterId column, so it can be compared with that text
// directly.
std::string JsonEquipmentDropConfig::CharacterKey(int groupId, int subId) { return RowKey({groupId, subId}); }

// Shared by the slots below and by wings and ancients, which differ only in the table they pass. A
// miss returns null without logging.
const MainStats* JsonEquipmentDropConfig::FindMainStats(const OrderedMap<MainStats>& rows, int grade, Rarity rarity) {
    return FindWhere(rows, [&](auto& row) { return row.grade == grade && row.RarityValue() == rarity; });
}
const MainStats* JsonEquipmentDropConfig::FindWeaponMainStats(int grade, Rarity rarity) const {
    return FindMainStats(weaponMainStats, grade, rarity);
}
const MainStats* JsonEquipmentDropConfig::FindHelmetMainStats(int grade, Rarity rarity) const {
    return FindMainStats(helmetArmorMainStats, grade, rarity);
}
const MainStats* JsonEquipmentDropConfig::FindChestMainStats(int grade, Rarity rarity) const {
    return FindMainStats(chestArmorMainStats, grade, rarity);
}
const MainStats* JsonEquipmentDropConfig::FindPantMainStats(int grade, Rarity rarity) const {
    return FindMainStats(pantArmorMainStats, grade, rarity);
}
const MainStats* JsonEquipmentDropConfig::FindAccessoryMainStats(int grade, Rarity rarity) const {
    return FindMainStats(accessoryMainStats, grade, rarity);
}

const BonusStatsQuantity* JsonEquipmentDropConfig::FindBonusStatsQuantity(Rarity rarity) const {
    return RowOfRarity(bonusStatsQuantities, rarity);
}

// Rows switched off by availability are left out. If nothing remains, the miss is logged and the
// list is empty, which a caller that picks from it must allow for.
std::vector<const BonusStatsType*> JsonEquipmentDropConfig::FindBonusStatsTypes(EquipmentType type) const {
    std::vector<const BonusStatsType*> available;
    for (auto& [key, row] : bonusStatsTypes)
        if (row.EquipmentType() == type && row.availability) available.push_back(&row);
    if (available.empty()) LogError("Cannot find any bonus stats types for equipment of type '{}'", ToText(type));
    return available;
}

const BonusStatsValue* JsonEquipmentDropConfig::FindBonusStatsValue(Rarity rarity, items::StatType statType) const {
    return FindWhere(bonusStatsValues,
                     [&](auto& row) { return row.RarityValue() == rarity && row.StatsType() == statType; });
}

const RuneSlotAvailability* JsonEquipmentDropConfig::FindRuneSlots(EquipmentType type, Rarity rarity) const {
    return FindWhere(runeSlotAvailability,
                     [&](auto& row) { return row.EquipmentTypeValue() == type && row.RarityValue() == rarity; });
}

// Rolls anew on every call: each of the tryCount tries may add one slot, so hit, miss, hit gives 2
// and the result lies between 0 and tryCount. No value means there is no row for the type and
// rarity, which differs from 0, where the tries all missed.
std::optional<int> JsonEquipmentDropConfig::FindRuneSlotCount(EquipmentType type, Rarity rarity) const {
    auto* row = FindRuneSlots(type, rarity);
    if (!row) return {};
    int hits = 0;
    // The rate is passed as written, whereas IsPassiveSkillAvailableForWeaponOf divides its column
    // by 100; the two columns use different scales.
    for (int tried = 0; tried < row->tryCount; ++tried) hits += gameRandom.Hit(float(row->rateEachTryTime));
    return hits;
}

// The most that FindRuneSlotCount could return, taken from the row without rolling.
std::optional<int> JsonEquipmentDropConfig::FindMaxRuneSlotCount(EquipmentType type, Rarity rarity) const {
    auto* row = FindRuneSlots(type, rarity);
    return row ? std::optional(row->tryCount) : std::nullopt;
}

const WeaponActiveSkill* JsonEquipmentDropConfig::FindWeaponActiveSkill(int groupId, int subId, int grade,
                                                                        Rarity rarity) const {
    auto* row = SkillRow(weaponActiveSkills, "active", CharacterKey(groupId, subId), grade, rarity);
    // SkillRow has already logged what was asked for; this adds which hero's table was searched,
    // by its actual class, and how many rows it had.
    if (!row) LogError("{} {}", TypeName(typeid(*this)), weaponActiveSkills.size());
    return row;
}

const WeaponActiveSkillStats* JsonEquipmentDropConfig::FindWeaponActiveSkillStats(int groupId, int subId, int skillId,
                                                                                  int skillLevel) const {
    // The four numbers must join into the same text that CacheWeaponActiveSkillStats built from
    // characterId, skill and level: group 2, sub id 1, skill 3, level 4 has to match hero 2_1 with
    // skill 3 at level 4. The map stores pointers, hence the extra dereference.
    if (auto* row = statsBySkillAndLevel.Find(RowKey({groupId, subId, skillId, skillLevel}))) return *row;
    LogError("Cannot find weapon active skill stats for character id '{}' skill id '{}' skill level_1_1 '{}'",
             CharacterKey(groupId, subId), skillId, skillLevel);
    return nullptr;
}

const WeaponActiveSkillStats* JsonEquipmentDropConfig::FindWeaponActiveSkillStats(
    const items::EquipmentSkillInfo& skill) const {
    // The skill id of an item already includes the hero, so adding the level completes the key.
    const std::string key = fmt::format("{}_{}", skill.skillId, skill.lv);
    if (auto* row = statsBySkillAndLevel.Find(key)) return *row;
    LogError("Cannot find weapon active skill stats: {}", key);
    return nullptr;
}

// The level of the skill passed in plays no part in the search and appears only in the log.
const WeaponActiveSkillStats* JsonEquipmentDropConfig::FindMaxLevelWeaponActiveSkillStats(
    const items::EquipmentSkillInfo& skill) const {
    if (auto* row = highestStatsBySkill.Find(skill.skillId)) return *row;
    LogError("Cannot find max level weapon active skill stats: {}_{}", skill.skillId, skill.lv);
    return nullptr;
}

// Rolls on every call, so a caller that needs one steady answer must keep it. A rate of 25 is
// passed on as 0.25. A rarity without a row gives false without a roll.
bool JsonEquipmentDropConfig::IsPassiveSkillAvailableForWeaponOf(Rarity rarity) const {
    auto* row = RowOfRarity(weaponPassivSkillAvailability, rarity);
    return row && gameRandom.Hit(float(row->rate / 100));
}

const WeaponPassiveSkill* JsonEquipmentDropConfig::FindWeaponPassiveSkill(int groupId, int subId, int grade,
                                                                          Rarity rarity) const {
    return SkillRow(weaponPassiveSkills, "passive", CharacterKey(groupId, subId), grade, rarity);
}

// Compares the name as text and logs nothing on a miss, unlike the active skill lookups.
const WeaponPassiveSkillStats* JsonEquipmentDropConfig::FindWeaponPassiveSkillStats(int groupId, int subId,
                                                                                    WeaponPassiveSkillName name,
                                                                                    int level) const {
    const std::string hero = CharacterKey(groupId, subId);
    const std::string skill = ToText(name);
    return FindWhere(weaponPassiveSkillsStats, [&](auto& row) {
        return row.characterId == hero && row.name == skill && row.skillLevel == level;
    });
}

// The table has a row per level, so a skill with several levels would otherwise repeat; each name
// is kept once, in the order first met.
std::vector<WeaponPassiveSkillName> JsonEquipmentDropConfig::listAllSkillNamesOfWeaponPassiveSkill(int groupId,
                                                                                                   int subId) const {
    const std::string hero = CharacterKey(groupId, subId);
    std::vector<WeaponPassiveSkillName> names;
    for (auto& [key, row] : weaponPassiveSkillsStats)
        if (row.characterId == hero && !std::count(names.begin(), names.end(), row.NameValue()))
            names.push_back(row.NameValue());
    return names;
}

// ---- Cosmetics and ancients

const MainStats* JsonCosmeticEquipmentDropConfig::FindWingsMainStats(int grade, Rarity rarity) const {
    return FindMainStats(wingsMainStats, grade, rarity);
}

void AncientEquipmentConfig::OnMapValue(std::string_view) {
    for (auto& [key, row] : activeSkills) row.Parse();
    for (auto& [key, row] : activeSkillStats) row->Parse();
}

const MainStats* AncientEquipmentConfig::FindAncientMainStats(int grade, Rarity rarity) const {
    return FindMainStats(ancientMainStats, grade, rarity);
}

// Rarity and grade must both match. A miss is logged and returns null.
const AncientActiveSkill* AncientEquipmentConfig::FindAncientActiveSkill(Rarity rarity, int grade) const {
    auto* found = FindWhere(activeSkills, [&](auto& row) { return row.RarityValue() == rarity && row.grade == grade; });
    if (!found) LogError("Cannot find ancient skill for rarity '{}'", ToText(rarity));
    return found;
}

Ref<AncientActiveSkillStat> AncientEquipmentConfig::GetAncientActiveSkillStat(const items::SkillConfigId& id,
                                                                              int level) const {
    // The key is the skill's config id followed by the level. The result can be null, whereas
    // GetExtraStatConfig below falls back to a blank record.
    return RowOf(activeSkillStats, fmt::format("{}_{}", id.ParseConfigId(), level));
}

Ref<SkillExtraStatConfig> AncientEquipmentConfig::GetExtraStatConfig(SkillExtraStatType type) const {
    auto row = RowOf(statConfig, ToText(type));
    return row ? row : Make<SkillExtraStatConfig>();
}

// ---- The choice among them

Ref<JsonEquipmentDropConfig> EquipmentGenerationConfig::GetEquipmentGenerationConfig(int groupId, int subId) const {
    // Only the group decides the table; the sub id is used just for the error text. A new hero
    // group needs a case here, or the call ends in the error below.
    switch (groupId) {
        case 1: return configManager->GetConfig<JsonEquipmentDropConfig>();
        case 2: return configManager->GetConfig<EquipmentGenerationConfigChar2>();
        case 3: return configManager->GetConfig<EquipmentGenerationConfigChar3>();
        case 4: return configManager->GetConfig<EquipmentGenerationConfigChar4>();
        case 5: return configManager->GetConfig<EquipmentGenerationConfigChar5>();
    }
    Raise(ErrorKind::MissingKey,
          fmt::format("Cannot find Equipment drop config for hero of group id {} sub id {}", groupId, subId));
}

// The hero is ignored: cosmetics share one table.
Ref<JsonCosmeticEquipmentDropConfig> EquipmentGenerationConfig::GetCosmeticEquipmentGenerationConfig(int, int) const {
    return configManager->GetConfig<JsonCosmeticEquipmentDropConfig>();
}

Ref<AncientEquipmentConfig> EquipmentGenerationConfig::GetAncientEquipmentConfig() const {
    return configManager->GetConfig<AncientEquipmentConfig>();
}

}

// HasTable is asked first and must agree with the groups in the switch above. The sub id is fixed
// at 1 because it has no influence on which table is chosen.
engine::Ref<config::JsonEquipmentDropConfig> items::EquipmentTools::GetJsonEquipmentDropConfig(int groupId) {
    if (!config::EquipmentGenerationConfig::HasTable(groupId))
        Raise(ErrorKind::MissingKey, "Undifinied: " + ToText(groupId));
    return config::EquipmentGenerationConfig().GetEquipmentGenerationConfig(groupId, 1);
}
