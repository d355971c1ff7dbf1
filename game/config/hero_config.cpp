/*
 * Indexes the rows of heroes and their skills by character, that is by group and sub id, and
 * answers lookups from these indexes. Map gathers level curves and the three kinds of hero skills,
 * while RemappingSkill groups the skillStats rows; both run when the table is read, and the lists
 * are empty before that. The indexes share the rows with the tables. Some lookups replace the sub
 * id first, because certain forms use the rows of sub 1.
 */
#include "game/config/hero_config.h"
#include "engine/core/log.h"
#include "game/config/reading/rows.h"
#include "game/records/row_key.h"

namespace config {

static const Tables<HeroConfig> tables;

template <class Lists, class Record>
static void SortEach(Lists& lists, int Record::*column) {
    for (auto& [key, list] : lists) std::ranges::stable_sort(list, {}, column);
}

void AbsHeroConfig::OnMapValue(std::string_view) {
    Map();
    RemappingSkill();
}
void AbsHeroConfig::RemappingSkill() {
    for (auto& [key, row] : skillStats) {
        // The ids come from the key and overwrite what the row held: a key with the numbers 1, 2
        // and 30 makes group 1, sub 2, skill 30. Further numbers are ignored.
        auto ids = SplitNumbers(key);
        if (ids.size() < 3) Raise(ErrorKind::BadData, "skillStats: '" + key + "' names no skill");
        row->groupId = ids[0];
        row->subId = ids[1];
        row->skillId = ids[2];
        skillsOfCharacter[RowKey({ids[0], ids[1]})].emplace_back(key, row);
    }
    // ListAllSkillsBy returns keys in this order, by skill id.
    for (auto& [character, skills] : skillsOfCharacter)
        std::ranges::stable_sort(skills, {}, [](auto& skill) { return skill.second->skillId; });
}

Ref<HeroBasicStats> AbsHeroConfig::FindHeroAdvanceStats(int groupId, int id) const {
    return RowOf(basic, RowKey({groupId, id}));
}
// A missing level gives null and a log line, whereas FindHeroAdvanceStats above gives null
// silently.
Ref<HeroLevelStats> AbsHeroConfig::FindHeroBasicStats(int groupId, int id, int wanted) const {
    auto key = RowKey({groupId, id, wanted});
    auto row = RowOf(level, key);
    if (!row) LogError("Not found stats Hero: {}", key);
    return row;
}
Ref<SkillStats> AbsHeroConfig::FindSkillStatsById(const std::string& id) const {
    auto row = RowOf(skillStats, id);
    if (!row) LogError("Not found skill of id '{}'", id);
    return row;
}
// The keys are those of skillStats, so each can be passed to FindSkillStatsById. An unknown
// character gives an empty list.
std::vector<std::string> AbsHeroConfig::ListAllSkillsBy(int groupId, int id, bool isActiveSkill) const {
    std::vector<std::string> keys;
    auto found = skillsOfCharacter.find(RowKey({groupId, id}));
    if (found != skillsOfCharacter.end())
        for (auto& [key, row] : found->second)
            if (row->isActiveSkill == isActiveSkill) keys.push_back(key);
    return keys;
}
// Active skills come first, then the passive ones, each part by skill id.
std::vector<std::string> AbsHeroConfig::ListAllActiveAndPassiveSkills(int groupId, int subId) const {
    auto keys = ListAllSkillsBy(groupId, subId, true), others = ListAllSkillsBy(groupId, subId, false);
    keys.insert(keys.end(), others.begin(), others.end());
    return keys;
}

void HeroConfig::Map() {
    auto addLevels = [](const OrderedMap<Ref<HeroLevelStats>>& rows, OrderedMap<LevelRows>& curves) {
        // The curve's key is built from the row's own columns, so rows of one character join one
        // curve whichever table they come from.
        for (auto& [key, row] : rows) curves[RowKey({row->groupId, row->id})].push_back(row);
    };
    for (auto* rows : {&level_1_1, &level_2_1, &level_3_1, &level_4_1}) addLevels(*rows, listUserExp);
    addLevels(oldExp, listUserExpOld);
    // Sorting has to wait until all tables are added, since each one appends its rows at the end
    // of the curve.
    SortEach(listUserExp, &HeroLevelStats::level);
    SortEach(listUserExpOld, &HeroLevelStats::level);

    // The three tables have different row types, so each fills its own typed lists, while
    // allSkills and allSkillStats take every kind through the shared base.
    auto addSkills = [&](auto& rows, auto& lists) {
        for (auto& [key, row] : rows) {
            auto hero = RowKey({row->groupId, row->subId});
            lists[hero].push_back(row);
            allSkills[hero].push_back(row);
            // A later row with the same id replaces the earlier one here, so a passive skill would
            // win over a signature or active one. The lists would keep both.
            allSkillStats[row->Id().ParseConfigId()] = row;
        }
        // Only the lists of this kind are sorted by the order column. allSkills keeps the order of
        // the calls below: active, signature, passive.
        SortEach(lists, &ISkillStat::order);
    };
    addSkills(characterActiveSkillStats, activeSkills);
    addSkills(signatureSkillStats, signatureSkills);
    addSkills(passiveSkillStats, passiveSkills);
}

// Lets an arcane form read the level and cap rows of sub 1 in its group; other sub ids stay as
// they are.
static int SubIdInTables(int groupId, int subId) { return IsArcaneForm(groupId, subId) ? 1 : subId; }

Ref<HeroLevelStats> HeroConfig::FindHeroBasicStats(int groupId, int subId, int wanted) const {
    auto key = RowKey({groupId, SubIdInTables(groupId, subId), wanted});
    // The first table that has the key wins. This searches the tables themselves and not the
    // curves built by Map.
    for (auto* rows : {&level_1_1, &level_3_1, &level_2_1, &level_4_1})
        if (auto* row = rows->Find(key)) return *row;
    LogError("Not found stats Hero: {}", key);
    return {};
}
Ref<StatsCap> HeroConfig::FindStatsCap(int groupId, int subId) const {
    return RowOf(statsCaps, RowKey({groupId, SubIdInTables(groupId, subId)}));
}

// A character without a curve gets an empty list and a log line, so callers must check before they
// take a level from it.
static const LevelRows& CurveOf(const OrderedMap<LevelRows>& curves, int groupId, int subId) {
    auto& curve = ListOf(curves, RowKey({groupId, subId}));
    if (curve.empty()) LogError("Not found config stat hero: GROUPID: {}|SUBID: {}", groupId, subId);
    return curve;
}
const LevelRows& HeroConfig::GetListUserExp(int groupId, int subId) const {
    // Here sub 2 uses the curve of sub 1 in every group, without asking IsArcaneForm.
    // GetListUserExpOld takes the sub id as given.
    return CurveOf(listUserExp, groupId, subId == 2 ? 1 : subId);
}
const LevelRows& HeroConfig::GetListUserExpOld(int groupId, int subId) const {
    return CurveOf(listUserExpOld, groupId, subId);
}

Ref<CharacterActiveSkillStat> HeroConfig::GetCharacterActiveSkillStat(const items::SkillConfigId& id) const {
    return RowOf(characterActiveSkillStats, id.ParseConfigId());
}
Ref<CharacterSignatureSkillStat> HeroConfig::GetCharacterSignatureSkillStat(const items::SkillConfigId& id) const {
    return RowOf(signatureSkillStats, id.ParseConfigId());
}
Ref<CharacterPassiveSkillStat> HeroConfig::GetCharacterPassiveSkillStat(const items::SkillConfigId& id) const {
    return RowOf(passiveSkillStats, id.ParseConfigId());
}
// Searches all three kinds at once and raises when there is no such skill, so the result is never
// null. The lookups for a single kind above return null instead.
Ref<ISkillStat> HeroConfig::GetSkillStatsFromAllStatsLists(int groupId, int subId, int skillId) const {
    auto key = RowKey({groupId, subId, skillId});
    auto row = RowOf(allSkillStats, key);
    if (!row) Raise(ErrorKind::MissingKey, "Cannot find skill stats of id: " + key);
    return row;
}

const std::vector<Ref<CharacterActiveSkillStat>>& HeroConfig::GetAllCharacterActiveSkillStats(int groupId,
                                                                                              int subId) const {
    return ListOf(activeSkills, RowKey({groupId, subId}));
}
const std::vector<Ref<CharacterSignatureSkillStat>>& HeroConfig::GetAllSignatureSkillStats(int groupId,
                                                                                           int subId) const {
    auto key = RowKey({groupId, subId});
    auto& list = ListOf(signatureSkills, key);
    if (!list.empty()) return list;
    // Logs the wanted key and then the known ones, to show which characters do have rows. Moves
    // and Move read signatureSkills directly and so skip this report.
    LogError("{}", key);
    for (auto& known : signatureSkills) LogError("----- {}", known.first);
    return list;
}
const std::vector<Ref<CharacterPassiveSkillStat>>& HeroConfig::GetAllPassiveSkillStats(int groupId, int subId) const {
    // Sub 2 shares the passives of sub 1 except in group 3: group 1 sub 2 reads group 1 sub 1, but
    // group 3 sub 2 reads its own.
    return ListOf(passiveSkills, RowKey({groupId, groupId != 3 && subId == 2 ? 1 : subId}));
}
const std::vector<Ref<ISkillStat>>& HeroConfig::GetSkillStatsListFromAllStatsLists(int groupId, int subId) const {
    return ListOf(allSkills, RowKey({groupId, subId}));
}
std::vector<std::string> HeroConfig::GetAllCharacterActiveSkillStatsId(int groupId, int subId) const {
    std::vector<std::string> keys;
    for (auto& row : GetAllCharacterActiveSkillStats(groupId, subId)) keys.push_back(row->Id().ParseConfigId());
    return keys;
}

std::vector<std::string> HeroConfig::Moves(std::initializer_list<std::string_view> names, int groupId,
                                           int subId) const {
    std::vector<std::string> keys;
    for (auto& row : ListOf(signatureSkills, RowKey({groupId, subId})))
        if (std::ranges::count(names, row->name) > 0) keys.push_back(row->Id().ParseConfigId());
    // Ids are sorted as text, where "10" comes before "9". Neither the order of the names nor the
    // order column affects the result.
    std::ranges::sort(keys);
    return keys;
}
std::vector<std::string> HeroConfig::ListCombos(int groupId, int subId) const {
    return Moves({"Attack1", "Attack2", "Attack3", "Attack4"}, groupId, subId);
}
std::vector<std::string> HeroConfig::ListJumpAttacks(int groupId, int subId) const {
    return Moves({"JumpAttack1", "JumpAttack2"}, groupId, subId);
}
// The first row of that name by the order column is taken. The second text only words the error.
std::string HeroConfig::Move(std::string_view name, std::string_view called, int groupId, int subId) const {
    for (auto& row : ListOf(signatureSkills, RowKey({groupId, subId})))
        if (row->name == name) return row->Id().ParseConfigId();
    Raise(ErrorKind::MissingKey, fmt::format("Cannot find {} for group id '{}' sub id '{}'", called, groupId, subId));
}
items::SkillConfigId HeroConfig::StatPassive(int skillId, std::string_view called, int groupId, int subId) const {
    // The rows may be those of sub 1, yet the id returned keeps the sub id that was asked for:
    // group 1 sub 2 is checked against group 1 sub 1 and still gives an id with sub 2.
    for (auto& row : GetAllPassiveSkillStats(groupId, subId))
        if (row->skillId == skillId) return {groupId, subId, skillId};
    Raise(ErrorKind::MissingKey, "There is no config of passive skill of " + std::string(called));
}

}
