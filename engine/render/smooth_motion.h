#pragma once
#include "engine/render/render.h"

namespace engine {

// The battle moves in steps of 20 ms, which do not fit the pictures, least of all in slow motion. An object with this
// component, a fighter or the camera, is drawn where it was one step ago, on its way between two places; the battle
// itself never sees it there.
class SmoothMotion : public Component {
    RECORD(SmoothMotion, Component)
    // For whoever moves the battle: a step begins that leads to this moment of scaled time.
    static void BeforeStep(double end, float seconds);
    // Whoever draws between two frames, for a picture of them, keeps one of these meanwhile.
    struct AsSeen {
        AsSeen();
        ~AsSeen();
    };
    Vector3 aside;  // it is drawn so far from its place: a crowd stands in rows, one behind the other
    // What stands on another without being his child, as the stars over a stunned fighter, is drawn as far from its
    // place as he is. It keeps its own depth.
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
    bool isNew = true;  // since the last step; whoever has enabled it may only then have put it into its place
};

}
