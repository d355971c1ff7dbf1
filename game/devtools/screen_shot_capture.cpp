/*
 * Saves what one camera sees as a PNG, with or without its background. A Studio gives that camera
 * the whole screen at picture size and puts everything back when it goes out of scope. For a
 * transparent picture the same view is taken over black and over white, and CutOut works out
 * colour and opacity from the difference.
 */
#include "game/devtools/screen_shot_capture.h"
#include "engine/io/files.h"
#include "engine/ui/touch.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"
#include <filesystem>

namespace devtools {

namespace Utils = ui_services::Utils;

static const Registered<ScreenShotCapture> component;

namespace {

// For as long as it lives, one camera has the screen to itself, at the size of the picture.
class Studio {
public:
    // The member initializers below run before this body, in the order of declaration, so the
    // size, clearing and list of cameras are saved before anything changes. That is why camera
    // must stay declared ahead of clear and background.
    Studio(const Ref<Camera>& camera, int pictureWidth, int pictureHeight) : camera(camera) {
        std::erase(others, camera);
        for (auto& other : others) other->SetEnabled(false);
        Screen::Resize(pictureWidth, pictureHeight);
    }
    ~Studio() {
        Screen::Resize(width, height);
        for (auto& other : others) other->SetEnabled(true);
        camera->clear = clear;
        camera->background = background;
    }
    ScreenShotCapture::Pixels On(Color backdrop) {
        camera->clear = ClearMode::Color;
        camera->background = backdrop;
        return Screen::Pixels();
    }

private:
    Ref<Camera> camera;
    std::vector<Ref<Camera>> others = Camera::Enabled();
    ClearMode clear = camera->clear;
    Color background = camera->background;
    int width = Screen::Width(), height = Screen::Height();
};

}

void ScreenShotCapture::OnStart() {
    auto panel = GameObject::New("CaptureButton");
    auto interface = Utils::GetCamera(ui_services::PopupCamera::UI_4);
    Utils::PopupsRoot(interface)->AddChild(panel);
    panel->SetLayer(interface->layer);
    panel->Add<Panel>();
    auto button = Utils::AddChild("Theme/SlateButton", panel);
    button->GetBelow<Label>()->text = "Capture";
    auto face = button->Get<Sprite>();
    face->SetSize(100, 100);
    face->right = face->top = {.relative = 1, .screen = true};
    OnClick(button).Add(this, &ScreenShotCapture::TakeHiResShot);
}

// Expects two pictures of equal size with four bytes to a pixel. Over white a pixel gains whatever
// its opacity lets through, so alpha is black + 255 - white, measured on the first channel. With
// 64 over black and 191 over white, alpha is 128, and the colour, darkened by black, is brought
// back to 64 * 255 / 128 = 127.
ScreenShotCapture::Pixels ScreenShotCapture::CutOut(const Pixels& onBlack, const Pixels& onWhite) {
    Pixels cut(onBlack.size());
    for (std::size_t pixel = 0; pixel < cut.size(); pixel += 4) {
        const int alpha = std::min(onBlack[pixel] + 255 - onWhite[pixel], 255);
        // A fully clear pixel keeps its zeros, and the division below is never by zero.
        if (alpha == 0) continue;
        for (std::size_t i = pixel; i < pixel + 3; ++i) cut[i] = std::uint8_t(std::min(onBlack[i] * 255 / alpha, 255));
        cut[pixel + 3] = std::uint8_t(alpha);
    }
    return cut;
}

void ScreenShotCapture::TakeHiResShot() {
    // Lives until the function returns, so both pictures are taken under the same conditions.
    Studio studio(Get<Camera>(), resWidth, resHeight);
    const Pixels onBlack = studio.On({0, 0, 0, 1});
    Write(CutOut(onBlack, studio.On({1, 1, 1, 1})));
}

void ScreenShotCapture::Shot() {
    Studio studio(Get<Camera>(), resWidth, resHeight);
    Write(Screen::Pixels());
}

void ScreenShotCapture::Write(const Pixels& pixels) const {
    const std::string folder = files::Persistent() + "/screenshots";
    // The frame number tells shots apart; two in the same frame would share a path.
    const std::string path = fmt::format("{}/{}_{}.png", folder, name, Time::Frame());
    std::filesystem::create_directories(folder);
    Screen::Save(path, pixels);
    Log("Took screenshot to: {}", path);
    Log("All Job Done");
}

}
