#pragma once
#include "engine/core/describe.h"

namespace items {

// The passive skills that a weapon can carry, by their skill numbers.
ENUM(WeaponPassiveSkillName, Shockwave = 500, LastStand, Blastwave, DeadlyHeal, AutoHeal, InnateFighter, Weakness,
     MagicArt, Rage, MagicBarrier, HardMuscle, ReflectAttack, Endurance, LastHope, NaturalHealing, AllIn, BestFriend,
     Mobility, LegendaryHunter)

// The numbers that the level of such a skill may set.
ENUM(WeaponPassiveSkillValueEnum, rawPower = 0, hpThreshold, successRate, hpPercent, scalePower, cooldown, duration,
     stack, duration2, scalePower2)

}
