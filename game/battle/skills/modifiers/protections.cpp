#include "game/battle/skills/modifiers/protections.h"
#include "game/battle/effects/afterimages.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/core/buffs.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/skill.h"
#include "game/battle/status/character_events.h"
#include "game/battle/terms/effect_path_index.h"
#include "game/battle/world/entity_world.h"

namespace battle {

using Fx = EffectPathIndex;

// ---- Immunities

ImmuneModifier::ImmuneModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Immune, info.duration, true, info.isLifeCycleDependOnParentSkill}, target),
      info(info) {}

void ImmuneModifier::OnAttach(const Ref<Character>&) {
    if (info.playLoopVfx) ShowLoop(Fx::ImmuneLoop, BodyPlace::Feet);
    if (!info.playFlashVfx) return;
    immuneFlashPeriod = caching->cache->SetImmuneFlash();
}

void ImmuneModifier::Update(float dt) {
    TimedModifier::Update(dt);
    if (immuneFlashPeriod <= 0) return;
    immuneFlashElapsed += dt;
    if (immuneFlashElapsed < immuneFlashPeriod) return;
    immuneFlashElapsed = 0;
    caching->cache->SetImmuneFlash();
}

void ImmuneModifier::End(const Ref<Character>& character) {
    TimedModifier::End(character);
    if (immuneFlashPeriod > 0) caching->ForceFinishFlash();
}

CcImmuneModifier::CcImmuneModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::CcImmune, info.duration, true, info.isLifeCycleDependOnParentSkill}, target),
      info(info) {}

void CcImmuneModifier::OnAttach(const Ref<Character>& character) {
    if (info.isPurification) character->InterruptOngoingDebuffModifiers();
    if (info.enableVfx) ShowTimed({Fx::CcImmuneStartup, Fx::CcImmune});
}

VanishModifier::VanishModifier(const Info& info) : TimedModifier({ModifierType::Vanish, info.duration}), info(info) {}

void VanishModifier::OnAttach(const Ref<Character>& character) { character->TurnVisibility(false); }

void VanishModifier::OnDetach(const Ref<Character>& character) { character->TurnVisibility(true); }

// ---- Bound to a skill

void DisableJumpModifier::OnAttach(const Ref<Character>& character) { character->AddJumpPreventionModifier(this); }

void DisableJumpModifier::End(const Ref<Character>& character) { character->RemoveJumpPreventionModifier(this); }

DarkArcaneModifier::DarkArcaneModifier(const Info& info)
    : TimedModifier({ModifierType::DarkArcane, info.duration, true, info.isLifeCycleDependOnParentSkill}), info(info) {}

void DarkArcaneModifier::OnCreateAsBuffFromSkill(const Ref<Skill>& skill) { parentSkill = skill; }

void DarkArcaneModifier::OnCharacterDeath(const Ref<Character>&) {
    if (parentSkill) parentSkill->IncreaseDurationBy(info.skillDurationExtensionPerKill);
}

// ---- Shields

DamageBlockModifier::DamageBlockModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::DamageBlock, info.duration, true}, target), info(info) {}

void DamageBlockModifier::OnAttach(const Ref<Character>&) { ShowLoop(Fx::DamageBlock, BodyPlace::Head); }

bool DamageBlockModifier::IsModifierFinish() const {
    return TimedModifier::IsModifierFinish() || hitCount >= info.blockCount;
}

MagicDamageBlockModifier::MagicDamageBlockModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::MagicDamageBlock, info.duration, info.bonus >= 0}, target), info(info) {}

void MagicDamageBlockModifier::OnAttach(const Ref<Character>&) {
    Lend(Stat::MagicDamageBarrier, info.bonus);
    ShowTimed({IsBuff() ? Fx::MagicDamageBlockUp : Fx::MagicDamageBlockDown});
}

DodgeModifier::DodgeModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Dodge, info.duration, info.bonus >= 0 && info.rawBonus >= 0}, target), info(info) {
    dodgeShadow = DodgeShadow::Of(mediator->GetGameObject());
}

void DodgeModifier::OnAttach(const Ref<Character>&) {
    Lend(Stat::DodgeChance, Read(Stat::DodgeChance) * info.bonus + info.rawBonus);
    if (dodgeShadow) dodgeShadow->Activate();
}

void DodgeModifier::End(const Ref<Character>& character) {
    TimedModifier::End(character);
    if (dodgeShadow) dodgeShadow->Deactivate();
}

ReduceDamageByDistanceModifier::ReduceDamageByDistanceModifier(const Info& info)
    : TimedModifier({ModifierType::ReduceDamageByDistance, info.duration, true}), info(info) {}

ReduceDamagePercentageModifier::ReduceDamagePercentageModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::ReduceDamagePercentage, info.duration, true}, target), info(info) {}

void ReduceDamagePercentageModifier::OnAttach(const Ref<Character>&) {
    auto hub = target->GetComponent<CharacterEventComponent>();
    if (!hub) return;
    events = hub->characterEvent;
    events->ListenToDashEnd({this, &ReduceDamagePercentageModifier::OnDashEnd});
}

bool ReduceDamagePercentageModifier::IsModifierFinish() const { return dashEnded || TimedModifier::IsModifierFinish(); }

void ReduceDamagePercentageModifier::End(const Ref<Character>&) {
    if (events) events->UnlistenToDashEnd({this, &ReduceDamagePercentageModifier::OnDashEnd});
}

}
