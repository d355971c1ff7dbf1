#pragma once
#include "engine/core/routine.h"
#include "engine/core/signal.h"
#include "engine/scene/tween.h"

namespace lobby {
using namespace engine;

class OnSaveToCloudSuccessSignal : public Signal<> {};

// Tells of a save to the cloud for four seconds: a ring fills, then a word fades in and out.
class AutoSaveFxController : public Object {
public:
    AutoSaveFxController(Ref<GameObject> container, Ref<TweenFill> texture, Ref<TweenAlpha> tweenAlpha);
    void Execute();  // unless it is playing
    void Hide();

private:
    Routine Play();

    Ref<GameObject> container;
    Ref<TweenFill> texture;
    Ref<TweenAlpha> tweenAlpha;
    bool isPlay = false;
    std::shared_ptr<Task> task;
};

}
