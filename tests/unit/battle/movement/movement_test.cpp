/*
 * Drives one body over a flat floor and checks where it ends up, how fast it moves and whom it
 * obeys. Requests go into the movement component's queue through Ask, and the MovementSystem acts
 * on them when Step advances the world, so an expectation that follows Ask needs a Step in
 * between. The later tests skip the queue and call Move on the mediator, which shifts the body at
 * once against the colliders. Expected numbers follow from the 0.02 s step and the run speed of 4,
 * which makes 0.08 units a step.
 */
#include "game/battle/movement/collider_manager.h"
#include "game/battle/movement/movement_system.h"
#include "game/battle/movement/requests.h"
#include "game/battle/skills/fighter/character_move.h"
#include "tests/unit/battle/movement/yard.h"

namespace battle {
namespace {

using enum AccessLevel;

// The system is declared before the hero, and both are built before the constructor body runs, so
// the two steps there already act on a complete body.
struct Moving : Yard {
    Moving() { Step(2); }
    void Ask(const Ref<AbsRequest>& request) { hero.movement->AddMovingRequest(request); }
    // Asks again before every step, so the run lasts exactly as long as the loop does.
    void RunFor(int steps, Direction direction = Direction::Right) {
        for (int i = 0; i < steps; ++i) {
            Ask(Make<RunRequest>(UserAccess, RunData{4}, direction));
            Step();
        }
    }
    Ref<MovementSystem> system = AddSystem<MovementSystem>(1);
    Body hero = NewBody();
};

// The speeds fit together: 6.3492 units a second over 0.63 s give the 4 units of length checked at
// the end, and 0.63 s is 31.5 steps, hence 32 give or take one.
TEST_F(Moving, AJumpHasItsShapeAndTellsOneLanding) {
    int landings = 0;
    hero.events->ListenToFallEnd([&] { ++landings; });
    Ask(Make<JumpRequest>(UserAccess, hero.movement->jumpData));
    Step();
    EXPECT_NEAR(hero.movement->velocity.x, 6.3492f, 0.001f);
    EXPECT_NEAR(hero.movement->velocity.y, 14.2857f, 0.001f);
    float highest = 0;
    // Starts at one because the step that began the jump has been made already.
    int steps = 1;
    // The limit of 100 ends the loop even if no landing is ever told.
    for (; landings == 0 && steps < 100; ++steps) {
        Step();
        highest = std::max(highest, hero.At().y);
    }
    EXPECT_NEAR(highest, 2.6f, 0.1f);
    EXPECT_NEAR(steps, 32, 1);
    // Ten more steps on the floor would reveal a second landing message.
    Step(10);
    EXPECT_EQ(landings, 1);
    EXPECT_NEAR(hero.At().x, 4, 0.25f);
    EXPECT_NEAR(hero.At().y, 0, 0.07f);
}

TEST_F(Moving, AJumpThatTakesNoTimeLandsOnTheSpot) {
    int landings = 0;
    hero.events->ListenToFallEnd([&] { ++landings; });
    Vector3 spot = hero.At();
    // Each jump has a zero as its second or fourth value, so a speed worked out by dividing by
    // that time would not be finite. The body must stay exactly on its spot and still tell one
    // landing per jump, three in all.
    for (JumpData jump : {JumpData{0, 0, 0, 0}, JumpData{2, 0, 3, 0.3f}, JumpData{0, 0.3f, 3, 0}}) {
        Ask(Make<JumpRequest>(HighAccess, jump));
        Step(3);
        EXPECT_EQ(hero.At(), spot);
    }
    EXPECT_EQ(landings, 3);
}

TEST_F(Moving, AFloatingJumpHangsAtItsApex) {
    Ask(Make<JumpRequest>(HighAccess, JumpData{2, 0.3f, 0, 0.3f}, false, 0.2f));
    int hanging = 0;
    // Rise, hang and fall take 0.3 + 0.2 + 0.3 = 0.8 s, or 40 steps. Stopping after 35 keeps the
    // rest on the floor, where the vertical speed may be zero too, out of the count. The hang of
    // 0.2 s makes the 10 steps.
    for (int i = 0; i < 35; ++i) {
        Step();
        hanging += hero.movement->velocity.y == 0;
    }
    EXPECT_NEAR(hanging, 10, 1);
}

TEST_F(Moving, ADashCoversItsDistanceAndKeepsItsLeastSpeedInTheAir) {
    int ends = 0;
    hero.movement->ListenToExitDash([&] { ++ends; });
    Ask(Make<DashRequest>(UserAccess, hero.movement->dashData, false, true));
    Step(17);
    EXPECT_TRUE(hero.movement->canDashJump);
    Step(2);
    EXPECT_FALSE(hero.movement->canDashJump);
    Step(10);
    EXPECT_NEAR(hero.At().x, 4.16f, 0.01f);
    EXPECT_EQ(ends, 1);

    // Twenty units of height leave room for the dash and the fall after it, so the floor does not
    // interfere.
    Ask(Make<DisplaceByRequest>(HighAccess, Vector3(0, 20)));
    Step();
    Ask(Make<DashRequest>(UserAccess, hero.movement->dashData));
    Step();
    float height = hero.At().y;
    Step(15);
    // Compared exactly: while the dash lasts, gravity must not pull him down at all.
    EXPECT_EQ(hero.At().y, height);
    EXPECT_FALSE(hero.movement->CanDash());
    Step(15);
    EXPECT_LT(hero.At().y, height);
    // After the dash he falls but keeps moving forward at 4.
    EXPECT_EQ(hero.movement->velocity.x, 4);
}

TEST_F(Moving, AStepIntoABlowLeavesHimHisDash) {
    // The last argument of the request decides whether the dash uses up the character's own: with
    // false CanDash stays true, with true it turns false. The forty steps let one dash run out
    // before the next is asked for.
    for (bool isOwnDash : {false, true}) {
        Ask(Make<DashRequest>(UserAccess, hero.movement->dashData, false, isOwnDash));
        Step();
        EXPECT_EQ(hero.movement->CanDash(), !isOwnDash);
        Step(40);
    }
}

TEST_F(Moving, PriorityRanksOneStepAndAccessGuardsTheCurrentRequest) {
    auto first = Make<RunRequest>(UserAccess, RunData{1}, Direction::Left);
    Ask(first);
    // Both requests have the same access and arrive within one step, so the earlier one wins and
    // he faces left, at 180 degrees.
    Ask(Make<RunRequest>(UserAccess, RunData{2}, Direction::Right));
    Step();
    EXPECT_EQ(hero.movement->currentRequest, first);
    EXPECT_EQ(hero.mediator->GetGameObject()->LocalEulerAngles().y, 180);

    auto knockback = Make<DashRequest>(HighAccess, DashData{1, 0.1f});
    Ask(Make<RunRequest>(UserAccess, RunData{2}, Direction::Right));
    // Asked for after the run, yet it wins because its access is higher. During its 0.1 s the runs
    // with UserAccess cannot replace it; once it is over, the minimum access drops back to
    // AIAccess.
    Ask(knockback);
    Step();
    RunFor(2);
    EXPECT_EQ(hero.movement->currentRequest, knockback);
    EXPECT_EQ(hero.movement->minimumAccessLevel, HighAccess);
    Step(5);
    EXPECT_EQ(hero.movement->minimumAccessLevel, AIAccess);

    Ask(Make<DashRequest>(UserAccess, hero.movement->dashData));
    Step();
    // A run has the same access as the player's dash, so it may cut that dash short, unlike the
    // knockback above.
    RunFor(1);
    EXPECT_FALSE(hero.movement->isDash);
}

TEST_F(Moving, ModifiersAddOnlyToWhoMovesAndABlockedCharacterStands) {
    auto wind = hero.movement->AddVelocityModifier({1, 0}, {-3, 0}, {VelocityModifierType::Run});
    Step(5);
    EXPECT_EQ(hero.At().x, 0);
    RunFor(10, Direction::Left);
    // Running left takes the second vector: (-4 - 3) * 0.02 * 10 = -1.4. The five steps before
    // gave nothing, because the modifier is tied to running.
    EXPECT_NEAR(hero.At().x, -1.4f, 0.001f);
    EXPECT_TRUE(hero.movement->RemoveVelocityModifier(wind.id));
    EXPECT_FALSE(hero.movement->RemoveVelocityModifier(wind.id));
    hero.movement->AddRunSpeedModifier(20);
    // However much is added, the speed stops at 9, the last value that NewBody passes to the
    // movement component.
    EXPECT_EQ(hero.movement->RunSpeed(), 9);

    hero.entity->GetComponent<CharacterStatusComponent>()->ChangeStatus(Make<StunStatus>());
    RunFor(10);
    EXPECT_NEAR(hero.At().x, -1.4f, 0.001f);
}

TEST_F(Moving, ALandingBeforeTheFirstRunKeepsTheRunSpeed) {
    auto move = Make<CharacterMove>(hero.mediator->GetGameObject(), hero.entity, hero.input);
    // No run has happened yet, so no earlier speed could have been noted; the call must still
    // leave the usual 4.
    move->ReturnToOriginalRunSpeed();
    EXPECT_EQ(hero.movement->RunSpeed(), 4);
}

TEST_F(Moving, SlipperyGroundStartsADriftWhenARunEnds) {
    auto ice = terrain->Add<MovementInfluenceByEnvironmentConfig>();
    ice->enableInfluence = true;
    system->SetMovementInfluenceByEnvironmentConfig(ice);
    Ask(Make<RunRequest>(UserAccess, RunData{4}, Direction::Right, true, true));
    Step(25);
    // 0.16 is two steps at speed 4, and the other 0.7 is the drift that follows a single run
    // request.
    EXPECT_NEAR(hero.At().x, 0.16f + 0.7f, 0.06f);
}

TEST_F(Moving, WallsAndGatesStopTheLivingAndCorpsesPassGates) {
    Block({3, 5}, {1, 10}, Layer::Gate);
    RunFor(60);
    // The gate's near face is at 3 - 0.5 = 2.5 and the body reaches 0.5 ahead of its centre, so it
    // stops at 2. Sixty free steps would have brought it to 4.8.
    EXPECT_NEAR(hero.At().x, 2, 0.001f);
    Ask(Make<JumpRequest>(UserAccess, hero.movement->jumpData));
    Step(40);
    EXPECT_NEAR(hero.At().x, 2, 0.001f);
    EXPECT_TRUE(hero.mediator->IsGrounded());

    hero.mediator->SetLayerMask(Layer::Corpse);
    RunFor(50);
    EXPECT_GT(hero.At().x, 5);
}

TEST_F(Moving, LongMovesPassNeitherWallNorFloor) {
    // The near face is at 0.6, so the centre must stop at 0.1. The move of 5 is longer than wall
    // and body together, so checking just its end point would miss the wall. The fall of 6 does
    // the same to the floor, which is 1 thick.
    Block({1.1f, 0}, {1, 10});
    hero.mediator->SetPosition({-0.4f, 0});
    hero.mediator->Move({5, 0});
    EXPECT_NEAR(hero.At().x, 0.1f, 0.001f);
    hero.mediator->SetPosition({-5, 1});
    hero.mediator->Move({0, -6});
    EXPECT_EQ(hero.At().y, 0);
}

TEST_F(Moving, WhoIsPutElsewhereKeepsHisRow) {
    // The row is the z coordinate. Neither a displacement with a z of its own nor a new position
    // with z = 0 may change it.
    hero.mediator->SetPosition({1, 0, -0.17f});
    Ask(Make<DisplaceByRequest>(HighAccess, Vector3(1, 0, 0.17f)));
    Step();
    Ask(Make<UpdatePositionRequest>(HighAccess, Vector3(3, 0, 0)));
    Step();
    EXPECT_NEAR(hero.At().x, 3, 0.001f);
    hero.mediator->Move({0, -6});  // into the floor, which puts him back
    EXPECT_FLOAT_EQ(hero.At().z, -0.17f);
}

TEST_F(Moving, NoMoveCarriesAnybodyThroughAClosedGate) {
    Copy(Assets::Load<GameObject>("Effects/GateCollider"))->SetPosition({5, 0});
    hero.mediator->GetGameObject()->Get<ColliderConfigData>()->radius = 0.35f;
    for (float side : {-1.0f, 1.0f})
        for (float length : {0.6f, 0.99f, 3.0f}) {
            hero.mediator->SetPosition({5 + 4 * side, 0});
            // Sixty steps cover 4.8 units, more than the 4 to the gate, so he is pressed against
            // it when the single long move comes.
            RunFor(60, side > 0 ? Direction::Left : Direction::Right);
            hero.mediator->Move({-side * length, 0});
            // Multiplying by the side makes the distance positive on the side he came from, so one
            // comparison serves both directions.
            EXPECT_GT((hero.At().x - 5) * side, 0.5f) << "from side " << side << " by " << length;
            EXPECT_NEAR(hero.At().y, 0, 0.01f) << "from side " << side << " by " << length;
        }
}

TEST_F(Moving, NoDashIntoTheGroundLeavesAPlace) {
    auto edges =
        Copy(Assets::Load<GameObject>("MapConfig/Map1/TerrainCollider/Stages1"))->Get<MapColliderBoundariesConfig>();
    for (auto& [wall, side] : {std::pair{edges->left, -1.0f}, {edges->right, 1.0f}}) {
        const float inside = wall->Position().x - side * 0.6f;
        hero.mediator->SetPosition({inside, 0});
        hero.mediator->Move({side * 1.7f, -0.03f});
        // He starts 0.6 inside the wall's position, so the same 0.6 as tolerance means he never
        // ends beyond it.
        EXPECT_NEAR(hero.At().x, inside, 0.6f);
    }
}

TEST_F(Moving, FeetLeaveTheFloorUpwardsFromJustOutsideInsideAndAtTheOrigin) {
    // The depths include values just short of and just past 0.5. From each of them he must come
    // back to the surface and report the same small gap to the ground.
    for (float sunk : {0.2f, 0.495f, 0.505f, 0.8f}) {
        hero.mediator->SetPosition({});
        hero.mediator->Move({0, -sunk});
        EXPECT_NEAR(hero.At().y, 0, 0.0001f) << sunk;
        EXPECT_NEAR(hero.mediator->characterController->currentGround.Distance(), 0.0525f, 0.0001f);
    }
}

TEST_F(Moving, SlopesBearLedgesDoNotAndCeilingsEndAJump) {
    // Drops him from a height of 6 at the given x and returns the height at which he rests after
    // 1.6 s.
    auto lands = [&](float x) {
        hero.mediator->SetPosition({x, 6});
        hero.mediator->Move({0, -0.01f});
        Step(80);
        return hero.At().y;
    };
    Block({-10, 1}, {2, 2});
    EXPECT_NEAR(lands(-9.2f), 2, 0.07f);
    // The block's edge is at x = -9. With his centre 0.2 beyond it he still stands, with 0.3 he
    // does not, although his side still overlaps the block. Move alone refreshes the grounded
    // state, so no step is needed.
    for (auto [beyondLedge, stands] : {std::pair{0.2f, true}, {0.3f, false}}) {
        hero.mediator->SetPosition({-9 + beyondLedge, 1.96f});
        hero.mediator->Move({0, -0.001f});
        EXPECT_EQ(hero.mediator->IsGrounded(), stands) << beyondLedge;
    }
    EXPECT_NEAR(lands(-8.6f), 0, 0.07f);
    Block({10, 2}, {6, 1})->SetEulerAngles({0, 0, 30});
    // The tilted surface lies 0.5 / cos 30 = 0.58 above the block's centre at this x, so about
    // 2.58.
    EXPECT_GT(lands(10), 2.4f);
    EXPECT_TRUE(hero.mediator->IsGrounded());

    // He must be on the floor before the ceiling is built, since a drop from 6 would end on top of
    // it.
    lands(0);
    Block({0, 3.5f}, {4, 1});
    Ask(Make<JumpRequest>(UserAccess, JumpData{5, 0.5f, 0, 0.5f}));
    Step(8);
    // Eight steps are 0.16 s of a rise meant to take 0.5 s, so a downward speed can come only from
    // the ceiling.
    EXPECT_LT(hero.movement->velocity.y, 0);
}

TEST_F(Moving, AFlippedOrForcedModelTurnsAsItsSettingsSay) {
    auto model = GameObject::New("Flipped");
    auto config = model->Add<DirectionConfigData>();
    config->mode = FacingMode::Flip;
    config->baseAngleY = 10;
    config->controlType = FacingControl::Force;
    // The config has to be complete before the switch, which applies it at once: he turns left
    // without any request, x is mirrored and the base angle changes sign.
    hero.mediator->SwitchToGameObject(model, {});
    EXPECT_EQ(hero.mediator->GetDirection(), Direction::Left);
    EXPECT_EQ(model->LocalScale(), Vector3(-1, 1, 1));
    EXPECT_EQ(model->LocalEulerAngles().y, -10);
}

TEST_F(Moving, ObstaclesAreNeitherCharactersNorInterface) {
    Block({0, 1}, {1, 1}, Layer::UI2);
    auto wall = Block({2.4f, 1}, {1, 1});
    // The rectangle spans x from -2 to 2 and y from 0.25 to 1.75. It clears the floor and reaches
    // 0.1 into the wall, whose face is at 1.9. The hero and the UI2 block lie inside it as well
    // but must not be found.
    auto found = ColliderManager::GetObstacleCollide({0, 1}, RectangleCollider{{4, 1.5f}});
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0]->gameObject, wall);
    EXPECT_TRUE(ColliderManager::GetObstacleCollide({0, 1}, CircleCollider{0.9f}).empty());
    EXPECT_TRUE(ColliderManager::GetEntitiesCollide({}, CircleCollider{2}).empty()) << "it has no health";
}

}
}
