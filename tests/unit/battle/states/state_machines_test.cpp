/*
 * Drives fighters step by step through taps, held buttons, steering, stuns and death, and checks
 * which action states are stacked, how long they last and which skills are cast. Input goes in
 * through the fixture's helpers or straight into the fighter's input and event components, and the
 * outcome is read from the state machine, the cast list and the character. State lists run from
 * the bottom up, so "Idle JumpFall Dash" is a dash above a fall above standing. A step is 0.02
 * seconds, which makes a stun of 0.5 last 25 steps. Expected counts start from wherever the
 * preceding input left the fighter, so the order of calls matters.
 */
#include "engine/render/clips.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/battle/status/character_events.h"
#include "tests/unit/fighters/fighters.h"

namespace battle {
namespace {

using enum ActionType;
using Ids = std::vector<std::string>;

// The accessors look their component up at the moment of the call, so they answer for the fighter
// that is current then.
struct ActionStates : Fighters {
    Vector3 Position() const { return Character()->Position(); }
    Ref<CharacterEvent> Events() const { return fighter->GetComponent<CharacterEventComponent>()->characterEvent; }
    Ref<CharacterInput> Input() const { return fighter->GetComponent<CharacterInputComponent>()->characterInput; }
    // Twelve steps past the tap the hero is well off the ground; the fall test counts on a height
    // above 1 here.
    void Jump() {
        Tap(JUMP);
        Tick(12);
    }
};

TEST_F(ActionStates, AHeroSpawnsRunsAndStandsAgain) {
    Follow(templates->CreateMainCharacter(HeroArgs()));
    Ids changes;
    // A ">" marks a state newly entered and a "<" one that was waiting below and is resumed, so
    // "Run<Idle" means that Run came off the stack and Idle went on.
    machine->ListenToStateTransition([&](const std::string& from, const std::string& to, bool resume) {
        changes.push_back(from + (resume ? "<" : ">") + to);
    });
    EXPECT_NEAR(StepsIn("Spawn"), 62, 2);
    Steer(-1);
    Tick(10);
    EXPECT_EQ(States(), "Idle Run");
    EXPECT_LT(Position().x, -0.5f);
    Steer(0);
    EXPECT_EQ(changes, (Ids{"Spawn>Idle", "Idle>Run", "Run<Idle"}));
}

// The state names run one ahead of the blows: ComboAttack2 casts 1_1_1 and ComboAttack4 casts
// 1_1_3. With the button still held, the chain wraps round to the first blow, hence the fourth
// cast.
TEST_F(ActionStates, HoldingAttackChainsTheComboAtTheEndOfEachActivePart) {
    Hero();
    Press(ATTACK);
    for (auto* blow : {"ComboAttack2", "ComboAttack3", "ComboAttack4"}) EXPECT_EQ(StepsIn(blow), 22) << blow;
    EXPECT_EQ(States(), "Idle ComboAttack2");
    EXPECT_EQ(casts, (Ids{"1_1_1", "1_1_2", "1_1_3", "1_1_1"}));
}

// The second press counts from step 12 to step 21. At 11 it is lost, and at 22 the active part is
// over, so the press starts again with 1_1_1 instead of going on to 1_1_2.
TEST_F(ActionStates, APressCountsOnlyInTheActivePartAndBeginsAnewInTheRecovery) {
    Hero();
    struct Case {
        int pressAt;
        Ids cast;
    };
    for (auto& [pressAt, cast] : {Case{11, {"1_1_1"}}, Case{12, {"1_1_1", "1_1_2"}}, Case{21, {"1_1_1", "1_1_2"}},
                                  Case{22, {"1_1_1", "1_1_1"}}}) {
        casts.clear();
        Tap(ATTACK);
        // The pause is two steps shorter than pressAt, so a press at 12 follows ten plain steps.
        Tick(pressAt - 2);
        Tap(ATTACK);
        WaitFor("Idle");
        EXPECT_EQ(casts, cast) << pressAt;
    }
    Tap(ATTACK);
    // A lone tap plays the recovery as well and takes 39 steps, against 22 when a held button
    // chains on.
    EXPECT_EQ(StepsIn("ComboAttack2"), 39);

    casts.clear();
    Tap(ATTACK);
    Tick(12);
    Tap(ATTACK);
    // The press after twelve plain steps lies inside the window and would have brought 1_1_2;
    // forgetting it must leave the first blow alone.
    Input()->ForgetNextBlow();  // as when the fight ends
    WaitFor("Idle");
    EXPECT_EQ(casts, Ids{"1_1_1"});
}

// A bonus of 50 plays the clip at 1.5 times its speed, so the 22 steps of the active part shrink
// to 22 / 1.5, rounded up to 15. The window for the next tap does not shrink with it.
TEST_F(ActionStates, AttackSpeedQuickensTheComboButAsksForNoQuickerTaps) {
    auto args = HeroArgs();
    args->abilities->BonusAttackSpeed = 50;
    Hero(args);
    Press(ATTACK);
    EXPECT_EQ(StepsIn("ComboAttack2"), 15);
    EXPECT_FLOAT_EQ(args->instance->GetBelow<ClipPlayer>()->Find("Attack1")->speed, 1.5f);

    Press(ATTACK_RELEASE);
    for (int run : {0, 1}) {
        Steer(0);
        WaitFor("Idle");
        casts.clear();
        Steer(run);
        Tap(ATTACK);
        // Eighteen steps are past the quickened active part of 15 but still within the window at
        // normal speed, so the second tap must chain, both standing and running.
        Tick(18);
        Tap(ATTACK);
        EXPECT_EQ(casts, (Ids{"1_1_1", "1_1_2"})) << run;
    }

    Steer(0);
    WaitFor("Idle");
    casts.clear();
    Press(ATTACK);
    Tick(8);
    Press(ATTACK_RELEASE);
    WaitFor("Idle");
    EXPECT_EQ(casts, Ids{"1_1_1"});  // not two blows for one tap
}

// Jump and dash take the place of the blow at once and end its skill. Steering the way he already
// faces lets the blow finish and drops the recovery, about 20 steps instead of 39, while steering
// the other way breaks it off and turns him.
TEST_F(ActionStates, ABlowIsCancelledByJumpDashAndTurningButNotByRunningOn) {
    Hero();
    for (auto [action, states] : {std::pair{JUMP, "Idle JumpFall"}, {DASH, "Idle Dash"}}) {
        Tap(ATTACK);
        Tap(action);
        EXPECT_EQ(States(), states);
        EXPECT_FALSE(Character()->IsSkillOngoing("1_1_1"));
        WaitFor("Idle");
    }
    Tap(ATTACK);
    Steer(1);
    EXPECT_EQ(StepsIn("ComboAttack2"), 20);
    Steer(0);
    Tap(ATTACK);
    Steer(-1);
    EXPECT_EQ(States(), "Idle");
    EXPECT_TRUE(Character()->FacesLeft());
}

TEST_F(ActionStates, LastBlowsEndEvenWithoutARecovery) {
    auto args = HeroArgs();
    // Cut to 13 frames, the animations of these closing blows leave no recovery whose end could
    // finish the state, so it has to finish in another way.
    for (auto* id : {"1_1_3", "1_1_21"}) SkillOn(args->instance, id)->animationLengthInFrame = 13;
    Hero(args);
    Press(ATTACK);
    WaitFor("ComboAttack4");
    Press(ATTACK_RELEASE);
    EXPECT_EQ(StepsIn("ComboAttack4"), 20);

    Tick(20);
    // Starting 35 higher gives the two air blows more time before he can land.
    fighter->GetComponent<CharacterMediatorComponent>()->Move({0, 35, 0});
    Jump();
    Press(ATTACK);
    EXPECT_EQ(States(), "Idle JumpFall JumpAttack1");
    WaitFor("JumpAttack2");
    EXPECT_EQ(StepsIn("JumpAttack2"), 22);
    EXPECT_EQ(States(), "Idle");
}

// Left alone, a dash covers about 4 units in about 22 steps. An attack replaces it on the stack
// and ends its skill 1_1_10.
TEST_F(ActionStates, ADashEndsByItselfOrInItsAttack) {
    Hero();
    Tap(DASH);
    EXPECT_NEAR(StepsIn("Dash"), 22, 2);
    EXPECT_NEAR(Position().x, 4, 0.5f);
    Tap(DASH);
    Tap(ATTACK);
    EXPECT_EQ(States(), "Idle DashAttack1");
    EXPECT_FALSE(Character()->IsSkillOngoing("1_1_10"));
    // This stun is over after 5 steps, well inside the attack. It must neither shorten the 22
    // steps nor leave a Modifier state behind.
    Stun(0.1f);
    EXPECT_EQ(StepsIn("DashAttack1"), 22);
    EXPECT_EQ(States(), "Idle");
}

// The dash begins from standing, so no JumpFall lies beneath the air attacks although he is high
// up. When the second one ends there is just Idle to return to.
TEST_F(ActionStates, TheSecondAirAttackOutOfADashFromStandingEndsStanding) {
    Hero();
    fighter->GetComponent<CharacterMediatorComponent>()->Move({0, 20, 0});
    Tap(DASH);
    Press(ATTACK);
    EXPECT_EQ(States(), "Idle JumpAttack1");
    WaitFor("JumpAttack2");
    StepsIn("JumpAttack2");
    EXPECT_EQ(States(), "Idle");
}

// A dash in the air is laid on top of JumpFall instead of replacing it, so the fall resumes when
// the dash is over and lasts until he lands.
TEST_F(ActionStates, AFallGoesOnAfterADashAndEndsWithTheLanding) {
    Hero();
    Jump();
    EXPECT_GT(Position().y, 1);
    Tap(DASH);
    EXPECT_EQ(States(), "Idle JumpFall Dash");
    StepsIn("Dash");
    EXPECT_EQ(States(), "Idle JumpFall");
    WaitFor("Idle");
    EXPECT_NEAR(Position().y, 0, 0.1f);
    EXPECT_EQ(casts, (Ids{"1_1_30", "1_1_10"}));

    Jump();
    Tap(DASH);
    // Forcing Idle empties the whole stack, the fall beneath the dash included.
    machine->ChangeToIdleState();
    EXPECT_EQ(States(), "Idle");
}

TEST_F(ActionStates, OnlyTheThirdHeroJumpsTwice) {
    for (auto& [group, cast] : {std::pair{1, Ids{"1_1_30"}}, {3, Ids{"3_1_30", "3_1_31"}}}) {
        Hero(group);
        casts.clear();
        Press(JUMP);
        Tick(20);
        EXPECT_EQ(casts, cast);
        // Deletion is carried out by a later update, so the old hero needs this step to go before
        // the next one is built.
        fighter->Delete();
        Tick();
    }
}

// Forcing Idle in mid-air does not give the jump back. The second JUMP still ends the blow, but it
// leads into JumpFall and casts no further 1_1_30.
TEST_F(ActionStates, WhoHasNoJumpLeftFallsOnInItsPlace) {
    Hero();
    Jump();
    machine->ChangeToIdleState();  // as after a hit
    Tap(ATTACK);
    Tap(JUMP);
    EXPECT_EQ(States(), "Idle JumpFall");
    EXPECT_EQ(casts, (Ids{"1_1_30", "1_1_1"}));
    WaitFor("Idle");
}

// Early in a skill a jump is ignored; fifteen steps later another skill may replace it, and that
// one can be left by a jump straight away.
TEST_F(ActionStates, ASkillDropsTheBlowItCutsShortAndHoldsThroughItsWindow) {
    Hero();
    Tap(ATTACK);
    Tap(CAST_SKILL1);
    EXPECT_EQ(States(), "Idle Skill");
    EXPECT_EQ(Character()->OngoingSkills(), Ids{"1_1_1001"});
    Tap(JUMP);
    EXPECT_EQ(State(), "Skill");
    Tick(15);
    Tap(CAST_SKILL2);
    EXPECT_EQ(Character()->OngoingSkills(), Ids{"1_1_1002"});
    Tap(JUMP);
    EXPECT_EQ(States(), "Idle JumpFall");

    WaitFor("Idle");
    Press(CAST_SKILL1);
    EXPECT_EQ(State(), "Idle") << "it is cooling down";
    // The press is still recorded as skill input while the cooldown keeps the state from being
    // entered.
    EXPECT_TRUE(Input()->IsInputSkill());
}

// The stun removes Run from the stack and leaves Idle below. The cast sent during the stun is
// refused and not kept for later, so the cast list stays empty.
TEST_F(ActionStates, AControlEffectTakesThePlaceOfAllButStanding) {
    Hero();
    Steer(1);
    Stun(0.5f);
    Tick();
    EXPECT_EQ(States(), "Idle Modifier");
    Input()->CastSkill(1, "1_1_1001");
    EXPECT_NEAR(StepsIn("Modifier"), 25, 1);
    EXPECT_EQ(casts, Ids());
}

// The stun lasts 25 steps and strikes in the middle of a skill. After 20 he still reels; after 45
// the stun clip must have given way to Idle instead of playing on.
TEST_F(ActionStates, WhoeverIsStunnedInTheMidstOfASkillReelsNoLongerThanThat) {
    Hero();
    Input()->CastSkill(1, "1_1_1001");
    Tick(5);
    DefaultStunInfo reeling{.duration = 0.5f, .animTransitionTime = 0.1f};
    Character()->AddModifier(Make<StunModifier>(reeling, fighter));
    Tick(20);
    EXPECT_EQ(States(), "Idle Modifier") << "or he could strike";
    EXPECT_EQ(Character()->CurrentAnimationName(), "Stun");
    Tick(25);
    EXPECT_EQ(Character()->CurrentAnimationName(), "Idle");
}

TEST_F(ActionStates, WhoeverIsFrozenInTheMidstOfASkillDoesntGoThroughTheRestOfItOnceHeIsFree) {
    Hero();
    Input()->CastSkill(1, "1_1_1001");
    Tick(5);
    // The second freeze comes 20 steps after the first, which would have ended at 25. It therefore
    // holds him until step 45: at 40 he is still in his pose, and at 50 he is free and shows
    // BeHit.
    for (int freeze : {1, 2}) {
        Character()->AddModifier(Make<FreezeModifier>(FreezeBuff{{0.5f}}, fighter));
        Tick(20);
        EXPECT_NE(Character()->CurrentAnimationName(), "BeHit") << "he keeps his pose " << freeze;
    }
    Tick(10);
    EXPECT_EQ(Character()->CurrentAnimationName(), "BeHit");
}

// Skill 4_1_1007 gets through a stun and is laid on top of Modifier, whereas 4_1_1001 is refused.
// Slot 1 is released in between, because both casts use it.
TEST_F(ActionStates, TheFourthHeroHasOneSkillAgainstControlEffects) {
    Hero(4);
    Stun(2);
    Tick();
    Input()->CastSkill(1, "4_1_1001");
    Tick();
    EXPECT_EQ(States(), "Idle Modifier");
    Input()->ReleaseCastSkill(1);
    Input()->CastSkill(1, "4_1_1007");
    Tick();
    EXPECT_EQ(States(), "Idle Modifier Skill");
    WaitFor("Idle");
}

TEST_F(ActionStates, AControlEffectThatEndsUnseenDoesNotHoldTheFighter) {
    Hero(4);
    // Start and end are reported with no step between them, so the machine first looks when the
    // effect is already over.
    auto flinch = [&] {
        Events()->NotifyModifierState(CharacterState::Stun);
        Events()->NotifyModifierState(CharacterState::Default);
    };
    flinch();
    Tick(2);
    EXPECT_EQ(States(), "Idle") << "it ended before the state was first entered";

    Stun(0.1f);
    Tick();
    while (Character()->State() != CharacterState::Default) Tick();
    // The character is back to Default, but the machine still has Modifier on its stack when the
    // cast arrives. Once the skill is over, one more step must clear that leftover.
    Input()->CastSkill(1, "4_1_1007");
    Tick();
    ASSERT_EQ(States(), "Idle Modifier Skill") << "the cast came in the very step in which it ended";
    StepsIn("Skill");
    Tick();
    EXPECT_EQ(States(), "Idle");
}

TEST_F(ActionStates, ADashCutShortByAControlEffectDoesNotShortenTheNext) {
    Hero();
    Tap(DASH);
    Stun(0.5f);
    // The end of the interrupted dash is reported while the stun holds him. If that report were
    // kept, it would end the next dash before its 22 steps.
    Events()->NotifyDashEnd();
    WaitFor("Idle");
    Tap(DASH);
    EXPECT_NEAR(StepsIn("Dash"), 22, 2);
}

TEST_F(ActionStates, ADashThatAnotherMoveForestallsEndsWithItsSkill) {
    Hero();
    Tap(DASH);
    // With its movement request gone the dash never moves him, so no movement can report its end;
    // the state must then close with the skill, after the same 22 steps.
    fighter->GetComponent<MovementComponent>()->movingRequestQueue.clear();
    EXPECT_NEAR(StepsIn("Dash"), 22, 2);
    EXPECT_EQ(Position().x, 0);
}

TEST_F(ActionStates, TheResurrectedStandWhereverTheyDied) {
    Follow(templates->CreateMainCharacter(HeroArgs()));
    // The first death comes during the spawn, before Idle was ever entered, so Die stands alone.
    // Resurrection puts Idle at the bottom, which is why the second death shows "Idle Die".
    for (auto* whenDead : {"Die", "Idle Die"}) {
        Events()->NotifyDie();
        Tick(2);
        EXPECT_EQ(States(), whenDead);
        Events()->NotifyResurrection();
        Tick();
        EXPECT_EQ(States(), "Idle");
    }
}

TEST_F(ActionStates, TheSecondHeroLeapsOutOfADashAndDashesOutOfHisSecondAirAttack) {
    Hero(2);
    // Counts the steps from the tap until he is 0.1 above the ground, giving up at 20. The first
    // call measures a jump out of a dash and the second one from standing, which must take at
    // least three steps longer.
    auto stepsUntilTakeOff = [&] {
        Tap(JUMP);
        int steps = 0;
        for (; steps < 20 && Position().y < 0.1f; ++steps) Tick();
        WaitFor("Idle");
        return steps;
    };
    Tap(DASH);
    int outOfDash = stepsUntilTakeOff();
    EXPECT_GE(stepsUntilTakeOff(), outOfDash + 3);

    fighter->GetComponent<CharacterMediatorComponent>()->Move({0, 35, 0});
    Jump();
    Press(ATTACK);
    Tick(30);
    EXPECT_EQ(States(), "Idle JumpFall JumpAttack2");
    // The stack lists the second air blow as JumpAttack2 while State() answers JumpAttack1, so
    // State() alone cannot tell the two blows apart.
    EXPECT_EQ(State(), "JumpAttack1");
    Tap(DASH);
    EXPECT_EQ(States(), "Idle JumpFall Dash");
}

// An attack right after the start of the dash is dropped, not stored: the dash runs on and ends in
// Idle. Six steps in, the same tap turns it into DashAttack1.
TEST_F(ActionStates, TheThirdHeroIgnoresAttacksEarlyInHisDash) {
    Hero(3);
    Tap(DASH);
    Tap(ATTACK);
    EXPECT_EQ(StepsIn("Dash"), 20);
    EXPECT_EQ(State(), "Idle");
    Tick(20);
    Tap(DASH);
    Tick(6);
    Tap(ATTACK);
    EXPECT_EQ(States(), "Idle DashAttack1");
}

// The dash 3_2_10 swallows CAST_SKILL1 but yields to CAST_SKILL4. Keeping that button down for 45
// steps adds 3_2_1001 after 3_2_1002.
TEST_F(ActionStates, InArcaneFormTheDashGivesWayAndTheRayFollowsAHeldBlast) {
    PreloadArcaneForm();
    Hero(HeroArgs(3, 1, {1001, 1008}));
    Tap(CAST_SKILL5);
    Tap(CAST_SKILL1);
    EXPECT_EQ(casts, Ids{"3_2_10"}) << "other skills are swallowed";
    Press(CAST_SKILL4);
    EXPECT_EQ(Character()->OngoingSkills(), Ids{"3_2_1002"});
    Tick(45);
    EXPECT_EQ(States(), "Idle Skill");
    EXPECT_EQ(casts, (Ids{"3_2_10", "3_2_1002", "3_2_1001"}));
}

// Here the blast is tapped and another button is held. Neither the ray 3_2_1001 nor the dash
// 3_2_10 may follow.
TEST_F(ActionStates, InArcaneFormAHeldDashIsNoHeldBlast) {
    PreloadArcaneForm();
    Hero(HeroArgs(3, 1, {1001, 1008}));
    Tap(CAST_SKILL4);
    Tick(30);
    Press(CAST_SKILL5);
    Tick(20);
    EXPECT_EQ(casts, Ids{"3_2_1002"});
}

TEST_F(ActionStates, TheBareArcaneFormFeelsControlEffectsOnlyOnceItHasMovedAndHasNoCombo) {
    Hero(HeroArgs(3, 2));
    Stun(0.1f);
    Tick(2);
    EXPECT_EQ(States(), "Idle");
    Tick(10);
    // The first stun has run out by now and left no trace. One movement is enough to make the next
    // stun take hold.
    Steer(1);
    Steer(0);
    Tap(ATTACK);
    EXPECT_EQ(State(), "Idle");
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_NE(errors[0].find("State 'ComboAttack2' is not defined"), std::string::npos);
    errors.clear();
    Stun(0.1f);
    Tick();
    EXPECT_EQ(States(), "Idle Modifier");
}

// With the stun's clip he has lost the end of his own, for which he would wait forever.
TEST_F(ActionStates, AMonsterStunnedAsHeAppearsIsThereAfterTheStun) {
    Dummy({.group = BattleUtils::ALLIANCE_GROUP, .tag = "m"});
    Follow(templates->CreateNormalMob(MonsterArgs()));
    Tick(3);
    // The stun of 15 steps takes over the clip while he is still spawning, and Spawn is expected
    // to end at about the same time as the stun.
    Stun(0.3f);
    EXPECT_NEAR(StepsIn("Spawn"), 16, 3);
    EXPECT_EQ(States(), "Idle");
}

TEST_F(ActionStates, AMonstersStunWinsOverHisSkillAndDeathOverBoth) {
    Monster();
    Steer(-1);
    Tap(CAST_SKILL1);
    EXPECT_EQ(States(), "Idle Run Skill");
    Stun(1.2f);
    Tick();
    EXPECT_EQ(States(), "Idle Run Modifier");
    WaitFor("Run");

    // Cast and stun arrive in the same step. The stun wins and the cast list keeps its single
    // entry; death then takes the place of Modifier.
    Input()->CastSkill(1, casts.front());
    Stun(1);
    Tick();
    EXPECT_EQ(States(), "Idle Modifier");
    EXPECT_EQ(casts.size(), 1u);
    fighter->GetComponent<HealthComponent>()->ChangeToDeath(DeathReason::InstantKill);
    Tick(2);
    EXPECT_EQ(States(), "Idle Die");
}

}
}
