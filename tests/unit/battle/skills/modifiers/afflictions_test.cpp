/*
 * Puts harmful modifiers on a victim puppet and moves time on by hand, to check what he suffers,
 * for how long, and what is left afterwards. Give makes a modifier and adds it, Pass moves the
 * modifiers on, and Run lets frames go by. Results are read from a diary of animations and moves
 * (Written), from the damage dealt (Hits) and from the effects in play (Playing). Written and Hits
 * hand over what has come since they were last asked, so an expectation covers the stretch since
 * the previous one.
 */
#include "engine/render/trail.h"
#include "game/battle/movement/requests.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/battle/skills/modifiers/damage_over_time.h"
#include "game/battle/skills/modifiers/debuffs.h"
#include "game/battle/skills/modifiers/protections.h"
#include "tests/unit/battle/skills/modifiers/modifier_stage.h"

using namespace battle;
using namespace battle::puppets;

namespace {

using Amounts = std::vector<float>;

struct Afflictions : ModifierStage {
    void Lift() { victim->mediator->Move({0, 0.75f}); }
    // Goes slightly further down than Lift goes up, so that the victim meets the ground.
    void Land() { victim->mediator->Move({0, -0.76f}); }
    const ProjectileContact toTheRight{{1, 0}};
};

}

// The stun lasts one second. In its first half the victim plays BeHit, then Stun with an effect at
// height 2, and at the full second the effect is gone.
TEST_F(Afflictions, AStunFlinchesThenReelsAndItsStarsGoWithIt) {
    Lift();
    victim->movement->velocity = {3, 3};
    Give<StunModifier>({1, 1, true, 0.5f}, victim->entity);
    EXPECT_EQ(victim->movement->velocity, Vector2{});
    Pass(0.25f);
    EXPECT_EQ(Written(), Diary{"BeHit"});
    Land();
    Pass(0.5f);
    EXPECT_EQ(Written(), Diary{"Stun"});
    ASSERT_EQ(Playing().size(), 1u);
    EXPECT_NEAR(Playing()[0]->gameObject->Position().y, 2, 0.05);
    Pass(0.25f);
    EXPECT_TRUE(Playing().empty());
}

TEST_F(Afflictions, AnEffectThatLoadsAfterItsModifierHasEndedIsDropped) {
    // Removed before its effect has been loaded. Run then gives the loading time to finish, and
    // the late effect must not appear.
    victim->RemoveModifier(Give<StunModifier>({1, 1, true}, victim->entity));
    Run(0.2);
    EXPECT_TRUE(Playing().empty());
}

TEST_F(Afflictions, ImmunityHoldsAgainstWhatBurnsAlready) {
    Give<BurnModifier>({{9}, 0.5f, 1}, caster->entity, victim->entity);
    auto sufferer = victim->entity->GetComponent<SkillComponent>()->character;
    // Immunity to magic does not stop the burn's hit, which still arrives, marked with the immune
    // type.
    sufferer->AddModifier(Make<ImmuneModifier>(ImmuneBuff{{9}, false, true}, victim->entity));
    Pass(0.5f);
    ASSERT_EQ(victim->health->damageList.size(), 1u);
    EXPECT_EQ(victim->health->damageList[0]->targetImmuneTypes, std::vector{ImmuneType::Magical});
    // Immunity to damage does stop it: the next tick falls due within the half second, yet the
    // count stays at one.
    sufferer->AddModifier(Make<DamageImmuneModifier>(DamageImmuneBuff{{9}}));
    Pass(0.5f);
    EXPECT_EQ(Hits().size(), 1u);
}

TEST_F(Afflictions, AKnockbackChoosesItsWay) {
    struct Case {
        bool towardProjectile, fromCaster, asCasterFaces;
        const char* dash;
    };
    caster->mediator->UpdateDirection(Direction::Left);
    // With no flag the victim goes against the contact's direction, with towardProjectile along
    // it, and with fromCaster away from the caster on his left. asCasterFaces overrules the other
    // two, and the caster faces left.
    for (auto [towardProjectile, fromCaster, asCasterFaces, dash] :
         {Case{false, false, false, "dash -2 in 0.50"}, Case{false, true, false, "dash 2 in 0.50"},
          Case{true, false, false, "dash 2 in 0.50"}, Case{true, true, true, "dash -2 in 0.50"}}) {
        Give<KnockbackModifier>({1, {2, 0.5f}, 1, false, towardProjectile, fromCaster, asCasterFaces}, caster->entity,
                                victim->entity, toTheRight);
        Pass(0.5f);
        EXPECT_EQ(Written(), (Diary{dash, "BeHit", "Idle"}));
        EXPECT_EQ(victim->heading, victim->facing);
        EXPECT_TRUE(Playing().empty());
    }
}

