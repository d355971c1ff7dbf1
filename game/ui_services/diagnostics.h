#pragma once
#include "engine/ui/widgets.h"

namespace ui_services {
using namespace engine;

// Which levels of the log are written. A debug build writes all of them.
class DebugLogOptions : public Component {
    RECORD(DebugLogOptions, Component)
    static inline Ref<DebugLogOptions> instance;
    FIELD(bool, logInfo) = false;
    FIELD(bool, logWarning) = true;
    FIELD(bool, logError) = true;
    FIELD(bool, enableAllForDevelopmentBuild) = true;
    void DoApply();

protected:
    void OnCreate() override;
};

// The frame rate at the lower edge of the screen, when the player wants to see it.
class HUDFPS : public Component {
    RECORD(HUDFPS, Component)
    static inline Ref<HUDFPS> instance;
    FIELD(float, frequency) = 0.5f;  // seconds between readings
    FIELD(int, nbDecimal) = 1;
    FIELD(Ref<Label>, label);
    bool Enable = false;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    Routine Read();
    float seconds = 0;
    int frames = 0;
};

}
