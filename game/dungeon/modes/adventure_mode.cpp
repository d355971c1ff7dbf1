/*
 * Runs a node of the campaign as a battle. The mode's constructor makes the parts that answer for
 * map files, texts, winning and losing, and MapBindingContext binds the set-up commands that run
 * in turn once the scene is loaded. Dungeon and stage records come from the campaign's table, and
 * monsters are built with the difficulty and scale of the entered node. On the way out, the
 * interface part dispatches signals that open the world map or the node's popup.
 */
#include "game/dungeon/modes/adventure_mode.h"
#include "engine/scene/context.h"
#include "game/analytics/run_events.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/gizmos.h"
#include "game/doors/last_places.h"
#include "game/doors/world_map_signals.h"
#include "game/dungeon/corpses/corpses.h"
#include "game/dungeon/drops/item_drops.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/hell_mode.h"
#include "game/dungeon/layout/mix_adapter.h"
#include "game/dungeon/modes/adventure_monsters.h"
#include "game/dungeon/popups/win_popup.h"
#include "game/dungeon/results/adventure_end.h"
#include "game/dungeon/results/run_end.h"
#include "game/dungeon/setup/finish_setup.h"
#include "game/dungeon/setup/spawn_commands.h"
#include "game/dungeon/stages/stage_commands.h"
#include "game/items/display/place_texts.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/world_map_utils.h"
#include "game/ui_services/utils.h"