TEST_F(Afflictions, AKnockbackMakesOneFlinchWhoRestsInAQueuedIdle) {
    // A queued idle has a name of its own but counts as resting, so the flinch may replace it.
    victim->animation = "Idle-Queued";
    Give<KnockbackModifier>({1, {2, 0.5f}}, caster->entity, victim->entity, toTheRight);
    EXPECT_EQ(victim->animation, "BeHit");
}

TEST_F(Afflictions, AWalkerKnockedBackInTheAirIsFreeWhenHeLands) {
    Lift();
    victim->animation = "Skill1";
    Give<KnockbackModifier>({1, {2, 0.5f}}, caster->entity, victim->entity, toTheRight);
    EXPECT_EQ(Cast<DashRequest>(victim->movement->movingRequestQueue.at(0))->dashData.blendTime, 0.1f);
    Pass(2);
    // The dash was to take 0.5 seconds, but the state is held while he is in the air and ends soon
    // after he lands.
    EXPECT_EQ(victim->state, CharacterState::Knockback);
    Land();
    Pass(0.25f);
    EXPECT_EQ(victim->state, CharacterState::Default);
    EXPECT_EQ(Written(), Diary{});
}

TEST_F(Afflictions, AKnockdownBouncesTwice) {
    KnockdownModifier::Info info{.height = 3, .distance = 4, .duration = 2, .shouldPerformBouncing = true};
    Give<KnockdownModifier>(info, caster->entity, victim->entity, toTheRight);
    // Set by hand: being off the ground first is what makes the later true a landing, which starts
    // the bounces.
    victim->grounded = false;
    Pass(0.5f);
    EXPECT_EQ(Written(), (Diary{"Knockdown", "jump -4 high 3"}));
    victim->grounded = true;
    Pass(1.5f);
    // The first bounce has an eighth of the throw's 4 and 3, the second a sixteenth.
    EXPECT_EQ(Written(), (Diary{"jump -0.5 high 0.375", "jump -0.25 high 0.1875"}));
    EXPECT_EQ(victim->state, CharacterState::Default);
}

TEST_F(Afflictions, ABubbleDriftsAndHurtsUntilItsLastStep) {
    Give<BubbleModifier>({{3}, 1, 0.25f, true, "", {}, {-2, 1}, BubbleDirectionMode::UseCasterPosition}, caster->entity,
                         victim->entity, ProjectileContact());
    EXPECT_EQ(Written(), (Diary{"Shackle", "dash -6 in 3.00"}));
    Pass(3);
    // A quarter of 100 each second. The tick due at second 3 falls together with the end and is
    // not dealt.
    EXPECT_EQ(Hits(), (Amounts{25, 25}));
    EXPECT_TRUE(Playing().empty());
}

TEST_F(Afflictions, ABurnTicksOnceAStepByTheAttackItWasMadeWith) {
    Give<BurnModifier>({{3}, 1, 0.5f}, caster->entity, victim->entity);
    // Must not matter any more: a tick stays half of the 100 the caster had when the burn was
    // made.
    caster->attack->SetCurAttackDamage(1);
    // One single step of 2.5 seconds covers the ticks of seconds 1 and 2, but a step deals one at
    // most. The rest follow in later steps, so three seconds still make three hits.
    Pass(2.5f, 2.5f);
    EXPECT_EQ(Hits(), Amounts{50});
    Pass(2);
    EXPECT_EQ(Hits(), (Amounts{50, 50}));
}

TEST_F(Afflictions, BloodBondsAddUpAndGoWhenSomethingElseTakesOver) {
    const BloodBoundBuff info{{9}, 0.125f, 1, "neck"};
    GameObject::New("neck", victim->object)->SetPosition({0.5f, 1.5f});
    Give<BloodBondModifier>(info, caster->entity, victim->entity);
    Pass(1.5f);
    // Given between two ticks, it must not restart the clock: the next one still falls on second
    // 2, now for two bonds. That makes an eighth of 1000 first and twice that afterwards.
    Give<BloodBondModifier>(info, caster->entity, victim->entity);
    victim->position.x = 5;
    Pass(0.5f);
    EXPECT_EQ(victim->position.x, 0);
    EXPECT_EQ(Hits(), (Amounts{125, 250}));
    ASSERT_EQ(Playing().size(), 3u);
    const auto& line = Playing().back()->Get<Polyline>()->points;
    ASSERT_EQ(line.size(), 2u);
    EXPECT_NEAR(line[0].x, -2, 0.01);
    EXPECT_NEAR(line[1].x, 0.5, 0.01);

    Give<FreezeModifier>({{1}}, victim->entity);
    EXPECT_TRUE(Playing().empty());
}

