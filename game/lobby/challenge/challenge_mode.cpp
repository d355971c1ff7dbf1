/*
 * Runs the daily challenge as a dungeon in which each round is a stage. The constructor turns the
 * drawn samples into stage ids and installs the parts for paths, interface, victory and defeat;
 * MapBindingContext then lists the steps that set up the battle. When a stage starts, OnStageCycle
 * notes the id of its round, and GenerateMonsterData passes that id on, so that monsters get the
 * round's scales. Winning and losing both give the rewards, update the result, save, and only then
 * show the result.
 */
#include "game/lobby/challenge/challenge_mode.h"
#include "engine/scene/context.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/effects/gizmos.h"
#include "game/doors/event_window.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/layout/mix_adapter.h"
#include "game/dungeon/setup/finish_setup.h"
#include "game/dungeon/setup/setup_steps.h"
#include "game/dungeon/setup/spawn_commands.h"
#include "game/dungeon/stages/dungeon.h"
#include "game/dungeon/stages/stage_commands.h"
#include "game/lobby/challenge/challenge_setup.h"
#include "game/lobby/challenge/challenge_signals.h"
#include "game/lobby/challenge/challenge_utils.h"
#include "game/lobby/challenge/result_popup.h"
#include "game/lobby/challenge/round_layout.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/utils.h"

namespace dungeon {
namespace {

using app::LocalizationText;
using app::SignalManager;
using live::ChallengeEndParameters;
using live::DailyChallengeUtils;
using Field = DailyChallengeConfig::Dungeon;

// ---- The interface

class DailyChallengeBattleInterfaceLogic : public IDungeonInterfaceLogic {
public:
    // Shares the dungeon object with the mode, so it sees the stage ids that the mode writes into
    // it.
    explicit DailyChallengeBattleInterfaceLogic(Ref<Field> dungeon) : dungeon(std::move(dungeon)) {}

    std::string GetDungeonName() const override { return ""; }
    std::string GetStageDesc() const override {
        // In the second of five rounds this gives the localized word followed by "2/5". The total
        // is right because the mode keeps one stage id for each round.
        return fmt::format("{} {}/{}", LocalizationText::GetString("ROUND"), RunData()->GetCurrentStage(),
                           dungeon->stageIds.size());
    }
    bool EnableStartWarning() const override { return false; }
    std::string StartWarningMainText() const override { return ""; }
    std::string StartWarningSubText() const override { return ""; }

    void InstantiateButtonInWinPopup(const Ref<GameObject>& parent) override {
        // The container is kept for SetActiveButtonInWinPopup, which uses it without a check, so
        // this has to be called first.
        buttonContainer = ui_services::Utils::InstantiatePrefab<live::ChallengeWinButtonContainer>(
            "GUIPrefabs/Challenge/ChallengeWinButtonContainer", parent);
    }
    void SetActiveButtonInWinPopup(bool active) override { buttonContainer->SetActiveButton(active); }
    bool IsEnableWatchAdsToDoubleReward() const override { return false; }
    bool WarningWhenClickExitInPopupPause() const override { return true; }
    battle::PauseWords WordsOfPause() const override { return {.question = "CHALLENGE_GIVE_UP_CONFIRM"}; }
    void DungeonPausePopupExit() override { BackToChallenge(); }
    void DungeonLosePopupClickExit() override { BackToChallenge(); }

private:
    // Leaving from the pause and leaving after a defeat both lead back to the challenge popup.
    static void BackToChallenge() { SignalManager::Get<live::ShowDailyChallengePopupSignal>()->Dispatch(); }
    Ref<Field> dungeon;
    Ref<live::ChallengeWinButtonContainer> buttonContainer;
};

// ---- The two ends, which pay alike

void AddRewards(const ChallengeEndParameters& end) {
    using player_data::RewardReason;
    player_data::GiveRewardsUnseen(end.rewards, RewardReason::Challenge);
}

// Called last by both ends, when the rewards have been given and the result updated, so that one
// save covers both. Saving before the result is shown means that quitting on that screen loses
// nothing.
void SaveAndShowResult(const Ref<ChallengeEndParameters>& end) {
    player_data::SaveNow();
    auto cinematic = Make<DungeonWinCinematicData>(*RunData(), *end);
    // The same result screen serves both ends; this flag tells them apart.
    cinematic->isVictory = end->IsWin;
    RunSignal<SetEnableWarningMaskSignal>()->Dispatch(false);
    RunSignal<live::ShowChallengeWinSignal>()->Dispatch(end, cinematic);
}

class OnDailyChallengeWinLogic : public IOnBattleWinLogic {
public:
    explicit OnDailyChallengeWinLogic(Ref<Field> dungeonInfo) : dungeonInfo(std::move(dungeonInfo)) {}

