/*
 * Runs a battle against the raid's boss as a mode of the dungeon. RaidBossModeLogic takes a room
 * and a team and hands them to its parts for assets, interface, victory and defeat.
 * MapBindingContext lists the steps that set the battle up; GenerateMonsterData makes the
 * monsters, with stats that depend on the table and on the hero, and keeps the first boss for
 * those who ask later. The interface's exits after victory, defeat or pause lead back to the
 * raid's preparation through a signal.
 */
#include "game/online/raid/raid_mode.h"
#include "engine/scene/context.h"
#include "engine/ui/lists.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/effects/gizmos.h"
#include "game/doors/last_places.h"
#include "game/dungeon/hud/dungeon_interface.h"
#include "game/dungeon/layout/inspectors.h"
#include "game/dungeon/layout/mix_adapter.h"
#include "game/dungeon/results/run_end.h"
#include "game/dungeon/setup/setup_steps.h"
#include "game/dungeon/stages/stage_commands.h"
#include "game/online/raid/raid_battle.h"
#include "game/online/raid/raid_results.h"
#include "game/online/raid/raid_setup.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/request_notices.h"
#include "game/player_data/power_calculator.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace online {

using app::LocalizationText;
using app::SignalManager;
using config::MonsterData;

// ---- The battlefield and its monsters

std::string RaidBossEnvironmentAssetsPath::PrefabConfigMonsterSpawnPath() const {
    return MapConfigFolder() + "/Room/" + info->nodeSpawner;
}

Ref<dungeon::Configs::DungeonConfig> RaidBossEnvironmentAssetsPath::DungeonConfigAdapter(
    const Ref<dungeon::DungeonConfigInspector>& inspector) const {
    // Each hero takes a spawn position of his own, so the positions are freed before the field's
    // config is built again. An inspector of another kind has none to free and is passed over.
    if (auto room = Cast<dungeon::RaidConfigInspector>(inspector)) room->FreeSpawnPositions();
    auto table = Make<dungeon::RaidBossConfigToRawDungeonConfigAdapter>(RaidUtils::GetConfig());
    return Make<dungeon::MixDungeonConfigAdapter>(table, inspector);
}

Vector3 RaidBossEnvironmentAssetsPath::SpawnPosition() {
    // Call this only once the raid's field is in the config cache, as its inspector must be a
    // RaidConfigInspector.
    auto& inspector = battle::DungeonService::ConfigCache()->dungeonConfigInspector;
    return Cast<dungeon::RaidConfigInspector>(inspector)->GetSpawnPosition();
}

Ref<config::HeroLevelStats> RaidBossModeFindMonsterLevelStats::HeroLevelStats() {
    // The row is sought in the sheet of the room's difficulty. Without one the result is none,
    // which callers have to check, as GenerateMonsterData does.
    auto row = RaidUtils::GetConfig()->FindMonsterStats(groupId, subId, level, scenarioDifficulty);
    return row ? monsterStatsLogic->GenerateLevelStats(*row) : nullptr;
}

// ---- The interface

namespace {

class RaidWinButtonContainer : public Component {
    RECORD(RaidWinButtonContainer, Component)
    FIELD(Ref<GameObject>, btnRaid);
    FIELD(Ref<Table>, table);

    void SetActiveButton(bool active) {
        btnRaid->SetActive(active);
        table->Reposition();
    }

protected:
    void OnCreate() override {
        OnClick(btnRaid).Add([] { RaidCenter(); });
    }

private:
    static void RaidCenter() { SignalManager::Get<ShowRaidPreparationPopupSignal>()->Dispatch(); }
};
const Registered<RaidWinButtonContainer> registered;

class RaidBossBattleInterfaceLogic : public battle::IDungeonInterfaceLogic {
public:
    explicit RaidBossBattleInterfaceLogic(Ref<RaidRoom> room) : roomInfo(std::move(room)) {}

    void Instantiate() override {
        IDungeonInterfaceLogic::Instantiate();
        auto view = battle::DungeonService::Binder()->Get<dungeon::DungeonInterfaceView>();
        ui_services::Utils::AddChild("GUIPrefabs/Raid/RaidBattleContributeView", view->gameObject);
    }

    std::string GetDungeonName() const override { return RaidUtils::GetRaidBossRoomName(*roomInfo); }
    std::string GetStageDesc() const override { return ""; }
    bool EnableStartWarning() const override { return true; }
    std::string StartWarningMainText() const override { return LocalizationText::GetString("RAID_BOSS_POPUP_TITLE"); }
    std::string StartWarningSubText() const override {
        // The room's difficulty is part of the text's key: "HARD" would give "RAID_ROOM_HARD". A
        // new difficulty thus needs a text under its own key.
        return LocalizationText::GetString("RAID_ROOM_" + roomInfo->difficulty);
    }

