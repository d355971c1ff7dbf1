/*
 * Swaps the model an entity appears as and points the parts that depend on a model at the new one.
 * Prepare stores both models and the entity, and must run before either swap. Both swaps go
 * through SwitchTo for movement, mediator, caching and HUD, then change clips and sounds and
 * release held input. Materials altered on the arcane form are kept in unmarked and put back on
 * return.
 */
#include "game/fighters/templates/arcane_swap.h"
#include "engine/render/model.h"
#include "engine/render/smooth_motion.h"
#include "game/battle/animation/character_animation.h"
#include "game/battle/battle_utils.h"
#include "game/battle/effects/sound_effects_player.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/fighter/character_move.h"
#include "game/fighters/templates/model_setup.h"

namespace battle {

Character3Skill8Swap::Character3Skill8Swap(Ref<CharacterMove> move, Ref<CharacterMediatorComponent> mediator,
                                           Ref<CharacterAnimation> animation, Ref<CharacterInput> input)
    : move(std::move(move)), mediator(std::move(mediator)), animation(std::move(animation)), input(std::move(input)) {}

void Character3Skill8Swap::Prepare(const Ref<GameObject>& originalModel, const Ref<GameObject>& arcaneModel,
                                   const Ref<Entity>& owner) {
    original = originalModel;
    arcane = arcaneModel;
    entity = owner;
    modelEffects = original->GetBelow<ModelEffectEditor>();
    auto voice = original->Get<SoundEffectFollowCharacterState>(),
         inForm = arcane->Get<SoundEffectFollowCharacterState>();
    if (voice && inForm) inForm->group = voice->group;
    auto motion = original->GetBelow<SmoothMotion>(), motionOfForm = arcane->GetBelow<SmoothMotion>();
    if (motion && motionOfForm) motionOfForm->aside = motion->aside;
    // Worked out once here, for SwapToArcane to hand to the animation at each swap.
    scaleTimeByAnimationName = CalculateScaleTimeByAnimationName(arcane);
}

OrderedMap<float> Character3Skill8Swap::CalculateScaleTimeByAnimationName(const Ref<GameObject>& model) {
    AnimationScales scales;
    for (auto& skill : ActiveSkillsOn(model)) {
        // The first skill to name an animation decides its scale: of two with 1.2 and 0.8, the 1.2
        // stays. A skill passed over here adds no ray scales either.
        if (scales.Contains(skill->animationName)) continue;
        scales[skill->animationName] = skill->scaleTime;
        ScaleArcaneRay(scales, *skill);
    }
    return scales;
}

void Character3Skill8Swap::SwapToArcane() {
    entity->GetComponent<MovementComponent>()->ChangeMovementConfigDataTo(arcane->Get<SimpleMovementConfigData>());
    SwitchTo(arcane, {0, 90, 0});
    // After SwitchTo, so that the entity already has the form when it is edged and dyed.
    if (entity->Tag() != BattleUtils::MAIN_CHARACTER_TAG) MarkForm();
    // SwitchTo has tied the form to the entity, and the old model must no longer lead there.
    // SwapToOriginal ties it again.
    original->Get<EntityReference>()->Attach(nullptr);
    HideModelEffects();
    animation->SwitchTo(arcane->GetBelow<ClipPlayer>(true), scaleTimeByAnimationName);
    if (auto sounds = entity->GetComponent<SoundEffectsPlayerComponent>())
        sounds->player->ChangeConfigTo(arcane->Get<SoundEffectFollowCharacterState>());
    input->ReleaseAllInput();
    isSwapped = true;
}

void Character3Skill8Swap::SwapToOriginal() {
    entity->GetComponent<MovementComponent>()->ReturnToOriginalMovementConfigData();
    SwitchTo(original, {});
    // For an entity with MAIN_CHARACTER_TAG nothing was marked, so the list is empty and this does
    // nothing.
    UnmarkForm();
    // front() of an empty list is undefined, hence the test before it.
    if (modelEffects && !modelEffects->fx.empty() && modelEffects->fx.front())
        modelEffects->fx.front()->SetActive(true);
    animation->GoBackToOriginalAnimation();
    if (auto sounds = entity->GetComponent<SoundEffectsPlayerComponent>()) sounds->player->ReturnToOriginalConfig();
    input->ReleaseAllInput();
    isSwapped = false;
}

void Character3Skill8Swap::SwitchTo(const Ref<GameObject>& model, const Vector3& rotation) const {
    move->SwitchToGameObject(model, entity->GetComponent<MovementComponent>());
    mediator->SwitchToGameObject(model, rotation);
    model->GetOrAdd<EntityReference>()->Attach(entity);
    auto caching = entity->GetComponent<CachingComponent>();
    // Comes before the HUD is given this same component as its target, so the HUD finds the new
    // model in it.
    caching->UpdateCharacterObjectCaching(model);
    entity->GetComponent<HUDMediatorComponent>()->ChangeTargetTo(caching);
}

// The form is lent: the player's own hero may have it next.
void Character3Skill8Swap::MarkForm() {
    for (auto& surface : arcane->AllBelow<Surface>(true)) {
        // Saved before the copy takes their place. The edge and the dye then fall on copies, not
        // on a material that others share.
        unmarked.emplace_back(surface, surface->materials);
        surface->SetMaterial(Material::CopyOf(surface->SharedMaterial()));
    }
    EdgeAsOtherPlayer(entity);
    if (BattleUtils::IsHelper(entity)) DyeAsHelper(entity);
}

void Character3Skill8Swap::UnmarkForm() {
    // The exchange empties the list, so a second call puts nothing back.
    for (auto& [surface, materials] : std::exchange(unmarked, {}))
        if (surface) surface->materials = materials;
}

void Character3Skill8Swap::HideModelEffects() const {
    if (!modelEffects) return;
    for (auto& effect : modelEffects->fx)
        if (effect) effect->SetActive(false);
}

}
