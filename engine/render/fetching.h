#pragma once
#include "engine/core/ref.h"

namespace engine {

class Texture;

// It will soon be drawn: if it has made room for others, it is unpacked again beside the game, so that no frame waits.
// Whoever doesn't know when says so in every step until then, or it may make room once more.
// Answers whether it can be drawn at once; also yes where there is no picture, or nobody who watches the run.
bool Fetch(const Ref<Texture>& texture);

}
