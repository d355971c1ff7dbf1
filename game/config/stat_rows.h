/*
 * Holds the two kinds of config row from which a fighter's stats are built: one that is the same
 * at every level and one that belongs to a single level. Both list their stats through
 * Properties2Map, and the fields left out of it are plain data on the row. Pets reuse the basic
 * row with other defaults.
 */
#pragma once
#include "game/config/stat_block.h"

namespace config {

// What a hero, pet or monster is at every level.
class HeroBasicStats : public AbsStats {
    RECORD(HeroBasicStats)
    FIELD(int, id) = 0;
    FIELD(int, groupId) = 0;
    FIELD(std::string, name);
    FIELD(double, CritChance) = 0;
    FIELD(double, CritDamage) = 0;
    FIELD(double, MagicResist) = 0;
    FIELD(double, DamageReduction) = 0;
    FIELD(double, DamageBlockPerAttack) = 0;
    FIELD(double, MagicDamageBarrier) = 0;
    FIELD(double, DamageAmplification) = 0;
    FIELD(double, KnockbackWeight) = 0;
    FIELD(double, KnockdownWeight) = 0;
    FIELD(double, AtkSpd) = 0;
    FIELD(double, MovSpd) = 0;
    FIELD(double, DodgeChance) = 0;
    FIELD(double, skillCritChance) = 0;
    FIELD(double, skillCritDamage) = 0;
    FIELD(double, bonusDamagePvp) = 0;
    FIELD(double, BlockChance) = 0;
    // From here to offsetZ the fields are not in Properties2Map, so they don't become stat entries
    // and have to be read from the row itself.
    FIELD(double, rotateZ) = 0;
    FIELD(bool, keepCorpseWhenDie) = false;
    FIELD(bool, movable) = true;
    FIELD(bool, beatable) = true;
    FIELD(bool, clampPositionToGround) = true;
    FIELD(double, offsetZ) = -0.1f;

    void Properties2Map() override;
    // Virtual so that a copy made through a HeroBasicStats reference keeps its real class. A
    // derived row has to override it, as PetBasicStats does.
    virtual Ref<HeroBasicStats> Clone() const;
};

class PetBasicStats : public HeroBasicStats {
    RECORD(PetBasicStats, HeroBasicStats)
    PetBasicStats() {
        // Set in the constructor because inherited fields can't be given new defaults in the class
        // body. The base has already set the three numbers to 0 and beatable to true.
        DamageAmplification = 1;
        // A float literal widened to double, so the field holds about 0.0500000007 and doesn't
        // compare equal to 0.05.
        CritChance = 0.05f;
        CritDamage = 1.5;
        beatable = false;
    }
    Ref<HeroBasicStats> Clone() const override;
};

// What grows with the level, and for heroes the experience that the level takes.
class HeroLevelStats : public AbsStats {
    RECORD(HeroLevelStats)
    FIELD(int, level) = 0;
    FIELD(int, id) = 0;
    FIELD(int, groupId) = 0;
    FIELD(std::string, type);  // "mob", "mob_static", "boss", "miniboss", "miniboss_2" to "miniboss_4"
    // PetData writes "PET_" and the group id here in the row that it makes for itself.
    FIELD(std::string, aiTag);
    FIELD(double, HP) = 0;
    FIELD(double, Def) = 0;
    FIELD(double, Atk) = 0;
    FIELD(double, MagicResist) = 0;
    FIELD(double, DamageReduction) = 0;
    FIELD(double, DamageBlockPerAttack) = 0;
    FIELD(double, MagicDamageBarrier) = 0;
    FIELD(double, KnockbackWeight) = 0;
    FIELD(double, KnockdownWeight) = 0;
    FIELD(double, MoveSpeed) = 0;
    FIELD(int, expToNextLevel) = 0;         // from the previous level to this one
    // Stored beside the step, not summed here. If levels 2 and 3 take 100 and 150, the row of
    // level 3 has 150 above and 250 here.
    FIELD(int, expNeededToReachLevel) = 0;  // in all

    void Properties2Map() override;
};

using LevelRows = std::vector<Ref<HeroLevelStats>>;

}
