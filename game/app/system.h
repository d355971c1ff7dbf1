#pragma once
#include "game/app/coroutiner.h"
#include "game/app/time_engines.h"

namespace app {

// A long-lived part of the application.
class SubSystem : public Object {
public:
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
    Ref<T> GetSubSystem() const {
        return Ref<T>(static_cast<T*>(Find(typeid(T))));
    }  // of exactly this type; raises
private:
    SubSystem* Find(const std::type_info& type) const;
    std::vector<Ref<SubSystem>> subSystems;
};

// Drives the simulation and the clocks of the views, once for each physics step.
class GameLoopSubSytem : public SubSystem {
public:
    static constexpr std::uint32_t SIM_TIME_PER_FRAME = 20;       // milliseconds
    static constexpr float VIEW_PHYSICS_TIME_PER_FRAME = 0.033f;  // seconds

    void StartUp() override;
    void ShutDown() override;
    void RegisterSimTimeObserver(const Ref<SimTimeObserver>& observer) { simTimeEngine.observers.Add(observer); }
    void UnregisterSimTimeObserver(const Ref<SimTimeObserver>& observer) { simTimeEngine.observers.Remove(observer); }
    void Scale(float scale) { simTimeEngine.ScaleTime(scale); }
    ViewTimeEngine& View() { return viewTimeEngine; }

private:
    Routine Run();
    SimTimeEngine simTimeEngine{SIM_TIME_PER_FRAME};
    ViewTimeEngine viewTimeEngine{VIEW_PHYSICS_TIME_PER_FRAME};
};

}
