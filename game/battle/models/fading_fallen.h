#pragma once
#include "engine/scene/scene.h"

namespace battle {
using namespace engine;

class EntityReference;

// On a monster's model: once he has fallen, he fades away in the smoke of his end.
class FadingFallen : public Component {
    RECORD(FadingFallen, Component)
protected:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void Show(float alpha);
    Ref<EntityReference> reference;
    float shown = 1;
};

}
