#pragma once
#include "game/battle/world/entity.h"

// The steps into which the damage system divides a hit.
namespace battle {

class Character;
class DamageInfo;

Ref<Character> CharacterOf(const Ref<Entity>& entity);  // none for a fighter who has left the battle
float FacingOf(const Ref<Entity>& entity);              // -1 or 1; 1 for a fighter who has left

// The rules (hit_rules.cpp).
void ApplyProtections(DamageInfo& hit);  // the target's modifiers change the result
void RollOnHitEffects(DamageInfo& hit);
void HealForKill(const DamageInfo& hit);
void HealForHit(const DamageInfo& hit);
void Regenerate(const Ref<Entity>& entity, float deltaTime);

// The show (hit_show.cpp).
void PlayHitEffects(const DamageInfo& hit);
void ShowCombatText(const DamageInfo& hit, bool withNumber);
void ShakeForCrit();

}
