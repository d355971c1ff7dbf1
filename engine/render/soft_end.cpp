#include "engine/render/afterimage.h"
#include "engine/scene/scene.h"

namespace engine {

// On a screen, or on the darkness behind a popup: when it goes, it fades.
class SoftEnd : public Component {
    RECORD(SoftEnd, Component)

protected:
    void OnDisable() override { Afterimage::Fade(); }
};

static const Registered<SoftEnd> registered;

}
