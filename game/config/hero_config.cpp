#include "game/config/hero_config.h"
#include "engine/core/log.h"
#include "game/records/row_key.h"
#include <algorithm>

namespace config {

static const Tables<HeroConfig> tables;

template <class V>
static V Found(const OrderedMap<V>& rows, std::string_view key) {
    auto* row = rows.Find(key);
    return row ? *row : V();
}
template <class V>
static const V& ListOf(const OrderedMap<V>& lists, std::string_view key) {
    static const V none;
    auto* list = lists.Find(key);
    return list ? *list : none;
}
template <class Lists, class Less>
static void SortEach(Lists& lists, Less less) {
    for (auto& e : lists) std::stable_sort(e.second.begin(), e.second.end(), less);
}

void AbsHeroConfig::OnMapValue(std::string_view) {
    Map();
    RemappingSkill();
}
void AbsHeroConfig::RemappingSkill() {
    for (auto& [key, row] : skillStats) {
        auto ids = SplitNumbers(key);
        if (ids.size() < 3) Raise(ErrorKind::BadData, "skillStats: '" + key + "' names no skill");
        row->groupId = ids[0];
        row->subId = ids[1];
        row->skillId = ids[2];
        skillsOfCharacter[RowKey({ids[0], ids[1]})].emplace_back(key, row);
    }
    for (auto& [character, skills] : skillsOfCharacter)
        std::stable_sort(skills.begin(), skills.end(),
                         [](auto& a, auto& b) { return a.second->skillId < b.second->skillId; });
}

Ref<HeroBasicStats> AbsHeroConfig::FindHeroAdvanceStats(int groupId, int id) const {
    return Found(basic, RowKey({groupId, id}));
}
Ref<HeroLevelStats> AbsHeroConfig::FindHeroBasicStats(int groupId, int id, int wanted) const {
    auto key = RowKey({groupId, id, wanted});
    auto row = Found(level, key);
    if (!row) LogError("Not found stats Hero: {}", key);
    return row;
}
Ref<SkillStats> AbsHeroConfig::FindSkillStatsById(const std::string& id) const {
    auto row = Found(skillStats, id);
    if (!row) LogError("Not found skill of id '{}'", id);
    return row;
}
std::vector<std::string> AbsHeroConfig::ListAllSkillsBy(int groupId, int id, bool isActiveSkill) const {
    std::vector<std::string> keys;
    auto found = skillsOfCharacter.find(RowKey({groupId, id}));
    if (found != skillsOfCharacter.end())
        for (auto& [key, row] : found->second)
            if (row->isActiveSkill == isActiveSkill) keys.push_back(key);
    return keys;
}
std::vector<std::string> AbsHeroConfig::ListAllActiveAndPassiveSkills(int groupId, int subId) const {
    auto keys = ListAllSkillsBy(groupId, subId, true), others = ListAllSkillsBy(groupId, subId, false);
    keys.insert(keys.end(), others.begin(), others.end());
    return keys;
}

void HeroConfig::Map() {
    auto addLevels = [](const OrderedMap<Ref<HeroLevelStats>>& rows, OrderedMap<LevelRows>& curves) {
        for (auto& e : rows) curves[RowKey({e.second->groupId, e.second->id})].push_back(e.second);
    };
    for (auto* rows : {&level_1_1, &level_2_1, &level_3_1, &level_4_1}) addLevels(*rows, listUserExp);
    addLevels(oldExp, listUserExpOld);
    auto byLevel = [](auto& a, auto& b) { return a->level < b->level; };
    SortEach(listUserExp, byLevel);
    SortEach(listUserExpOld, byLevel);

    auto addSkills = [&](auto& rows, auto& lists) {
        for (auto& e : rows) {
            auto hero = RowKey({e.second->groupId, e.second->subId});
            lists[hero].push_back(e.second);
            allSkills[hero].push_back(e.second);
            allSkillStats[e.second->Id().ParseConfigId()] = e.second;
        }
        SortEach(lists, [](auto& a, auto& b) { return a->order < b->order; });
    };
    addSkills(characterActiveSkillStats, activeSkills);
    addSkills(signatureSkillStats, signatureSkills);
    addSkills(passiveSkillStats, passiveSkills);
}

Ref<HeroLevelStats> HeroConfig::FindHeroBasicStats(int groupId, int subId, int wanted) const {
    auto key = RowKey({groupId, groupId == 3 && subId == 2 ? 1 : subId, wanted});
    for (auto* rows : {&level_1_1, &level_3_1, &level_2_1, &level_4_1})
        if (auto* row = rows->Find(key)) return *row;
    LogError("Not found stats Hero: {}", key);
    return {};
}
Ref<StatsCap> HeroConfig::FindStatsCap(int groupId, int subId) const {
    return Found(statsCaps, RowKey({groupId, groupId == 3 && subId == 2 ? 1 : subId}));
}

static const LevelRows& CurveOf(const OrderedMap<LevelRows>& curves, int groupId, int subId) {
    auto& curve = ListOf(curves, RowKey({groupId, subId}));
    if (curve.empty()) LogError("Not found config stat hero: GROUPID: {}|SUBID: {}", groupId, subId);
    return curve;
}
const LevelRows& HeroConfig::GetListUserExp(int groupId, int subId) const {
    return CurveOf(listUserExp, groupId, subId == 2 ? 1 : subId);
}
const LevelRows& HeroConfig::GetListUserExpOld(int groupId, int subId) const {
    return CurveOf(listUserExpOld, groupId, subId);
}

Ref<CharacterActiveSkillStat> HeroConfig::GetCharacterActiveSkillStat(const items::SkillConfigId& id) const {
    return Found(characterActiveSkillStats, id.ParseConfigId());
}
Ref<CharacterSignatureSkillStat> HeroConfig::GetCharacterSignatureSkillStat(const items::SkillConfigId& id) const {
    return Found(signatureSkillStats, id.ParseConfigId());
}
Ref<CharacterPassiveSkillStat> HeroConfig::GetCharacterPassiveSkillStat(const items::SkillConfigId& id) const {
    return Found(passiveSkillStats, id.ParseConfigId());
}
Ref<ISkillStat> HeroConfig::GetSkillStatsFromAllStatsLists(int groupId, int subId, int skillId) const {
    auto key = RowKey({groupId, subId, skillId});
    auto row = Found(allSkillStats, key);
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
    LogError("{}", key);
    for (auto& known : signatureSkills) LogError("----- {}", known.first);
    return list;
}
const std::vector<Ref<CharacterPassiveSkillStat>>& HeroConfig::GetAllPassiveSkillStats(int groupId, int subId) const {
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
        if (std::find(names.begin(), names.end(), row->name) != names.end()) keys.push_back(row->Id().ParseConfigId());
    std::sort(keys.begin(), keys.end());
    return keys;
}
std::vector<std::string> HeroConfig::ListCombos(int groupId, int subId) const {
    return Moves({"Attack1", "Attack2", "Attack3", "Attack4"}, groupId, subId);
}
std::vector<std::string> HeroConfig::ListJumpAttacks(int groupId, int subId) const {
    return Moves({"JumpAttack1", "JumpAttack2"}, groupId, subId);
}
std::string HeroConfig::Move(std::string_view name, std::string_view called, int groupId, int subId) const {
    for (auto& row : ListOf(signatureSkills, RowKey({groupId, subId})))
        if (row->name == name) return row->Id().ParseConfigId();
    Raise(ErrorKind::MissingKey, "Cannot find " + std::string(called) + " for group id '" + std::to_string(groupId) +
                                     "' sub id '" + std::to_string(subId) + "'");
}
items::SkillConfigId HeroConfig::StatPassive(int skillId, std::string_view called, int groupId, int subId) const {
    for (auto& row : GetAllPassiveSkillStats(groupId, subId))
        if (row->skillId == skillId) return {groupId, subId, skillId};
    Raise(ErrorKind::MissingKey, "There is no config of passive skill of " + std::string(called));
}

}
