#pragma once
#include "game/battle/skills/modifiers/timed_modifier.h"

namespace battle {

// Hurts at an interval, at most once a step, by a share of the attack damage that the caster had when it was made.
class DamageOverTime : public TimedModifier {
public:
    void Update(float dt) override;

protected:
    struct Tick {
        float interval;
        float damageScale;
        DamageType damageType;
    };
    DamageOverTime(Terms terms, Tick tick, const Ref<Entity>& caster, const Ref<Entity>& target);

private:
    Tick tick;
    Ref<Entity> caster;
    float damage;
    float elapsedSinceLastTick = 0;
};

class BurnModifier : public DamageOverTime {
public:
    using Info = BurnBuff;
    BurnModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

class BleedModifier : public DamageOverTime {
public:
    using Info = BleedBuff;
    BleedModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

// A cold burn and a poison slow as well.
class ColdBurnModifier : public DamageOverTime {
public:
    using Info = ColdBurnBuff;
    ColdBurnModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

class PoisonModifier : public DamageOverTime {
public:
    using Info = PoisonBuff;
    PoisonModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

}
