#pragma once
#include "game/battle/world/entity.h"

namespace battle {
using namespace engine;

class EntityReference;

// Gives a fighter an outline from the beginning of his blow until he strikes or is stopped: thick at first, then thin.
class WindUpOutline : public Component {
    RECORD(WindUpOutline, Component)

public:
    std::optional<float> SinceWindUp() const { return sinceWindUp; }  // in seconds, while he winds up

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    float WantedBreadth() const;
    void Show(float newBreadth);
    Ref<EntityReference> reference;
    std::optional<float> sinceWindUp;
    float breadth = 0;  // as it is shown
    Ref<Material> ring;
};

}
