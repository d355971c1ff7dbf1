#pragma once
#include "game/config/dungeons/challenge_config.h"
#include "game/dungeon/layout/inspectors.h"
#include "game/dungeon/layout/mix_adapter.h"

// The field of a daily challenge, on which each round is a stage.
namespace live {
using namespace engine;

// A layout whose stages are taken over from others.
class DailyChallengeConfigInspector : public dungeon::DungeonConfigInspector {
    RECORD(DailyChallengeConfigInspector, dungeon::DungeonConfigInspector)
    // Makes one on an object of its own, with place, stages and gates of the field's own layout.
    static Ref<DailyChallengeConfigInspector> Of(const dungeon::DungeonConfigInspector& field);
    std::vector<int> stageIds;  // of the rounds; none until they have been rebuilt

    // These make room for so many rounds. Each but the last is followed by a gate, and by what begins the next.
    void RebuildStageList(int stageCount);
    void RebuildGates(int stageCount);
    void RebuildStageActivators(int stageCount);

    // Stages are named by their places from 0; places that aren't there are ignored.
    void AddStageGoalId(int index, int stageId);
    void ImportStage(int index, const Ref<dungeon::StageInspector>& stage);
};

class DailyChallengeDungeonConfigAdapter : public dungeon::MixDungeonConfigAdapter {
public:
    DailyChallengeDungeonConfigAdapter(Ref<dungeon::RawDungeonConfig> rawDungeonConfig,
                                       const Ref<DailyChallengeConfigInspector>& inspector);
};

}
