#pragma once
#include "engine/scene/context.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "game/battle/world/entity_system.h"

// Signs at the edges of the screen: where monsters are, where the road goes on, and that the hero is hurt.
namespace battle {
class MonsterNavigatorComponent;
}

namespace dungeon {
using namespace engine;
using namespace battle;

void AddMarkerSystems(const Ref<EntityWorld>& world);  // for the arrows, and for the sign at a cleared stage

// Shows the arrows towards what is beyond the screen.
class DungeonNavigationSystem : public EntityProcessingSystemWithTime {
public:
    explicit DungeonNavigationSystem(bool subscribeSimTime = true);
    void OnEnterStage() { isClearStage = false; }
    void OnClearStage() { isClearStage = true; }

protected:
    void Process(const Ref<Entity>& entity, float deltaTime) override;

private:
    bool isClearStage = false;
};

class DungeonEffectGoNextStageView : public View {
    RECORD(DungeonEffectGoNextStageView, View)
    FIELD(Ref<PlayTween>, playTween);

    void Show();
    void Hide() { gameObject->SetActive(false); }
    void SetActive(bool show) { show ? Show() : Hide(); }
};

// Urges the player on: from a cleared stage to the next by a sign, and from a wave to the next by an arrow.
class DungeonEffectGoNextStageSystem : public EntitySystemWithTime {
public:
    DungeonEffectGoNextStageSystem();
    void SetEnable(bool on) { enabled = on; }

protected:
    void Process(float) override;

private:
    void SetActive(bool show);

    Ref<MonsterNavigatorComponent> arrow;
    Ref<DungeonEffectGoNextStageView> view;
    bool enabled = true;
};

// A picture that is clear in the middle half, each way, and isn't drawn there.
class RimSprite : public Sprite {
    RECORD(RimSprite, Sprite)
protected:
    void Draw(Canvas& canvas, const Matrix& place, const Color& color) override;
};

// A red rim that flashes when the hero is hurt, and pulses while his health is low.
class WarningMaskView : public View {
    RECORD(WarningMaskView, View)
    FIELD(Ref<Widget>, rend);
    FIELD(Curve, curve);              // its strength, over a time from 0 to 1
    FIELD(float, duration) = 0.4f;    // of a flash
    FIELD(float, loopCircle) = 1.2f;  // of a pulse
    FIELD(float, flashAlpha) = 0.35f;
    FIELD(float, loopAlpha) = 0.9f;  // while the hero's health is low, of a flash too

    void Init();
    void Play(float percent);                 // the hero's health, from 0 to 1
    void Stop();                              // a flash
    void SetEnable(bool on) { enable = on; }  // whether it may pulse
    void ActivateLoop();
    void DeactivateLoop();

protected:
    void OnFrame() override;

private:
    void Flash();

    float prevPercent = 1, curTime = 0;
    bool isPlaying = false, isLooping = false, enable = true;
};

}
