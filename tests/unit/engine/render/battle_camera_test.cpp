#include "engine/render/battle_camera.h"
#include "tests/unit/stage.h"

using namespace engine;

namespace {

// The picture is 12.8 x 7.2 units.
struct BattleCameraTest : Stage {
    BattleCameraTest() {
        auto object = GameObject::New("Eye", root);
        object->SetLocalPosition({6.4f, 1.4f, -10});
        eye = object->Add<Camera>();
        eye->size = 3.6f;
        view = object->Add<BattleCamera>();
        view->followY = false;
        hero = GameObject::New("Hero", root);
        view->Follow(hero);
    }
    void Steps(int count) {
        for (; count > 0; --count) view->Advance(0.02f);
    }
    Vector3 Place() { return eye->gameObject->Position(); }
    Ref<Camera> eye;
    Ref<BattleCamera> view;
    Ref<GameObject> hero;
};

}

TEST_F(BattleCameraTest, ItFollowsWithinWindowAndEdges) {
    view->left = {true, -2};
    view->right = {true, 32};
    Steps(1);
    EXPECT_FLOAT_EQ(Place().x, 4.4f);
    hero->SetPosition({10, 3, 0});
    Steps(1);
    EXPECT_EQ(Place(), Vector3(10, 1.4f, -10)) << "nothing but x is followed";
    view->window = {2, 0};
    hero->SetPosition({10.9f, 0, 0});
    Steps(1);
    EXPECT_FLOAT_EQ(Place().x, 10);
    hero->SetPosition({12, 0, 0});
    Steps(1);
    EXPECT_FLOAT_EQ(Place().x, 11);
    view->smoothness.x = 0.2f;
    hero->SetPosition({50, 0, 0});
    Steps(3);
    EXPECT_LT(Place().x, 25);
    Steps(200);
    EXPECT_FLOAT_EQ(Place().x, 25.6f);
    hero->SetPosition({20, 0, 0});
    view->MoveToTargets();
    EXPECT_FLOAT_EQ(Place().x, 20);
    view->right.position = 5;  // narrower than the picture
    Steps(1);
    EXPECT_FLOAT_EQ(Place().x, 1.5f);
}

TEST_F(BattleCameraTest, ItLooksAheadOfARunnerAndRisesWithAHighJump) {
    view->lead = 1;
    view->rise = 1.5f;
    auto run = [&](float pace, int steps = 100) {
        for (int i = 0; i < steps; ++i) {
            hero->SetPosition(hero->Position() + Vector3{pace * 0.02f, 0, 0});
            Steps(1);
        }
        return Place().x - hero->Position().x;
    };
    EXPECT_NEAR(run(5), 1, 0.01f);
    EXPECT_NEAR(run(-5), 0, 0.01f) << "thrown back";
    EXPECT_NEAR(run(0), 0, 0.01f);
    view->isCalm = true;
    EXPECT_LT(run(5, 10), 0.2f) << "a dash";
    EXPECT_GT(run(5), 0.8f) << "he runs on";
    view->isCalm = false;
    run(0);
    hero->SetPosition({0, 2.3f, 0});
    Steps(50);
    EXPECT_NEAR(Place().y, 1.4f, 0.01f);
    hero->SetPosition({0, 3.4f, 0});
    Steps(50);
    EXPECT_NEAR(Place().y, 2.4f, 0.01f);
    hero->SetPosition({0, 9, 0});
    Steps(50);
    EXPECT_NEAR(Place().y, 2.9f, 0.01f);
    hero->SetPosition({});
    Steps(50);
    EXPECT_NEAR(Place().y, 1.4f, 0.01f);
}

TEST_F(BattleCameraTest, ItStepsBackForAHighSummitAndLeavesTheGroundInItsPlace) {
    auto seen = [&](float height) { return eye->WorldToViewport({0, height, 0}).y; };
    view->rise = 1.5f;
    const float ground = seen(0);
    view->summit = 6;
    Steps(100);
    EXPECT_NEAR(seen(6), 1, 0.01f);
    EXPECT_NEAR(seen(0), ground, 1e-4f);
    view->summit = -INFINITY;
    Steps(100);
    EXPECT_NEAR(eye->size, 3.6f, 1e-4f);
    EXPECT_NEAR(Place().y, 1.4f, 1e-4f);
}

