#pragma once
#include "game/battle/skills/core/buffs.h"
#include "game/battle/skills/core/environment.h"

namespace battle {

class EntityWorld;
class ModifierStatsAdjustment;

// What a Buff frame carries: its skill's own copy of the authored record. Raises for a kind that only hits can bring.
Payload<Buff> BuffForFrame(const Buff& authored);

// Makes the modifiers of one skill's Buff frames.
class DefaultBuffFactory : public BuffFactory {
public:
    DefaultBuffFactory(const Ref<EntityWorld>& entityWorld, const Ref<ModifierStatsAdjustment>& modifierStatsAdjustment,
                       float skillScalePower);

    // Rolls the buff's chance; none when it misses or would change nothing. The caller attaches the modifier.
    Ref<Modifier> Create(const Ref<EventFrame>& ef, const Ref<Character>& caster,
                         const Ref<Character>& target) override;

private:
    Ref<EntityWorld> entityWorld;
    Ref<ModifierStatsAdjustment> adjustment;
    float skillScalePower;
};

}
