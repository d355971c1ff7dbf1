#pragma once
#include "game/tutorial/tutorial_popup.h"

namespace tutorial {

struct NpcFigure {
    RECORD(NpcFigure)
    FIELD(TutorialNpc, npc) = TutorialNpc::None;
    FIELD(std::string, model);
    FIELD(std::string, animationName) = "Idle";
    FIELD(OrderedMap<std::string>, faces);  // the clips for lines, by their keys, that need another face
    FIELD(float, scale) = 200;              // units of the interface for one of the world
    FIELD(Vector2, offset);                 // of one who faces right
};

// One figure behind the dialog box.
class ShowNpcController : public Component {
    RECORD(ShowNpcController, Component)
    static constexpr float TWEEN_POSITION_DURATION = 0.3f;

    void LoadNpc(const NpcFigure& figure, const NpcRequest& request);
    void Wear(const std::string& clip);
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
    void OnDisable() override;
    void OnShow() override;
    void OnClick(Ref<GameObject> object) override;
    void OnBack() override { OnClick(btn_next); }

private:
    void FillText(const DialogTutParameter& line);
    void ActiveNpc(const DialogTutParameter& line);
    void Place(const NpcRequest& request);
    void OnTextFinished();
    const NpcFigure* Find(TutorialNpc npc) const;  // may be none

    double opened = 0;
    bool finishTextEffect = false;
    TutorialNpc mainNpc = TutorialNpc::None;
    std::map<TutorialNpc, Ref<ShowNpcController>> npcControllers;
};

}
