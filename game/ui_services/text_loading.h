#pragma once
#include "engine/ui/widgets.h"

namespace ui_services {
using namespace engine;

// A text that waits: its dots come and go while Update is called.
class TextLoading {
public:
    TextLoading() = default;
    TextLoading(Ref<Label> label, std::string text) : label(std::move(label)), text(std::move(text)) { Update(0); }
    void Update(float deltaTime) {
        time = std::fmod(time + deltaTime, 3 * interval);
        label->text = text + std::string("...").substr(0, std::size_t(time / interval) + 1);
    }
    void UpdateText(std::string to) { text = std::move(to); }

private:
    static constexpr float interval = 0.3f;
    Ref<Label> label;
    std::string text;
    float time = 0;
};

}
