/*
 * Plays scripted presses and stick moves on HeroInput and checks what the hero really does in a
 * running battle. Play turns a line of words and step counts into calls on the controls, the
 * observer notes each skill cast, Pass moves time on and adds runs, and Deeds tells the whole
 * record as one text. Expect compares such texts row by row on one hero and calls Rest before each
 * row. The later tests put auto play, a disabled input system and heroes with other skills beside
 * the controls.
 */
#include "game/dungeon/controls/hero_input.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/input/input_mapping.h"
#include "game/battle/input/input_system.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/status/character_events.h"
#include "game/battle/world/entity_world.h"
#include "tests/unit/fighters/fighters.h"

namespace dungeon {
namespace {

using namespace battle;

struct HeroControls : Fighters {
    explicit HeroControls(int groupId = 1, std::vector<int> skills = {1001, 1003}, bool hasForm = false) {
        // The mapping is entered before the controls connect and before the hero is made, so that
        // it is there for whatever looks it up.
        DungeonService::SetEntry(DungeonBlackBoardName::INPUT_MAPPING_DATA, mapping);
        controls->Connect();
        if (hasForm) PreloadArcaneForm();
        controls->target = Hero(HeroArgs(groupId, 1, std::move(skills)));
        DungeonService::Observer()->ListenOnCastSkill([this](int, const std::string& id) {
            // The direction is read at the moment of the cast, so a later turn doesn't change what
            // is told of this deed.
            deeds.push_back({NameOf(id), int(Body().GetDirection())});
        });
    }

    // Words are what the hands do, and numbers the steps that pass: "right 20 dash 3 left 30". A stun says how long it
    // is, and the thumb where it goes.
    void Play(const std::string& hands) {
        std::istringstream words(hands);
        // Takes the next word as a value, so "thumb 0.6 1" steers to 0.6 and then lets one step
        // pass.
        const auto number = [&] {
            float value = 0;
            words >> value;
            return value;
        };
        for (std::string word; words >> word;) {
            if (std::isdigit(word[0])) Pass(std::stoi(word));
            else if (word == "stun") Stun(number() * Time::step);
            else if (word == "thumb") controls->Steer({number(), 0});
            else if (word == "right" || word == "left") controls->Steer({word == "right" ? 1.0f : -1.0f, 0});
            else if (word == "free") controls->EndSteering();
            else if (word == "tap") Play("hold release");
            else if (word == "hold") controls->Attack();
            else if (word == "release") controls->AttackRelease();
            else if (word == "dash") controls->Dash();
            else if (word == "jump") controls->Jump();
            else controls->CastSkill(word == "skill" ? 0 : 1);
        }
    }

    // Where he looked, and in brackets what had been broken off before it could do anything: "(dash>) dash< run<". A
    // leap is the long jump out of a dash.
    std::string Deeds() const {
        std::string text;
        for (auto& deed : deeds) {
            // A dash is whole from 15 steps on and a blow from 12. The others need none, so only
            // these two can stand in brackets.
            const bool isWhole = deed.steps >= (deed.name == "dash" ? 15 : deed.name == "blow" ? 12 : 0);
            const std::string told = deed.name + (deed.way > 0 ? '>' : '<');
            text += (text.empty() ? "" : " ") + (isWhole ? told : "(" + told + ")");
        }
        return text;
    }

    // The hero stands again, looks to the right and has his skills.
    void Rest() {
        // Lets go of everything and waits long enough for old deeds to end. Two steps to the right
        // turn him but are too few to be noted as a run.
        Play("release free 100 right 2 free 5");
        for (auto& [id, requirement] : Character()->GetSkillCastingRequirements())
            if (requirement->GetCooldown()) requirement->GetCooldown()->Reset();
        // Comes last, because the steps played above may have noted deeds of their own.
        deeds.clear();
    }

