#include "game/dungeon/controls/hero_input.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/input/input_mapping.h"
#include "game/battle/input/input_system.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/status/character_events.h"
#include "game/battle/world/entity_world.h"
#include "tests/unit/fighters/fighters.h"

namespace dungeon {
namespace {

using namespace battle;

struct HeroControls : Fighters {
    explicit HeroControls(int groupId = 1, std::vector<int> skills = {1001, 1003}) {
        DungeonService::SetEntry(DungeonBlackBoardName::INPUT_MAPPING_DATA, Make<InputMappingDataManager>());
        controls->Connect();
        controls->target = Hero(HeroArgs(groupId, 1, std::move(skills)));
    }
    float X() const { return fighter->GetComponent<CharacterMediatorComponent>()->Position().x; }
    float WayIn(int steps) {
        float from = X();
        Tick(steps);
        return X() - from;
    }
    void TapAttack() {
        controls->Attack();
        controls->AttackRelease();
    }
    void BeginSecondAirBlow(float height) {
        controls->Jump();
        Tick(10);
        fighter->GetComponent<CharacterMediatorComponent>()->Move({0, height, 0});
        for (auto* blow : {"JumpAttack1", "JumpAttack2"}) {
            TapAttack();
            WaitFor(blow);
        }
    }
    // The hero casts his first skill, and has it again.
    int StepsUntilReady() {
        const auto& skill = fighter->GetComponent<SkillComponent>()->equippedSkills->GetActive(1).skillId;
        int steps = 0;
        controls->CastSkill(0);
        for (; steps < 10 || !Character()->IsSkillCastable(skill); ++steps) Tick();
        return steps;
    }
    // Of one who runs to the right and turns so many steps after the press.
    float DashAndTurn(int steps, bool isInTheAir) {
        controls->Steer({1, 0});
        Tick(10);
        if (isInTheAir) controls->Jump();
        Tick(10);
        controls->Dash();
        Tick(steps);
        controls->Steer({-1, 0});
        Tick(4);
        const float way = WayIn(10);
        controls->EndSteering();
        Tick(60);
        return way;
    }

    Ref<HeroInput> controls = Make<HeroInput>();
};

TEST_F(HeroControls, OneReportOfTheStickKeepsHimRunningHoweverSlowThePicturesAre) {
    controls->Steer({0.8f, 0.1f});
    Tick(5);
    for (int step = 0; step < 20; ++step) EXPECT_GT(WayIn(1), 0) << step;
    controls->EndSteering();
    Tick(10);
    EXPECT_EQ(State(), "Idle");
}

TEST_F(HeroControls, OnlyAClearMoveOfTheThumbTurnsHim) {
    for (auto [x, way] : {std::pair{-0.2f, 0}, {0.2f, 0}, {0.8f, 1}, {-0.2f, 1}, {-0.4f, -1}, {0.2f, -1}}) {
        controls->Steer({x, 0.1f});
        Tick(6);
        float moved = WayIn(2);
        EXPECT_EQ((moved > 0) - (moved < 0), way) << x;
    }
}

TEST_F(HeroControls, HeStandsWhileTheThumbRestsInTheMiddle) {
    auto wayWith = [&](float x, float y = 0) {
        for (int step = 0; step < 10; ++step) {
            controls->Steer({x, y});
            Tick();
        }
        return WayIn(2);
    };
    EXPECT_GT(wayWith(1), 0);
    EXPECT_GT(wayWith(0.1f, 1), 0) << "at the rim";
    EXPECT_EQ(wayWith(-0.1f, 0.4f), 0);
    EXPECT_GT(wayWith(0.4f), 0);
    EXPECT_LT(wayWith(-0.4f), 0);
}

TEST_F(HeroControls, ATapAtTheStickTurnsHimHoweverShortItIs) {
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    for (auto [way, steps] : {std::pair{-1, 0}, {1, 1}, {-1, 2}, {1, 3}}) {
        controls->Steer({0.8f * float(way), 0});
        Tick(steps);
        controls->EndSteering();
        Tick(10);
        EXPECT_EQ(int(body->GetDirection()), way) << steps;
        EXPECT_EQ(State(), "Idle");
    }
}

TEST_F(HeroControls, TheStickTurnsNobodyBackOnceItIsLetGo) {
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    controls->Steer({1, 0});
    Tick(5);
    controls->EndSteering();
    Tick(5);
    body->UpdateDirection(Direction::Left);
    Tick(10);
    EXPECT_EQ(body->GetDirection(), Direction::Left);
}

TEST_F(HeroControls, HeTurnsAsSoonAsHeCanAndThenDoesWhatWasPressedWithIt) {
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    int wayOfCast = 0;
    DungeonService::Observer()->ListenOnCastSkill([&](int, std::string) { wayOfCast = int(body->GetDirection()); });
    const std::function<void()> hindrances[] = {[] {}, [&] { Stun(16 * Time::step); }, [&] { controls->CastSkill(0); }};
    const std::function<void()> presses[] = {
        {}, [&] { controls->Dash(); }, [&] { controls->CastSkill(1); }, [&] { controls->Attack(); }};
    for (auto& hinder : hindrances)
        for (auto& press : presses)
            for (bool isTapped : {true, false}) {
                const int way = -int(body->GetDirection());
                hinder();
                Tick(8);
                wayOfCast = 0;
                controls->Steer({0.8f * float(way), 0});
                if (isTapped) controls->EndSteering();
                if (press) press();
                Tick(32);
                EXPECT_EQ(int(body->GetDirection()), way);
                EXPECT_EQ(wayOfCast, press ? way : 0);
                controls->AttackRelease();
                controls->EndSteering();
                Tick(500);  // until he has his skills again
                EXPECT_EQ(State(), "Idle");
            }
}

TEST_F(HeroControls, WhoIsToldToTurnWhileHeLiesStunnedStrikesTheOtherWay) {
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    Stun(60 * Time::step);
    controls->Steer({-0.8f, 0});
    controls->EndSteering();
    Tick(50);
    TapAttack();
    WaitFor("ComboAttack2");
    EXPECT_EQ(body->GetDirection(), Direction::Left);
}

TEST_F(HeroControls, ATapAtTheStickTurnsWhoRanIntoHisBlowsAtOnce) {
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    for (int into = 1; into < 45; into += 4) {
        const int way = -int(body->GetDirection());
        controls->Steer({-0.8f * float(way), 0});
        Tick(5);
        controls->Attack();
        Tick(3);
        controls->EndSteering();
        Tick(into);
        controls->Steer({0.8f * float(way), 0});
        Tick(3);
        controls->EndSteering();
        Tick(5);
        EXPECT_EQ(int(body->GetDirection()), way) << into;
        controls->AttackRelease();
        Tick(100);
    }
}

TEST_F(HeroControls, TheStickFreesHimFromTheAttackThatAutoPlayHolds) {
    const auto hero = fighter;
    const auto input = hero->GetComponent<CharacterInputComponent>()->characterInput;
    Monster();
    hero->GetComponent<NewMonsterAIComponent>()->SetEnable(true);
    for (int step = 0; step < 500 && !input->IsInputAttack(); ++step) Tick();
    ASSERT_TRUE(input->IsInputAttack());
    controls->Steer({-0.8f, 0.1f});
    Tick(3);
    EXPECT_FALSE(input->IsInputAttack());
}

TEST_F(HeroControls, TheStickSuspendsAutoPlayWhichThenGoesOnAsThePlayerLastChose) {
    const auto mind = fighter->GetComponent<NewMonsterAIComponent>();
    for (auto [before, meanwhile] : {std::pair{true, true}, {true, false}, {false, true}, {false, false}}) {
        mind->SetEnable(before);
        controls->Steer({0.8f, 0.1f});
        mind->SetEnable(meanwhile);
        EXPECT_FALSE(mind->Enable());
        controls->EndSteering();
        EXPECT_EQ(mind->Enable(), meanwhile);
    }
}

TEST_F(HeroControls, EachTapIsOneBlowHoweverQuickItIs) {
    for (int held : {0, 3, 10})
        for (std::size_t taps : {1, 2, 3}) {
            casts.clear();
            for (std::size_t tap = 0; tap < taps; ++tap) {
                controls->Attack();
                Tick(held);
                controls->AttackRelease();
                Tick(10 - held);
            }
            Tick(150);
            EXPECT_EQ(casts.size(), taps) << held;
            EXPECT_EQ(State(), "Idle");
        }
}

TEST_F(HeroControls, ASecondTapWaitsForTheEndOfTheDashAttack) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    controls->Dash();
    Tick(10);
    for (int tap = 0; tap < 2; ++tap) {
        TapAttack();
        Tick(5);
    }
    Tick(150);
    const std::vector wanted{skills.GetDash().skillId, skills.GetDashAtk().skillId, skills.GetCombo(1).skillId};
    EXPECT_EQ(casts, wanted);
}

TEST_F(HeroControls, ADashOutOfTheDashAttackWaitsForItsEnd) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    for (int into : {4, 8, 15}) {
        casts.clear();
        controls->Dash();
        Tick(6);
        TapAttack();
        Tick(into);
        controls->Dash();
        Tick(100);
        const std::vector wanted{skills.GetDash().skillId, skills.GetDashAtk().skillId, skills.GetDash().skillId};
        EXPECT_EQ(casts, wanted) << into;
    }
}

