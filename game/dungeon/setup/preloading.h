#pragma once
#include "engine/core/signal.h"
#include "engine/scene/scene.h"

namespace config {
class HeroData;
}
namespace player_data {
class MainCharacterData;
}

namespace battle {
class IBattleModeLogic;
}

namespace dungeon {
using namespace engine;
using namespace battle;

// The names under which the run's context holds what was preloaded, each a list of Templates.
using Templates = std::vector<Ref<GameObject>>;
struct PreloadedTemplates {
    static constexpr const char* WEAPON_PASSIVES = "wpsp";
    static constexpr const char* ANCIENT_SKILLS = "asp";
    static constexpr const char* MONSTERS = "LoadedMonsterPrefabs";  // of the first preload that finishes
};

// Loads all that one hero's run can need: the hero, his pet, the monsters, those that they summon, and the effects of
// all their skills, which go into the run's PreloadPool. What fails is logged and left out. It ends with the run.
class PreloadSkillPrefab : public RegionObject {
public:
    PreloadSkillPrefab(Ref<player_data::MainCharacterData> hero, Ref<InjectionBinder> injectionBinder,
                       Callback<> onComplete);
    void GoOnWithout(Callback<> then) { onFailure = std::move(then); }  // or a hero who can't be prepared ends the run
    void Execute();

private:
    Routine Run();
    void Fail(const std::exception& error);
    void LoadWeaponPassiveSkillPrefabs();
    void LoadCosmeticWeapon();
    void LoadMonster();
    void LoadArcaneForm();
    void LoadPet();
    void LoadAncientSkillPrefabs();
    void PreloadSkillPrefabs();
    void Complete();

    void Load(const std::string& path, Callback<Ref<GameObject>> use);
    void LoadCharacter(const std::string& path, bool isMonster);
    void LoadMinionsOf(const Ref<GameObject>& summoner);
    void AddMonster(const Ref<GameObject>& prefab);
    void AddPathsOf(const Ref<GameObject>& prefab);
    void Publish(const char* name, const Templates& templates);

    Ref<player_data::MainCharacterData> hero;
    Ref<InjectionBinder> injectionBinder;
    Ref<IBattleModeLogic> battleModeLogic;
    Callback<> onComplete, onFailure;
    Ref<config::HeroData> heroData;
    int pending = 0;
    std::vector<std::string> skillPrefabPaths;
    Templates monsterPrefabs, weaponPassiveSkillPrefabs, ancientSkillPrefabs;
};

// The step of the set-up that does so for the mode's hero, and binds his HeroData.
class PreloadSkillPrefabCommand : public Command {
    void Execute() override;
    Inject<InjectionBinder> binder;
    Ref<PreloadSkillPrefab> worker;
};

// Lends the run's effects those that a later preload has brought, for fighters who enter after the pool was made.
void PoolPreloadedEffects();

// ---- Warming the store of assets ahead of any battle, a request at a time. No signal is bound to these.

class PreloadCharacterCmd : public Command {
public:
    void Execute() override;
};

class PreloadMonsterCmd : public Command {
public:
    void Execute() override;
};

class PreloadFxCommand : public Command {
public:
    void Execute() override;
};

}
