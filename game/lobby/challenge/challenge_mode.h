#pragma once
#include "game/config/dungeons/challenge_config.h"
#include "game/dungeon/modes/adventure_monsters.h"
#include "game/dungeon/modes/default_parts.h"

namespace dungeon {
using config::DailyChallengeConfig;

enum class StageCycle : int;

class DailyChallengeEnvironmentAssetsPath : public FolderAssetsPath {
public:
    using FolderAssetsPath::FolderAssetsPath;
    std::string MapConfigFolder() const override { return "MapConfig/Daily"; }
    std::string PrefabConfigMonsterSpawnPath() const override;
    // There is none for the field's own layout: a run is built from those of its rounds.
    Ref<Configs::DungeonConfig> DungeonConfigAdapter(const Ref<DungeonConfigInspector>& inspector) const override;
};

// The stats of the challenge's own table, multiplied by the round in which the monster comes.
class DailyChallengeModeFindMonsterLevelStats : public config::IFindLevelStats {
public:
    DailyChallengeModeFindMonsterLevelStats(int groupId, int subId, int level, config::ScenarioDifficulty difficulty,
                                            int roundId)
        : groupId(groupId), subId(subId), level(level), scenarioDifficulty(difficulty), roundId(roundId) {}
    Ref<config::HeroLevelStats> HeroLevelStats() override;  // a copy; none when the table lacks the row

private:
    int groupId, subId, level;
    config::ScenarioDifficulty scenarioDifficulty;
    int roundId;
};
using DailyChallengeModeFindMonsterBasicStats = AdventureModeFindMonsterBasicStats;

// A run of rounds, each played by one sample, and each a stage:
//     Make<DailyChallengeModeLogic>(dungeon, whoFights, sampleIds)
// It pays for what was reached, won or lost.
class DailyChallengeModeLogic : public BasicModeLogic {
public:
    DailyChallengeModeLogic(const Ref<DailyChallengeConfig::Dungeon>& dungeonInfo,
                            Ref<player_data::MainCharacterData> mainCharacterData, std::vector<int> sampleIds);

    battle::BattleMode BattleMode() const override { return battle::BattleMode::DailyChallenge; }
    Ref<player_data::MainCharacterData> MainCharacterData() const override { return mainCharacterData; }
    Ref<config::IDungeonInfo> FindDungeonInfo(int id) const override;
    Ref<config::Stage> GetStageInfo(int stageId) const override;
    const std::vector<int>& GetRoundIds() const { return sampleIds; }

    void MapBindingContext(Context& context) override;
    void OnStageCycle(int stageOrder, StageCycle cycle);
    Ref<config::MonsterData> GenerateMonsterData(int groupId, int subId, int level) override;

    bool IsCanResurrection() const override;
    int KeyRequire() const override { return dungeonInfo->keyRequire; }

private:
    void RebuildStageIdsBySampleIds();

    Ref<DailyChallengeConfig::Dungeon> dungeonInfo;
    Ref<player_data::MainCharacterData> mainCharacterData;
    std::vector<int> sampleIds;  // one for each round, in their order
    Ref<DailyChallengeConfig> dailyChallengeConfig;
    int roundId = 0;  // of the round in play; before the first, monsters are as the table has them
};

}
