/*
 * Implements the debuffs that weaken, silence, drag or kill a target. Most do their work in
 * OnAttach and undo it in End or OnDetach, so whatever they add must be remembered in a field
 * until then. Those that build on an earlier one of their kind read it in OnReplaceOtherModifiers,
 * and OnAttach then acts on the result. Frost and scream do part of their work through a curse or
 * freeze that they create and must also remove.
 */
#include "game/battle/skills/modifiers/debuffs.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/movement/requests.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/config/hero_config.h"
#include "game/config/monster_config.h"

namespace battle {

using Fx = EffectPathIndex;

// ---- Curse

CurseModifier::CurseModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Cursed, info.duration}, target), info(info) {}

void CurseModifier::OnAttach(const Ref<Character>& character) {
    LendRunSpeed(character, info.movementSpeedBonus);
    LendShare(Stat::AttackDamage, info.attackBonus);
    if (info.playVfx) ShowLoop(Fx::Cursed, BodyPlace::Head);
    // Doesn't depend on playVfx: the curse that a frost brings along plays no effect but still
    // puts on this look.
    look.PutOn(mediator->GetGameObject(), Look::Cursed);
}

void CurseModifier::End(const Ref<Character>& character) {
    // This override hides the base version, which has to be called by hand; the look is held by
    // this class and comes off separately.
    TimedModifier::End(character);
    look.TakeOff();
}

// ---- Frost

FrostModifier::FrostModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Frost, info.duration}, target), info(info) {}

// Has to run before OnAttach, which reads the result. With a freezeStack of 3, a frost that
// replaces one with a stack of 2 reaches 3 and freezes. If there is no frost to replace, the
// threshold isn't tested at all.
void FrostModifier::OnReplaceOtherModifiers(const Ref<Character>&, const std::vector<Ref<Modifier>>& others) {
    auto old = FindReplaced<FrostModifier>(others);
    if (!old) return;
    stack = old->stack + 1;
    freezes = stack >= info.freezeStack;
    // Makes the frost last as long as the freeze it is about to add, instead of its usual
    // duration.
    if (freezes) terms.duration = info.freezeDuration;
}

void FrostModifier::OnAttach(const Ref<Character>& character) {
    if (freezes) companion = Make<FreezeModifier>(FreezeBuff{{info.freezeDuration}}, target);
    else companion = Make<CurseModifier>(CursedBuff{{info.duration}, 0, info.movementSpeedBonus, false}, target);
    // The companion is handed to the character as a modifier of its own, so the frost needn't
    // update it and only keeps the reference for End.
    character->AddModifier(companion);
}

void FrostModifier::End(const Ref<Character>& character) {
    // The exchange empties the field before the removal starts, so a further call of End finds
    // nothing to remove.
    if (companion) character->RemoveModifier(std::exchange(companion, nullptr));
}

// ---- Scream

ScreamModifier::ScreamModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Scream, info.duration}, target), info(info), caster(caster) {}

// Screams escalate by replacement: one that follows a scream of level 1 freezes, and one that
// follows a scream of another level does damage.
void ScreamModifier::OnReplaceOtherModifiers(const Ref<Character>&, const std::vector<Ref<Modifier>>& others) {
    if (auto old = FindReplaced<ScreamModifier>(others))
        stage = old->ScreamLevel() == 1 ? Stage::Freeze : Stage::Damage;
}

void ScreamModifier::OnAttach(const Ref<Character>& character) {
    switch (stage) {
        case Stage::Curse:
            curse = Make<CurseModifier>(CursedBuff{{info.duration}, info.attackBonus, info.movementSpeedBonus}, target);
            // The curse is attached by hand and not given to AddModifier, so this class has to
            // pass on Update and OnDetach to it. The freeze below is given to the character and
            // needs neither.
            curse->OnAttach(character);
            break;
        case Stage::Freeze:
            freeze = Make<FreezeModifier>(FreezeBuff{{info.duration}}, target);
            character->AddModifier(freeze);
            break;
        case Stage::Damage:
            // Strikes once, on attach, with the caster's attack of this moment: 80 at a multiplier
            // of 1.5 makes 120.
            Hurt(caster, DamageType::Magical,
                 caster->GetComponent<AttackComponent>()->CurAttackDamage() * info.damageMultiplier, true);
            break;
    }
}

