#include "engine/render/afterimage.h"
#include "engine/core/time.h"
#include "engine/render/render.h"
#include "engine/render/drawing.h"
#include "engine/render/screen.h"
#include <GLES3/gl3.h>

namespace engine {
namespace {

constexpr float fadeTime = 0.16f, halfLife = 0.035f;
float timeLeft = 0, heldFor = 0;
Ref<Texture> last;  // what the screen shows

void DrawLast(float alpha) {
    static Canvas canvas;
    const Camera& camera = *Camera::Enabled().back();
    auto corner = [&](float x, float y) {
        return Vertex{camera.ScreenToWorld({x * float(Screen::Width()), y * float(Screen::Height())}, 1),
                      {x, y},
                      Pack({1, 1, 1, alpha})};
    };
    canvas.Begin(camera);
    canvas.Quad(nullptr, last, {corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)});
    canvas.End();
}

void KeepScreen() {
    const int width = Screen::Width(), height = Screen::Height();
    const bool fits = last && last->width == width && last->height == height;
    if (!fits) last = Texture::FromPixels(width, height, nullptr);
    glBindTexture(GL_TEXTURE_2D, last->Id());
    if (fits) glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, width, height);
    else glCopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGB, 0, 0, width, height, 0);  // a window may have no alpha to copy
}

}

void Afterimage::Fade() { timeLeft = fadeTime; }
void Afterimage::Hold(float seconds) {
    heldFor = seconds;
    timeLeft = fadeTime;
}

bool KeepAfterimage() {
    if (timeLeft > 0 && !last) KeepScreen();
    return bool(last);
}

bool DrawAfterimage() {
    if (!last) return false;
    const float share = heldFor > 0 ? 1 : std::exp2(-Time::RealDelta() / halfLife);
    if (!Camera::Enabled().empty()) DrawLast(share);
    (heldFor > 0 ? heldFor : timeLeft) -= Time::RealDelta();
    if (timeLeft > 0) KeepScreen();
    else last = nullptr;
    return true;
}

void ForgetAfterimage() {
    last = nullptr;
    timeLeft = heldFor = 0;
}

}