TEST_F(HeroControls, WhoIsStunnedInHisDashAttackDashesAsSoonAsHeIsFree) {
    controls->Dash();
    Tick(6);
    TapAttack();
    Tick(6);
    Stun(60 * Time::step);
    Tick(40);
    EXPECT_EQ(State(), "Modifier");
    casts.clear();
    controls->Dash();
    Tick(60);
    EXPECT_EQ(casts, std::vector{fighter->GetComponent<SkillComponent>()->equippedSkills->GetDash().skillId});
}

TEST_F(HeroControls, WhoTurnsAmongBlowsStrikesTheOtherWayAtOnce) {
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    std::vector<int> late;
    for (int into = 20; into < 90; ++into) {
        const int way = -int(body->GetDirection());
        controls->Steer({-0.8f * float(way), 0});
        Tick(5);
        controls->Attack();
        Tick(into);
        controls->Steer({0.8f * float(way), 0});
        Tick(7);
        if (int(body->GetDirection()) != way || !State().starts_with("ComboAttack")) late.push_back(into);
        Tick(25);
        EXPECT_EQ(int(body->GetDirection()), way) << into;
        controls->AttackRelease();
        controls->EndSteering();
        Tick(100);
    }
    EXPECT_LE(late.size(), 1u) << testing::PrintToString(late);  // the next blow may begin in the step of the turn
}

TEST_F(HeroControls, ATapAfterATurnIsOneBlowTheOtherWay) {
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    for (int into = 2; into < 20; into += 2) {
        const int way = -int(body->GetDirection());
        controls->Steer({-0.8f * float(way), 0});
        Tick(5);
        TapAttack();
        Tick(into);
        controls->Steer({0.8f * float(way), 0});
        Tick(1);
        TapAttack();
        int steps = 0;
        for (int step = 0; step < 60; ++step) {
            Tick(1);
            steps += int(body->GetDirection()) == way && State().starts_with("ComboAttack");
        }
        EXPECT_GT(steps, 10) << into;
        EXPECT_LT(steps, 25) << into;
        controls->EndSteering();
        Tick(100);
    }
}

TEST_F(HeroControls, ATapMadeWithATurnInTheSecondAirBlowComesAfterLandingHoweverFarTheThumbGoesOn) {
    BeginSecondAirBlow(5);
    for (int step = 0; step < 100; ++step) {
        controls->Steer({-std::min(0.3f + 0.03f * float(step), 1.0f), 0});
        if (step == 1) TapAttack();
        Tick();
    }
    EXPECT_EQ(casts.back(), fighter->GetComponent<SkillComponent>()->equippedSkills->GetCombo(1).skillId);
}

TEST_F(HeroControls, ATapThatHadToWaitIsntLostHoweverSoonHeTurns) {
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    constexpr int untilItHits = 12;
    for (int steps = 0; steps < 30; ++steps) {
        const int way = -int(body->GetDirection());
        Stun(12 * Time::step);
        Tick(2);
        TapAttack();
        int stepsOfBlow = 0;
        for (int step = 0; step < 80 && stepsOfBlow <= untilItHits; ++step) {
            if (step == steps) controls->Steer({0.8f * float(way), 0});
            Tick(1);
            stepsOfBlow = State() == "ComboAttack2" ? stepsOfBlow + 1 : 0;
        }
        EXPECT_GT(stepsOfBlow, untilItHits) << steps;
        controls->EndSteering();
        Tick(100);
    }
}

TEST_F(HeroControls, ABlowThatHadToWaitAndHasJustBegunHoldsNoTurnUp) {
    Stun(12 * Time::step);
    Tick(2);
    TapAttack();
    WaitFor("ComboAttack2");
    controls->Steer({-1, 0});
    Tick(3);
    EXPECT_EQ(fighter->GetComponent<CharacterMediatorComponent>()->GetDirection(), Direction::Left);
}

TEST_F(HeroControls, WhoTurnsAwayAsHisNextBlowBeginsDoesntSwingAtNobody) {
    for (int steps = 0; steps < 5; ++steps) {
        casts.clear();
        TapAttack();
        Tick(10);
        TapAttack();
        while (casts.size() < 2) Tick(1);
        Tick(steps);
        controls->Steer({-float(int(fighter->GetComponent<CharacterMediatorComponent>()->GetDirection())), 0});
        Tick(60);
        EXPECT_EQ(casts.size(), 2u) << steps;
        controls->EndSteering();
        Tick(100);
    }
}

TEST_F(HeroControls, ASkillPressedWithADashAJumpOrAnotherSkillIsDoneToo) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    const std::pair<std::function<void()>, std::string> others[] = {
        {[&] { controls->Dash(); }, skills.GetDash().skillId},
        {[&] { controls->Jump(); }, skills.GetJump().skillId},
        {[&] { controls->CastSkill(1); }, skills.GetActive(2).skillId}};
    for (auto& [pressOther, other] : others)
        for (int steps = -5; steps <= 2; ++steps) {
            casts.clear();
            if (steps < -2) Stun(12 * Time::step);
            if (steps < 0) controls->CastSkill(0);
            else pressOther();
            Tick(std::abs(steps));
            if (steps < 0) pressOther();
            else controls->CastSkill(0);
            const float way = WayIn(900);  // until he has them again
            if (other == skills.GetDash().skillId) EXPECT_GT(way, 3.5f) << steps;
            EXPECT_EQ(casts.size(), 2u) << steps;
            EXPECT_EQ(std::ranges::count(casts, other), 1) << steps;
        }
}

TEST_F(HeroControls, ALaterSkillTakesThePlaceOfOneThatWaitsUnlessItIsntReady) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    const std::string first = skills.GetActive(1).skillId, second = skills.GetActive(2).skillId;
    controls->CastSkill(0);
    for (int skill : {1, 0}) {
        Tick(6);
        controls->CastSkill(skill);
    }
    Tick(1000);
    EXPECT_EQ(casts, (std::vector{first, second}));
    casts.clear();
    Stun(20 * Time::step);
    for (int skill : {0, 1}) {
        controls->CastSkill(skill);
        Tick(8);
    }
    Tick(100);
    EXPECT_EQ(casts, std::vector{second});
}

TEST_F(HeroControls, WhoDashesOnAndOnHasForgottenTheSkillThatWaits) {
    controls->Dash();
    controls->CastSkill(0);
    for (int dash = 0; dash < 5; ++dash) {
        Tick(16);
        controls->Dash();
    }
    Tick(100);
    const std::string& skill = fighter->GetComponent<SkillComponent>()->equippedSkills->GetActive(1).skillId;
    EXPECT_EQ(std::ranges::count(casts, skill), 0);
}

TEST_F(HeroControls, WhoHoldsAttackGetsAwayAndStrikesOnAfterwards) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    const std::pair<void (HeroInput::*)(), std::string> ways[] = {{&HeroInput::Dash, skills.GetDash().skillId},
                                                                  {&HeroInput::Jump, skills.GetJump().skillId}};
    for (auto& [press, skillId] : ways) {
        controls->Attack();
        Tick(20);
        casts.clear();
        (*controls.*press)();
        Tick(18);
        EXPECT_EQ(casts, std::vector{skillId});
        Tick(60);
        EXPECT_EQ(State().substr(0, 11), "ComboAttack");
        controls->AttackRelease();
        Tick(100);
    }
}

TEST_F(HeroControls, WhoHoldsAttackAndAtOnceDashesOrJumpsGetsAwayToo) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    const std::pair<void (HeroInput::*)(), std::string> ways[] = {{&HeroInput::Dash, skills.GetDash().skillId},
                                                                  {&HeroInput::Jump, skills.GetJump().skillId}};
    for (auto& [press, skillId] : ways) {
        casts.clear();
        controls->Attack();
        (*controls.*press)();
        Tick(20);
        EXPECT_EQ(casts, std::vector{skillId});
        controls->AttackRelease();
        Tick(100);
    }
}

