// What a player does.
#include "engine/io/device.h"
#include "engine/render/screen.h"
#include "engine/ui/controls.h"
#include "game/app/time_utils.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"

namespace runner {
namespace {

constexpr float usualDragTime = 0.3f;

// Maps a finger's number to its last place in pixels. Press adds an entry, slide moves it and
// release takes it out, so a script can hold several fingers at once and name each by its number.
std::map<int, Vector2> fingers;  // that are down

// Scripts count in interface units, so that they hold on every screen.
Vector2 Way(const Words& words, std::size_t first) {
    // Reads two words, from the given position on, and turns them into pixels; both must be there.
    return Vector2{words.Number(first), words.Number(first + 1)} * Screen::InterfaceUnit();
}

// The check comes first because the map's [] would quietly add a missing finger at a default
// place.
Vector2& FingerDown(int finger) {
    if (!fingers.contains(finger)) Fail("this finger is not down");
    return fingers[finger];
}

const ScriptCommand wait("wait SECONDS", "lets the game run", [](const Words& words) { Pass(words.Number(0)); });

const ScriptCommand days("days COUNT", "moves the clock on, as if the device had slept", [](const Words& words) {
    if (words.Number(0) < 0) Fail("the clock only moves on");
    // Widened to double before it is multiplied, to keep small parts of a day over long spans: 1.5
    // days are 129600 seconds.
    MoveClock(double(words.Number(0)) * 24 * 3600);
});

const ScriptCommand midnight("midnight SECONDS", "the clock moves on to so long before it", [](const Words& words) {
    constexpr int day = 24 * 3600;
    // Adding a day and taking the remainder keeps the step from being negative for any wish up to
    // a day. With 7200 seconds left and a wish for 60, the clock moves 7140. With only 30 left it
    // moves 86370, to a minute before the following midnight.
    MoveClock((app::TimeUtils::TimeToNextDayInSecond() + day - words.Whole(0)) % day);
});

const ScriptCommand wallClock("clock DAYS", "puts the device's clock forward; the game's own goes on as before",
                              [](const Words& words) { SetDeviceClock(double(words.Number(0)) * 24 * 3600); });

const ScriptCommand tap("tap OBJECT", "once it stands still and nothing covers it",
                        [](const Words& words) { Tap(Touchable(words[0])); });

const ScriptCommand tapTwice("tap_twice OBJECT", "the second time whatever then lies in its place",
                             [](const Words& words) {
                                 // The place is found once and used for both taps, so the second
                                 // does not wait for the object or look whether it is still there.
                                 const Vector2 at = Touchable(words[0]);
                                 Tap(at);
                                 Pass(0.3);
                                 Tap(at);
                             });

// A key has no object of its name.
const ScriptCommand hammer("hammer SECONDS OBJECT|KEY ...", "by turns, five times a second; whatever then lies there",
                           [](const Words& words) {
                               // All places are looked up before the first blow and kept, even if
                               // the objects move or vanish meanwhile. An empty entry stands for a
                               // key.
                               std::vector<std::optional<Vector2>> places;
                               for (std::size_t i = 1; words.Has(i); ++i) {
                                   // Whatever is not found as an object is taken for a key, so a
                                   // name must be on the screen when the command starts to be
                                   // tapped.
                                   auto object = Look(words[i]);
                                   places.push_back(object ? PixelOn(object->GetBelow<TouchArea>()) : std::nullopt);
                               }
                               // Rounded down: 0.5 seconds give two blows. "hammer 2 A B" makes
                               // ten, on A, B, A and so on.
                               const int blows = int(words.Number(0) * 5);
                               for (std::size_t i = 0; i < std::size_t(blows); ++i) {
                                   // The turn is a remainder by the number of places, so at least
                                   // one object or key has to be given. The places start at the
                                   // second word, hence the one added when the key's name is read.
                                   const std::size_t next = i % places.size();
                                   places[next] ? Tap(*places[next]) : PressKey(words[next + 1]);
                                   Pass(0.15);
                               }
                           });

const ScriptCommand drag("drag OBJECT X Y [SECONDS]", "from its middle, by so much", [](const Words& words) {
    Vector2 from = Touchable(words[0]);
    Drag(from, from + Way(words, 1), words.Number(3, usualDragTime));
});

const ScriptCommand press("press OBJECT [FINGER [X Y]]", "keeps a finger there, so far from the middle",
                          [](const Words& words) {
                              int finger = words.Whole(1, 0);
                              // The place is noted as well as pressed, since a later slide starts
                              // from it. Finger 0 is used if none is named, and an offset can only
                              // follow a finger's number.
                              fingers[finger] = Touchable(words[0]) + (words.Has(2) ? Way(words, 2) : Vector2());
                              Input::Press(finger, fingers[finger]);
                              Frame();
                          });

const ScriptCommand slide("slide X Y [FINGER]", "moves a finger that is down", [](const Words& words) {
    int finger = words.Whole(2, 0);
    // A copy, not a reference: the entry is overwritten in the next line, while the slide still
    // needs the old place to start from.
    Vector2 from = FingerDown(finger);
    fingers[finger] = from + Way(words, 0);
    Slide(finger, from, fingers[finger], usualDragTime);
});

const ScriptCommand release("release [FINGER]", "lifts it", [](const Words& words) {
    int finger = words.Whole(0, 0);
    // Called only for its check, so that releasing a finger that is not down fails instead of
    // passing unnoticed.
    FingerDown(finger);
    fingers.erase(finger);
    Input::Release(finger);
    Frame();
});

const ScriptCommand minimise("minimise SECONDS", "the window, and brings it back after that time",
                             [](const Words& words) { Minimise(words.Number(0)); });

// The device is told whether the game is in front, so the word is turned round: "off" means in
// front, and any other word means away.
const ScriptCommand turnAway("turn_away on|off", "to another window, or back",
                             [](const Words& words) { device::SimulateInFront(words[0] == "off"); });

const ScriptCommand key("key NAME", "presses it briefly; the back key is Escape",
                        [](const Words& words) { PressKey(words[0]); });

const ScriptCommand keyDown("keydown NAME", "holds a key", [](const Words& words) {
    Input::KeyDown(words[0]);
    Frame();
});

const ScriptCommand keyUp("keyup NAME", "lets it go", [](const Words& words) {
    Input::KeyUp(words[0]);
    Frame();
});

// Shared by typing, erasing and submitting, so each of them needs an input that has been selected
// before. It runs a frame after each call.
void Type(const std::string& text) {
    if (!TextInput::Selected()) Fail("no input takes what is typed");
    Input::Type(text);
    Frame();
}

const ScriptCommand type("type TEXT", "into the input that was tapped", [](const Words& words) { Type(words[0]); });

const ScriptCommand erase("erase COUNT", "takes typed letters back", [](const Words& words) {
    // Each letter is taken back by a backspace of its own, with a frame after it, so "erase 3"
    // takes three frames. Zero does nothing.
    for (int left = words.Whole(0); left > 0; --left) Type("\b");
});

const ScriptCommand submit("submit", "ends the entry", [](const Words&) { Type("\n"); });

const ScriptCommand screen("screen WIDTH HEIGHT", "resizes the window", [](const Words& words) {
    Screen::Resize(words.Whole(0), words.Whole(1));
    Frame();
});

}
}
