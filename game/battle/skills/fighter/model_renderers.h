#pragma once
#include "game/battle/skills/fighter/skill_character.h"

namespace engine {
class ParticleSystem;
class Renderer;
}

namespace battle {

// Shows and hides a hero's surfaces and particles.
class CharacterRenderer : public DefaultSkillCharacter::Renderer {
public:
    explicit CharacterRenderer(const Ref<GameObject>& model);
    void AddRenderers(const std::vector<Ref<engine::Renderer>>& more);
    void AddParticleSystems(const std::vector<Ref<ParticleSystem>>& more);

    void TurnOn() override;
    void TurnOff() override;
    void TurnOnParticles() override;
    void TurnOffParticles() override;

protected:
    void Show(bool on) const;

private:
    std::vector<Ref<engine::Renderer>> renderers;
    std::vector<Ref<ParticleSystem>> particleSystems;
};

// A monster may be drawn by its root too, and reappears without its particles.
class MonsterRenderer : public CharacterRenderer {
public:
    explicit MonsterRenderer(const Ref<GameObject>& model);
    void TurnOn() override;
};

}
