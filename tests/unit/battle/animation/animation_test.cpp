/*
 * Checks when the animations of a fighter report their moments and how speeds, pauses and changes
 * of model work together. The fixture puts a CharacterAnimation on a puppet, and listeners write
 * words into story, which the tests compare as a whole. There are two clocks: Update feeds the
 * animation steps of 0.02 s and counts them, while Run moves the stage's time and leaves the count
 * alone.
 */
#include "game/battle/animation/character_animation.h"
#include "game/battle/animation/skeletal_animation.h"
#include "tests/unit/battle/animation/puppet.h"
#include "tests/unit/stage.h"

namespace battle {
namespace {

using enum AnimationMoment;

struct Animating : Stage {
    // The step is added when the moment comes, not when the listener is set. Under Run alone it
    // stays 0, as in "up0 ".
    void Hear(const Ref<Animation>& animation, AnimationMoment moment, std::string word) {
        animation->ListenTo(moment, [this, word] { story += word + std::to_string(step) + " "; });
    }
    void Update(int count) {
        for (int i = 0; i < count; ++i) {
            ++step;
            keyframes->Update(0.02f);
        }
    }
    Ref<ClipPlayer> player = NewPuppet<ClipPlayer>();
    // Built from player, which therefore has to be declared before it.
    Ref<CharacterAnimation> keyframes = Make<CharacterAnimation>(player, AnimationScales{{"Attack1", 2}});
    std::string story;
    int step = 0;
};

TEST_F(Animating, MomentsComeOnTimeEvenAfterAnInterruption) {
    Hear(keyframes, ComboAttack4DamageDealingFrame, "hit");
    Hear(keyframes, ComboAttack4AnimationEnd, "end");
    Hear(keyframes, ComboAttack4ActiveFrameEnd, "active");
    Hear(keyframes, BeHitAnimationEnd, "hurt");
    // Interrupts the attack from within its own hit, at step 25 or 0.5 s. The attack's later
    // moments must still come at their time, step 57 or 1.14 s.
    keyframes->ListenTo(ComboAttack4DamageDealingFrame, [&] { keyframes->PlayBeHit(); });
    keyframes->PlayComboAttack4();
    Update(80);
    EXPECT_EQ(story, "hit25 hurt33 active57 end57 ");
}

TEST_F(Animating, TheSpawnEndsByTheGamesClock) {
    Hear(keyframes, SpawnAnimationEnd, "up");
    keyframes->PlaySpawn();
    Run(1.18);
    EXPECT_EQ(story, "");
    Run(0.04);
    EXPECT_EQ(story, "up0 ");
}

TEST_F(Animating, LentSpeedOutlastsWhateverElseSetsOneAndSwapsScaleOnlyOnce) {
    auto attack = player->Find("Attack1");
    keyframes->AdjustAnimationSpeed("Attack1", 0.5f);
    keyframes->AdjustAnimationSpeed("Attack1", 0.5f);
    // The two loans add up before they are scaled: 2 * (1 + 0.5 + 0.5) = 4.
    EXPECT_EQ(attack->speed, 4);
    keyframes->PlayComboAttack1();
    keyframes->Freeze(3);
    // The 3 given to Freeze are not steps of Update: after four of these it still holds.
    Update(4);
    EXPECT_EQ(keyframes->GetTimeScale(), 0);
    Update(2);
    EXPECT_EQ(attack->speed, 4);
    keyframes->AdjustAllAnimationSpeed(1);
    // The loan had raised 2 to 4, and these 2 stay on top of the newly set 1.
    EXPECT_EQ(attack->speed, 3);

    auto other = NewPuppet<ClipPlayer>();
    // A second round would show a scale applied twice, such as 9 for Run.
    for (int round = 0; round < 2; ++round) {
        keyframes->SwitchTo(other, {{"Run", 3}});
        EXPECT_EQ(other->Find("Run")->speed, 3);
        // The other model has no scale for this clip, so the loan alone makes it 1 * (1 + 1) = 2.
        EXPECT_EQ(other->Find("Attack1")->speed, 2);
        keyframes->GoBackToOriginalAnimation();
        EXPECT_EQ(attack->speed, 4);
    }
    keyframes->AdjustAnimationSpeed("Attack1", -1);
    EXPECT_EQ(attack->speed, 2);
    EXPECT_THROW(keyframes->SwitchTo(other, {{"Waltz", 1}}), Error);
}

TEST_F(Animating, APauseGoesOverToTheNextModel) {
    auto other = NewPuppet<ClipPlayer>();
    keyframes->PauseAnimation();
    keyframes->SwitchTo(other, {});
    // The model left behind must not stay paused; the pause moves on to the one now shown.
    EXPECT_TRUE(player->Enabled());
    EXPECT_FALSE(other->Enabled());
    keyframes->UnpauseAnimation();
    EXPECT_TRUE(other->Enabled());
}

TEST_F(Animating, AQueuedLoopThawsAndGivesWayToIdle) {
    keyframes->PlaySkill1();
    keyframes->QueueAnimation("Fall_Loop");
    Run(1.2);
    keyframes->Freeze(0);
    Update(1);
    EXPECT_EQ(keyframes->GetTimeScale(), 1);
    keyframes->PlayIdle();
    Run(0.3);
    // Idle stands alone, so nothing of the loop is still being blended in.
    EXPECT_EQ(keyframes->CurrentAnimationNames(), std::vector<std::string>{"Idle"});
}

TEST_F(Animating, ASkeletonEndsWithItsClipsAndReportsOnlyWhatWasPlayed) {
    auto skeleton = NewPuppet<SkeletalPlayer>();
    auto boss = Make<SkeletalAnimation>(skeleton, AnimationScales{{"Skill1", 1.25f}});
    boss->Listen([&](std::string name) { story += "+" + name; }, [&](std::string name) { story += "-" + name; });
    Hear(boss, ComboAttack1AnimationEnd, "!");
    boss->PlayComboAttack1();
    boss->PlayIdle();
    Run(3);
    // The moment of the end comes before the callback for the finished clip. The Idle that follows
    // is reported by neither callback.
    EXPECT_EQ(story, "+Attack1!0 -Attack1");
    EXPECT_EQ(boss->CurrentAnimationName(), "Idle");

    boss->AdjustAnimationSpeed("Skill1", 0.1f);
    boss->PlaySkill1();
    boss->PauseAnimation();
    boss->PlayIdle();
    // Here the loan is added to the scale, 1.25 + 0.1, and not multiplied as with keyframes. Idle
    // was asked for during the pause, so Skill1 and its speed remain.
    EXPECT_FLOAT_EQ(boss->GetTimeScale(), 1.35f);
    boss->PlaySkill2();
    EXPECT_EQ(boss->CurrentAnimationName(), "Skill1");
    // What a skeleton has no clip or moment for is refused even while it is paused.
    EXPECT_THROW(boss->PlayDash(), Error);
    EXPECT_THROW(boss->ListenTo(DashBrakeBegin, {}), Error);
}

TEST_F(Animating, AFigureDrawnFlippedKeepsItsFacing) {
    for (bool drawnFlipped : {false, true}) {
        auto skeleton = NewPuppet<SkeletalPlayer>();
        // Has to bear the name listed in targets, or the clips would not move it.
        auto bone = GameObject::New("root", skeleton->gameObject);
        skeleton->clips->targets = {"root"};
        skeleton->drawnFlipped = drawnFlipped;
        Make<SkeletalAnimation>(skeleton)->PlayRun();
        Frame();
        EXPECT_EQ(bone->LocalScale().x, drawnFlipped ? 1 : -1);
    }
}

}
}
