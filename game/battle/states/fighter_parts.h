#pragma once
#include "engine/core/ref.h"

namespace battle {
using namespace engine;

class Animation;
class Character;
class CharacterEvent;
class CharacterInput;
class CharacterJump;
class CharacterMove;

// All that the action states know of their fighter.
struct FighterParts {
    Ref<CharacterInput> userInput;
    Ref<Animation> animation;
    Ref<CharacterMove> movement;
    Ref<CharacterEvent> event;
    Ref<CharacterJump> hero;
    Ref<Character> character;
};

}
