#pragma once
#include "game/config/hero_config.h"
#include "game/records/scenario_difficulty.h"

namespace config {

// A kind of monster at a level, written 12_3_40: group, sub-id, level. Two are equal when their texts are.
struct MonsterId {
    explicit MonsterId(std::string text);
    MonsterId(int groupId, int subId, int level);
    bool operator==(const MonsterId& other) const { return RawValue == other.RawValue; }

    std::string RawValue;
    int GroupId = 0, SubId = 0, Level = 0;
};

// "melee" of melee_heavy: what kind of behaviour a monster's AI tag stands for.
inline std::string GetCategoryFromAITag(std::string_view aiTag) {
    return std::string(aiTag.substr(0, aiTag.find('_')));
}

using MonsterSheet = OrderedMap<Ref<HeroLevelStats>>;

// The monsters: their base stats, their stats at each level in each difficulty, and their skills.
class MonsterConfig : public AbsHeroConfig {
    RECORD(MonsterConfig, AbsHeroConfig)
    FIELD(MonsterSheet, level_1_3_NORMAL);
    FIELD(MonsterSheet, level_1_3_HARD);
    FIELD(MonsterSheet, level_1_3_HELL);
    FIELD(MonsterSheet, level_1_3_INSANE);
    FIELD(OrderedMap<Ref<SkillStats>>, skillStats_1_3_NORMAL);

    using AbsHeroConfig::FindHeroBasicStats;
    Ref<HeroLevelStats> FindHeroBasicStats(int groupId, int id, int level, ScenarioDifficulty difficulty) const;
    bool IsMonsterSkill(std::string_view fullSkillId) const { return skillStats.Contains(fullSkillId); }

protected:
    void Map() override { skillStats = skillStats_1_3_NORMAL; }
};

// Sheets monsters_NORMAL, monsters_HARD and so on, for tables that make the monsters of a mode as strong as it needs
// them.
class MonsterSheets {
public:
    static constexpr std::string_view prefix = "monsters_";
    void Read(std::string_view content);  // raises for a sheet of no difficulty, and for two of one

    const MonsterSheet& Of(ScenarioDifficulty difficulty) const;  // without its own, that of the next easier one
    Ref<HeroLevelStats> Find(int groupId, int id, int level, ScenarioDifficulty difficulty) const;
    const Dictionary<ScenarioDifficulty, MonsterSheet>& All() const { return sheets; }

private:
    Dictionary<ScenarioDifficulty, MonsterSheet> sheets;
};

// The monsters of the level designer's test mode.
class TestLevelDesignMonsterConfig : public IConfig {
    RECORD(TestLevelDesignMonsterConfig)
    void OnMapValue(std::string_view content) override { sheets.Read(content); }
    std::string_view SheetPrefix() const override { return MonsterSheets::prefix; }
    Ref<HeroLevelStats> FindMonsterStats(int groupId, int id, int level, ScenarioDifficulty difficulty) const {
        return sheets.Find(groupId, id, level, difficulty);
    }

private:
    MonsterSheets sheets;
};

}
