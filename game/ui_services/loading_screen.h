#pragma once
#include "engine/scene/scene.h"

namespace ui_services {
using namespace engine;

ENUM(LoadingSceneType, NoneDisplay = 0, Static, Model)

// What the scene loader needs of the screen between two scenes.
class LoadingScreen : public Component {
    RECORD(LoadingScreen, Component)
    virtual void EnableInterstitialAds() = 0;  // before Active: an advertisement may come first
    virtual void Active(LoadingSceneType type) = 0;
    virtual bool IsFinishAds() const = 0;  // the load waits for it
    virtual void EnableTip() = 0;
    virtual void UpdateProgressBar(float progress) = 0;
    virtual void ForceDestroy() = 0;       // over at once; only its picture still fades from the new scene
    static inline Ref<GameObject> fading;  // that picture
};

}
