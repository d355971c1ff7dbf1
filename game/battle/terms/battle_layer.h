#pragma once

namespace battle {

// The layers in which the systems of a battle run.
struct BattleLayer {
    static constexpr int movement = 1, minds = 2, actions = 4, damage = 5, status = 6, stages = 9, deaths = 10,
                         inputRequests = 11, characterInput = 12, challengeLevelUp = 17, stageEffects = 18,
                         navigation = 19, camera = 20, indicators = 21, gizmos = 100;
};

}
