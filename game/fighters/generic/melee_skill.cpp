/*
 * Runs skills that strike through hitboxes, from the cast animation to the clearing of effects.
 * Launching creates the hitboxes of a frame and passes them through the subclass hooks. Hits then
 * become damage infos and impact effects. Effects played on the way are kept in a list, which
 * Interrupt and OnFinish both empty. A listener for the end of a fall is registered on
 * construction and removed by those same two methods.
 */
#include "game/fighters/generic/melee_skill.h"
#include "engine/core/guard.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/skills/core/melee_projectile.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/battle/skills/projectiles/impact_positions.h"
#include "game/battle/status/character_events.h"

namespace battle {

DefaultMeleeSkill::DefaultMeleeSkill(const Dependencies& dependencies)
    : DefaultSkill(dependencies), characterEvent(dependencies.characterEvent) {
    characterEvent->ListenToFallEnd({this, &DefaultMeleeSkill::OnFallEnd});
}

void DefaultMeleeSkill::OnCast(const Ref<Character>& caster) {
    DefaultSkill::OnCast(caster);
    PlayAnimation(caster);
}

void DefaultMeleeSkill::PlayAnimation(const Ref<Character>& caster) {
    Guard(LogLevel::Error, [&] { PlayCastAnimation(caster); });
}

// May be followed by OnFinish. The cleanup leaves empty lists behind, so the second pass finds no
// effects to end.
void DefaultMeleeSkill::Interrupt() {
    DefaultSkill::Interrupt();
    CleanVfxs();
    characterEvent->UnlistenToFallEnd({this, &DefaultMeleeSkill::OnFallEnd});
}

void DefaultMeleeSkill::OnFinish(const Ref<Character>&) {
    characterEvent->UnlistenToFallEnd({this, &DefaultMeleeSkill::OnFallEnd});
    CleanVfxs();
    ClearGizmosDrawRequests();
}

// ---- Hitboxes

Projectiles DefaultMeleeSkill::OnLaunchProjectiles(const Ref<EventFrame>& ef) {
    const MeleeDamage& damage = *ef->meleeDamage;
    Projectiles hitboxes;
    for (int i = 0; i < damage.projectileCount; ++i) {
        Ref<Projectile> hitbox = NewProjectile(ef);
        // A hitbox anchored in the world gets its fixed place before the hook and the
        // announcement, so both see it where it belongs.
        if (damage.GetSpawnAnchor() == CoordinateOrigin::WorldPosition)
            hitbox->SetTrajectory(Make<StandstillTrajectory>(damage.GetSpawnPosition()));
        OnProjectileCreated(hitbox);
        AnnounceProjectile(hitbox);
        hitboxes.push_back(hitbox);
        // Set after the hook, while custom trajectory parameters are handled last, with the facing
        // from when the first hitbox was made.
        if (damage.meleeStandstillAfterCreation) hitbox->SetTrajectory(Make<StandStillTrajectory>());
        SetProjectileCustomTrajectory(hitbox, damage.trajectoryParams,
                                      CharacterFacingDirectionAtTheTimeOfFirstProjectileCreation());
    }
    return hitboxes;
}

Ref<DamageInfo> DefaultMeleeSkill::ConstructDamageInfo(const Ref<EventFrame>& eventFrame, int hitTargetId,
                                                       const Ref<Projectile>& projectile) {
    auto hit = NewDamageInfo(eventFrame, hitTargetId, projectile);
    // The position recorded is the caster's, while the size is that of the hitbox.
    hit->collidedProjectilePosition = character->Position();
    hit->collidedProjectileSize = projectile->GetCollider()->Dimension();
    hit->playBeHitVfx = ShouldPlayBeHitVfx(eventFrame, projectile);
    return hit;
}

// The base class deals with the hits first. Impact effects follow, one for each impact point,
// unless the hitbox doesn't allow them. A projectile of another kind raises an error.
void DefaultMeleeSkill::OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) {
    DefaultSkill::OnProjectileHitTargets(projectile, hitTargets);
    auto hitbox = Cast<MeleeProjectile>(projectile);
    if (!hitbox) Raise(ErrorKind::InvalidCast, "A melee skill hits with hitboxes only");
    if (!hitbox->IsImpactVfxPlayable()) return;
    for (Vector3 point : ImpactPosition2(projectile, hitTargets)) hitbox->PlayImpactVfx(point);
}

// ---- Effects

std::vector<DefaultMeleeSkill::VfxToPlay> DefaultMeleeSkill::ListAllVfxToPlay(const Ref<EventFrame>& ef) {
    return {{0, ef->vfx->vfxPrefab}};
}

void DefaultMeleeSkill::PlayVfx(const Ref<EventFrame>& ef) {
    Guard(LogLevel::Error, [&] {
        for (const VfxToPlay& toPlay : ListAllVfxToPlay(ef)) PlaceVfx(ef, toPlay);
    });
}

// The effect enters the list before anything else is done with it, so cleanup will find it and
// PlayedVfx can return it inside the hook.
void DefaultMeleeSkill::PlaceVfx(const Ref<EventFrame>& ef, const VfxToPlay& toPlay) {
    const Vfx& vfx = *ef->vfx;
    auto effect = Make<LentEffect>(environment->ObtainSceneObject(toPlay.go));
    vfxs.push_back(effect);
    effect->object->SetPosition(OriginOfVfx(vfx, character, environment) + character->Mirrored(vfx.offset));
    // Effects are turned when the caster faces right. If Flip reports false, the first child is
    // mirrored instead.
    if (!character->FacesLeft() && !effect->Flip()) effect->MirrorFirstChild();
    if (vfx.coordinateOrigin == CoordinateOrigin::CasterPosition && vfx.followCasterPosition) {
        effect->PutOn(character->SceneObject());
        vfxsFollowCasterPosition.push_back(effect);
    }
    OnVfxPlayed(ef, toPlay.id, effect->object);
}

void DefaultMeleeSkill::OnUpdate(float) {
    for (const Ref<LentEffect>& effect : vfxsFollowCasterPosition)
        if (effect->IsShowing()) effect->object->SetPosition(character->Position());
}

void DefaultMeleeSkill::CleanVfxs() {
    // The list is emptied before the effects are ended, so none is ended twice through it.
    for (const Ref<LentEffect>& effect : std::exchange(vfxs, {})) effect->End();
    vfxsFollowCasterPosition.clear();
}

void DefaultMeleeSkill::OnFallEnd() {
    // Listening starts in the constructor, so a landing can be reported while there is no
    // character to place anything at.
    if (!character) return;
    using enum authored::ModifierType;
    constexpr auto landing = authored::TriggerType::OnFallEnd;
    for (auto& entry : skillConfig->FindAllModifierConfigOf(landing, PlayVfx)) PlayLandingVfx(*entry->playVfxConfig);
    for (auto& entry : skillConfig->FindAllModifierConfigOf(landing, SoundFx))
        PlaySound(entry->soundFxConfig->audioClipPath);
}

void DefaultMeleeSkill::PlayLandingVfx(const PlayVfxConfig& config) {
    Vector3 position = character->Position() + character->Mirrored(config.offset);
    if (config.playOnGround) position = BattleUtils::ClampPositionToGround(position);
    // This effect is not entered in vfxs, so CleanVfxs doesn't reach it.
    auto effect = Make<LentEffect>(environment->ObtainSceneObject(config.prefabPath));
    effect->object->SetPosition(position);
    if (!character->FacesLeft()) effect->Flip();
}

static const SkillClasses<DefaultMeleeSkill> classes;

}
