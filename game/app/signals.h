#pragma once
#include "engine/scene/context.h"

namespace app {
using namespace engine;

// Any signal of the application by its class, for code that nothing injects:
//     SignalManager::Get<ShowErrorPopupSignal>()->Dispatch({text, LocalizationText::BTN_CLOSE});
struct SignalManager {
    template <class S>
    static Ref<S> Get() {
        return Context::Root()->injectionBinder->Get<S>();
    }
};

// The steps of the application itself. What a feature tells stands in that feature's folder.
class LoadTitleSceneSignal : public Signal<> {};

}
