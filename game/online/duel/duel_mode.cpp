/*
 * Turns an arena duel, or the replay of one, into a battle mode. ArenaModeLogic builds one timed
 * stage in code and hands the same ArenaModeParameter to the logic for interface, start, win and
 * loss; whether it carries replay data decides which way each ending takes. MapBindingContext
 * lists the setup steps, and FitOutDuellist scales the fighters by the opponent's tier. Winning
 * and losing go out as signals, while giving up is reported to the server from here.
 */
#include "game/online/duel/duel_mode.h"
#include "engine/core/text.h"
#include "engine/scene/context.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/gizmos.h"
#include "game/battle/input/input_log.h"
#include "game/dungeon/layout/inspectors.h"
#include "game/dungeon/layout/mix_adapter.h"
#include "game/dungeon/popups/popup_helpers.h"
#include "game/dungeon/setup/finish_setup.h"
#include "game/dungeon/setup/setup_steps.h"
#include "game/dungeon/stages/stage_commands.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/duel/duel_report.h"
#include "game/online/duel/duel_setup.h"
#include "game/online/duel/duel_signals.h"
#include "game/online/duel/duel_start.h"
#include "game/online/request_notices.h"
#include "game/online/season_names.h"

namespace online {

using app::Service;
using app::SignalManager;
using battle::BattleUtils;
using battle::RunSignal;

// ---- What a duel begins with

Ref<ArenaModeParameter> ArenaModeParameter::Replay(Ref<online::ArenaReplayData> data, bool hasWon) {
    // IsReplay goes by this field, so data mustn't be null: the fight would then be taken for a
    // duel that counts.
    ArenaReplayData = std::move(data);
    wasWon = hasWon;
    return this;
}

Ref<ArenaModeParameter> RunningDuel() {
    auto mode = Cast<ArenaModeLogic>(battle::RunningMode());
    if (!mode) Raise(ErrorKind::InvalidOperation, "this is no duel");
    return mode->Parameter;
}

// The multipliers work on the base values, so a fighter may pass through just once: at 1.5 an
// attack of 100 becomes 150, and a second call would make it 225. Current values are set after the
// base ones, so the fighter starts with full health.
void ArenaStatModify(const Ref<battle::Entity>& entity, bool isEnemy, ArenaTier tier) {
    const auto scale = ArenaUtilities::GetArenaConfig()->GetArenaScalePowerByTierInfo(tier);
    auto health = entity->GetComponent<battle::HealthComponent>();
    health->SetMaxHealth(float((isEnemy ? scale.opponentHpMultiplier : scale.hpMultiplier) * health->MaxHealth()));
    health->SetCurHealth(health->MaxHealth());
    health->originalDef *= float(isEnemy ? scale.opponentDefMultiplier : scale.defMultiplier);
    health->SetCurDef(health->originalDef);
    auto attack = entity->GetComponent<battle::AttackComponent>();
    attack->originalAttackDamage *= float(isEnemy ? scale.opponentAttackMultiplier : scale.attackMultiplier);
    attack->SetCurAttackDamage(attack->originalAttackDamage);
}

// ---- The field

std::string ArenaEnvironmentAssetsPath::TerrainPath() const {
    // A season below 1 is treated as the first, so season 0 gets the terrain of season 1.
    return fmt::format("MapConfig/Arena/Terrain/arena_terrain_{}",
                       NameGroup(std::max(1, ArenaUtilities::CurrentSeason()), ArenaUtilities::CYCLE));
}

Ref<dungeon::Configs::DungeonConfig> ArenaEnvironmentAssetsPath::DungeonConfigAdapter(
    const Ref<dungeon::DungeonConfigInspector>& inspector) const {
    return Make<dungeon::MixDungeonConfigAdapter>(
        Make<dungeon::ArenaConfigToRawDungeonConfigAdapter>(arenaDungeonInfo, stage), inspector);
}

Vector3 ArenaEnvironmentAssetsPath::HeroSpawnPosition() {
    return battle::DungeonService::ConfigCache()->dungeonConfigInspector->heroPosition->Position();
}

Vector3 ArenaEnvironmentAssetsPath::EnemySpawnPosition() {
    // The enemy's place is a field of ArenaConfigInspector, hence the cast: this needs a duel's
    // field to be loaded.
    auto inspector = Cast<dungeon::ArenaConfigInspector>(battle::DungeonService::ConfigCache()->dungeonConfigInspector);
    return inspector->EnemySpawnPosition->Position();
}

// ---- Its ends

namespace {

void ShowArena() { SignalManager::Get<CheckShowArenaPopupSignal>()->Dispatch(); }

class ArenaModeBattleInterfaceLogic : public battle::IBattleInterfaceLogic {
public:
    explicit ArenaModeBattleInterfaceLogic(Ref<ArenaModeParameter> parameter) : parameter(std::move(parameter)) {}

