/*
 * Plays small tutorials made of marked stages against the real manager, frame by frame. A key
 * given to Dispatch starts a stage, whose hook adds its mark to a string, so that string tells
 * which stages ran and in what order. Stages need frames to finish, and the number of frames run
 * between two keys decides whether the manager is still busy. Groups must be registered before the
 * progress is loaded, and loading it again sets them back for another round.
 */
#include "engine/core/time.h"
#include "engine/scene/loop.h"
#include "engine/scene/scenes.h"
#include "game/app/coroutiner.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/tutorial/overlay.h"
#include <gtest/gtest.h>

using namespace tutorial;
using enum TutorialKey;

namespace {

struct Group : ITutorialGroup {
    explicit Group(int id) : ITutorialGroup(id, "", nullptr) {}
    // One switch for two answers: a group that yields lets others interrupt it and also has its
    // data checked all the time.
    bool IsCanInterrupt() const override { return yields; }
    bool IsErrorData() const override { return isPast; }
    bool IsAlwaysCheckError() const override { return yields; }
    bool yields = false, isPast = false;
};

struct TutorialManagerTest : testing::Test {
    TutorialManagerTest() {
        Time::Drive(0);
        app::Service::Set<app::GameStaticData>(Make<app::GameStaticData>());
        for (auto& group : {first, second}) manager->Register(group);
        // An empty list means that no group is complete yet.
        manager->LoadTutorialProgress({});
    }
    ~TutorialManagerTest() override {
        // Running tasks go first, as they may still use the overlay that is destroyed next.
        tasks.Clear();
        if (auto overlay = TutorialTools::FindTutorialContainer()) overlay->gameObject->Parent()->Destroy();
        app::Service::Unset<app::GameStaticData>();
    }

    // Returns the stage itself, so a test can go on with Optional or ThenNext.
    TutorialStage& Add(Group& group, TutorialKey key, char mark, TutParameter shown = {}) {
        return group.AddStage(key, std::move(shown)).OnStart([this, mark] { started += mark; });
    }
    static void Run(int frames) {
        while (frames-- > 0) {
            Time::Advance(0.02);
            Loop::Frame();
        }
    }
    bool Play(TutorialKey key) {
        const bool isTaken = manager->Dispatch(key);
        // Twelve frames of 0.02 seconds, about a quarter of a second, let a plain stage end before
        // the next key.
        Run(12);
        return isTaken;
    }

