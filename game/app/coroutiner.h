#pragma once
#include "engine/core/routine.h"

namespace app {
using namespace engine;

// Runs all work that waits for time, frames or steps, and pauses or ends it as a group.
class VORNCoroutiner {
public:
    static std::shared_ptr<Task> StartCoroutine(Routine routine, bool canStopWhenClearScene = true);
    static void StopAllCoroutine();   // only those that end with the scene
    static void PauseAllCoroutine();  // those running now finish their wait, then hold; later ones run
    static void ResumeAllCoroutine();
};

}
