/*
 * Plays skills made of timed event frames on a stage of puppets and compares the diary with what
 * should have happened. Play starts a skill for the hero, each Step moves time on by 0.02 s, and
 * Written returns the entries since the last reading and empties the diary. Within a step the due
 * frames run from the last added to the first, and several tests rely on that order to let one
 * frame act before another. The last test plays nothing and looks at how frames are cloned.
 */
#include "tests/unit/battle/skills/puppet_stage.h"

namespace battle::puppets {
namespace {

using Timeline = PuppetStage;

Ref<EventFrame> Sound(float time, const char* path) { return EventFrame::OfSfx(time, {path}); }

TEST_F(Timeline, FramesFireOnceWhenDueAndTheLastAddedFirst) {
    auto skill = Play({Sound(0.05f, "a"), Sound(0.045f, "b"), Sound(0.1f, "c"), EventFrame::OfVfx(0.05f, {})});
    // The vfx frame was added last and so runs first at 0.06. The sound it adds is overdue at
    // once, but waits for the next step because the pass under way does not pick up new frames.
    skill->onVfx = [&] { skill->AddEventFrame(Sound(0, "late")); };
    Step(2);
    EXPECT_EQ(Written(), Diary{});
    Step();
    EXPECT_EQ(Written(), (Diary{"b", "a"}));
    Step(2);  // five steps fall just short of 0.1 s
    EXPECT_EQ(Written(), Diary{"late"});
    Step();
    EXPECT_EQ(Written(), Diary{"c"});
    // Turning time back does not replay anything: frames that have fired are gone from the skill.
    skill->AdjustElapsedTo(0);
    Step(10);
    EXPECT_EQ(Written(), Diary{});
}

TEST_F(Timeline, AnInterruptCutsJumpsAndFadesOnlyThePlainSounds) {
    auto skill = Play({Sound(0, "roar"), EventFrame::OfSfxRandomly(0, {{"grunt"}}),
                       EventFrame::OfJump(0, {.height = 2}), Sound(0.1f, "never")});
    Step();
    // The jump was added after both sounds but is written after them, so it does not follow the
    // reverse order the sounds keep.
    EXPECT_EQ(Written(), (Diary{"grunt", "roar", "jump 0 high 2"}));
    skill->Interrupt();
    Step(10);
    // The random sound gets no fade, and the frame at 0.1 s stays silent for good although ten
    // more steps pass.
    EXPECT_EQ(Written(), (Diary{"cut jump", "fade roar"}));
    EXPECT_FALSE(hero->IsChanneling());
}

TEST_F(Timeline, ASkillEndedByItsOwnFrameGoesNoFurther) {
    // The vfx frame runs first, being the last added, and ends the skill before the sound has its
    // turn. The skill still finishes once, without having made a single step.
    auto skill = Play({Sound(0, "never"), EventFrame::OfVfx(0, {})});
    skill->onVfx = [this] { hero->InterruptChannelingSkill(); };
    Step();
    EXPECT_EQ(Written(), Diary{});
    EXPECT_EQ(skill->steps, 0);
    EXPECT_EQ(skill->finishes, 1);
}

TEST_F(Timeline, EachTargetModeBuffsItsOwn) {
    // These become puppets 1 to 5, after the hero as 0; numbers 2 and 5 are dead.
    Enter("heroes", 2);
    Enter("heroes", 1)->dead = true;
    Enter("heroes", -2);
    Enter("foes", 2);
    Enter("foes", 1)->dead = true;
    // The circle around x = 1 with radius 1 takes in 0 to 2, edges included. The general area mode
    // also buffs the caster and the dead ally, while the ally modes leave out both. The ally box
    // is centred at -1 and 4 wide, so it covers -3 to 1 and finds puppet 3 at -2.
    const std::pair<BuffTargetModeInfo, std::string> cases[] = {
        {SelfBuffTargetModeInfo(), "0"},           {AoeBuffTargetModeInfo({1, 0}, 1), "012"},
        {AllyBuffTargetModeInfo({1, 0}, 1), "1"},  {AllyBoxBuffTargetModeInfo({-1, 0}, {4, 2}), "3"},
        {EnemyBuffTargetModeInfo({1, 0}, 1), "4"}, {EnemyBoxBuffTargetModeInfo({1, 0}, {2, 2}), "4"}};
    for (const auto& [area, expected] : cases) {
        Play({EventFrame::OfBuff(0, AttackBuff{{area, 5}, 0.2f})});
        Step();
        std::string buffed;
        for (const auto& puppet : backdrop->puppets) {
            if (puppet->HasModifier(ModifierType::Attack)) buffed += std::to_string(puppet->id);
            // Without this, a buff from one case would still be counted in the next.
            puppet->InterruptOngoingModifiers();
        }
        EXPECT_EQ(buffed, expected) << ToText(area.targetMode);
    }
}

TEST_F(Timeline, BoundBuffsGoWithTheSkillOrWithItsDeadCaster) {
    auto ally = Enter("heroes", 1);
    auto blessing = [](bool bound) {
        return EventFrame::OfBuff(0, AttackBuff{{AllyBuffTargetModeInfo({}, 5), 5, 1, bound}, 0.2f});
    };
    // The skill lasts 0.03 s, so it is running after the first step and over after the second, and
    // takes the bound buff with it.
    Play({blessing(true)}, {0.03f, 0});
    Step();
    EXPECT_TRUE(ally->HasModifier(ModifierType::Attack));
    Step();
    EXPECT_FALSE(ally->HasModifier(ModifierType::Attack));

    auto last = Play({blessing(true)});
    Step();
    // Ending skills this way removes the bound buff as well, but skips OnFinish, unlike an
    // interrupt of the channeling skill.
    hero->InterruptOngoingSkills();
    EXPECT_FALSE(ally->HasModifier(ModifierType::Attack));
    EXPECT_EQ(last->finishes, 0);

    Play({blessing(false)}, {0.01f, 0});
    Step(2);
    EXPECT_TRUE(ally->HasModifier(ModifierType::Attack));
}

TEST_F(Timeline, FramesThatCannotBeCarriedOutAreSkipped) {
    // The teleport was added last and is tried first, so hearing the sound shows that a frame that
    // cannot be carried out does not stop those behind it.
    auto skill = Play({Sound(1, "goes on"), EventFrame::OfTeleport(1, {.relativePosition = {3, 0}})});
    skill->AdjustElapsedTo(2);
    Step();
    EXPECT_EQ(Written(), Diary{"goes on"});
    EXPECT_EQ(hero->position.x, 0);
}

TEST_F(Timeline, CopiesOwnTheirValuesButShareABuff) {
    auto blow = EventFrame::OfDamageWithMeleeProjectile(1, {});
    auto copy = EventFrame::CloneFromOtherDamageWithMeleeProjectile(blow);
    // Within one frame, damage and meleeDamage are the same object, so a change through one shows
    // in the other. The original keeps its own.
    copy->damage->SetSpawnPosition({2, 0});
    EXPECT_EQ(copy->meleeDamage->GetSpawnPosition().x, 2);
    EXPECT_EQ(blow->damage->GetSpawnPosition().x, 0);
    EXPECT_THROW(EventFrame::CloneFromOtherDamageWithRangerProjectile(blow), Error);
    EXPECT_THROW(EventFrame::CloneFromOtherVfxEventFrame(blow), Error);

    auto spark = EventFrame::OfVfx(1, {.vfxPrefabs = {GameObject::New("listed")}});
    spark->vfx->vfxPrefab = GameObject::New("chosen");
    // The two ways to clone differ here: the first keeps the prefab that was chosen, the second
    // goes back to the one in the list.
    EXPECT_EQ(EventFrame::CloneFromOtherVfx(spark)->vfx->vfxPrefab->name, "chosen");
    EXPECT_EQ(EventFrame::CloneFromOtherVfxEventFrame(spark)->vfx->vfxPrefab->name, "listed");

    auto might = EventFrame::OfBuff(1, AttackBuff{});
    // The clone points to the same buff object, so raising the bonus through it also changes the
    // original.
    EventFrame::CloneFromOtherBuff(might)->buff->As<AttackBuff>().bonus = 3;
    EXPECT_EQ(might->buff->As<AttackBuff>().bonus, 3);
    EXPECT_THROW(might->buff->As<DefBuff>(), Error);
}

}
}