TEST_F(HeroControls, ASkillInAJumpBringsNoAirBlowOfAHeldAttack) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    controls->Attack();
    Tick(20);
    controls->Jump();
    Tick(12);
    controls->CastSkill(0);
    Tick(8);
    EXPECT_EQ(std::ranges::count(casts, skills.GetActive(1).skillId), 1);
    EXPECT_EQ(std::ranges::count(casts, skills.GetJumpAtk(1).skillId), 0);
}

TEST_F(HeroControls, ADirectionThatFollowsAtOnceBelongsToTheDashOrBlow) {
    int wayOfCast = 0;
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    DungeonService::Observer()->ListenOnCastSkill([&](int, std::string) { wayOfCast = int(body->GetDirection()); });
    for (void (HeroInput::*press)() : {&HeroInput::Dash, &HeroInput::Attack})
        for (int steps : {0, 1, 2, 4, 5}) {
            const int way = -int(body->GetDirection());
            (*controls.*press)();
            controls->AttackRelease();
            Tick(steps);
            controls->Steer({0.8f * float(way), 0});
            Tick(12);
            EXPECT_EQ(wayOfCast, way) << steps;
            controls->EndSteering();
            Tick(60);
        }
}

TEST_F(HeroControls, WhoTapsBackAndDashWhileHeHoldsTheWayAheadGetsAwayAndThenRunsOn) {
    const auto& dash = fighter->GetComponent<SkillComponent>()->equippedSkills->GetDash().skillId;
    for (int tapped : {3, 6, 12}) {
        controls->Steer({1, 0});
        Tick(10);
        casts.clear();
        controls->Steer({-1, 0});
        controls->Dash();
        Tick(tapped);
        float way = 0;
        for (int step = tapped; step < 25; ++step) {
            controls->Steer({1, 0});
            way += WayIn(1);
        }
        EXPECT_LT(way, -1.5f) << tapped;
        controls->Steer({1, 0});
        Tick(5);
        EXPECT_GT(WayIn(10), 0.5f);
        EXPECT_EQ(std::ranges::count(casts, dash), 1);
        controls->EndSteering();
        Tick(60);
    }
}

TEST_F(HeroControls, ASkillTurnsWithWhoRuns) {
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    controls->Steer({1, 0});
    Tick(10);
    controls->CastSkill(0);
    Tick(1);
    controls->Steer({-1, 0});
    Tick(6);
    EXPECT_EQ(State(), "Skill");
    EXPECT_EQ(body->GetDirection(), Direction::Left);
}

TEST_F(HeroControls, ABlowThatAHitEndsDoesntComeAgainAfterTheNextSkill) {
    const auto& skill = fighter->GetComponent<SkillComponent>()->equippedSkills->GetActive(1).skillId;
    for (bool isDashAttack : {false, true})
        for (int steps = 0; steps < 12; ++steps) {
            if (isDashAttack) controls->Dash();
            Tick(6);
            TapAttack();
            WaitFor(isDashAttack ? "DashAttack1" : "ComboAttack2");
            Tick(2);
            Stun(2 * Time::step);
            Tick(steps);
            controls->CastSkill(0);
            Tick(500);
            EXPECT_EQ(casts.back(), skill) << isDashAttack << steps;
        }
}

TEST_F(HeroControls, OnlyASkillThatNeedsTheGroundWaitsForWhoJumps) {
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    std::map<std::string, bool> fromGround;
    DungeonService::Observer()->ListenOnCastSkill(
        [&](int, std::string skillId) { fromGround[skillId] = body->IsGrounded(); });
    for (int skill : {0, 1}) {
        controls->Jump();
        Tick(5);
        controls->CastSkill(skill);
        Tick(100);
    }
    EXPECT_FALSE(fromGround.at(skills.GetActive(1).skillId));
    EXPECT_TRUE(fromGround.at(skills.GetActive(2).skillId));
}

TEST_F(HeroControls, ANervousSecondPressIsNoSecondDashOrJump) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    const std::pair<void (HeroInput::*)(), std::string> moves[] = {{&HeroInput::Dash, skills.GetDash().skillId},
                                                                   {&HeroInput::Jump, skills.GetJump().skillId}};
    for (auto& [press, skillId] : moves)
        for (bool strikes : {false, true})
            for (int steps : {4, 6}) {
                casts.clear();
                if (strikes) controls->Attack();
                controls->AttackRelease();
                (*controls.*press)();
                Tick(steps);
                (*controls.*press)();
                Tick(100);
                EXPECT_EQ(std::ranges::count(casts, skillId), 1) << strikes << steps;
            }
}

TEST_F(HeroControls, DashAndJumpTogetherAreADashJumpInEitherOrder) {
    for (int steps = -1; steps < 9; ++steps) {
        if (steps < 0) controls->Jump();
        else controls->Dash();
        Tick(std::abs(steps));
        if (steps < 0) controls->Dash();
        else controls->Jump();
        Tick(12);
        EXPECT_TRUE(fighter->GetComponent<MovementComponent>()->isDashJump) << steps;
        Tick(100);
    }
}

TEST_F(HeroControls, DashAndJumpWaitTogetherUntilHeIsFreeAndHasLanded) {
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    const auto movement = fighter->GetComponent<MovementComponent>();
    for (int steps = -4; steps <= 4; ++steps)
        for (bool isInTheAir : {false, true}) {
            if (isInTheAir) {
                controls->Dash();
                controls->Jump();
                Tick(10);
                while (body->Position().y > 1.6f || !movement->isDashJump) Tick(1);
            } else {
                Stun(8 * Time::step);
            }
            (*controls.*(steps < 0 ? &HeroInput::Jump : &HeroInput::Dash))();
            Tick(std::abs(steps));
            (*controls.*(steps < 0 ? &HeroInput::Dash : &HeroInput::Jump))();
            while (!body->IsGrounded()) Tick(1);
            Tick(1);
            bool isDashJump = false;
            for (int step = 0; step < 20; ++step) {
                Tick(1);
                isDashJump = isDashJump || movement->isDashJump;
            }
            EXPECT_TRUE(isDashJump) << steps << isInTheAir;
            Tick(100);
        }
}

TEST_F(HeroControls, WhoDashesJumpsAndStrikesAtOnceStrikesOutOfTheDashJumpInWhateverOrder) {
    const auto& strike = fighter->GetComponent<SkillComponent>()->equippedSkills->GetJumpAtk(1).skillId;
    const std::function<void()> press[] = {[&] { controls->Dash(); }, [&] { controls->Jump(); }, [&] { TapAttack(); }};
    for (bool isStunned : {false, true}) {
        std::array order{0, 1, 2};
        do {
            if (isStunned) Stun(13 * Time::step);  // as long as a press can wait
            for (int button : order) press[button]();
            WaitFor("JumpAttack1");
            EXPECT_TRUE(fighter->GetComponent<MovementComponent>()->isDashJump) << order[0] << order[1] << isStunned;
            Tick(100);
        } while (std::ranges::next_permutation(order).found);
    }
    for (auto [last, mostSteps] : {std::pair{1, 2}, {2, 4}})  // he who jumps last may be at the dash attack already
        for (int steps = 0; steps <= mostSteps; ++steps) {
            casts.clear();
            press[0]();
            press[3 - last]();
            Tick(steps);
            press[last]();
            Tick(100);
            EXPECT_EQ(std::ranges::count(casts, strike), 1) << last << steps;
        }
}

TEST_F(HeroControls, ASecondDashDoesntComeAfterAStrikeOutOfTheFirst) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    controls->Dash();
    Tick(11);
    controls->Dash();
    Tick(4);
    TapAttack();
    Tick(100);
    EXPECT_EQ(casts, (std::vector{skills.GetDash().skillId, skills.GetDashAtk().skillId}));
}

TEST_F(HeroControls, ADashInTheAirTakesHimSomewhereBeforeHeStrikesOutOfIt) {
    for (int steps = 0; steps < 12; ++steps) {
        controls->Jump();
        Tick(4);
        const float from = X();
        controls->Dash();
        Tick(steps);
        TapAttack();
        WaitFor("JumpAttack1");
        EXPECT_GT(X() - from, 1.5f) << steps;
        Tick(100);
    }
}

TEST_F(HeroControls, ADashJustAfterAJumpDoesntSkimTheGround) {
    controls->Jump();
    Tick(3);
    controls->Dash();
    WaitFor("Dash");
    EXPECT_GT(fighter->GetComponent<CharacterMediatorComponent>()->Position().y, 1.4f);
}

