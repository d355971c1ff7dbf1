#pragma once
#include "engine/core/callback.h"
#include "game/battle/input/input_parameters.h"
#include "game/battle/world/entity_system.h"

namespace battle {

// The one entry for all that characters are told to do, by buttons, minds, tutorials and replays alike:
//     input->CallBack(ActionType::JUMP, Make<JumpParameter>(id));
// A call only queues. Late in the step the requests are latched, and the action states find them in the next one.
class UniversalInputSystem : public EntitySystemWithTime {
public:
    void CallBack(ActionType actionType, const Ref<AbsInputParameter>& parameter);

    // Told the new frame number before the requests of a step run.
    void ListenOnEnterFrame(Callback<int> listener) { onEnterFrame.Add(std::move(listener)); }
    void ListenOnUpdate(Callback<float> listener) { onUpdate = std::move(listener); }  // replaces the one before
    int GetCurrentFrame() const { return frame; }

    void Process(float deltaTime) override;

    bool enable = true;        // else calls are dropped
    bool enableUpdate = true;  // else they wait

private:
    struct Request {
        Ref<Entity> entity;
        ActionType actionType;
        Ref<AbsInputParameter> absInputParameter;
        bool Execute(int frame) const;  // true: try again in the next step
    };
    std::vector<Request> requests, bufferedRequests;
    CallbackList<int> onEnterFrame;
    Callback<float> onUpdate;
    int frame = 0;
};

// Lets go of skills that are due, and drops a dash that no action state has taken up within two steps.
class CharacterInputSystem : public EntityProcessingSystemWithTime {
public:
    CharacterInputSystem();
    void Process(const Ref<Entity>& entity, float deltaTime) override;
};

}
