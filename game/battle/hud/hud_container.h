#pragma once
#include "engine/ui/widgets.h"

namespace battle {
using namespace engine;

class HUDText;

// Below it hang the displays over all fighters' heads. In each picture it keeps their rising texts apart: a new one
// pushes on those above it, and two that fighters carry through each other change places. All stand above the names of
// fighters and below what lies along the screen's upper edge. Where that leaves no room, the name fades.
class HUDContainerView : public Component {
    RECORD(HUDContainerView, Component)
    static void KeepOff(const Ref<Label>& name);     // for as long as it is shown
    static void KeepBelow(const Ref<Widget>& part);  // of the upper edge, likewise

    static float RowHeight(float fontSize, float otherSize) { return (fontSize + otherSize) / 2 * 0.88f; }
    static inline std::vector<HUDText*> emitters;  // that are shown

protected:
    void OnLateFrame() override;
};

}