TEST_F(HeroControls, TheStickMovesHimInHisAirBlow) {
    controls->Jump();
    Tick(10);
    TapAttack();
    WaitFor("JumpAttack1");
    Tick(6);
    controls->Steer({-1, 0});
    Tick(3);
    EXPECT_LT(WayIn(4), 0);
}

TEST_F(HeroControls, ATurnEndsNoDashInTheAir) {
    for (int steps = 8; steps < 16; ++steps) {
        controls->Jump();
        Tick(10);
        const float way = float(int(fighter->GetComponent<CharacterMediatorComponent>()->GetDirection()));
        const float from = X();
        controls->Dash();
        Tick(steps);
        controls->Steer({-way, 0});
        controls->EndSteering();
        Tick(25 - steps);
        EXPECT_GT((X() - from) * way, 3) << steps;
        Tick(100);
    }
}

TEST_F(HeroControls, WhoTurnsAwayFromHisDashAttackHitsFirst) {
    constexpr int untilItHits = 13;
    for (int steps = 7; steps < untilItHits; ++steps) {
        controls->Dash();
        Tick(6);
        TapAttack();
        WaitFor("DashAttack1");
        Tick(steps);
        controls->Steer({-float(int(fighter->GetComponent<CharacterMediatorComponent>()->GetDirection())), 0});
        EXPECT_GE(steps + StepsIn("DashAttack1"), untilItHits);
        controls->EndSteering();
        Tick(100);
    }
}

TEST_F(HeroControls, ATapTakesPartInTheLeapThatFollowsItButtonByButton) {
    const auto& strike = fighter->GetComponent<SkillComponent>()->equippedSkills->GetJumpAtk(1).skillId;
    for (int steps : {1, 2, 3}) {
        casts.clear();
        TapAttack();
        Tick(steps);
        controls->Jump();
        Tick(steps);
        controls->Dash();
        Tick(150);
        EXPECT_EQ(std::ranges::count(casts, strike), 1) << steps;
    }
}

TEST_F(HeroControls, ATapJustBeforeAJumpOrDashStrikesOnTheWayButWhoTapsOnAndOnGetsAway) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    const std::pair<void (HeroInput::*)(), std::string> ways[] = {{&HeroInput::Dash, skills.GetDashAtk().skillId},
                                                                  {&HeroInput::Jump, skills.GetJumpAtk(1).skillId}};
    for (auto& [press, strike] : ways)
        for (int tapsBefore : {0, 2})
            for (int steps : {0, 1, 3, 5}) {
                casts.clear();
                for (int tap = 0; tap <= tapsBefore; ++tap) {
                    if (tap > 0) Tick(6);
                    controls->AttackRelease();
                    controls->Attack();
                }
                Tick(steps);
                (*controls.*press)();
                Tick(3);
                controls->AttackRelease();
                Tick(100);
                EXPECT_EQ(std::ranges::count(casts, strike), int(tapsBefore == 0)) << strike << steps;
            }
}

TEST_F(HeroControls, WhoTurnsAwayBetweenTapAndDashGetsAwayWithoutAStrike) {
    const auto& strike = fighter->GetComponent<SkillComponent>()->equippedSkills->GetDashAtk().skillId;
    controls->Steer({1, 0});
    Tick(10);
    TapAttack();
    Tick(2);
    controls->Steer({-1, 0});
    Tick(2);
    controls->Dash();
    EXPECT_LT(WayIn(30), -3.5f);
    EXPECT_EQ(std::ranges::count(casts, strike), 0);
}

// The hero is stunned as he runs to the right and presses dash, and then changes his mind.
struct WaitingDash : HeroControls {
    WaitingDash() {
        controls->Steer({1, 0});
        Tick(10);
        Stun(20 * Time::step);
    }
    const EquippedSkills& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
};

TEST_F(WaitingDash, GoesWhereTheStickPointedWithItOrHasTurnedSince) {
    for (int turned : {0, 8, -10}) {  // so many steps before the dash
        casts.clear();
        if (turned >= 0) controls->Steer({-1, 0});
        Tick(std::max(turned, 0));
        controls->Dash();
        Tick(10);
        if (turned >= 0) controls->EndSteering();
        Tick(1);
        controls->Steer({turned >= 0 ? 1.0f : -1.0f, 0});
        EXPECT_LT(WayIn(25), -2) << turned;
        EXPECT_EQ(casts, std::vector{skills.GetDash().skillId}) << turned;
        controls->Steer({1, 0});
        Tick(60);
        EXPECT_GT(WayIn(1), 0) << turned;
        Stun(20 * Time::step);
    }
}

TEST_F(WaitingDash, GetsHimAwayThoughHeHammersAtIt) {
    controls->Steer({-1, 0});
    controls->Dash();
    Tick(8);
    controls->Dash();
    Tick(6);
    controls->Steer({1, 0});
    Tick(8);
    EXPECT_LT(WayIn(12), -1.5f);
    TapAttack();
    Tick(60);
    EXPECT_EQ(casts, (std::vector{skills.GetDash().skillId, skills.GetCombo(1).skillId}));
    EXPECT_EQ(fighter->GetComponent<CharacterMediatorComponent>()->GetDirection(), Direction::Right);
}

TEST_F(WaitingDash, GetsHimAwayAlsoWhereHeAlreadyLooks) {
    controls->EndSteering();
    Tick(2);
    controls->Steer({1, 0});
    controls->Dash();
    Tick(8);
    controls->Steer({-1, 0});
    Tick(2);
    TapAttack();
    EXPECT_GT(WayIn(22), 1.5f);
    Tick(60);
    EXPECT_EQ(casts, (std::vector{skills.GetDash().skillId, skills.GetCombo(1).skillId}));
}

TEST_F(WaitingDash, GetsHimAwayThoughHeHammersAtItAndTurnsBackAsItBegins) {
    Tick(6);
    controls->Dash();
    Tick(10);
    controls->Dash();
    WaitFor("Dash");
    controls->Steer({-1, 0});
    TapAttack();
    EXPECT_GT(WayIn(10), 2);
}

TEST_F(WaitingDash, GetsHimAwayWheneverHeThenStrikesHisFoe) {
    for (int tap : {8, 15, 20, 22, 25}) {  // he is free after 20 steps
        casts.clear();
        const float from = X();
        float farthest = 0;
        controls->Steer({-1, 0});
        controls->Dash();
        for (int step = 0; step < 70; ++step) {
            if (step == 6) controls->Steer({1, 0});
            if (step == tap) TapAttack();
            Tick();
            farthest = std::max(farthest, from - X());
        }
        EXPECT_GT(farthest, 3) << tap;
        EXPECT_EQ(casts, (std::vector{skills.GetDash().skillId, skills.GetCombo(1).skillId})) << tap;
        Tick(60);
        Stun(20 * Time::step);
    }
}

TEST_F(WaitingDash, IsntEndedByATapFromBeforeIt) {
    controls->Dash();
    Tick(6);
    TapAttack();
    Tick(10);
    controls->Steer({-1, 0});
    controls->Dash();
    Tick(60);
    EXPECT_EQ(casts, std::vector{skills.GetDash().skillId});
}

TEST_F(WaitingDash, IsOnlyOneThoughATurnEndsIt) {
    controls->Dash();
    while (casts.empty()) Tick();
    Tick(2);
    controls->Steer({-1, 0});
    Tick(60);
    EXPECT_EQ(casts, std::vector{skills.GetDash().skillId});
}

TEST_F(WaitingDash, GetsAsFarBeforeALaterBlowAsWithoutTheWait) {
    controls->Dash();
    Tick(12);
    TapAttack();
    while (casts.empty()) Tick();
    EXPECT_GT(WayIn(12), 2);
    Tick(20);
    EXPECT_EQ(casts, (std::vector{skills.GetDash().skillId, skills.GetDashAtk().skillId}));
}

TEST_F(WaitingDash, IsGivenUpByWhoTurnsAndStrikesButNotTheSkillBeforeIt) {
    for (bool isLetGo : {false, true})
        for (bool castsBefore : {false, true}) {
            casts.clear();
            if (castsBefore) controls->CastSkill(0);
            Tick(6);
            controls->Dash();
            Tick(8);
            if (isLetGo) controls->EndSteering();
            Tick(1);
            controls->Steer({-1, 0});
            Tick(2);
            TapAttack();
            Tick(60);
            EXPECT_EQ(casts[0], (castsBefore ? skills.GetActive(1) : skills.GetCombo(1)).skillId);
            EXPECT_EQ(std::ranges::count(casts, skills.GetDash().skillId), 0);
            Tick(800);
            controls->Steer({1, 0});
            Tick(10);
            Stun(20 * Time::step);
        }
}

