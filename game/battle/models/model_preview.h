#pragma once
#include "engine/scene/context.h"

namespace engine {
class BoxCollider;
class ClipPlayer;
}

namespace battle {
using namespace engine;

// A hero on display: he stands at ease, answers each tap with the next blow of his combo, and turns when dragged.
class ModelPreview : public View {
    RECORD(ModelPreview, View)
    static constexpr const char* ANIMATION_DEFAULT = "Idle_Relax";
    static constexpr float FADE_TIME = 0.3f;
    const char* ANIMATION_START = ANIMATION_DEFAULT;  // may be changed as he arrives

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void FeelTouches();
    void Drag(Ref<GameObject>, Vector2 by);
    void Tap();
    Ref<ClipPlayer> animation;
    Ref<BoxCollider> boxCollider;  // where he is touched
    int count = 0;
    float delayAutoPlay = 0;
};

}
