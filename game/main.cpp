#include "engine/audio.h"
#include "engine/loop.h"
#include "engine/render.h"

int main() {
    engine::Screen::Open(1280, 720, false, "Lantern Road");
    engine::Audio::Open();
    engine::Scenes::Load(0);
    engine::Loop::Run();
    engine::Loop::End();
    engine::Audio::Close();
}
