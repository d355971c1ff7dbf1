#pragma once
#include "engine/ui/controls.h"

namespace engine {

// The interface by keys alone. Tab and the arrows lead from button to button, and the chosen one wears a frame; Enter
// and the space bar press it. While none is chosen, Enter takes the screen's next step. What opens after a key shows
// its next step chosen, and what closes gives back the choice below it. Where a tap anywhere would go on, Enter, the
// space bar and J do.
class KeyFocus {
public:
    static inline std::string frame;  // a template: a widget that gets the button's size and lies around it

    static Ref<TouchArea> Chosen();  // none after a touch
    static void Choose(const Ref<TouchArea>& area);
    static bool IsLeading();                          // keys have chosen or pressed something since the last touch
    static void Suggest(const Ref<TouchArea>& area);  // the next step until another is; a lesson points at it
    static void Step(int by);                         // as Tab does, also from one input to the next
    static bool AreKeysTaken();                       // by a stick, for instance; but a talk over a battle comes first
    static void Rest();                               // an input has taken the keys of this frame
    static bool IsResting();

    static void Route();  // once a frame, after the fingers
};

// On a button: it is its window's next step. Only the topmost window's counts, of several that of the topmost panel.
class NextStep : public Component {
    RECORD(NextStep, Component)
    FIELD(int, weight) = 0;  // where one panel has several

    static void Mark(const Ref<GameObject>& button, bool isNext);
};

// On a button that costs nothing and only hands something out: if the player hammers a key, each press counts.
class Gives : public Component {
    RECORD(Gives, Component)
};

// On what stands for keys of its own: while it can be touched, only Tab chooses a button.
class TakesKeys : public Component {
    RECORD(TakesKeys, Component)
};

// On a touch area that stands for a tap anywhere. One that fills the screen needs no such mark.
class GoesOn : public Component {
    RECORD(GoesOn, Component)
};

}
