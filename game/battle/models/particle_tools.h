#pragma once
#include "engine/render/particles.h"

// Restarting, ending and resizing particle effects.
namespace battle {
using namespace engine;

// Plays the particle system of its object whenever that is shown.
class ParticleAutoReactive : public Component {
    RECORD(ParticleAutoReactive, Component)
protected:
    void OnEnable() override;
};

// Destroys an effect that belongs to no pool when its particles have died.
class ParticleAutoRecycle : public Component {
    RECORD(ParticleAutoRecycle, Component)
    void ScaleEffect(float factor);  // the start sizes; once, until they are taken back
    void DescaleEffect();
    virtual void OnExit();

protected:
    void OnEnable() override;
    void OnDisable() override { DescaleEffect(); }

private:
    void CollectOnce();
    static Routine Watch(Ref<ParticleAutoRecycle> effect);

    std::vector<Ref<ParticleSystem>> particles;
    std::vector<Range> startSizes;
    bool isScaled = false;
};

struct ParticleScalerOptions {
    bool shape = true;
};

namespace ParticleScaler {
// Size, speed, gravity and emitter; children also move away from the middle.
void Scale(const Ref<ParticleSystem>& system, float scale, bool includeChildren, ParticleScalerOptions options = {});
void ScaleByTransform(const Ref<ParticleSystem>& system, float scale, bool includeChildren);
}

}
