/*
 * Moves lights along marker points or round a circle. ParticleRunAroundFx::Setup picks the lights
 * and has to come before Play, which starts only those picked. Each light then drives itself:
 * Begin starts the first leg, and the tween's end calls OnLegEnd, which starts the next, until
 * Stop.
 */
#include "game/ui_services/highlights.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace ui_services {

static Registered<ParticleMoveEffect, ParticleRunAroundFx, ParticelRunCircle> registered;

void ParticleMoveEffect::Play() {
    if (point.size() >= 2) app::VORNCoroutiner::StartCoroutine(Begin(this, ++run));
}

Routine ParticleMoveEffect::Begin(Ref<ParticleMoveEffect> effect, int ofRun) {
    co_yield NextFrame{};
    // The task runs outside the component, so the light can be gone by now. A Stop or a newer Play
    // in between has raised run, which makes this start void.
    if (!effect || effect->run != ofRun) co_return;
    effect->particle->SetActiveWithChildren(true);
    effect->isPlay = true;
    effect->distance = Distance(effect->Corner(0), effect->Corner(1));
    effect->legs = 0;
    // Removed first, so that playing again doesn't leave two handlers that count each leg twice.
    effect->tweenPosition->onFinished.Remove(effect, &ParticleMoveEffect::OnLegEnd);
    effect->tweenPosition->onFinished.Add(effect, &ParticleMoveEffect::OnLegEnd);
    effect->RunLeg();
}

void ParticleMoveEffect::Stop() {
    ++run;
    if (!tweenPosition) return;
    isPlay = false;
    tweenPosition->SetEnabled(false);
    if (particle) particle->SetActive(false);
}

void ParticleMoveEffect::OnFrame() {
    if (isPlay && tweenPosition) tweenPosition->SetEnabled(true);
}

void ParticleMoveEffect::RunLeg() {
    if (!isPlay || (!loop && legs >= 4)) return Stop();
    tweenPosition->from = Corner(legs);
    tweenPosition->to = Corner(legs + 1);
    // With corners 100 and then 50 apart and a duration of 4, the legs take 4 and 2 seconds. If
    // the first two corners coincide, each leg takes the full duration.
    float share = distance > 0 ? Distance(tweenPosition->from, tweenPosition->to) / distance : 1;
    tweenPosition->duration = share * duration;
    tweenPosition->Restart();
}

void ParticleMoveEffect::OnLegEnd() {
    ++legs;
    RunLeg();
}

Vector3 ParticleMoveEffect::Corner(int at) const {
    auto& marker = point[std::size_t(at) % point.size()];
    if (auto widget = marker->Get<Widget>()) widget->UpdateAnchors();
    return marker->LocalPosition();
}

void ParticleRunAroundFx::Setup(const Ref<GameObject>& anchor, float duration, int maxParticle, bool loop) {
    if (!widget) return;
    widget->SetAnchor(anchor);
    chosen = Effects();
    chosen.resize(std::size_t(std::clamp(maxParticle, 0, int(chosen.size()))));
    for (auto& effect : chosen) {
        effect->duration = duration;
        effect->loop = loop;
    }
}

void ParticleRunAroundFx::Play() {
    for (auto& effect : chosen) effect->Play();
}

void ParticleRunAroundFx::Stop() {
    // All lights, not just the chosen ones: an earlier Setup may have picked more of them.
    for (auto& effect : Effects()) effect->Stop();
}

std::vector<Ref<ParticleMoveEffect>> ParticleRunAroundFx::Effects() const {
    return gameObject->AllBelow<ParticleMoveEffect>(true);
}

void ParticelRunCircle::OnFrame() {
    timeCounter += Time::Delta() * speed;
    // Starts at the left and goes over the top, so clockwise; at 5 radians a second a round takes
    // about 1.26 seconds.
    if (target) target->SetLocalPosition({-std::cos(timeCounter) * radius, std::sin(timeCounter) * radius});
}

Ref<ParticleRunAroundFx> Utils::SpawnParticleRunAroundFx(const Ref<GameObject>& parent) {
    return InstantiatePrefab<ParticleRunAroundFx>("GUIPrefabs/Misc/ParticleRunAround/ParticleRunAroundFx", parent);
}

Ref<ParticelRunCircle> Utils::SpawnParticleRunCircleFx(const Ref<GameObject>& parent) {
    return InstantiatePrefab<ParticelRunCircle>("GUIPrefabs/Misc/ParticleRunAround/ParticleRunCircleFx", parent);
}

}
