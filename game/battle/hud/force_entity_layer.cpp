#include "engine/scene/scene.h"

namespace battle {
using namespace engine;

// Keeps its object on one layer, whatever is done to the model above it.
class ForceEntityLayer : public Component {
    RECORD(ForceEntityLayer, Component)
    FIELD(Layer, layerName) = Layer::Default;

protected:
    void OnFrame() override {
        if (gameObject->layer != layerName) gameObject->SetLayer(layerName, false);
    }
};

static Registered<ForceEntityLayer> forceEntityLayer;

}