void ScreamModifier::Update(float dt) {
    TimedModifier::Update(dt);
    if (curse) curse->Update(dt);
}

void ScreamModifier::End(const Ref<Character>& character) {
    if (curse) {
        // Answers the OnAttach made by hand, and must come while the field still holds the curse.
        curse->OnDetach(character);
        character->RemoveModifier(std::exchange(curse, nullptr));  // frees him, if nothing else holds him
    }
    if (freeze) character->RemoveModifier(std::exchange(freeze, nullptr));
}

// ---- Shock

ShockModifier::ShockModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Shock, info.duration}, target), info(info), caster(caster) {}

void ShockModifier::OnAttach(const Ref<Character>& character) {
    LendRunSpeed(character, info.movementSpeedBonus);
    ShowLoop(Fx::Shock, BodyPlace::Body);
}

void ShockModifier::OnTargetTakingDamage(float damage) {
    if (!health) return;
    // Adds to the blow that set it off: at an amplifier of 0.2, damage of 50 brings another 10 of
    // pure damage, dealt in the caster's name.
    auto jolt = Make<DamageInfo>(DamageSource::Skill, DamageType::Pure, caster, target,
                                 info.additionalDamageAmplifier * damage);
    jolt->collidedProjectilePosition = mediator->Position();
    health->ReceiveDamage(jolt);
}

// ---- Silence

namespace {

bool CanBeSilenced(const std::string& skillId) {
    if (skillId.empty() || skillId == config::arcaneRay) return false;
    // Tested before the signature and passive skills are ruled out, so an ancient skill can be
    // silenced even if it is one of those.
    if (items::SkillConfigId(skillId).IsAncient()) return true;
    auto heroes = config::GetConfig<config::HeroConfig>();
    if (heroes->IsSignatureSkill(skillId) || heroes->IsPassiveSkill(skillId)) return false;
    return heroes->IsActiveSkill(skillId) || config::GetConfig<config::MonsterConfig>()->IsMonsterSkill(skillId);
}

}

SilentModifier::SilentModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Silent, info.duration}, target), info(info) {}

void SilentModifier::OnReplaceOtherModifiers(const Ref<Character>&, const std::vector<Ref<Modifier>>& others) {
    auto old = FindReplaced<SilentModifier>(others);
    if (!old) return;
    // Moves the running effect over and leaves the old silence without one, so that its end can't
    // take the effect along. The flag is set even if the old one showed nothing; then this one
    // shows nothing either.
    vfxManager = std::exchange(old->vfxManager, std::nullopt);
    initedFx = true;
}

void SilentModifier::OnAttach(const Ref<Character>& character) {
    if (!target->HasComponent<SkillComponent>()) return;
    for (const auto& [skillId, requirement] : character->GetSkillCastingRequirements()) {
        if (!CanBeSilenced(skillId)) continue;
        requirement->SetEnable(false);
        // Remembers exactly what was switched off, for AllowSkills to switch on again. If the list
        // stays empty, no effect is shown.
        disabled.push_back(requirement);
    }
    if (info.playVfx && !initedFx && !disabled.empty()) ShowTimed({Fx::SilentFx});
}

void SilentModifier::OnDetach(const Ref<Character>& character) {
    AllowSkills();
    End(character);
}

// Its effect plays on for the silence that follows.
void SilentModifier::OnBeReplaced(const Ref<Character>&) { AllowSkills(); }

void SilentModifier::AllowSkills() {
    for (const auto& requirement : disabled) requirement->SetEnable(true);
    disabled.clear();
}

// ---- Devour

