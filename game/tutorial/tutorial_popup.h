#pragma once
#include "engine/ui/widgets.h"
#include "game/tutorial/stages.h"

namespace tutorial {

// Shows one stage and tells it the player's answer. It hears every tap and drag on the interface, and the back key.
class TutorialPopup : public Component {
    RECORD(TutorialPopup, Component)
    FIELD(Ref<Widget>, anchor);  // what the blockers leave open
    FIELD(Ref<Label>, label_tittle);

    void Show(const Ref<TutorialStage>& shown);

protected:
    void OnCreate() override;
    virtual void OnShow() = 0;
    virtual void OnClick(Ref<GameObject> object) = 0;
    virtual void OnDrag(Ref<GameObject>) {}
    virtual void OnBack() = 0;

    Ref<TutorialStage> stage;  // none once it has been answered

private:
    bool IsListening() const { return ActiveAndEnabled() && stage; }
};

Rect ScreenIn(const Ref<GameObject>& object);  // what the object's camera shows, in its space

}
