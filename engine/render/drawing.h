#pragma once
#include "engine/render/changes.h"

namespace engine {

// What the screen asks of those who draw.
bool DrawCameras();     // all that looks other than before, camera by camera; false: nothing does
bool KeepAfterimage();  // while the picture still is the last one; false: none is due
bool DrawAfterimage();  // over the new one

// Where canvases draw: everywhere, unless it is said.
inline constexpr PixelArea everywhere{0, 0, 30000, 30000};
void DrawOnlyIn(std::vector<PixelArea> areas);

// Of a texture in video memory: no other has the same number, nor has this one once its pixels are others.
std::uint32_t LookOfPixels(unsigned texture);

// Its window closes, and all that they keep in its memory goes with it.
void ForgetAfterimage();
void ForgetCanvas();
void ForgetGlyphs();

}
