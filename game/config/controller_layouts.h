#pragma once
#include "engine/scene/assets.h"

namespace config {
using namespace engine;

ENUM(ControllerForm, Form1 = 0, Form2)
ENUM(ControllerStyle, Default = 0, Swapped)

// One arrangement of the battle's buttons.
struct ControllerLayout {
    RECORD(ControllerLayout)
    FIELD(int, id) = 0;
    FIELD(std::string, prefabPath);  // a template with a SkillInputLayoutTemplate
    FIELD(ControllerStyle, style) = ControllerStyle::Default;
    FIELD(ControllerForm, form) = ControllerForm::Form1;
};

// The arrangements among which a player chooses. Where none fits, the first serves.
class ControllerLayoutConfig : public Object {
    RECORD(ControllerLayoutConfig)
    FIELD(std::vector<ControllerLayout>, layouts);

    static Ref<ControllerLayoutConfig> Get() { return Assets::Settings<ControllerLayoutConfig>(); }
    const ControllerLayout& GetLayout(int id) const;
    const ControllerLayout& GetLayouts(ControllerForm form, ControllerStyle style) const;

private:
    const ControllerLayout& First() const;
};

}