TEST_F(WaitingDash, IsntGivenUpByWhoRunsOnAndStrikes) {
    Tick(6);
    controls->Dash();
    Tick(8);
    controls->EndSteering();
    Tick(1);
    controls->Steer({1, 0});
    Tick(2);
    TapAttack();
    Tick(60);
    EXPECT_EQ(casts, (std::vector{skills.GetDash().skillId, skills.GetDashAtk().skillId}));
}

TEST_F(HeroControls, ALongStunMakesHimForgetWhatWasPressedThoughTheStickHasTurned) {
    Stun(70 * Time::step);
    Tick(5);
    controls->Steer({-1, 0});
    controls->Dash();
    TapAttack();
    Tick(100);
    EXPECT_TRUE(casts.empty()) << testing::PrintToString(casts);
}

TEST_F(HeroControls, ASkillGivenUpDuringALongStunDoesntComeAfterIt) {
    Stun(70 * Time::step);
    controls->CastSkill(0);
    for (int press = 0; press < 2; ++press) {
        Tick(20);
        controls->Dash();
    }
    Tick(100);
    EXPECT_TRUE(casts.empty()) << testing::PrintToString(casts);
}

TEST_F(HeroControls, ASkillPressedInTheLastMomentOfItsCooldownComesAlsoAfterADash) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    const auto& skill = skills.GetActive(1).skillId;
    const int untilReady = StepsUntilReady();
    for (int stepsToDash : {-1, 0, 8, 20, 38}) {
        controls->CastSkill(0);
        Tick(untilReady - 40);
        casts.clear();
        controls->CastSkill(0);
        Tick(std::max(stepsToDash, 0));
        if (stepsToDash >= 0) controls->Dash();
        Tick(60);
        EXPECT_EQ(casts.back(), skill) << stepsToDash;
        EXPECT_EQ(casts.size(), stepsToDash < 0 ? 1u : 2u) << stepsToDash;
        Tick(untilReady);
    }
}

TEST_F(HeroControls, ASkillThatIsntReadyYetDropsNoTapThatWaits) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    const int untilReady = StepsUntilReady();
    controls->CastSkill(0);
    Tick(untilReady - 40);
    casts.clear();
    Stun(10 * Time::step);
    TapAttack();
    Tick(5);
    controls->CastSkill(0);
    Tick(60);
    EXPECT_EQ(casts, (std::vector{skills.GetCombo(1).skillId, skills.GetActive(1).skillId}));
}

TEST_F(HeroControls, WhoCastsHasDoneWithHisBlowsThoughTheSkillHadToWait) {
    const auto& skill = fighter->GetComponent<SkillComponent>()->equippedSkills->GetActive(1).skillId;
    const int untilReady = StepsUntilReady();
    for (int stepsToWait : {5, 15, 25}) {
        controls->CastSkill(0);
        Tick(untilReady - 34 - stepsToWait);
        for (int tap = 0; tap < 4; ++tap) {
            TapAttack();
            Tick(8);
        }
        controls->CastSkill(0);
        Tick(100);
        EXPECT_EQ(casts.back(), skill) << stepsToWait;
        Tick(untilReady);
    }
}

TEST_F(HeroControls, ADashTurnsWithTheStickThoughASkillWaits) {
    const int untilReady = StepsUntilReady();
    controls->CastSkill(0);
    Tick(untilReady - 40);
    controls->Steer({-1, 0});
    Tick(10);
    controls->CastSkill(0);
    Tick(8);
    controls->Dash();
    Tick(3);
    controls->Steer({1, 0});
    Tick(4);
    EXPECT_GT(WayIn(10), 1.5f);
}

TEST_F(HeroControls, ASkillPressedBeforeADodgeIsCastAtTheFoe) {
    const int untilReady = StepsUntilReady();
    for (bool turnsBack : {false, true}) {
        controls->CastSkill(0);
        Tick(untilReady - 40);
        controls->Steer({turnsBack ? -1.0f : 1.0f, 0});
        Tick(10);
        controls->CastSkill(0);
        Tick(8);
        controls->Steer({-1, 0});
        controls->Dash();
        Tick(14);
        if (turnsBack) controls->Steer({1, 0});
        else controls->EndSteering();
        WaitFor("Skill");
        EXPECT_EQ(fighter->GetComponent<CharacterMediatorComponent>()->GetDirection(), Direction::Right) << turnsBack;
        Tick(untilReady);
    }
}

// The hero has turned to his foe, and then dashes at him.
TEST_F(HeroControls, ASkillThatWaitsIsCastWhereHeHasTurnedBeforeADash) {
    for (bool jumps : {false, true}) {
        controls->Steer({1, 0});
        Tick(10);
        Stun(20 * Time::step);
        Tick(2);
        controls->CastSkill(0);
        Tick(8);
        controls->Steer({-1, 0});
        Tick(8);
        if (jumps) controls->Jump();
        else controls->Dash();
        WaitFor("Skill");
        EXPECT_EQ(fighter->GetComponent<CharacterMediatorComponent>()->GetDirection(), Direction::Left) << jumps;
        Tick(400);
    }
}

TEST_F(HeroControls, ASkillThatWaitsGoesWhereTheStickPointedWithIt) {
    Stun(20 * Time::step);
    controls->Steer({-1, 0});
    controls->CastSkill(0);
    Tick(10);
    controls->Steer({1, 0});
    WaitFor("Skill");
    EXPECT_EQ(fighter->GetComponent<CharacterMediatorComponent>()->GetDirection(), Direction::Left);
}

TEST_F(HeroControls, InTheAirASkillWaitsForNoDashOrJumpThatCanOnlyComeOnTheGround) {
    for (bool dashes : {false, true}) {
        controls->Jump();
        Tick(6);
        if (dashes) controls->Dash();
        Tick(22);
        if (dashes) controls->Dash();
        else controls->Jump();
        Tick(7);
        controls->CastSkill(0);
        Tick(9);
        EXPECT_EQ(State(), "Skill") << dashes;
        Tick(400);
    }
}

TEST_F(HeroControls, ASkillThatIsntReadyYetDropsNoDashOrJumpThatWaitsForTheGround) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    const int untilReady = StepsUntilReady();
    for (bool dashes : {false, true}) {
        controls->CastSkill(0);
        Tick(untilReady - 60);
        controls->Jump();
        Tick(10);
        if (dashes) controls->Dash();
        Tick(26);
        casts.clear();
        if (dashes) controls->Dash();
        else controls->Jump();
        Tick(4);
        controls->CastSkill(0);
        Tick(60);
        const std::string first = dashes ? skills.GetDash().skillId : skills.GetJump().skillId;
        EXPECT_EQ(casts, (std::vector{first, skills.GetActive(1).skillId})) << dashes;
        Tick(400);
    }
}

TEST_F(HeroControls, AJumpOutlastsADashThatWasPressedTooEarlyInAStun) {
    Stun(40 * Time::step);
    Tick(5);
    controls->Dash();
    Tick(20);
    controls->Jump();
    Tick(80);
    EXPECT_FALSE(casts.empty());
}

TEST_F(HeroControls, DashAndJumpPressedInTheSecondAirBlowAreADashJump) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    const std::string dash = skills.GetDash().skillId, jump = skills.GetJump().skillId;
    for (bool jumpsFirst : {false, true})
        for (int apart : {1, 8}) {
            BeginSecondAirBlow(12);
            casts.clear();
            if (jumpsFirst) controls->Jump();
            else controls->Dash();
            Tick(apart);
            if (jumpsFirst) controls->Dash();
            else controls->Jump();
            Tick(100);
            EXPECT_EQ(casts, (std::vector{dash, jump})) << jumpsFirst << apart;
        }
}

TEST_F(HeroControls, WhatIsPressedInASkillComesAfterItInTurn) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    const std::string dash = skills.GetDash().skillId, jump = skills.GetJump().skillId;
    const std::string first = skills.GetActive(1).skillId, second = skills.GetActive(2).skillId;
    auto dashJump = [&] {
        controls->Jump();
        controls->Dash();
    };
    const std::tuple<std::function<void()>, std::function<void()>, std::vector<std::string>> presses[] = {
        {[&] { controls->Dash(); }, [&] { controls->CastSkill(1); }, {first, dash, second}},
        {[&] { controls->Dash(); }, [&] { controls->Jump(); }, {first, dash, jump}},
        {[&] { controls->Jump(); }, [&] { controls->Dash(); }, {first, dash, jump}},
        {[&] { controls->Dash(); }, dashJump, {first, dash, jump}}};
    for (auto& [press, pressThen, wanted] : presses) {
        casts.clear();
        controls->CastSkill(0);
        Tick(6);
        press();
        Tick(10);
        pressThen();
        Tick(500);
        EXPECT_EQ(casts, wanted);
    }
}

