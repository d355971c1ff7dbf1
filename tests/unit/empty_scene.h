#pragma once
#include "engine/scene/assets.h"
#include "engine/scene/loop.h"
#include "engine/scene/scenes.h"
#include <gtest/gtest.h>

// A scene without any object, whose frames the test turns by hand.
struct EmptyScene : testing::Test {
    EmptyScene() {
        engine::Time::Drive(638000000000000000);
        engine::Assets::Put("Scenes/Empty", ".template.json", "{}");
        engine::Scenes::Load("Empty");
        Frame();
    }
    ~EmptyScene() override { engine::Scenes::Close(); }

    static void Frame(double seconds = 0.02) {
        engine::Time::Advance(seconds);
        engine::Loop::Frame();
    }
};
