#pragma once
#include "engine/core/math.h"

namespace dungeon {
using namespace engine;

// In steps of the player's own time: a blow slows the battle and a pause stops it, but not the hands.
namespace hands {
constexpr int never = -1000;
constexpr int atOnce = 3;  // so close, presses count as one
int Now();
inline int Since(int time) { return Now() - time; }
}

// Where the player wants the hero to look and run. A thumb takes its time to the other side, and trembles while it
// rests; a key is there at once.
class Stick {
public:
    bool Follow(Vector2 thumb);  // in each picture: where it is, each axis from -1 to 1. Answers whether it pushes anew
    void LetGo();
    void Forget() { way = 0; }  // as the hero has turned

    float Way() const { return way; }  // -1 or 1; 0 once it is let go and forgotten
    bool IsHeld() const { return isHeld; }
    int Pushed() const { return pushed; }
    int SetOut() const { return setOut; }  // for the latest push, or for the next while the thumb is on its way
    bool IsOnItsWay() const { return hands::Since(onItsWay) <= hands::atOnce; }

private:
    void Watch(float x);
    bool RestsInMiddle(Vector2 thumb);

    float way = 0;
    float seen = 0;  // where the thumb was when it last moved
    int pushed = hands::never, setOut = hands::never;
    int onItsWay = hands::never;  // when the thumb was last seen to leave for elsewhere
    int cameToMiddle = hands::never;
    bool isHeld = false;
};

}
