#pragma once
#include "game/battle/skills/core/buffs.h"
#include "game/battle/skills/core/environment.h"

namespace battle {

struct BuffConfig;
class Entity;
class EntityWorld;
class ModifierStatsAdjustment;
class TimedModifier;

// The record of a Buff frame, from its authored form. Raises for a kind that only hits can bring.
Payload<Buff> ConvertBuffConfig(const BuffConfig& config);

// Makes the modifiers of one skill's Buff frames.
class DefaultBuffFactory : public BuffFactory {
public:
    DefaultBuffFactory(const Ref<EntityWorld>& entityWorld, const Ref<ModifierStatsAdjustment>& modifierStatsAdjustment,
                       float skillScalePower);

    // Rolls the buff's chance; none when it misses or would change nothing. The caller attaches the modifier.
    Ref<Modifier> Create(const Ref<EventFrame>& ef, const Ref<Character>& caster,
                         const Ref<Character>& target) override;

private:
    bool Roll(const Buff& buff) const;
    bool IsWithoutEffect(const Buff& buff) const;
    Ref<TimedModifier> Build(const Buff& buff, const Ref<Character>& caster, const Ref<Entity>& target) const;
    Ref<TimedModifier> BuildStatChange(const Buff& buff, const Ref<Entity>& target) const;
    Ref<TimedModifier> BuildStatOverride(const Buff& buff, const Ref<Entity>& target) const;
    Ref<TimedModifier> BuildBlessing(const Buff& buff, const Ref<Entity>& target) const;
    Ref<TimedModifier> BuildProtection(const Buff& buff, const Ref<Entity>& target) const;

    Ref<EntityWorld> entityWorld;
    Ref<ModifierStatsAdjustment> adjustment;
    float skillScalePower;
};

}
