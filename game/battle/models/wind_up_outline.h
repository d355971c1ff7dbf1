#pragma once
#include "game/battle/world/entity.h"

namespace battle {
using namespace engine;

// Among others, a monster has an outline from the moment when he begins a blow until he strikes or is stopped: thick at
// first, then thin. Alone he needs none.
class WindUpOutline : public Component {
    RECORD(WindUpOutline, Component)

public:
    std::optional<float> SinceWindUp() const { return sinceWindUp; }  // in seconds, while he winds up

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    bool StandsAmongOthers() const;
    float WantedBreadth() const;
    void Show(float newBreadth);
    std::optional<float> sinceWindUp;
    float breadth = 0;  // as it is shown
};

}