TEST_F(HeroControls, ADashPressedInASkillComesAtItsEndButNotAfterAStunThatBreaksItOff) {
    const auto& dash = fighter->GetComponent<SkillComponent>()->equippedSkills->GetDash().skillId;
    const std::pair<std::function<void()>, int> interruptions[] = {{[] {}, 1},
                                                                   {[&] { Stun(12 * Time::step); }, 0},
                                                                   {[&] { Stun(30 * Time::step); }, 0},
                                                                   {[&] { TapAttack(); }, 1}};
    for (auto& [interrupt, dashes] : interruptions) {
        casts.clear();
        controls->CastSkill(0);
        Tick(6);
        controls->Dash();
        Tick(16);
        interrupt();
        Tick(500);
        EXPECT_EQ(std::ranges::count(casts, dash), dashes) << testing::PrintToString(casts);
    }
}

TEST_F(HeroControls, ADashPressedInAnAirBlowDoesntComeAfterAStunThatBreaksItOff) {
    BeginSecondAirBlow(5);
    casts.clear();
    controls->Dash();
    Tick(10);
    Stun(30 * Time::step);
    Tick(100);
    EXPECT_TRUE(casts.empty()) << testing::PrintToString(casts);
}

TEST_F(HeroControls, WhoTurnsToFleeDoesntStrikeForOlderTaps) {
    auto tapInASkill = [&] {
        controls->CastSkill(0);
        Tick(6);
        TapAttack();
        Tick(32);
    };
    auto tapBeforeABlowSlowsTheBattle = [&] {
        TapAttack();
        Tick(9);
        TapAttack();
        Tick(4);
        Frame(0.08);
    };
    const std::function<void()> presses[] = {tapInASkill, tapBeforeABlowSlowsTheBattle};
    for (auto& press : presses) {
        controls->Steer({1, 0});
        Tick(10);
        press();
        casts.clear();
        controls->Steer({-1, 0});
        EXPECT_LT(WayIn(30), -1.5f);
        EXPECT_TRUE(casts.empty());
        Tick(500);
    }
}

TEST_F(HeroControls, ADashThatWaitedForASkillOutlastsAGlanceBack) {
    controls->Steer({1, 0});
    Tick(10);
    controls->CastSkill(0);
    Tick(6);
    controls->Dash();
    WaitFor("Dash");
    Tick();
    controls->Steer({-1, 0});
    Tick(3);
    controls->Steer({1, 0});
    Tick(2);
    EXPECT_EQ(State(), "Dash");
}

TEST_F(HeroControls, ATurnThatBreaksOffTheOneDashInTheAirBringsNoOtherOnTheGround) {
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    const auto& dash = fighter->GetComponent<SkillComponent>()->equippedSkills->GetDash().skillId;
    std::vector<bool> dashesInAir;
    DungeonService::Observer()->ListenOnCastSkill([&](int, std::string skillId) {
        if (skillId == dash) dashesInAir.push_back(!body->IsGrounded());
    });
    for (int steps = 25; steps < 50; steps += 2) {
        dashesInAir.clear();
        controls->Jump();
        Tick(steps);
        controls->Dash();
        Tick(6);
        controls->Steer({-0.8f * float(int(body->GetDirection())), 0});
        Tick(80);
        if (dashesInAir[0]) EXPECT_EQ(dashesInAir.size(), 1u) << steps;
        controls->EndSteering();
        Tick(10);
    }
}

TEST_F(HeroControls, TheOneDashInTheAirGoesWhereARunnerTurnsWithIt) {
    for (int steps : {0, 1, 2}) EXPECT_LT(DashAndTurn(steps, true), -1.5f) << steps;
}

struct StormcallerControls : HeroControls {
    StormcallerControls() : HeroControls(3, {1001}) {}
};

TEST_F(StormcallerControls, ASecondDashComesAsSoonAsAnothersWould) {
    const auto& dash = fighter->GetComponent<SkillComponent>()->equippedSkills->GetDash().skillId;
    for (int apart : {8, 10}) {
        casts.clear();
        controls->Dash();
        Tick(apart);
        controls->Dash();
        Tick(60);
        EXPECT_EQ(std::ranges::count(casts, dash), 2) << apart;
    }
}

TEST_F(StormcallerControls, TheRayThatAutoPlayHoldsIsntCutShort) {
    const auto mapping = DungeonService::GetEntry<InputMappingDataManager>(DungeonBlackBoardName::INPUT_MAPPING_DATA);
    mapping->SetMain(fighter);
    mapping->SetInputAttack(fighter, ActionType::CAST_SKILL1);
    Press(ActionType::CAST_SKILL1);
    ASSERT_FALSE(casts.empty());
    Tick(30);
    EXPECT_TRUE(fighter->GetComponent<CharacterInputComponent>()->characterInput->IsHoldingAttack());
}

TEST_F(StormcallerControls, HisFlashGoesWhereARunnerTurnsWithIt) {
    for (int steps : {0, 1, 2}) EXPECT_LT(DashAndTurn(steps, false), -1.5f) << steps;
}

TEST_F(StormcallerControls, HisFlashAfterABlowOrSkillGoesWhereHeHasTurnedMeanwhile) {
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    for (bool isSkill : {false, true})
        for (int into = isSkill ? 23 : 2; into < (isSkill ? 33 : 23); ++into) {
            const int way = -int(body->GetDirection());
            if (isSkill) controls->CastSkill(0);
            else TapAttack();
            Tick(into);
            controls->Steer({0.8f * float(way), 0});
            controls->EndSteering();
            Tick(2);
            controls->Dash();
            EXPECT_GT(WayIn(40) * float(way), 1.5f) << isSkill << into;
            Tick(500);  // until he has the skill again
        }
}

TEST_F(StormcallerControls, WhoTurnsDuringHisFlashAndTapsAttackStrikesTheOtherWayAfterIt) {
    const auto body = fighter->GetComponent<CharacterMediatorComponent>();
    for (bool isTapped : {true, false})
        for (int steps : {6, 10, 14}) {
            const int way = -int(body->GetDirection());
            controls->Dash();
            Tick(steps);
            controls->Steer({0.8f * float(way), 0});
            if (isTapped) controls->EndSteering();
            TapAttack();
            Tick(30);
            EXPECT_EQ(State(), "ComboAttack2") << steps;
            EXPECT_EQ(int(body->GetDirection()), way) << steps;
            controls->EndSteering();
            Tick(100);
        }
}

TEST_F(StormcallerControls, WhoDodgesBackTurnsToHisFoeAndTapsStrikesAtOnce) {
    controls->Steer({1, 0});
    Tick(20);
    controls->Steer({-1, 0});
    controls->Dash();
    Tick(7);
    controls->Steer({1, 0});
    Tick(3);
    TapAttack();
    Tick(6);
    EXPECT_EQ(State(), "ComboAttack2");
    EXPECT_EQ(fighter->GetComponent<CharacterMediatorComponent>()->GetDirection(), Direction::Right);
}

struct ArcaneControls : Fighters {
    ArcaneControls() {
        const auto mapping = Make<InputMappingDataManager>();
        DungeonService::SetEntry(DungeonBlackBoardName::INPUT_MAPPING_DATA, mapping);
        controls->Connect();
        PreloadArcaneForm();
        controls->target = Hero(HeroArgs(3, 1, {1001, 1008}));
        mapping->SetMain(fighter);
        mapping->SetInputDash(fighter, ActionType::CAST_SKILL5);
    }

    Ref<HeroInput> controls = Make<HeroInput>();
};

TEST_F(ArcaneControls, WhoTapsBackWithAFlashFlashesBackOnce) {
    for (int steps : {2, 3, 4, 6}) {
        controls->Steer({1, 0});
        Tick(20);
        casts.clear();
        controls->Steer({-1, 0});
        controls->Dash();
        Tick(steps);
        controls->Steer({1, 0});
        Tick(80);
        EXPECT_EQ(casts.size(), 1u) << steps;
        controls->EndSteering();
        Tick(60);
    }
}

TEST_F(ArcaneControls, ATapCastsTheRayThoughASkillThatIsntReadyWaits) {
    const auto mapping = DungeonService::GetEntry<InputMappingDataManager>(DungeonBlackBoardName::INPUT_MAPPING_DATA);
    mapping->SetInputAttack(fighter, ActionType::CAST_SKILL3);
    mapping->SetInputSkill(fighter, 0, ActionType::CAST_SKILL4);
    controls->CastSkill(0);
    Tick(60);
    for (int steps : {5, 6}) {
        casts.clear();
        controls->CastSkill(0);
        Tick(steps);
        controls->Attack();
        controls->AttackRelease();
        Tick(60);
        EXPECT_EQ(casts, std::vector<std::string>{"3_2_1001"}) << steps;
    }
}