// A freeze from 0 to 1 with a respite of 0.5 shuts out other holds until 1.5. So the stun at 1 is
// refused, and the freeze at 1.5 takes hold.
TEST_F(Afflictions, WhoIsFreeAgainHasAMomentToDodgeBeforeHeIsHeldAgain) {
    auto freeze = [&] { Give<FreezeModifier>({{1}, true, false, /*respite*/ 0.5f}, victim->entity); };
    freeze();
    Pass(0.75f);
    freeze();
    Pass(0.25f);
    EXPECT_EQ(victim->state, CharacterState::Default) << "a second one prolongs nothing";
    Give<StunModifier>({1}, victim->entity);
    EXPECT_EQ(victim->state, CharacterState::Default);
    Pass(0.5f);
    freeze();
    EXPECT_EQ(victim->state, CharacterState::Freeze);

    Pass(1.5f);
    Give<ShackleModifier>({.duration = 1, .respite = 0.5f}, victim->entity);
    EXPECT_EQ(victim->state, CharacterState::Shackle);
    Pass(1);
    Give<StunModifier>({1}, victim->entity);
    EXPECT_EQ(victim->state, CharacterState::Default);
}

// The first scream weakens by a fifth and halves the speed. The second puts a freeze in its place,
// so the attack is back at 100. The third deals 3 times the caster's 100 and ends the freeze, and
// the one after it freezes again.
TEST_F(Afflictions, ScreamsEscalate) {
    auto scream = [&] { Give<ScreamModifier>({{1}, -0.2f, -0.5f, 3}, caster->entity, victim->entity); };
    scream();
    EXPECT_FLOAT_EQ(victim->attack->CurAttackDamage(), 80);
    for (int round = 0; round < 2; ++round) {
        scream();
        EXPECT_EQ(victim->state, CharacterState::Freeze);
        EXPECT_FLOAT_EQ(victim->attack->CurAttackDamage(), 100);
        scream();
        EXPECT_FALSE(victim->paused);
        EXPECT_EQ(Hits(), Amounts{300});
    }
    Pass(1);
    scream();
    EXPECT_EQ(victim->movement->RunSpeed(), 2);
}

TEST_F(Afflictions, FrostSlowsUntilItsStackIsFull) {
    auto frost = [&] { Give<FrostModifier>({{1}, 2, -0.5f, 3}, victim->entity); };
    frost();
    frost();
    EXPECT_EQ(victim->movement->RunSpeed(), 2);
    // Frost does not add up, so two still left half of speed 4. The third turns the stack into a
    // freeze of 2 seconds, which gives the speed back.
    frost();
    Pass(1.75f);
    EXPECT_EQ(victim->movement->RunSpeed(), 4);
    EXPECT_TRUE(victim->paused);
    Pass(0.25f);
    EXPECT_TRUE(victim->GetListModifiers().empty());
    frost();
    EXPECT_FALSE(victim->paused);
}

TEST_F(Afflictions, ASilenceSparesMovesAndPassivesAndItsEffectPlaysThrough) {
    // The first three are those a silence forbids, so their order matters to begin() + 3 below.
    const Diary all{"1_1_1001", "0_0_7001", "1001_1_1", "1_1_20", "1_1_2005", "3_2_1001", "9_9_9"};
    for (const std::string& id : all) victim->AddSkillCastingRequirement(id, victim->GetSkillCastingRequirement(id));
    auto castable = [&] {
        Diary ids;
        std::ranges::copy_if(all, std::back_inserter(ids), [&](auto& id) { return victim->IsSkillCastable(id); });
        return ids;
    };
    Give<SilentModifier>({{1}, true}, victim->entity);
    Pass(0.75f);
    auto effects = Playing();
    ASSERT_EQ(effects.size(), 1u);
    // Moves the end from 1 to 1.75 and keeps the same effect object, so the effect does not start
    // over.
    Give<SilentModifier>({{1}, true}, victim->entity);
    EXPECT_EQ(Playing(), effects);
    Pass(0.75f);
    EXPECT_EQ(castable(), Diary(all.begin() + 3, all.end()));
    Pass(0.25f);
    EXPECT_EQ(castable(), all);
    EXPECT_TRUE(Playing().empty());
}

