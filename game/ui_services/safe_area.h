#pragma once
#include "engine/ui/widgets.h"

namespace ui_services {
using namespace engine;

ENUM(SafeAreaMode, UIPanel = 0, Camera)

// Keeps a camera's picture, or a panel, clear of the notch on the screens that have one. It fits when it starts, and
// again at ExecuteScale.
class SafeAreaController : public Component {
    RECORD(SafeAreaController, Component)
    FIELD(SafeAreaMode, mode) = SafeAreaMode::UIPanel;
    FIELD(Rect, cameraRect) = Rect{0.05f, 0, 0.9f, 1};  // parts of the screen
    FIELD(Vector2, panelSize) = Vector2{1404, 720};
    void ExecuteScale();

protected:
    void OnStart() override { ExecuteScale(); }

private:
    void FitPanel(bool hasNotch);
};

}
