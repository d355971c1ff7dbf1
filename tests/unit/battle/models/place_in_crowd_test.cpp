/*
 * Starts six fighters in one place and checks that PlaceInCrowd has drawn every pair apart through
 * the aside offset of SmoothMotion.
 */
#include "game/battle/models/place_in_crowd.h"
#include "tests/unit/stage.h"

namespace battle {
namespace {

struct Crowd : Stage {};

TEST_F(Crowd, WhoeverStandInOnePlaceAreShownInThreeRowsAndBesideOneAnother) {
    std::vector<Ref<SmoothMotion>> crowd;
    for (int i = 0; i < 6; ++i) {
        auto fighter = GameObject::New("Fighter");
        crowd.push_back(fighter->Add<SmoothMotion>());
        fighter->Add<PlaceInCrowd>();
    }
    Run(2);
    for (auto& one : crowd)
        for (auto& other : crowd) {
            if (one == other) continue;
            // More than 0.7 sideways or 0.1 in height is enough, so two fighters may share a row
            // or a column.
            const Vector3 apart = one->aside - other->aside;
            EXPECT_TRUE(std::abs(apart.x) > 0.7f || std::abs(apart.y) > 0.1f) << apart.x << " " << apart.y;
        }
}

}
}
