#pragma once
#include "engine/core/callback.h"
#include "engine/core/math.h"
#include <string>

union SDL_Event;

namespace engine {

// Fingers and keys as the device reports them. Positions are pixels from the left lower corner of the screen.
// Keys go by their names: "Escape", "Space", "A", "Left" …; the back key of a phone is "Escape".
class Input {
public:
    static bool Held(std::string_view key);
    static bool Pressed(std::string_view key);  // in this frame
    static bool Released(std::string_view key);
    static inline CallbackList<std::string> onText;  // typed characters; "\b" takes one back, "\n" ends the entry

    static inline CallbackList<> onPause, onResume, onQuit;  // before the system may stop the game

    // What the device reports goes through these; playtests call them too. They count from the next frame on.
    static void Press(int finger, Vector2 position);
    static void Move(int finger, Vector2 position);
    static void Release(int finger);
    static void KeyDown(std::string_view key);
    static void KeyUp(std::string_view key);
    static void Scroll(Vector2 position, float steps);
    static void Type(std::string text);
    static void ReleaseAll();  // a pause loses them
    static void Handle(const SDL_Event& event);

    struct Event {
        enum Kind { Down, Moved, Up, Wheel } kind;
        int finger;
        Vector2 position;
        float steps = 0;
    };
    static const std::vector<Event>& Events();  // of the fingers, in this frame
    static bool Touched();                      // one came down in it
};

}
