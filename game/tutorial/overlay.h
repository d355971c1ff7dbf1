#pragma once
#include "engine/ui/widgets.h"
#include "game/tutorial/stages.h"

namespace engine {
class DragScroll;
}
namespace ui_services {
class ParticleRunAroundFx;
}

// What the tutorial lays over every screen.
namespace tutorial {

// Shows one stage and tells it the player's answer. It hears every touch of the interface, and the back key.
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
    virtual void OnPress(Ref<GameObject>, bool) {}
    virtual void OnBack() = 0;

    Ref<TutorialStage> stage;  // none once it has been answered

private:
    bool IsListening() const { return ActiveAndEnabled() && stage; }
};

// ---- Dialog

struct NpcFigure {
    RECORD(NpcFigure)
    FIELD(TutorialNpc, npc) = TutorialNpc::None;
    FIELD(std::string, model);
    FIELD(std::string, animationName) = "Idle";
    FIELD(float, scale) = 200;  // units of the interface for one of the world
    FIELD(Vector2, offset);     // of one who faces right
};

// One figure behind the dialog box.
class ShowNpcController : public Component {
    RECORD(ShowNpcController, Component)
    static constexpr float TWEEN_POSITION_DURATION = 0.3f;

    void LoadNpc(const NpcFigure& figure, const NpcRequest& request);
    void UpdateRequest(const NpcRequest& request);
    void Active();  // it speaks
    void UpdateAlpha(bool isMain);
    void CompleteDialog();
    bool enableMoveWhenStart = false;

private:
    float XOf(Position position) const;
    void Move(Position to, NpcFace faceThere = NpcFace::None);
    void Face(NpcFace face);

    Ref<GameObject> model;
    NpcRequest npcRequest;
};

// The first touch finishes the line, the second goes on.
class TutorialDialogView : public TutorialPopup {
    RECORD(TutorialDialogView, TutorialPopup)
    FIELD(Ref<Label>, name);
    FIELD(Ref<Label>, text);
    FIELD(Ref<Typewriter>, typewriterEffect);
    FIELD(std::vector<Ref<GameObject>>, dot);  // shown with a name
    FIELD(Ref<GameObject>, btn_skip);
    FIELD(Ref<GameObject>, btn_next);
    FIELD(Ref<GameObject>, leftPivot);  // the figures' floor
    FIELD(std::vector<NpcFigure>, figures);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnShow() override;
    void OnClick(Ref<GameObject> object) override;
    void OnBack() override { OnClick(btn_next); }

private:
    void FillText(const DialogTutParameter& line);
    void ActiveNpc(const DialogTutParameter& line);
    void Place(const NpcRequest& request);
    void OnTextFinished();

    bool finishTextEffect = false;
    TutorialNpc mainNpc = TutorialNpc::None;
    std::map<TutorialNpc, Ref<ShowNpcController>> npcControllers;
};

// ---- Pointers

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

    Ref<GameObject> Target() const;                            // none while it isn't shown
    static bool IsRound(PointerShapeTye shape, Vector2 size);  // the hole

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDisable() override;
    void OnShow() override;
    void OnClick(Ref<GameObject> object) override;
    void OnDrag(Ref<GameObject> object) override;
    void OnPress(Ref<GameObject> object, bool pressed) override;
    void OnBack() override { OnClick(anchor->gameObject); }

private:
    const PointerTutParameter& Parameter() const { return *stage->Pointer(); }
    bool Darkens() const;
    void ShowShape();
    void Follow(const Ref<GameObject>& target);
    void PlaceClone(const Ref<GameObject>& target);
    void PlaceHole(const Rect& area);
    void PlaceWords(const Rect& area);
    bool Answers(const Ref<GameObject>& touched) const;
    bool CanBeTouched(const Ref<GameObject>& target) const;
    void Answer();

    Ref<GameObject> clone;
    Ref<DragScroll> heldScroll;
    Ref<ui_services::ParticleRunAroundFx> particleRunAroundFx;
    float outOfReach = 0;  // seconds
};

// The overlay itself: the two views, and four blockers that swallow touches around the view's anchor.
class TutorialContainer : public Component {
    RECORD(TutorialContainer, Component)
    FIELD(Ref<TutorialDialogView>, dialog);
    FIELD(Ref<TutorialPointerView>, pointer);
    FIELD(std::vector<Ref<Widget>>, blockers);  // left, right, bottom, top

    void Show(const Ref<TutorialStage>& stage);
    void Hide(const TutorialStage& stage);  // its view
    void Hide();

protected:
    void OnLateFrame() override;

private:
    void ShowView(const Ref<TutorialStage>& stage);
    void AnchorBlockers(const Ref<GameObject>& open);
};

}
