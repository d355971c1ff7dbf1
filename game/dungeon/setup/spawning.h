#pragma once
#include "game/battle/board/mob_spawn_info.h"
#include "game/battle/templates/template_args.h"

namespace battle {
enum class ModifierVisualType : int;
}
namespace config {
class HeroData;
}

// The steps by which fighters enter the battle on the blackboard, once their templates are loaded, and leave it.
namespace dungeon {
using namespace engine;
using namespace battle;

// ---- A hero: his arguments, his looks, one of the template manager's heroes, then his passives

Ref<config::HeroData> HeroDataOf(const player_data::MainCharacterData& hero);  // with his equipment and pet
Ref<MainCharacterTemplateArgs> HeroTemplateArgs(const Ref<player_data::MainCharacterData>& hero,
                                                const Ref<GameObject>& prefab, const Vector3& position);
void DressHero(const MainCharacterTemplateArgs& args);  // as the battle mode has him look
void CastHeroPassives(const Ref<Entity>& hero);         // those of his level, his weapon and his ancients
void AddStatusIcon(const Ref<Entity>& fighter, ModifierVisualType type);  // unless he has it

// ---- A monster

// Builds him by the template that the type of his data names, and casts his passives.
Ref<Entity> SpawnMonster(const MobSpawnInfo& info, const Ref<GameObject>& prefab);

// ---- Death

void InterruptTheDead(const Ref<Entity>& dead);
void TellOthersOfDeath(const Ref<Entity>& dead);

}