    void OnExecute() override {
        // The second argument is the only difference from a defeat in how the end is computed; the
        // difficulty comes from the dungeon in both.
        auto parameters = DailyChallengeUtils::GenerateEndParameter(dungeonInfo->GetDifficulty(), true);
        AddRewards(*parameters);
        SignalManager::Get<live::UpdateChallengeResultSignal>()->Dispatch(parameters);
        SaveAndShowResult(parameters);
    }

private:
    Ref<Field> dungeonInfo;
};

class OnDailyChallengeLoseLogic : public IOnBattleLoseLogic {
public:
    explicit OnDailyChallengeLoseLogic(Ref<Field> dungeonInfo) : dungeonInfo(std::move(dungeonInfo)) {}

    // The reason for the defeat is ignored: every kind of loss pays and is recorded in the same
    // way.
    void OnExecute(DungeonLoseReason) override {
        auto parameters = DailyChallengeUtils::GenerateEndParameter(dungeonInfo->GetDifficulty(), false);
        SignalManager::Get<live::UpdateChallengeResultSignal>()->Dispatch(parameters);
        AddRewards(*parameters);
        SaveAndShowResult(parameters);
    }

private:
    Ref<Field> dungeonInfo;
};

// ---- Steps of the set-up

class InitDailyChallengeDungeonSystemCmd : public Command {
    Inject<IBattleModeLogic> battleModeLogic;
    Inject<Dungeon> dungeon;
    void Execute() override {
        // The mode is bound under its general interface, so it is cast back to reach OnStageCycle.
        // Without this listener roundId would stay 0 and monsters would go unscaled.
        auto mode = Cast<DailyChallengeModeLogic>(*battleModeLogic);
        dungeon->ListenToStageCycle({mode, &DailyChallengeModeLogic::OnStageCycle});
    }
};

// Only the music differs from the ordinary end of the set-up.
class DailyChallengeModeFinishSetupDungeonCmd : public BaseFinishSetupDungeonCmd {
    void PlayBgm() override {
        app::Service::Get<ui_services::SoundManager>()->playMusic(ui_services::MusicScene::DAILY_CHALLENGE, 0);
    }
};

}

// ---- The battlefield and its monsters

std::string DailyChallengeEnvironmentAssetsPath::PrefabConfigMonsterSpawnPath() const {
    // A nodeSpawner of "A" gives "MapConfig/Daily/Dungeon/A".
    return MapConfigFolder() + "/Dungeon/" + info->nodeSpawner;
}

Ref<Configs::DungeonConfig> DailyChallengeEnvironmentAssetsPath::DungeonConfigAdapter(
    const Ref<DungeonConfigInspector>& inspector) const {
    auto rounds = Cast<live::DailyChallengeConfigInspector>(inspector);
    // An inspector of another type gives no config at all, so callers have to expect an empty
    // result.
    if (!rounds) return {};
    auto table = Make<DailyChallengeConfigToRawDungeonConfigAdapter>(DailyChallengeUtils::GetConfig());
    return Make<live::DailyChallengeDungeonConfigAdapter>(table, rounds);
}

// Looks up the monster's row and multiplies attack, defence and health by the scales of the round.
Ref<config::HeroLevelStats> DailyChallengeModeFindMonsterLevelStats::HeroLevelStats() {
    auto row = DailyChallengeUtils::GetMonsterConfig()->FindMonsterStats(groupId, subId, level, scenarioDifficulty);
    if (!row) return {};
    auto stats = Make<config::HeroLevelStats>();
    // The scales go onto a fresh copy. Applied to the row itself, they would change the shared
    // table and pile up with every call.
    CopyFields(*stats, *row);
    // With a table HP of 200 and an hpScale of 1.5 the monster gets 300. If the id matches no
    // round, the values of the table stand.
    if (auto* round = DailyChallengeUtils::GetConfig()->FindRoundById(roundId)) {
        stats->Atk *= round->atkScale;
        stats->Def *= round->defScale;
        stats->HP *= round->hpScale;
    }
    return stats;
}

// ---- The mode

DailyChallengeModeLogic::DailyChallengeModeLogic(const Ref<Field>& info, Ref<player_data::MainCharacterData> hero,
                                                 std::vector<int> samples)
    : BasicModeLogic(info),
      dungeonInfo(info),
      mainCharacterData(std::move(hero)),
      sampleIds(std::move(samples)),
      dailyChallengeConfig(DailyChallengeUtils::GetConfig()) {
    assetsPath = Make<DailyChallengeEnvironmentAssetsPath>(info);
    interfaceLogic = Make<DailyChallengeBattleInterfaceLogic>(info);
    winLogic = Make<OnDailyChallengeWinLogic>(info);
    loseLogic = Make<OnDailyChallengeLoseLogic>(info);
    // Has to come after the samples and the config are set, since it reads both.
    RebuildStageIdsBySampleIds();
}

// Translates each sample into the stage on which it is played and writes the list into the dungeon
// object. That object is shared, so its former stage ids are replaced for everyone who holds it.
void DailyChallengeModeLogic::RebuildStageIdsBySampleIds() {
    std::vector<int> stageIds;
    for (int id : sampleIds) {
        auto* sample = dailyChallengeConfig->FindSampleById(id);
        // An unknown sample gets the default stage instead of being dropped. For samples 11 and
        // 99, where 99 is missing, the list is the stage of 11 followed by the default, and the
        // number of rounds stays right.
        stageIds.push_back(sample ? sample->stageId : dailyChallengeConfig->GetConfigConstants().defaultStageId);
    }
    dungeonInfo->SetStageIds(std::move(stageIds));
}

Ref<config::IDungeonInfo> DailyChallengeModeLogic::FindDungeonInfo(int id) const {
    return dailyChallengeConfig->FindDungeonById(id);
}

Ref<config::Stage> DailyChallengeModeLogic::GetStageInfo(int stageId) const {
    return dailyChallengeConfig->FindStageById(stageId);
}

// Lists the set-up in order, the challenge's own steps between the common ones. A step has to
// stand after those whose results it uses: the camera gets its target after the hero is spawned.
void DailyChallengeModeLogic::MapBindingContext(Context& context) {
    auto& steps = BeginSetup(context);
    steps.To<InitBattleEnvironmentCmd>();
    steps.To<live::InitDailyChallengeBattleEnvironmentCmd>();
    AddWorldSteps(steps);
    steps.To<live::InitDailyChallengeBattleSystemCmd>();
    steps.To<battle::InitBattleGizmoDrawCmd>();
    AddPoolAndInterfaceSteps(steps);
    steps.To<InitBoostItemCmd>();
    steps.To<live::InitDailyChallengeBattleCameraCmd>();
    steps.To<SpawnMainCharacterCmd>();
    steps.To<SetMainCameraTargetCmd>();
    steps.To<InitDungeonSystemCmd>();
    // Needs the dungeon injected, so it follows the step that sets up the dungeon system.
    steps.To<InitDailyChallengeDungeonSystemCmd>();
    steps.To<live::InitDailyChallengeRewardSystemCmd>();
    steps.To<live::InitDailyChallengeMetricCmd>();
    steps.To<DailyChallengeModeFinishSetupDungeonCmd>();
}

void DailyChallengeModeLogic::OnStageCycle(int stageOrder, StageCycle cycle) {
    // Only the start of a stage matters; roundId then holds until the next stage starts.
    if (cycle != StageCycle::Start) return;
    auto* round = DailyChallengeUtils::GetRoundByStageOrder(stageOrder);
    // A stage without a round resets the id to 0, so the scales of the round before do not linger.
    roundId = round ? round->id : 0;
}

// The round's id is copied into the stats finder here. Data made in round 2 therefore keeps the
// scales of round 2, even if its stats are first asked for after round 3 has begun.
Ref<config::MonsterData> DailyChallengeModeLogic::GenerateMonsterData(int groupId, int subId, int level) {
    auto levelStats =
        Make<DailyChallengeModeFindMonsterLevelStats>(groupId, subId, level, dungeonInfo->GetDifficulty(), roundId);
    return Make<config::MonsterData>(groupId, subId, level, levelStats,
                                     Make<DailyChallengeModeFindMonsterBasicStats>(groupId, subId));
}

bool DailyChallengeModeLogic::IsCanResurrection() const {
    // Whether a fallen hero may be revived is a constant of the config, the same for all
    // difficulties.
    return dailyChallengeConfig->GetConfigConstants().enableResurrectionInDungeon;
}

}
