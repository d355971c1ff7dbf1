/*
 * Starts particle systems when their object is enabled, destroys effects that have run out, and
 * resizes systems. An enabled ParticleAutoRecycle starts a coroutine that looks at its systems
 * every tenth of a second and calls OnExit once none is alive. Its own scaling can be undone,
 * because the first start sizes are kept; the ParticleScaler functions keep nothing, so their
 * factors add up over repeated calls.
 */
#include "game/battle/models/particle_tools.h"
#include "engine/core/log.h"
#include "game/app/coroutiner.h"

namespace battle {

static Registered<ParticleAutoReactive, ParticleAutoRecycle> registered;

// ---- Restarting and ending

void ParticleAutoReactive::OnEnable() {
    if (auto system = Get<ParticleSystem>()) system->Play();
}

void ParticleAutoRecycle::OnEnable() { app::VORNCoroutiner::StartCoroutine(Watch(this)); }

// The effect may be destroyed during a wait, so it is held by a Ref and tested after each one.
Routine ParticleAutoRecycle::Watch(Ref<ParticleAutoRecycle> effect) {
    auto isAlive = [](const Ref<ParticleSystem>& system) { return system && system->IsAlive(); };
    do {
        co_yield Seconds{0.1f};
        if (!effect) co_return;
        effect->CollectOnce();
        // With no system to wait for, the watch ends and the object stays.
        if (effect->particles.empty()) co_return;
    } while (std::ranges::any_of(effect->particles, isAlive));
    effect->OnExit();
}

void ParticleAutoRecycle::CollectOnce() {
    // Systems on the object itself take precedence; those below are searched when it has none. A
    // list once filled is kept.
    if (particles.empty()) particles = gameObject->All<ParticleSystem>();
    if (particles.empty()) particles = gameObject->AllBelow<ParticleSystem>();
}

void ParticleAutoRecycle::ScaleEffect(float factor) {
    CollectOnce();
    if (factor == 0 || factor == 1 || particles.empty() || isScaled) return;
    isScaled = true;
    for (std::size_t i = 0; i < particles.size(); ++i) {
        // Sizes are stored at the index of their system, and just the first time, so a later
        // scaling starts from the unscaled size again.
        if (i == startSizes.size()) startSizes.push_back(particles[i]->startSize);
        particles[i]->startSize = startSizes[i] * factor;
    }
    Log("nhan");
}

void ParticleAutoRecycle::DescaleEffect() {
    // Clearing the flag first makes a second call harmless, as OnExit and OnDisable both come
    // here.
    if (!std::exchange(isScaled, false)) return;
    for (std::size_t i = 0; i < startSizes.size(); ++i)
        if (particles[i]) particles[i]->startSize = startSizes[i];
    Log("chia");
}

void ParticleAutoRecycle::OnExit() {
    if (!GetLife()->alive) return;
    DescaleEffect();
    gameObject->Destroy();
}

// ---- Resizing

void ParticleScaler::Scale(const Ref<ParticleSystem>& system, float scale, bool includeChildren,
                           ParticleScalerOptions options) {
    // Scaling by 2 twice gives four times the size.
    system->startSize = system->startSize * scale;
    system->startSpeed = system->startSpeed * scale;
    system->gravityScale *= scale;
    if (options.shape) system->shapeScale *= scale;
    if (!includeChildren) return;
    for (auto& child : system->gameObject->AllBelow<ParticleSystem>()) {
        if (child == system) continue;
        // This loop already visits the systems below, so the call must not descend again or deeper
        // ones would be scaled twice.
        Scale(child, scale, false, options);
        child->gameObject->SetLocalPosition(child->gameObject->LocalPosition() * scale);
    }
}

void ParticleScaler::ScaleByTransform(const Ref<ParticleSystem>& system, float scale, bool includeChildren) {
    // With local scaling a system heeds its own transform and not its parents', which is why each
    // child is scaled as well.
    system->scaling = Scaling::Local;
    system->gameObject->SetLocalScale(system->gameObject->LocalScale() * scale);
    system->gravityScale *= scale;
    if (!includeChildren) return;
    for (auto& child : system->gameObject->AllBelow<ParticleSystem>())
        if (child != system) ScaleByTransform(child, scale, false);
}

}
