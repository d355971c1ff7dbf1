#pragma once
#include "game/battle/states/fighter_parts.h"
#include "game/battle/templates/model_setup.h"
#include "game/skills/factory/skill_factory.h"
#include "game/skills/fighter/skill_character.h"

namespace engine {
class ParticleSystem;
class Renderer;
}

// What heroes and monsters share on their way to casting skills.
namespace battle {

// Shows and hides a hero's surfaces and particles.
class CharacterRenderer : public skills::DefaultSkillCharacter::Renderer {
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

// All but the monster table, the spawner and the frame adjustment.
skills::SkillFactorySetup CommonFactorySetup(const Ref<Entity>& entity, const FighterParts& fighter,
                                             SkillConfigs skillConfigs);

// His control states reach his events.
Ref<skills::DefaultSkillCharacter> CreateSkillCharacter(const Ref<Entity>& entity, const FighterParts& fighter,
                                                        const Ref<skills::SkillFactory>& factory,
                                                        const Ref<CharacterRenderer>& renderer);

}
