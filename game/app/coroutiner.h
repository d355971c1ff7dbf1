#pragma once
#include "engine/core/callback.h"
#include "engine/core/routine.h"

namespace app {
using namespace engine;

// Runs all work that waits for time, frames or steps, and pauses or ends it as a group.
class VORNCoroutiner {
public:
    static std::shared_ptr<Task> StartCoroutine(Routine routine, bool canStopWhenClearScene = true);
    static void StopCoroutine(const std::shared_ptr<Task>& task);
    static void StopAllCoroutine();   // only those that end with the scene
    static void PauseAllCoroutine();  // those running now finish their wait, then hold; later ones run
    static void ResumeAllCoroutine();
};

// VORNCoroutiner for code that is handed its runner.
struct RoutineRunner {
    virtual std::shared_ptr<Task> StartCoroutine(Routine routine, bool canStopWhenClearScene = true) = 0;
    virtual void StopCoroutine(const std::shared_ptr<Task>& task) = 0;
    virtual void PauseAllCoroutine() = 0;
    virtual void ResumeAllCoroutine() = 0;
};

enum class CoroutineState { Ready, Running, Paused, Finished };

// One task that can be paused, resumed and stopped, and tells of its end. An error ends it without a word to them.
class CoroutineController : public Object {
public:
    CoroutineController(Routine routine, bool canStopWhenClearScene);

    std::shared_ptr<Task> StartCoroutine();  // takes the first step
    void Pause();                            // raises unless it is running
    void Resume();
    void Stop();
    CallbackList<Ref<CoroutineController>> onFinish;

    CoroutineState State() const;
    const std::shared_ptr<Task>& Coroutine() const { return coroutine; }
    const bool canStopWhenClearScene;

private:
    Routine Start();
    void Finish();

    Routine routine;
    std::shared_ptr<Task> coroutine;
    CoroutineState state = CoroutineState::Ready;
};

}
