#pragma once
#include "game/config/config_manager.h"
#include "game/config/skill_stats.h"
#include "game/config/stat_rows.h"
#include <unordered_map>

namespace config {

// The hero classes by their group ids. docs/fighters.md has the names that players know.
ENUM(CharacterName, Undefined = -2147483648, Max = 1, Dodid, Revad, Char4)

// Orin's arcane form: a skill turns him into a fighter of his group that has a sub-id and skills of its own.
constexpr int arcaneFormGroup = int(CharacterName::Revad), arcaneFormSubId = 2, arcaneFormSkill = 1008;
constexpr const char *arcaneFormSkillId = "3_1_1008", *arcaneFormModel = "3_2";  // as the model's name begins
constexpr const char *arcaneDash = "3_2_10", *arcaneRay = "3_2_1001", *arcaneBlast = "3_2_1002";
constexpr bool IsArcaneForm(int groupId, int subId) { return groupId == arcaneFormGroup && subId == arcaneFormSubId; }

// Mara's, which frees her from anything that holds her.
constexpr const char* blessingOfDawn = "4_1_1007";

// What the tables of heroes and monsters share. Rows are keyed 3_1 (group, sub-id), 3_1_10 (with level) or 3_1_1005
// (with skill).
class AbsHeroConfig : public IConfig {
    RECORD(AbsHeroConfig)
    FIELD(OrderedMap<Ref<HeroBasicStats>>, basic);
    FIELD(OrderedMap<Ref<HeroLevelStats>>, level);
    FIELD(OrderedMap<Ref<SkillStats>>, skillStats);

    void OnMapValue(std::string_view content) override;

    Ref<HeroBasicStats> FindHeroAdvanceStats(int groupId, int id) const;                   // the base row
    virtual Ref<HeroLevelStats> FindHeroBasicStats(int groupId, int id, int level) const;  // the level row
    Ref<SkillStats> FindSkillStatsById(const std::string& id) const;
    std::vector<std::string> ListAllSkillsBy(int groupId, int id, bool isActiveSkill) const;
    std::vector<std::string> ListAllActiveAndPassiveSkills(int groupId, int subId) const;  // first the active ones

protected:
    virtual void Map() {}

private:
    void RemappingSkill();
    // Ascending by skill id.
    std::unordered_map<std::string, std::vector<std::pair<std::string, Ref<SkillStats>>>> skillsOfCharacter;
};

// The heroes: their stats, experience curves, caps and skills.
class HeroConfig : public AbsHeroConfig {
    RECORD(HeroConfig, AbsHeroConfig)
    FIELD(OrderedMap<Ref<CharacterActiveSkillStat>>, characterActiveSkillStats);
    FIELD(OrderedMap<Ref<CharacterSignatureSkillStat>>, signatureSkillStats);
    FIELD(OrderedMap<Ref<CharacterPassiveSkillStat>>, passiveSkillStats);
    FIELD(OrderedMap<Ref<HeroLevelStats>>, oldExp);
    FIELD(OrderedMap<Ref<StatsCap>>, statsCaps);
    FIELD(OrderedMap<Ref<HeroLevelStats>>, level_1_1);
    FIELD(OrderedMap<Ref<HeroLevelStats>>, level_2_1);
    FIELD(OrderedMap<Ref<HeroLevelStats>>, level_3_1);
    FIELD(OrderedMap<Ref<HeroLevelStats>>, level_4_1);

    // Stats and experience. The arcane form shares Orin's level rows and caps; a list that doesn't exist is empty.
    Ref<HeroLevelStats> FindHeroBasicStats(int groupId, int subId, int level) const override;
    Ref<StatsCap> FindStatsCap(int groupId, int subId) const;
    const LevelRows& GetListUserExp(int groupId, int subId) const;
    const LevelRows& GetListUserExpOld(int groupId, int subId) const;

