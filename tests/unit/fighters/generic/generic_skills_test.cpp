/*
 * Drills the general skill classes on a hero with authored exercises: melee hits, shots and their
 * flight, auras, effects in the pool, spawning and the search for targets. Learn clones one
 * exercise and builds a hero who has it; the config stays shared with him, so tests change it
 * afterwards and cast again. Drill moves just his character, which leaves the hits in the foes'
 * lists, while Step and Tick also move the world.
 */
#include "game/battle/camera/camera_component.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/battle/skills/fighter/entity_environment.h"
#include "game/battle/skills/projectiles/trajectories.h"
#include "game/battle/status/character_events.h"
#include "game/config/hero_config.h"
#include "game/fighters/generic/spawner_skill.h"
#include "tests/unit/battle/skills/form.h"
#include "tests/unit/fighters/drill_ground.h"

namespace battle {
namespace {

// Each value is the place of a skill in drills.txt counted from 1, so the order here and in that
// file must agree. Learn takes 1 off for the index.
enum Exercise {
    Cleave = 1,
    Flurry,
    Flourish,
    Volley,
    Lance,
    Boomerang,
    Cluster,
    Aura,
    Ram,
    Stand,
    Brood,
    Grab,
    Hail,
    Thorns,
    Stomp,
    Egg
};

struct GenericSkills : DrillGround {
    static constexpr const char* id = "1_1_1";

    GenericSkills() {
        // The child stands off-centre at x = 1, so that a mirrored effect shows as -1.
        Assets::Put("Fx/a", ".template.json", R"({"name": "a", "children": [{"name": "child", "position": [1, 0]}],
            "components": {"EffectGameObjectItem": {}, "ParticleAutoReturnToPool": {"timeToLive": 99}}})");
        auto drills = PutSkills("Drills", "tests/unit/fighters/generic/drills.txt");
        authoredSkills = drills->Get<ActiveSkillEventFrameConfig>()->skillConfigs;
        Preload({"Fx/a"});
    }
    ~GenericSkills() override { Assets::Forget(); }

    void Learn(Exercise exercise) {
        config = authoredSkills[std::size_t(exercise - 1)]->Clone();
        config->skillStatsId = id;
        config->animationName = "Attack1";
        HeroWith({config});
    }
    // Breaks off the exercise alone; other skills go on.
    void End() { Character()->InterruptSkill(id); }
    void ShowMap() {  // before he learns what reaches to its sides
        auto eye = world->CreateEntity();
        eye->MakeComponent<CameraComponent>();
        DungeonService::SetEntry(DungeonBlackBoardName::ENTITY_CAMERA, eye);
    }
    // Looks at the objects' own activity, so it also sees effects that someone other than the
    // skill has taken from the pool.
    std::vector<Ref<GameObject>> Showing() const {
        std::vector<Ref<GameObject>> objects;
        for (auto& item : pool->ShowAllGameObjectItems())
            if (item->gameObject->Active()) objects.push_back(item->gameObject);
        return objects;
    }

