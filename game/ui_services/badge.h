#pragma once
#include "engine/ui/widgets.h"

namespace ui_services {
using namespace engine;

// The red dot on a button or tab. While it is active it asks its question ten times a second.
//     class RuneInventoryTabNotify : public AbsButtonNotify {
//         RECORD(RuneInventoryTabNotify, AbsButtonNotify)
//         bool IsNotify() override { return …; }
//     };
class AbsButtonNotify : public Component {
    RECORD(AbsButtonNotify, Component)
    FIELD(Ref<GameObject>, icon_notify);       // shown for a yes; may be none
    FIELD(Ref<GameObject>, incon_not_notify);  // shown for a no; may be none
    static constexpr float DELAY = 0.1f;

    virtual bool IsNotify() = 0;
    virtual void CheckIconNotify();

protected:
    void OnCreate() override;
    void OnEnable() final;
    virtual void onEnable() {}  // each time it is shown
    void OnFrame() override;

private:
    float time = 0;
};

}
