/*
 * Looks up controller layouts by id or by form and style; the first match in list order wins, and
 * the first layout serves where none matches.
 */
#include "game/config/controller_layouts.h"

namespace config {

static Registered<ControllerLayoutConfig> registered;

const ControllerLayout& ControllerLayoutConfig::GetLayout(int id) const {
    for (auto& layout : layouts)
        if (layout.id == id) return layout;
    return First();
}

const ControllerLayout& ControllerLayoutConfig::GetLayouts(ControllerForm form, ControllerStyle style) const {
    for (auto& layout : layouts)
        if (layout.form == form && layout.style == style) return layout;
    return First();
}

const ControllerLayout& ControllerLayoutConfig::First() const {
    // An empty list raises, since the returned reference must name something.
    if (layouts.empty()) Raise(ErrorKind::Index, "there is no controller layout");
    return layouts.front();
}

}
