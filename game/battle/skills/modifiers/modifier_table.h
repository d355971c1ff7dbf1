#pragma once
#include "game/battle/damage/damage_info.h"
#include "game/battle/skills/core/buffs.h"
#include "game/battle/skills/data/authored_terms.h"
#include "game/battle/terms/modifier_infos.h"

namespace battle {

class ModifierStatsAdjustment;
class TimedModifier;

// Who gives a modifier to whom, and the projectile that brings it.
struct ModifierSource {
    Ref<Entity> caster, target;
    ProjectileContact contact;
};

// Gives the chance or value that a hero has learned in place of the authored one.
using Adjustment = float (ModifierStatsAdjustment::*)(float authored) const;

// How a Buff frame draws whether its buff succeeds. Recorded duels repeat it, so each keeps its own; a new one is
// Plain.
enum class Draw { Plain, InThousandths, None };

// One kind of modifier that hits can bring or Buff frames can give. modifier_table.cpp lists them all.
struct ModifierRow {
    static const std::vector<ModifierRow>& All();  // in the order in which a hit draws for them
    static const ModifierRow& Of(ModifierType buff);

    // Its record, if that is a buff: `copy`, `read` and `write` handle the whole of one that is known only as a Buff.
    std::optional<ModifierType> buff;
    std::string nameInTexts;
    Payload<Buff> (*make)() = nullptr;
    Payload<Buff> (*copy)(const Buff& buff) = nullptr;
    void (*read)(Buff& buff, json::Reader& values) = nullptr;
    std::string (*write)(const Buff& buff) = nullptr;

    // Hits. Without `roll`, none brings it.
    std::optional<authored::ModifierType> onHit;                         // its name below a damage frame
    Buff& (*addToHit)(DamageInfo& hit, const Buff& authored) = nullptr;  // the hit's own copy
    Adjustment chanceOnHit = nullptr;
    Ref<TimedModifier> (*roll)(DamageInfo& hit) = nullptr;  // none if the hit lacks it, or by bad luck

    // Buff frames. Without `give`, none gives it.
    Draw draw = Draw::Plain;
    Adjustment chanceInFrame = nullptr;
    std::function<void(Buff& buff, const ModifierStatsAdjustment& learned)> adjust;  // after the draw
    Ref<TimedModifier> (*give)(const Buff& buff, const ModifierSource& source) = nullptr;
};

// A buff as the data of a skill keeps it.
Payload<Buff> ReadBuff(std::string_view text);
std::string WriteBuff(const Buff& buff);

}