// With the caster on the left the first speed is used as it is, -2. With him on the right it is
// the second with its sign turned, 3.
TEST_F(Afflictions, ADevourPullsTowardItsCasterUnlessTheVictimIsHeld) {
    auto pull = [&] { return victim->movement->GetVelocityModifiedValue(VelocityModifierType::Run).x; };
    auto devour = [&] {
        Give<DevourModifier>({{1}, {-2, -3}, {}, {}, DevourDirectionMode::UseCasterPosition}, caster->entity,
                             victim->entity, ProjectileContact());
    };
    devour();
    EXPECT_EQ(pull(), -2);
    caster->mediator->SetPosition({2, 0});
    devour();
    EXPECT_EQ(pull(), 3);
    Give<ShackleModifier>({1, 9}, victim->entity);
    devour();
    Pass(0.5f);
    EXPECT_EQ(pull(), 0);
    EXPECT_TRUE(victim->movement->movingRequestQueue.empty());
}

TEST_F(Afflictions, AShockEchoesHitsAndInstantDeathSparesAtItsThreshold) {
    Give<ShockModifier>({{1}, 0, 0.25f}, caster->entity, victim->entity);
    victim->OnTakingDamage(100);
    EXPECT_EQ(Hits(), Amounts{25});
    // The threshold is a quarter of 1000, and exactly 250 survives. That case has to come first,
    // since 249 kills.
    for (float health : {250.0f, 249.0f}) {
        victim->health->SetCurHealth(health);
        Give<InstantDeathModifier>({1, 0.25f}, victim->entity);
        EXPECT_EQ(victim->health->IsAlive(), health == 250);
    }
}

TEST_F(Afflictions, TimedEffectsKeepTheirFramesJointsAndOffsets) {
    Effects()[int(EffectPathIndex::BlessActive)] = {
        "Test/Loop", StatusEffectLayer::Joints, 30, 15, {{1, 1, {0.5f, 1}}, {2, 1, {9, 9}}}, {{"hand"}, {"tail"}}, {}};
    GameObject::New("hand", victim->object)->SetPosition({3, 0});
    ModifierVfxManager effects(victim->entity);
    effects.AddVfx(EffectPathIndex::BlessActive);
    effects.FollowCharacterFacingDirection(victim);
    std::string seen;
    // The steps end at 0.25, 0.5 and so on. The effect shows from 0.5 until before 1.5, first on
    // the hand at 3, then half a unit beside it.
    for (int step = 0; step < 7; ++step) {
        effects.Update(0.25f);
        Run(0.1);
        seen += Playing().empty() ? "- " : fmt::format("{} ", Playing().at(0)->gameObject->Position().x);
        EXPECT_LE(Playing().size(), 1u);
    }
    EXPECT_EQ(seen, "- 3 2.5 2.5 2.5 - - ");
}

TEST_F(Afflictions, ALookOutlastsALaterOneAndEndsWithItsOwnModifier) {
    auto body = GameObject::New("body", victim->object)->Add<Surface>();
    auto own = Material::New("Model");
    body->SetMaterial(own);
    Give<CurseModifier>({{2}}, victim->entity);
    Pass(0.5f);
    // Runs from 0.5 to 1.5, inside the curse's two seconds. Its end must not put the model's own
    // material back while the curse lasts.
    Give<FreezeModifier>({{1}}, victim->entity);
    Pass(0.75f);
    EXPECT_EQ(body->SharedMaterial()->shader, "Grey");
    Pass(0.5f);
    EXPECT_EQ(body->SharedMaterial()->shader, "Grey") << "he is still cursed";
    Pass(0.25f);
    EXPECT_EQ(body->SharedMaterial(), own);
}

TEST_F(Afflictions, TheFlashOfTheFreezingBlowDoesNotComeBackWithTheThaw) {
    auto body = GameObject::New("body", victim->object)->Add<Surface>();
    body->SetMaterial(Material::New("Model"));
    auto cache = victim->object->Get<CharacterObjectCaching>();
    cache->Init();
    cache->SetHitFlash(FlashType{});
    Frame();
    auto glare = [&] {
        return body->SharedMaterial()->GetFloat("_flashValue") + body->SharedMaterial()->GetFloat("_rimlightscale");
    };
    ASSERT_GT(glare(), 0);
    Give<FreezeModifier>({{1}}, victim->entity);
    // The flash runs out while he is still frozen. The thaw gives his material back, which must
    // not carry the glare it had when the freeze took over.
    Run(2);
    Pass(1);
    EXPECT_EQ(glare(), 0);
}
