#pragma once
#include "game/battle/skills/core/buffs.h"
#include "game/battle/skills/modifiers/modifier.h"
#include "game/battle/skills/modifiers/modifier_effects.h"
#include "game/battle/terms/modifier_infos.h"

namespace battle {

class AttackComponent;
class BaseHeroTemplateArgs;
class HealthComponent;
class MovementComponent;

// The numbers of a fighter that modifiers change.
enum class Stat {
    AttackDamage,
    SkillDamage,
    CritChance,
    CritDamage,
    SkillCritChance,
    Def,
    MagicResist,
    MaxHealth,
    DamageReduction,
    MagicDamageBarrier,
    DodgeChance,
    KnockbackWeight,
    KnockdownWeight
};

// Where on a fighter an effect sits.
enum class BodyPlace { Head, Spine, Body, Feet, Position };

// What nearly all modifiers share: they last for a duration, and whatever they lend or show through the operations
// below is taken back when they end, be it by time, removal or replacement.
class TimedModifier : public Modifier {
public:
    ModifierType Type() const override { return terms.type; }
    bool IsBuff() const override { return terms.isBuff; }
    float Duration() const override;
    float TimeRemaining() const override { return Duration() - elapsed; }
    void FollowRecord(Payload<Buff> buff) { record = std::move(buff); }  // later changes to it count

    void OnAttach(const Ref<Character>&) override {}
    void Update(float dt) override;
    bool IsFinish() const override { return IsModifierFinish(); }
    void OnDetach(const Ref<Character>& character) override { End(character); }
    void OnBeReplaced(const Ref<Character>& character) override { End(character); }

protected:
    struct Terms {
        ModifierType type;
        float duration = 0;
        bool isBuff = false;
        bool isBoundToSkill = false;  // it never runs out; the skill that gave it removes it
    };
    explicit TimedModifier(Terms terms, const Ref<Entity>& target = {});
    virtual bool IsModifierFinish() const;
    virtual void End(const Ref<Character>& character);

    // Stats. Exactly the amount lent goes back, whatever others have done to the stat since.
    float Read(Stat stat) const;
    void Lend(Stat stat, float amount);
    void LendShare(Stat stat, float share) { Lend(stat, Read(stat) * share); }
    void LendShareAsFarAsItGoes(Stat stat, float share);  // only what the stat really changed by goes back
    void LendRunSpeed(const Ref<Character>& character, float share);

    // Effects: one loop that follows a place on the body, and any entries of the effect table on their own timing.
    Vector3 PositionOf(BodyPlace place) const;
    void ShowLoop(const std::string& path, BodyPlace place);
    void ShowLoop(EffectPathIndex index, BodyPlace place);
    void ShowTimed(std::initializer_list<EffectPathIndex> indices);
    void ShowOnce(const std::string& path, const Vector3& position) const;  // it goes along, and ends by itself

    // Hits and heals, which the damage system applies in its next pass.
    void Hurt(const Ref<Entity>& caster, DamageType type, float damage, bool playBeHitVfx) const;
    void Heal(float amount, bool enableHud = true) const;

    Terms terms;
    Ref<Entity> target;  // with its parts, as they were when the modifier was made
    Ref<HealthComponent> health;
    Ref<AttackComponent> attack;
    Ref<MovementComponent> movement;
    Ref<CharacterMediatorComponent> mediator;
    Ref<CachingComponent> caching;
    Ref<BaseHeroTemplateArgs> templateArgs;
    Payload<Buff> record;  // of the buff frame it came from, if any
    float elapsed = 0;
    HeldEffect loop;
    BodyPlace loopPlace = BodyPlace::Body;
    std::optional<ModifierVfxManager> vfxManager;

private:
    struct Loan {
        Stat stat;
        float amount;
    };
    struct SpeedLoan {
        int id;
        float share;
    };
    void Change(Stat stat, float amount);

    std::vector<Loan> loans;
    std::optional<SpeedLoan> speedLoan;
};

// The one of a class among the modifiers that a new one has replaced.
template <class T>
Ref<T> FindReplaced(const std::vector<Ref<Modifier>>& others) {
    for (const Ref<Modifier>& other : others)
        if (Ref<T> found = Cast<T>(other)) return found;
    return {};
}

}
