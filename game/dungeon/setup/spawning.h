#pragma once
#include "game/battle/templates/template_args.h"
#include "game/records/scenario_difficulty.h"

namespace config {
class MonsterData;
struct MonsterId;
}

// The steps by which fighters enter the battle on the blackboard, once their templates are loaded, and leave it.
// TODO(dungeon): the spawn commands, which load the templates, dress the hero, count tickets and send the signals
namespace dungeon {
using namespace engine;

// ---- A hero: his arguments, one of the template manager's heroes made of them, then his passives

Ref<battle::MainCharacterTemplateArgs> HeroTemplateArgs(const Ref<player_data::MainCharacterData>& hero,
                                                        const Ref<GameObject>& prefab, const Vector3& position);
void CastWeaponPassiveSkills(const Ref<battle::Entity>& hero);

// ---- A monster

struct MobSpawnInfo {
    Vector3 position;
    int groupId = 0, subId = 0, level = 0;
    int ticketId = 0;
    battle::SpawnSource spawnSource = battle::SpawnSource::Dungeon_System;
    Ref<config::MonsterData> monsterData;
};

// Raises for one that the campaign's table lacks at this level.
Ref<config::MonsterData> CampaignMonsterData(const config::MonsterId& id, config::ScenarioDifficulty difficulty);
// By the template that the type of his data names, with his passives cast.
Ref<battle::Entity> SpawnMonster(const MobSpawnInfo& info, const Ref<GameObject>& prefab);

// ---- Death

void InterruptTheDead(const Ref<battle::Entity>& dead);
void TellOthersOfDeath(const Ref<battle::Entity>& dead);

}
