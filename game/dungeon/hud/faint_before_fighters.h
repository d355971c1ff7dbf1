#pragma once
#include "engine/scene/scene.h"

namespace dungeon {
using namespace engine;

// On a widget that lies over the field: it grows faint, with all on it, while a fighter is behind.
class FaintBeforeFighters : public Component {
    RECORD(FaintBeforeFighters, Component)
    FIELD(float, faintest) = 0.25f;

protected:
    void OnLateFrame() override;

private:
    bool HidesSomebody() const;
};

}
