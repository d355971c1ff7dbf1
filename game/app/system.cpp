#include "game/app/system.h"
#include "engine/core/log.h"
#include "game/app/service.h"

namespace app {

void DefaultSystem::AddSubSystem(const Ref<SubSystem>& subSystem) {
    NotNullReference::Check(subSystem, "SubSystem");
    subSystems.push_back(subSystem);
}
void DefaultSystem::StartUp() {
    for (auto& s : std::vector(subSystems)) s->StartUp();
}
void DefaultSystem::ShutDown() {
    for (auto& s : std::vector(subSystems)) s->ShutDown();
}
SubSystem* DefaultSystem::Find(const std::type_info& type) const {
    for (auto& s : subSystems)
        if (typeid(*s) == type) return s.Raw();
    Raise(ErrorKind::NullArgument, "Sub system of type '" + TypeName(type) + "' is not defined");
}

void GameLoopSubSytem::StartUp() { VORNCoroutiner::StartCoroutine(Run(), false); }
void GameLoopSubSytem::ShutDown() {
    simTimeEngine.observers.Clear();
    viewTimeEngine.UnregisterAll();
}
Routine GameLoopSubSytem::Run() {
    for (;;) {
        try {
            simTimeEngine.OnUpdate();
            viewTimeEngine.OnUpdate();
        } catch (const Error& error) {
            LogError("{}\n {}", error.Message(), error.Trace());
        } catch (const std::exception& error) {
            LogException(error);
        }
        co_yield PhysicsStep{};
    }
}

}
