/*
 * Checks the rules by which a character casts skills and takes on modifiers. Casting passes
 * through the requirement of the skill, a cooldown and conditions, and then the skill lives in two
 * places, as the channeled one and among the ongoing ones, which can end at different times.
 * Modifiers are accepted or refused by rank and immunity, may replace one another and determine
 * the character's state. A Mark notes how it ended: detached, replaced, or an empty text while it
 * is still attached.
 */
#include "tests/unit/battle/skills/puppet_stage.h"

namespace battle::puppets {
namespace {

using Casting = PuppetStage;
using Attaching = PuppetStage;

// Returns the message of the refusal, or an empty text if there was none. In that case the skill
// has really been cast.
std::string Refusal(const Ref<Character>& character, const std::string& skillId) {
    try {
        character->CastSkill(skillId);
    } catch (const Error& error) {
        return error.Message();
    }
    return "";
}

TEST_F(Casting, ARefusedCastSaysWhyAndStartsNoCooldown) {
    EXPECT_EQ(Refusal(hero, "slam"), "No skill casting requirement found for skill of id 'slam'");
    auto cooldown = Make<TimeCooldown>(1.0f);
    hero->AddSkillCastingRequirement(
        "slam", Make<SkillCastingRequirement>(cooldown, std::vector<Ref<Condition>>{Make<CharacterOnGround>(hero)}));
    hero->grounded = false;
    EXPECT_EQ(Refusal(hero, "slam"), "Skill of id 'slam' is not castable, reason: Char is not on ground");
    // The failed attempts must not have started the cooldown.
    EXPECT_TRUE(cooldown->IsComplete());

    hero->grounded = true;
    Play({}, {}, "slam");
    hero->grounded = false;
    // He is off the ground as well, but the cooldown is reported before any condition.
    EXPECT_EQ(Refusal(hero, "slam"), "Skill of id 'slam' is not castable, reason: Not yet cooled down");
    hero->grounded = true;
    // 51 steps are 1.02 s, just past the cooldown of one second.
    Step(51);
    EXPECT_TRUE(hero->IsSkillCastable("slam"));
    hero->GetSkillCastingRequirement("slam")->SetEnable(false);
    // Cooldown and conditions are both met, so there is no reason to name for a requirement that
    // has been switched off.
    EXPECT_EQ(Refusal(hero, "slam"), "Skill of id 'slam' is not castable, reason: Unknown");
}

TEST_F(Casting, ChannelingEndsBeforeTheSkillDoes) {
    // The skill lasts 0.19 s and is channeled for 0.09 s: channeling ends on the fifth step and
    // the skill on the tenth. The five steps after that must not reach it any more.
    auto skill = Play({}, {0.19f, 0.09f});
    Step(4);
    EXPECT_EQ(hero->ShowChannelingSkillId(), "skill");
    EXPECT_FALSE(hero->IsJumpable());
    Step();
    EXPECT_FALSE(hero->IsChanneling());
    EXPECT_EQ(hero->OngoingSkills(), Diary{"skill"});
    Step(10);
    EXPECT_EQ(skill->steps, 10);
    EXPECT_EQ(skill->finishes, 1);
    EXPECT_TRUE(hero->OngoingSkills().empty());
}

TEST_F(Casting, ASkillInterruptedOnBothRoadsFinishesOnce) {
    auto skill = Play({});
    hero->InterruptSkill("skill");
    // Interrupting by id finishes the skill but leaves it in the channeling place. Clearing that
    // place too must not finish it again.
    EXPECT_TRUE(hero->IsChanneling());
    hero->InterruptChannelingSkill();
    EXPECT_FALSE(hero->IsChanneling());
    EXPECT_EQ(skill->finishes, 1);
}

TEST_F(Casting, WhatADeathHasStoppedIsNeitherOngoingNorInTheWayOfTheNextCast) {
    Play({});
    hero->InterruptOngoingSkills();
    Step();
    EXPECT_FALSE(hero->IsSkillOngoing("skill"));
    auto next = Play({});
    // The new skill has the same id as the stopped one. The interruption must find the new one and
    // not a leftover.
    hero->InterruptSkill("skill");
    EXPECT_EQ(next->finishes, 1);
}

TEST_F(Casting, ASkillThatEndsAnOlderOneIsNotUpdatedTwice) {
    auto oldest = Play({}, {10, 0}, "oldest");
    auto middle = Play({}, {10, 0}, "middle");
    auto newest = Play({EventFrame::OfVfx(0, {})}, {10, 0}, "newest");
    newest->onVfx = [this] { hero->InterruptSkill("oldest"); };
    Step();
    // The newest skill is updated first and removes the oldest before its turn, which therefore
    // counts no step. The removal shifts the list while it is being walked, and the middle one
    // must still be updated exactly once.
    EXPECT_EQ((std::array{oldest->steps, middle->steps, newest->steps}), (std::array{0, 1, 1}));
}

TEST_F(Attaching, RanksAndImmunitiesDecideWhatIsTaken) {
    using enum ModifierType;
    struct Case {
        std::vector<ModifierType> before;
        ModifierType offered;
        bool taken;
        int state;
    };
    // A stunned character refuses the knockback but takes another stun or the stronger freeze.
    // Immune keeps out harmful modifiers but lets healing in, HardCcImmune stops the freeze but
    // not the burn, and Holy beside Immune lets the stun through. Vanish is taken, yet the state
    // remains that of the stun.
    const Case cases[] = {{{}, Bubble, true, 9},           {{Stun}, Knockback, false, 30},
                          {{Stun}, Stun, true, 30},        {{Stun}, Freeze, true, 60},
                          {{Immune}, Burn, false, 0},      {{Immune}, Freeze, false, 0},
                          {{Immune}, Hp, true, 0},         {{HardCcImmune}, Freeze, false, 0},
                          {{HardCcImmune}, Burn, true, 0}, {{Immune, Holy}, Stun, true, 30},
                          {{Stun}, Vanish, true, 30}};
    auto mark = [](ModifierType type) {
        return Make<Mark>(type, type == Hp || type == Immune || type == HardCcImmune || type == Holy);
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(&each - cases);
        auto puppet = Enter("foes", 0);
        for (ModifierType type : each.before) puppet->AddModifier(mark(type));
        auto offered = mark(each.offered);
        EXPECT_EQ(puppet->AddModifier(offered), each.taken);
        // Compares the object itself: a second stun has to take the place of the first, not merely
        // find one of its type there.
        EXPECT_EQ(puppet->FindModifier(each.offered) == offered, each.taken);
        EXPECT_EQ(int(puppet->State()), each.state);
    }
}

TEST_F(Attaching, WhatIsReplacedIsNotDetached) {
    auto stun = Make<Mark>(ModifierType::Stun, false);
    auto might = Make<Mark>(ModifierType::Attack, true);
    auto block = Make<Mark>(ModifierType::DamageBlock, true);
    for (const auto& mark :
         {stun, might, block, Make<Mark>(ModifierType::Freeze, false), Make<Mark>(ModifierType::Attack, false)})
        hero->AddModifier(mark);
    // The freeze replaces the stun, and the harmful Attack replaces the helpful one of the same
    // type. The block is untouched, so three of the five remain.
    EXPECT_EQ((Diary{stun->end, might->end, block->end}), (Diary{"replaced", "replaced", ""}));
    EXPECT_EQ(hero->GetListModifiers().size(), 3u);
}

TEST_F(Attaching, ABlockDelaysTheReturnToTheDefaultState) {
    hero->AddModifier(Make<Mark>(ModifierType::Stun, false, 0.01f));
    hero->AddModifier(Make<Mark>(ModifierType::DamageBlock, true, 0.03f));
    hero->AddModifier(Make<Mark>(ModifierType::Burn, false));
    Step();
    // The stun ends in this step, but the block lasts until 0.03 s and holds the state. The burn
    // has no time limit and does not hold it, so the next step brings the default.
    EXPECT_EQ(hero->State(), CharacterState::Stun);
    EXPECT_TRUE(CharacterStateMethods::IsInputBlocked(hero->State()));
    Step();
    EXPECT_EQ(hero->State(), CharacterState::Default);
}

TEST_F(Attaching, WhileHeWaitsOnlyWhatIsUnderWayEnds) {
    auto stun = Make<Mark>(ModifierType::Stun, false, 0.05f), might = Make<Mark>(ModifierType::Attack, true, 0.05f);
    for (const auto& mark : {stun, might}) hero->AddModifier(mark);
    auto skill = Play({EventFrame::OfSfx(0.1f, {"strike"})}, {0.3f, 0.05f});
    hero->SetWaiting(true);
    Step(50);
    // While he waits, the stun still runs out but the helpful modifier stands still.
    EXPECT_EQ((Diary{stun->end, might->end}), (Diary{"detached", ""}));
    EXPECT_EQ(Written(), Diary{"strike"});
    EXPECT_FALSE(hero->IsChanneling());
    // The strike at 0.1 s has sounded and channeling is over, but the skill itself finishes only
    // once the waiting ends.
    EXPECT_EQ(skill->finishes, 0);
    hero->SetWaiting(false);
    Step(15);
    EXPECT_EQ(might->end, "detached");
    EXPECT_EQ(skill->finishes, 1);
}

TEST_F(Attaching, AModifierMayTakeOthersWithIt) {
    auto first = Make<Mark>(ModifierType::Cursed, false);
    auto second = Make<Mark>(ModifierType::Burn, false, 1.0f);
    auto last = Make<Mark>(ModifierType::Frost, false, 0.01f);
    // Removes another modifier from within the pass that is updating them, so the list changes
    // under the loop.
    last->onDetach = [&] { hero->RemoveModifier(first); };
    for (const auto& mark : {first, second, last}) hero->AddModifier(mark);
    Step();
    EXPECT_EQ((Diary{first->end, second->end, last->end}), (Diary{"detached", "", "detached"}));
    // 1 - 0.02 = 0.98 shows a single update; being skipped would leave 1 and being updated twice
    // 0.96.
    EXPECT_FLOAT_EQ(second->left, 0.98f);
}

}
}
