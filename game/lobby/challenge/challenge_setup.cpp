/*
 * Fits a daily challenge into the set-up of a dungeon run. The field's own layout is replaced by
 * one stage for each drawn round, whose sample layouts are loaded first and then converted into
 * the config for the battle. Separate steps add the systems between rounds, the rewards, the
 * camera's filter and the reports. The drawn rounds and the difficulty come from the running mode,
 * so the challenge must already be running when these steps execute.
 */
#include "game/lobby/challenge/challenge_setup.h"
#include "game/analytics/challenge_events.h"
#include "game/battle/battle_field.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/camera/camera_controls.h"
#include "game/dungeon/hud/markers.h"
#include "game/lobby/challenge/challenge_mode.h"
#include "game/lobby/challenge/challenge_utils.h"
#include "game/lobby/challenge/round_layout.h"
#include "game/lobby/challenge/round_systems.h"

namespace live {
using namespace dungeon;
using battle::BattleLayer;
using Template = const Ref<GameObject>&;

static Ref<DailyChallengeModeLogic> RunningChallenge() { return Cast<DailyChallengeModeLogic>(RunningMode()); }

static ScenarioDifficulty Difficulty() { return RunningChallenge()->CurrentlyEnterDungeonInfo()->GetDifficulty(); }

// ---- The field

void InitDailyChallengeBattleEnvironmentCmd::Begin() {
    auto table = DailyChallengeUtils::GetConfig();
    auto field = DungeonService::ConfigCache()->dungeonConfigInspector;
    auto rounds = DailyChallengeConfigInspector::Of(*field);
    const auto sampleIds = RunningChallenge()->GetRoundIds();
    const int count = int(sampleIds.size());
    rounds->RebuildStageList(count);
    rounds->RebuildGates(count);
    rounds->RebuildStageActivators(count);
    // From here on the cache hands out the rounds in place of the field, while the local field is
    // still needed below as the source of the first stage.
    DungeonService::ConfigCache()->dungeonConfigInspector = rounds;

    for (int index = 0; index < count; ++index) {
        // Each round starts out with the default goal and the field's first stage, so an unknown
        // sample id, skipped below, still leaves something to play.
        rounds->AddStageGoalId(index, table->GetConfigConstants().defaultStageId);
        rounds->ImportStage(index, field->FindStageInspectorByIndex(0));
        auto* sample = table->FindSampleById(sampleIds[std::size_t(index)]);
        if (!sample) continue;
        // Runs once the layout has loaded, perhaps after Begin has returned, so it holds its own
        // copies of the index and stage id and no pointer to the sample.
        auto takeOver = [=, stageId = sample->stageId](Template layout) {
            rounds->AddStageGoalId(index, stageId);
            rounds->ImportStage(index, layout->Get<DungeonConfigInspector>()->FindStageInspectorByIndex(0));
        };
        Want(sample->spawner, takeOver);
    }
}

void InitDailyChallengeBattleEnvironmentCmd::OnLoaded() {
    auto cache = DungeonService::ConfigCache();
    // Has to wait for the loaded layouts: converting earlier would fix the default stages into the
    // config.
    cache->dungeonConfig =
        RunningChallenge()->BattleEnvironmentAssetsPath()->DungeonConfigAdapter(cache->dungeonConfigInspector);
    Finish();
}

// ---- Systems

void InitDailyChallengeBattleSystemCmd::Execute() {
    auto& systems = *DungeonService::World()->systemManager;
    // The general system for the next stage is switched off, so that it and the challenge's own
    // one, added next, don't both act between rounds.
    systems.GetSystem<DungeonEffectGoNextStageSystem>()->SetEnable(false);
    systems.SetSystem(Make<ChallengeEffectWaitNextRoundSystem>(), battle::GameLoopType::Update,
                      BattleLayer::stageEffects);
    systems.SetSystem(Make<ChallengeLevelUpSystem>(), battle::GameLoopType::Update, BattleLayer::challengeLevelUp);
}

void InitDailyChallengeRewardSystemCmd::Execute() {
    DungeonService::World()->systemManager->SetSystem(Make<ChallengeRewardSystem>(Difficulty()),
                                                      battle::GameLoopType::Update, BattleLayer::deaths);
}

// ---- The camera

class DailyChallengeCameraComponent : public battle::CameraComponent {
    bool IsRequestValid(const Ref<battle::AbsCameraControlData>& control) const override {
        return !Cast<battle::OpenGateCameraControl>(control) && CameraComponent::IsRequestValid(control);
    }
};

Ref<battle::CameraComponent> InitDailyChallengeBattleCameraCmd::MakeCamera() {
    return Make<DailyChallengeCameraComponent>();
}

// ---- Reports

void InitDailyChallengeMetricCmd::Execute() {
    using Report = void (*)(const services::BaseData&, ScenarioDifficulty, int);
    // The difficulty is read once, here, and copied into each listener, so a later report needn't
    // ask the running mode for it.
    auto tell = [difficulty = Difficulty()](Report send) {
        return [=](int stageOrder) { send(services::BaseData(), difficulty, stageOrder); };
    };
    auto signals = DungeonService::Signals();
    signals->Get<OnEnterDungeonStageSignal>()->Add(RunningChallenge(), tell(services::SendEventWarStartRound));
    signals->Get<OnDungeonStageClearSignal>()->Add(RunningChallenge(), tell(services::SendEventWarPassRound));
}

}
