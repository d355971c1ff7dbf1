#pragma once
#include "engine/scene/tween.h"

namespace engine {
class Widget;
}

// Lights that run round what the player has chosen.
namespace ui_services {
using namespace engine;

// Moves one light along a closed loop of points, at an even pace.
class ParticleMoveEffect : public Component {
    RECORD(ParticleMoveEffect, Component)
    FIELD(float, duration) = 4;  // of the first leg
    FIELD(bool, loop) = false;   // else it stops after four legs
    FIELD(Ref<TweenPosition>, tweenPosition);
    FIELD(Ref<GameObject>, particle);
    FIELD(std::vector<Ref<GameObject>>, point);

    void Play();  // from the next frame on, when the points have found their places
    void Stop();

protected:
    void OnFrame() override;
    void OnDisable() override { Stop(); }

private:
    static Routine Begin(Ref<ParticleMoveEffect> effect, int ofRun);
    void RunLeg();
    void OnLegEnd();
    Vector3 Corner(int at) const;

    bool isPlay = false;
    int run = 0, legs = 0;
    float distance = 0;
};

// Up to two lights round the edge of a widget.
class ParticleRunAroundFx : public Component {
    RECORD(ParticleRunAroundFx, Component)
    FIELD(Ref<Widget>, widget);

    void Setup(const Ref<GameObject>& anchor, float duration, int maxParticle, bool loop);
    void Play();
    void Stop();

private:
    std::vector<Ref<ParticleMoveEffect>> Effects() const;
    std::vector<Ref<ParticleMoveEffect>> chosen;
};

// A light round a round icon.
class ParticelRunCircle : public Component {
    RECORD(ParticelRunCircle, Component)
    FIELD(Ref<GameObject>, target);
    FIELD(float, speed) = 5;  // radians a second
    FIELD(float, radius) = 80;

protected:
    void OnStart() override { speed = 5; }
    void OnFrame() override;

private:
    float timeCounter = 0;
};

namespace Utils {
Ref<ParticleRunAroundFx> SpawnParticleRunAroundFx(const Ref<GameObject>& parent);
Ref<ParticelRunCircle> SpawnParticleRunCircleFx(const Ref<GameObject>& parent);
}

}
