#pragma once
#include "engine/touch.h"

namespace app {
using namespace engine;

ENUM(LoadingSceneType, NoneDisplay = 0, Static, Model)

// The screen between two scenes. It lives on into the next one, until its bar is full and someone ends it.
class LoadingSceneView : public Component { RECORD(LoadingSceneView, Component)
    FIELD(Ref<GameObject>, container);
    FIELD(Ref<engine::ProgressBar>, ProgressBar);
    FIELD(Ref<Label>, text);                                     // percent
    FIELD(Ref<Label>, lb_tip);

    void Active(LoadingSceneType type) { container->SetActive(type != LoadingSceneType::NoneDisplay); }
    void EnableTip();
    void UpdateProgressBar(float progress);
    void ForceDestroy();                                         // over at once; only its picture still fades from the new scene
protected:
    void OnCreate() override;
    void OnDestroy() override;
};

}
