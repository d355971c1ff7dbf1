/*
 * Strikes the ground in waves, under one enemy after another. Damage frames and marked effects
 * that arrive through AddEventFrame are kept as patterns and do not fire by themselves. OnUpdate
 * counts down to each wave, picks a place and adds copies of the patterns to the base skill's
 * schedule, timed from the present moment. When a copy fires, OnProjectileCreated or OnVfxPlayed
 * puts it in its place: strikes by their order in damagePos, effects by their own frame. A derived
 * skill at the end runs an animation controller alongside.
 */
#include "game/fighters/monsters/ground_strikes.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/skills/fighter/skill_timers.h"
#include "game/battle/skills/projectiles/trajectories.h"
#include "game/battle/terms/battle_mode.h"

namespace battle {

void Monster75011Skill2::AddEventFrame(const Ref<EventFrame>& eventFrame) {
    auto mark = TagOf<VfxNotAutoSpawn>(*eventFrame);
    // Copies made later go straight to DefaultSkill::AddEventFrame, because this override would
    // take a Damage copy for one more pattern and it would never fire.
    if (eventFrame->Type() == EventType::Damage) damageEventFrames.push_back(eventFrame);
    else if (!mark) DefaultSkill::AddEventFrame(eventFrame);
    else if (mark->vfxType == VfxType::Break) breakVfxEventFrames.push_back(eventFrame);
    else if (mark->vfxType == VfxType::Startup) startupVfxEventFrames.push_back(eventFrame);
    else vfxEventFrames.push_back(eventFrame);
}

void Monster75011Skill2::OnUpdate(float dt) {
    SkillWith::OnUpdate(dt);
    interval -= dt;
    if (interval > 0 || waveIndex >= info.waveCount) return;
    // Set anew, not added to, so a wave that comes late also delays those after it. The first wait
    // is activateTime, the field's initial value.
    interval = info.interval;
    // Raised before Activate, because GetTargetPos multiplies by it: without a target the waves
    // fall 2, 4, 6 units ahead and not on the caster.
    ++waveIndex;
    Activate();
}

// ---- Where a wave falls

Ref<Character> Monster75011Skill2::FindTarget() {
    constexpr float searchRadius = 99;
    Characters candidates = SkillUtils::FindTargetsPosition(environment, character, searchRadius,
                                                            AutoFindTargetMode::Random, info.waveCount);
    // A list that starts with the caster counts as no enemy found.
    if (candidates.front() == character) return {};
    // Someone not struck yet goes first; once each candidate has had his turn, the draw below
    // allows repeats.
    for (const Ref<Character>& candidate : candidates)
        if (!std::ranges::count(checkedTargetIds, candidate->Id())) return candidate;
    return candidates[std::size_t(BattleUtils::RandomRangeInteger(0, int(candidates.size())))];
}

Vector3 Monster75011Skill2::GetTargetPos() {
    constexpr float stepWithoutTarget = 2;
    Ref<Character> target = FindTarget();
    if (!target)
        return character->Position() + Vector3{character->FacingDirection() * float(waveIndex) * stepWithoutTarget, 0};
    checkedTargetIds.push_back(target->Id());
    return {target->Position().x, character->SpawnPosition().y, 0};
}

// ---- A wave's frames

void Monster75011Skill2::Activate(Vector3 targetPos) {
    ActivateDamage(targetPos);
    ActivateVfx(targetPos);
    ActivateStartVfx(targetPos);
}

void Monster75011Skill2::ActivateDamage(Vector3 targetPos) {
    for (int i = 0; i < std::ssize(damageEventFrames); ++i) ActivateDamage(targetPos, i);
}

void Monster75011Skill2::ActivateDamage(Vector3 targetPos, int index) {
    auto strike = EventFrame::CloneFromOtherDamageWithMeleeProjectile(damageEventFrames.at(std::size_t(index)));
    strike->SetFrame(strike->Frame() + info.spawnDelay + Elapsed());
    // Places are handed out in this order, not by frame, so strikes must fire in the order in
    // which they are added.
    damagePos.push_back(targetPos);
    mappingDamageFrameIndex[strike.Raw()] = index;
    DefaultSkill::AddEventFrame(strike);
}

// Needs at least one pattern, or the modulo would divide by zero; ActivateVfx checks that.
Ref<EventFrame> Monster75011Skill2::GetVfx() { return vfxEventFrames[vfxIndex++ % vfxEventFrames.size()]; }

void Monster75011Skill2::ActivateVfx(Vector3 targetPos) {
    if (!vfxEventFrames.empty()) ScheduleEffect(GetVfx(), info.spawnDelay, targetPos);
}

void Monster75011Skill2::ActivateStartVfx(Vector3 targetPos) {
    for (const Ref<EventFrame>& pattern : startupVfxEventFrames) ScheduleEffect(pattern, 0, targetPos);
}

void Monster75011Skill2::ActivateBreakVfx(Vector3 targetPos) {
    for (const Ref<EventFrame>& pattern : breakVfxEventFrames) ScheduleEffect(pattern, 0, targetPos);
}

void Monster75011Skill2::ScheduleEffect(const Ref<EventFrame>& pattern, float delay, Vector3 targetPos) {
    const float time = pattern->Frame() + delay + Elapsed();
    DefaultSkill::AddEventFrame(mappingVfxToPos.Plan(pattern, time, {targetPos.x, 0, targetPos.z}));
}

// ---- When they fire

void Monster75011Skill2::OnProjectileCreated(const Ref<Projectile>& projectile) {
    if (damagePos.empty()) return;
    projectile->SetPosition(damagePos.front());
    projectile->SetTrajectory(Make<StandstillTrajectory>(damagePos.front()));
    damagePos.erase(damagePos.begin());
}

void Monster75011Skill2::OnVfxPlayed(const Ref<EventFrame>& fromEventFrame, int, const Ref<GameObject>& vfx) {
    if (auto place = mappingVfxToPos.Take(fromEventFrame)) vfx->SetPosition(*place);
}

void Monster75011Skill2::PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& damageInfo) {
    auto strike = mappingDamageFrameIndex.find(ef.Raw());
    if (info.disableSeparateModifier || strike == mappingDamageFrameIndex.end()) return;
    // With three modifiers, a later strike keeps the second and third in the Arena, but only the
    // third elsewhere. With two, it keeps none outside the Arena, since index 2 is past the end.
    const int first = strike->second == 0 ? 0 : SkillUtils::IsBattleOf(BattleMode::Arena) ? 1 : 2;
    std::vector<ModifierType> types;
    for (const auto& modifier : damageInfo->modifiers) types.push_back(modifier.type);
    if (first >= std::ssize(types)) return damageInfo->ClearModifiersInfo();
    if (first == 0) return damageInfo->KeepModifierAt(0);
    damageInfo->KeepModifierAt(first, {types.begin() + first, types.end()});
}

// ---- The bell ringer

namespace {

struct TollInfo : GroundStrikesInfo {
    RECORD(TollInfo, GroundStrikesInfo)
    FIELD(SkillAnimationConfig, animationConfig);
};

class Monster10001Skill2 : public Monster75011Skill2 {
public:
    using Extras = TollInfo;
    using Monster75011Skill2::Monster75011Skill2;

    void OnCast(const Ref<Character>& caster) override {
        Monster75011Skill2::OnCast(caster);
        // OnUpdate dereferences the controller, so the cast must come before the first update.
        animController.emplace(skillConfig->Extras<TollInfo>().animationConfig, caster);
    }

private:
    void OnUpdate(float dt) override {
        Monster75011Skill2::OnUpdate(dt);
        animController->Update(dt);
    }

    std::optional<SkillAnimationController> animController;
};

}

static const SkillClasses<Monster75011Skill2, Monster10001Skill2> classes;

}
