#pragma once
#include "engine/core/routine.h"
#include "game/battle/terms/battle_mode.h"
#include "game/records/items/hero_skills.h"

namespace engine {
class Context;
class GameObject;
class InjectionBinder;
}
namespace config {
class IDungeonInfo;
class MonsterData;
class Stage;
}
namespace dungeon {
class DungeonConfigInspector;
}
namespace dungeon::Configs {
class DungeonConfig;
}
namespace items {
struct CharacterVisualInfo;
class PetCollectData;
}
namespace player_data {
class MainCharacterData;
}

namespace battle {
using namespace engine;

class Entity;
class HealthComponent;
enum class DungeonLoseReason : int;

// The resource paths of a battlefield.
class IBattleEnvironmentAssetsPath : public Object {
public:
    virtual std::string CameraPath() const = 0;
    virtual std::string TerrainPath() const = 0;
    virtual std::string TerrainColliderPath() const = 0;
    virtual std::string PrefabConfigMonsterSpawnPath() const = 0;  // the layout
    virtual std::string StageCameraPath() const = 0;
    virtual std::string EnvironmentInfluenceConfigPath() const = 0;
    // The mode's tables joined with the layout.
    virtual Ref<dungeon::Configs::DungeonConfig> DungeonConfigAdapter(
        const Ref<dungeon::DungeonConfigInspector>& inspector) const = 0;
};

// The texts of the pause, by their keys.
struct PauseWords {
    const char* goOn = "PAUSE_CONTINUE";
    const char* leave = "DUNGEON_GIVE_UP";
    const char* question = "DUNGEON_GIVE_UP_CONFIRM";  // asked before the player leaves, if a warning is due
};

// A mode's share in the interface and in the popups that end a run.
class IBattleInterfaceLogic : public Object {
public:
    virtual void Instantiate() = 0;
    virtual bool CanBePaused() const { return true; }
    virtual PauseWords WordsOfPause() const { return {}; }
    virtual void InstantiateButtonInWinPopup(const Ref<GameObject>& parent) = 0;
    virtual void SetActiveButtonInWinPopup(bool active) = 0;
    virtual bool IsEnableWatchAdsToDoubleReward() const = 0;
    virtual bool WarningWhenClickExitInPopupPause() const = 0;
    virtual void DungeonPausePopupExit() = 0;
    virtual void DungeonLosePopupClickExit() = 0;
};

// The logic of a mode that shows the dungeon's interface, with the texts for it.
class IDungeonInterfaceLogic : public IBattleInterfaceLogic {
public:
    void Instantiate() override;
    virtual std::string GetDungeonName() const = 0;
    virtual std::string GetStageDesc() const = 0;
    virtual bool EnableStartWarning() const = 0;  // the banner at the start
    virtual std::string StartWarningMainText() const = 0;
    virtual std::string StartWarningSubText() const = 0;
};

// The looks of the hero who plays.
class IEquippedEquipmentVisualInfo : public Object {
public:
    using Hero = player_data::MainCharacterData;
    using Visual = items::CharacterVisualInfo;
    virtual void GetWeaponInfo(Hero& hero, Visual& weapon, Visual& cosmeticWeapon) const = 0;
    virtual void GetHelmetInfo(Hero& hero, Visual& helmet, Visual& cosmeticHelmet) const = 0;
    virtual void GetChestArmorInfo(Hero& hero, Visual& chestArmor, Visual& cosmeticChestArmor) const = 0;
    virtual void GetWingInfo(Hero& hero, Visual& wing) const = 0;
    virtual Ref<items::PetCollectData> GetPetCollectData(Hero& hero) const = 0;  // may be none
};

class IDungeonStartLogic : public Object {
public:
    virtual Routine EffectPrepare(Ref<InjectionBinder> injectionBinder) = 0;  // the battle waits for its end
    virtual void OnDungeonStart() = 0;
};

class IOnBattleWinLogic : public Object {
public:
    virtual void OnExecute() = 0;
};

class IOnBattleLoseLogic : public Object {
public:
    virtual void OnExecute(DungeonLoseReason reason) = 0;
};

// The way a battle is played: as an adventure, a floor of the tower, a duel. One serves one run.
class IBattleModeLogic : public Object {
public:
    // ---- The kind of battle, its hero and its dungeon
    virtual battle::BattleMode BattleMode() const = 0;
    virtual Ref<player_data::MainCharacterData> MainCharacterData() const = 0;
    virtual items::SkillPreset GetPreset() const { return items::SkillPreset::PVE; }
    virtual bool IsReplay() const { return false; }  // of a battle fought before
    virtual bool CountsForGoals() const { return !IsReplay(); }
    virtual Ref<config::IDungeonInfo> CurrentlyEnterDungeonInfo() const = 0;  // the same for the whole run
    int CurrentlyEnterDungeonId() const;                                      // of that record; -1 when there is none
    virtual Ref<config::IDungeonInfo> FindDungeonInfo(int id) const = 0;      // none when its table lacks it
    virtual Ref<config::Stage> GetStageInfo(int stageId) const = 0;

    // ---- Setting up
    virtual void OnStartLoadScene() {}
    virtual void MapBindingContext(Context& context) = 0;  // binds its set-up to FinishLoadDungeonSignal
    virtual Ref<IBattleEnvironmentAssetsPath> BattleEnvironmentAssetsPath() const = 0;
    virtual std::vector<std::string> MonstersBesideTheLayout() const { return {}; }  // to be preloaded: 1003_1_2
    virtual Ref<IEquippedEquipmentVisualInfo> EquippedEquipmentVisualInfo() const = 0;
    virtual Ref<IBattleInterfaceLogic> GetDungeonInterfaceLogic() const = 0;  // always the same one
    virtual Ref<IDungeonStartLogic> GetDungeonStartLogic() const = 0;
    virtual void FitOutDuellist(const Ref<Entity>&, bool /* isOpponent */) const {}  // once he is built

    // ---- In play
    virtual Ref<config::MonsterData> GenerateMonsterData(int groupId, int subId, int level) = 0;
    virtual float KeennessOfMinds() const { return 1; }  // how much of the usual chance to act they take
    virtual void SendUseHpPotionMetric(const Ref<player_data::MainCharacterData>&, const HealthComponent&) {}
    virtual void SendResurrectionMetric() const {}

    // ---- The end
    virtual bool IsCanResurrection() const = 0;
    virtual Ref<IOnBattleWinLogic> OnDungeonWinLogic() const = 0;
    virtual Ref<IOnBattleLoseLogic> OnDungeonLoseLogic() const = 0;
    virtual int KeyRequire() const = 0;  // the stamina that entering has cost
};

Ref<IBattleModeLogic> RunningMode();  // of the battle that runs, or ran last; none before the first

}
