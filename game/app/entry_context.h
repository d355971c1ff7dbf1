#pragma once
#include "engine/context.h"

namespace app {
using namespace engine;

// The settings of this build.
class BuildConfig : public Object { RECORD(BuildConfig)
    FIELD(bool, isBuildDev) = false;                             // begins in the developers' scene
    FIELD(std::string, countryServiceAddress);                   // without these two the device's clock serves
    FIELD(std::string, timeServiceAddress);
    FIELD(std::string, timeServiceKey);
};

// Any signal of the application by its class, for code that nothing injects:
//     SignalManager::Get<ShowErrorPopupSignal>()->Dispatch({text, LocalizationText::BTN_CLOSE});
struct SignalManager {
    template <class S> static Ref<S> Get() { return Context::Root()->injectionBinder->Get<S>(); }
};

// Stands in the first scene and leads on to the title.
class GameInitController : public Component { RECORD(GameInitController, Component)
    static void Init(Callback<> finish);                         // sets the game up once; whoever comes later goes on at once
    static void FinishInit();
protected:
    void OnCreate() override;
private:
    static inline Callback<> onInitFinish;
    static inline bool hasInit = false;
    friend class EntryContext;
};

// The application's own bindings, and those of every feature. It begins with the first command and ends with the game.
class EntryContext : public Context {
protected:
    void MapBindings() override;
    void Launch() override;
    void RemoveContext() override;
};

class EntryContextView : public ContextView { RECORD(EntryContextView, ContextView)
protected:
    void OnStart() override;
};

}