TEST_F(ArcaneControls, ATapDoesntBreakOffTheFlash) {
    const auto mapping = DungeonService::GetEntry<InputMappingDataManager>(DungeonBlackBoardName::INPUT_MAPPING_DATA);
    mapping->SetInputAttack(fighter, ActionType::CAST_SKILL3);
    const float from = fighter->GetComponent<CharacterMediatorComponent>()->Position().x;
    controls->Dash();
    Tick(8);
    controls->Attack();
    controls->AttackRelease();
    for (int step = 0; step < 60 && casts.size() < 2; ++step) Tick();
    EXPECT_EQ(casts.size(), 2u);
    EXPECT_GT(fighter->GetComponent<CharacterMediatorComponent>()->Position().x - from, 3);
}

TEST_F(ArcaneControls, ATapDuringTheRayAsksForNoOther) {
    const auto mapping = DungeonService::GetEntry<InputMappingDataManager>(DungeonBlackBoardName::INPUT_MAPPING_DATA);
    mapping->SetInputAttack(fighter, ActionType::CAST_SKILL3);
    for (int tap = 0; tap < 2; ++tap) {
        controls->Attack();
        controls->AttackRelease();
        Tick(8);
    }
    Tick(100);
    EXPECT_EQ(casts.size(), 1u);
}

TEST_F(ArcaneControls, AFlashAndASkillPressedInARayBothComeAfterIt) {
    const auto mapping = DungeonService::GetEntry<InputMappingDataManager>(DungeonBlackBoardName::INPUT_MAPPING_DATA);
    mapping->SetInputAttack(fighter, ActionType::CAST_SKILL3);
    mapping->SetInputSkill(fighter, 0, ActionType::CAST_SKILL4);
    for (auto [flashesFirst, flashesAgain] : {std::pair{false, false}, {true, false}, {false, true}, {true, true}}) {
        casts.clear();
        controls->Attack();
        controls->AttackRelease();
        Tick(10);
        if (flashesFirst) controls->Dash();
        else controls->CastSkill(0);
        Tick(10);
        if (flashesFirst) controls->CastSkill(0);
        else controls->Dash();
        Tick(8);
        if (flashesAgain) controls->Dash();
        Tick(500);
        EXPECT_EQ(casts, (std::vector<std::string>{"3_2_1001", "3_2_10", "3_2_1002"})) << flashesFirst << flashesAgain;
    }
}

TEST_F(ArcaneControls, WhoTurnsAndStrikesGivesUpTheFlashThatWaits) {
    controls->Steer({1, 0});
    Tick(20);
    controls->CastSkill(0);
    Tick(8);
    controls->Dash();
    Tick(10);
    controls->Steer({-1, 0});
    Tick(4);
    controls->Attack();
    controls->AttackRelease();
    Tick(60);
    EXPECT_EQ(casts.size(), 2u) << testing::PrintToString(casts);
}

struct KnightControls : HeroControls {
    KnightControls() : HeroControls(4, {1007}) {}
};

TEST_F(KnightControls, ASkillThatFreesHerDoesntWaitUntilSheCanTurn) {
    Stun(60 * Time::step);
    Tick(5);
    controls->Steer({-0.8f, 0});
    controls->CastSkill(0);
    Tick(8);
    EXPECT_EQ(std::ranges::count(casts, "4_1_1007"), 1);
}

TEST_F(KnightControls, ASkillThatFreesHerWaitsForNoDashOrJump) {
    Stun(60 * Time::step);
    for (auto press : {&HeroInput::Dash, &HeroInput::Jump}) {
        Tick(6);
        (*controls.*press)();
    }
    Tick(6);
    controls->CastSkill(0);
    Tick(8);
    EXPECT_EQ(casts, std::vector<std::string>{"4_1_1007"});
}

TEST_F(StormcallerControls, AJumpIsNoSecondOneHoweverSoonADashFollows) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    for (int steps : {2, 3, 4, 5}) {
        casts.clear();
        controls->Jump();
        Tick(steps);
        controls->Dash();
        Tick(100);
        EXPECT_EQ(casts, (std::vector{skills.GetJump().skillId, skills.GetDash().skillId})) << steps;
    }
}

TEST_F(StormcallerControls, ABlowOutOfTheDashOutlastsAStunThoughHisDashAttackBeginsLate) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    for (int steps : {0, 4, 8}) {
        casts.clear();
        Stun(14 * Time::step);
        controls->Dash();
        Tick(steps);
        TapAttack();
        Tick(100);
        EXPECT_EQ(casts, (std::vector{skills.GetDash().skillId, skills.GetDashAtk().skillId})) << steps;
    }
}

TEST_F(HeroControls, ASkillThatWaitedIsForgottenOnceHeIsGone) {
    Stun(10 * Time::step);
    Tick(2);
    controls->CastSkill(0);
    controls->Dash();
    const Ref<Entity> hero = std::exchange(controls->target, nullptr);
    Tick(100);
    controls->target = hero;
    Tick(100);
    EXPECT_TRUE(casts.empty()) << testing::PrintToString(casts);
}

TEST_F(HeroControls, HeStrikesOnAsLongAsTheButtonIsHeldWhateverTookTheControlsMeanwhile) {
    const auto input = fighter->GetComponent<CharacterInputComponent>()->characterInput;
    const auto system = DungeonService::World()->systemManager->GetSystem<UniversalInputSystem>();
    controls->Attack();
    Tick(20);
    for (bool on : {false, true}) {
        system->enable = on;
        input->ReleaseAllInput();
        casts.clear();
        Tick(60);
        EXPECT_EQ(!casts.empty(), on);
    }
    controls->AttackRelease();
    Tick(3);
    EXPECT_FALSE(input->IsInputAttack());
}

// A letter for each step between two presses: "." if both were done, else the number of the one that came to nothing.
TEST_F(HeroControls, OfTwoPressesNoneIsLostButByARule) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    struct Button {
        std::function<void()> press;
        std::set<std::string> answers;
    };
    const std::map<std::string, Button> buttons{
        {"tap",
         {[&] { TapAttack(); },
          {skills.GetCombo(1).skillId, skills.GetCombo(2).skillId, skills.GetDashAtk().skillId,
           skills.GetJumpAtk(1).skillId}}},
        {"jump", {[&] { controls->Jump(); }, {skills.GetJump().skillId}}},
        {"dash", {[&] { controls->Dash(); }, {skills.GetDash().skillId}}},
        {"skill", {[&] { controls->CastSkill(0); }, {skills.GetActive(1).skillId}}}};
    auto answersTo = [&](const std::string& name) {
        return std::ranges::count_if(casts, [&](auto& id) { return buttons.at(name).answers.contains(id); });
    };
    const std::tuple<std::string, std::string, std::string> expected[] = {
        {"tap", "tap", "........................."},
        {"tap", "jump", "........................."},
        {"tap", "dash", "........................."},
        {"tap", "skill", "........................."},
        {"jump", "tap", "........................."},
        {"jump", "jump", "2222222222222222222222222"},  // only Orin has another in the air
        {"jump", "dash", "........................."},
        {"jump", "skill", "........................."},
        {"dash", "tap", "........................."},
        {"dash", "jump", "........................."},
        {"dash", "dash", "22222222................."},  // a nervous finger's
        {"dash", "skill", "........................."},
        {"skill", "tap", "........................."},
        {"skill", "jump", "........................."},
        {"skill", "dash", "........................."}};
    for (auto& [first, second, outcome] : expected) {
        std::string lost;
        for (int steps = 0; steps <= 24; ++steps) {
            casts.clear();
            buttons.at(first).press();
            Tick(steps);
            buttons.at(second).press();
            Tick(first == "skill" || second == "skill" ? 500 : 100);  // until he has it again
            const bool isFirstDone = answersTo(first) > 0, isSecondDone = answersTo(second) > int(first == second);
            lost += !isFirstDone ? '1' : !isSecondDone ? '2' : '.';
        }
        EXPECT_EQ(lost, outcome) << first << ", " << second;
    }
}

