#pragma once
#include "engine/ui/touch.h"

namespace runner {
using namespace engine;

// Fights in a dungeon as a player of modest skill does, by the controls on the screen: one thumb on the stick, the
// other on the buttons. He goes to the nearest foe, or on along the road, strikes, casts what is ready and drinks when
// he is badly hurt. He never dodges.
class Thumbs {
public:
    void Act();    // for a tenth of a second
    void LetGo();  // of all controls
    static bool IsAtFoe();
    static Vector3 WayToGo();  // from the hero to the nearest monster that lives, or on along the road
    bool drink = true;
    bool useKeys = false;  // in place of the thumbs

private:
    struct Thumb {
        int finger;
        Ref<TouchArea> on;
        std::string key;  // that is held in place of the control
        void Press(const Ref<TouchArea>& control);
        void Hold(const Ref<TouchArea>& control);  // presses it unless it is held already
        void PressKey(const std::string& name);
        void Lift();
    };

    void Press(const Ref<TouchArea>& control);
    void Steer(float way);
    bool DrinkIfHurt();
    bool CastAt(float distance);

    Thumb left{0, {}}, right{1, {}};
};

}