namespace dungeon {
using app::LocalizationText;
using config::DungeonMode;

// ---- The battlefield

std::string AdventureBattleEnvironmentAssetsPath::MapConfigFolder() const {
    // A scenario has a folder for each map, so a mapId of 3 gives MapConfig/Map3, while tutorial
    // dungeons share one folder. The paths of the terrain, its collider and the stage camera are
    // built on this one, so they raise too for any other mode.
    const DungeonMode mode = dungeon->GetMode();
    if (mode == DungeonMode::SCENARIO) return fmt::format("MapConfig/Map{}", info->mapId);
    if (mode == DungeonMode::TUTORIAL) return "MapConfig/Tutorial";
    Raise(ErrorKind::InvalidOperation, "Undefine " + ToText(mode));
}

// Joins the campaign's table with the layout behind the inspector. No getStageIds is passed,
// because the stages of a campaign node are those of its row.
Ref<Configs::DungeonConfig> AdventureBattleEnvironmentAssetsPath::DungeonConfigAdapter(
    const Ref<DungeonConfigInspector>& inspector) const {
    return Make<MixDungeonConfigAdapter>(Make<DungeonConfigToRawDungeonConfigAdapter>(config::Dungeons()), inspector);
}

// ---- The interface

std::string AdventureBattleInterfaceLogic::GetDungeonName() const {
    return items::Utils::GetNodeName(*dungeonInfo) + " " +
           items::Utils::GetDifficultyName(dungeonInfo->GetDifficulty());
}

// The current stage is printed as the run data gives it, with nothing added, and the total is the
// number of stage ids in the record. At stage 2 of a dungeon with three ids the text ends in 2/3.
std::string AdventureBattleInterfaceLogic::GetStageDesc() const {
    return fmt::format("{} {}/{}", LocalizationText::GetString("STAGE"), RunData()->GetCurrentStage(),
                       dungeonInfo->stageIds.size());
}

// The main text names the map and the sub text the node. The map's record is dereferenced at once,
// so the dungeon's mapId must exist in the table.
std::string AdventureBattleInterfaceLogic::StartWarningMainText() const {
    return items::Utils::GetMapName(*config::Dungeons()->GetMapInfo(dungeonInfo->mapId));
}

std::string AdventureBattleInterfaceLogic::StartWarningSubText() const {
    return items::Utils::GetNodeName(*dungeonInfo);
}

// The prefab has to carry the AdventureWinButtonContainer component that SetActiveButtonInWinPopup
// asks for. A second call replaces the container kept from the first.
void AdventureBattleInterfaceLogic::InstantiateButtonInWinPopup(const Ref<GameObject>& parent) {
    buttonContainer = ui_services::Utils::AddChild("GUIPrefabs/Dungeon/AdventureWinButtonContainer", parent);
}

void AdventureBattleInterfaceLogic::SetActiveButtonInWinPopup(bool active) {
    buttonContainer->Get<AdventureWinButtonContainer>()->SetActiveButton(active);
}

// Leaving from the pause popup opens the world map at the current node and allows an interstitial
// ad. Leaving after a defeat opens the popup of this node instead.
void AdventureBattleInterfaceLogic::DungeonPausePopupExit() {
    app::SignalManager::Get<lobby::ShowWorldmapPopupSignal>()->Dispatch(
        {lobby::ShowWorldMapType::CurrentNode, {.enableInterstitialAds = true}});
}

void AdventureBattleInterfaceLogic::DungeonLosePopupClickExit() {
    app::SignalManager::Get<lobby::ShowNodeInfoPopupSignal>()->Dispatch(dungeonInfo->id, true);
}

// ---- The mode

AdventureModeLogic::AdventureModeLogic(const Ref<config::Dungeon>& dungeon)
    : AdventureModeLogic(dungeon, player_data::CurrentHero()) {}

// Sets the four parts for which BasicModeLogic has no default. The looks and the start logic keep
// the defaults of the base.
AdventureModeLogic::AdventureModeLogic(const Ref<config::Dungeon>& dungeon, Ref<player_data::MainCharacterData> data)
    : BasicModeLogic(dungeon), dungeon(dungeon), mainCharacterData(std::move(data)) {
    assetsPath = Make<AdventureBattleEnvironmentAssetsPath>(dungeon);
    interfaceLogic = Make<AdventureBattleInterfaceLogic>(dungeon);
    // Uses the member because the parameter data has been moved from by now. Winning and losing
    // thus work on the same hero data that MainCharacterData returns.
    winLogic = Make<OnAdventureWinLogic>(mainCharacterData);
    loseLogic = Make<OnAdventureLoseLogic>(mainCharacterData);
}

Ref<config::IDungeonInfo> AdventureModeLogic::FindDungeonInfo(int id) const {
    return config::Dungeons()->GetDungeonInfo(id);
}

Ref<config::Stage> AdventureModeLogic::GetStageInfo(int stageId) const {
    return config::Dungeons()->GetStageInfo(stageId);
}

void AdventureModeLogic::MapBindingContext(Context& context) {
    // Recorded on entry and not at the end, so the place doesn't depend on how the run goes.
    if (IsPlaceOnMap()) lobby::Places()->lastAdventureDungeonId = dungeon->id;
    ProtectMapBindingContext(context);
}

// The order of these lines is the order in which the commands run, so a new step must come after
// whatever it needs. The hero, for instance, is spawned after the pools and the interface, and
// before the camera is given its target.
void AdventureModeLogic::ProtectMapBindingContext(Context& context) {
    auto& steps = BeginSetup(context);
    steps.To<InitBattleEnvironmentCmd>();
    AddWorldSteps(steps);
    steps.To<InitBattleGizmoDrawCmd>();
    steps.To<InitPlayerCorpseSystemCmd>();
    AddPoolAndInterfaceSteps(steps);
    steps.To<InitBoostItemCmd>();
    steps.To<InitBattleCameraCmd>();
    steps.To<SpawnMainCharacterCmd>();
    steps.To<InitPetButtonSkillCmd>();
    steps.To<CheckAndInitPlayerCorpseTombCmd>();
    steps.To<SetMainCameraTargetCmd>();
    steps.To<InitDungeonSystemCmd>();
    steps.To<LastDeadMonsterPositionTrackingCommand>();
    steps.To<InitHellModeLogicCommand>();
    steps.To<InitDropItemSystemCmd>();
    // A virtual call, so that a derived mode can end the set-up in its own way and still keep all
    // the steps above.
    AddLastStep(steps);
}

void AdventureModeLogic::AddLastStep(CommandBinding& steps) const { steps.To<AdventureModeFinishSetupDungeonCmd>(); }

// Difficulty and scale come from the entered node, so the same group, sub id and level can give
// different stats in two nodes.
Ref<config::MonsterData> AdventureModeLogic::GenerateMonsterData(int groupId, int subId, int level) {
    return CampaignMonsterData(groupId, subId, level, dungeon->GetDifficulty(), dungeon->statScale);
}

void AdventureModeLogic::SendUseHpPotionMetric(const Ref<player_data::MainCharacterData>& hero,
                                               const HealthComponent& health) {
    // The casts drop a fraction of health: 99.7 would be sent as 99. The hero is the one passed
    // in, while the resurrection metric uses the mode's own.
    services::SendPlayerProgressionUseHpPotionInDungeonMode({hero, CurrentlyEnterDungeonId()}, int(health.CurHealth()),
                                                            int(health.MaxHealth()));
}

void AdventureModeLogic::SendResurrectionMetric() const {
    services::SendPlayerProgressionResurrectInDungeonMode({MainCharacterData(), dungeon->id});
}

// One switch for the whole campaign, not a setting of the node.
bool AdventureModeLogic::IsCanResurrection() const {
    return config::Dungeons()->GetDungeonConfigConstant().enableResurrectionInDungeon;
}

int AdventureModeLogic::KeyRequire() const {
    return lobby::WorldMapUtils::GetStaminaRequireToEnterNode(dungeon->id, *config::Dungeons());
}

}
