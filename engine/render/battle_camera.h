#pragma once
#include "engine/core/random.h"
#include "engine/render/render.h"

namespace engine {

ENUM(CameraEase, EaseInOut = 0, EaseOut, EaseIn, Linear, EaseOutCirc)

// Beyond it the picture shows nothing.
struct CameraEdge {
    RECORD(CameraEdge)
    FIELD(bool, isUse) = false;
    FIELD(float, position) = 0;
};

struct CameraShake {
    RECORD(CameraShake)
    FIELD(Vector2, strength);  // world units to either side
    FIELD(float, duration) = 0.3f;
    FIELD(int, vibrato) = 8;                     // turning points
    FIELD(float, smoothness) = 0;                // seconds by which the picture lags behind
    FIELD(float, randomness) = 0;                // 0: to and fro; 1: in all directions
    FIELD(bool, useRandomInitialAngle) = false;  // else along the strength
    FIELD(Vector3, rotation);                    // degrees; a flat world turns about z alone
};

// A stop of a camera ride.
struct CinematicTarget {
    Ref<GameObject> object;  // may move
    float easeInDuration = 1, holdDuration = 1;
    float zoom = 1;  // 2: twice as large
    CameraEase ease = CameraEase::EaseOut;
    Callback<> onReached, onLeft;
};

// Guides the camera of its object through a battle. It moves only when it is told to, once in each step of the battle.
class BattleCamera : public Component {
    RECORD(BattleCamera, Component)
    // Whom it follows: the middle of them all, each as strong as its influence. An axis on which none has any stands
    // still.
    struct Target {
        Ref<GameObject> object;
        Vector2 influence{1, 1};
        Vector2 offset;
    };
    std::vector<Target> targets;
    void Follow(const Ref<GameObject>& object) { targets.assign(1, {object}); }
    FIELD(bool, followX) = true;
    FIELD(bool, followY) = true;
    FIELD(Vector2, smoothness);  // seconds by which it lags behind
    FIELD(Vector2, offset);      // of the picture's middle from what it follows
    FIELD(Vector2, window);      // moves within it leave the picture alone
    FIELD(float, lead) = 0;      // how far it looks ahead of a single target that runs the way it faces
    FIELD(float, rise) = 0;      // how far it goes up at most, after a single target that would leave the picture
    float summit = -INFINITY;    // the height of somebody else for whom it steps back; the ground stays in its place
    bool isCalm = false;         // then the lead comes late: only as the hero runs on, not at each step and dash
    void MoveToTargets();        // at once

    FIELD(bool, bounded) = true;
    FIELD(CameraEdge, left);
    FIELD(CameraEdge, right);
    FIELD(CameraEdge, top);
    FIELD(CameraEdge, bottom);

    // Each takes the place of one that still runs, which ends without a word.
    // Adds to half the height it shows; less is closer.
    void Zoom(float amount, float seconds, CameraEase ease = CameraEase::EaseInOut, Callback<> end = {});
    void Shake(const CameraShake& shake, Callback<> end = {});
    void StopShake();
    // Rides from stop to stop, then back to whom it follows. `onSeen` comes when the last stop is left.
    void Ride(std::vector<CinematicTarget> stops, float returnSeconds, CameraEase returnEase, Callback<> onSeen = {},
              bool byGameClock = false);
    bool Riding() const { return riding; }

    float Half() const;  // of the height it shows at the fighters' place

    void Advance(float seconds);

private:
    void Steady();
    void Place(Vector2 to);
    Bounds Seen() const;  // of the field
    void LookAfterRunner(float seconds);
    void StepBack(float seconds);
    Vector2 Wanted(Vector2 place, float seconds) const;
    Vector2 Bounded(Vector2 place) const;
    Vector2 RideOn(Vector2 place, float seconds, std::vector<Callback<>>& ended);
    void BeginWay();
    void ShakeOn(float seconds, std::vector<Callback<>>& ended);
    void SetHalf(float half);

    Ref<GameObject> runner;
    float runnerX = 0, ahead = 0, risen = 0, raised = 0;  // the last lies on the object's place now
    float wider = 1;                                      // than usual, for the summit

    float zoomBy = 0, zoomDone = 0, zoomTime = 0, zoomSeconds = 0;
    CameraEase zoomEase = CameraEase::Linear;
    Callback<> zoomEnd;

    CameraShake shake;
    Callback<> shakeEnd;
    float shakeTime = 0, shakeAngle = 0, turned = 0;
    int shakePoint = 0;
    Vector2 shakeFrom, shakeTo, shakeOffset, shaken;  // the last lies on the object's place now
    Random random{1};

    std::vector<CinematicTarget> stops;
    std::size_t stop = 0;  // behind the last: on the way back
    double rideBegan = 0;
    float rideTime = 0, returnSeconds = 0, closer = 1, closerFrom = 1;
    Vector2 rideFrom, stopPlace, home;
    CameraEase returnEase = CameraEase::Linear;
    Callback<> onSeen;
    bool zooming = false, shaking = false, riding = false, reached = false, byClock = false;
};

}
