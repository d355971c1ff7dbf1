/*
 * Puts a hero with chosen skills into the battle of Fighters and gives tests short ways to cast
 * them and read the results. Preload fills the effect pools, HeroWith builds the hero and fetches
 * his health and attack, and Cast starts a skill that Drill or Tick then carries on. SetHealth and
 * AttackShare need HeroWith first.
 */
#pragma once
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/skills/core/skill.h"
#include "tests/unit/fighters/fighters.h"

namespace battle {

// A real hero at the origin, facing right, with further skills under the ids they were given, and the effects they
// need.
struct DrillGround : Fighters {
    DrillGround() { BeginContext(); }

    void Preload(const std::vector<std::string>& effects) {
        using Name = DungeonBlackBoardName;
        auto loaded = Make<PreloadPool>(nullptr, effects);
        loaded->Preload();
        // Gives the loading time to finish before ReadyItems is read.
        Run(0.1);
        pool = Make<EffectPool>(loaded->ReadyItems());
        DungeonService::SetEntry(Name::SKILL_PREFAB_POOL, loaded);
        DungeonService::SetEntry(Name::VFX_POOL, pool);
    }
    void HeroWith(const std::vector<Ref<SkillConfig>>& skills, std::vector<Ref<SkillConfig>> passives = {}) {
        auto args = HeroArgs();
        args->instance->Add<PassiveSkillEventFrameConfig>()->skillConfigs = std::move(passives);
        auto& listed = args->instance->Get<ActiveSkillEventFrameConfig>()->skillConfigs;
        for (const Ref<SkillConfig>& skill : skills) {
            // A given skill replaces the hero's own of the same id, so no id is listed twice.
            std::erase_if(listed, [&](auto& own) { return own->skillStatsId == skill->skillStatsId; });
            listed.push_back(skill);
        }
        Hero(args);
        health = fighter->GetComponent<HealthComponent>();
        attack = fighter->GetComponent<AttackComponent>();
    }
    Ref<Skill> Cast(const std::string& skillId) {
        // Replaces the skill's own requirement, so a test can cast it again without waiting.
        Character()->AddSkillCastingRequirement(skillId, Character()->GetSkillCastingRequirement("none"));
        return Character()->CastSkill(skillId);
    }
    // Only his skills go on, so their hits stay where they wait.
    void Drill(int steps) {
        for (int i = 0; i < steps; ++i) Character()->Update(Time::step);
    }
    Ref<Entity> Foe(float x, const char* tag = "") { return Dummy({.tag = tag, .position = {x, 0.5f}}); }
    // Returns the list itself, so a test may also clear it.
    static std::vector<Ref<DamageInfo>>& HitsOn(const Ref<Entity>& target) {
        return target->GetComponent<HealthComponent>()->damageList;
    }
    void SetHealth(float share) { health->SetCurHealth(health->MaxHealth() * share); }
    // 1 means unchanged, 1.2 a fifth more than the original attack.
    float AttackShare() const { return attack->CurAttackDamage() / attack->originalAttackDamage; }

    Ref<EffectPool> pool;
    Ref<HealthComponent> health;
    Ref<AttackComponent> attack;
};

}
