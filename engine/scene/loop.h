#pragma once
#include "engine/scene/scene.h"
#include "engine/core/time.h"

namespace engine {

// The road of one frame: device events, scene switch, answers, physics steps, tasks, touches and frame callbacks,
// animations, late callbacks, layout, end-of-frame tasks, drawing.
class Loop {
public:
    static void Frame();
    static void Run();  // until the game quits
    static void Quit() { quitting = true; }
    static bool Quitting() { return quitting; }
    static void End();  // closes the scene and all that outlives scenes

    // For runs that must repeat: scaled time and its steps go on from here. Tasks keep the moments they wait for.
    static void SetScaledTime(double seconds) { Time::scaled = Time::steps = seconds; }

    // Parts of the engine that take their turn in every frame, those of one phase in order of their place.
    enum Phase { Events, Touches, Animations, Layout, Draw };
    struct Part {
        Part(Phase phase, int place, void (*run)());
    };

private:
    friend class Component;
    friend class Scenes;
    enum List { Steps, Frames, LateFrames };
    static void Add(Component* component);
    static void Remove(Component* component);
    static void Call(List list);
    static void Start();  // the waiting OnStart callbacks
    static void Turn(Phase phase);
    static inline bool quitting = false;
};

}
