#include "engine/io/audio.h"
#include "engine/io/device.h"
#include "engine/scene/loop.h"
#include "engine/render/render.h"

int main() {
    engine::Screen::Open(1280, 720, false, "Lantern Road");
    if (auto icon = engine::Assets::Load<engine::Texture>("Pictures/Icon")) engine::device::ShowIcon(icon);
    engine::Audio::Open();
    engine::Scenes::Load(0);
    engine::Loop::Run();
    engine::Loop::End();
    engine::Audio::Close();
}
