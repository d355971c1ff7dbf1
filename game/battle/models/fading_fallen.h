#pragma once
#include "engine/scene/scene.h"

namespace battle {
using namespace engine;

class EntityReference;

// On a monster's model: from his last blow on he is a pale shape without a shadow, so that nobody takes him for one who
// fights. In the smoke of his end he fades away.
class FadingFallen : public Component {
    RECORD(FadingFallen, Component)
protected:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void ShowFallen(bool fallen);
    void Show(float alpha);
    Ref<EntityReference> reference;
    bool hasFallen = false;  // as it is shown
    float shown = 1;
};

}