    void InstantiateButtonInWinPopup(const Ref<GameObject>& parent) override {
        buttonContainer = ui_services::Utils::InstantiatePrefab<RaidWinButtonContainer>(
            "GUIPrefabs/Raid/RaidWinButtonContainer", parent);
    }
    // Needs InstantiateButtonInWinPopup to have run first, as the container is none until then.
    void SetActiveButtonInWinPopup(bool active) override { buttonContainer->SetActiveButton(active); }
    bool IsEnableWatchAdsToDoubleReward() const override { return false; }
    bool WarningWhenClickExitInPopupPause() const override { return true; }
    // Only opens the preparation; unlike the exit from the pause, it neither ends the raid nor
    // reports a battle.
    void DungeonLosePopupClickExit() override { ShowPreparation(); }

    // A battle that is given up counts as fought.
    void DungeonPausePopupExit() override {
        // The raid is ended before the battle is reported. The preparation isn't opened here but
        // handed to ReportRaidBattle as its callback.
        EndRaid(*roomInfo);
        ReportRaidBattle(*roomInfo, false, &ShowPreparation);
    }

private:
    static void ShowPreparation() { SignalManager::Get<ShowRaidPreparationPopupSignal>()->Dispatch(); }
    Ref<RaidRoom> roomInfo;
    Ref<RaidWinButtonContainer> buttonContainer;
};

}

// ---- The mode

RaidBossModeLogic::RaidBossModeLogic(const Ref<RaidRoom>& roomInfo, const Ref<RaidTeamData>& teamData)
    : BasicModeLogic(roomInfo),
      roomInfo(roomInfo),
      teamData(teamData),
      monsterStatsLogic(Make<online::RaidMonsterStatsLogic>(*teamData->MainCharacterData)) {
    // The parts share one room, and victory and defeat also share the team, so a change to either
    // object is seen by all who hold it. The team must have its main character by now, since the
    // monsters' stats logic has just been made from him.
    assetsPath = Make<RaidBossEnvironmentAssetsPath>(roomInfo);
    interfaceLogic = Make<RaidBossBattleInterfaceLogic>(roomInfo);
    winLogic = Make<OnRaidBossWinLogic>(roomInfo, teamData);
    loseLogic = Make<OnRaidBossLoseLogic>(roomInfo, teamData);
}

Ref<player_data::MainCharacterData> RaidBossModeLogic::MainCharacterData() const { return teamData->MainCharacterData; }

Ref<config::IDungeonInfo> RaidBossModeLogic::FindDungeonInfo(int id) const {
    return RaidUtils::GetConfig()->FindRoomById(id);
}
Ref<config::Stage> RaidBossModeLogic::GetStageInfo(int stageId) const {
    return RaidUtils::GetConfig()->FindStageById(stageId);
}

void RaidBossModeLogic::MapBindingContext(Context& context) {
    // Noted as the setup begins, so the room is remembered even if the battle is then lost or
    // given up.
    lobby::Places()->lastRaidDungeonId = roomInfo->id;
    auto& steps = dungeon::BeginSetup(context);
    steps.To<dungeon::InitBattleEnvironmentCmd>();
    dungeon::AddWorldSteps(steps);
    steps.To<InitRaidBattleSystemCmd>();
    steps.To<battle::InitBattleGizmoDrawCmd>();
    dungeon::AddPoolAndInterfaceSteps(steps);
    steps.To<dungeon::InitBoostItemCmd>();
    steps.To<dungeon::InitBattleCameraCmd>();
    // The hero comes before the companions, the pet's button and the camera's target. Put a new
    // step that needs him after this one, and keep the finishing step last.
    steps.To<SpawnRaidMainCharacterCmd>();
    steps.To<InitRaidCompanionsCmd>();
    steps.To<dungeon::InitPetButtonSkillCmd>();
    steps.To<dungeon::SetMainCameraTargetCmd>();
    steps.To<dungeon::InitDungeonSystemCmd>();
    steps.To<dungeon::LastDeadMonsterPositionTrackingCommand>();
    steps.To<RaidBossModeFinishSetupDungeonCmd>();
}

Ref<MonsterData> RaidBossModeLogic::GenerateMonsterData(int groupId, int subId, int level) {
    auto levelStats =
        Make<RaidBossModeFindMonsterLevelStats>(groupId, subId, level, roomInfo->GetDifficulty(), monsterStatsLogic);
    auto monster =
        Make<MonsterData>(groupId, subId, level, levelStats, Make<RaidBossModeFindMonsterBasicStats>(groupId, subId));
    // Once the boss is known, later monsters skip the search, so a second one of type "boss"
    // neither replaces him nor runs the callbacks again.
    if (bossData) return monster;
    auto stats = monster->GetHeroLevelStats();
    if (stats && stats->type == "boss") {
        // Set before the callbacks run, so that they already find him through BossData.
        bossData = monster;
        onBossHasDataCallback();
    }
    return monster;
}

bool RaidBossModeLogic::IsCanResurrection() const { return RaidUtils::GetConstants().enableResurrectionInDungeon; }

Ref<RaidBossModeLogic> RunningRaid() { return Cast<RaidBossModeLogic>(battle::RunningMode()); }

int RaidUtils::GetBossPower() {
    // Call this only in a raid whose boss has been generated; before that, or in another mode,
    // there is nothing to take the stats from.
    auto stats = RunningRaid()->BossData()->GetTotalStats();
    return PowerCalculator{stats->FinalAttack(), stats->FinalDef(), stats->FinalHp()}.Calculate();
}

}
