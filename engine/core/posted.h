#pragma once
#include <functional>

namespace engine {

bool OnMainThread();
// Runs the work on the main thread in its next frame. From another thread, let it carry no handles: their counts are
// the main thread's.
void Post(std::function<void()> work);
void RunPosted();  // once a frame; an error is logged and ends only the work that raised it

}
