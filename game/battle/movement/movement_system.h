#pragma once
#include "game/battle/world/entity_system.h"

namespace battle {

class AbsRequest;
class MovementInfluenceByEnvironmentConfig;

// Moves every character, first thing in a step: picks a request, applies gravity, moves the model, notices landings.
class MovementSystem : public EntityProcessingSystemWithTime {
public:
    static constexpr float GROUND_VELOCITY_MAGIC_NUMBER = 0;  // the vertical velocity of a standing fighter

    explicit MovementSystem(bool subscribeSimTime = true);
    void SetMovementInfluenceByEnvironmentConfig(const Ref<MovementInfluenceByEnvironmentConfig>& config) {
        movementInfluenceByEnvironmentConfig = config;
    }
    void Process(const Ref<Entity>& entity, float deltaTime) override;

private:
    struct Mover;
    void ProcessMovingRequestQueue(const Mover& mover);
    void RunCurrentRequest(const Mover& mover, float deltaTime);
    void OnExitRequest(const Mover& mover, const AbsRequest& request);

    Ref<MovementInfluenceByEnvironmentConfig> movementInfluenceByEnvironmentConfig;
};

}
