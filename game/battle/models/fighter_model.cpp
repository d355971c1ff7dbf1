/*
 * Answers questions about the model that an entity has in the scene, and changes how that model is
 * drawn. ModelOf leads from the entity to the model through the mediator component, while IsAlive
 * and IsBoss go back through the model's EntityReference. Looks are changed on surfaces and
 * materials, and a shift of the picture is kept in SmoothMotion, apart from the movement
 * component.
 */
#include "game/battle/models/fighter_model.h"
#include "engine/render/clips.h"
#include "engine/render/model.h"
#include "engine/render/smooth_motion.h"
#include "engine/scene/assets.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/models/draw_order.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"

namespace battle {

namespace {

// On an effect: keeps it as far from a model as it was, until that is taken off the field.
class GoesAlong : public Component {
    RECORD(GoesAlong, Component)
    void Follow(const Ref<GameObject>& whom) {
        model = whom;
        // The distance is taken once, here, so the effect must already stand at its place: one
        // that starts 2 above the model stays 2 above it.
        offset = gameObject->Position() - model->Position();
    }

protected:
    void OnFrame() override {
        // Checked before the position is used. The model is let go for good, so the effect stays
        // where it was last and doesn't jump along when the same model is activated again
        // elsewhere.
        if (model && !model->Active()) model = nullptr;
        if (model) gameObject->SetPosition(model->Position() + offset);
    }

private:
    Ref<GameObject> model;
    Vector3 offset;
};

}

const Ref<GameObject>& ModelOf(const Ref<Entity>& entity) {
    return entity->GetComponent<CharacterMediatorComponent>()->GetGameObject();
}

bool IsAlive(const Ref<GameObject>& model) {
    const auto reference = model ? model->Get<EntityReference>() : nullptr;
    const auto health = reference && reference->entity ? reference->entity->GetComponent<HealthComponent>() : nullptr;
    return health && health->IsAlive();
}

// Not simply the opposite of IsAlive: without a health component both answer false, so an entity
// that has no health doesn't count as fallen.
bool HasFallen(const Ref<Entity>& fighter) {
    const auto health = fighter ? fighter->GetComponent<HealthComponent>() : nullptr;
    return health && !health->IsAlive();
}

bool IsBoss(const Ref<GameObject>& model) {
    const auto reference = model->Get<EntityReference>();
    return reference && reference->entity && reference->entity->Tag() == BattleUtils::BOSS_TAG;
}

Ref<GameObject> FeetOf(const Ref<GameObject>& model) { return model->FindDeep("root_joint"); }

Ref<ClipPlayer> ClipsOf(const Ref<Entity>& fighter) {
    auto& model = ModelOf(fighter);
    return model ? model->GetBelow<ClipPlayer>() : nullptr;
}

void StandBehindHero(const Ref<Entity>& fighter) {
    if (auto motion = ModelOf(fighter)->GetBelow<SmoothMotion>()) motion->aside = {-0.2f, 0.24f, 0.015f};
}

Vector3 SeenAside(const Ref<GameObject>& model) {
    const auto motion = model->GetBelow<SmoothMotion>();
    // Without a SmoothMotion nothing shifts the picture, so the answer is no offset.
    return motion ? motion->aside : Vector3();
}

void PutOn(const Ref<GameObject>& model, const Ref<GameObject>& effect) {
    if (!effect) return;
    // An effect that already has a SmoothMotion keeps it and only gets a new bearer, so putting it
    // on again adds no second component.
    if (auto motion = model->GetBelow<SmoothMotion>()) effect->GetOrAdd<SmoothMotion>()->bearer = motion;
}

void GoAlong(const Ref<GameObject>& model, const Ref<GameObject>& effect) {
    if (!effect) return;
    PutOn(model, effect);
    effect->Add<GoesAlong>()->Follow(model);
}

void EdgeAsOtherPlayer(const Ref<Entity>& fighter) {
    auto look = Assets::Load<Material>("Materials/InGame/arena_enemy");
    // Only the two rim light values are taken from the template material; shader and draw order
    // stay the fighter's own, unlike in DyeAsHelper.
    for (auto& material : fighter->GetComponent<CachingComponent>()->GetMaterials(false)) {
        material->SetFloat("_rimlightscale", look->GetFloat("_rimlightscale"));
        material->SetColor("_rimlightcolor", look->GetColor("_rimlightcolor"));
    }
}

void DyeAsHelper(const Ref<Entity>& fighter) {
    auto look = Assets::Load<Material>("Materials/InGame/raid_companion");
    for (auto& surface : ModelOf(fighter)->AllBelow<Surface>(true)) {
        auto material = surface->OwnMaterial();
        // Shader and draw order are replaced as well as the values, on the surface's own material.
        material->shader = look->shader;
        material->drawOrder = look->drawOrder;
        material->SetFloat("_Grey", look->GetFloat("_Grey"));
        material->SetColor("_Color", look->GetColor("_Color"));
        material->SetFloat("_rimlightscale", look->GetFloat("_rimlightscale"));
        material->SetColor("_rimlightcolor", look->GetColor("_rimlightcolor"));
    }
}

void DrawBehindHelpers(const Ref<Entity>& fighter) {
    for (auto& surface : ModelOf(fighter)->AllBelow<Surface>(true))
        surface->drawOrder = std::min(surface->drawOrder, draw_order::ofRaidFoes);
}

void DrawBeforeHelpers(const Ref<Entity>& fighter) {
    for (auto& surface : ModelOf(fighter)->AllBelow<Surface>(true))
        surface->drawOrder = std::max(surface->drawOrder, 0);
}

void Face(const Ref<Entity>& fighter, Direction direction) {
    fighter->GetComponent<MovementComponent>()->UpdateDirection(direction);
    fighter->GetComponent<CharacterMediatorComponent>()->UpdateDirection(direction);
}

}
