#pragma once
#include "game/tutorial/tutorial_popup.h"

namespace engine {
class DragScroll;
}
namespace ui_services {
class ParticleRunAroundFx;
}

namespace tutorial {

// A hand and a few words at a button, which they follow. A hint goes when its target does; any other pointer whose
// target can't be touched gives up and lets its stage pass.
class TutorialPointerView : public TutorialPopup {
    RECORD(TutorialPointerView, TutorialPopup)
    FIELD(Ref<GameObject>, btn_touch);  // the whole screen
    FIELD(Ref<Sprite>, shade);
    FIELD(Ref<GameObject>, cloneRoot);
    FIELD(Ref<GameObject>, marks);  // holds all that follows
    FIELD(Ref<Sprite>, circle);
    FIELD(Ref<GameObject>, icon_hand);
    FIELD(Ref<GameObject>, icon_handReverse);
    FIELD(Ref<GameObject>, circle_particle);
    FIELD(Ref<Label>, lb_tap);

    Ref<GameObject> Target() const;                             // none while it isn't shown
    static bool IsRound(PointerShapeType shape, Vector2 size);  // the hole

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDisable() override;
    void OnShow() override;
    void OnClick(Ref<GameObject> object) override;
    void OnDrag(Ref<GameObject> object) override;
    void OnBack() override { OnClick(anchor->gameObject); }

private:
    const PointerTutParameter& Parameter() const { return *stage->Pointer(); }
    bool Darkens() const;
    void ShowShape();
    void Follow(const Ref<GameObject>& target);
    void PlaceClone(const Ref<GameObject>& target);
    void PlaceHole(const Rect& area);
    void PlaceWords(const Rect& area);
    float SignBeyond(const Rect& area, float side) const;
    bool Answers(const Ref<GameObject>& touched) const;
    Ref<TouchArea> UnderHand() const;
    bool CanBeTouched(const Ref<GameObject>& target) const;
    bool IsCovered(const Ref<GameObject>& target) const;
    void Answer();

    Ref<GameObject> clone;
    Ref<DragScroll> heldScroll;
    Ref<ui_services::ParticleRunAroundFx> particleRunAroundFx;
    float outOfReach = 0;  // seconds
};

}
