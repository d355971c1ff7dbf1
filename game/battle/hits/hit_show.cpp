/*
 * Turns the outcome of a hit, reckoned beforehand, into effects, sounds and text, without changing
 * anyone's health. PlayHitEffects picks one branch by the flags of the result and from there
 * places an effect at the target, plays sounds, or both. ShowCombatText carries the same result to
 * the target's HUDMediatorComponent, and ShakeForCrit needs no hit, just the battle's camera. What
 * lasts from one hit to the next is kept in the target's SoundEffectFollowCharacterState: the
 * times that hold back repeated cries and healing sounds.
 */
#include "game/app/localization.h"
#include "engine/core/guard.h"
#include "game/app/service.h"
#include "game/battle/battle_utils.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/camera/camera_controls.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/sound_effects_player.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/hits/hit_steps.h"
#include "game/battle/hud/hud_mediator.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/ui_services/sound_manager.h"

namespace battle {

namespace {

using ui_services::SoundGroup;
using ui_services::UISfx;

// Without a SoundManager the request is dropped quietly, so callers needn't check for one.
void PlaySound(const std::string& path, bool unlessItPlays = false, SoundGroup group = SoundGroup::FX) {
    const auto& sounds = app::Service::Get<ui_services::SoundManager>();
    if (sounds) sounds->PlayGameSfx(group, path, {.checkInterrupt = unlessItPlays});
}

void PlaySound(UISfx sound, bool unlessItPlays = false) {
    PlaySound(Assets::Settings<ui_services::SoundConfig>()->GetUISfxPath(sound), unlessItPlays);
}

const std::string& PathOf(EffectPathIndex effect) { return HackToolsForEffector::Get()->GetEffectPath(effect); }

// The angle and the faintness are worked out here and captured by value, so the callback doesn't
// need the hit, which it could outlive. A caster whose FacingOf is 1 leaves the effect at 0
// degrees; with -1 it turns by angleWhenLeft, which is 180 for sparks and shields and 90 for
// averted blows.
Ref<GameObject> SpawnAtTarget(const DamageInfo& hit, const std::string& path, float offsetX, float angleWhenLeft) {
    Vector3 place = hit.target->GetComponent<CachingComponent>()->GetBodyPosition() + Vector3(offsetX, 0);
    float angle = FacingOf(hit.caster) > 0 ? 0 : angleWhenLeft;
    bool isFaint = BattleUtils::IsHelper(hit.caster);
    return SpawnEffect(path, place, [=](bool success, const Ref<GameObject>& effect) {
        if (!success) return;
        effect->SetLocalEulerAngles({0, 0, angle});
        if (isFaint) ShowFaint(effect);
    });
}

// A hit that takes no health makes no spark. The path may be empty too, as a preferred entry is
// passed on by SparkOf without a check.
void SpawnSpark(const DamageInfo& hit, const std::string& path) {
    if (hit.GetFinalHealthChange() <= 0 || path.empty()) return;
    PutOn(ModelOf(hit.target), SpawnAtTarget(hit, path, hit.beHitVfxOffsetOnXAxis, 180));
}

// The target's shield goes along with him, while sparks stay where he was struck.
void ShowBlock(const DamageInfo& hit) {
    if (hit.GetFinalHealthChange() <= 0) return;
    GoAlong(ModelOf(hit.target),
            SpawnAtTarget(hit, PathOf(EffectPathIndex::DamageBlock), hit.beHitVfxOffsetOnXAxis, 180));
}

// The first preferred entry for the target's group wins, and later ones for that group are
// ignored. Without one, the group decides between the allies' effect and the monsters'. The result
// is a reference, possibly into the hit itself, so it mustn't be kept longer than the hit.
const std::string& SparkOf(const DamageInfo& hit) {
    const std::string& group = hit.target->Group();
    for (const auto& preferred : hit.preferredVfxInfos)
        if (preferred.group == group) return preferred.path;
    bool ally = group == BattleUtils::ALLIANCE_GROUP;
    return PathOf(ally ? EffectPathIndex::BeingHitPath : EffectPathIndex::BeingHitMonsterPath);
}

// The sound is played outside the guarded part, so it is heard even where no effect is configured.
void ShowAverted(const DamageInfo& hit, EffectPathIndex effect, UISfx sound) {
    Guard(LogLevel::Error, [&] {
        const std::string& path = PathOf(effect);
        if (path.empty()) LogWarning("Fx for behit_immune hasnt been configured");
        else GoAlong(ModelOf(hit.target), SpawnAtTarget(hit, path, 0, 90));
    });
    PlaySound(sound);
}

// Decides whether a cry may be heard and, if so, sets the pause before the next. Repeated cries
// grow rarer: supposing firstPause is 1, growth 2 and longestPause 8, the pauses under steady
// light blows are 1, 2, 4, 8 and 8 seconds. A refused cry changes nothing, so it doesn't put off
// the next one.
bool MayCry(SoundEffectFollowCharacterState& voice, bool isHeavy) {
    const auto& tuning = Assets::Settings<ui_services::SoundConfig>()->cries;
    const float silence = Time::Now() - voice.criedAt;
    if (silence < (isHeavy ? tuning.firstPause : voice.cryPause)) return false;
    // Zero times growth stays zero, which the clamp lifts to firstPause: a heavy blow or a long
    // enough quiet starts the series afresh. The clamp needs firstPause to be no greater than
    // longestPause.
    if (isHeavy || silence > voice.cryPause + tuning.recovery) voice.cryPause = 0;
    voice.cryPause = std::clamp(voice.cryPause * tuning.growth, tuning.firstPause, tuning.longestPause);
    voice.criedAt = Time::Now();
    return true;
}

// The blow is measured against full health, not against what is left. If heavyBlow were 0.1, a
// target with 500 health would cry out heavily from 50 upwards.
bool IsHeavy(const DamageInfo& hit) {
    const float share = Assets::Settings<ui_services::SoundConfig>()->cries.heavyBlow;
    return hit.GetFinalHealthChange() >= share * hit.target->GetComponent<HealthComponent>()->MaxHpForDisplay();
}

void PlayCry(const DamageInfo& hit) {
    Guard(LogLevel::Error, [&] {
        BattleUtils::RandomHit(1);  // recorded battles count on this draw
        auto voice = ModelOf(hit.target)->Get<SoundEffectFollowCharacterState>();
        if (!voice) return;
        auto cries = voice->FindSoundEffectConfigs("BeHit");
        // Drawn before the pause is checked, so that a cry held back uses up the same random draws
        // as one that is heard.
        const int drawn = BattleUtils::RandomRangeInteger(0, int(cries.size()));
        if (cries.empty() || !MayCry(*voice, IsHeavy(hit))) return;
        PlaySound(SoundEffectFollowCharacterState::Choose(cries, drawn), false, voice->group);
    });
}

// The sound of what the target is made of. Poison and fire don't strike it, and a helper's blow is too light.
void PlayMaterial(const DamageInfo& hit) {
    const bool isStruck = hit.collidedProjectileSize.x > 0;
    if (!isStruck || BattleUtils::IsHelper(hit.caster)) return;
    const SoundGroup group = BattleUtils::IsHelper(hit.target) ? SoundGroup::COMPANION : SoundGroup::IMPACT;
    // No single sound is chosen here, as it is for cries: each "Struck" entry is played.
    if (auto voice = ModelOf(hit.target)->Get<SoundEffectFollowCharacterState>())
        for (auto& knock : voice->FindSoundEffectConfigs("Struck")) PlaySound(knock.soundClipPath, false, group);
}

// When a fighter recovers all the time, or by each of his blows, only the beginning is heard.
void PlayHealing(const Ref<Entity>& target) {
    constexpr float pause = 3;
    if (auto voice = ModelOf(target)->Get<SoundEffectFollowCharacterState>()) {
        // The time is pushed on even when the sound is withheld, so steady healing stays silent.
        // Healing at 0, 2 and 4 seconds moves the end to 3, 5 and 7, and is heard just at 0;
        // healing at 8 is heard again.
        const bool goesOn = Time::Now() < voice->healingUntil;
        voice->healingUntil = Time::Now() + pause;
        if (goesOn) return;
    }
    PlaySound(UISfx::HP_RECOVERY, true);
}

}

// The order of the branches settles hits that carry several flags: one that heals and is also
// marked as blocked gets the healing sound and no shield. Only the last branch, a plain blow,
// leads to sparks, material and cry.
void PlayHitEffects(const DamageInfo& hit) {
    const DamageCalculateResult& result = hit.result;
    if (hit.isWindbox) return;
    if (result.isHealer) {
        PlayHealing(hit.target);
    } else if (result.isImmune) {
        ShowAverted(hit, EffectPathIndex::BeHitImmune, UISfx::BEHIT_IMMUNE);
    } else if (result.isDodge) {
        ShowAverted(hit, EffectPathIndex::Dodge, UISfx::DODGE);
    } else if (result.isBlock) {
        ShowBlock(hit);
        PlaySound(UISfx::DAMAGE_BLOCKED);
    } else {
        if (hit.playBeHitVfx) SpawnSpark(hit, SparkOf(hit));
        PlayMaterial(hit);
        PlayCry(hit);
    }
}

// For immunity, dodge and miss, in this order, a word is shown and the health bar isn't told
// anything. In the other cases the bar is updated, even if withNumber is false.
void ShowCombatText(const DamageInfo& hit, bool withNumber) {
    using app::LocalizationText;
    const DamageCalculateResult& result = hit.result;
    auto hud = hit.target->GetComponent<HUDMediatorComponent>();
    if (!hud) return;
    if (result.isImmune) return hud->ShowEffectText(LocalizationText::IMMUNE, HUDTextType::IMMUNE);
    if (result.isDodge)
        return hud->ShowEffectText(LocalizationText::GetString("INGAME_STATUS_DODGE"), HUDTextType::DODGE);
    if (result.isMiss) return hud->ShowEffectText(LocalizationText::GetString("INGAME_STATUS_MISS"), HUDTextType::MISS);

    auto health = hit.target->GetComponent<HealthComponent>();
    // Current health is read at this moment, so the bar shows the effect of the hit only if the
    // damage has been applied before.
    hud->ChangeHp({.damageType = hit.damageType,
                   .healthChangeAmount = result.damage,
                   .curHp = health->CurHealth(),
                   .maxHp = health->MaxHpForDisplay(),
                   .isCritical = result.isCrit,
                   .isHealer = result.isHealer,
                   .isIgnoreDef = hit.isIgnoreDef,
                   .isBlock = result.isBlock,
                   .displayText = withNumber,
                   .isByHelper = BattleUtils::IsHelper(hit.caster),
                   .beHitVfxOffsetOnXAxis = hit.beHitVfxOffsetOnXAxis});
}

void ShakeForCrit() {
    const ShakeCameraData* shake = ShakeCameraConfig::Get()->GetConfig(ShakeCameraConfigId::Critical);
    auto camera = CameraComponent::OfBattle();
    if (shake && camera) camera->AddControl(Make<ShakeCameraControl>(CameraAccessLevel::Manual, *shake));
}

}
