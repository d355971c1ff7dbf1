#include "tests/unit/stage.h"
#include <SDL.h>

using namespace engine;

namespace {

void Send(Uint32 type, SDL_Scancode place, SDL_Keycode letter) {
    SDL_Event event{};
    event.type = type;
    event.key.keysym.scancode = place;
    event.key.keysym.sym = letter;
    Input::Handle(event);
}

TEST_F(Stage, KeysGoByTheirLettersOrWithoutLatinOnesByTheirPlaces) {
    const struct {
        SDL_Scancode place;
        SDL_Keycode letter;
        const char* name;
    } keys[] = {
        {SDL_SCANCODE_J, SDLK_j, "J"},          {SDL_SCANCODE_Q, SDLK_a, "A"},
        {SDL_SCANCODE_SEMICOLON, 0xf6, "ö"},    {SDL_SCANCODE_J, 0x43e, "J"},
        {SDL_SCANCODE_A, 0x3b1, "A"},           {SDL_SCANCODE_K, 0xe32, "K"},
        {SDL_SCANCODE_LEFT, SDLK_LEFT, "Left"}, {SDL_SCANCODE_AC_BACK, SDLK_AC_BACK, "Escape"},
    };
    for (auto& key : keys) {
        Send(SDL_KEYDOWN, key.place, key.letter);
        Frame();
        EXPECT_TRUE(Input::Pressed(key.name)) << key.name;
        Send(SDL_KEYDOWN, key.place, SDLK_x);  // it repeats, and the layout has changed
        Send(SDL_KEYUP, key.place, SDLK_x);
        Frame();
        EXPECT_TRUE(Input::Released(key.name)) << key.name;
    }
}

}