    CharacterMediatorComponent& Body() const { return *fighter->GetComponent<CharacterMediatorComponent>(); }
    // Gives the way with its sign, below zero to the left. It uses Tick and not Pass, so nothing
    // is added to the deeds.
    float WayIn(int steps) {
        const float from = Body().Position().x;
        Tick(steps);
        return Body().Position().x - from;
    }

    const Ref<InputMappingDataManager> mapping = Make<InputMappingDataManager>();
    const Ref<HeroInput> controls = Make<HeroInput>();

private:
    struct Deed {
        std::string name;
        int way;
        int steps = 0;
    };

    void Pass(int steps) {
        constexpr int longEnough = 5;  // else he only turned
        for (; steps > 0; --steps) {
            Tick();
            // Counts from 0 on the first step in a state. A run is therefore noted on its sixth
            // step, and only once, as the count must equal 5 exactly.
            stepsInState = std::exchange(lastState, State()) == State() ? stepsInState + 1 : 0;
            const int way = int(Body().GetDirection());
            if (State() == "Run" && stepsInState == longEnough) deeds.push_back({"run", way});
            else if (!deeds.empty() && stepsInState > 0) ++deeds.back().steps;
            const bool isLeap = fighter->GetComponent<MovementComponent>()->isDashJump;
            // The cast itself only says "jump". Whether it came out of a dash shows in the
            // movement afterwards, so the deed is renamed.
            if (isLeap && !deeds.empty() && deeds.back().name == "jump") deeds.back().name = "leap";
        }
    }

    std::string NameOf(const std::string& id) const {
        const auto& skills = *fighter->GetComponent<SkillComponent>()->equippedSkills;
        if (id == skills.GetDash().skillId) return "dash";
        // The second jump may be asked for only if there is one, so Has2ndJump has to come first.
        if (id == skills.GetJump().skillId || (skills.Has2ndJump() && id == skills.Get2ndJump().skillId)) return "jump";
        // GetActive counts from 1 and CastSkill from 0, so this is the skill that the word "skill"
        // casts.
        if (id == skills.GetActive(1).skillId) return "skill";
        if (id == skills.GetDashAtk().skillId || id == skills.GetJumpAtk(1).skillId) return "strike";
        // The second skill is known only by its ending 1003. Another skill in that slot would be
        // told as a blow, like everything that matches nothing here.
        return id == skills.GetJumpAtk(2).skillId ? "strike" : id.ends_with("_1003") ? "other" : "blow";
    }

