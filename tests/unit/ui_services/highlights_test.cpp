/*
 * Drives a light effect around a 200 by 100 frame and checks where its lights are at given times
 * and when they go out.
 */
#include "game/ui_services/highlights.h"
#include "tests/unit/stage.h"

namespace ui_services {
namespace {

struct Highlights : Stage {
    void Start(int lights, bool loop) {
        auto frame = Box(panel, {300, 50}, 200, 100)->gameObject;
        effect = Utils::SpawnParticleRunAroundFx(frame);
        effect->Setup(frame, 1, lights, loop);
        effect->Play();
    }
    Ref<GameObject> Light(const std::string& name) const { return effect->gameObject->Find(name + "/Light"); }
    Ref<ParticleRunAroundFx> effect;
};

TEST_F(Highlights, OneLightRunsRoundOnceAtAnEvenPace) {
    Start(1, false);
    Run(0.52);
    // The frame spans x 200 to 400 and y 0 to 100. From here to the next check is 150 units in
    // 0.76 s, about 200 a second.
    EXPECT_LT(Distance(Light("First")->Position(), {300, 100}), 12);
    EXPECT_FALSE(Light("Second")->Active());
    Run(0.76);
    EXPECT_LT(Distance(Light("First")->Position(), {400, 50}), 12);
    Run(2);
    EXPECT_FALSE(Light("First")->Active());
}

TEST_F(Highlights, ALoopRunsUntilItIsStoppedEvenBeforeItsFirstFrame) {
    Start(5, true);
    Run(4);
    EXPECT_TRUE(Light("Second")->Active());
    effect->Play();
    effect->Stop();
    Run(0.1);
    EXPECT_FALSE(Light("Second")->Active());
}

}
}