TEST_F(BattleCameraTest, SeveralTargetsShareThePictureByInfluence) {
    auto boss = GameObject::New("Boss", root);
    boss->SetPosition({8, 2, 0});
    view->targets.push_back({boss, {3, 0}});
    view->followY = true;
    view->offset = {0, 1.4f};
    Steps(1);
    EXPECT_EQ(Place(), Vector3(6, 1.4f, -10));
    boss->Destroy();
    Steps(1);
    EXPECT_EQ(Place(), Vector3(0, 1.4f, -10));
}

TEST_F(BattleCameraTest, ZoomAndShakeEndOnceAndLeaveNoTrace) {
    hero->SetPosition({6.4f, 0, 0});
    int zoomed = 0, shaken = 0;
    view->Zoom(-1.6f, 1, CameraEase::Linear, [&] { ++zoomed; });
    Steps(25);
    EXPECT_NEAR(eye->size, 2.8f, 1e-4f);
    CameraShake shake{{0.3f, 0.1f}, 0.5f, 10};
    shake.rotation.z = 2;
    view->Shake(shake, [&] { ++shaken; });
    float farthest = 0;
    for (int i = 0; i < 24; ++i) {
        Steps(1);
        farthest = std::max(farthest, std::abs(Place().x - 6.4f));
        EXPECT_LE(std::abs(Place().y - 1.4f), 0.101f);
    }
    EXPECT_GT(farthest, 0.15f);
    EXPECT_LE(farthest, 0.301f);
    EXPECT_EQ(shaken, 0);
    Steps(30);
    EXPECT_EQ(zoomed, 1);
    EXPECT_EQ(shaken, 1);
    EXPECT_NEAR(eye->size, 2, 1e-4f);
    EXPECT_NEAR(Distance(Place(), {6.4f, 1.4f, -10}), 0, 1e-4f);
    EXPECT_NEAR(eye->gameObject->Up().y, 1, 1e-5f);
    view->Shake(shake, [&] { ++shaken; });
    Steps(3);
    view->StopShake();
    EXPECT_NEAR(Distance(Place(), {6.4f, 1.4f, -10}), 0, 1e-4f);
    EXPECT_EQ(shaken, 1);
}

TEST_F(BattleCameraTest, ARideVisitsItsStopsAndReturns) {
    std::string told;
    auto gate = GameObject::New("Gate", root), boss = GameObject::New("Boss", root);
    gate->SetPosition({20, 2, 0});
    view->Ride({{gate, 0.5f, 0.5f, 2, CameraEase::Linear, [&] { told += "gate "; }, [&] { told += "left "; }},
                {boss, 0.2f, 0.2f}},
               1, CameraEase::EaseInOut, [&] { told += "seen "; });
    Steps(25);
    EXPECT_EQ(told, "gate ");
    EXPECT_NEAR(Distance(Place(), {20, 2, -10}), 0, 1e-4f);
    EXPECT_NEAR(eye->size, 1.8f, 1e-4f);
    gate->SetPosition({21, 2, 0});
    Steps(1);
    EXPECT_NEAR(Place().x, 21, 1e-4f) << "a stop may move";
    Steps(50);
    EXPECT_EQ(told, "gate left seen ");
    EXPECT_TRUE(view->Riding());
    hero->SetPosition({9, 0, 0});
    Steps(52);
    EXPECT_FALSE(view->Riding());
    EXPECT_NEAR(Distance(Place(), {9, 1.4f, -10}), 0, 1e-4f) << "back at the height from which it came";
    EXPECT_NEAR(eye->size, 3.6f, 1e-4f);

    view->Ride({}, 0.1f, CameraEase::Linear, [&] { told += "nothing "; });
    Steps(10);
    EXPECT_EQ(told, "gate left seen nothing ");
}
