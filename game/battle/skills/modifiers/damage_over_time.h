#pragma once
#include "game/battle/skills/modifiers/timed_modifier.h"

namespace skills {

// Hurts at an interval, at most once a step, by a share of the attack damage that the caster had when it was made.
class DamageOverTime : public TimedModifier {
public:
    void Update(float dt) override;

protected:
    struct Tick {
        float interval;
        float damageScale;
        battle::DamageType damageType;
    };
    DamageOverTime(Terms terms, Tick tick, const Ref<battle::Entity>& caster, const Ref<battle::Entity>& target);

private:
    Tick tick;
    Ref<battle::Entity> caster;
    float damage;
    float elapsedSinceLastTick = 0;
};

class BurnModifier : public DamageOverTime {
public:
    using Info = battle::DefaultBurnInfo;
    BurnModifier(const Info& info, const Ref<battle::Entity>& caster, const Ref<battle::Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

class BleedModifier : public DamageOverTime {
public:
    using Info = battle::DefaultBleedInfo;
    BleedModifier(const Info& info, const Ref<battle::Entity>& caster, const Ref<battle::Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

// A cold burn and a poison slow as well.
class ColdBurnModifier : public DamageOverTime {
public:
    using Info = battle::DefaultColdBurnInfo;
    ColdBurnModifier(const Info& info, const Ref<battle::Entity>& caster, const Ref<battle::Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

class PoisonModifier : public DamageOverTime {
public:
    using Info = battle::DefaultPosionInfo;
    PoisonModifier(const Info& info, const Ref<battle::Entity>& caster, const Ref<battle::Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

}
