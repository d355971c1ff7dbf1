/*
 * Flies a shard with shipped tuning from a start point to a guardian's chest, and checks where it
 * lands, how often onEnd runs and what becomes of the time scale. The fixture answers
 * ScaleGameTimeSignal by writing Time::scale, so the tests can read slow motion from that value.
 */
#include "game/app/signals.h"
#include "game/dungeon/shards/ease_move.h"
#include "game/ui_services/scene_loader.h"
#include "tests/unit/stage.h"

namespace dungeon {
namespace {

// The shipped tuning without camera and sounds, and the guardian at the origin.
struct ShardFlight : Stage {
    ShardFlight() {
        BeginContext();
        app::SignalManager::Get<ui_services::ScaleGameTimeSignal>()->Add([](float scale) { Time::scale = scale; });
        GameObject::New("Body", shard);
        mover = shard->Add<EaseMove>();
        auto script = Assets::Load<GameObject>("Effect/Effect Other/MemoryShard/MemoryShardScriptConfig");
        mover->tuning = script->Get<EaseMove>()->tuning;
        mover->tuning.shakeCameraDatas.clear();
        mover->tuning.soundFxs.clear();
        mover->target = Copy(Assets::Load<GameObject>("Characters/Group_1/1/guardian"));
        mover->shard = shard;
        mover->startPosition = {5, 0, 0};
        mover->destination = {3, 3, 0};
        mover->onEnd = [this] { ++ends; };
    }
    ~ShardFlight() override {
        // Time::scale outlives the fixture, so without this the next test would start at the last
        // one's speed.
        Time::scale = 1;
        Assets::Forget();
    }

    Ref<GameObject> shard = GameObject::New("Shard");
    Ref<EaseMove> mover;
    int ends = 0;
};

TEST_F(ShardFlight, ItEndsInHisChestOnceAndOnceMoreWhenReplayed) {
    Run(6);
    EXPECT_EQ(Time::scale, 1);
    EXPECT_LT(Distance(shard->Position(), mover->target->FindDeep("spine02_joint")->Position()), 0.3f);
    EXPECT_FALSE(shard->Child(0)->ActiveSelf());
    EXPECT_EQ(ends, 1);

    mover->Replay();
    Run(0.2);
    EXPECT_TRUE(shard->Child(0)->ActiveSelf());
    // A first flight is already slowed after 0.2 seconds, as the next test shows; a replay is not.
    EXPECT_EQ(Time::scale, 1);
    Run(6);
    EXPECT_EQ(ends, 2);
}

TEST_F(ShardFlight, TheSlowMotionEndsWithTheShard) {
    // Starting from 2 tells the return of the earlier scale apart from a plain reset to 1.
    Time::scale = 2;
    Run(0.2);
    ASSERT_LT(Time::scale, 1);
    shard->Destroy();
    Frame();
    EXPECT_EQ(Time::scale, 2);
}

TEST_F(ShardFlight, ASlowMotionThatStillRunsIsNotBroughtBack) {
    // The 0.3 found at the start must not come back when the flight ends.
    ui_services::GameTimeScale::Set(0.3f);
    Run(6);
    EXPECT_EQ(Time::scale, 1);
}

}
}