DevourModifier::DevourModifier(const Info& info, const Ref<Entity>& caster, const Ref<Entity>& target,
                               const ProjectileContact& contact)
    : TimedModifier({ModifierType::Devour, info.duration}, target), info(info), caster(caster), contact(contact) {}

bool DevourModifier::CanDevour() const {
    using enum ModifierType;
    // Someone who is channeling an active skill, or is already held or thrown by one of the states
    // below, isn't pulled.
    if (SkillUtils::IsCharacterChannelingActiveSkill(targetCharacter)) return false;
    return std::ranges::none_of(std::array{Knockback, Knockdown, Shackle, Freeze},
                                [this](ModifierType type) { return targetCharacter->HasModifier(type); });
}

bool DevourModifier::AwayIsRight() const {
    auto casterBody = caster->GetComponent<CharacterMediatorComponent>();
    switch (info.directionMode) {
        // Being level with the caster counts as right. A target at 3 with the caster at 5 gives
        // false, so away is left.
        case DevourDirectionMode::UseCasterPosition: return mediator->Position().x >= casterBody->Position().x;
        case DevourDirectionMode::UseProjectilePostion: return mediator->Position().x >= contact.position.x;
        case DevourDirectionMode::UseCasterDirection: return casterBody->GetDirection() != Direction::Left;
        case DevourDirectionMode::UseProjectileVelocity: return contact.velocity.x >= 0;
        default: return true;
    }
}

void DevourModifier::OnAttach(const Ref<Character>& character) {
    targetCharacter = character;
    // Needs targetCharacter, set just above. If the test fails now, the velocity modifiers are not
    // added later, even when he becomes free.
    if (!CanDevour()) return;
    bool awayIsRight = AwayIsRight();
    auto pull = [&](Vector2 pair, VelocityModifierType kind) {
        if (pair == Vector2{}) return;
        // The pairs are written for a target whose away side is right. For the other side they are
        // mirrored, by swapping and negating: (-2, 1) becomes (-1, 2).
        if (!awayIsRight) pair = {-pair.y, -pair.x};
        velocityModifiers.push_back(movement->AddVelocityModifier({pair.x, 0}, {pair.y, 0}, {kind}).id);
    };
    pull(info.runValue, VelocityModifierType::Run);
    pull(info.dashValue, VelocityModifierType::Dash);
    pull(info.jumpValue, VelocityModifierType::Jump);
}

// The pull is added to running, so one who stands still is made to run, ever so slowly.
void DevourModifier::Update(float dt) {
    constexpr RunData creep{0.001f};
    if (IsFinish()) return;
    TimedModifier::Update(dt);
    // Asked anew at each step, as he may have begun to channel or been frozen since the attach.
    if (!CanDevour()) return;
    auto run = Make<RunRequest>(AccessLevel::InvalidAccess, creep, movement->direction);
    run->changeFaceDirection = false;
    movement->AddMovingRequest(run);
}

void DevourModifier::End(const Ref<Character>&) {
    for (int id : velocityModifiers) movement->RemoveVelocityModifier(id);
    // Forgets the ids, so that a second End doesn't remove them again.
    velocityModifiers.clear();
}

// ---- Instant death

InstantDeathModifier::InstantDeathModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::InstantDeath}, target), info(info) {}

void InstantDeathModifier::OnAttach(const Ref<Character>&) {
    // Only a share strictly below the threshold kills: at 0.25, a fighter with 250 of 1000
    // survives and one with 240 dies.
    if (info.hpPercentThreshold <= health->CurHealth() / health->MaxHealth()) return;
    // Sets the health directly, without a DamageInfo or ReceiveDamage.
    health->SetCurHealth(0);
    if (!info.playVfx) return;
    const EffectEditorInfo& effect = HackToolsForEffector::Get()->GetEffectEditorInfo(Fx::InstantDeathFx);
    ShowOnce(effect.path, PivotOfLayer(*caching, effect.effectPos));
}

}
