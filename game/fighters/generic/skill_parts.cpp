/*
 * Helpers that skills share: angles, marks on effects, numbers in text, lookups of a fighter's
 * components, and two parts with state. RunPhases sets a caster's run speed by holding at most one
 * modifier on his movement component and replacing it at each step; its owner must call
 * RemoveRunSpeedModifierIfAny at the end, or the last modifier stays. SeparateModifiers numbers
 * frames in the order of their launch, so Launched must come before Apply.
 */
#include "game/fighters/generic/skill_parts.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include <sstream>

namespace battle {

Vector2 DirectionAt(float degrees) { return {std::cos(degrees * toRadians), std::sin(degrees * toRadians)}; }
float AngleOf(Vector2 direction) { return std::atan2(direction.y, direction.x) / toRadians; }

std::optional<VfxType> FirstMarkOf(const EventFrame& frame) {
    if (!frame.vfx) return {};
    for (const Ref<GameObject>& effect : frame.vfx->vfxPrefabs)
        if (auto mark = effect ? effect->Get<VfxNotAutoSpawn>() : nullptr) return mark->vfxType;
    return {};
}

std::vector<int> IndicesIn(const std::string& numbers) {
    std::vector<int> indices;
    for (const std::string& entry : Split(numbers, ",")) {
        std::istringstream text(entry);
        int number = 0;
        // Takes an entry if nothing but blanks follows the number: " 2 " gives 1, while "2b" is
        // dropped. The range isn't checked, so "0" gives -1.
        if (text >> number && (text >> std::ws).eof()) indices.push_back(number - 1);
    }
    return indices;
}

Ref<MovementComponent> MovementOf(const Ref<Entity>& fighter) { return fighter->GetComponent<MovementComponent>(); }

bool HasCamera(const Character& caster) {
    const auto hero = DungeonService::MainCharacter();
    // With no main character known, every caster counts as having the camera.
    return !hero || hero->Id == caster.Id();
}

Ref<CharacterObjectCaching> PresentationOf(const Ref<Entity>& fighter) {
    auto mediator = fighter ? fighter->GetComponent<CharacterMediatorComponent>() : nullptr;
    auto model = mediator ? mediator->GetGameObject() : nullptr;
    return model ? model->Get<CharacterObjectCaching>() : nullptr;
}

void RunPhases::Update(const RunPhasesInfo& info, const Character& caster, const Ref<Entity>& entity, float dt) {
    if (!movementComponent) {
        movementComponent = MovementOf(entity);
        originalMovementSpeed = movementComponent->OriginalRunSpeed();
    }
    // Brings him to a stand on the first tick, before elapsed grows. In the air this is skipped,
    // and he keeps his speed until a phase starts.
    if (elapsed == 0 && caster.IsOnGround()) RunAt(0);
    elapsed += dt;
    const float speedingUp = elapsed - info.phase1StartTime;
    const float slowingDown = elapsed - info.phase2StartTime;
    // Where the phases overlap the first one wins. Between them neither branch runs, so the last
    // modifier stays in force.
    if (speedingUp >= 0 && speedingUp <= info.phase1DurationInSeconds) {
        RunAt(ShareOf(speedingUp, info.phase1DurationInSeconds));
    } else if (slowingDown >= 0 && slowingDown <= info.phase2DurationInSeconds) {
        RunAt(1 - ShareOf(slowingDown, info.phase2DurationInSeconds));
        isBeingInRecovery = true;
    }
}

void RunPhases::RunAt(float share) {
    RemoveRunSpeedModifierIfAny();
    // An original speed of 8 and a share of 0.25 give a modifier of -6, which leaves 2.
    runSpeedModifier =
        movementComponent->AddRunSpeedModifier(-originalMovementSpeed + share * originalMovementSpeed).id;
}

void RunPhases::RemoveRunSpeedModifierIfAny() {
    // The id is cleared as it is read, so a second call removes nothing.
    auto id = std::exchange(runSpeedModifier, {});
    if (movementComponent && id) movementComponent->RemoveRunSpeedModifier(*id);
}

void SeparateModifiers::Launched(const Ref<EventFrame>& ef) {
    // A frame launched again keeps its first index.
    if (IndexOf(ef) < 0) processedEventFrames.push_back(ef);
}

int SeparateModifiers::IndexOf(const Ref<EventFrame>& ef) const {
    auto found = std::ranges::find(processedEventFrames, ef);
    return found == processedEventFrames.end() ? -1 : int(found - processedEventFrames.begin());
}

void SeparateModifiers::Apply(const Ref<EventFrame>& ef, DamageInfo& hit) const { hit.KeepModifierAt(IndexOf(ef)); }

}
