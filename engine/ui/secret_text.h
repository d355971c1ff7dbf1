#pragma once
#include "engine/scene/scene.h"

namespace engine {

// On the object of an input: it keeps each sign as it came, unseen ones, too, so that what was typed so years ago still
// fits. Others tidy what is typed, so that what looks alike is alike.
class ExactText : public Component {
    RECORD(ExactText, Component)
};

// Likewise, and each letter is shown as a dot.
class SecretText : public ExactText {
    RECORD(SecretText, ExactText)
};

}
