#pragma once
#include "engine/scene/scene.h"

namespace dungeon {
using namespace engine;

// On a widget that lies over the field: it grows faint, with all on it but health bars, while a fighter is behind.
class FaintBeforeFighters : public Component {
    RECORD(FaintBeforeFighters, Component)
    FIELD(float, faintest) = 0.25f;
    FIELD(Ref<GameObject>, part);  // the one that must not hide anybody; none: the whole widget

protected:
    void OnLateFrame() override;

private:
    bool HidesSomebody() const;
};

}
