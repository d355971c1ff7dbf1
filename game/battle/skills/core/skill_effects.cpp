#include "game/battle/skills/core/skill_effects.h"
#include "engine/render/smooth_motion.h"
#include "engine/scene/assets.h"
#include "game/battle/battle_utils.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/gizmos.h"
#include "game/battle/effects/particle_rotation.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/skills/core/skill_utils.h"

namespace battle {

LentEffect::LentEffect(Ref<GameObject> lent) : object(std::move(lent)), child(object->Child(0)) {
    ownAngles = object->LocalEulerAngles();
    ownScale = object->LocalScale();
    hasOwnMotion = bool(object->Get<SmoothMotion>());
    if (child) {
        childPosition = child->LocalPosition();
        childAngles = child->LocalEulerAngles();
        childScale = child->LocalScale();
    }
    if (auto item = object->Get<EffectGameObjectItem>()) item->SetUndoAction({this, &LentEffect::Undo});
}

Ref<LentEffect> LentEffect::Of(Environment& environment, const std::string& path, Vector3 place) {
    auto asset = Assets::Load<GameObject>(path);
    if (!asset) Raise(ErrorKind::NullReference, "there is no effect " + path);
    auto effect = Make<LentEffect>(environment.ObtainSceneObject(path, asset));
    effect->object->SetPosition(place);
    return effect;
}

void LentEffect::AttachTo(const Ref<GameObject>& holder) {
    if (!std::exchange(isAttached, true)) home = object->Parent();
    object->SetParent(holder, false);
    object->SetLocalPosition({});
}

void LentEffect::PutOn(const Ref<GameObject>& model) { battle::PutOn(model, object); }

void LentEffect::Detach() {
    if (std::exchange(isAttached, false)) object->SetParent(home, false);
}

bool LentEffect::Flip() {
    auto rotation = object->Get<ParticleRotation>();
    if (!rotation) return false;
    rotation->Flip();
    isFlipped = true;
    if (child) child->SetLocalPosition(childPosition);
    return true;
}

void LentEffect::MirrorFirstChild() {
    if (child) child->SetLocalPosition({-childPosition.x, childPosition.y, childPosition.z});
}

void LentEffect::End() {
    if (!IsShowing()) return;
    Detach();
    if (auto recycler = object->GetBelow<ParticleAutoReturnToPool>(true)) recycler->OnExit();
    isReturned = true;
}

void LentEffect::Undo() {
    isReturned = true;
    if (std::exchange(isFlipped, false)) object->Get<ParticleRotation>()->ResetFlip();
    Detach();
    if (auto motion = object->Get<SmoothMotion>(); motion && !hasOwnMotion) motion->Remove();
    object->SetLocalEulerAngles(ownAngles);
    object->SetLocalScale(ownScale);
    if (Ref<GameObject> changed = std::exchange(child, nullptr)) {
        changed->SetLocalPosition(childPosition);
        changed->SetLocalEulerAngles(childAngles);
        changed->SetLocalScale(childScale);
    }
}

void RotateEffectAlong(const Ref<GameObject>& effect, Vector2 velocity) {
    auto rotation = effect->Get<ParticleRotation>();
    if (!rotation) return;
    rotation->Rotate(velocity);
    if (auto item = effect->Get<EffectGameObjectItem>())
        item->SetUndoAction({rotation, &ParticleRotation::ResetAllFlips});
}

Vector3 OriginOfVfx(const Vfx& vfx, const Ref<Character>& caster, const Ref<Environment>& environment) {
    switch (vfx.coordinateOrigin) {
        case CoordinateOrigin::CasterPosition:
            return vfx.ignoreCasterPositionOnYAxis ? BattleUtils::ClampPositionToGround(caster->Position())
                                                   : caster->Position();
        case CoordinateOrigin::MapCenterPosition: return SkillUtils::GetMapCenterPosition(environment);
        default: return {};
    }
}

void HitboxGizmos::Add(const Ref<Projectile>& hitbox, const Ref<GizmoDrawRequest>& request) {
    shown.push_back({hitbox, request});
}

void HitboxGizmos::FollowHitboxes() {
    for (auto& [hitbox, request] : shown) request->shape->SetPos(hitbox->Position());
}

void HitboxGizmos::Clear() {
    for (auto& entry : shown) entry.request->duration = 0;
    shown.clear();
}

}
