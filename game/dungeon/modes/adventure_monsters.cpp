/*
 * Builds a campaign monster from two rows of the monster table, one found by group and sub id, the
 * other also by level and difficulty. CampaignMonsterData wraps the two lookups in finder objects
 * and hands them to MonsterData.
 */
#include "game/dungeon/modes/adventure_monsters.h"
#include "game/config/monster_config.h"

namespace dungeon {

// The names cross over: basic stats come from the table's advance stats, and the level stats below
// from its basic stats.
Ref<config::HeroBasicStats> AdventureModeFindMonsterBasicStats::HeroBasicStats() {
    return config::GetConfig<config::MonsterConfig>()->FindHeroAdvanceStats(groupId, subId);
}

Ref<config::HeroLevelStats> AdventureModeFindMonsterLevelStats::HeroLevelStats() {
    auto row =
        config::GetConfig<config::MonsterConfig>()->FindHeroBasicStats(groupId, subId, level, scenarioDifficulty);
    if (!row) return {};
    // Scaling works on a copy, since scaling the table's own row would multiply it again on each
    // call.
    auto stats = Make<config::HeroLevelStats>();
    CopyFields(*stats, *row);
    // With a scale of 1.5 a mob's 200 HP becomes 300. Other types keep the values of the row.
    if (row->type == "mob") {
        stats->Atk *= statScale;
        stats->Def *= statScale;
        stats->HP *= statScale;
    }
    return stats;
}

Ref<config::MonsterData> CampaignMonsterData(int groupId, int subId, int level, config::ScenarioDifficulty difficulty,
                                             double statScale) {
    auto levelStats = Make<AdventureModeFindMonsterLevelStats>(groupId, subId, level, difficulty);
    levelStats->SetStatScale(statScale);
    return Make<config::MonsterData>(groupId, subId, level, levelStats,
                                     Make<AdventureModeFindMonsterBasicStats>(groupId, subId));
}

}
