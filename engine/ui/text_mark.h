#pragma once
#include "engine/ui/widgets.h"

namespace engine {

// Below an input: lies behind its text while all of that is marked.
class TextMark : public Component {
    RECORD(TextMark, Component)
public:
    void Show(Label& text, bool isMarked);
};

}
