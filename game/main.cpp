#include "engine/audio.h"
#include "engine/device.h"
#include "engine/loop.h"
#include "engine/render.h"

int main() {
    engine::Screen::Open(1280, 720, false, "Lantern Road");
    if (auto icon = engine::Assets::Load<engine::Texture>("Pictures/Icon")) engine::device::ShowIcon(icon);
    engine::Audio::Open();
    engine::Scenes::Load(0);
    engine::Loop::Run();
    engine::Loop::End();
    engine::Audio::Close();
}
