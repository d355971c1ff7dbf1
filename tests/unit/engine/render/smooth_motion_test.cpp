#include "engine/render/smooth_motion.h"
#include "game/app/time_engines.h"
#include "tests/unit/stage.h"

using namespace engine;

namespace {

// Runs 0.1 in each step of the battle, under stars that move along, and notes where both are drawn.
struct Runner : Component, app::SimTimeObserver {
    RECORD(Runner, Component)
    app::SimTimeEngine battle{20};
    std::vector<float> seen;
    Ref<GameObject> stars;
    std::vector<Vector3> overHead;
    void OnStart() override { battle.observers.Add(Ref<app::SimTimeObserver>(this, GetLife())); }
    void OnStep() override { battle.OnUpdate(); }
    void OnSimTime(std::uint32_t) override {
        gameObject->SetLocalPosition(gameObject->LocalPosition() + Vector3{0.1f, 0, 0});
        stars->SetLocalPosition(gameObject->LocalPosition() + Vector3{0, 2, 0});
    }
    void OnLateFrame() override {
        seen.push_back(gameObject->LocalPosition().x);
        overHead.push_back(stars->LocalPosition() - gameObject->LocalPosition());
    }
};

// Makes another in a step of the battle, and only then puts him into his place.
struct Summoner : Component, app::SimTimeObserver {
    RECORD(Summoner, Component)
    app::SimTimeEngine battle{20};
    Ref<GameObject> summoned;
    void OnStart() override { battle.observers.Add(Ref<app::SimTimeObserver>(this, GetLife())); }
    void OnStep() override { battle.OnUpdate(); }
    void OnSimTime(std::uint32_t) override {
        if (summoned) summoned->Destroy();
        summoned = GameObject::New("Summoned", gameObject);
        summoned->Add<SmoothMotion>();
        summoned->SetLocalPosition({1, 0, 0});
    }
    void OnLateFrame() override {
        if (summoned) EXPECT_EQ(summoned->LocalPosition().x, 1);
    }
};

}

TEST_F(Stage, WhatRunsInStepsIsDrawnEvenly) {
    for (double rate : {60.0, 144.0, 30.0}) {
        auto runner = GameObject::New("Runner", root)->Add<Runner>();
        auto motion = runner->gameObject->Add<SmoothMotion>();
        motion->aside = {0, 0.5f, 0.25f};
        runner->stars = GameObject::New("Stars", root);
        runner->stars->SetLocalPosition({0, 2, 0});
        runner->stars->Add<SmoothMotion>()->bearer = motion;
        for (int i = 0; i < 100; ++i) {
            Frame(1 / rate);
            float real = runner->gameObject->LocalPosition().x * 10;
            EXPECT_NEAR(real, std::round(real), 0.01f) << "between pictures it stands where the battle has put it";
        }
        for (std::size_t i = 20; i < runner->seen.size(); ++i)
            EXPECT_NEAR(runner->seen[i] - runner->seen[i - 1], 0.1f * 50 / rate, 0.006f) << rate << " " << i;
        for (auto& place : runner->overHead)
            EXPECT_LT(Distance(place, {0, 2, -0.25f}), 0.001f) << "they stay over him, in their own depth";
        runner->gameObject->SetLocalPosition({50, 0, 0});
        for (int i = 0; i < 6; ++i) {
            Frame(1 / rate);
            EXPECT_TRUE(runner->seen.back() < 25 || runner->seen.back() >= 49.9f) << "a leap is no way";
        }
        runner->gameObject->Destroy();
    }
}

TEST_F(Stage, WhoHasJustComeIsDrawnNowhereElse) {
    GameObject::New("Summoner", root)->Add<Summoner>();
    Run(1);
}
