/*
 * Runs one hero's skills from their loaded configs and checks movement speed, time scale,
 * projectiles and copies of effects, mostly around interrupts. Learn must come before Cast,
 * because it gives the fighter the skill and sets the id that Cast receives. Tests that count
 * copies or follow swords also preload the effects first. After that each test advances time to a
 * chosen moment, reads the state, and often interrupts and reads again.
 */
#include "game/app/signals.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/core/projectile.h"
#include "game/ui_services/scene_loader.h"
#include "tests/unit/fighters/drill_ground.h"

namespace battle {
namespace {

// The shipped skills, without sounds, camera and the effects of their frames.
struct GuardianSkills : DrillGround {
    GuardianSkills() {
        auto eye = world->CreateEntity();
        eye->MakeComponent<CameraComponent>();
        DungeonService::SetEntry(DungeonBlackBoardName::ENTITY_CAMERA, eye);
    }
    ~GuardianSkills() override { Assets::Forget(); }

    // Works on a clone, so that the new animation name and the erased frames don't change the
    // loaded asset. Only damage frames survive.
    void Learn(int number) {
        id = fmt::format("1_1_{}", number);
        auto config = SkillOn(Assets::Load<GameObject>("Skills/guardian"), id)->Clone();
        config->animationName = "Attack1";
        std::erase_if(config->eventFrameConfigs, [](auto& frame) { return frame->eventType != EventType::Damage; });
        HeroWith({config});
    }

    // Counts scene roots by name, whatever effect they hold, and passes over null roots.
    static int CopiesInTheAir() {
        return int(
            std::ranges::count_if(Scenes::Roots(), [](auto& root) { return root && root->name == "vfxContainer"; }));
    }

    std::string id;
};

TEST_F(GuardianSkills, TheWheelGathersSpeedLosesItAndGivesItBack) {
    Learn(1005);
    auto movement = fighter->GetComponent<MovementComponent>();
    const float usual = movement->RunSpeed();
    auto skill = Cast(id);
    // Runs the skill forward to a moment and returns the speed as a share of the usual one. Time
    // can't go back, so the calls must ask for rising seconds. The 0.001 keeps a rounding error in
    // the elapsed time from costing an extra step.
    auto shareAt = [&](float seconds) {
        while (skill->Elapsed() < seconds - 0.001f) Drill(1);
        return movement->RunSpeed() / usual;
    };
    EXPECT_EQ(shareAt(0.1f), 0);
    EXPECT_NEAR(shareAt(0.36f), 0.53f, 0.02f);
    EXPECT_GT(shareAt(1), 0.9f);
    EXPECT_TRUE(skill->IsJumpable());
    EXPECT_NEAR(shareAt(1.68f), 0.4f, 0.02f);
    EXPECT_FALSE(skill->IsJumpable());
    // The speed is at about 0.4 of the usual here, so the interrupt itself has to restore the full
    // value.
    Character()->InterruptChannelingSkill();
    EXPECT_FLOAT_EQ(movement->RunSpeed(), usual);
}

TEST_F(GuardianSkills, AnInterruptTakesTheFanOfSwordsAway) {
    Preload({"Effects/Guardian/StoneEdge"});
    Learn(1003);
    Cast(id);
    Tick(16);
    EXPECT_EQ(CopiesInTheAir(), 7);
    Character()->InterruptChannelingSkill();
    Tick();
    EXPECT_EQ(CopiesInTheAir(), 0);
}

TEST_F(GuardianSkills, TheEarthsplitterHoldsThePictureOnlyIfItsLastBlowHits) {
    // Connects the signal to the time scale, so that a slowdown requested through it becomes
    // visible in Time::scale.
    app::SignalManager::Get<ui_services::ScaleGameTimeSignal>()->Add(&ui_services::GameTimeScale::Set);
    Learn(1003);
    // The miss has to come first, because the foe placed for the second pass would be there to be
    // hit.
    for (bool isHit : {false, true}) {
        if (isHit) Foe(3);
        auto skill = Cast(id);
        while (skill->Elapsed() < 0.75f) Drill(1);
        EXPECT_EQ(Time::scale, 1) << "the lighter blows before it";
        while (skill->Elapsed() < 0.85f) Drill(1);
        EXPECT_EQ(Time::scale, isHit ? 0.05f : 1);
        Run(0.2);  // until it is over
        Drill(100);
    }
}

TEST_F(GuardianSkills, TheFlyingBladesEndTheirFlightAfterAnInterrupt) {
    Preload({"Effects/Guardian/StormEdge"});
    Learn(1006);
    Cast(id);
    Tick(12);
    Character()->InterruptChannelingSkill();
    Tick(5);
    // Unlike the fan of swords, these copies outlast the interrupt and are gone only after further
    // ticks.
    EXPECT_EQ(CopiesInTheAir(), 5);
    Tick(30);
    EXPECT_EQ(CopiesInTheAir(), 0);
}

TEST_F(GuardianSkills, AWaveOfSwordsHangsInPairsAndThenStaysInTheGround) {
    Preload({"Effects/Guardian/Sword", "Effects/Guardian/SwordGoes"});
    Learn(1007);
    auto skill = Cast(id);
    Tick(35);
    // A copy of the list, so the same nine swords can be checked again later, whatever the skill
    // does with its own.
    const Projectiles wave = skill->LiveProjectiles();
    ASSERT_EQ(wave.size(), 9u);
    std::vector<float> places;
    for (auto& sword : wave) {
        places.push_back(sword->Position().x);
        EXPECT_GT(sword->Position().y, 2.9f);
    }
    std::ranges::sort(places);
    // Sorting removes the order of appearance. The places are 1.6 apart around zero: index 0 gives
    // -6.4, index 4 gives 0 and index 8 gives 6.4.
    for (int i = 0; i < 9; ++i) EXPECT_NEAR(places[std::size_t(i)], 1.6f * float(i - 4), 0.001f);
    Tick(32);
    for (auto& sword : wave) EXPECT_NEAR(sword->Position().y, 0, 0.001f);
}

}
}
