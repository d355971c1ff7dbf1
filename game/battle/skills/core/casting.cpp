/*
 * Decides whether a skill may be cast by joining one cooldown with a list of conditions, and
 * implements those conditions. A requirement is stepped through Update, questioned through
 * IsCastable, and asked for a text through Reasons once the answer was no. Conditions read the
 * state of the fighter or item at the moment of the question, so an answer holds only for that
 * moment.
 */
#include "game/battle/skills/core/casting.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/fighter/character_move.h"
#include "game/battle/skills/fighter/skill_component.h"

namespace battle {

// Cooldown is copied, not moved, because the cast and the null check still read the parameter.
// Raising here lets the other methods use the cooldown without a check.
SkillCastingRequirement::SkillCastingRequirement(Ref<Cooldown> cooldown, std::vector<Ref<Condition>> conditions)
    : cooldown(cooldown), adjustable(Cast<AdjustableCooldown>(cooldown)), conditions(std::move(conditions)) {
    if (!cooldown) Raise(ErrorKind::NullReference, "Cooldown param is null");
}

void SkillCastingRequirement::Update(float dt) {
    for (const Ref<Condition>& condition : conditions) condition->Update(dt);
    cooldown->Update(dt);
}

// A disabled requirement stops at the flag and asks no condition.
bool SkillCastingRequirement::IsCastable() const { return enabled && !FirstUnmetCondition() && cooldown->IsComplete(); }

// Names the cooldown before the conditions, so with both failing the text is about the cooldown.
// "Unknown" comes out when both are fine, as for a requirement that is only disabled.
std::string SkillCastingRequirement::Reasons() const {
    if (!cooldown->IsComplete()) return "Not yet cooled down";
    Ref<Condition> unmet = FirstUnmetCondition();
    return unmet ? unmet->Reason() : "Unknown";
}

// The order of the list decides which reason is reported. An empty list gives null, which leaves
// the decision to the cooldown and the flag.
Ref<Condition> SkillCastingRequirement::FirstUnmetCondition() const {
    for (const Ref<Condition>& condition : conditions)
        if (!condition->IsMeet()) return condition;
    return nullptr;
}

void SkillCastingRequirement::AdjustRemainingOfTimeCooldownByRatio(float value) {
    if (adjustable) adjustable->AdjustRemainingWithRatio(value);
}

void SkillCastingRequirement::AdjustRemainingOfTimeCooldownByRawValue(float value) {
    if (adjustable) adjustable->AdjustRemainingWithRawValue(value);
}

void SkillCastingRequirement::AdjustDurationOfTimeCooldownByRatio(float newValue) {
    if (adjustable) adjustable->AdjustDurationWithRatio(newValue);
}

// ---- Conditions

namespace {

// Used inside the initializers, so a null character raises at construction and not at the first
// IsMeet.
Ref<Character> Required(Ref<Character> character) {
    if (!character) Raise(ErrorKind::NullReference, "Character is null");
    return character;
}

}

CharacterOnGround::CharacterOnGround(Ref<Character> character) : character(Required(std::move(character))) {}

bool CharacterOnGround::IsMeet() const { return character->IsOnGround(); }

CharacterInTheAir::CharacterInTheAir(Ref<Character> character) : character(Required(std::move(character))) {}

bool CharacterInTheAir::IsMeet() const { return character->IsInTheAir(); }

bool HeroHasEnoughJumpChargeCondition::IsMeet() const { return hero->HasEnoughJumpCharge(); }

// Looks the charge up at each question; without one the condition is not met. With a maxCharge of
// 3, a usedCharge of 2 passes and 3 does not.
bool AncientHasEnoughChargeCondition::IsMeet() const {
    const AncientCharge* charge = FindAncientCharge(entity, skillId);
    return charge && charge->usedCharge < charge->maxCharge;
}

MainCharacterIsAliveCondition::MainCharacterIsAliveCondition() {
    if (auto hero = DungeonService::MainCharacter()) health = hero->GetComponent<HealthComponent>();
}

bool MainCharacterIsAliveCondition::IsMeet() const { return health && health->IsAlive(); }

}
