/*
 * Answers what a mind asks about a fighter and turns its wishes into input. The questions read the
 * entity's components afresh at each call, so an AIBody holds no state besides the entity. Sides,
 * distances and camera edges are judged from the positions the mediator gives. Presses and stick
 * moves all pass through Send to the input system, while Face turns the fighter directly.
 */
#include "game/battle/ai/ai_body.h"
#include "game/battle/battle_utils.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/input/input_system.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/states/state_machine_component.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/terms/state_name.h"
#include "game/battle/world/entity_world.h"
#include "game/config/stat_builders.h"

namespace battle {

// Covers both an empty entity and one without a mediator. Position, Facing and IsGrounded need
// this to be true, since they don't check for themselves.
AIBody::operator bool() const { return entity && entity->HasComponent<CharacterMediatorComponent>(); }

Vector3 AIBody::Position() const { return Mediator().Position(); }
Vector3 AIBody::Head() const { return entity->GetComponent<CachingComponent>()->GetHeadPivot()->Position(); }
Direction AIBody::Facing() const { return Mediator().GetDirection(); }
bool AIBody::IsGrounded() const { return Mediator().IsGrounded(); }

int AIBody::SideOf(const AIBody& other) const {
    if (!other) return 0;
    float own = Position().x, theirs = other.Position().x;
    // The difference of two comparisons gives the sign: own 2 and theirs 5 make 1 - 0 = 1, and
    // equal positions make 0.
    return (theirs > own) - (theirs < own);
}

Direction AIBody::Toward(const AIBody& other) const {
    int side = SideOf(other);
    // The cast relies on Right being 1 and Left -1, the same signs that SideOf returns. 0 is no
    // direction, so it has to be caught first.
    return side == 0 ? Facing() : Direction(side);
}

Direction AIBody::AwayFrom(const AIBody& other) const {
    int side = SideOf(other);
    return side == 0 ? Facing() : Direction(-side);
}

// With the right boundary at 10, a fighter at 9 and a distance of 2, the answer is Left whatever
// was wanted. The right side is tested first and wins when both are near. Without a camera the
// wish stands.
Direction AIBody::AvoidEdges(Direction wanted, float distance) const {
    auto camera = CameraComponent::OfBattle();
    if (!camera) return wanted;
    CameraBoundariesData boundaries = camera->GetBoundaries();
    float x = Position().x;
    if (std::abs(boundaries.right.position - x) < distance) return Direction::Left;
    if (std::abs(boundaries.left.position - x) < distance) return Direction::Right;
    return wanted;
}

bool AIBody::HasInFront(const AIBody& other) const {
    // Compares two truths: for one on the left, SideOf is -1 and the left half false, which
    // matches a fighter who faces left.
    return other && (SideOf(other) >= 0) == (Facing() == Direction::Right);
}

bool AIBody::FacesEdge() const {
    constexpr float near = 2;
    auto camera = CameraComponent::OfBattle();
    if (!camera) return false;
    CameraBoundariesData boundaries = camera->GetBoundaries();
    float x = Position().x;
    // Looks only at the edge he faces and counts him as near beyond it too. With the right
    // boundary at 10, that is any x from 8 up.
    return Facing() == Direction::Right ? x >= boundaries.right.position - near : x <= boundaries.left.position + near;
}

// Takes the range already squared, which spares the sign of the difference: 3 apart either way
// gives 9, and a squareRange of 9 still includes it. Callers with a plain range go through
// IsWithinX.
bool AIBody::IsInRangeX(const AIBody& other, float squareRange) const {
    if (!*this || !other) return false;
    float apart = Position().x - other.Position().x;
    return squareRange >= apart * apart;
}

bool AIBody::IsWithinX(const AIBody& other, float range) const { return IsInRangeX(other, range * range); }

bool AIBody::IsWithin(const AIBody& other, float range) const {
    // Both fighters are tested first, because the positions can't be read without them.
    return *this && other && range * range >= BattleUtils::SquareDistance(Position(), other.Position());
}

Ref<config::AbsHeroData> AIBody::HeroData() const {
    auto cache = entity->GetComponent<CacheTemplateArgsComponent>();
    return cache ? cache->args->heroData : nullptr;
}

bool AIBody::IsRanger() const {
    constexpr int rangers = 3;
    auto data = HeroData();
    // A fighter without hero data counts as no ranger.
    return data && data->groupId == rangers;
}

float AIBody::HealthShare() const { return Health().CurHealth() / Health().MaxHealth(); }

bool AIBody::IsIn(const std::string& stateName) const {
    auto machine = entity->GetComponent<CharacterStateMachineComponent>();
    // A fighter without a state machine is in no state, so the answer is false for whatever name
    // is asked.
    return machine && machine->GetCurrentStateName() == stateName;
}

bool AIBody::IsCasting() const { return IsIn(StateName::SKILL); }

Ref<Cooldown> AIBody::CooldownOf(std::string_view skillId) const {
    auto component = entity->GetComponent<SkillComponent>();
    // The collection may be missing even where the component exists, so both are checked.
    if (!component || !component->cooldownsCollection) return {};
    return component->cooldownsCollection->TryGetCooldown(skillId);
}

bool AIBody::IsReady(std::string_view skillId) const {
    auto cooldown = CooldownOf(skillId);
    // A charge is enough even while the next one is still loading: with one charge and 4 seconds
    // remaining the skill is ready, with none it is not. An unknown skill is not ready.
    return cooldown && (HasCharge(cooldown) || cooldown->Remaining() <= 0);
}

bool AIBody::HasCharge(const Ref<Cooldown>& cooldown) {
    // The cast comes back empty for other kinds of cooldown, which then have no charge to offer.
    auto charges = Cast<ChargeCooldown>(cooldown);
    return charges && charges->CurrentCharge() > 0;
}

// This and the five accessors below dereference without a check, so the component must exist. The
// bool test vouches for the mediator alone.
CharacterMediatorComponent& AIBody::Mediator() const { return *entity->GetComponent<CharacterMediatorComponent>(); }
MovementComponent& AIBody::Movement() const { return *entity->GetComponent<MovementComponent>(); }
HealthComponent& AIBody::Health() const { return *entity->GetComponent<HealthComponent>(); }
CharacterInput& AIBody::Input() const { return *entity->GetComponent<CharacterInputComponent>()->characterInput; }
Character& AIBody::Character() const { return *entity->GetComponent<SkillComponent>()->character; }
EquippedSkills& AIBody::Skills() const { return *entity->GetComponent<SkillComponent>()->equippedSkills; }

// The qualifier is needed: a bare Face would find this member and not the free function.
void AIBody::Face(Direction direction) const { battle::Face(entity, direction); }

void AIBody::PushStick(int x, bool changeFaceDirection) const {
    // The stick moves along x only. The parameter carries the entity's id, as do those made by
    // Press, because the one input system serves the whole world and must know whose button it is.
    Send(ActionType::JOYSTICK_MOVE, Make<JoyStickMoveParameter>(entity->Id, Vector2{float(x), 0}, changeFaceDirection));
}

void AIBody::Send(ActionType button, const Ref<AbsInputParameter>& parameter) const {
    entity->entityWorld->systemManager->GetSystem<UniversalInputSystem>()->CallBack(button, parameter);
}

}