    std::vector<Ref<SkillConfig>> authoredSkills;
    Ref<SkillConfig> config;
};

void ExpectNear(Vector2 actual, Vector2 expected, float tolerance = 0.01f) {
    EXPECT_NEAR(actual.x, expected.x, tolerance);
    EXPECT_NEAR(actual.y, expected.y, tolerance);
}

TEST_F(GenericSkills, TheFirstContactFixesTheDamageAndOnlyTheFirstHitCarriesEffects) {
    Learn(Cleave);
    auto mob = Foe(1.5f), boss = Foe(2.5f, BattleUtils::BOSS_TAG), behind = Foe(-2);
    auto ally = Dummy({.group = BattleUtils::ALLIANCE_GROUP, .position = {2, 0.5f}});
    // Half as much again against bosses, on the part of the damage that comes from attack.
    attack->originalDamageAgainstBoss = 0.5f;
    auto row = config::GetConfig<config::HeroConfig>()->GetSkillStatsFromAllStatsLists(1, 1, 1);
    // Both parts are worked out before the cast, because the attack is changed while the skill
    // runs.
    float fromAttack = float(row->scalePower) * attack->CurAttackDamage();
    float flat = float(row->skillPower) + attack->CurSkillDamage();
    Cast(id);
    Drill(1);
    // Lowered after the first contact. The later hits must still deal what was fixed then.
    attack->SetCurAttackDamage(1);
    Drill(30);

    ASSERT_EQ(HitsOn(mob).size(), 3u);
    for (std::size_t i = 0; i < 3; ++i) {
        EXPECT_FLOAT_EQ(HitsOn(mob)[i]->damage, (fromAttack + flat) * 1.5f);
        EXPECT_EQ(HitsOn(mob)[i]->All<DefaultStunInfo>().size(), i == 0);
        EXPECT_EQ(bool(HitsOn(mob)[i]->onDamageDealt), i == 0);
    }
    // The boss bonus raises the attack part and leaves the flat one. With 100 from attack and 20
    // flat, the mob takes 120 * 1.5 = 180 and the boss 170 * 1.5 = 255.
    EXPECT_FLOAT_EQ(HitsOn(boss).at(0)->damage, (1.5f * fromAttack + flat) * 1.5f);
    EXPECT_TRUE(HitsOn(behind).empty());
    EXPECT_TRUE(HitsOn(ally).empty());
}

TEST_F(GenericSkills, EveryHitCarriesEffectsWhenTheFrameSaysSo) {
    Learn(Flurry);
    auto mob = Foe(2);
    Cast(id);
    Drill(30);
    ASSERT_EQ(HitsOn(mob).size(), 3u);
    for (auto& hit : HitsOn(mob)) EXPECT_EQ(hit->All<DefaultStunInfo>().size(), 1u);
}

TEST_F(GenericSkills, AWindboxThatCastsAnotherSkillEndsItsOwnAndStillGrips) {
    Learn(Grab);
    auto mob = Foe(2);
    auto skill = Cast(id);
    Drill(1);
    EXPECT_TRUE(skill->HasEnded());
    EXPECT_EQ(HitsOn(mob).at(0)->All<DefaultStunInfo>().size(), 1u);
    // The hits seen so far are dropped, so that the rest of the test starts with an empty list.
    HitsOn(mob).clear();

    const auto input = fighter->GetComponent<CharacterInputComponent>()->characterInput;
    // The grip holds the attack button for the hero during four world steps and lets go with the
    // fifth.
    Step(4);
    EXPECT_TRUE(input->IsHoldingAttack());
    Step();
    EXPECT_FALSE(input->IsHoldingAttack());  // however many pictures were drawn
    Tick(100);
    // The held button must not lead to a third cast in the 2 s that follow.
    EXPECT_EQ(casts, (std::vector<std::string>{id, "1_1_1001"}));
}

TEST_F(GenericSkills, EffectsAreMirroredGoBackAsTheyCameAndAreNotTakenFromTheirNextUser) {
    Learn(Flourish);
    // The config is shared with the hero, so the second round runs the same exercise with the
    // other class.
    for (auto* skillClass : {"DefaultMeleeSkill", "DefaultRangerSkill"}) {
        config->skillClassName = skillClass;
        Cast(id);
        Drill(1);
        auto effect = Showing().at(0);
        ExpectNear(effect->Position() - Character()->Position(), {-2, 1});
        EXPECT_EQ(effect->Child(0)->LocalPosition().x, -1);
        End();
        EXPECT_TRUE(Showing().empty());
        // The child is back at the template's 1, so the next user doesn't get a mirrored effect.
        EXPECT_EQ(effect->Child(0)->LocalPosition().x, 1);

        Cast(id);
        Drill(1);
        // Sends the effect back to the pool early, while the skill still runs. The pool then lends
        // it out again, and the end of the skill must leave it with its new user.
        Showing().at(0)->Get<ParticleAutoReturnToPool>()->OnExit();
        auto reused = pool->Obtain("Fx/a");
        End();
        EXPECT_TRUE(reused->Active()) << skillClass;
        // Returned by hand, so that the next round finds only its own effect at the front.
        Recycle(reused);
    }
}

TEST_F(GenericSkills, ShotsSpreadAndAim) {
    struct Case {
        RangerProjectileDirectionSpread spread;
        authored::ActionType action;
        int count;
        float foeX;
        std::vector<Vector2> velocities;
    };
    using enum authored::ActionType;
    using enum RangerProjectileDirectionSpread;
    // Velocities are compared in the order of launching. Three shots at speed 2 go up, ahead and
    // between, where 2 * cos 45° = 1.41. An aimed shot at speed 5 turns down by at most 60°, which
    // gives 5 * cos 60° = 2.5 and -5 * sin 60° = -4.33, even if the foe is straight below or
    // behind. At 90 the foe is so far off that the shot flies almost level.
    const Case cases[] = {
        {ThreeSixty, CastRangerProjectile, 4, 50, {{5, 0}, {-5, 0}, {0, 5}, {0, 5}, {0, -5}}},
        {Multiple, CastRangerProjectile, 1, 50, {{0, 2}, {2, 0}, {1.41f, 1.41f}}},
        {Single, CastRangerProjectileTowardTarget, 1, -20, {{2.5f, -4.33f}}},  // behind
        {Single, CastRangerProjectileTowardTarget, 1, 1, {{2.5f, -4.33f}}},    // below
        {Single, CastRangerProjectileTowardTarget, 1, 90, {{5, -0.1f}}},
    };
    Learn(Volley);
    auto foe = Foe(50)->GetComponent<CharacterMediatorComponent>();
    Step();
    auto action = config->eventFrameConfigs[0]->actionFrameConfig;
    for (const Case& each : cases) {
        // The distance from the first case is its index, which names the case when a check fails.
        SCOPED_TRACE(&each - cases);
        foe->SetPosition({each.foeX, 0.5f});
        action->actionType = each.action;
        action->rangerProjectileConfig->rangerProjectileDirectionSpread = each.spread;
        action->rangerProjectileConfig->spreadCount = each.count;
        action->rangerProjectileConfig->rangerProjectileRayCount = each.count;
        auto skill = Cast(id);
        Drill(1);
        // Stops the test on a wrong number, since the loop below uses the index on both lists.
        ASSERT_EQ(skill->LiveProjectiles().size(), each.velocities.size());
        for (std::size_t i = 0; i < each.velocities.size(); ++i) {
            ExpectNear(skill->LiveProjectiles()[i]->Velocity(), each.velocities[i], 0.1f);
            ExpectNear(skill->LiveProjectiles()[i]->Position() - Character()->Position(), {1, 3});
        }
        End();
        EXPECT_TRUE(Showing().empty());
    }
}

TEST_F(GenericSkills, WavesFallFromTheirPlacesOrAimAroundTheLastAim) {
    Learn(Hail);
    auto foe = Foe(30);
    Step();
    Vector3 here = Character()->Position();
    // The counter grows with every random draw, so differences show how many a cast has used.
    int draws = BattleUtils::count;
    auto skill = Cast(id);
    Drill(1);
    EXPECT_EQ(BattleUtils::count - draws, 2);
    ASSERT_EQ(skill->LiveProjectiles().size(), 2u);
    for (auto& shot : skill->LiveProjectiles()) {
        Vector3 offset = shot->Position() - here;
        // The shots start 5 up and 2 to either side of x = 2, that is at 0 or 4.
        ExpectNear({std::abs(offset.x - 2), offset.y}, {2, 5});
    }
    End();

    auto action = config->eventFrameConfigs[0]->actionFrameConfig;
    action->actionType = authored::ActionType::CastRangerProjectileTowardTarget2;
    action->rangerProjectileConfig->lockTargetPosition = true;
    action->rangerProjectileConfig->xAxisAmplitude = 0;
    // 0.1 s are 5 steps, so the second wave falls within the 6 steps after the foe has moved.
    action->rangerProjectileConfig->waveInterval = 0.1f;
    draws = BattleUtils::count;
    skill = Cast(id);
    Drill(1);
    // The foe jumps to the other side between the waves. With the target locked, both shots must
    // still fly right, to where he was.
    foe->GetComponent<CharacterMediatorComponent>()->SetPosition({-30, 0.5f});
    Drill(6);
    EXPECT_EQ(BattleUtils::count - draws, 6);  // each wave: its unused place to fall from, a side, a point on that
    ASSERT_EQ(skill->LiveProjectiles().size(), 2u);
    for (auto& shot : skill->LiveProjectiles()) ExpectNear(shot->Velocity(), {4.94f, -0.8f}, 0.2f);
}

TEST_F(GenericSkills, APassiveRestsUnseenWhileAListedSkillIsUsed) {
    Learn(Thorns);
    // Set after Learn, yet it takes effect, because the hero holds the same config.
    config->channelingDuration = 0;
    auto foe = Foe(1.5f);
    Step();
    Cast(id);
    Drill(1);
    EXPECT_EQ(HitsOn(foe).size(), 1u);
    auto notice = Showing().at(0);

    Cast("1_1_1001");
    Drill(3);
    // The other skill is in use, so the passive adds no hit and its effect is hidden, but neither
    // is lost: once that skill is interrupted, the same effect shows again and the next hit falls.
    EXPECT_EQ(HitsOn(foe).size(), 1u);
    EXPECT_FALSE(notice->Active());
    Character()->InterruptSkill("1_1_1001");
    Drill(1);
    EXPECT_EQ(HitsOn(foe).size(), 2u);
    EXPECT_TRUE(notice->Active());
    End();
    EXPECT_TRUE(Showing().empty());
}

TEST_F(GenericSkills, AHitMovesTheClockAndLandingsShowOnlyWhileTheSkillLasts) {
    Learn(Stomp);
    Foe(1.5f);
    Step();
    auto events = fighter->GetComponent<CharacterEventComponent>()->characterEvent;
    auto skill = Cast(id);
    Drill(2);
    // Two steps make 0.04 s; the other 0.5 s are what the hit put on the clock.
    EXPECT_FLOAT_EQ(skill->Elapsed(), 0.54f);
    events->NotifyFallEnd();
    ExpectNear(Showing().at(0)->Position() - Character()->Position(), {2, 1});
    End();
    events->NotifyFallEnd();
    // Still the one effect from before: the landing after the end adds none.
    EXPECT_EQ(Showing().size(), 1u);
}

TEST_F(GenericSkills, APenetratingShotWeakensUntilItsHitsAreSpent) {
    Learn(Lance);
    Ref<Entity> row[] = {Foe(3), Foe(6), Foe(9), Foe(12)};
    Cast(id);
    Drill(70);
    float full = HitsOn(row[0]).at(0)->damage;
    // Each target passed leaves 0.8 of the damage: 1, 0.8, then 0.8 * 0.8 = 0.64. Three hits use
    // the shot up, so the fourth foe gets none.
    EXPECT_FLOAT_EQ(HitsOn(row[1]).at(0)->damage, full * 0.8f);
    EXPECT_FLOAT_EQ(HitsOn(row[2]).at(0)->damage, full * 0.64f);
    EXPECT_TRUE(HitsOn(row[3]).empty());
    EXPECT_TRUE(Showing().empty());
}

TEST_F(GenericSkills, ABoomerangHitsOnBothWaysAndIsCaught) {
    Learn(Boomerang);
    auto foe = Foe(4);
    auto skill = Cast(id);
    Drill(26);
    // After 26 steps it is about to turn, so its speed is near zero. 30 more bring it back to the
    // hand.
    EXPECT_NEAR(skill->LiveProjectiles().at(0)->Velocity().x, 0, 0.5f);
    Drill(30);
    EXPECT_TRUE(skill->LiveProjectiles().empty());
    EXPECT_EQ(HitsOn(foe).size(), 2u);
}

TEST_F(GenericSkills, AShotsEndLaunchesAnotherFrameFromWhereItEnded) {
    Learn(Cluster);
    auto skill = Cast(id);
    Drill(1);
    // Holding the first shot keeps its last position readable after it has been destroyed, for
    // comparison with the start of the next one.
    auto first = skill->LiveProjectiles().at(0);
    Drill(10);
    ASSERT_TRUE(first->IsDestroyed());
    ASSERT_EQ(skill->LiveProjectiles().size(), 1u);
    ExpectNear(skill->LiveProjectiles()[0]->Position() - first->Position(), {0, 1});
}

TEST_F(GenericSkills, AMonstersShotHatchesWhereItEnded) {
    // Notes where something should hatch and makes nothing, so the success callback isn't called.
    struct Nest : MonsterSpawner {
        void Spawn(const std::string&, float x, float y, OnSpawnSuccess) override { eggs.push_back({x, y}); }
        std::vector<Vector2> eggs;
    };
    ShowMap();
    auto nest = Make<Nest>();
    // Entered before the monster is created, as its skills are to spawn through it.
    DungeonService::SetEntry(DungeonBlackBoardName::SKILL_MONSTER_SPAWNER, nest);
    HeroWith({});
    auto args = MonsterArgs();
    auto& skill = args->instance->Get<ActiveSkillEventFrameConfig>()->skillConfigs.front();
    // Copied before the config is replaced. The exercise takes over the id of the monster's own
    // first skill, so the monster can cast it as that one.
    const std::string own = skill->skillStatsId;
    skill = authoredSkills[Egg - 1]->Clone();
    skill->skillStatsId = own;
    skill->animationName = "Attack1";
    Follow(templates->CreateNormalMob(args));
    WaitFor("Idle");

    auto shot = Cast(own);
    Drill(1);
    auto egg = shot->LiveProjectiles().at(0);
    Drill(10);
    ASSERT_EQ(nest->eggs.size(), 1u);
    // Hatches half a unit above the place where the shot ended.
    ExpectNear(nest->eggs[0], Vector2(egg->Position()) + Vector2(0, 0.5f));
}

TEST_F(GenericSkills, AShotAcrossTheMapComesFromAnySideAndFliesInward) {
    ShowMap();
    Learn(Volley);
    auto action = config->eventFrameConfigs[0]->actionFrameConfig;
    action->actionType = authored::ActionType::CastRangerProjectileCrossingMap;
    // So many that all four sides come up among them.
    action->rangerProjectileConfig->waveCount = 40;
    action->rangerProjectileConfig->xAxisAmplitude = 8;
    action->rangerProjectileConfig->yAxisAmplitude = 4;
    auto skill = Cast(id);
    Drill(1);
    ASSERT_EQ(skill->LiveProjectiles().size(), 40u);
    std::set<std::pair<float, float>> ways;
    Vector2 middle;
    // The average of the starting places serves as the middle of the map.
    for (auto& shot : skill->LiveProjectiles()) middle += Vector2(shot->Position()) / 40;
    for (auto& shot : skill->LiveProjectiles()) {
        Vector2 velocity = shot->Velocity();
        ways.insert({velocity.x, velocity.y});
        // A positive product means that the shot flies towards the middle rather than away from
        // it.
        EXPECT_GT(Dot(middle - shot->Position(), velocity), 0);
    }
    // The set drops repeats, so 40 shots leave just the four straight directions at speed 5.
    EXPECT_EQ(ways, (std::set<std::pair<float, float>>{{-5, 0}, {0, -5}, {0, 5}, {5, 0}}));
}

TEST_F(GenericSkills, TrajectoriesKeepToTheirNumbers) {
    Learn(Volley);
    auto skill = Cast(id);
    Drill(1);
    auto shot = skill->LiveProjectiles().at(0);
    // Drives a trajectory by hand from the origin, borrowing a live shot as the body to be moved,
    // and returns where it ends.
    auto fly = [&](const Ref<Projectile::Trajectory>& trajectory, int steps) {
        shot->SetPosition({});
        for (int i = 0; i < steps; ++i) trajectory->Update(Time::step, shot, shot->Position());
        return Vector2(shot->Position());
    };
    auto jump = Make<JumpTrajectoryConfig>();
    jump->jumpHeight = 2;
    jump->jumpDurationReachMaxHeight = jump->jumpDurationLandGround = 0.5f;
    jump->jumpDistance = 4;
    // 25 steps are 0.5 s, the top of the jump: half of the 4 units, to the left, at full height.
    // After 50 steps it has landed at the whole distance.
    ExpectNear(fly(Make<JumpTrajectory>(*jump, Direction::Left), 25), {-2, 2}, 0.1f);
    ExpectNear(fly(Make<JumpTrajectory>(*jump, Direction::Right), 50), {4, 0}, 0.2f);
    // A jump that takes no time must stay where it is, not divide by zero.
    jump->jumpDurationReachMaxHeight = jump->jumpDurationLandGround = 0;
    ExpectNear(fly(Make<JumpTrajectory>(*jump, Direction::Right), 5), {0, 0});

    auto ball = Make<BallTrajectoryConfig>();
    ball->initialSpeed = 5;
    ball->direction = {3, 4};
    ball->gravity = 8;
    ball->velocityDecayConstant = {20, 20};
    // At speed 5 along (3, 4) it covers (6, 8) in 2 s. To the left both parts are reversed, and
    // neither gravity nor slowing shows.
    ExpectNear(fly(Make<CannonTrajectory>(*ball, Direction::Left), 100), {-6, -8});
    // Unslowed, the ball would be at x = 6 after 2 s, and in free fall at 4 * 2 - 4 * 2 * 2 = -8.
    // The slowing keeps it near 2.9, and it ends close to the height 0.
    ExpectNear(fly(Make<BallTrajectory>(*ball, Direction::Right, 0.0f), 100), {2.9f, 0.1f}, 0.07f);

    SpiralTrajectoryConfig spiral{
        .initialRadius = 1, .circularSpeed = 90, .radiusSpeed = 1, .delay = 0.99f, .offset = {}};
    // The radius grows from the start, 1 + 2 * 1 = 3 after 2 s, but the turning waits for the
    // delay. That leaves about 1 s at 90° per second, a quarter turn, which ends straight up.
    ExpectNear(fly(Make<SpiralTrajectory>(spiral), 100), {0, 3});
}

TEST_F(GenericSkills, AnAuraPulsesOnlyInItsWindow) {
    Learn(Aura);
    std::vector<int> tenths;
    auto skill = Cast(id);
    // Listens only after the cast and notes the time of each modifier in tenths of a second. The
    // drill lasts 3 s, so the missing later entries show that the window has closed.
    Character()->ListenOnAttachModifier([&] { tenths.push_back(int(skill->Elapsed() * 10)); });
    Drill(150);
    EXPECT_EQ(tenths, (std::vector{5, 10, 15}));
}

TEST_F(GenericSkills, ASuicideNeedsNoTargetAndHitsAllBeforeItDies) {
    Learn(Ram);
    auto skill = Cast(id);
    Drill(5);
    EXPECT_FALSE(Character()->FacesLeft());
    EXPECT_EQ(health->deathReason, DeathReason::Undefined);
    // Placed only now, after five steps without a target have shown that he neither turns nor dies
    // for want of one.
    auto near = Foe(1.5f), far = Foe(2.5f);
    Drill(30);
    EXPECT_EQ(HitsOn(near).size() + HitsOn(far).size(), 2u);
    EXPECT_EQ(health->deathReason, DeathReason::InstantKill);
    EXPECT_TRUE(skill->IsInterrupted());
}

TEST_F(GenericSkills, ALastStandFollowsTheHealthAndLeavesNothing) {
    Learn(Stand);
    Cast(id);
    // The limit lies between 0.29 and 0.31 of the full health. Crossing it upwards takes the
    // doubled attack away, and falling below it again brings it back.
    for (auto [share, expected] : {std::pair{0.29f, 2.0f}, {0.31f, 1.0f}, {0.1f, 2.0f}}) {  // the skill and its trigger
        SetHealth(share);
        Drill(2);
        EXPECT_NEAR(AttackShare(), expected, 1e-5);
    }
    // Interrupted at a share of 0.1, while the bonus is on, so it has to be taken back here.
    Character()->InterruptOngoingSkills();
    EXPECT_NEAR(AttackShare(), 1, 1e-5);
}

TEST_F(GenericSkills, MinionsComeOneByOneEvenAfterTheSkillHasEnded) {
    struct Nursery : MonsterSpawner {
        void Spawn(const std::string&, float x, float, OnSpawnSuccess onSpawnSuccess) override {
            minions.push_back(arena->Dummy({.position = {x, 0}}));
            // Reports success at once, with the dummy's model, as the skill has to finish the
            // newcomer itself.
            onSpawnSuccess(ModelOf(minions.back()), 0);
        }
        Arena* arena = nullptr;
        std::vector<Ref<Entity>> minions;
    };
    // Sets the map's sides by hand. The left one can be moved in to put a wall behind the hero.
    struct Yard : EntityEnvironment {
        using EntityEnvironment::EntityEnvironment;
        float MostLeftOfMap() override { return left; }
        float MostRightOfMap() override { return 20; }
        float left = -20;
    };
    Learn(Brood);
    auto yard = Make<Yard>(world, pool, nullptr);
    auto nursery = Make<Nursery>();
    nursery->arena = this;
    auto cast = [&] {
        // Built by hand rather than through Cast, so that the skill gets this spawner and this
        // environment. Its frame must then be added by hand too.
        Dependencies given{.skillData = {.skillConfig = config}, .monsterSpawner = nursery};
        given.environment = yard;
        auto skill = Make<DefaultSpawnerSkill>(given);
        skill->AddEventFrame(Character()->SkillFactory()->CreateSpawnMonsterFrame(*config->eventFrameConfigs[0], 0));
        skill->OnCast(Character());
        while (!skill->IsFinish()) {
            skill->Update(Time::step);
            // The spawning also needs the world's time to pass, not just the skill's own.
            Run(Time::step);
        }
        skill->Finish(Character());
    };
    cast();
    EXPECT_EQ(nursery->minions.size(), 2u);
    // Two have come by the end of the skill; the third is still due and must arrive although the
    // skill is finished.
    Run(0.4);
    ASSERT_EQ(nursery->minions.size(), 3u);
    auto last = nursery->minions.back()->GetComponent<SkillComponent>();
    EXPECT_TRUE(last->isSpawnByOther);
    EXPECT_NEAR(last->character->Position().x, -3, 0.01f);

    yard->left = -2.5f;  // with his back to the wall, they keep the frame's padding from it
    cast();
    // The wall at -2.5 and a padding of 2 give -0.5, in place of the -3 in the open.
    EXPECT_NEAR(nursery->minions.back()->GetComponent<SkillComponent>()->character->Position().x, -0.5f, 0.01f);
}

TEST_F(GenericSkills, TheSearchIsASquareAndNeverComesBackEmpty) {
    Learn(Cleave);
    auto environment = Make<EntityEnvironment>(world, pool, nullptr);
    auto search = [&](AutoFindTargetMode mode, int count) {
        std::vector<int> ids;
        for (auto& found : SkillUtils::FindTargetsPosition(environment, Character(), 5, mode, count))
            ids.push_back(found->Id());
        return ids;
    };
    Foe(11);
    Step();
    // A foe at 11 is out of reach. The searcher himself is then returned, so callers have a
    // position to use.
    EXPECT_EQ(search(AutoFindTargetMode::Nearest, 1), std::vector{fighter->Id});
    auto corner = Dummy({.position = {9, 9}}), near = Foe(-3);
    Step();
    // The corner at (9, 9) is about 12.7 away, farther than the foe at 11, yet it is found,
    // because each axis is measured by itself. A count of -1 returns all of them, nearest first.
    EXPECT_EQ(search(AutoFindTargetMode::Nearest, -1), (std::vector{near->Id, corner->Id}));
    int draws = BattleUtils::count;
    EXPECT_EQ(search(AutoFindTargetMode::Random, 1).size(), 1u);
    // Picking one of the two in reach takes two draws.
    EXPECT_EQ(BattleUtils::count - draws, 2);
}

}
}
