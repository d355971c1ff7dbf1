#pragma once
#include "engine/scene/scene.h"

namespace engine {

// On the object of an input: each letter is shown as a dot.
class SecretText : public Component {
    RECORD(SecretText, Component)
};

}
