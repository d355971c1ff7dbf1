#pragma once
#include "game/config/stat_builders.h"
#include "game/records/scenario_difficulty.h"

// Where the campaign finds the stats of its monsters.
namespace dungeon {
using namespace engine;

class AdventureModeFindMonsterBasicStats : public config::IFindBasicStats {
public:
    AdventureModeFindMonsterBasicStats(int groupId, int subId) : groupId(groupId), subId(subId) {}
    Ref<config::HeroBasicStats> HeroBasicStats() override;  // none when the table lacks the monster

private:
    int groupId, subId;
};

class AdventureModeFindMonsterLevelStats : public config::IFindLevelStats {
public:
    AdventureModeFindMonsterLevelStats(int groupId, int subId, int level, config::ScenarioDifficulty difficulty)
        : groupId(groupId), subId(subId), level(level), scenarioDifficulty(difficulty) {}
    void SetStatScale(double scale) { statScale = scale; }  // on attack, defence and health of a "mob"
    Ref<config::HeroLevelStats> HeroLevelStats() override;  // a copy of the row; none when the table lacks it

private:
    int groupId, subId, level;
    config::ScenarioDifficulty scenarioDifficulty;
    double statScale = 1;
};

Ref<config::MonsterData> CampaignMonsterData(int groupId, int subId, int level, config::ScenarioDifficulty difficulty,
                                             double statScale = 1);

}
