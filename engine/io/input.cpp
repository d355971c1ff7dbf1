#include "engine/io/input.h"
#include "engine/core/posted.h"
#include "engine/io/key_order.h"
#include "engine/io/mouse.h"
#include "engine/io/preferences.h"
#include "engine/io/window_keys.h"
#include "engine/render/screen.h"
#include "engine/scene/loop.h"
#include <SDL.h>
#include <csignal>
#include <cstdlib>
#include <deque>
#include <dlfcn.h>
#include <variant>

namespace engine {

struct KeyChange {
    std::string key;
    bool down;
};
using Entry = std::variant<KeyChange, std::string>;  // a key, or what it types
static std::vector<Input::Event> coming, events;
static std::deque<Entry> comingEntries;
static std::vector<KeyChange> keyChanges;
static std::set<std::string, std::less<>> held;
static std::map<int, Vector2> fingers;  // that touch the screen
static std::map<SDL_FingerID, int> fingerNumbers;
static constexpr int mouse = 0;
static bool isMouseInHand = false;

const std::vector<Input::Event>& Input::Events() { return events; }
bool Input::Touched() { return std::ranges::count(events, Event::Down, &Event::kind) > 0; }
bool IsMouseInHand() { return isMouseInHand; }
bool Input::Held(std::string_view key) {
    const std::string name(key);  // "Ctrl" and "Shift" stand for either of the two
    return held.contains(name) || held.contains("Left " + name) || held.contains("Right " + name);
}
static bool Changed(std::string_view key, bool down) {
    return std::any_of(keyChanges.begin(), keyChanges.end(), [&](auto& c) { return c.down == down && c.key == key; });
}
bool Input::Pressed(std::string_view key) { return Changed(key, true); }
bool Input::Released(std::string_view key) { return Changed(key, false); }
int OrderOfPress(std::string_view key) {
    auto isPress = [key](const KeyChange& change) { return change.down && change.key == key; };
    return int(std::ranges::find_if(keyChanges, isPress) - keyChanges.begin());
}

void Input::Press(int finger, Vector2 position) {
    fingers[finger] = position;
    coming.push_back({Event::Down, finger, position});
}
void Input::Move(int finger, Vector2 position) {
    if (auto found = fingers.find(finger); found != fingers.end()) {
        found->second = position;
        coming.push_back({Event::Moved, finger, position});
    }
}
void Input::Release(int finger) {
    if (auto found = fingers.find(finger); found != fingers.end()) {
        coming.push_back({Event::Up, finger, found->second});
        fingers.erase(found);
    }
}
void Input::KeyDown(std::string_view key) { comingEntries.push_back(KeyChange{std::string(key), true}); }
void Input::KeyUp(std::string_view key) { comingEntries.push_back(KeyChange{std::string(key), false}); }
void Input::Scroll(Vector2 position, float steps) { coming.push_back({Event::Wheel, mouse, position, steps}); }
void Input::Type(std::string text) { comingEntries.push_back(std::move(text)); }
void Input::ReleaseAll() {
    while (!fingers.empty()) Release(fingers.begin()->first);
    for (auto& key : held) KeyUp(key);
}

static Vector2 Pixel(float x, float y) { return {x * float(Screen::Width()), (1 - y) * float(Screen::Height())}; }
static Vector2 MousePixel(int x, int y) {
    int width = 1, height = 1;
    if (auto* window = Screen::Window()) SDL_GetWindowSize(window, &width, &height);
    return Pixel(float(x) / float(std::max(width, 1)), float(y) / float(std::max(height, 1)));
}
static int NumberOf(SDL_FingerID id) {
    int number = 1;
    for (auto& [other, taken] : fingerNumbers) {
        if (other == id) return taken;
        number = std::max(number, taken + 1);
    }
    return fingerNumbers[id] = number;
}

// A key is named by the letter on it; where a layout has none of the Latin ones there, by the letter that others have
// in its place.
static std::string NameOf(const SDL_Keysym& key) {
    constexpr SDL_Keycode lastLatinLetter = 0x24f;
    const bool isForeign = key.sym > lastLatinLetter && !(key.sym & SDLK_SCANCODE_MASK);
    if (key.sym == SDLK_AC_BACK) return backKey;
    return isForeign ? SDL_GetScancodeName(key.scancode) : SDL_GetKeyName(key.sym);
}

// The layout may change while a key is held.
static std::string NameAtPress(const SDL_KeyboardEvent& key) {
    static std::map<SDL_Scancode, std::string> pressed;
    if (key.type == SDL_KEYDOWN) return pressed.try_emplace(key.keysym.scancode, NameOf(key.keysym)).first->second;
    auto found = pressed.extract(key.keysym.scancode);
    return found ? found.mapped() : NameOf(key.keysym);
}

static void Paste() {
    char* text = SDL_GetClipboardText();
    std::string line(text ? text : "");
    SDL_free(text);
    line.resize(std::min(line.find_first_of("\r\n"), line.size()));
    if (!line.empty()) Input::Type(line);
}

static void SwitchFullScreen() {
    auto* window = Screen::Window();
    if (window)
        SDL_SetWindowFullscreen(
            window, SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

// A desk trembles under quick fingers, and the mouse on it.
static bool TakesMouse(const SDL_Event& e) {
    static constexpr int tremble = 10;
    static SDL_Point place{}, placeAtKey{};
    if (e.type == SDL_KEYDOWN) placeAtKey = place;
    if (e.type == SDL_MOUSEBUTTONDOWN) return e.button.which != SDL_TOUCH_MOUSEID;
    if (e.type != SDL_MOUSEMOTION || e.motion.which == SDL_TOUCH_MOUSEID) return false;
    place = {e.motion.x, e.motion.y};
    return std::abs(place.x - placeAtKey.x) + std::abs(place.y - placeAtKey.y) > tremble;
}

// The pointer would lie in the picture while the keys are used. But a player who holds one to run may have the mouse in
// his other hand.
static void ShowPointer(const SDL_Event& e) {
    if (e.type == SDL_KEYDOWN && e.key.repeat) return;
    const bool isMouse = TakesMouse(e);
    if (!isMouse && e.type != SDL_KEYDOWN) return;
    isMouseInHand = isMouse;
    SDL_ShowCursor(isMouse ? SDL_ENABLE : SDL_DISABLE);
}

void Input::Handle(const SDL_Event& e) {
    ShowPointer(e);
    switch (e.type) {
        case SDL_MOUSEBUTTONDOWN:
            if (e.button.which != SDL_TOUCH_MOUSEID && e.button.button == SDL_BUTTON_LEFT)
                Press(mouse, MousePixel(e.button.x, e.button.y));
            break;
        case SDL_MOUSEMOTION:
            if (e.motion.which != SDL_TOUCH_MOUSEID) Move(mouse, MousePixel(e.motion.x, e.motion.y));
            break;
        case SDL_MOUSEBUTTONUP:
            if (e.button.which != SDL_TOUCH_MOUSEID && e.button.button == SDL_BUTTON_LEFT) Release(mouse);
            break;
        case SDL_MOUSEWHEEL: {
            int x, y;
            SDL_GetMouseState(&x, &y);
            Scroll(MousePixel(x, y), float(e.wheel.y));
            break;
        }
        case SDL_FINGERDOWN: Press(NumberOf(e.tfinger.fingerId), Pixel(e.tfinger.x, e.tfinger.y)); break;
        case SDL_FINGERMOTION: Move(NumberOf(e.tfinger.fingerId), Pixel(e.tfinger.x, e.tfinger.y)); break;
        case SDL_FINGERUP:
            Release(NumberOf(e.tfinger.fingerId));
            fingerNumbers.erase(e.tfinger.fingerId);
            break;
        case SDL_KEYDOWN: {
            auto key = e.key.keysym.sym;
            const std::string name = NameAtPress(e.key);
            if (name == fullScreenKey && !e.key.repeat) SwitchFullScreen();
            if (name == "V" && e.key.keysym.mod & KMOD_CTRL) Paste();
            if (!e.key.repeat) KeyDown(name);
            if (key == SDLK_BACKSPACE) Type("\b");
            if (key == SDLK_RETURN || key == SDLK_KP_ENTER) Type("\n");
            break;
        }
        case SDL_KEYUP: KeyUp(NameAtPress(e.key)); break;
        case SDL_TEXTINPUT: Type(e.text.text); break;
        default: break;
    }
}

static void Leave(CallbackList<>& event) {
    event.CallEach();
    Preferences::Flush();
}

// The system may freeze the game right after these, so they cannot wait for the next frame.
static int Urgent(void*, SDL_Event* e) {
    bool window = e->type == SDL_WINDOWEVENT;
    if (e->type == SDL_APP_WILLENTERBACKGROUND || (window && e->window.event == SDL_WINDOWEVENT_MINIMIZED)) {
        Input::ReleaseAll();
        Leave(Input::onPause);
    }
    if (e->type == SDL_APP_DIDENTERFOREGROUND || (window && e->window.event == SDL_WINDOWEVENT_RESTORED))
        Input::onResume.CallEach();
    if (e->type == SDL_APP_TERMINATING) Leave(Input::onQuit);
    return 1;
}

// A minimised game stands still, as on a phone.
static bool Away() { return Screen::Window() && SDL_GetWindowFlags(Screen::Window()) & SDL_WINDOW_MINIMIZED; }

// The window's library calls exit() when its display is gone, which clears away what other threads still work with.
static int LeaveLostDisplay(void*) {
    if (OnMainThread()) Leave(Input::onQuit);
    std::_Exit(EXIT_FAILURE);
}
static void WatchTheDisplay() {
    using Handler = int (*)(void* display);
    void* library = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);  // SDL may have loaded it for itself alone
    auto* setHandler = library ? dlsym(library, "XSetIOErrorHandler") : nullptr;
    if (setHandler) reinterpret_cast<Handler (*)(Handler)>(setHandler)(&LeaveLostDisplay);
}

static void WatchTheSystem() {
    WatchTheDisplay();
    SDL_AddEventWatch(Urgent, nullptr);
    // A closed terminal ends the game as SIGTERM does, unless the game was started to outlive it.
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
    std::signal(SIGPIPE, SIG_IGN);  // the log may have lost its reader with it
}

static bool IsHeldForOthers(std::string_view key) { return key.ends_with("Shift") || key.ends_with("Ctrl"); }

static constexpr std::string_view caretKeys[] = {"Left", "Right", "Home", "End", "Delete"};
static bool IsCaretMoved() {
    return std::ranges::any_of(caretKeys, &Input::Pressed) || (Input::Held("Ctrl") && Input::Pressed("A"));
}

// A slow frame brings much at once. What depends on a key of this frame waits until that key has done its work.
static bool MustWait(const Entry& next) {
    if (Input::Pressed("Tab")) return true;  // it is meant for what Tab leads to
    auto* change = std::get_if<KeyChange>(&next);
    const bool isForCaret = !change || (change->down && std::ranges::count(caretKeys, change->key));
    if (isForCaret && IsCaretMoved()) return true;
    if (!change) return false;
    if (change->down) return Input::Pressed(change->key);
    auto isOther = [change](const KeyChange& earlier) { return earlier.down && earlier.key != change->key; };
    return IsHeldForOthers(change->key) && std::ranges::any_of(keyChanges, isOther);
}

static void Take(const KeyChange& change) {
    const bool isReal = change.down ? held.insert(change.key).second : held.erase(change.key) > 0;
    if (isReal) keyChanges.push_back(change);
}
static void Take(const std::string& text) { Input::onText.CallEach(text); }

static void TakeEntries() {
    keyChanges.clear();
    while (!comingEntries.empty() && !MustWait(comingEntries.front())) {
        const Entry next = std::move(comingEntries.front());
        comingEntries.pop_front();
        std::visit([](auto& entry) { Take(entry); }, next);
    }
}

static void TakeIn() {
    if (Screen::IsOpen()) {
        static bool watching = (WatchTheSystem(), true);
        (void)watching;
        for (SDL_Event e; Away() ? SDL_WaitEvent(&e) : SDL_PollEvent(&e);) {
            if (e.type == SDL_QUIT) {
                Leave(Input::onQuit);
                Loop::Quit();
                break;
            }
            Input::Handle(e);
        }
    }
    events = std::exchange(coming, {});
    TakeEntries();
}
static Loop::Part part(Loop::Events, 0, &TakeIn);

}