    Ref<TutorialManager> manager = Make<TutorialManager>();
    Ref<Group> first = Make<Group>(1), second = Make<Group>(2);
    std::string started;
};

TEST_F(TutorialManagerTest, StagesWaitForRequiredOnesAndKeysAreDroppedMeanwhile) {
    Add(*first, SHOW_WORLD_MAP, 'x').Optional();
    Add(*first, SHOW_MAIN, 'a').ThenNext();
    Add(*first, SHOW_MAIN, 'b');
    Add(*first, SHOW_INVENTORY, 'c');
    // The optional stage may be passed over, but 'a' is required and hasn't run, so the key of 'c'
    // is refused.
    EXPECT_FALSE(manager->Dispatch(SHOW_INVENTORY));
    EXPECT_TRUE(manager->Dispatch(SHOW_MAIN));
    // Two frames are too few for 'a' to end. The key that follows is dropped and not kept for
    // later.
    Run(2);
    EXPECT_EQ(started, "a");
    EXPECT_FALSE(manager->Dispatch(SHOW_WORLD_MAP));
    EXPECT_TRUE(manager->IsInTutorialWithKey(FINISH_CLIP));
    EXPECT_TRUE(manager->HoldsBackKey());
    first->yields = true;
    EXPECT_FALSE(manager->HoldsBackKey());
    first->yields = false;
    // Now 'a' ends and 'b' follows without a key of its own; the group then waits for the
    // inventory.
    Run(12);
    EXPECT_TRUE(manager->IsInTutorial());
    Play(SHOW_INVENTORY);
    EXPECT_EQ(started, "abc");
    EXPECT_FALSE(manager->IsInTutorial());
    EXPECT_TRUE(manager->CheckComplete(1));
}

TEST_F(TutorialManagerTest, AGroupKeepsItsKeysAndIsAbandonedForOthersUnlessItYields) {
    Add(*first, SHOW_MAIN, 'a');
    Add(*first, SHOW_INVENTORY, 'b');
    Add(*second, SHOW_MAIN, 'm').Optional();
    Add(*second, SHOW_BLOODY_TOWER, 't');
    for (bool yields : {false, true}) {
        started.clear();
        first->yields = yields;
        manager->LoadTutorialProgress({});
        for (auto key : {SHOW_MAIN, SHOW_MAIN, SHOW_BLOODY_TOWER, SHOW_INVENTORY}) Play(key);
        // Without yielding, the second SHOW_MAIN is kept from the other group, and the tower's key
        // abandons the first for good: "at". When it yields, 'm' gets that key, and the first
        // group still takes the inventory at the end: "amtb".
        EXPECT_EQ(started, yields ? "amtb" : "at");
    }
}

TEST_F(TutorialManagerTest, SuspendedCompleteAndOutgrownGroupsTakeNoKey) {
    for (auto& group : {first, second}) {
        Add(*group, SHOW_MAIN, 'a');
        Add(*group, SHOW_INVENTORY, 'b');
    }
    // The first group is outgrown and has this checked, so the key goes past it to the second.
    first->yields = first->isPast = true;
    Play(SHOW_MAIN);
    EXPECT_EQ(manager->GetCurrentTutorialGroupId(), 2);
    manager->SetSuspendTutorial(2);
    EXPECT_FALSE(manager->IsInTutorial());
    EXPECT_FALSE(Play(SHOW_INVENTORY));
    first->isPast = false;
    manager->LoadTutorialProgress({});
    Play(SHOW_MAIN);
    EXPECT_TRUE(manager->IsInTutorialWithKey(SHOW_INVENTORY));
    // Being outgrown also counts for a group that is already waiting for its next key.
    first->isPast = second->isPast = second->yields = true;
    EXPECT_FALSE(manager->IsInTutorialWithKey(SHOW_INVENTORY));
    first->isPast = second->isPast = second->yields = false;
    // One group is complete and the other suspended, so nobody is left to take the key.
    manager->LoadTutorialProgress({1});
    manager->SetSuspendTutorial(2);
    EXPECT_FALSE(Play(SHOW_MAIN));
}

TEST_F(TutorialManagerTest, AStageCutOffByASceneStartsAgainWithItsKey) {
    Add(*first, SHOW_MAIN, 'a');
    // Dispatch and not Play: no frame runs, so the stage is cut off before it can end.
    manager->Dispatch(SHOW_MAIN);
    app::VORNCoroutiner::StopAllCoroutine();
    Scenes::onClosing.CallEach();
    Play(SHOW_MAIN);
    EXPECT_EQ(started, "aa");
    EXPECT_FALSE(manager->IsInTutorial());
}

TEST_F(TutorialManagerTest, SkippingRunsTheHooksOfTheWholeTalkAndWhatFollowsIt) {
    Add(*first, SHOW_MAIN, 'a');
    first->AddDialog(SHOW_MAIN, {{1, TutorialNpc::Max}, {2, TutorialNpc::Mina}});
    Add(*first, SHOW_MAIN, 'b').ThenNext();
    auto& pointer = Add(*first, SHOW_MAIN, 'p', PointerTutParameter(TutAnchorObject::BTN_BACK));
    Play(SHOW_MAIN);
    // One skip ends the talk, runs 'b' and stops at the pointer, whose hook has run but which
    // waits for the player.
    manager->SkipDialog(SHOW_MAIN);
    EXPECT_EQ(started, "abp");

    pointer.OnComplete();  // before it was shown, so it never is
    Run(12);
    EXPECT_FALSE(TutorialTools::FindTutorialContainer());
    EXPECT_TRUE(first->IsComplete());
}

TEST_F(TutorialManagerTest, APointerWithoutATargetLetsItsStagePass) {
    Add(*first, SHOW_MAIN, 'p', PointerTutParameter(TutAnchorObject::BTN_BACK)).ThenNext();
    Add(*first, SHOW_MAIN, 'b');
    Play(SHOW_MAIN);
    EXPECT_TRUE(Scenes::Find("TutorialContainer"));
    // With the twelve frames of Play that makes about 2.2 seconds, after which the search for a
    // target is given up and 'b' gets its turn.
    Run(100);
    EXPECT_EQ(started, "pb");
    EXPECT_FALSE(Scenes::Find("TutorialContainer"));
}

}
