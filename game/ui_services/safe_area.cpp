/*
 * Compares the screen's size with a list of exact sizes, width first, and on a match narrows the
 * camera's viewport or sets the panel's clipping region.
 */
#include "game/ui_services/safe_area.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace ui_services {

static const Registered<SafeAreaController> registered;

static constexpr Vector2 specificSizes[] = {{1792, 828}, {2436, 1125}, {2688, 1242}};

void SafeAreaController::ExecuteScale() {
    const bool hasNotch = std::ranges::count(specificSizes, Utils::GetScreenSize()) > 0;
    if (mode == SafeAreaMode::UIPanel) return FitPanel(hasNotch);
    if (auto camera = Get<Camera>()) camera->viewport = hasNotch ? cameraRect : Rect{0, 0, 1, 1};
}

void SafeAreaController::FitPanel(bool hasNotch) {
    auto panel = Get<Panel>();
    if (!panel) return;
    panel->clipping = hasNotch ? Clipping::KeepInside : Clipping::None;
    if (!hasNotch) return;
    gameObject->SetLocalPosition(Vector3());
    panel->clipOffset = {};
    // Centred on the panel's origin: 1404 by 720 starts at -702, -360.
    panel->region = Rect{-panelSize.x / 2, -panelSize.y / 2, panelSize.x, panelSize.y};
}

}
