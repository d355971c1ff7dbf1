#pragma once
#include "engine/core/ref.h"

namespace engine {

class Texture;

// Call this when the texture will soon be drawn: if it was unloaded to make room for others, it is unpacked again
// beside the game, so that no frame waits. If you don't know when it will be drawn, call this in every step until then;
// otherwise it may be unloaded again. Answers whether it can be drawn at once; also yes where there is no picture, or
// nobody who watches the run.
bool Fetch(const Ref<Texture>& texture);

}
