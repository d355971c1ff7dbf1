#pragma once
#include "engine/ui/widgets.h"

namespace engine {

// What panels and widgets know of each other; for the widgets' own sources.
struct Interface {
    static inline std::vector<Panel*> panels;  // live ones, in the order in which they were enabled
    static inline bool stale = false;          // something came, went or moved in the tree
    static inline int fonts = 0;               // counts their changes, as texts then lie differently
    static constexpr float unseen = 0.001f;    // less alpha than this
    static constexpr float margin = 40;        // by which shadows may leave a widget

    static void Settle();
    static Rect ScreenFor(Layer layer, const Matrix& toSpace);
    static const std::vector<Ref<Widget>>& WidgetsOf(const Panel& panel) { return panel.widgets; }

private:
    static void Walk(const Ref<GameObject>& object, Ref<Panel> panel, Ref<Widget> above);
};

}
