#pragma once
#include "game/tutorial/dialog_view.h"
#include "game/tutorial/pointer_view.h"

namespace tutorial {

// What the tutorial lays over every screen: its two views, and four blockers that swallow touches around the view's
// anchor.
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