TEST_F(HeroControls, WhatIsPressedALittleEarlyIsDoneOnceAsSoonAsHeCan) {
    const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
    const std::pair<std::function<void()>, std::string> presses[] = {
        {[&] { controls->Dash(); }, skills.GetDash().skillId},
        {[&] { controls->Jump(); }, skills.GetJump().skillId},
        {[&] { controls->CastSkill(0); }, skills.GetActive(1).skillId},
        {[&] { TapAttack(); }, skills.GetCombo(1).skillId}};
    for (auto& [press, skillId] : presses) {
        const int tooEarly = skillId == skills.GetActive(1).skillId ? 50 : 35;
        for (auto [steps, times] : {std::pair{tooEarly, 0}, {18, 1}}) {
            casts.clear();
            Stun(float(steps) * Time::step);
            Tick();
            press();
            Tick(100);
            EXPECT_EQ(std::ranges::count(casts, skillId), times) << skillId << " " << steps;
        }
    }
}

TEST_F(HeroControls, ATurnAloneDropsNoDashThatWaitsForTheGround) {
    const auto& dash = fighter->GetComponent<SkillComponent>()->equippedSkills->GetDash().skillId;
    for (bool isLetGo : {true, false}) {
        casts.clear();
        controls->Steer({1, 0});
        Tick(5);
        controls->Jump();
        Tick(8);
        controls->Dash();
        Tick(12);
        controls->Dash();
        Tick(8);
        if (isLetGo) {
            controls->EndSteering();
            Tick(1);
        }
        controls->Steer({-1, 0});
        Tick(80);
        EXPECT_EQ(std::ranges::count(casts, dash), 2) << isLetGo;
        controls->EndSteering();
        Tick(60);
    }
}

TEST_F(HeroControls, ASkillComesBeforeTheBlowOfAButtonHeldInAStun) {
    Stun(20 * Time::step);
    controls->Attack();
    Tick(4);
    controls->CastSkill(0);
    Tick(30);
    EXPECT_EQ(casts, std::vector{fighter->GetComponent<SkillComponent>()->equippedSkills->GetActive(1).skillId});
}

TEST_F(HeroControls, NoSkillThatIsntReadyLetsHimRunAgainstTheThumb) {
    const int untilReady = StepsUntilReady();
    controls->CastSkill(0);
    Tick(untilReady - 28);
    controls->Steer({1, 0});
    Tick(5);
    controls->Steer({-1, 0});
    controls->CastSkill(0);
    Tick(4);
    for (int step = 0; step < 15; ++step) {
        controls->Steer({1, 0});
        Tick();
    }
    EXPECT_EQ(fighter->GetComponent<CharacterMediatorComponent>()->GetDirection(), Direction::Right);
}

// A runner dashes back from his foe, and looks at him again.
struct Dodge : HeroControls {
    void Begin(bool strikes = false) {
        controls->Steer({1, 0});
        Tick(20);
        casts.clear();
        controls->Steer({-1, 0});
        controls->Dash();
        if (strikes) TapAttack();
    }
    void LookAhead(bool letsGoFirst) {
        if (letsGoFirst) controls->EndSteering();
        Tick(1);
        controls->Steer({1, 0});
    }
    void End() {
        controls->EndSteering();
        Tick(80);
    }
    const EquippedSkills& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
};

TEST_F(Dodge, GetsHimAwayHoweverSoonHeLooksAhead) {
    for (bool letsGoFirst : {false, true})
        for (int steps : {4, 6, 8}) {
            Begin();
            const float from = X();
            Tick(steps);
            LookAhead(letsGoFirst);
            Tick(3);
            controls->EndSteering();
            Tick(40);
            EXPECT_EQ(casts, std::vector{skills.GetDash().skillId}) << letsGoFirst << steps;
            EXPECT_LT(X() - from, -3) << letsGoFirst << steps;
            EXPECT_EQ(fighter->GetComponent<CharacterMediatorComponent>()->GetDirection(), Direction::Right);
            End();
        }
}

TEST_F(Dodge, GetsHimAwayThoughABlowSlowsTheBattleMeanwhile) {
    controls->Steer({-1, 0});
    Tick(5);
    controls->Dash();
    Tick(3);
    Frame(0.1);
    LookAhead(false);
    EXPECT_LT(WayIn(12), -1.5f);
}

TEST_F(Dodge, IsOnlyOneForWhoTapsTwiceAndStrikesHisFoe) {
    for (int apart : {6, 9, 12}) {
        Begin();
        Tick(apart);
        controls->Dash();
        Tick(6);
        LookAhead(false);
        Tick(2);
        TapAttack();
        Tick(60);
        EXPECT_EQ(casts, (std::vector{skills.GetDash().skillId, skills.GetCombo(1).skillId})) << apart;
        End();
    }
}

TEST_F(Dodge, EndsWithABlowAhead) {
    for (bool letsGoFirst : {false, true})
        for (int steps : {5, 8, 11}) {
            Begin();
            Tick(steps);
            LookAhead(letsGoFirst);
            Tick(3);
            TapAttack();
            Tick(6);
            EXPECT_EQ(casts, (std::vector{skills.GetDash().skillId, skills.GetCombo(1).skillId})) << steps;
            EXPECT_EQ(fighter->GetComponent<CharacterMediatorComponent>()->GetDirection(), Direction::Right) << steps;
            End();
        }
}

TEST_F(Dodge, EndsWithASkillAhead) {
    for (int steps : {6, 10, 14}) {
        Begin();
        Tick(steps);
        LookAhead(false);
        Tick(2);
        controls->CastSkill(0);
        Tick(6);
        EXPECT_EQ(casts, (std::vector{skills.GetDash().skillId, skills.GetActive(1).skillId})) << steps;
        EXPECT_EQ(fighter->GetComponent<CharacterMediatorComponent>()->GetDirection(), Direction::Right) << steps;
        End();
        Tick(800);
    }
}

TEST_F(Dodge, OutlastsASkillThatGetsReadyMeanwhile) {
    const int untilReady = StepsUntilReady(), readyAfter = 12;
    for (int pressed : {-10, 2})
        for (bool looksAhead : {false, true}) {
            controls->CastSkill(0);
            Tick(untilReady - readyAfter - 20);
            controls->Steer({1, 0});
            Tick(20 + std::min(pressed, 0));
            if (pressed < 0) controls->CastSkill(0);
            Tick(std::max(-pressed, 0));
            casts.clear();
            const float from = X();
            controls->Steer({-1, 0});
            controls->Dash();
            Tick(6);
            if (pressed > 0) controls->CastSkill(0);
            if (looksAhead) LookAhead(false);
            WaitFor("Skill");
            EXPECT_LT(X() - from, -3.5f) << pressed << looksAhead;
            End();
            Tick(untilReady);
        }
}

TEST_F(Dodge, GetsHimAwayThoughTheThumbFollowsLateAndSoonLooksAhead) {
    controls->Steer({1, 0});
    Tick(20);
    controls->Dash();
    Tick(3);
    controls->Steer({-1, 0});
    Tick(5);
    controls->Steer({1, 0});
    EXPECT_LT(WayIn(12), -2);
}

TEST_F(Dodge, HitsWithItsBlowHoweverSoonHeLooksAhead) {
    Begin(true);
    Tick(5);
    LookAhead(false);
    Tick(50);
    EXPECT_EQ(casts, (std::vector{skills.GetDash().skillId, skills.GetDashAtk().skillId}));
}

TEST_F(HeroControls, ADashGoesWhereTheStickTurnsWithItThoughItHadTurnedJustBefore) {
    for (int late : {0, 1, 2}) {
        controls->Steer({-1, 0});
        Tick(20);
        controls->Steer({1, 0});
        Tick(4);
        controls->Dash();
        Tick(late);
        controls->Steer({-1, 0});
        EXPECT_LT(WayIn(25), -2) << late;
        Tick(40);
    }
}

TEST_F(HeroControls, WhoFleesWithTwoDashesAndLooksBackDoesntDashIntoHisFoe) {
    for (int steps : {7, 9, 11}) {  // from the second press
        controls->Steer({-1, 0});
        Tick(30);
        casts.clear();
        controls->Dash();
        Tick(18);
        controls->Dash();
        Tick(steps);
        controls->Steer({1, 0});
        Tick(60);
        EXPECT_EQ(casts.size(), 2u) << steps;
    }
}

TEST_F(HeroControls, ADashBackGoesWhereTheThumbTurnsWithIt) {
    for (auto [apart, steps] : {std::pair{18, 0}, {18, 3}, {12, 0}, {12, 2}}) {  // from the press to the turn
        controls->Steer({-1, 0});
        controls->Dash();
        Tick(apart);
        controls->Dash();
        Tick(steps);
        controls->Steer({1, 0});
        Tick(8);
        EXPECT_GT(WayIn(10), 1.5f) << steps;
        Tick(60);
    }
}

}
}
