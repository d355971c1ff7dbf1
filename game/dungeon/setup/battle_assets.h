#pragma once
#include "engine/scene/scene.h"

namespace battle {
class EffectPool;
class PreloadPool;
}
namespace config {
class HeroData;
}

// What a battle loads before it begins, so that no step has to.
// TODO(dungeon): PreloadSkillPrefab and the commands of the set-up, which load all this in the background
namespace dungeon {
using namespace engine;

// The effects that the skills on a fighter's or an item's template name, each once.
std::vector<std::string> SkillPathInPrefab(const Ref<GameObject>& prefab);
// The ids of the monsters that they summon, each once.
std::vector<std::string> FindMinionsOfSpawnerSkill(const Ref<GameObject>& prefab);
// The templates that hold the passives of his weapon.
std::vector<std::string> WeaponPassivePaths(config::HeroData& heroData);

// A warm pool of the skills' effects and of those in the effect table.
Ref<battle::EffectPool> BuildEffectPool(const battle::PreloadPool& skillAssets);

}
