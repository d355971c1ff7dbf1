/*
 * Shows on a fighter's model that an action is coming or under way. A warning effect appears after
 * a delay, follows the fighter and is removed when its time is up, while the rim light swaps a
 * colour and pulses a scale on the skin's materials. The rim light depends on its order of calls:
 * Prepare finds the skin and remembers the original values, Start lights it, and Stop puts those
 * values back.
 */
#include "game/battle/ai/action_effects.h"
#include "engine/scene/assets.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"

namespace battle {

namespace {

constexpr std::string_view rimColor = "_rimlightcolor", rimScale = "_rimlightscale";
const Registered<TweenMaterialFloat> tween;

// A skin without a shared material counts as none, which lets RimLight::Prepare read from that
// material without a test.
Ref<Renderer> SkinOf(const Ref<GameObject>& model) {
    auto skin = CharacterObjectCaching::Of(model)->GetRenderer();
    return skin && skin->SharedMaterial() ? skin : nullptr;
}

// Slots without a shared material are passed over. The change goes to the renderer's own material,
// not to the shared one.
void ChangeMaterials(const Ref<Renderer>& skin, FunctionRef<void(Material&)> change) {
    if (!skin) return;
    for (int slot = 0; slot < int(skin->materials.size()); ++slot)
        if (skin->SharedMaterial(slot)) change(*skin->OwnMaterial(slot));
}

}

FollowingEffect::FollowingEffect(std::string_view path) : effectTemplate(Assets::Load<GameObject>(path)) {}

void FollowingEffect::Spawn() {
    // An effect left from an earlier run goes first, so that no more than one follows the fighter.
    Destroy();
    if (effectTemplate) effectObj = Copy(effectTemplate);
}

// False tells the caller to leave effectObj alone, as there is none or it is inactive.
bool FollowingEffect::MoveTo(const AIBody& body) const {
    if (!effectObj || !effectObj->Active()) return false;
    effectObj->SetPosition(body.Position());
    PutOn(body.Mediator().GetGameObject(), effectObj);
    return true;
}

void FollowingEffect::Destroy() {
    if (effectObj) effectObj->Destroy();
}

// ---- Warnings

ActionWarningEffectController::ActionWarningEffectController(AIBody body, const ActionWarningEffect& config)
    : body(std::move(body)), delaySpawn(config.delaySpawn), lifeTime(config.lifeTime), effect(config.effectPath) {}

void ActionWarningEffectController::Awake() {
    countSpawnFx = 0;
    spawnEffect = true;
}

// With a delay of 0.5, a lifetime of 1 and steps of 0.25, the effect spawns in the second call.
// That call already takes 0.25 off its life, so it goes in the fifth. A lifetime of 0 starts no
// countdown, and then nothing here removes it.
void ActionWarningEffectController::Update(float deltaTime) {
    if (spawnEffect) countSpawnFx += deltaTime;
    if (spawnEffect && countSpawnFx >= delaySpawn) {
        effect.Spawn();
        spawnEffect = false;
        countRemoveFx = lifeTime;
    }
    if (countRemoveFx > 0) {
        countRemoveFx -= deltaTime;
        if (countRemoveFx <= 0) effect.Destroy();
    }
    if (effect.MoveTo(body))
        effect.effectObj->SetLocalEulerAngles({0, body.Facing() == Direction::Right ? 0.0f : 180.0f, 0});
}

// ---- The rim light

Ref<TweenMaterialFloat> TweenMaterialFloat::Begin(const Ref<GameObject>& object, std::string_view property,
                                                  float duration, float from, float to) {
    // One tween per object is used again, so a second Begin replaces the settings of the first.
    auto begun = object->GetOrAdd<TweenMaterialFloat>();
    begun->duration = duration;
    begun->property = property;
    begun->from = from;
    begun->to = to;
    begun->Restart();
    // With no time to run in, it goes to its end at once and is switched off.
    if (duration <= 0) {
        begun->OnTween(1, true);
        begun->SetEnabled(false);
    }
    return begun;
}

void TweenMaterialFloat::OnCreate() { skin = SkinOf(gameObject); }

void TweenMaterialFloat::SetValue(float now) {
    value = now;
    ChangeMaterials(skin, [&](Material& material) { material.SetFloat(property, value); });
}

void RimLight::Prepare() {
    if (!color.useEffect && !pulse.useEffect) return;
    const Ref<GameObject>& model = body.Mediator().GetGameObject();
    skin = SkinOf(model);
    if (!skin) return;
    // Read on the first run only and then kept, because Stop restores these values after every
    // run.
    if (isInitMaterial) {
        cacheColor = skin->SharedMaterial()->GetColor(rimColor);
        cacheValue = skin->SharedMaterial()->GetFloat(rimScale);
        isInitMaterial = false;
    }
    if (!pulse.useEffect) return;
    floatTween = TweenMaterialFloat::Begin(model, rimScale, pulse.duration, cacheValue, pulse.to);
    floatTween->curve = pulse.animationCurve;
    floatTween->style = TweenStyle::PingPong;
    // Begin has already set it going; it is held here until Start, so the pulse waits for the
    // execution.
    floatTween->SetEnabled(false);
}

void RimLight::Start() {
    if (color.useEffect) ChangeMaterials(skin, [&](Material& material) { material.SetColor(rimColor, color.to); });
    if (floatTween) floatTween->Restart();
}

// Does no harm without a skin or a pulse: ChangeMaterials ignores a missing skin, and the tween is
// tested. The scale is written back because a pulse can be stopped anywhere between its two ends.
void RimLight::Stop() {
    if (color.useEffect) ChangeMaterials(skin, [&](Material& material) { material.SetColor(rimColor, cacheColor); });
    if (!floatTween) return;
    floatTween->SetValue(cacheValue);
    floatTween->SetEnabled(false);
}

}
