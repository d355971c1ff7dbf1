#pragma once
#include "engine/render/changes.h"

namespace engine {

class Texture;

// What the screen asks of those who draw.
bool DrawCameras();     // all that looks other than before, camera by camera; false: nothing does
bool KeepAfterimage();  // while the picture still is the last one; false: none is due
bool DrawAfterimage();  // over the new one

// Where canvases draw: everywhere, unless it is said.
inline constexpr PixelArea everywhere{0, 0, 30000, 30000};
void DrawOnlyIn(std::vector<PixelArea> areas);

// A canvas fades by this what isn't to be seen itself: a picture of the material "Ring" that follows shows a ring round
// it, as far away as "_Breadth" says in units of the world.
inline constexpr float ringOnly = -1;

// A number for what a texture in video memory shows: no other has it, nor this one once its pixels are others.
std::uint32_t LookOfPixels(unsigned texture);
bool HasCopies(const Texture& texture);  // smaller ones, for when it is drawn small

// From now on the bound texture is drawn from its copy that is halved so often, or in each pixel from the one that
// fits.
inline constexpr int eachPixelsOwn = -1;
void UseCopy(int halvings);

// Its window closes, and all that they keep in its memory goes with it.
void ForgetAfterimage();
void ForgetCanvas();
void ForgetGlyphs();

}
