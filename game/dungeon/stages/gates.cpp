/*
 * Runs the gates between stages and the activators that say when the next stage begins. Open and
 * Close only record a request, which the gate's next Update carries out with its effect. An
 * activator sets actived once, by position, time or signal, and nothing here clears it.
 */
#include "game/dungeon/stages/gates.h"
#include "game/app/signals.h"
#include "game/app/timers.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/spawning.h"

namespace dungeon {

// The seal is checked in this non-virtual method, so subclasses that implement OnOpen need not
// check it.
void Gate::Open() {
    if (sealed_) Raise(ErrorKind::InvalidOperation, "Gate is sealed, cannot open");
    OnOpen();
}

void Gate::Close() {
    if (sealed_) Raise(ErrorKind::InvalidOperation, "Gate is sealed, cannot close");
    OnClose();
}

static Ref<GameObject> Play(EffectPathIndex effect, const Ref<GameObject>& gate) {
    return SpawnEffect(HackToolsForEffector::Get()->GetEffectPath(effect), gate->Position());
}

DefaultGate::DefaultGate(int gateId, Ref<Environment> itsEnvironment)
    : gateId(gateId), environment(std::move(itsEnvironment)) {
    fxIdle = Play(EffectPathIndex::GateIdling, GateObject());
}

void DefaultGate::Update(float) {
    if (IsOpening()) {
        // The gate counts as opened at once, while its object stays visible until Hide runs.
        state = State::Opened;
        PlayOpening();
    } else if (IsClosing()) {
        state = State::Closed;
        PlayClosing();
    }
}

void DefaultGate::PlayOpening() {
    auto effect = Play(EffectPathIndex::GateOpen, GateObject());
    // Hiding waits for the effect's timer; without an effect or timer it happens immediately, so
    // the object cannot stay in place for good.
    if (auto timer = effect ? effect->GetBelow<app::Timer>() : nullptr) timer->action.Add(this, &DefaultGate::Hide);
    else Hide();
}

void DefaultGate::PlayClosing() {
    GateObject()->SetActive(true);
    Play(EffectPathIndex::GateClose, GateObject());
}

void DefaultGate::Hide() {
    GateObject()->SetActive(false);
    if (fxIdle) fxIdle->SetActive(false);
}

void HeroPositionStageActivator::Update(float) {
    // Reaching the mark is not enough: with activationX 12, x must exceed 12. Walking back
    // afterwards changes nothing.
    if (!actived) actived = environment->Character()->Position().x > activationX;
}

void ChallengeTimerStageActivator::SetCookies(const Cookies& cookies) { duration = NumberAt<float>(cookies, 0); }

void ChallengeTimerStageActivator::Update(float dt) {
    if (actived) return;
    // With the default duration of 5 and steps of 0.5, the tenth update activates it.
    elapsed += dt;
    actived = duration <= elapsed;
}

static Ref<OnSelectChallengeBuffCompletedSignal> BuffSelected() {
    return app::SignalManager::Get<OnSelectChallengeBuffCompletedSignal>();
}

// Listening starts here and not in Update, so a buff chosen before the first update still counts.
void ChallengeLevelUpStageActivator::Activate() {
    BuffSelected()->Add(this, &ChallengeLevelUpStageActivator::OnBuffSelected);
}

void ChallengeLevelUpStageActivator::Deactivate() {
    BuffSelected()->Remove(this, &ChallengeLevelUpStageActivator::OnBuffSelected);
}

void ChallengeLevelUpStageActivator::OnBuffSelected() {
    actived = true;
    Deactivate();
}

}