    void Instantiate() override { RunSignal<InitArenaInterfaceSignal>()->Dispatch(); }
    void InstantiateButtonInWinPopup(const Ref<GameObject>&) override {}
    void SetActiveButtonInWinPopup(bool) override {}
    bool IsEnableWatchAdsToDoubleReward() const override { return false; }
    bool WarningWhenClickExitInPopupPause() const override { return false; }
    battle::PauseWords WordsOfPause() const override {
        if (parameter->IsReplay()) return {.goOn = "REPLAY_WATCH_ON", .leave = "REPLAY_LEAVE"};
        return {.leave = "DUEL_GIVE_UP"};
    }
    void DungeonLosePopupClickExit() override { ShowArena(); }

    // A duel that the player leaves is lost.
    void DungeonPausePopupExit() override {
        // A replay has nothing to report and goes straight to the arena; a real duel gets there
        // from OnGivenUp, once the answer has come.
        if (parameter->IsReplay()) return ShowArena();
        ReportDuel(parameter->duelId, parameter->OpponentId, DuelResult::Lose, OnGivenUp);
    }

private:
    // Static, so the answer needs nothing of this object, which may be gone by then. Success keeps
    // the new progress and records a loss. An uncounted status ends with TellThatDuelIsKept and
    // doesn't open the arena here; any other failure keeps nothing and still leads to the arena.
    static void OnGivenUp(bool success, StatusCode status, const Ref<UpdateDuelResultData>& progress) {
        EndWaitForServer();
        if (success) {
            KeepDuel(progress);
            KeepRecord(false, nullptr);
        } else if (IsUncounted(status)) {
            return TellThatDuelIsKept(false);
        }
        ShowArena();
    }

