/*
 * Builds a fighter's entity out of components, in an order where later steps fetch what earlier
 * ones made. BuildEntity stores the arguments in args, and the helpers read them from there.
 * FighterParts carries the input, event, movement and jump objects between the steps, so that
 * components and listeners share the same ones. The material methods at the end give an entity its
 * own copies of a material in place of those it wears.
 */
#include "game/fighters/templates/base_template.h"
#include "engine/render/model.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/monster_pool.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/foot_dust.h"
#include "game/battle/effects/sound_effects_player.h"
#include "game/battle/input/input_log.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/fighter/character_move.h"
#include "game/battle/skills/modifiers/status_icons.h"
#include "game/battle/states/state_machine_component.h"
#include "game/battle/status/character_events.h"
#include "game/battle/status/character_status.h"
#include "game/battle/status/pet_list.h"
#include "game/battle/terms/state_name.h"
#include "game/config/stat_builders.h"
#include "game/fighters/templates/model_setup.h"

namespace battle {

Ref<Entity> BaseEntityTemplate::BuildEntity(const Ref<Entity>& entity, const Ref<EntityWorld>& world,
                                            const TemplateArgs& argumentList) {
    // Replaced by every build. ApplyIndividualMaterial reads it too, and so fits only the entity
    // built last.
    args = ArgumentOf<Ref<BaseHeroTemplateArgs>>(argumentList, 0);
    entity->SetGroup(GetGroup());
    if (std::string tag = GetTag(world); !tag.empty()) entity->SetTag(tag);

    FighterParts fighter = CreateParts(entity);
    entity->MakeComponent<CacheTemplateArgsComponent>(args);
    AddBody(entity);
    AddControls(entity, fighter);
    // Needs the AttackComponent from AddBody, and must come before the state machine, which gets
    // the animation through fighter.
    fighter.animation = CreateAnimationController(*args, *entity->GetComponent<AttackComponent>());
    entity->MakeComponent<CharacterStateMachineComponent>(GetHeroStateMachine(entity, fighter));
    AddPresence(entity);

    OnBuild(entity);
    FinishSetupBase(entity);
    OverrideSetupFromModel(entity);
    Final(entity);
    // Last, because it fetches the movement, event and state machine components made above.
    AddListeners(entity, fighter);
    return entity;
}

int BaseEntityTemplate::MaxJumpCharge(int groupId) { return groupId == int(config::CharacterName::Revad) ? 2 : 1; }

Ref<CharacterInput> BaseEntityTemplate::GetCharacterInput() const { return Make<CharacterInput>(); }

// Leaves fighter.animation empty, since that needs a component not yet made. The one userInput
// goes to the movement here and to CharacterInputComponent in AddControls, so both work with the
// same input.
FighterParts BaseEntityTemplate::CreateParts(const Ref<Entity>& entity) const {
    auto& data = *args->heroData;
    FighterParts fighter;
    fighter.userInput = GetCharacterInput();
    fighter.event = Make<CharacterEvent>();
    fighter.movement = Make<CharacterMove>(args->instance, entity, fighter.userInput);
    fighter.hero = Make<CharacterJump>(entity, MaxJumpCharge(data.groupId), data.groupId, data.subId, data.level);
    // The end of a fall gives back the jump charge and, below, the original run speed.
    fighter.event->ListenToFallEnd({fighter.hero, &CharacterJump::RecoverCharge});
    fighter.event->ListenToFallEnd({fighter.movement, &CharacterMove::ReturnToOriginalRunSpeed});
    return fighter;
}

void BaseEntityTemplate::AddBody(const Ref<Entity>& entity) const {
    auto& data = *args->heroData;
    auto basic = data.GetHeroBasicStats();
    auto cap = config::GetConfig<config::HeroConfig>()->FindStatsCap(data.groupId, data.subId);
    args->instance->SetLocalEulerAngles({0, 0, float(basic->rotateZ)});
    entity->MakeComponent<CharacterMediatorComponent>(args->pos, args->instance, Layer::NormalEntity);
    entity->MakeComponent<ModifierCacheComponent>();

    auto gait = args->instance->Get<SimpleMovementConfigData>();
    // Without a configured cap the model's own gait sets the limit.
    float maxRunSpeed = cap ? float(cap->MoveSpeed()) : gait->MaxMoveSpeed();
    entity->MakeComponent<MovementComponent>(gait, float(args->abilities->FinalBonusMovSpd()), Direction::Right,
                                             basic->movable, basic->clampPositionToGround, maxRunSpeed);
    entity->MakeComponent<HealthComponent>(args->heroData, args->abilities, cap);
    entity->MakeComponent<AttackComponent>(args->abilities, cap);
    entity->MakeComponent<CharacterStatusComponent>();
}

void BaseEntityTemplate::AddControls(const Ref<Entity>& entity, const FighterParts& fighter) const {
    entity->MakeComponent<InputValidatorComponent>();
    entity->MakeComponent<CharacterInputComponent>(fighter.userInput);
    entity->MakeComponent<CharacterEventComponent>(fighter.event);
    entity->MakeComponent<PetListComponent>();
    entity->MakeComponent<InputLogDataComponent>();
    // AddPresence takes the head pivot from here and the material methods their renderer, so it
    // must exist before they run.
    entity->MakeComponent<CachingComponent>(CharacterObjectCaching::Of(args->instance));
}

void BaseEntityTemplate::AddPresence(const Ref<Entity>& entity) const {
    float health = float(args->abilities->FinalHp());
    auto headPivot = entity->GetComponent<CachingComponent>()->GetHeadPivot();
    entity->MakeComponent<HUDMediatorComponent>(health, health, headPivot, args->HpBarType, false);
    Face(entity, Direction::Right);
    auto actions = entity->MakeComponent<EntityActionListenerComponent>();
    // GetOrAdd, because a model that is used again may still have one.
    args->instance->GetOrAdd<EntityReference>()->Attach(entity);
    args->instance->GetOrAdd<FootDust>();
    actions->WatchCasts(entity, DungeonService::Observer());
}

// Keeps x and y and sets z from the stats: (3, 1, 0) with an offsetZ of 2 becomes (3, 1, 2). It
// runs after the other setup steps, so a z set by them does not last.
void BaseEntityTemplate::Final(const Ref<Entity>& entity) {
    auto mediator = entity->GetComponent<CharacterMediatorComponent>();
    Vector3 position = mediator->Position();
    mediator->SetPosition({position.x, position.y, float(args->heroData->GetHeroBasicStats()->offsetZ)});
}

void BaseEntityTemplate::AddListeners(const Ref<Entity>& entity, const FighterParts& fighter) const {
    entity->GetComponent<MovementComponent>()->ListenToExitDash(
        {entity->GetComponent<CharacterEventComponent>(), &CharacterEventComponent::NotifyExitDash});
    auto sounds = args->instance->Get<SoundEffectFollowCharacterState>();
    // A model without sounds gets no SoundEffectsPlayerComponent here, so users such as
    // Character3Skill8Swap have to test for it.
    if (!sounds) return;
    auto player = Make<SoundEffectsPlayer>(sounds, fighter.event);
    if (auto machine = entity->GetComponent<CharacterStateMachineComponent>()->HeroStateMachine)
        machine->ListenToStateTransition({player, &SoundEffectsPlayer::OnStateTransition});
    entity->MakeComponent<SoundEffectsPlayerComponent>(player);
    // The machine entered its first state before anybody could listen.
    player->OnStateTransition(StateName::UNDEFINED, StateName::SPAWN, false);
}

// ---- Materials

void BaseEntityTemplate::ApplyIndividualMaterial(const Ref<Entity>& entity) const {
    // A recycled model is left with the materials it wears.
    if (auto item = args->instance->Get<MonsterModelItem>(); item && item->IsRecycled()) return;
    try {
        auto renderer = entity->GetComponent<CachingComponent>()->GetRenderer();
        std::string path = GetIndividualMaterial(args->heroData->groupId, args->heroData->subId, renderer);
        SetMaterial(entity, Assets::Load<Material>(path), {.reApplyTexture = true, .updateWeapon = false});
    } catch (const std::exception& error) {
        LogException(error, "material of " + args->instance->name);
        // Logged here for the model's name, then passed on, so the caller still has to deal with
        // it.
        throw;
    }
}

// Group 3 with subId 8 gives Materials/Individual/Mat_3_8 if that exists and loads, otherwise the
// base material for this kind of renderer.
std::string BaseEntityTemplate::GetIndividualMaterial(int groupId, int subId, const Ref<Renderer>& renderer) const {
    std::string path = fmt::format("Materials/Individual/Mat_{}_{}", groupId, subId);
    return Assets::Exists(path) && Assets::Load<Material>(path) ? path : GetBaseMaterial(renderer);
}

std::string BaseEntityTemplate::GetBaseMaterial(const Ref<Renderer>& renderer) const {
    return Cast<Surface>(renderer) ? "Materials/InGame/Mat_character_3d" : "Materials/InGame/Mat_character";
}

// Takes the first texture found, _MainTex before _basetexture, and sets it under both names where
// the new material has them. An old material with only _basetexture can thus dress a new one with
// only _MainTex. Without a texture the new material keeps its own.
static void CarryTextureOver(const Material& from, Material& to) {
    static constexpr const char* properties[] = {"_MainTex", "_basetexture"};
    Ref<Texture> texture;
    for (const char* property : properties)
        if (!texture && from.Has(property)) texture = from.GetTexture(property);
    if (!texture) return;
    for (const char* property : properties)
        if (to.Has(property)) to.SetTexture(property, texture);
}

// Each slot gets a copy of its own, so a later change to one does not reach the loaded asset or
// another entity. updateWeapon must be the same when fetching and when setting, for the list goes
// back in the order it came.
void BaseEntityTemplate::SetMaterial(const Ref<Entity>& entity, const Ref<Material>& material, MaterialScope scope) {
    auto caching = entity->GetComponent<CachingComponent>();
    std::vector<Ref<Material>> materials = caching->GetMaterials(scope.updateWeapon);
    for (auto& old : materials) {
        auto copy = Material::CopyOf(material);
        copy->name = old->name;
        // Must come before old is overwritten, for its texture is read here.
        if (scope.reApplyTexture) CarryTextureOver(*old, *copy);
        old = copy;
    }
    caching->SetMaterials(materials, scope.updateWeapon);
}

}
