#include "game/battle/hits/damage_system.h"
#include "game/app/feature.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/hits/damage_utils.h"
#include "game/battle/hits/hit_steps.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/status/character_status.h"
#include "game/battle/world/entity_world.h"
#include "game/records/preference_store.h"

namespace battle {

namespace {

CallbackList<Ref<Entity>> entityDeathEvent;
CallbackList<int, float> onEntityDealDamage;
CallbackList<int, int, float, DamageSource> onEntityBeDealDamage;

bool IsMainCharacter(const Ref<Entity>& entity) { return entity->Tag() == BattleUtils::MAIN_CHARACTER_TAG; }

bool IsDying(const Ref<Entity>& entity) {
    auto status = entity->GetComponent<CharacterStatusComponent>();
    return status && status->Is(Status::Death);
}

void TellMainCharacterHealth(const HealthComponent& health) {
    if (auto signals = DungeonService::Signals())
        signals->Get<UpdateMainCharacterHealthSignal>()->Dispatch(health.CurHealth() / health.MaxHealth());
}

class UpdateDisplayDamageTextCmd : public Command {
    void Execute() override {
        auto world = DungeonService::World();
        auto damage = world ? world->systemManager->GetSystem<DamageCalculationSystem>() : nullptr;
        if (damage) damage->UpdateDisplayDamageText();
    }
};

void BindDamageText(Context& context) {
    context.commandBinder->Bind<UpdateDisplayDamageTextSignal>().To<UpdateDisplayDamageTextCmd>();
}
const app::Feature feature("damage text", BindDamageText);

}

DamageCalculationSystem::DamageCalculationSystem(BattleMode battleMode, bool subscribeSimTime)
    : EntityProcessingSystemWithTime(Aspect::All<HealthComponent>(), subscribeSimTime), battleMode(battleMode) {
    entityDeathEvent.Clear();
    onEntityDealDamage.Clear();
    onEntityBeDealDamage.Clear();
    UpdateDisplayDamageText();
}

void DamageCalculationSystem::UpdateDisplayDamageText() {
    using player_data::PreferenceStore;
    isDisableDamageText = PreferenceStore::GetBool(PreferenceStore::DISABLE_DAMAGE_TEXT);
}

void DamageCalculationSystem::ListenToEntityDeath(Callback<Ref<Entity>> listener) {
    entityDeathEvent.Add(std::move(listener));
}

void DamageCalculationSystem::UnListenToEntityDeath(const Callback<Ref<Entity>>& listener) {
    entityDeathEvent.Remove(listener);
}

void DamageCalculationSystem::ListenOnDealDamage(DealListener listener) { onEntityDealDamage.Add(std::move(listener)); }

void DamageCalculationSystem::UnListenOnDealDamage(const DealListener& listener) {
    onEntityDealDamage.Remove(listener);
}

void DamageCalculationSystem::ListenOnBeDealDamage(BeDealListener listener) {
    onEntityBeDealDamage.Add(std::move(listener));
}

void DamageCalculationSystem::UnListenOnBeDealDamage(const BeDealListener& listener) {
    onEntityBeDealDamage.Remove(listener);
}

FlashType DamageCalculationSystem::GetFlashType(DamageType damageType) {
    if (damageType == DamageType::Physical) return FlashType::Damage_Physical;
    return damageType == DamageType::Magical ? FlashType::Damage_Magical : FlashType::Damage_Pure;
}

void DamageCalculationSystem::ForceFinishFlash(const Ref<CachingComponent>& caching) { caching->ForceFinishFlash(); }

void DamageCalculationSystem::Process(const Ref<Entity>& entity, float deltaTime) {
    if (!entity->IsEnabled) return;
    Regenerate(entity, deltaTime);
    auto health = entity->GetComponent<HealthComponent>();
    while (!health->damageList.empty() && health->IsAlive() && !IsDying(entity)) {
        Ref<DamageInfo> hit = health->damageList.back();
        health->damageList.pop_back();
        if (!hit->isWindbox) Calculate(*hit);
        Post(*hit);
    }
}

void DamageCalculationSystem::Calculate(DamageInfo& hit) const {
    hit.result = DamageUtils::GetFinalDamage(DamageData::Of(hit, battleMode));
    ApplyProtections(hit);
    bool fromBoss = hit.caster && hit.caster->Tag() == BattleUtils::BOSS_TAG;
    if (fromBoss && !hit.IsHealer)
        hit.result.damage *= std::max(0.0f, 1 - hit.target->GetComponent<HealthComponent>()->bossDamageReduction);
}

void DamageCalculationSystem::Post(DamageInfo& hit) {
    auto health = hit.target->GetComponent<HealthComponent>();
    float amount = hit.GetFinalHealthChange();
    float before = health->CurHealth();
    health->SetCurHealth(before - amount);
    if (amount > 0 && !health->IsAlive()) HealForKill(hit);

    bool dealt = hit.result.IsDamageDealtSuccessfully();
    if (!hit.isWindbox && dealt && health->IsAlive()) hit.onDamageDealt(before - health->CurHealth());
    if ((amount > 0 || hit.isWindbox) && dealt && health->IsAlive() && !hit.result.isCcImmune) RollOnHitEffects(hit);
    HealForHit(hit);
    Announce(hit);
}

void DamageCalculationSystem::Announce(DamageInfo& hit) {
    float amount = hit.GetFinalHealthChange();
    if (!hit.isWindbox) onEntityTakeHpChange(&hit);
    if (!hit.isWindbox && !hit.IsHealer) {
        onEntityBeDealDamage(hit.target->Id, hit.caster->Id, amount, hit.damageSource);
        onEntityDealDamage(hit.caster->Id, amount);
    }

    PlayHitEffects(hit);
    if (hit.enableHud && !hit.isWindbox) ShowCombatText(hit, !isDisableDamageText);
    auto health = hit.target->GetComponent<HealthComponent>();
    if (amount > 0 && health->IsAlive())
        hit.target->GetComponent<CachingComponent>()->SetHitFlash(GetFlashType(hit.damageType));
    if (!health->IsAlive()) Die(hit.target);
    if (hit.result.isCrit && !hit.IsHealer) ShakeForCrit();
    if (IsMainCharacter(hit.target)) TellMainCharacterHealth(*health);
}

// Whether the hero stays dead is for the dungeon to decide.
void DamageCalculationSystem::Die(const Ref<Entity>& entity) {
    if (!IsMainCharacter(entity)) entity->GetComponent<HealthComponent>()->ChangeToDeath(DeathReason::Normally);
    entityDeathEvent(entity);
}

}
