/*
 * Small components that sit on effect objects and clear, turn, hide or destroy them as they are
 * shown, plus the loader of the death timing. They share no state. The trails are looked up once
 * at creation, while the health component is sought from frame to frame until it is found, then
 * kept.
 */
#include "game/battle/effects/effect_helpers.h"
#include "engine/render/trail.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/movement/character_mediator.h"

namespace battle {

static Registered<TrailRendererPooling, LockRotation, DestroyOnDeath, RendererTrackerForVfx, CharacterDeathEffectEditor>
    helpers;
static Registered<Character1Skill7StartupSwordVfxTag, Character1Skill7ImpactSwordVfxTag,
                  Character1Skill8HeroShadowVfxTag, Character1Skill8DashImpactVfxTag, Character2Skill8GhostVfxTag,
                  Character3Skill8ArcanePrefabTag, Character3Skill8TransformBackToNormalVfxTag,
                  Monster75002Skill1VfxTag, Monster75002Skill1VfxSoulTag, Monster75005Skill2VfxTag>
    tags;

// Trails added below the object after this moment are not cleared, since the list is not built
// again; OnEnable skips any that have gone since.
void TrailRendererPooling::OnCreate() { trailRenderers = gameObject->AllBelow<Trail>(true); }

void TrailRendererPooling::OnEnable() {
    for (auto& trail : trailRenderers)
        if (trail) trail->Clear();
}

// Only the locked axes count, and the correction is put in front of the current rotation. With
// lockY alone, a first yaw of 90 and a present one of 120 give a turn of -30 about y.
void LockRotation::OnFrame() {
    Vector3 off = originalRot - gameObject->EulerAngles();
    Vector3 turn{lockX ? off.x : 0, lockY ? off.y : 0, lockZ ? off.z : 0};
    if (turn != Vector3()) gameObject->SetRotation(Quaternion::Euler(turn) * gameObject->Rotation());
}

void DestroyOnDeath::OnFrame() {
    if (checkEveryXFrame == 0) return;
    // At 15 the health is looked at on the 15th, 30th and 45th frame. The return above also keeps
    // a 0 from becoming a division by zero here.
    counter = (counter + 1) % checkEveryXFrame;
    if (counter != 0) return;
    if (!hc) FindHealth();
    if (!hc || hc->IsAlive()) return;
    Log("Destroy");
    gameObject->Destroy();
}

void DestroyOnDeath::FindHealth() {
    auto reference = GetAbove<EntityReference>();
    if (!reference || !reference->entity) return;
    hc = reference->entity->GetComponent<HealthComponent>();
    Log("obtain hc");
}

void RendererTrackerForVfx::OnFrame() {
    if (TargetRenderer && vfxContainer) vfxContainer->SetActive(TargetRenderer->Enabled());
}

Ref<CharacterDeathEffectEditor> CharacterDeathEffectEditor::Load() {
    return Assets::Load<GameObject>("Config/Prefabs/CharacterDeathEffectEditor")->Get<CharacterDeathEffectEditor>();
}

void Character3Skill8ArcanePrefabTag::OnDestroy() { Log("The arcane form {} is destroyed", gameObject->name); }

}
