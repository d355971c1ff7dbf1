#pragma once
#include "engine/scene/context.h"
#include "game/app/build_config.h"
#include "game/app/signals.h"

namespace start {
using namespace app;
using namespace engine;

// Stands in the first scene and leads on to the title.
class GameInitController : public Component {
    RECORD(GameInitController, Component)
    static void Init(Callback<> finish);  // sets the game up at the first call; later ones finish at once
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

class EntryContextView : public ContextView {
    RECORD(EntryContextView, ContextView)
protected:
    void OnStart() override;
};

}
