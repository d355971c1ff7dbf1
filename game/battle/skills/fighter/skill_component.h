#pragma once
#include "game/battle/skills/core/cooldowns.h"
#include "game/battle/skills/fighter/equipped_skills.h"
#include "game/battle/skills/fighter/skill_character.h"
#include "game/battle/world/entity_system.h"

namespace battle {

class CharacterEvent;

struct AncientCharge {
    int usedCharge = 0;
    int maxCharge = 0;
};

// How often a hero may still cast the skills of his ancients.
class AncientChargeContainer : public RegionObject {
public:
    void AddCharge(const std::string& skillId, int level, int usedCharge);  // once for each skill
    AncientCharge* TryGetCharge(std::string_view skillId) { return chargeBySkillIds.Find(skillId); }

private:
    OrderedMap<AncientCharge> chargeBySkillIds;
};

// Lets an entity cast skills and bear modifiers.
class SkillComponent : public IComponent {
public:
    SkillComponent(Ref<Entity> self, Ref<DefaultSkillCharacter> character, Ref<EquippedSkills> equippedSkills,
                   Ref<DefaultSkillCharacter::Renderer> characterRenderer, Ref<CooldownsCollection> cooldownsCollection,
                   Ref<AncientChargeContainer> ancientChargeContainer = {}, std::any extra = {});

    void Update(float dt);

    const Ref<DefaultSkillCharacter> character;
    const Ref<EquippedSkills> equippedSkills;
    const Ref<DefaultSkillCharacter::Renderer> characterRenderer;
    const Ref<CooldownsCollection> cooldownsCollection;
    const Ref<AncientChargeContainer> ancientChargeContainer;  // of heroes
    const std::any extra;                                      // what its template wants to find again
    bool isSpawnByOther = false;                               // a summoned monster: counts for no goal, drops nothing
    bool enableUpdate = true;
};

// Tells a fighter's state machine when he is stunned, knocked down or free again.
class CharacterStateListener : public RegionObject {
public:
    explicit CharacterStateListener(Ref<CharacterEvent> event);
    void ListenToCharacterState(const Ref<DefaultSkillCharacter>& character);

private:
    void OnCharacterNewState(CharacterState state);
    Ref<CharacterEvent> event;
};

// Advances all skills and modifiers.
class SkillSystem : public EntityProcessingSystemWithTime {
public:
    explicit SkillSystem(bool subscribeSimTime = true);

protected:
    void Process(const Ref<Entity>& entity, float deltaTime) override;
};

}
