#pragma once
#include "engine/ui/touch.h"

namespace engine {

// A fight ends in the midst of blows, and the player mustn't press by them what then opens. So a press by the same key
// or in the same place still counts as a blow until he rests. Elsewhere a press counts at once; where another control
// lay, as soon as he can have seen what is there now.
struct LastBlows {
    static void Watch();  // once a frame: where the controls are, and what is held
    static void Note(const Touch& touch);
    static void NoteMiss(const std::string& key);  // it was pressed in vain
    static void NoteClick();                       // which may uncover something
    static bool IsLeftFromFight(int finger, Vector2 position);
    static void ForgetPlaces();  // of the controls
};

}
