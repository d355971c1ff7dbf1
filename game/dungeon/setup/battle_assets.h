#pragma once
#include "engine/scene/scene.h"

namespace battle {
class EffectPool;
struct PrefabItem;
class PreloadPool;
class SkillConfig;
}
namespace config {
class HeroData;
}

// What a battle loads before it begins, so that no step has to.
namespace dungeon {
using namespace engine;
using namespace battle;

// Answers at once when the template is at hand, else a frame later, and not at all once the scene has been left.
void LoadTemplate(const std::string& path, Callback<Ref<GameObject>> success, Callback<std::string> failure = {});

// The effects that these skills name, each once.
std::vector<std::string> SkillPrefabPaths(const std::vector<Ref<SkillConfig>>& skillConfigs);
// The effects of the skills on a fighter's or an item's template.
std::vector<std::string> SkillPathInPrefab(const Ref<GameObject>& prefab);
// The ids of the monsters that they summon, each once.
std::vector<std::string> FindMinionsOfSpawnerSkill(const Ref<GameObject>& prefab);
// The templates that hold the passives of the hero's weapon.
std::vector<std::string> WeaponPassivePaths(config::HeroData& heroData);
// The effects of the effect table, in its order, each once.
std::vector<std::string> EffectTablePaths();

// Takes in those that can be pooled, and makes their copies ahead.
void PoolEffects(EffectPool& pool, std::vector<PrefabItem> items);

// A warm pool of the skills' effects and of those in the effect table. One that is missing is logged and left out.
Ref<EffectPool> BuildEffectPool(const PreloadPool& skillAssets);

}
