#pragma once
#include "engine/render/render.h"

namespace dungeon {
using namespace engine;

// A piece of loot: it leaps out of the fallen monster onto the road, lies there in its light, and flies to the hero
// once it is called. It moves with the steps of the battle, which its owner passes on.
class LootView : public Component {
    RECORD(LootView, Component)
    void LeapOut(const Vector3& body, const Vector3& place, Callback<> onLanded);
    void Call(float delay);
    void Step(float seconds, const Vector3& hero);
    void BringTo(const Vector3& hero);

    const Vector3& Place() const { return place; }  // on the road
    bool IsLeaping() const { return way == Way::Out; }
    bool HasLain(float seconds) const { return way == Way::None && time >= seconds; }

private:
    enum class Way { None, Out, ToHero };
    void Begin(Way next, float delay = 0);
    void Lie(bool on);
    void Leap();
    void Float();
    void Fly(const Vector3& hero);

    Ref<GameObject> icon;
    std::vector<Ref<Renderer>> lights, parts;
    Callback<> onLanded;
    Way way = Way::None;
    Vector3 start, place;
    float time = 0;
};

}
