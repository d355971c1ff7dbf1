#pragma once
#include "engine/render/camera.h"
#include <functional>

struct SDL_Window;

namespace engine {

// The window or, without a screen, a picture of its size.
class Screen {
public:
    static void Open(int width, int height, bool offscreen, const char* title);
    static void Close();
    static bool IsOpen();
    static int Width();
    static int Height();
    static constexpr float interfaceHeight = 720, leastInterfaceWidth = 960;  // a screen too tall for both is higher
    static float InterfaceUnit() {                                            // in pixels
        return std::min(float(Height()) / interfaceHeight, float(Width()) / leastInterfaceWidth);
    }
    static void Resize(int width, int height);
    static void Draw();  // once a frame, by the loop
    // Draws in this frame alone, over what is there.
    static void DrawOnce(Layer layer, std::function<void(Canvas&)> draw, const Ref<Camera>& onlyFor = {});
    static void Save(const std::string& pngFile);  // the scene as it is now
    static std::vector<std::uint8_t> Pixels();     // red, green, blue and alpha, from the lowest row up
    static void Save(const std::string& pngFile, const std::vector<std::uint8_t>& pixels, int width = Width());
    static inline bool drawFrames = true;  // off: only Save draws, for runs that nobody watches
    static ::SDL_Window* Window();
};

}
