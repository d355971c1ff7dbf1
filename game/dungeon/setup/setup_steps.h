#pragma once
#include "engine/core/signal.h"

namespace battle {
class CameraComponent;
}
namespace engine {
class GameObject;
}

// The steps that the set-ups of all modes share, in the order in which they run. Each finds what those before it have
// put on the blackboard.
namespace dungeon {
using namespace engine;
using namespace battle;

// A step that holds the set-up while it loads. Whatever fails in it, or in the steps after it, ends the run.
class LoadingStep : public Command {
public:
    void Execute() final;

protected:
    virtual void Begin() = 0;
    // The run is abandoned without it.
    void Need(const std::string& path, Callback<Ref<GameObject>> use);
    void Want(const std::string& path, Callback<Ref<GameObject>> use = {});  // the run can do without it
    virtual void OnLoaded() { Finish(); }        // after Begin, when all it has asked for has answered
    virtual void Try(FunctionRef<void()> work);  // a step without which the run can go on only logs what escapes
    void Finish();

private:
    void CountDown();
    int stack = 1;  // loads under way, and one for Begin
    bool failed = false;
};

// Camera, terrain, layout, colliders, stage bounds and movement influence, into the DungeonConfigCacheData.
class InitBattleEnvironmentCmd : public LoadingStep {
    void Begin() override;
};

class InitEntityWorldCmd : public Command {
public:
    void Execute() override;
};

class InitEntityTemplateCmd : public Command {
public:
    void Execute() override;
};

// From here on Configs::DungeonConfig can be injected.
class InitBattleFieldSystemCmd : public Command {
public:
    void Execute() override;
};

class InitMonsterPoolCommand : public Command {
public:
    void Execute() override;
};

class InitEffectPoolCommand : public LoadingStep {
    void Begin() override;
    void OnLoaded() override;
};

class InitBattleInterfaceCmd : public Command {
public:
    void Execute() override;
};

class InitBoostItemCmd : public Command {
public:
    void Execute() override;
};

class InitBattleCameraCmd : public Command {
public:
    void Execute() override;

protected:
    virtual Ref<CameraComponent> MakeCamera();
};

class InitPetButtonSkillCmd : public Command {
public:
    void Execute() override {}
};

class SetMainCameraTargetCmd : public Command {
public:
    void Execute() override;
};

}
