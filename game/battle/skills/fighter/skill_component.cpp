/*
 * Attaches skills to entities and moves them forward in time. SkillSystem visits the entities that
 * have a SkillComponent, and the component passes the elapsed time on to its character. Two kinds
 * of news leave the character on the way: attached modifiers go to the dungeon's observer, and
 * changes of state go to the CharacterEvent.
 */
#include "game/battle/skills/fighter/skill_component.h"
#include "game/app/service.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/status/character_events.h"
#include "game/config/items/ancient_formulas.h"

namespace battle {

void AncientChargeContainer::AddCharge(const std::string& skillId, int level, int usedCharge) {
    if (skillId.empty()) Raise(ErrorKind::NullArgument, "SkillId is null");
    // Raises rather than overwrites, so a second call can't reset the charges already used.
    if (chargeBySkillIds.Contains(skillId)) Raise(ErrorKind::InvalidOperation, skillId + " has its charges already");
    // The maximum is worked out once from the level given here; a later change of level doesn't
    // reach it by itself.
    chargeBySkillIds[skillId] = {.usedCharge = usedCharge,
                                 .maxCharge = items::AncientUtils::GetMaxCharge(skillId, level)};
}

SkillComponent::SkillComponent(Ref<Entity> self, Ref<DefaultSkillCharacter> character,
                               Ref<EquippedSkills> equippedSkills,
                               Ref<DefaultSkillCharacter::Renderer> characterRenderer,
                               Ref<CooldownsCollection> cooldownsCollection,
                               Ref<AncientChargeContainer> ancientChargeContainer, std::any extra)
    : character(std::move(character)),
      equippedSkills(std::move(equippedSkills)),
      characterRenderer(std::move(characterRenderer)),
      cooldownsCollection(std::move(cooldownsCollection)),
      ancientChargeContainer(std::move(ancientChargeContainer)),
      extra(std::move(extra)) {
    // Needs this-> because the parameter of the same name hides the member and was emptied by the
    // move above. The listener captures the id alone and so holds no reference to the entity.
    this->character->ListenOnAttachModifier([entityId = self->Id](const Ref<Modifier>& modifier) {
        // The observer is looked up at each call, since there may be none at that moment; the news
        // is then dropped.
        if (auto observer = DungeonService::Observer()) observer->NotifyOnAttachModifier(entityId, modifier);
    });
}

void SkillComponent::Update(float dt) {
    // Time that passes while this is off is not made up for later.
    if (enableUpdate) character->Update(dt);
}

CharacterStateListener::CharacterStateListener(Ref<CharacterEvent> event) : event(std::move(event)) {
    // Tests the member because the parameter has been moved from. A null event is thus reported on
    // construction and not at the first change of state.
    app::NotNullReference::Check(this->event, "event");
}

void CharacterStateListener::ListenToCharacterState(const Ref<DefaultSkillCharacter>& character) {
    character->ListenToCharacterState({this, &CharacterStateListener::OnCharacterNewState});
}

// Passes on repeats too, as the character also reports a state that it already has.
void CharacterStateListener::OnCharacterNewState(CharacterState state) { event->NotifyModifierState(state); }

SkillSystem::SkillSystem(bool subscribeSimTime)
    : EntityProcessingSystemWithTime(Aspect::All<SkillComponent>(), subscribeSimTime) {}

void SkillSystem::Process(const Ref<Entity>& entity, float deltaTime) {
    // The aspect given in the constructor admits only entities with this component, so it is used
    // without a test.
    entity->GetComponent<SkillComponent>()->Update(deltaTime);
}

}
