#pragma once
#include "engine/core/describe.h"

namespace battle {

// The status icons of a fighter.
ENUM(ModifierVisualType, Invalid = 0, MovementSpeed, Attack, Def, Hp, Burn, CritDmg, CritRate, MagicResist, ReduceDmg,
     Root, Stun, Shackle, Cursed, Freeze, Pertrified, Scream, Vanish, Immue, Immaterial, BonusExp, BonusSoul,
     BonusItemDrop, AutoHeal, Blastwave, DeadlyHeal, LastStand, ArenaRuneAttack, ArenaRuneArcane, ArenaRuneHealth,
     ArenaRuneHaste, ArcaneForm, InnateFighter, Weakness, Rage, HardMuscle, Endurance, LastHope, NaturalHealing, AllIn,
     Mobility, MagicArt, ReflectAttack, LegendaryHunter, MagicBarrier, BestFriend, ChallengeAttack, ChallengeDef,
     ChallengeBerserk, ChallengeBloodlust, ChallengeSurvival, ChallengeSacrifice)

}
