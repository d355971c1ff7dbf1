#pragma once
#include "engine/core/describe.h"

namespace battle {

// What holds a fighter in its grip. A state's value is its rank; bubbles (9) and blood bonds (45) have no name here.
ENUM(CharacterState, Constructor = -2147483648, Default = 0, Knockback = 10, Knockdown = 11, Root = 20, Stun = 30,
     Shackle = 40, Petrified = 50, Freeze = 60, Vanish = 70, Immune = 80, Immaterial = 90, Death = 100)

struct CharacterStateMethods {
    static constexpr CharacterState INPUT_BLOCKED[] = {
        CharacterState::Knockback, CharacterState::Knockdown, CharacterState::Root, CharacterState::Stun,
        CharacterState::Shackle,   CharacterState::Freeze,    CharacterState::Death};
    static constexpr CharacterState INPUT_ALLOWED[] = {CharacterState::Default, CharacterState::Petrified,
                                                       CharacterState::Vanish, CharacterState::Immune,
                                                       CharacterState::Immaterial};

    static int Rank(CharacterState state) { return int(state); }
    static CharacterState From(int rank) { return CharacterState(rank); }
    static bool IsInputBlocked(CharacterState state);
};

}
