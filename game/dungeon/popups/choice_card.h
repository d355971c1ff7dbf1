#pragma once
#include "engine/scene/tween.h"
#include "engine/ui/touch.h"

namespace dungeon {
using namespace engine;

// A card among several from which the player chooses one. It counts time in frames, of which a second has thirty.
class ChoiceCard : public Component {
    RECORD(ChoiceCard, Component)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_desc);
    FIELD(Ref<engine::TweenScale>, TweenScale);  // it appears,
    FIELD(Ref<TweenAlpha>, TweenHide);           // goes,
    FIELD(Ref<TweenAlpha>, tweenAlpha);          // or is chosen
    static constexpr float framesPerSecond = 30;

    void PlayShow(int startFrame, int lengthInFrames);
    void PlayChosen();
    void PlayHide();
    static void Begin(Tweener& tween, int startFrame, int lengthInFrames);

protected:
    void OnCreate() override;
    virtual void Select() = 0;  // it was tapped

private:
    Ref<GameObject> fx;
};

}
