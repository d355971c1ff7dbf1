#include "game/battle/terms/character_state.h"
#include <algorithm>

namespace battle {
using namespace engine;

namespace {

bool CheckEveryStateIsClassified() {
    for (CharacterState state : EnumMembers<CharacterState>()) {
        bool classified = std::ranges::count(CharacterStateMethods::INPUT_BLOCKED, state) > 0 ||
                          std::ranges::count(CharacterStateMethods::INPUT_ALLOWED, state) > 0;
        if (!classified && state != CharacterState::Constructor)
            Raise(ErrorKind::InvalidOperation,
                  "State '" + ToText(state) + "' must be classified as INPUT_BLOCKED or INPUT_ALLOWED");
    }
    return true;
}

}

bool CharacterStateMethods::IsInputBlocked(CharacterState state) {
    [[maybe_unused]] static const bool checked = CheckEveryStateIsClassified();
    return std::ranges::count(INPUT_BLOCKED, state) > 0;
}

}
