/*
 * Gathers the long-lived parts of the application under one owner and offers one place to register
 * for the passing of time. A subsystem must be added before StartUp to be started with the others.
 * The game loop owns two engines, one counting whole milliseconds for the simulation and one
 * counting seconds for the views, and a routine runner keeps them going.
 */
#pragma once
#include "game/app/coroutiner.h"
#include "game/app/time_engines.h"

namespace app {

// A long-lived part of the application.
class SubSystem : public Object {
public:
    // Empty by default, so a subsystem overrides only the phase it needs.
    virtual void StartUp() {}
    virtual void ShutDown() {}
};

// The application's subsystems, started and shut down in the order in which they were added.
class DefaultSystem : public Object {
public:
    void AddSubSystem(const Ref<SubSystem>& subSystem);
    void StartUp();
    void ShutDown();
    template <class T>
    Ref<T> GetSubSystem() const {  // of exactly this type; raises
        // The cast is valid because Find returns only an object whose type is exactly T, and
        // raises instead of returning null.
        return Ref<T>(static_cast<T*>(Find(typeid(T))));
    }

private:
    SubSystem* Find(const std::type_info& type) const;
    std::vector<Ref<SubSystem>> subSystems;
};

// Forwards to static functions and holds no tasks itself, so pausing through one instance acts on
// the same coroutines as through any other.
class RoutineRunnerSubSystem : public SubSystem, public RoutineRunner {
public:
    std::shared_ptr<Task> StartCoroutine(Routine routine, bool canStopWhenClearScene = true) override;
    void StopCoroutine(const std::shared_ptr<Task>& task) override { VORNCoroutiner::StopCoroutine(task); }
    void PauseAllCoroutine() override { VORNCoroutiner::PauseAllCoroutine(); }
    void ResumeAllCoroutine() override { VORNCoroutiner::ResumeAllCoroutine(); }
};

// Drives the simulation and the clocks of the views, once for each physics step.
class GameLoopSubSystem : public SubSystem {
public:
    // At scale 1 this makes 50 steps for each second.
    static constexpr std::uint32_t SIM_TIME_PER_FRAME = 20;       // milliseconds
    // The longest slice a physics observer is told of at once.
    static constexpr float VIEW_PHYSICS_TIME_PER_FRAME = 0.033f;  // seconds

    explicit GameLoopSubSystem(Ref<RoutineRunner> routineRunner = Make<RoutineRunnerSubSystem>());
    void StartUp() override;
    void ShutDown() override;

    void RegisterSimTimeObserver(const Ref<SimTimeObserver>& observer) { simTimeEngine.observers.Add(observer); }
    void UnregisterSimTimeObserver(const Ref<SimTimeObserver>& observer) { simTimeEngine.observers.Remove(observer); }
    // Changes the length of a step: 0.5 turns 20 milliseconds into 10, and 0 pauses.
    void Scale(float scale) { simTimeEngine.ScaleTime(scale); }

    void RegisterPhysicsTimeObserver(const Ref<ViewPhysicsTimeObserver>& observer);
    void UnregisterPhysicsTimeObserver(const Ref<ViewPhysicsTimeObserver>& observer);
    void RegisterFrameTimeObserver(const Ref<ViewFrameTimeObserver>& observer);
    void UnregisterFrameTimeObserver(const Ref<ViewFrameTimeObserver>& observer);
    // The tick size is in seconds and must be above 0, since the engine divides by it and
    // subtracts it until less than a tick is left.
    void RegisterClockTimeObserver(const Ref<ClockTimeObserver>& observer, float tickSize);
    void UnregisterClockTimeObserver(const Ref<ClockTimeObserver>& observer);

private:
    Routine Run();
    Ref<RoutineRunner> routineRunner;
    // Both engines note the time when they are constructed, so what passes before StartUp counts
    // in the first update.
    SimTimeEngine simTimeEngine{SIM_TIME_PER_FRAME};
    ViewTimeEngine viewTimeEngine{VIEW_PHYSICS_TIME_PER_FRAME};
};
using GameLoop = GameLoopSubSystem;

}
