/*
 * Gathers the surfaces and particle systems of a model once, in the constructor, and then switches
 * them as a group. Parts that join the model later have to be added by hand. Null entries may stay
 * in the lists, as each loop skips them.
 */
#include "game/battle/skills/fighter/model_renderers.h"
#include "engine/render/model.h"
#include "engine/render/particles.h"

namespace battle {

CharacterRenderer::CharacterRenderer(const Ref<GameObject>& model)
    : particleSystems(model->AllBelow<ParticleSystem>()) {
    // Added one by one because each surface reference has to be converted to one of the base
    // Renderer.
    for (auto& surface : model->AllBelow<Surface>()) renderers.push_back(surface);
}

void CharacterRenderer::AddRenderers(const std::vector<Ref<engine::Renderer>>& more) {
    renderers.insert(renderers.end(), more.begin(), more.end());
}

void CharacterRenderer::AddParticleSystems(const std::vector<Ref<ParticleSystem>>& more) {
    particleSystems.insert(particleSystems.end(), more.begin(), more.end());
}

void CharacterRenderer::Show(bool on) const {
    for (auto& renderer : renderers)
        if (renderer) renderer->SetEnabled(on);
}

void CharacterRenderer::TurnOn() {
    Show(true);
    TurnOnParticles();
}

void CharacterRenderer::TurnOff() {
    Show(false);
    TurnOffParticles();
}

void CharacterRenderer::TurnOnParticles() {
    for (auto& particles : particleSystems)
        if (particles) particles->Play();
}

void CharacterRenderer::TurnOffParticles() {
    for (auto& particles : particleSystems) {
        if (!particles) continue;
        particles->Clear();
        particles->Stop();
    }
}

MonsterRenderer::MonsterRenderer(const Ref<GameObject>& model) : CharacterRenderer(model) {
    // The base constructor gathers only surfaces, so the root's own renderer is added here.
    AddRenderers({model->Get<engine::Renderer>()});
}

void MonsterRenderer::TurnOn() {
    // Calls Show and not the base TurnOn, which would start the particles; they wait for a call of
    // TurnOnParticles.
    Show(true);
    TurnOffParticles();
}

}
