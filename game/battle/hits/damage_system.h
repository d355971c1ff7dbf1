#pragma once
#include "engine/core/signal.h"
#include "game/battle/terms/battle_mode.h"
#include "game/battle/terms/damage_terms.h"
#include "game/battle/world/entity_system.h"

namespace battle {

class CachingComponent;
class DamageInfo;

// Regenerates health and resolves the hits that wait at each fighter: their amount, their effects, their show.
class DamageCalculationSystem : public EntityProcessingSystemWithTime {
public:
    explicit DamageCalculationSystem(BattleMode battleMode, bool subscribeSimTime = true);

    void UpdateDisplayDamageText();  // reads whether the player wants numbers

    // Every hit or heal but wind boxes, once it has changed its target's health.
    using HitListener = Callback<Ref<DamageInfo>>;
    void ListenOnEntityTakeHpChange(HitListener listener) { onEntityTakeHpChange.Add(std::move(listener)); }
    void UnListenOnEntityTakeHpChange(const HitListener& listener) { onEntityTakeHpChange.Remove(listener); }

    // These listeners belong to the class: making a new system drops them.
    using DealListener = Callback<int, float>;                       // caster's id, damage
    using BeDealListener = Callback<int, int, float, DamageSource>;  // target's id, caster's id, damage
    static void ListenToEntityDeath(Callback<Ref<Entity>> listener);
    static void UnListenToEntityDeath(const Callback<Ref<Entity>>& listener);
    static void ListenOnDealDamage(DealListener listener);
    static void UnListenOnDealDamage(const DealListener& listener);
    static void ListenOnBeDealDamage(BeDealListener listener);
    static void UnListenOnBeDealDamage(const BeDealListener& listener);

    void OnEntityDeathNotBecauseOfZeroHealth(const Ref<Entity>& entity) { Die(entity); }
    static FlashType GetFlashType(DamageType damageType);
    static void ForceFinishFlash(const Ref<CachingComponent>& caching);

protected:
    void Process(const Ref<Entity>& entity, float deltaTime) override;

private:
    void Calculate(DamageInfo& hit) const;
    void Post(DamageInfo& hit);
    void Announce(DamageInfo& hit);
    static void Die(const Ref<Entity>& entity);

    BattleMode battleMode;
    bool isDisableDamageText = false;
    CallbackList<Ref<DamageInfo>> onEntityTakeHpChange;
};

// The application's: the player has switched the damage numbers on or off.
class UpdateDisplayDamageTextSignal : public Signal<> {};

}
