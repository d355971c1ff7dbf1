/*
 * Starts, shuts down and looks up subsystems, and runs the loop behind the game's time engines.
 * StartUp hands Run to the routine runner as a coroutine, which from then on updates the engines
 * and waits for the next physics step. The register and unregister methods pass observers on to
 * the engine that will call them.
 */
#include "game/app/system.h"
#include "engine/core/guard.h"
#include "game/app/service.h"

namespace app {

void DefaultSystem::AddSubSystem(const Ref<SubSystem>& subSystem) {
    NotNullReference::Check(subSystem, "SubSystem");
    subSystems.push_back(subSystem);
}
void DefaultSystem::StartUp() {
    // Walks a copy, since a StartUp that adds a subsystem could otherwise invalidate the loop. One
    // added that way is not started by this pass.
    for (auto& s : std::vector(subSystems)) s->StartUp();
}
void DefaultSystem::ShutDown() {
    for (auto& s : std::vector(subSystems)) s->ShutDown();
}
// Compares the dynamic type exactly, so asking for a base class does not find a derived subsystem.
// Of two with the same type the first added is returned.
SubSystem* DefaultSystem::Find(const std::type_info& type) const {
    for (auto& s : subSystems)
        if (typeid(*s) == type) return s.Raw();
    Raise(ErrorKind::NullArgument, "Sub system of type '" + TypeName(type) + "' is not defined");
}

std::shared_ptr<Task> RoutineRunnerSubSystem::StartCoroutine(Routine routine, bool canStopWhenClearScene) {
    return VORNCoroutiner::StartCoroutine(std::move(routine), canStopWhenClearScene);
}

GameLoopSubSystem::GameLoopSubSystem(Ref<RoutineRunner> routineRunner) : routineRunner(std::move(routineRunner)) {}
// The false keeps the loop from being among the coroutines that may stop when a scene is cleared.
void GameLoopSubSystem::StartUp() { routineRunner->StartCoroutine(Run(), false); }
void GameLoopSubSystem::ShutDown() {
    simTimeEngine.observers.Clear();
    viewTimeEngine.UnregisterAll();
}

void GameLoopSubSystem::RegisterPhysicsTimeObserver(const Ref<ViewPhysicsTimeObserver>& observer) {
    viewTimeEngine.physTimeObservers.Add(observer);
}
void GameLoopSubSystem::UnregisterPhysicsTimeObserver(const Ref<ViewPhysicsTimeObserver>& observer) {
    viewTimeEngine.physTimeObservers.Remove(observer);
}
void GameLoopSubSystem::RegisterFrameTimeObserver(const Ref<ViewFrameTimeObserver>& observer) {
    viewTimeEngine.frameTimeObservers.Add(observer);
}
void GameLoopSubSystem::UnregisterFrameTimeObserver(const Ref<ViewFrameTimeObserver>& observer) {
    viewTimeEngine.frameTimeObservers.Remove(observer);
}
void GameLoopSubSystem::RegisterClockTimeObserver(const Ref<ClockTimeObserver>& observer, float tickSize) {
    viewTimeEngine.RegisterClockTimeObserver(observer, tickSize);
}
void GameLoopSubSystem::UnregisterClockTimeObserver(const Ref<ClockTimeObserver>& observer) {
    viewTimeEngine.UnregisterClockTimeObserver(observer);
}

Routine GameLoopSubSystem::Run() {
    for (;;) {
        Guard(LogLevel::Error, [this] {
            // The simulation goes first, so the views' observers see the state it has reached in
            // this pass.
            simTimeEngine.OnUpdate();
            viewTimeEngine.OnUpdate();
        });
        // One pass is not one simulation step: the engine works out from the clock how many steps
        // are due.
        co_yield PhysicsStep{};
    }
}

}
