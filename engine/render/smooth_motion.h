#pragma once
#include "engine/render/render.h"

namespace engine {

// The battle moves in steps of 20 ms, which do not fit the pictures, least of all in slow motion. An object with this
// component, a fighter or the camera, is drawn where it was one step ago, on its way between two places; the battle
// itself never sees it there.
class SmoothMotion : public Component {
    RECORD(SmoothMotion, Component)
    // Call this before each step of the battle. The step leads to this moment of scaled time.
    static void BeforeStep(double end, float seconds);
    // While one of these lives, all objects stand where they are drawn: for a picture that is taken between two frames.
    struct AsSeen {
        AsSeen();
        ~AsSeen();
    };
    Vector3 aside;  // it is drawn so far from its place: a crowd stands in rows, one behind the other
    // An object that stands on another without being its child, as the stars over a stunned fighter, names that one
    // here. It is then drawn as far from its place as its bearer is, and keeps its own depth.
    Ref<SmoothMotion> bearer;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Smoothing;
    struct Place {
        Vector3 position;
        float zoom = 0, leastWidth = 0;
        bool operator==(const Place&) const = default;
    };
    static Place Between(const Place& from, const Place& to, float part);
    Place At(float late) const;
    Place Seen(float late) const;
    Place Now() const;
    void Put(const Place& place);
    Ref<Camera> camera;
    Place older, before, real, shown;  // two steps ago, one step ago, now
    bool moved = false;
    bool isNew = true;  // since the last step; it may have got its place only after it was enabled
};

}
