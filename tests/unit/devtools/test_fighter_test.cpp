/*
 * Drives the test fighter's animation, events and movement by hand, without a battle around them.
 * Time passes only through Update, and each callback made by Tell adds its word to told, so one
 * string shows both what was reported and in which order.
 */
#include "game/devtools/harness/test_fighter.h"
#include "tests/unit/stage.h"

namespace devtools {
namespace {

using battle::AnimationMoment;

struct FighterWithoutBattle : Stage {
    std::string told;
    Callback<> Tell(const char* word) {
        return [this, word] { told += word; };
    }
};

TEST_F(FighterWithoutBattle, AClipTellsItsMomentsInOrderAndOnce) {
    auto animation = Make<TestAnimation>();
    animation->ListenTo(AnimationMoment::ComboAttack1DamageDealingFrame, Tell("hit "));
    animation->ListenTo(AnimationMoment::ComboAttack1ActiveFrameEnd, Tell("over "));
    animation->ListenTo(AnimationMoment::ComboAttack1AnimationEnd, Tell("end "));
    animation->PlayComboAttack1();
    animation->Update(0.3f);
    // After 0.4 seconds only the hit is due, and this second Update must not tell it again.
    animation->Update(0.1f);
    EXPECT_EQ(told, "hit ");
    animation->Update(0.8f);
    animation->Update(0.8f);
    EXPECT_EQ(told, "hit over end ");
}

TEST_F(FighterWithoutBattle, WhoListensLateLearnsThatHeIsThere) {
    auto animation = Make<TestAnimation>();
    // The spawn is over before anybody listens. The late listener must still be told, with the
    // next Update.
    animation->Update(1);
    animation->ListenTo(AnimationMoment::SpawnAnimationEnd, Tell("here "));
    animation->Update(0.1f);
    EXPECT_EQ(told, "here ");
}

TEST_F(FighterWithoutBattle, AJumpGoesOnAfterADashInTheAir) {
    auto event = Make<TestEvent>();
    auto movement = Make<TestMovement>(event);
    event->ListenToDashEnd(Tell("dashed "));
    event->ListenToFallEnd(Tell("landed "));
    movement->Jump();
    movement->Update(0.9f);
    // The dash holds the jump up. After 0.9 seconds of it nothing is over, after 1.1 the dash has
    // ended but he still falls, and 0.8 later he lands.
    movement->Dash();
    movement->Update(0.9f);
    EXPECT_TRUE(movement->IsInTheAir());
    EXPECT_EQ(told, "");
    movement->Update(0.2f);
    EXPECT_EQ(told, "dashed ");
    movement->Update(0.8f);
    EXPECT_EQ(told, "dashed landed ");
    EXPECT_FALSE(movement->IsInTheAir());
}

}
}
