/*
 * Holds what battle modes share: stretches of the set-up, the paths of a battlefield, the start
 * and the looks of the hero. BeginSetup opens a sequence on FinishLoadDungeonSignal, and a mode
 * passes the binding it gets to the two Add functions, with its own steps in between. The paths
 * join a folder with ids from the dungeon's record, and the looks are read from the hero's
 * equipment slot by slot.
 */
#include "game/dungeon/modes/default_parts.h"
#include "engine/scene/context.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/hud/hud_pool.h"
#include "game/config/dungeon_config.h"
#include "game/dungeon/setup/preloading.h"
#include "game/dungeon/setup/setup_steps.h"
#include "game/player_data/gear/worn_equipment.h"

namespace dungeon {
using items::EquipmentType;

// ---- The set-up

CommandBinding& BeginSetup(Context& context) {
    // Without InSequence the steps bound later couldn't count on the earlier ones having finished.
    return context.commandBinder->Bind<FinishLoadDungeonSignal>().InSequence();
}

void AddWorldSteps(CommandBinding& steps) {
    steps.To<InitEntityWorldCmd>();
    steps.To<InitEntityTemplateCmd>();
    steps.To<InitBattleFieldSystemCmd>();
}

// Skill prefabs come before the monster and effect pools, and the HUD's prefab config before the
// interface and the HUD pool. Keep this order when adding a step.
void AddPoolAndInterfaceSteps(CommandBinding& steps) {
    steps.To<PreloadSkillPrefabCommand>();
    steps.To<InitMonsterPoolCommand>();
    steps.To<InitEffectPoolCommand>();
    steps.To<InitHUDPrefabConfigCmd>();
    steps.To<InitBattleInterfaceCmd>();
    steps.To<InitHUDPoolCmd>();
}

// ---- The battlefield

std::string FolderAssetsPath::CameraPath() const { return "MapConfig/Camera/" + info->cameraId; }
// With a folder of MapConfig/Map3 and a terrainId of forest this gives
// MapConfig/Map3/Terrain/forest. The camera and influence paths leave the mode's folder out, so
// maps can share those files.
std::string FolderAssetsPath::TerrainPath() const { return MapConfigFolder() + "/Terrain/" + info->terrainId; }

std::string FolderAssetsPath::TerrainColliderPath() const {
    return MapConfigFolder() + "/TerrainCollider/" + info->terrainColliderId;
}

std::string FolderAssetsPath::StageCameraPath() const {
    return MapConfigFolder() + "/StageCamera/" + info->stageCameraId;
}

std::string FolderAssetsPath::EnvironmentInfluenceConfigPath() const {
    return "MapConfig/Influence/" + info->movementInfluenceId;
}

// ---- The interface, the start and the looks

Routine DefaultDungeonStartLogic::EffectPrepare(Ref<InjectionBinder>) { co_yield NextFrame{}; }

static items::CharacterVisualInfo LookOf(const player_data::MainCharacterData& hero, EquipmentType type) {
    return items::EquipmentTools::GetEquipmentVisualInfo(hero, type, true);
}

// Fills in both looks, the weapon's and the cosmetic one's, without choosing between them. Which
// to show is left to the caller, and the same goes for helmet and chest armour.
void DefaultEquippedEquipmentVisualInfo::GetWeaponInfo(Hero& hero, Visual& weapon, Visual& cosmeticWeapon) const {
    weapon = LookOf(hero, EquipmentType::WEAPON);
    cosmeticWeapon = LookOf(hero, EquipmentType::COSMETIC_WEAPON);
}

void DefaultEquippedEquipmentVisualInfo::GetHelmetInfo(Hero& hero, Visual& helmet, Visual& cosmeticHelmet) const {
    helmet = LookOf(hero, EquipmentType::HELMET);
    cosmeticHelmet = LookOf(hero, EquipmentType::COSMETIC_HELMET);
}

void DefaultEquippedEquipmentVisualInfo::GetChestArmorInfo(Hero& hero, Visual& chestArmor,
                                                           Visual& cosmeticChestArmor) const {
    chestArmor = LookOf(hero, EquipmentType::CHEST_ARMOR);
    cosmeticChestArmor = LookOf(hero, EquipmentType::COSMETIC_CHEST_ARMOR);
}

// Wings are read from a cosmetic slot alone, so there is one look to fill in.
void DefaultEquippedEquipmentVisualInfo::GetWingInfo(Hero& hero, Visual& wing) const {
    wing = LookOf(hero, EquipmentType::COSMETIC_WING);
}

// What is worn gives only the pet's collect id, and the inventory turns it into the data. Both
// parts of the hero must be set.
Ref<items::PetCollectData> DefaultEquippedEquipmentVisualInfo::GetPetCollectData(Hero& hero) const {
    return hero.inventoryData->GetPetCollectData(hero.petEquippedData->GetPetCollectId());
}

}
