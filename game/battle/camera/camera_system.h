#pragma once
#include "game/battle/world/entity_system.h"

namespace battle {

// Gives the camera to the control that may have it and moves it on, once in a step, after all fighters have moved.
class CameraSystem : public EntityProcessingSystemWithTime {
public:
    CameraSystem();
    void Process(const Ref<Entity>& entity, float deltaTime) override;
};

}
