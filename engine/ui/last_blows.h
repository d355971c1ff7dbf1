#pragma once
#include "engine/ui/touch.h"

namespace engine {

// A fight ends in the midst of blows. Whoever strikes on, by the same key or in the same place, doesn't mean what then
// opens, until he rests. What he presses elsewhere he means; where another control lay, once he can have seen what is
// there now.
struct LastBlows {
    static void Watch();  // once a frame: where the controls are, and what is held
    static void Note(const Touch& touch);
    static void NoteMiss(const std::string& key);  // it was pressed in vain
    static void NoteClick();                       // which may uncover something
    static bool IsLeftFromFight(int finger, Vector2 position);
    static void ForgetPlaces();  // of the controls
};

}
