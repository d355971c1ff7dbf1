/*
 * Plays skills built from single event frames on puppets and checks what the resulting actions do
 * to bodies, positions, modifiers and spawned things. Play starts a skill, Step advances it by
 * 0.02 s a time, and the puppets write orders such as dashes, jumps and animations into a diary
 * that Written returns. Actions that reach into the entity world need a puppet with an entity,
 * made by Embody, and a frame passed through InWorld. Many tests stop one step before and one step
 * after a limit to pin down when an action begins or ends.
 */
#include "engine/render/world_renderers.h"
#include "engine/scene/physics.h"
#include "game/app/service.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/particle_rotation.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/movement/requests.h"
#include "game/battle/skills/actions/moves.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/world/entity_world.h"
#include "game/config/config_manager.h"
#include "game/config/stat_block.h"
#include "tests/unit/battle/skills/puppet_stage.h"
#include <set>

namespace battle::puppets {
namespace {

struct Actions : PuppetStage {
    // Puppets must get their entities in the order of their ids.
    Ref<MovementComponent> Embody(const Ref<Puppet>& puppet) {
        // Three different sides let a test see which of them an action has changed and whether
        // they come back.
        puppet->object->Add<BoxCollider>()->SetSize({1, 2, 3});
        auto entity = world->CreateEntity();
        entity->MakeComponent<CharacterMediatorComponent>(puppet->position, puppet->object, Layer::NormalEntity);
        auto config = puppet->object->Add<SimpleMovementConfigData>();
        return entity->MakeComponent<MovementComponent>(config, 0.0f, Direction::Right, true, true, 9.0f);
    }
    // Returns the component so that a test can reach its equipped skills and its charge container.
    Ref<SkillComponent> GiveSkills(const Ref<Entity>& entity) {
        auto character = Make<DefaultSkillCharacter>(prompter, DefaultSkillCharacter::Body{});
        return entity->MakeComponent<SkillComponent>(entity, character, Make<EquippedSkills>(), nullptr, nullptr,
                                                     Make<AncientChargeContainer>());
    }
    // Returns the frame it was given, so the call can stand directly in the list passed to Play.
    Ref<EventFrame> InWorld(const Ref<EventFrame>& frame) {
        frame->entityWorld = world;
        return frame;
    }
    Ref<EntityWorld> world = Make<EntityWorld>();
};

TEST_F(Actions, ADashReshapesTheBodyUntilItEndsOrIsCut) {
    Embody(hero);
    auto box = hero->object->Get<BoxCollider>();
    // The dash runs from 0.21 s to the end frame at 0.5 s, which gives the 0.29 in the diary; the
    // negative distance is written as backward. The new collider size has just x and y, so the
    // depth of 3 stays.
    Move slide{.distance = -3, .endFrame = 0.5f, .adjustCollider = true, .moveColliderSize = {2, 0.5f}};
    Play({InWorld(EventFrame::OfMove(0.21f, slide))});
    // The eleventh step reaches 0.22 s and is the first one past 0.21.
    Step(11);
    EXPECT_EQ(Written(), Diary{"dash 3 in 0.29 backward"});
    EXPECT_EQ(box->Size(), Vector3(2, 0.5f, 3));
    Step(14);
    EXPECT_EQ(box->Size(), Vector3(1, 2, 3));

    Play({InWorld(EventFrame::OfMove(0, slide))});
    Step();
    auto form = GameObject::New("form");
    form->Add<BoxCollider>()->SetSize({4, 5, 6});
    // The mediator now belongs to another object while the dash is still on. Its end must restore
    // the box that was changed and not the one in use now.
    world->GetEntity(hero->Id())->GetComponent<CharacterMediatorComponent>()->SwitchToGameObject(form, {});
    hero->InterruptChannelingSkill();
    EXPECT_EQ(Written().back(), "stop dash");
    EXPECT_EQ(box->Size(), Vector3(1, 2, 3)) << "the body that he has left";
}

TEST_F(Actions, ABlowStepsUpToAFoeAndOutOfOne) {
    auto foe = Enter("foes", 2);
    for (auto& puppet : {hero, foe}) Embody(puppet);
    // A foe at 9 is too far to matter, so the full 0.5 is taken. At 1.6 the step is cut to 0.3, at
    // 0.9 he stands too close and it turns backward, and at -0.9 he is behind and is ignored.
    for (auto [foeAt, step] : {std::pair{9.0f, "dash 0.5 in 0.20"},
                               {1.6f, "dash 0.3 in 0.20"},
                               {0.9f, "dash 0.3 in 0.20 backward"},
                               {-0.9f, "dash 0.5 in 0.20"}}) {
        // The previous round may have left its mark on place, facing and diary, and every case is
        // measured from the same start.
        hero->position = {};
        hero->facing = hero->heading = 1;
        foe->position = {foeAt, 0};
        diary.clear();
        Play({InWorld(EventFrame::OfMove(0, {.distance = 0.5f, .endFrame = 0.2f, .endsAtFoe = true}))});
        Step();
        EXPECT_EQ(Written(), Diary{step}) << foeAt;
    }
}

TEST_F(Actions, ASeriesOfJumpsEndsOnTheGround) {
    // In the air from the start, because touching the ground ends the series.
    hero->grounded = false;
    Play({EventFrame::OfJump(
        0, {.count = 3, .durationReachMaxHeight = 0.25f, .durationLandGround = 0.25f, .disableOnGround = true})});
    // One jump takes 0.25 + 0.25 = 0.5 s, or 25 steps, so the second is due just after these.
    Step(25);
    EXPECT_EQ(diary.size(), 1u);
    Step(3);
    EXPECT_EQ(diary.size(), 2u);
    hero->grounded = true;
    // The third jump would fall due while he stands on the ground. Leaving the ground again
    // afterwards must not bring it back.
    Step(30);
    hero->grounded = false;
    Step(60);
    EXPECT_EQ(diary.size(), 2u);
}

TEST_F(Actions, TheBandOfTheDistanceSetsThePaceOfARush) {
    struct Case {
        float away;
        bool reach, bySpeed;
        float speed, duration;
    };
    // A distance of 3 lies between 2 and 4 and takes the middle band, speed 10 for 0.5 s. With
    // reach set, the speed becomes 3 / 0.5 = 6; set by speed, it stays 10 and the time becomes 4 /
    // 10 = 0.4. A distance of 9 is past the last band and takes that one.
    const Case cases[] = {
        {3, false, false, 10, 0.5f}, {3, true, false, 6, 0.5f}, {3, true, true, 10, 0.4f}, {9, false, false, 12, 1}};
    for (const Case& each : cases) {
        MoveTowardDirection bands{{8, 10, 12}, {0.25f, 0.5f, 1}, {2, 4, 6}, each.reach, each.bySpeed};
        // The 7 in depth must not count: with it the distance would be about 7.6 and fall into the
        // last band.
        auto rush = Make<actions::MoveTowardDirection>(hero, bands, Vector3(1, 0), Vector3(each.away, 0, 7));
        EXPECT_FLOAT_EQ(rush->ChosenSpeed(), each.speed);
        EXPECT_FLOAT_EQ(rush->ChosenDuration(), each.duration);
    }
}

TEST_F(Actions, ARushWaitsWithItsLastAnimation) {
    hero->animation = "Windup";
    // The aim is set after Play but before the first step, in time for the rush.
    Play({EventFrame::OfMoveTowardTarget(0, {{10}, {0.19f}, {5}, false, false, false, "Strike", "Windup"})})->aim = {-4,
                                                                                                                     0};
    Step(20);
    // 0.19 s is rounded up to ten steps of 0.2 units, so he stops at -2, short of the aim at -4.
    EXPECT_NEAR(hero->position.x, -2, 0.001f);
    EXPECT_EQ(Written(), Diary{});
    // The rush is long over, but its last animation waits until the named one is no longer
    // playing.
    hero->animation = "Idle";
    Step(5);
    EXPECT_EQ(Written(), Diary{"Strike"});
}

TEST_F(Actions, ARunTurnsRoundWaitsAndGathersSpeed) {
    Play({EventFrame::OfMoveUsingSpeed(0, {"Flee", true, /*acceleration*/ 50, /*start speed*/ 0, 10, 5, 0.09f})});
    // Four steps are 0.08 s, still within the wait of 0.09 s: the animation has begun, but he has
    // not moved.
    Step(4);
    EXPECT_EQ(Written(), Diary{"Flee"});
    EXPECT_EQ(hero->position.x, 0);
    Step(2);
    // Acceleration adds 50 * 0.02 = 1 a step, so the first two moving steps cover 0.02 + 0.04 =
    // 0.06.
    EXPECT_FLOAT_EQ(hero->position.x, -0.06f);
    Step(100);
    // Ten steps up to full speed cover 1.1, and twenty more at 0.2 make 5.1, the first total to
    // pass the distance of 5.
    EXPECT_NEAR(hero->position.x, -5.1f, 0.001f);
}

TEST_F(Actions, AFlierRisesToWhereItWasBorn) {
    hero->position.y = 5;
    // This step lets the flier take note of the height of 5 before it is lowered to 3.
    Step();
    hero->position.y = 3;
    Play({EventFrame::OfFlyUpward(0, {0.5f})});
    Step(10);
    // Two units in 0.5 s are 4 a second, or 0.08 a step, so ten steps lift it by 0.8.
    EXPECT_NEAR(hero->position.y, 3.8f, 0.001f);
    Step(50);
    // The tolerance is one step of 0.08 and a little more, as the rise may end up to a step away
    // from the goal.
    EXPECT_NEAR(hero->position.y, 5, 0.081f);
}

TEST_F(Actions, ACornerJumpCastsItsSequelOnLanding) {
    Embody(hero);
    auto input = Make<CharacterInput>();
    world->GetEntity(hero->id)->MakeComponent<CharacterInputComponent>(input);
    GiveSkills(world->GetEntity(hero->id))->equippedSkills->AddActive(EquippedSkill{"sequel"});
    hero->position.x = -3;
    // The corner at -10 is 7 away. That is more than the 5 of the first band, so the second one
    // with height 2 applies.
    Play({InWorld(EventFrame::OfCornerJump(0, {{{5, 1, 0.1f, 0.1f}, {10, 2, 0.25f, 0.25f}}, "1"}))});
    Step();
    EXPECT_EQ(Written(), Diary{"jump -7 high 2"});
    EXPECT_EQ(hero->animationSpeed, 4);
    hero->grounded = false;
    // Time alone must not trigger the sequel; he has to touch the ground.
    Step(40);
    EXPECT_FALSE(input->IsHoldingAttack());
    hero->grounded = true;
    Step(3);
    // Landing presses the button of the equipped skill, restores the animation speed and turns him
    // back towards the middle. One step later the button is released.
    EXPECT_EQ(input->SkillId(), "sequel");
    EXPECT_EQ((std::array{hero->animationSpeed, hero->heading}), (std::array{1.0f, 1.0f}));
    Step();
    EXPECT_FALSE(input->IsHoldingAttack());
}

TEST_F(Actions, AnAncientsSkillSpendsItsCharges) {
    // The number of charges comes from the config tables, so they have to be loaded and registered
    // before the charge classes ask for them.
    auto tables = Make<config::ConfigSubSystem>();
    tables->StartUp();
    auto system = Make<app::DefaultSystem>();
    system->AddSubSystem(tables);
    app::Service::Set<app::DefaultSystem>(system);
    const std::string whetstone = "0_0_7002";  // it has two charges

    auto entity = world->CreateEntity();
    auto charges = GiveSkills(entity)->ancientChargeContainer;
    auto cooldown = Make<AncientChargeCooldown>(whetstone, entity, 3.0f);
    auto enough = Make<AncientHasEnoughChargeCondition>(whetstone, entity);
    // He does not own the item yet: the cooldown still runs its 3 seconds, but there is no charge
    // to use.
    cooldown->Start();
    EXPECT_EQ(cooldown->Remaining(), 3);
    EXPECT_FALSE(enough->IsMeet());

    charges->AddCharge(whetstone, 1, 0);
    // The first start leaves one of the two charges, the second leaves none. The third finds none
    // to take, so the count of used ones stays at 2.
    for (bool left : {true, false, false}) {
        cooldown->Start();
        EXPECT_EQ(enough->IsMeet(), left);
    }
    EXPECT_EQ(charges->TryGetCharge(whetstone)->usedCharge, 2);
    // The service is global and would otherwise still be set for the tests that follow.
    app::Service::Unset<app::DefaultSystem>();
}

TEST_F(Actions, AHolyEnemyAlsoEndsHealingThatComesAfterItsEscape) {
    Embody(hero);
    auto foe = Enter("foes", 3);
    Embody(foe);
    foe->AddModifier(Make<Mark>(ModifierType::Holy, true));
    Play({InWorld(EventFrame::OfDrag(0, {0.2f, 5, {}}))});
    Step(2);
    // The healing is added when the drag is already under way. The holy foe is not pulled, but the
    // drag keeps removing the hero's healing.
    hero->AddModifier(Make<Mark>(ModifierType::Hp, true));
    Step();
    EXPECT_FALSE(hero->HasModifier(ModifierType::Hp));
    EXPECT_EQ(foe->position.x, 3);
}

TEST_F(Actions, ADraggedEnemyIsLetGoHoweverTheDragEnds) {
    Embody(hero);
    auto foe = Enter("foes", 3);
    auto movement = Embody(foe);
    // Four ways out of a drag: its time runs out, the skill is interrupted, the skill is shortened
    // while the foe turns round, or the foe becomes holy. The last one must stay last, because the
    // foe keeps that modifier and the hero loses the healing that is expected at the start of
    // every round.
    const std::function<void()> endings[] = {[&] { Step(12); }, [&] { hero->InterruptChannelingSkill(); },
                                             [&] {
                                                 hero->GetChannelingSkill()->ReduceDurationBy(99);
                                                 // The foe faces the other way at the moment of
                                                 // release, yet his tilt must still return to zero.
                                                 foe->facing = -1;
                                                 Step();
                                                 foe->facing = 1;
                                             },
                                             [&] {
                                                 foe->AddModifier(Make<Mark>(ModifierType::Holy, true));
                                                 Step();
                                             }};
    hero->AddModifier(Make<Mark>(ModifierType::Hp, true));
    for (const auto& end : endings) {
        EXPECT_TRUE(hero->HasModifier(ModifierType::Hp));
        Play({InWorld(EventFrame::OfDrag(0, {0.2f, 5, {-1, 2}}))});
        Step();
        EXPECT_EQ(foe->position, Vector3(1, 2));
        EXPECT_EQ(foe->object->LocalEulerAngles().z, -21);
        EXPECT_FALSE(movement->isApplyGravity);
        end();
        EXPECT_TRUE(movement->isApplyGravity);
        // Ends what may be left of the skill before the next round. The gravity was checked before
        // this, so it was the ending itself that gave it back.
        hero->InterruptChannelingSkill();
        EXPECT_EQ(foe->object->LocalEulerAngles().z, 0);
    }
    EXPECT_FALSE(hero->HasModifier(ModifierType::Hp));

    Play({InWorld(EventFrame::OfDrag(0, {0.2f, 0.5f, {}}))});
    Step();
    EXPECT_EQ(foe->position, Vector3(1, 2));
}

TEST_F(Actions, AForcedStopEndsWithItsTimeOrItsSkill) {
    auto movement = Embody(hero);
    // First the stop's own time of 0.09 s ends it, then the skill's. A time of zero means as long
    // as the skill lasts, not an instant end. In each case the fifth step, at 0.1 s, is the first
    // one past the limit.
    for (auto [seconds, skillSeconds] : {std::pair{0.09f, 10.0f}, {10.0f, 0.09f}, {0.0f, 0.09f}}) {
        Play({InWorld(EventFrame::OfForceStopMove(0, {seconds}))}, {skillSeconds, 0});
        Step(4);
        EXPECT_FALSE(movement->isApplyGravity);
        Step();
        EXPECT_TRUE(movement->isApplyGravity);
    }
}

TEST_F(Actions, NoSkillLeavesItsCasterUntouchableWhateverHeChangesInto) {
    auto body = hero->object->Add<BoxCollider>();
    for (Skill::Config config : {Skill::Config{10, 10}, Skill::Config{0.05f, 0}}) {
        // The long skill gets the short protection and the short skill the long one, so whichever
        // ends first must switch the collider on again.
        Play({EventFrame::OfDisableCollider(0, {config.duration == 10 ? 0.05f : 10})}, config);
        Step(2);
        EXPECT_FALSE(body->Enabled());
        Step();
        EXPECT_TRUE(body->Enabled());
    }
    Play({EventFrame::OfDisableCollider(0, {5})});
    Step();
    // The hero now has another object. The collider to be switched on is the one that was switched
    // off, not one looked up on the new form.
    hero->object = GameObject::New("Form");
    hero->InterruptOngoingSkills();
    EXPECT_TRUE(body->Enabled());
}

TEST_F(Actions, AProtectionLastsItsWholeTimeWhenAnEarlierOneEndsMeanwhile) {
    auto body = hero->object->Add<BoxCollider>();
    Play({EventFrame::OfDisableCollider(0, {0.05f})});
    Step();
    // The second protection starts one step after the first and outlasts it. Four steps later the
    // first is over, and its end must not uncover the body that the second still protects.
    Play({EventFrame::OfDisableCollider(0, {0.2f})});
    Step(4);
    EXPECT_FALSE(body->Enabled());
    Step(8);
    EXPECT_TRUE(body->Enabled());
}

TEST_F(Actions, EachTeleportModeFindsItsPlace) {
    using enum TeleportMode;
    auto foe = Enter("foes", 4);
    foe->position.y = 3;
    foe->facing = -1;
    // Equal least and greatest distances leave chance nothing to choose, so the place can be
    // stated exactly. The offset lifts him 1 above the foe's height of 3.
    auto around = [](TeleportSide side, float distance) {
        return Teleport{.mode = RandomAroundTargetPosition,
                        .side = side,
                        .padding = 1,
                        .minDistanceToTarget = distance,
                        .maxDistanceToTarget = distance,
                        .offsetY = 1,
                        .lookAtTarget = true};
    };
    struct Case {
        Teleport teleport;
        Vector3 place;
        float facing = -1;
    };
    // He faces left, so a relative x of 2 becomes -2. The map ends at 10 on either side and a
    // padding of 1 leaves 9: -30 is pulled in to -9, and 4 + 8 = 12 on the far side of the foe to
    // 9. In front means x = 2, as the foe faces left too.
    const Case cases[] = {{{.mode = RelativePosition, .relativePosition = {2, 1}}, {-2, 1}},
                          {{.mode = TargetPosition}, {4, 3}},
                          {{.mode = TargetPosition, .isIgnoreTargetY = true}, {4, 0}},
                          {{.mode = CenterMapRelativePosition, .relativePosition = {-30, 2}, .padding = 1}, {-9, 2}},
                          {around(TeleportSide::Front, 2), {2, 4}, 1},
                          {around(TeleportSide::Behind, 2), {6, 4}},
                          {around(TeleportSide::Switch, 8), {9, 4}}};
    BattleUtils::InitRandomSeed(1);
    for (const Case& each : cases) {
        SCOPED_TRACE(&each - cases);
        hero->position = {};
        hero->facing = -1;
        Play({EventFrame::OfTeleport(0.03f, each.teleport)});
        // At 0.02 s the frame of 0.03 s has not been reached, so he must still be where he was.
        Step();
        EXPECT_EQ(hero->position, Vector3());
        Step();
        EXPECT_EQ(hero->position, each.place);
        EXPECT_EQ(hero->facing, each.facing);
    }
}

TEST_F(Actions, ATeleportByChanceKeepsToTheMap) {
    std::set<float> corners;
    BattleUtils::InitRandomSeed(1);
    for (int i = 0; i < 20; ++i) {
        // The corner mode runs second, so the position noted after this loop is a corner.
        for (auto mode : {TeleportMode::RandomOnMap, TeleportMode::RandomCornerOfMap}) {
            Play({EventFrame::OfTeleport(0.01f, {.mode = mode, .padding = 4})});
            Step();
            EXPECT_LE(std::abs(hero->position.x), 6.001f);
        }
        corners.insert(std::round(hero->position.x));
    }
    // The map's half-width of 10 less the padding of 4 gives 6. Both corners have to turn up
    // within the twenty rounds.
    EXPECT_EQ(corners, (std::set<float>{-6, 6}));
}

TEST_F(Actions, ATeleportGoesWhereItHasWarned) {
    auto foe = Enter("foes", 4);
    Play({EventFrame::OfTeleport(0.2f, {.mode = TeleportMode::TargetPosition,
                                        .notificationFrame = 0.05f,
                                        .notificationPrefab = GameObject::New("Shadow")})});
    Step();
    // The foe leaves after the first step. Both the shadow and the hero still go to x = 4, so the
    // place is chosen once and kept.
    foe->position.x = 8;
    Step(15);
    ASSERT_EQ(backdrop->effects.size(), 1u);
    EXPECT_EQ(backdrop->effects[0]->Position().x, 4);
    EXPECT_EQ(hero->position.x, 4);
}

// Notes where a monster is wanted and keeps the latest callback without calling it, so that the
// test decides when the monster arrives.
struct Cradle : MonsterSpawner {
    void Spawn(const std::string&, float x, float, OnSpawnSuccess done) override {
        places.push_back(x);
        arrive = std::move(done);
    }
    OnSpawnSuccess arrive;
    std::vector<float> places;
};

TEST_F(Actions, MinionsComeInTurnAndWithinTheMap) {
    auto cradle = Make<Cradle>();
    spawner = cradle;
    hero->position.x = 6;
    BattleUtils::InitRandomSeed(1);
    SpawnMonster brood{.spawnMonsterCount = 99,
                       .interval = 0.1f,
                       .spawnXAxisAmplitude = 4,
                       .spawnXAxisDensity = 5,
                       .offsetPosition = {-2, 0},
                       .padding = 1,
                       .spawnDelay = 0.05f};
    Play({EventFrame::OfSpawnMonster(0, brood)});
    Step(2);
    EXPECT_TRUE(cradle->places.empty());
    // 250 steps in all make 5 s. One minion comes at 0.05 s and then one every 0.1 s, which gives
    // 50; the interruption stops the rest of the 99.
    Step(248);
    hero->InterruptOngoingSkills();
    Step(50);
    EXPECT_EQ(cradle->places.size(), 50u);
    // Five places, one unit apart, spread over a width of 4 around x = 8 run from 6 to 10, and the
    // padding pulls the last one in to 9.
    EXPECT_EQ(std::set(cradle->places.begin(), cradle->places.end()), (std::set<float>{6, 7, 8, 9}));

    brood.onSpawnMovementType = OnSpawnMovementType::Jump;
    cradle->places.clear();
    Play({EventFrame::OfSpawnMonster(0, brood)});
    Step(20);
    // Jumping minions all appear at the middle and leap to their places from there. In 0.4 s four
    // of them come, at 0.05, 0.15, 0.25 and 0.35 s.
    EXPECT_EQ(cradle->places, std::vector(4, 8.0f));
}

TEST_F(Actions, AMinionLeapsToItsPlaceAndIsMarkedAsSummoned) {
    auto cradle = Make<Cradle>();
    spawner = cradle;
    Play({EventFrame::OfSpawnMonster(0, {.spawnMonsterCount = 1,
                                         .spawnXAxisAmplitude = 6,
                                         .spawnXAxisDensity = 2,
                                         .offsetPosition = {0, 2},
                                         .onSpawnMovementType = OnSpawnMovementType::Jump,
                                         .suicideAfterSeconds = 7})});
    Step();
    auto minion = Enter("heroes", 0);
    auto movement = Embody(minion);
    // The hero has no entity in this test, so the minion's is the first one, with id 0.
    auto entity = world->GetEntity(0);
    auto skills = GiveSkills(entity);
    auto health = entity->MakeComponent<HealthComponent>(true, Make<config::EntityAbilities>());
    // The callback receives just the game object, so the entity has to be reachable from it before
    // the minion arrives.
    minion->object->GetOrAdd<EntityReference>()->Attach(entity);
    cradle->arrive(minion->object, 0);
    EXPECT_EQ(minion->object->Position().y, 2);
    // Two places over a width of 6 lie 3 to either side of the middle, hence the jump of 3.
    EXPECT_EQ(Cast<JumpRequest>(movement->movingRequestQueue.at(0))->jumpData.jumpDistance, 3);
    EXPECT_TRUE(skills->isSpawnByOther);
    EXPECT_EQ(health->SuicideCountdown(), 7);
}

TEST_F(Actions, EffectsClingToBonesAndAreGivenBackOnce) {
    auto hand = GameObject::New("Hand", hero->object);
    GameObject::New("Foot", hero->object);
    auto flame = GameObject::New("Flame");
    flame->Add<ParticleRotation>()->mode = FLIP_MODE::NATIVE_BONE_FOLLOWER;
    Play({EventFrame::OfVfxFollowBone(
        0, {.prefab = flame, .timeToLiveInSeconds = 0.09f, .boneNames = {"Hand", "Tail", "Foot"}})});
    Step();
    hand->SetLocalPosition({1, 2});
    // Effects follow their bones when a frame is drawn, not in a step.
    Frame();
    auto inHand = backdrop->effects.at(0);
    EXPECT_EQ(inHand->Position(), Vector3(1, 2));
    EXPECT_EQ(inHand->LocalScale().x, -1);

    // This one is already inactive when its time runs out. It must not be given back a second
    // time, so the diary names just the effect in the hand.
    backdrop->effects.at(2)->SetActive(false);  // back in its pool by itself
    Step(10);
    EXPECT_EQ(Written(), Diary{"recycle " + inHand->name});
    // The mirrored scale has to be undone on return, or the next user of the pooled object would
    // inherit it.
    EXPECT_EQ(inHand->LocalScale().x, 1);
    hand->SetLocalPosition({5, 5});
    Frame();
    // After its return the effect must no longer follow the hand, which has moved on to (5, 5).
    EXPECT_EQ(inHand->Position(), Vector3(1, 2));
}

TEST_F(Actions, AMaterialIsLentForItsFrames) {
    auto skin = Material::New("Sprite"), stone = Material::New("Sprite");
    auto body = GameObject::New("body", hero->object)->Add<SpriteRenderer>();
    body->materials = {skin, skin};
    // No child is called wings, and that frame must do nothing without disturbing the other.
    Play({EventFrame::OfMaterial(0, {stone, "body", 15}), EventFrame::OfMaterial(0, {stone, "wings", 15})});
    // Fifteen frames last half a second, or 25 steps, so the stone is still there after 24 and
    // gone after 26.
    Step(24);
    EXPECT_EQ(body->materials, (std::vector{stone, stone}));
    Step(2);
    EXPECT_EQ(body->materials, (std::vector{skin, skin}));
}

}
}
