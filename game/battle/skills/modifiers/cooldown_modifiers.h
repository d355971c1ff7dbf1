#pragma once
#include "game/battle/skills/modifiers/timed_modifier.h"

namespace battle {

class TimeCooldown;

// Changes, once, what is left of the wait for the active and ancient skills. A negative value shortens it.
class CooldownModifier : public TimedModifier {
public:
    using Info = CooldownBuff;
    CooldownModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

// Multiplies the length of all cooldowns for a while.
class ActiveSkillCooldownModifier : public TimedModifier {
public:
    using Info = DefaultActiveSkillCooldownModifierInfo;
    explicit ActiveSkillCooldownModifier(const Info& info);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;

private:
    void End(const Ref<Character>& character) override;
    std::vector<std::pair<Ref<TimeCooldown>, float>> savedDurations;  // a ratio of 0 can't be divided out
};

}
