/*
 * Turns the thumb's position into a way to run, and notes the steps at which a push set out and
 * was made. Follow first lets go of a thumb that has rested in the middle, then either records a
 * new push or leaves the movement to Watch. A push starts at 0.25 but is kept down to 0.2, so a
 * trembling thumb doesn't flicker between the two.
 */
#include "game/dungeon/controls/stick.h"
#include "engine/core/time.h"

namespace dungeon {
using namespace hands;

namespace {

constexpr float leastStart = 0.25f;  // from the middle, to run that way
constexpr float leastAhead = 0.2f;   // to run on
constexpr float highest = 0.6f;      // where it still rests there
constexpr float leastMove = 0.1f;
constexpr int longestInMiddle = 5;  // steps, on the way to the other side

}

int hands::Now() { return int(std::lround(Time::Real() / Time::step)); }

bool Stick::Follow(Vector2 thumb) {
    if (RestsInMiddle(thumb)) LetGo();
    const float side = thumb.x > 0 ? 1.0f : -1.0f;
    const bool pushes = std::abs(thumb.x) >= leastStart && !(isHeld && side == way);
    if (!pushes) {
        Watch(thumb.x);
        return false;
    }
    if (!IsOnItsWay()) setOut = Now();
    way = side;
    pushed = Now();
    seen = 0;
    onItsWay = cameToMiddle = never;
    return isHeld = true;
}

void Stick::LetGo() {
    isHeld = false;
    seen = 0;
    onItsWay = cameToMiddle = never;
}

void Stick::Watch(float x) {
    if (std::abs(x - seen) < leastMove) return;
    const float move = x - std::exchange(seen, x);
    // Held to the right, a fall from 0.9 to 0.5 is a move of -0.4, and the way to the other side
    // starts here.
    if (isHeld && move * way > 0) return;
    if (!IsOnItsWay()) setOut = Now();
    onItsWay = Now();
}

bool Stick::RestsInMiddle(Vector2 thumb) {
    const float to = thumb.x * way;
    const bool isOutside = to > leastAhead || to < -leastStart || std::abs(thumb.y) > highest;
    if (isOutside || !isHeld) cameToMiddle = never;
    else if (cameToMiddle == never) cameToMiddle = Now();
    // A thumb that came to the middle at step 100 is let go at step 106, so one that merely
    // crosses stays held.
    return cameToMiddle != never && Since(cameToMiddle) > longestInMiddle;
}

}
