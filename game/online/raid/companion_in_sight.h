#pragma once
#include "game/battle/world/entity.h"

namespace online {

// Both heroes of a raid look for the same place before its boss. A companion whom the player's hero or his wings would
// hide is seen before or behind them. Only the picture shows it; the battle has him where he was.
class CompanionInSight : public engine::Component {
    RECORD(CompanionInSight, engine::Component)
    static void Watch(const engine::Ref<battle::Entity>& companion);

protected:
    void OnFrame() override;

private:
    float WantedAside(float place, const engine::Ref<battle::Entity>& hero);
    engine::Ref<battle::Entity> companion;
    bool isBehind = false;
};

}
