/*
 * Wraps a routine in a controller that can hold, resume and stop its task and that reports the end
 * through onFinish. VORNCoroutiner enters each controller it makes in one shared list, and the
 * group calls walk that list. Finished controllers drop out whenever the list is next fetched.
 * StopCoroutine() goes straight to the task and past the controller, so onFinish is not called
 * then.
 */
#include "game/app/coroutiner.h"
#include "engine/scene/scene.h"

namespace app {

// Keeps its object when the scene changes.
class DontDestroyOnLoadScript : public Component {
    RECORD(DontDestroyOnLoadScript, Component)
protected:
    void OnCreate() override { gameObject->KeepThroughScenes(); }
};
static Registered<DontDestroyOnLoadScript> registered;

static std::string NameOf(CoroutineState state) {
    static constexpr const char* names[] = {"Ready", "Running", "Paused", "Finished"};
    return names[int(state)];
}

CoroutineController::CoroutineController(Routine work, bool canStopWhenClearScene)
    : canStopWhenClearScene(canStopWhenClearScene), routine(std::move(work)) {
    if (!routine) Raise(ErrorKind::NullArgument, "routine");
}

CoroutineState CoroutineController::State() const {
    // A task that ends by an error, or is stopped directly, does not reach Finish(), so `state`
    // alone would still say Running or Paused.
    return coroutine && !coroutine->Running() ? CoroutineState::Finished : state;
}

std::shared_ptr<Task> CoroutineController::StartCoroutine() {
    if (state != CoroutineState::Ready)
        Raise(ErrorKind::InvalidOperation, "Unable to start coroutine in " + NameOf(State()));
    state = CoroutineState::Running;
    // `coroutine` is still null while the first step runs in here, so a Pause() or Stop() from
    // within that step changes only `state`. The lines below carry it over to the task.
    coroutine = tasks.Start(Start());
    // Its own first step may have paused or stopped it.
    coroutine->Hold(state == CoroutineState::Paused);
    if (state == CoroutineState::Finished) coroutine->Stop();
    return coroutine;
}

Routine CoroutineController::Start() {
    // The work is moved out, so a controller runs it once; StartCoroutine() raises on a second
    // call.
    co_yield std::move(routine);
    Finish();
}

void CoroutineController::Finish() {
    // The state changes before the callbacks run, so a Stop() from one of them, or a later one,
    // does not call them again.
    if (std::exchange(state, CoroutineState::Finished) != CoroutineState::Finished) onFinish(Ref(this));
}

void CoroutineController::Pause() {
    if (State() != CoroutineState::Running)
        Raise(ErrorKind::InvalidOperation, "Unable to pause coroutine in " + NameOf(State()));
    state = CoroutineState::Paused;
    if (coroutine) coroutine->Hold(true);
}

void CoroutineController::Resume() {
    if (state != CoroutineState::Paused) return;
    state = CoroutineState::Running;
    if (coroutine) coroutine->Hold(false);
}

void CoroutineController::Stop() {
    // Stopping the task or running the callbacks may drop the last other reference to this
    // controller, and Finish() still needs it.
    Ref<CoroutineController> keep(this);
    if (coroutine) coroutine->Stop();
    Finish();
}

static std::vector<Ref<CoroutineController>>& Unfinished() {
    static std::vector<Ref<CoroutineController>> all;
    std::erase_if(all, [](auto& controller) { return controller->State() == CoroutineState::Finished; });
    return all;
}

std::shared_ptr<Task> VORNCoroutiner::StartCoroutine(Routine routine, bool canStopWhenClearScene) {
    auto controller = Make<CoroutineController>(std::move(routine), canStopWhenClearScene);
    // Listed before it starts, so that a group call made from its first step reaches it too.
    Unfinished().push_back(controller);
    return controller->StartCoroutine();
}

void VORNCoroutiner::StopCoroutine(const std::shared_ptr<Task>& task) {
    if (task) task->Stop();
}

void VORNCoroutiner::StopAllCoroutine() {
    // Walks a copy, because the callbacks of Stop() may start or end other work and so change the
    // list.
    for (auto& controller : std::vector(Unfinished()))
        if (controller->canStopWhenClearScene) controller->Stop();
}

void VORNCoroutiner::PauseAllCoroutine() {
    // Pause() raises for a controller that is already paused, hence the check. Resume() needs
    // none, as it ignores whatever is not paused.
    for (auto& controller : Unfinished())
        if (controller->State() == CoroutineState::Running) controller->Pause();
}

void VORNCoroutiner::ResumeAllCoroutine() {
    for (auto& controller : Unfinished()) controller->Resume();
}

}
