#pragma once
#include "engine/render/model.h"

namespace battle {
using namespace engine;

// The room that a screen leaves for the hero on display. Whatever stands below the first shared root (he, his wings,
// his pet) is put on the floor of this object's widget, and made as large as fits, up to `largest`. His blows may reach
// beyond it. Popups over a screen that has a hero of its own use the second root.
class ModelStage : public Component {
    RECORD(ModelStage, Component)
    FIELD(Ref<GameObject>, anchor);  // what the screen gives its LoadModelLogic; the stage moves it
    FIELD(bool, isSecond) = false;
    FIELD(Ref<GameObject>, ownRoot);  // of a model that stands among the widgets
    FIELD(float, largest) = 1;

    Ref<GameObject> Root() const;

protected:
    void OnLateFrame() override;
    void OnDisable() override;

private:
    Bounds Room(const Ref<GameObject>& root) const;
    void Measure(const Ref<GameObject>& root);
    Ref<GameObject> fitted;
    std::vector<Ref<Surface>> measured;
    Bounds extent;  // of those, in the root's space
};

}