    Ref<ArenaModeParameter> parameter;
};

// Goes by how this fight ends. For a replay that may differ from wasWon, which travels along in
// the parameter.
class OnDuelArenaWinLogic : public battle::IOnBattleWinLogic {
public:
    explicit OnDuelArenaWinLogic(Ref<ArenaModeParameter> parameter) : parameter(std::move(parameter)) {}
    void OnExecute() override {
        if (parameter->IsReplay()) RunSignal<OnWinArenaInReplayModeSignal>()->Dispatch(parameter);
        else RunSignal<OnWinArenaSignal>()->Dispatch(parameter);
    }

private:
    Ref<ArenaModeParameter> parameter;
};

// Death and the clock lead to the same signal, since the reason isn't passed on.
class OnDuelArenaLoseLogic : public battle::IOnBattleLoseLogic {
public:
    explicit OnDuelArenaLoseLogic(Ref<ArenaModeParameter> parameter) : parameter(std::move(parameter)) {}
    void OnExecute(battle::DungeonLoseReason) override {
        if (parameter->IsReplay()) RunSignal<OnLoseArenaInReplayModeSignal>()->Dispatch(parameter);
        else RunSignal<OnLoseArenaSignal>()->Dispatch(parameter);
    }

private:
    Ref<ArenaModeParameter> parameter;
};

class ArenaModeFinishSetupDungeonCmd : public dungeon::BaseFinishSetupDungeonCmd {
    void PlayBgm() override { Service::Get<ui_services::SoundManager>()->playMusic(ui_services::MusicScene::ARENA, 0); }
    void OnExecute() override { RunSignal<battle::StopAllAISignal>()->Dispatch(false); }
};

}

// ---- The mode

ArenaModeLogic::ArenaModeLogic(Ref<ArenaModeParameter> parameter)
    : BasicModeLogic(Make<ArenaDungeonInfo>()), Parameter(std::move(parameter)), stage(Make<config::Stage>()) {
    // Use the member Parameter from here on: the argument has been moved from. The stage given to
    // the assets path is the same object that is filled in below, so it may be handed over while
    // still blank.
    assetsPath = Make<ArenaEnvironmentAssetsPath>(CurrentlyEnterDungeonInfo(), stage);
    interfaceLogic = Make<ArenaModeBattleInterfaceLogic>(Parameter);
    startLogic = Make<ArenaDungeonStartLogic>(Parameter);
    winLogic = Make<OnDuelArenaWinLogic>(Parameter);
    loseLogic = Make<OnDuelArenaLoseLogic>(Parameter);

    using config::LosingCondition;
    const int seconds = ToWhole(ArenaUtilities::GetArenaConfig()->GetArenaConstantConfig().battleTime);
    stage->id = 1;
    stage->goals = {"KillAllEnemy2"};
    // The time limit travels inside the text: with a battleTime of 90 the second condition ends in
    // _90.
    stage->losingConditions = {LosingCondition::HERO_DEAD,
                               fmt::format("{}_{}", LosingCondition::COUNTDOWN_TIMER, seconds)};
    stage->ProcessGoals();
    stage->ProcessLosingConditions();
    CurrentlyEnterDungeonInfo()->stageIds = {stage->id};
}

// Both fighters are scaled, but the input log is switched on for the player's hero alone. In a
// replay that log is given the recorded inputs.
void ArenaModeLogic::FitOutDuellist(const Ref<battle::Entity>& fighter, bool isOpponent) const {
    ArenaStatModify(fighter, isOpponent, Parameter->ArenaTier);
    if (isOpponent) return;
    auto inputLog = fighter->GetComponent<battle::InputLogDataComponent>();
    inputLog->enable = true;
    if (IsReplay()) inputLog->SetInput(Parameter->ArenaReplayData->inputs);
}

// Opponents in the lower tiers take their chances less often.
float ArenaModeLogic::KeennessOfMinds() const {
    const int tiersBelowTop = int(ArenaTier::CHAMPION) - int(Parameter->ArenaTier);
    // A difference of 1 gives 0.85 and one of 4 gives 0.4, while CHAMPION itself gives 1. From 7
    // on the sum would be negative and is held at 0.
    return std::clamp((10 - 1.5f * float(tiersBelowTop)) / 10, 0.0f, 1.0f);
}

void ArenaModeLogic::OnStartLoadScene() {
    // The recorded seed has to be in place before the fight draws its first number, or it would
    // part from the recorded one. The seed in use is then noted, for duel and replay alike.
    if (Parameter->IsReplay()) BattleUtils::InitRandomSeed(Parameter->ArenaReplayData->randomSeed);
    Service::Get<DuelArenaStaticData>()->battleRandomSeed = BattleUtils::randomSeed;
}

// The order matters: the interface comes before both spawns, as its mediator listens for them, the
// hero before his pet's button, and the enemy before the listener for his death. The finishing
// step stays last.
void ArenaModeLogic::MapBindingContext(Context& context) {
    auto& steps = dungeon::BeginSetup(context);
    steps.To<dungeon::InitBattleEnvironmentCmd>();
    dungeon::AddWorldSteps(steps);
    steps.To<battle::InitBattleGizmoDrawCmd>();
    dungeon::AddPoolAndInterfaceSteps(steps);
    steps.To<dungeon::InitBattleCameraCmd>();
    steps.To<SpawnArenaMainCharacterCmd>();
    steps.To<dungeon::InitPetButtonSkillCmd>();
    steps.To<ArenaPreloadSkillPrefabCommand>();
    steps.To<SpawnArenaEnemyCmd>();
    steps.To<dungeon::InitDungeonSystemCmd>();
    steps.To<ArenaEnemyDeathListenerCmd>();
    steps.To<dungeon::SetMainCameraTargetCmd>();
    steps.To<InitArenaReplayUICmd>();
    steps.To<ArenaModeFinishSetupDungeonCmd>();
}

Ref<config::MonsterData> ArenaModeLogic::GenerateMonsterData(int, int, int) {
    Raise(ErrorKind::NotImplemented, "no monster comes to a duel");
}

// The same price that EnterDuelArenaCmd takes and ForgetDuelCmd gives back.
int ArenaModeLogic::KeyRequire() const { return ArenaUtilities::StaminaRequire(); }

}