    // Skills by id.
    Ref<CharacterActiveSkillStat> GetCharacterActiveSkillStat(const items::SkillConfigId& id) const;
    Ref<CharacterSignatureSkillStat> GetCharacterSignatureSkillStat(const items::SkillConfigId& id) const;
    Ref<CharacterPassiveSkillStat> GetCharacterPassiveSkillStat(const items::SkillConfigId& id) const;
    // Raises when there is none.
    Ref<ISkillStat> GetSkillStatsFromAllStatsLists(int groupId, int subId, int skillId) const;
    bool IsActiveSkill(std::string_view fullSkillId) const { return characterActiveSkillStats.Find(fullSkillId); }
    bool IsSignatureSkill(std::string_view fullSkillId) const { return signatureSkillStats.Find(fullSkillId); }
    bool IsPassiveSkill(std::string_view fullSkillId) const { return passiveSkillStats.Find(fullSkillId); }
    bool IsActiveSkill(int groupId, int subId, int skillId) const {
        return IsActiveSkill(items::SkillConfigId(groupId, subId, skillId).ParseConfigId());
    }
    bool IsSignatureSkill(int groupId, int subId, int skillId) const {
        return IsSignatureSkill(items::SkillConfigId(groupId, subId, skillId).ParseConfigId());
    }
    bool IsPassiveSkill(int groupId, int subId, int skillId) const {
        return IsPassiveSkill(items::SkillConfigId(groupId, subId, skillId).ParseConfigId());
    }

    // Skills of a hero, ascending by order; the list of all kinds in table order.
    const std::vector<Ref<CharacterActiveSkillStat>>& GetAllCharacterActiveSkillStats(int groupId, int subId) const;
    const std::vector<Ref<CharacterSignatureSkillStat>>& GetAllSignatureSkillStats(int groupId, int subId) const;
    const std::vector<Ref<CharacterPassiveSkillStat>>& GetAllPassiveSkillStats(int groupId, int subId) const;
    const std::vector<Ref<ISkillStat>>& GetSkillStatsListFromAllStatsLists(int groupId, int subId) const;
    std::vector<std::string> GetAllCharacterActiveSkillStatsId(int groupId, int subId) const;
    std::vector<std::string> ListActiveSkills(int groupId, int subId) const {
        return GetAllCharacterActiveSkillStatsId(groupId, subId);
    }

    // The moves of a hero; a missing single move raises.
    std::vector<std::string> ListCombos(int groupId, int subId) const;
    std::vector<std::string> ListJumpAttacks(int groupId, int subId) const;
    std::string Dash(int groupId, int subId) const { return Move("Dash", "Dash", groupId, subId); }
    std::string DashAtk(int groupId, int subId) const { return Move("DashAttack", "DashAtk", groupId, subId); }
    std::string Jump(int groupId, int subId) const { return Move("Jump", "Jump", groupId, subId); }
    std::string SecondJump(int groupId, int subId) const { return Move("Jump2nd", "SecondJump", groupId, subId); }

    // The passives that raise one stat each; a missing one raises.
    items::SkillConfigId SkillIdOfAttackIncreasePassiveSkill(int groupId, int subId) const {
        return StatPassive(2001, "attack increase", groupId, subId);
    }
    items::SkillConfigId SkillIdOfCritRatePassiveSkill(int groupId, int subId) const {
        return StatPassive(2002, "crit rate", groupId, subId);
    }
    items::SkillConfigId SkillIdOfCritDamagePassiveSkill(int groupId, int subId) const {
        return StatPassive(2003, "crit damage", groupId, subId);
    }
    items::SkillConfigId SkillIdOfMaxHpPassiveSkill(int groupId, int subId) const {
        return StatPassive(2004, "Max hp", groupId, subId);
    }
    items::SkillConfigId SkillIdOfDefPassiveSkill(int groupId, int subId) const {
        return StatPassive(2005, "Def", groupId, subId);
    }
    items::SkillConfigId SkillIdOfMagicResistPassiveSkill(int groupId, int subId) const {
        return StatPassive(2006, "Magic resist", groupId, subId);
    }
    static int SkillId(int order) { return order + 1000; }

protected:
    void Map() override;

private:
    std::string Move(std::string_view name, std::string_view called, int groupId, int subId) const;
    std::vector<std::string> Moves(std::initializer_list<std::string_view> names, int groupId, int subId) const;
    items::SkillConfigId StatPassive(int skillId, std::string_view called, int groupId, int subId) const;

    OrderedMap<LevelRows> listUserExp, listUserExpOld;
    OrderedMap<std::vector<Ref<CharacterActiveSkillStat>>> activeSkills;
    OrderedMap<std::vector<Ref<CharacterSignatureSkillStat>>> signatureSkills;
    OrderedMap<std::vector<Ref<CharacterPassiveSkillStat>>> passiveSkills;
    OrderedMap<std::vector<Ref<ISkillStat>>> allSkills;
    OrderedMap<Ref<ISkillStat>> allSkillStats;
};

}
