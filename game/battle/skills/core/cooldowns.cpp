/*
 * Implements the waits between casts: a plain timer, charges that recharge in a queue, a timer
 * that also spends an ancient's charge, and three casts followed by one shared wait. Start begins
 * or queues a wait, Update moves it on by the elapsed time, and the charge-based kinds build on
 * TimeCooldown for the counting. CooldownsCollection files them under skill ids.
 */
#include "game/battle/skills/core/cooldowns.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/status/character_events.h"
#include "game/config/hero_config.h"
#include "game/records/items/skill_config_id.h"

namespace battle {

// ---- TimeCooldown

void TimeCooldown::Update(float dt) {
    // The last step may end slightly below zero, as 0.01 less 0.03 gives -0.02, so completion is
    // tested with <= 0.
    if (remaining > 0) remaining -= dt;
}

// The clamp means a ratio can shorten the wait but not lengthen it or turn it negative.
void TimeCooldown::AdjustRemainingWithRatio(float value) { remaining *= std::clamp(value, 0.0f, 1.0f); }

// The result stays between 0 and the duration: with 8 of 10 seconds left, +5 gives 10 and -9 gives
// 0.
void TimeCooldown::AdjustRemainingWithRawValue(float value) {
    remaining = std::max(0.0f, std::min(remaining + value, duration));
}

// A wait already running keeps its remaining time; the new duration counts from the next Start.
void TimeCooldown::AdjustDurationWithRatio(float value) { duration *= std::max(0.0f, value); }

// ---- ChargeCooldown

void ChargeCooldown::Start() {
    --currentCharge;
    Log("Current charge: {}", currentCharge);
    timeCooldowns.push_back(Make<TimeCooldown>(duration));
    timeCooldowns.back()->Start();
}

// One recharge runs at a time. Two charges of 5 seconds spent together come back after about 5 and
// 10 seconds, as the second timer stands still until the first is done.
void ChargeCooldown::Update(float dt) {
    if (!timeCooldown) {
        if (timeCooldowns.empty()) {
            rawValue.reset();
            return;
        }
        timeCooldown = timeCooldowns.front();
        timeCooldowns.erase(timeCooldowns.begin());
    }
    // The ratio goes before the raw value: 8 seconds left with ratio 0.5 and raw value -1 become
    // 3.
    if (ratio) timeCooldown->AdjustRemainingWithRatio(*ratio);
    if (rawValue) timeCooldown->AdjustRemainingWithRawValue(*rawValue);
    ratio.reset();
    rawValue.reset();
    timeCooldown->Update(dt);
    if (timeCooldown->IsComplete()) {
        ++currentCharge;
        timeCooldown = nullptr;
    }
}

void ChargeCooldown::Reset() {
    currentCharge = max_charge;
    timeCooldowns.clear();
}

// Going through Start queues one recharge for each charge spent, so all of them come back in time.
void ChargeCooldown::ConsumeAllCharges() {
    while (currentCharge > 0) Start();
}

void ChargeCooldown::AdjustDurationWithRatio(float value) {
    for (const Ref<TimeCooldown>& waiting : timeCooldowns) waiting->AdjustDurationWithRatio(value);
}

// ---- AncientChargeCooldown

AncientCharge* FindAncientCharge(const Ref<Entity>& entity, const std::string& skillId) {
    auto skills = entity ? entity->GetComponent<SkillComponent>() : nullptr;
    return skills && skills->ancientChargeContainer ? skills->ancientChargeContainer->TryGetCharge(skillId) : nullptr;
}

// The timer runs even when the ancient has no charge record. The count of used charges stops at
// the maximum.
void AncientChargeCooldown::Start() {
    TimeCooldown::Start();
    AncientCharge* charge = FindAncientCharge(entity, skillId);
    if (!charge) return;
    charge->usedCharge = std::min(charge->usedCharge + 1, charge->maxCharge);
    Log("SkillID: {} usedCharge: {} - maxCharge: {}", skillId, charge->usedCharge, charge->maxCharge);
}

// ---- Character2Skill1Cooldown

namespace {

bool IsFirstSkill(const std::string& skillId) {
    return items::SkillConfigId(skillId).SkillId() == config::HeroConfig::SkillId(1);
}

}

Character2Skill1Cooldown::Character2Skill1Cooldown(float duration) : timeCooldown(Make<TimeCooldown>(duration)) {
    DungeonService::Observer()->ListenOnCastSkill(
        Callback<int, std::string>(this, &Character2Skill1Cooldown::OnCastSkillListener));
}

void Character2Skill1Cooldown::OnCastSkillListener(int, const std::string& skillId) {
    if (!IsFirstSkill(skillId)) return;
    --currentCharge;
    Log("OnCastSkillListener, current charge {}", currentCharge);
}

void Character2Skill1Cooldown::OnSkillFinishListener(const Ref<Skill>&, const std::string& skillId) {
    if (IsFirstSkill(skillId)) ++finishCounter;
}

// Charges are spent by the cast listener, not here. The last cast must have been reported before
// this call, or a charge still seems left and the wait does not begin.
void Character2Skill1Cooldown::Start() {
    Log("Character2Skill1Cooldown. start()");
    if (currentCharge > 0) return;
    Log("start time cooldown");
    timeCooldown->Start();
    timeCooldownStarted = true;
}

void Character2Skill1Cooldown::Update(float dt) {
    timeCooldown->Update(dt);
    // A timer that was never started also reads as complete, so the flag is needed to tell a
    // finished wait from none.
    if (currentCharge >= 1 || !timeCooldown->IsComplete() || !timeCooldownStarted) return;
    Log("reset inside update");
    currentCharge = max_charge;
    timeCooldownStarted = false;
}

void Character2Skill1Cooldown::Reset() {
    Log("reset");
    timeCooldown->Reset();
    currentCharge = max_charge;
}

// ---- CooldownsCollection

void CooldownsCollection::AddCooldown(std::string_view skillId, const Ref<Cooldown>& cd) {
    // A null or empty key is refused, while a known id has its cooldown replaced.
    if (skillId.empty()) Raise(ErrorKind::NullArgument, "SkillId is null");
    if (!cd) Raise(ErrorKind::NullArgument, "Cooldown is null");
    cooldownBySkillId[skillId] = cd;
}

Ref<Cooldown> CooldownsCollection::TryGetCooldown(std::string_view skillId) const {
    const Ref<Cooldown>* found = cooldownBySkillId.Find(skillId);
    return found ? *found : nullptr;
}

}
