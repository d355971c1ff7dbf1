#pragma once
#include "game/battle/templates/template_args.h"
#include "game/dungeon/mob_spawn_info.h"

// The steps by which fighters enter the battle on the blackboard, once their templates are loaded, and leave it.
// TODO(dungeon): the spawn commands, which load the templates, dress the hero, count tickets and send the signals
namespace dungeon {
using namespace engine;

// ---- A hero: his arguments, one of the template manager's heroes made of them, then his passives

Ref<battle::MainCharacterTemplateArgs> HeroTemplateArgs(const Ref<player_data::MainCharacterData>& hero,
                                                        const Ref<GameObject>& prefab, const Vector3& position);
void CastWeaponPassiveSkills(const Ref<battle::Entity>& hero);

// ---- A monster

// By the template that the type of his data names, with his passives cast.
Ref<battle::Entity> SpawnMonster(const MobSpawnInfo& info, const Ref<GameObject>& prefab);

// ---- Death

void InterruptTheDead(const Ref<battle::Entity>& dead);
void TellOthersOfDeath(const Ref<battle::Entity>& dead);

}