    std::vector<Deed> deeds;
    std::string lastState;
    int stepsInState = 0;
};

struct Row {
    const char *hands, *deeds;
};

void Expect(HeroControls& hero, std::initializer_list<Row> rows) {
    for (auto& [hands, deeds] : rows) {
        // The rows share a hero, so his place, his state and his cooldowns must not be carried
        // from one row to the next.
        hero.Rest();
        hero.Play(hands);
        EXPECT_EQ(hero.Deeds(), deeds) << hands;
    }
}

TEST_F(HeroControls, DoEachPressAsSoonAsHeCanIfThatIsSoon) {
    // A press that can't be done yet is kept, but not for long: a dash pressed 18 steps before a
    // stun ends still comes, one pressed 32 steps before is forgotten, and a tap outlasts 28.
    // Likewise a dash pressed 6 steps into the skill is lost, and one pressed after 25 follows it.
    Expect(*this, {{"tap 60", "blow>"},
                   {"hold 12 release 60", "blow>"},
                   {"tap 7 tap 7 tap 150", "blow> blow> blow>"},
                   {"stun 18 dash 60", "dash>"},
                   {"stun 32 dash 60", ""},
                   {"stun 28 tap 60", "blow>"},
                   {"stun 18 dash 3 tap 60", "(dash>) strike>"},
                   {"skill 6 dash 100", "skill>"},
                   {"skill 25 dash 100", "skill> dash>"},
                   {"skill 6 other 100", "skill> other>"},
                   {"skill 15 other 25 dash 100", "skill> other> dash>"},
                   {"jump 6 other 100", "jump> other>"},  // which needs the ground
                   {"jump 8 skill 8 dash 100", "jump> skill>"},
                   {"jump 20 jump 100", "jump>"},
                   {"jump 30 jump 60", "jump> jump>"},
                   {"dash 8 dash 100", "dash> dash>"},
                   {"dash 4 dash 100", "dash>"}});  // a nervous finger
}

TEST_F(HeroControls, GiveUpOlderBlowsForADashAJumpASkillOrAPush) {
    // Blows that still wait are dropped, while the one under way may land. A single step can
    // decide: with left after 7 + 6 + 6 steps the second blow never shows, after 7 + 6 + 7 it has
    // begun and is broken off. Presses without a step between them work in either order: tap and
    // dash give a strike, jump and dash a leap.
    Expect(*this, {{"tap 6 tap 6 tap 3 dash 60", "blow> dash>"},
                   {"tap 6 tap 6 tap 3 jump 60", "blow> jump>"},
                   {"tap 6 tap 6 tap 3 skill 60", "blow> skill>"},
                   {"tap 6 tap 6 tap 3 left 40", "blow> run<"},
                   {"tap 6 tap 6 tap 3 right 40", "blow> run>"},
                   {"tap 7 tap 6 tap 6 left 40", "blow> run<"},
                   {"tap 7 tap 6 tap 7 left 40", "blow> (blow>) run<"},
                   {"stun 20 tap 6 tap 6 left 40", "run<"},
                   {"tap dash 60", "(dash>) strike>"},  // at once
                   {"dash tap 60", "(dash>) strike>"},
                   {"tap 2 dash 60", "(blow>) (dash>) strike>"},
                   {"dash 2 jump 60", "(dash>) leap>"},
                   {"dash jump 60", "(dash>) leap>"},
                   {"jump dash 60", "(dash>) leap>"},
                   {"jump 2 dash 60", "jump> dash>"}});
}

TEST_F(HeroControls, GetAwayWhateverWasPressedBeside) {
    // Of a skill and a dash pressed 3 steps apart the dash goes first, whichever was pressed
    // first. Pressed 8 steps into a dash, the skill cuts it short, but if both were pressed during
    // a stun the dash is done in full. In the middle of a skill a dash is dropped for the jump
    // pressed 5 steps after it.
    Expect(*this, {{"tap 6 tap 6 tap 1 dash 60", "blow> dash>"},
                   {"tap 6 tap 6 dash 4 tap 60", "(blow>) dash> strike>"},
                   {"tap 18 tap 2 dash 60", "blow> dash>"},  // a tap for each blow
                   {"tap 6 tap 6 tap 1 left 40", "blow> run<"},
                   {"stun 20 jump 5 dash 60", "dash>"},
                   {"stun 20 dash 5 jump 60", "(dash>) leap>"},
                   {"stun 20 dash 3 dash 100", "dash>"},
                   {"stun 20 dash 8 tap 60", "dash> strike>"},
                   {"skill 10 dash 5 jump 60", "skill> jump>"},  // only a jump ends the skill
                   {"skill 10 jump 5 dash 60", "skill> jump> dash>"},
                   {"skill 3 dash 100", "dash> skill>"},
                   {"dash 3 skill 100", "dash> skill>"},
                   {"skill 3 jump 100", "jump> skill>"},
                   {"dash 8 skill 100", "(dash>) skill>"},
                   {"stun 16 dash 3 skill 100", "dash> skill>"},
                   {"stun 16 dash 12 skill 100", "dash> skill>"},
                   {"stun 16 jump 8 skill 100", "jump> skill>"},
                   {"jump 10 dash 2 skill 100", "jump> dash> skill>"},
                   {"skill 25 dash 8 other 100", "skill> dash> other>"}});
}

TEST_F(HeroControls, DashPastABlowBeforeACalmTapStrikesOutOfIt) {
    // The tap comes 3 steps after the dash is pressed but has to wait. 7 steps later he still
    // dashes, and by 4 steps more the strike has begun.
    Play("tap 16 dash 3 tap 7");
    EXPECT_EQ(State(), "Dash");
    Play("4");
    EXPECT_EQ(State(), "DashAttack1");
}

TEST_F(HeroControls, RiseAboveALowBlowHoweverAttackIsTapped) {
    // Each row ends 12 steps after its jump is pressed, as in 3 + 7 + 2, so the same height can be
    // asked of all of them wherever the taps lie.
    for (auto* hands : {"jump 12", "tap 7 tap 5 jump 3 tap 7 tap 2", "tap 18 tap 2 jump 12", "tap 16 jump 3 tap 9"}) {
        Rest();
        Play(hands);
        EXPECT_GT(Body().Position().y, 2) << hands;
    }
}

TEST_F(HeroControls, GoWhereTheStickPointsByThenOrWasPushedWithThePress) {
    // A push shortly after the press still counts: with left 4 steps after the dash, the dash to
    // the right is given up for one to the left. A push let go just before a tap counts as well.
    // The thumb rows cross the middle in single steps from 0.6 to -0.3, and the last value
    // decides.
    Expect(*this, {{"right 20 dash 4 left 30", "run> (dash>) dash<"},
                   {"right 20 left dash 3 right 40", "run> dash< run>"},
                   {"right 20 left 3 free tap 40", "run> blow<"},
                   {"tap 4 left 2 free 40", "(blow>) blow<"},
                   {"skill 3 left 20", "skill<"},
                   {"jump 10 dash 3 left 20", "jump> dash<"},
                   {"stun 14 dash 10 left 40", "dash< run<"},
                   {"right 20 skill 1 thumb 0.6 1 thumb 0.3 1 thumb 0 1 thumb -0.3 20", "run> skill<"},
                   {"right 20 thumb 0.6 1 tap thumb 0.3 1 thumb 0 1 thumb -0.3 1 free 40", "run> blow<"}});
}

TEST_F(HeroControls, EndADashOnlyByAPressAndStrikeOnButNotOutOfADashOrJump) {
    // Pushing the stick alone lets a dash on the ground run out, while a push together with a tap
    // or a second dash ends it and goes the new way. A button held through a dash or jump goes on
    // with plain blows or nothing, where a fresh tap would give a strike.
    Expect(*this, {{"tap 6 left 40", "(blow>) run<"},
                   {"tap 8 left 40", "blow> run<"},  // it was about to hit
                   {"dash 8 left 60", "dash> run<"},
                   {"dash 8 left 4 tap 40", "(dash>) blow< run<"},
                   {"dash 8 left 2 dash 40", "(dash>) dash< run<"},
                   {"jump 10 dash 8 left 20", "jump> dash>"},
                   {"jump 10 tap 2 left 50", "jump> strike> run<"},
                   {"hold 60 release 60", "blow> blow> blow>"},
                   {"hold 20 dash 60", "blow> dash> blow> blow>"},
                   {"hold 20 jump 35", "blow> jump>"}});
}

TEST_F(HeroControls, RunAwayAtOnceThoughAttackIsLetGoALittleLater) {
    // The first two rows differ only in the release 5 steps after the push. With it he breaks off
    // and runs, without it he turns and strikes on to the left.
    Expect(*this, {{"hold 35 left 5 release 40", "blow> blow> run<"},
                   {"hold 35 left 45", "blow> blow> blow< blow<"},
                   {"right 20 hold 7 left 3 release 40", "run> (blow>) run<"}});
}

// ---- The stick

TEST_F(HeroControls, TurnOnlyWithAClearMoveOfTheThumb) {
    // The rows follow on from each other. From a run to the right, -0.2 doesn't turn him but -0.4
    // does, and then 0.2 doesn't turn him back. From rest, 0.2 doesn't even set him going.
    for (auto [x, way] : {std::pair{-0.2f, 0}, {0.2f, 0}, {0.8f, 1}, {-0.2f, 1}, {-0.4f, -1}, {0.2f, -1}}) {
        controls->Steer({x, 0.1f});
        Tick(6);
        const float moved = WayIn(2);
        // The difference gives 1, 0 or -1 for right, standing and left.
        EXPECT_EQ((moved > 0) - (moved < 0), way) << x;
    }
}

TEST_F(HeroControls, LetHimStandWhileTheThumbRestsInTheMiddle) {
    auto wayWith = [&](float x, float y = 0) {
        // The same place is sent for ten steps on end, so that the thumb counts as resting there
        // and not as passing through.
        for (int step = 0; step < 10; ++step) {
            controls->Steer({x, y});
            Tick();
        }
        return WayIn(2);
    };
    EXPECT_GT(wayWith(1), 0);
    // 0.1 to the side is enough with the thumb pushed fully up, but not with the thumb at 0.4, as
    // the next check shows.
    EXPECT_GT(wayWith(0.1f, 1), 0) << "at the rim";
    EXPECT_EQ(wayWith(-0.1f, 0.4f), 0);
    EXPECT_GT(wayWith(0.4f), 0);
    EXPECT_LT(wayWith(-0.4f), 0);
}

TEST_F(HeroControls, TurnHimWithATapAtTheStickHoweverShortAndNotBackAgain) {
    for (auto [way, steps] : {std::pair{-1, 0}, {1, 1}, {-1, 2}, {1, 3}}) {
        controls->Steer({0.8f * float(way), 0});
        // With 0 steps the stick is let go before the battle has moved on at all, and he has to
        // turn nevertheless.
        Tick(steps);
        controls->EndSteering();
        Tick(10);
        EXPECT_EQ(int(Body().GetDirection()), way) << steps;
        EXPECT_EQ(State(), "Idle");
    }
    // Something other than the stick turns him here, and the controls must not repeat the last
    // push to the right.
    Body().UpdateDirection(Direction::Left);
    Tick(10);
    EXPECT_EQ(Body().GetDirection(), Direction::Left);
}

TEST_F(HeroControls, LetHimStrikeAtOnceThoughTheThumbTrembles) {
    Play("right 20 hold");
    for (int step = 0; step < 5; ++step) {
        // The stick moves by 0.04 with each step, which must not pass for a new push that delays
        // the blow or breaks it off.
        controls->Steer({step % 2 == 0 ? 0.76f : 0.8f, 0});
        Tick();
    }
    EXPECT_EQ(State(), "ComboAttack2");
}

// ---- Beside others who tell him what to do

TEST_F(HeroControls, TakeHimFromAutoPlayUntilWhatWasPressedIsOver) {
    const auto hero = fighter;
    const auto mind = hero->GetComponent<NewMonsterAIComponent>();
    const auto input = hero->GetComponent<CharacterInputComponent>()->characterInput;
    Monster();
    // Time goes on around the hero again, after the monster has been added for him to fight.
    Follow(hero);
    for (auto [hands, way] : {std::pair{"left", 0.9f}, {"dash", 3.0f}}) {
        mind->SetEnable(true);
        // Waits until auto play holds an attack, so that the hands have to take over in the middle
        // of it. The 500 steps keep the loop from running forever.
        for (int step = 0; step < 500 && !input->IsInputAttack(); ++step) Tick();
        ASSERT_TRUE(input->IsInputAttack()) << hands;
        Play(hands);
        // The size alone is compared, since he may be facing either way when he dashes.
        EXPECT_GT(std::abs(WayIn(18)), way) << hands;
        EXPECT_FALSE(mind->Enable()) << hands;
        controls->EndSteering();
        Tick(20);
        EXPECT_TRUE(mind->Enable()) << hands;
    }
    // The second press comes during the cooldown and can't be done, so it must not take the hero
    // from auto play.
    Play("skill 100 skill 3");
    EXPECT_TRUE(mind->Enable()) << "that skill still cools down";
    Play("hold 60");
    EXPECT_FALSE(mind->Enable()) << "attack is held";
}

TEST_F(HeroControls, StrikeOnForAHeldButtonWhateverTookHimMeanwhile) {
    const auto input = fighter->GetComponent<CharacterInputComponent>()->characterInput;
    const auto system = DungeonService::World()->systemManager->GetSystem<UniversalInputSystem>();
    controls->Attack();
    Tick(20);
    for (bool on : {false, true}) {
        system->enable = on;
        // Drops the attack that the controls had pressed. With the system off no cast may follow,
        // and once it is on again the button still held has to press anew.
        input->ReleaseAllInput();
        casts.clear();
        Tick(60);
        EXPECT_EQ(!casts.empty(), on);
    }
    controls->AttackRelease();
    Tick(3);
    EXPECT_FALSE(input->IsInputAttack());
}

// ---- Other heroes

struct KnightControls : HeroControls {
    KnightControls() : HeroControls(4, {1007}) {}
};

TEST_F(KnightControls, CastASkillThatFreesHerBeforeSheCanTurn) {
    // The stun lasts 60 steps, of which 5 pass before left and the skill are pressed. The skill
    // must come within 8 steps, deep in the stun, and still goes to the right because she can't
    // turn yet.
    Expect(*this, {{"stun 60 5 left skill 8", "skill>"}});
}

struct StormcallerControls : HeroControls {
    // The base class has already made the fighter when this body runs, so he can be set as the
    // main one.
    StormcallerControls() : HeroControls(3, {1001, 1008}, true) { mapping->SetMain(fighter); }
};

TEST_F(StormcallerControls, TurnOutOfADashByAStrike) {
    // No attack is pressed in the first two rows. The strike is what ends the dash to the right,
    // after which he dashes to the left.
    Expect(*this, {{"right 20 dash 1 left 60", "run> (dash>) strike> dash< run<"},
                   {"right 20 dash 5 left 60", "run> (dash>) strike> dash< run<"},
                   {"jump 4 jump 60", "jump> jump>"}});
}

TEST_F(StormcallerControls, CutNoRayShortThatAutoPlayHolds) {
    mapping->SetInputAttack(fighter, ActionType::CAST_SKILL1);
    // Presses the mapped action directly and not through the controls. Their own attack button is
    // up, and they must not take that as a reason to release the ray.
    Press(ActionType::CAST_SKILL1);
    ASSERT_FALSE(casts.empty());
    Tick(30);
    EXPECT_TRUE(fighter->GetComponent<CharacterInputComponent>()->characterInput->IsHoldingAttack());
}

// In that form his attack is a ray, and his dash a flash that a ray would end.
TEST_F(StormcallerControls, DoTheSameInTheArcaneForm) {
    // Attack and dash now stand for other skills, so the same buttons cast ray and flash. The raw
    // ids are compared, because NameOf would tell these skills as blows.
    mapping->SetInputAttack(fighter, ActionType::CAST_SKILL3);
    mapping->SetInputDash(fighter, ActionType::CAST_SKILL5);
    const std::string ray = "3_2_1001", flash = "3_2_10";
    // A tap 8 steps into the flash waits until it is over. A button held into the flash and
    // released 8 steps later starts no second ray.
    for (auto& [hands, wanted] : {std::pair<std::string, std::vector<std::string>>{"tap 8 tap 100", {ray}},
                                  {"dash 8 tap 100", {flash, ray}},
                                  {"hold 40 dash 8 release 100", {ray, flash}}}) {
        Rest();
        casts.clear();
        Play(hands);
        EXPECT_EQ(casts, wanted) << hands;
    }
}

}
}
