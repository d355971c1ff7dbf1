#pragma once
#include "game/battle/board/battle_mode_logic.h"

namespace engine {
class CommandBinding;
}

// What most battle modes answer alike.
namespace dungeon {
using namespace battle;

// ---- The set-up: a mode binds its steps in the order in which they run, and shares these stretches with all others

CommandBinding& BeginSetup(Context& context);  // the sequence that follows the loading of the scene
void AddWorldSteps(CommandBinding& steps);     // the world, its templates and systems; before it, the battlefield
void AddPoolAndInterfaceSteps(CommandBinding& steps);  // what is preloaded, the pools, the interface

// The paths of a battlefield whose files lie in one folder, but for its layout.
class FolderAssetsPath : public IBattleEnvironmentAssetsPath {
public:
    explicit FolderAssetsPath(Ref<config::IDungeonInfo> info) : info(std::move(info)) {}
    virtual std::string MapConfigFolder() const = 0;
    std::string CameraPath() const override;
    std::string TerrainPath() const override;
    std::string TerrainColliderPath() const override;
    std::string StageCameraPath() const override;
    std::string EnvironmentInfluenceConfigPath() const override;

protected:
    const Ref<config::IDungeonInfo> info;
};

// Play begins after one frame.
class DefaultDungeonStartLogic : public IDungeonStartLogic {
public:
    Routine EffectPrepare(Ref<InjectionBinder> injectionBinder) override;
    void OnDungeonStart() override {}
    bool EnablePrepare() const { return false; }
};

// The hero looks like what he wears.
class DefaultEquippedEquipmentVisualInfo : public IEquippedEquipmentVisualInfo {
public:
    void GetWeaponInfo(Hero& hero, Visual& weapon, Visual& cosmeticWeapon) const override;
    void GetHelmetInfo(Hero& hero, Visual& helmet, Visual& cosmeticHelmet) const override;
    void GetChestArmorInfo(Hero& hero, Visual& chestArmor, Visual& cosmeticChestArmor) const override;
    void GetWingInfo(Hero& hero, Visual& wing) const override;
    Ref<items::PetCollectData> GetPetCollectData(Hero& hero) const override;
};

// A mode whose dungeon and parts stay the same for the whole run. Each mode sets the parts that have no value here in
// its constructor.
class BasicModeLogic : public IBattleModeLogic {
public:
    Ref<config::IDungeonInfo> CurrentlyEnterDungeonInfo() const override { return entered; }
    Ref<IBattleEnvironmentAssetsPath> BattleEnvironmentAssetsPath() const override { return assetsPath; }
    Ref<IEquippedEquipmentVisualInfo> EquippedEquipmentVisualInfo() const override { return visualInfo; }
    Ref<IBattleInterfaceLogic> GetDungeonInterfaceLogic() const override { return interfaceLogic; }
    Ref<IDungeonStartLogic> GetDungeonStartLogic() const override { return startLogic; }
    Ref<IOnBattleWinLogic> OnDungeonWinLogic() const override { return winLogic; }
    Ref<IOnBattleLoseLogic> OnDungeonLoseLogic() const override { return loseLogic; }

protected:
    explicit BasicModeLogic(Ref<config::IDungeonInfo> entered) : entered(std::move(entered)) {}

    Ref<IBattleEnvironmentAssetsPath> assetsPath;
    Ref<IEquippedEquipmentVisualInfo> visualInfo = Make<DefaultEquippedEquipmentVisualInfo>();
    Ref<IBattleInterfaceLogic> interfaceLogic;
    Ref<IDungeonStartLogic> startLogic = Make<DefaultDungeonStartLogic>();
    Ref<IOnBattleWinLogic> winLogic;
    Ref<IOnBattleLoseLogic> loseLogic;

private:
    const Ref<config::IDungeonInfo> entered;
};

}
