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

private:
    struct Thumb {
        int finger;
        Ref<TouchArea> on;
        void Press(const Ref<TouchArea>& control);
        void Hold(const Ref<TouchArea>& control);  // presses it unless it is held already
        void Lift();
    };

    void Steer(float way);
    bool DrinkIfHurt();
    bool CastAt(float distance);

    Thumb left{0, {}}, right{1, {}};
};

}
