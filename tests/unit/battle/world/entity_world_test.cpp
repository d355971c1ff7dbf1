/*
 * Exercises the entity world with small systems that log what they are given. Entities are
 * created, changed and deleted through the world and its managers, but systems see the changes at
 * the next update, so most tests queue their changes, call Update and compare the log. The tests
 * also pin down orders that callers can notice: layers, hooks, deletions, reused ids and pool
 * slots. Around this core they cover bags, aspects, timed and queued systems, the time feed and
 * blackboard triggers.
 */
#include "game/battle/world/entity_world.h"
#include "game/battle/battle_field.h"
#include "game/battle/world/black_board.h"
#include "game/battle/world/component_pool.h"
#include "game/battle/world/system_kinds.h"
#include "tests/unit/stage.h"

namespace battle {
namespace {

using Ids = std::vector<int>;
using Lines = std::vector<std::string>;

struct Legs : IComponent {};
struct Wings : IComponent {};
struct Spark : ComponentPoolable {
    void CleanUp() override { ++cleanings; }
    int cleanings = 0;
};

// Writes its name and the entity's id into a log shared with the fixture, so the order among
// several systems can be read from it. The hooks go into a list of its own.
struct Walker : EntityProcessingSystemWithTime {
    Walker(Lines& log, std::string name, Aspect aspect = Aspect::All<Legs>())
        : EntityProcessingSystemWithTime(std::move(aspect)), log(log), name(std::move(name)) {}
    void Process(const Ref<Entity>& entity, float) override { log.push_back(fmt::format("{}{}", name, entity->Id)); }
    void OnAdded(const Ref<Entity>&) override { hooks.push_back("added"); }
    void OnEnabled(const Ref<Entity>&) override { hooks.push_back("enabled"); }
    void OnDisabled(const Ref<Entity>&) override { hooks.push_back("disabled"); }
    void OnRemoved(const Ref<Entity>&) override { hooks.push_back("removed"); }
    Lines& log;
    Lines hooks;
    std::string name;
};

struct EntityWorlds : Stage {
    Ref<Entity> WithLegs() {
        auto entity = world->CreateEntity();
        entity->MakeComponent<Legs>();
        return entity;
    }
    template <class S>
    Ref<S> Add(const Ref<S>& system, int layer = 0) {
        return world->systemManager->SetSystem(system, GameLoopType::Update, layer);
    }
    Lines Update() {
        // Clearing first makes the returned lines those of this one update.
        log.clear();
        world->Update(0.02f);
        return log;
    }
    static Ids IdsOf(const EntityBag& bag) {
        Ids ids;
        for (const auto& entity : bag) ids.push_back(entity->Id);
        return ids;
    }
    Ref<EntityWorld> world = Make<EntityWorld>();
    Lines log;
};

// RemoveAt fills the hole with the last element, so 17 moves to index 0 and its old slot is reset
// to 0. Order is therefore not kept.
TEST(Bags, GrowAndFillTheirHoles) {
    Bag<int> bag;
    for (int i = 1; i <= 17; ++i) bag.Add(i);
    EXPECT_EQ(bag.Capacity(), 25);
    EXPECT_EQ(bag.RemoveAt(0), 1);
    EXPECT_EQ(bag[0], 17);
    EXPECT_EQ(bag[16], 0);
    bag.Set(40, 7);
    // Writing past the end makes room, here 80 slots for index 40, and the count becomes the index
    // plus one, gaps included.
    EXPECT_EQ(bag.Capacity(), 80);
    EXPECT_EQ(bag.Count(), 41);
    EXPECT_TRUE(bag.Remove(7));
    EXPECT_EQ(bag[6], 7) << "the later one goes";
    EXPECT_THROW(bag.Get(80), Error);
}

// The ids are 0 for the bare entity, 1 for the one with legs and 2 for the one with both. An empty
// aspect matches nobody, whereas one that merely excludes Wings matches the bare entity too.
TEST_F(EntityWorlds, AspectsCombineTheirMasks) {
    auto bare = world->CreateEntity(), walker = WithLegs(), both = WithLegs();
    both->AddComponent(Make<Wings>());
    auto wanted = [&](const Aspect& aspect) { return IdsOf(world->entityManager->GetEntities(aspect)); };
    EXPECT_EQ(wanted(Aspect::Empty()), Ids{});
    EXPECT_EQ(wanted(Aspect::All<Legs, Wings>()), Ids{2});
    EXPECT_EQ(wanted(Aspect::One<Legs, Wings>()), (Ids{1, 2}));
    EXPECT_EQ(wanted(Aspect::All<Legs>().GetExclude<Wings>()), Ids{1});
    EXPECT_EQ(wanted(Aspect::Exclude<Wings>()), (Ids{0, 1}));

    // A high bit present in just one of the two sets checks the comparison from both sides.
    both->TypeBits.Add(200);
    EXPECT_TRUE(both->TypeBits.Contains(walker->TypeBits));
    EXPECT_FALSE(walker->TypeBits.Contains(both->TypeBits));
}

// The lower layer runs first although it was registered later, and within a layer the order of
// registration holds. Asking for a system by type fails when several of that type are registered.
TEST_F(EntityWorlds, SystemsRunByLayerAndThenByRegistration) {
    Add(Make<Walker>(log, "late"), 10);
    Add(Make<Walker>(log, "first"), 4);
    Add(Make<Walker>(log, "second"), 4);
    WithLegs();
    EXPECT_EQ(Update(), (Lines{"first0", "second0", "late0"}));
    EXPECT_THROW(world->systemManager->GetSystem<Walker>(), Error);
}

TEST_F(EntityWorlds, ChangesWaitForTheNextEnabledUpdate) {
    auto system = Add(Make<Walker>(log, ""));
    auto entity = WithLegs();
    // Created and deleted before an update, this entity does not reach the system at all: the
    // hooks below hold a single life cycle.
    WithLegs()->Delete();
    EXPECT_EQ(Update(), Lines{"0"});

    int removals = 0;
    world->entityManager->RemovedComponentEvent.Add([&] { ++removals; });
    entity->RemoveComponent<Legs>();
    // The second removal of a component already waiting to go must not raise a second event.
    entity->RemoveComponent<Legs>();
    // With updates switched off the queued removal keeps waiting too, so the entity still has its
    // legs.
    world->enableUpdate = false;
    EXPECT_EQ(Update(), Lines{});
    EXPECT_TRUE(entity->HasComponent<Legs>());
    world->enableUpdate = true;
    EXPECT_EQ(Update(), Lines{});
    EXPECT_FALSE(entity->HasComponent<Legs>());
    EXPECT_EQ(removals, 1);
    EXPECT_EQ(system->hooks, (Lines{"enabled", "added", "disabled", "removed"}));
}

TEST_F(EntityWorlds, OneSwitchedOffStaysAMemberButIsNotProcessed) {
    auto system = Add(Make<Walker>(log, ""));
    auto entity = WithLegs();
    Update();
    system->hooks.clear();
    for (bool on : {false, true}) {
        entity->IsEnabled = on;
        // The new value of IsEnabled reaches the systems through Refresh. Membership stays, which
        // is why the hooks show disabled and enabled but neither removed nor added.
        entity->Refresh();
        EXPECT_EQ(Update().size(), on);
    }
    EXPECT_EQ(system->hooks, (Lines{"disabled", "enabled"}));

    entity->IsEnabled = false;
    entity->Delete();
    EXPECT_EQ(Update(), Lines{});
    EXPECT_EQ(system->ActiveEntities().Count(), 0);
}

TEST_F(EntityWorlds, TheNewestDeletionGoesFirstAndNewcomersTakeThePlaceVacatedLast) {
    Add(Make<Walker>(log, ""));
    std::vector entities{WithLegs(), WithLegs(), WithLegs(), WithLegs()};
    for (const auto& entity : entities) entity->SetGroup("e");
    entities[0]->SetTag("b");
    Update();

    Ids removed;
    world->entityManager->RemovedEntityEvent.Add([&](const Ref<Entity>& entity) { removed.push_back(entity->Id); });
    // The repeated deletion of 0 neither counts twice nor changes its turn: 2 was marked after 0
    // and so is removed first.
    for (int id : {0, 2, 0}) entities[id]->Delete();
    EXPECT_EQ(world->tagManager->GetEntity("b"), entities[0]);
    EXPECT_EQ(Update(), (Lines{"1", "3"}));
    EXPECT_EQ(removed, (Ids{2, 0}));
    // The group starts as 0, 1, 2, 3. Removing 2 pulls 3 into its place, and removing 0 then pulls
    // 3 to the front, which leaves 3, 1.
    EXPECT_EQ(IdsOf(world->groupManager->GetEntities("e")), (Ids{3, 1}));
    EXPECT_FALSE(world->tagManager->IsRegistered("b"));

    entities[2]->Delete();  // too late: it has gone
    auto first = world->CreateEntity(), second = WithLegs();
    // Entity 0 was removed last, so its object is handed out first, stripped of group and
    // components. The second newcomer gets id 2.
    EXPECT_EQ(first, entities[0]);
    EXPECT_EQ(first->Group(), "");
    EXPECT_FALSE(first->HasComponent<Legs>());
    // The system reuses places in the same way: entity 2 moves into the one that 0 left last and
    // is processed before 1 and 3.
    EXPECT_EQ(Update(), (Lines{"2", "1", "3"}));
    // Both vacated ids are taken again, so a new one follows.
    EXPECT_EQ(world->CreateEntity()->Id, 4);
}

TEST_F(EntityWorlds, BeyondTheRetentionOnlyIdsComeBack) {
    world->entityManager->RemovedEntitiesRetention = 0;
    // Holding on to the old entity keeps its memory in use, so the comparison of the two
    // references below cannot be fooled by a reused address.
    auto old = WithLegs();
    world->Clear();
    auto fresh = WithLegs();
    EXPECT_NE(fresh, old);
    EXPECT_EQ(fresh->ToString(), "Entity{0}");
    EXPECT_EQ(world->entityManager->GetEntityByUniqueId(fresh->UniqueId), fresh);
    // The small id 0 comes back, but the unique id does not: it finds the new entity and no longer
    // the old one.
    EXPECT_FALSE(world->entityManager->GetEntityByUniqueId(old->UniqueId));
}

TEST_F(EntityWorlds, ATakenTagIsRefused) {
    auto owner = WithLegs(), other = WithLegs();
    owner->SetTag("m");
    other->SetTag("b");
    EXPECT_THROW(other->SetTag("m"), Error);
    // The failed call costs the entity its former tag "b" as well, while the owner keeps "m".
    EXPECT_EQ(other->Tag(), "");
    EXPECT_EQ(world->tagManager->GetEntity("m"), owner);
}

TEST_F(EntityWorlds, AFailedBuildLeavesNothingBehind) {
    struct Broken : IEntityTemplate {
        // Fails as late as it can, after tag, group and component have been set, so there is
        // something in each manager to undo.
        Ref<Entity> BuildEntity(const Ref<Entity>& entity, const Ref<EntityWorld>&, const TemplateArgs&) override {
            entity->SetTag("b");
            entity->SetGroup("e");
            entity->MakeComponent<Legs>();
            Raise(ErrorKind::BadData, "no model");
        }
    };
    auto system = Add(Make<Walker>(log, ""));
    world->SetEntityTemplate("Boss", Make<Broken>());
    EXPECT_THROW(world->CreateEntityFromTemplate("Boss"), Error);
    EXPECT_THROW(world->CreateEntityFromTemplate("Nobody"), MissingEntityTemplateException);
    EXPECT_FALSE(world->tagManager->IsRegistered("b"));
    EXPECT_TRUE(world->groupManager->GetEntities("e").IsEmpty());
    // The update gives leftovers a chance to surface: neither an entity nor a hook call may
    // appear.
    Update();
    EXPECT_TRUE(world->CurrentState().empty());
    EXPECT_TRUE(system->hooks.empty());
}

// Slots are handed out from the top, first 1 and then 0. The third request adds three slots below,
// which shifts the ids in use up to 4 and 3 and gives the newcomer 2.
TEST_F(EntityWorlds, PoolsGrowDownwardAndAreCleanedAtEveryEleventhUpdate) {
    auto pool = ComponentPool::Of<Spark>({.InitialSize = 2, .ResizeSize = 3});
    world->SetPool(typeid(Spark), pool);
    auto entity = world->CreateEntity();
    auto first = pool->New();
    auto returned = entity->AddComponentFromPool<Spark>();
    auto third = pool->New();
    EXPECT_EQ((Ids{first->PoolId, returned->PoolId, third->PoolId}), (Ids{4, 3, 2}));

    entity->Delete();
    for (int i = 0; i < 10; ++i) Update();
    EXPECT_EQ(returned->cleanings, 0);
    Update();
    // The cleaning swaps the returned component with the one in slot 2, so that free slots stay
    // together below: third moves to 3, two stay in use, and the returned one is next to be handed
    // out.
    EXPECT_EQ((Ids{returned->cleanings, returned->PoolId, third->PoolId, pool->ValidCount()}), (Ids{1, -1, 3, 2}));
    EXPECT_EQ(pool->New(), returned);

    auto fixed = ComponentPool::Of<Spark>({.InitialSize = 1, .IsResizable = false});
    fixed->New();
    EXPECT_THROW(fixed->New(), Error);
}

TEST_F(EntityWorlds, TimedAndQueuedSystemsKeepTheirPace) {
    struct Interval : IntervalTagSystem {
        Interval() : IntervalTagSystem(100, "m") {}
        void Process(const Ref<Entity>&) override { ++runs; }
        int runs = 0;
    };
    struct Delayed : DelayedEntityProcessingSystem {
        Delayed() : DelayedEntityProcessingSystem(Aspect::All<Legs>()) {}
        void Process(const Ref<Entity>&, std::int64_t late) override { remainders.push_back(int(late)); }
        Ids remainders;
    };
    struct Queue : QueueProcessingSystem<int> {
        void Process(const int&) override {}
    };
    auto interval = Add(Make<Interval>());
    auto delayed = Add(Make<Delayed>());
    auto queue = Add(Make<Queue>());
    WithLegs()->SetTag("m");
    // A delayed system that has not been started cannot be stopped.
    EXPECT_THROW(delayed->Stop(), Error);
    delayed->StartDelayedRun(150);
    for (int i = 0; i < 120; ++i) queue->AddToQueue(i);

    Ids runs, waiting;
    for (int i = 0; i < 7; ++i) {
        // With steps of 60 against an interval of 100 the remainder is carried over: 60, then 120
        // runs and leaves 20, 80, then 140 runs and leaves 40, then exactly 100 runs. The queue
        // sheds 50 entries per update, and the delay of 150 is met at 180, hence 30 too late.
        world->UpdateTicks(60);
        runs.push_back(interval->runs);
        waiting.push_back(queue->QueueCount());
    }
    EXPECT_EQ(runs, (Ids{0, 1, 1, 2, 3, 3, 4}));
    EXPECT_EQ(waiting, (Ids{70, 20, 0, 0, 0, 0, 0}));
    EXPECT_EQ(delayed->remainders, Ids{30});
}

// The 40 comes before the world has subscribed and the 60 while the feed is switched off, so just
// the 20 milliseconds arrive, as 0.02 seconds.
TEST_F(EntityWorlds, TheFeedPassesStepsOnWhileItIsEnabled) {
    auto feed = Make<DungeonFrameTimeSubscribe>();
    feed->OnSimTime(40);
    feed->SubscribeUpdate(world);
    feed->OnSimTime(20);
    feed->SetEnableSimTime(false);
    feed->OnSimTime(60);
    EXPECT_EQ(world->SimTimeDelta, 0.02f);
}

TEST_F(EntityWorlds, WhatAScreenDrawsLeavesTheBattleAlone) {
    auto feed = Make<DungeonFrameTimeSubscribe>();
    feed->SubscribeUpdate(world);
    auto drawInStep = [&](int seedOfTheScreen) {
        // Stands for whatever a screen drew before the step. If that seed still showed in the
        // value read after the step, drawing would influence the battle.
        gameRandom.Seed(seedOfTheScreen);
        feed->OnSimTime(20);
        return gameRandom.Value();
    };
    EXPECT_EQ(drawInStep(1), drawInStep(2));
}

TEST_F(EntityWorlds, BlackboardTriggersHearOthersButNotThemselves) {
    using enum TriggerStateType;
    BlackBoard board;
    std::vector<TriggerStateType> heard;
    auto rewrite = [&](TriggerStateType reason) {
        heard.push_back(reason);
        // Writing to the entry one listens to must not call the trigger again, or this would never
        // end.
        if (reason == ValueChanged) board.SetEntry("A", Make<Wings>());
    };
    board.AddTrigger(Make<SimpleTrigger>(
                         "A", [](BlackBoard&, TriggerStateType) { return true; }, rewrite),
                     true);
    // Removing an entry that is not there is still reported, as ValueRemoved.
    board.RemoveEntry("A");
    board.SetEntry("A", Make<Legs>());
    board.SetEntry("A", Make<Legs>());
    EXPECT_TRUE(board.GetEntry<Wings>("A"));
    // A wrong type is an error, whereas a missing entry, as after ClearEntry, gives null.
    EXPECT_THROW(board.GetEntry<Legs>("A"), Error);

    board.ClearEntry();
    EXPECT_FALSE(board.GetEntry<Legs>("A"));
    board.SetEntry("A", nullptr);
    EXPECT_EQ(heard, (std::vector{TriggerAdded, ValueRemoved, ValueAdded, ValueChanged}));
}

}
}
