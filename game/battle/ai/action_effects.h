#pragma once
#include "game/battle/ai/ai_body.h"
#include "game/battle/ai/ai_config.h"

namespace engine {
class Renderer;
}

// What an action shows.
namespace battle {

// An effect that stays at a fighter's feet.
class FollowingEffect {
public:
    explicit FollowingEffect(std::string_view path);  // one that isn't there shows nothing
    void Spawn();                                     // in place of the one before
    bool MoveTo(const AIBody& body) const;            // false when none is shown
    void Destroy();
    Ref<GameObject> effectObj;

private:
    Ref<GameObject> effectTemplate;
};

// The sign that an action is coming.
class ActionWarningEffectController {
public:
    ActionWarningEffectController(AIBody body, const ActionWarningEffect& config);
    void Awake();
    void Update(float deltaTime);
    void Exit() { effect.Destroy(); }

private:
    AIBody body;
    float delaySpawn, lifeTime;
    FollowingEffect effect;
    bool spawnEffect = false;
    float countSpawnFx = 0, countRemoveFx = -1;
};

// Moves a number of the materials of a fighter's model.
class TweenMaterialFloat : public Tweener {
    RECORD(TweenMaterialFloat, Tweener)
    FIELD(float, from) = 0;
    FIELD(float, to) = 0;
    FIELD(std::string, property);
    static Ref<TweenMaterialFloat> Begin(const Ref<GameObject>& object, std::string_view property, float duration,
                                         float from, float to);

    float Value() const { return value; }
    void SetValue(float to);
    void SetStartToCurrentValue() { from = value; }
    void SetEndToCurrentValue() { to = value; }
    void SetCurrentValueToStart() { SetValue(from); }
    void SetCurrentValueToEnd() { SetValue(to); }

protected:
    void OnCreate() override;
    void OnTween(float factor, bool) override { SetValue(from + (to - from) * factor); }

private:
    float value = 0;
    Ref<Renderer> skin;
};

// Colours and pulses a fighter's rim light while an action runs. A model without materials shows nothing.
class RimLight {
public:
    RimLight(AIBody body, const ActionConfig& config)
        : body(std::move(body)), color(config.materialColorEffect), pulse(config.materialFloatEffect) {}
    void Prepare();
    void Start();
    void Stop();

private:
    AIBody body;
    const AIMaterialColorEffect& color;
    const AIMaterialFloatEffect& pulse;
    Ref<Renderer> skin;
    Ref<TweenMaterialFloat> floatTween;
    Color cacheColor;
    float cacheValue = -1;
    bool isInitMaterial = true;
};

}
