/*
 * Hangs effects on a caster's bones, swaps the materials of one of his parts and turns his
 * collider off, each for a limited time counted in Update. The effects come from a pool, so the
 * follower on each one names its present user, and an action takes back only those that still name
 * it. Flipped scale and rotation are cleared on the way out, so that they do not pass to the next
 * user.
 */
#include "game/battle/skills/actions/body.h"
#include "engine/render/render.h"
#include "engine/scene/physics.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/particle_rotation.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/environment.h"

namespace battle {

namespace {

const Registered<NativeBoneFollower> followers;

// Searches depth first and skips inactive children with all they hold, so a bone of a hidden part
// is not found. The root itself may be inactive.
Ref<GameObject> FindActive(const Ref<GameObject>& object, std::string_view name) {
    if (object->name == name) return object;
    for (const Ref<GameObject>& child : object->Children())
        if (child->ActiveSelf())
            if (Ref<GameObject> found = FindActive(child, name)) return found;
    return nullptr;
}

// Only effects that ask for it are flipped by their follower.
Ref<ParticleRotation> FlipOf(const Ref<GameObject>& vfx) {
    auto rotation = vfx->Get<ParticleRotation>();
    return rotation && rotation->mode == FLIP_MODE::NATIVE_BONE_FOLLOWER ? rotation : nullptr;
}

void Unflip(NativeBoneFollower& follower) {
    follower.RotationOffset = {};
    follower.SetScale({1, 1, 1});
}

}

bool NativeBoneFollower::UpdateValues(std::string_view boneName, const Ref<GameObject>& root) {
    if (boneName.empty()) Raise(ErrorKind::NullArgument, "Bone name is null or empty");
    if (!root) Raise(ErrorKind::NullArgument, "Root is null");
    // A failed search leaves the former bone in place.
    Ref<GameObject> found = FindActive(root, boneName);
    if (found) bone = found;
    return bool(found);
}

// Clearing the user gives up the claim that TakeOffBones checks.
void NativeBoneFollower::Disable() {
    bone = nullptr;
    user = nullptr;
}

void NativeBoneFollower::OnLateFrame() {
    if (!bone) return;
    gameObject->SetPosition(bone->Position());
    gameObject->SetRotation(bone->Rotation());
    // The rotation is taken anew from the bone each time, so the offset does not add up.
    if (RotationOffset != Vector3()) gameObject->SetEulerAngles(gameObject->EulerAngles() + RotationOffset);
}

}

namespace battle::actions {

// ---- VfxFollowBone

VfxFollowBone::VfxFollowBone(const Ref<EventFrame>& eventFrame, Ref<Environment> world, const Ref<Character>& caster)
    : environment(std::move(world)), timeToLiveInSeconds(eventFrame->vfxFollowBone->timeToLiveInSeconds) {
    for (const std::string& boneName : eventFrame->vfxFollowBone->boneNames) {
        Ref<GameObject> vfx = environment->ObtainSceneObject(eventFrame->vfxFollowBone->prefab);
        if (PutOnBone(vfx, boneName, caster)) vfxs.push_back(vfx);
        else ReturnVfxToPool(vfx);
    }
}

bool VfxFollowBone::PutOnBone(const Ref<GameObject>& vfx, const std::string& boneName, const Ref<Character>& caster) {
    auto follower = vfx->GetOrAdd<NativeBoneFollower>();
    if (!follower->UpdateValues(boneName, caster->SceneObject())) return false;
    follower->user = this;
    auto flip = FlipOf(vfx);
    if (flip && caster->FacingDirection() == 1) {
        follower->RotationOffset = flip->axisRotation;
        follower->SetScale(flip->axisFlip);
    } else if (flip) {
        // A pooled effect may still carry the flip of an earlier use.
        Unflip(*follower);
    }
    return true;
}

void VfxFollowBone::Update(float dt) {
    if (IsFinish()) return;
    elapsed += dt;
    // Only the step that crosses the limit gets past here: with 0.5 seconds to live and steps of
    // 0.2 it is the third, at 0.6.
    if (!IsFinish()) return;
    for (const Ref<GameObject>& vfx : TakeOffBones()) environment->RecycleVfx(vfx);
}

void VfxFollowBone::Interrupt() {
    for (const Ref<GameObject>& vfx : TakeOffBones()) ReturnVfxToPool(vfx);
}

// Leaves out an effect that has gone back to its pool by itself: it may serve someone else by now.
std::vector<Ref<GameObject>> VfxFollowBone::TakeOffBones() {
    std::vector<Ref<GameObject>> own;
    // Empties the list first, so a later Interrupt finds nothing to return twice.
    for (const Ref<GameObject>& vfx : std::exchange(vfxs, {})) {
        auto follower = vfx ? vfx->Get<NativeBoneFollower>() : nullptr;
        if (!follower || follower->user.Raw() != this) continue;
        if (FlipOf(vfx)) Unflip(*follower);
        follower->Disable();
        own.push_back(vfx);
    }
    return own;
}

void VfxFollowBone::ReturnVfxToPool(const Ref<GameObject>& instance) {
    if (auto autoReturn = instance->Get<ParticleAutoReturnToPool>()) autoReturn->OnExit();
}

// ---- Material

void Material::Update(float dt) {
    if (isFinish) return;
    if (Ref<Renderer> renderer = elapsed == 0 ? FindRenderer() : nullptr) {
        // Keeps a copy of the list before every slot is overwritten. Without a renderer the copy
        // stays unset, and nothing is put back later.
        materials = renderer->materials;
        std::ranges::fill(renderer->materials, swap->material);
    }
    elapsed += dt;
    if (elapsed < swap->endFrame / authoredFramesPerSecond) return;
    // Looks the child up again, since the model may have changed meanwhile.
    if (Ref<Renderer> renderer = materials ? FindRenderer() : nullptr) renderer->materials = *materials;
    isFinish = true;
}

Ref<Renderer> Material::FindRenderer() const {
    Ref<GameObject> child = caster->SceneObject()->Find(swap->objectName);
    return child ? child->Get<Renderer>() : nullptr;
}

// ---- DisableCollider

void DisableCollider::Update(float dt) {
    if (isFinish) return;
    if (!turnedOff) TurnOff();  // also when what protected him before has ended only now
    elapsed += dt;
    if (elapsed >= endFrame) LetGo();
}

// Switches on the very collider it switched off, not that of a model he may have taken on since,
// and does so once at most.
void DisableCollider::LetGo() {
    isFinish = true;
    if (auto collider = std::exchange(turnedOff, nullptr)) collider->SetEnabled(true);
}

void DisableCollider::TurnOff() {
    auto collider = caster->SceneObject()->Get<engine::Collider>();
    // A collider that something else has turned off is not recorded, so LetGo will not switch it
    // on too early.
    if (!collider->Enabled()) return;
    collider->SetEnabled(false);
    turnedOff = collider;
}

}
