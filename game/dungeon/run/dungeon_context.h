#pragma once
#include "engine/scene/context.h"

namespace battle {
class DungeonSignalManager;
class IBattleModeLogic;
}

namespace dungeon {
using namespace engine;
using namespace battle;

// The application's signal that enters a battle.
class LoadDungeonSignal : public Signal<Ref<IBattleModeLogic>> {};

// Enters commands and mediators into the context of every run, as app::Feature does for the application:
//     static const dungeon::Bindings results("results", BindResults);
class Bindings {
public:
    using Binder = void (*)(Context&);
    Bindings(std::string_view name, Binder bind);
    static void BindAll(Context& context);  // in the order of their names
};

struct DungeonInjectionName {
    static constexpr const char* PREFIX = "Dungeon";
    static constexpr const char* DUNGEON_DEFAULT_SYSTEM = "DungeonDefaultSystem";
    static constexpr const char* DUNGEON_GAME_OBJECT_SPAWNER = "DungeonDungeonGameObjectSpawner";
    static constexpr const char* SKILL_MONSTER_SPAWNER = "DungeonSkillMonsterSpawner";
};

// The bindings of one run: the shared ones, then those of its mode. Launching it starts the mode's set-up.
class DungeonContext : public Context {
protected:
    void MapBindings() override;
    void Launch() override;
    void RemoveContext() override;
};

// On the root of the scene "Dungeon". The run ends with it.
class DungeonContextView : public ContextView {
    RECORD(DungeonContextView, ContextView)
protected:
    void OnStart() override;
};

class RunAbandonedSignal : public Signal<> {};  // of the application

// For a run that can't go on: logs why, holds the battle, and tells the player, who is led to the main screen.
void AbandonRun(const std::string& reason);
void OrAbandonRun(FunctionRef<void()> work);  // does so when the work raises

// Puts what every battle begins with on the blackboard.
void PublishRunManagers(const Ref<DungeonSignalManager>& signals);

}
