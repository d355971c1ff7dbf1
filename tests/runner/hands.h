#pragma once
#include "engine/ui/touch.h"

// What a player finds on the screen and does to it. Places are pixels from the left lower corner.
namespace runner {
using namespace engine;

// An active object by its name, or "a/b" below an "a".
Ref<GameObject> Look(const std::string& name);  // none when it isn't there
Ref<GameObject> Find(const std::string& name);  // fails then
Ref<GameObject> WaitFor(const std::string& name, double seconds = 10);
std::string PathOf(const Ref<GameObject>& object);

// A point of a touch area, each axis from 0 to 1; none when no camera shows the area.
std::optional<Vector2> PixelOn(const Ref<TouchArea>& area, Vector2 part = {0.5f, 0.5f});
// Where a finger hits the object, once it stands still and nothing covers it any more.
Vector2 Touchable(const std::string& name);
std::optional<Vector2> FreeNow(const std::string& name);  // without waiting; none when it can't be touched

void Tap(Vector2 at);
bool TapIfFree(const std::string& name);
void Slide(int finger, Vector2 from, Vector2 to, double seconds);  // a finger that is down
void Drag(Vector2 from, Vector2 to, double seconds);               // press, slide, release
void PressKey(const std::string& key);
void PayInStore(double secondsOfRest = 0);  // and passes over what is left of the rest by its fire
void Minimise(double seconds);              // the window, and brings it back after that time

// From the start of the game.
void WaitForTitle();  // until it takes the tap
void EnterMainScreen();

}
