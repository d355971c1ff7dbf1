/*
 * A fixture that takes over the engine's clock, screen size and touches, so that a test decides
 * when a frame passes. The constructor makes a root with a camera and one panel, and tests hang
 * their widgets below these. The finger helpers pass on an input and then turn one frame, so its
 * effects can be checked as soon as they return.
 */
#pragma once
#include "engine/render/screen.h"
#include "engine/scene/context.h"
#include "engine/ui/lists.h"
#include "engine/scene/loop.h"
#include "engine/scene/scenes.h"
#include <gtest/gtest.h>

// An empty scene under one interface camera, whose frames the test turns by hand. Interface units are pixels here.
struct Stage : testing::Test {
    Stage() {
        engine::Time::Drive(0);
        engine::Screen::Resize(1280, 720);
        engine::Region::Current() = &region;
        root = engine::GameObject::New("Root");
        camera = root->Add<engine::Camera>();
        panel = NewPanel("Panel", 1);
    }
    ~Stage() override {
        // Goes through a copy, since destroying an object can change the list of roots.
        for (auto& object : std::vector(engine::Scenes::Roots())) object->Destroy();
        // A frame of no length lets the destroyed objects go while their region is still there.
        // After that the pointer is cleared, as the region dies with the stage.
        Frame(0);
        engine::Region::Current() = nullptr;
    }

    // The clock moves first, so the frame already sees the new time.
    void Frame(double seconds = 0.02) {
        engine::Time::Advance(seconds);
        engine::Loop::Frame();
    }
    void Run(double seconds) {
        // The 0.001 absorbs rounding: Run(0.1) turns five frames and not a sixth for a tiny
        // remainder. A true remainder gets a whole frame, so Run(0.05) turns three.
        for (; seconds > 0.001; seconds -= 0.02) Frame();
    }

    engine::Ref<engine::GameObject> NewPanel(const char* name, int depth) {
        auto object = engine::GameObject::New(name, root);
        object->Add<engine::Panel>()->depth = depth;
        return object;
    }
    template <class W = engine::Widget>
    engine::Ref<W> Box(const engine::Ref<engine::GameObject>& parent, engine::Vector2 place, int width, int height,
                       int depth = 0, const char* name = "Box") {
        auto widget = engine::GameObject::New(name, parent)->Add<W>();
        widget->gameObject->SetLocalPosition(place);
        widget->SetSize(width, height);
        widget->depth = depth;
        return widget;
    }
    // Signals and what is bound to them last as long as the stage.
    void BeginContext() { root->Add<Entry>()->Begin(engine::Make<engine::Context>()); }

    // Fingers count from the middle of the screen, as the interface does.
    static engine::Vector2 Pixel(engine::Vector2 at) { return {at.x + 640, at.y + 360}; }
    // Press({0, 0}) touches pixel (640, 360), the middle of the screen that the constructor sets.
    void Press(engine::Vector2 at, int finger = 1) {
        engine::Input::Press(finger, Pixel(at));
        Frame();
    }
    void Drag(engine::Vector2 to, int finger = 1) {
        engine::Input::Move(finger, Pixel(to));
        Frame();
    }
    void Release(int finger = 1) {
        engine::Input::Release(finger);
        Frame();
    }
    // Takes two frames, one with the finger down and one with it up.
    void Tap(engine::Vector2 at) {
        Press(at);
        Release();
    }

    engine::Region region;
    engine::Ref<engine::GameObject> root, panel;
    engine::Ref<engine::Camera> camera;

private:
    struct Entry : engine::ContextView {
        RECORD(Entry, engine::ContextView)
        using ContextView::Begin;
    };
};
