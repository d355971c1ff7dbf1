#pragma once
#include "engine/scene/tween.h"

// Souls in flight. They are only a show: what a run earns is counted by its DungeonDataManager.
namespace battle {
using namespace engine;

// Flies in an arc to its target and bursts there.
class SoulView : public Component {
    RECORD(SoulView, Component)
    FIELD(float, curveDuration) = 0.5f;
    Ref<GameObject> target;
    virtual void StartEffect(const Ref<GameObject>& fx, const Vector3& targetOffset, float delay);

    static Vector3 GetMiddlePoint(const Vector3& start, const Vector3& end, float ex);
    static Vector3 GetPoint(const Vector3& p0, const Vector3& p1, const Vector3& p2, float t);

protected:
    void OnFrame() override;
    virtual bool MayArrive() { return true; }  // asked once in each frame of the flight
    Vector3 start;
    bool finishDrop = false;

private:
    void FlyTo(const Vector3& goal);
    void Arrive(const Vector3& goal);

    Ref<GameObject> fx;
    Vector3 targetOffset;
    float delayMove = 0, time = 0, ex = 0;
};

// Whatever reaches the hero in a row sounds higher each time.
void SoundArrival();

// Bursts out of a tomb first, and stays with its target for a while.
class SoulView2 : public SoulView {
    RECORD(SoulView2, SoulView)
    FIELD(float, delayCollection) = 1.5f;
    FIELD(Ref<engine::TweenPosition>, TweenPosition);
    void StartEffect(const Ref<GameObject>& fx, const Vector3& targetOffset, float delay) override;

protected:
    bool MayArrive() override;

private:
    void OnBurstEnd();
    float elapsed = 0;
};

}
