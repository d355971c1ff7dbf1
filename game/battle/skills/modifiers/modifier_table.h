#pragma once
#include "game/battle/damage/damage_info.h"
#include "game/battle/skills/core/buffs.h"
#include "game/battle/skills/data/authored_terms.h"

namespace battle {

class ModifierStatsAdjustment;
class TimedModifier;

// Who gives a modifier to whom, and where and how fast the projectile flew that brings it.
struct ModifierSource {
    Ref<Entity> caster, target;
    Vector3 position{}, velocity{};
};

// What replaces an authored chance or value by the one that a hero has learned.
using Adjustment = float (ModifierStatsAdjustment::*)(float authored) const;

enum class Draw { Plain, InThousandths, None };

// A row of the table of modifiers (modifier_table.cpp): it has all that hits can bring and Buff frames can give.
struct ModifierRow {
    static const std::vector<ModifierRow>& All();  // in the order in which a hit draws for them
    static const ModifierRow& Of(BuffType buff);

    ModifierType modifier{};

    // The record, where it is a buff. Operations that take one raise for another kind.
    std::optional<BuffType> buff;
    std::string nameInTexts;
    const Type* (*record)() = nullptr;
    void* (*whole)(Buff& buff) = nullptr;  // what `record` describes
    Payload<Buff> (*make)() = nullptr;
    Payload<Buff> (*copy)(const Buff& buff) = nullptr;
    Buff& (*addTo)(DamageInfo& hit, const Buff& buff) = nullptr;  // the hit's own copy

    // None: a hit can't bring it. It answers none when this one doesn't, or when its chance misses.
    Ref<TimedModifier> (*ofHit)(const DamageInfo& hit) = nullptr;
    std::optional<authored::ModifierType> line;  // of a text that makes hits bring this buff: it bears its name
    Adjustment chanceOnHit = nullptr;

    // None: a Buff frame can't give it.
    Ref<TimedModifier> (*ofFrame)(const Buff& buff, const ModifierSource& source) = nullptr;
    Draw draw = Draw::Plain;
    Adjustment chanceInFrame = nullptr;
    std::function<void(Buff& buff, const ModifierStatsAdjustment& learned)> adjust;  // before the modifier is made
};

// A buff as the data of a skill keeps it.
Payload<Buff> ReadBuff(std::string_view text);
std::string WriteBuff(const Buff& buff);

}
