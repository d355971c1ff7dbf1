#pragma once
#include "engine/ui/widgets.h"

namespace ui_services {
using namespace engine;

// Which levels of the log are written. A development build writes all of them.
class DebugLogOptions : public Component {
    RECORD(DebugLogOptions, Component)
    static inline Ref<DebugLogOptions> instance;
    FIELD(bool, logInfo) = false;
    FIELD(bool, logWarning) = true;
    FIELD(bool, logError) = true;
    FIELD(bool, enableAllForDevelopmentBuild) = true;

    static bool IsDevelopmentBuild();  // it isn't optimised, or its settings say so
    void DoApply();
    void EnableAllLogs();
    void EnableLogsWithOptions();
    void EnableLogByConfig();  // sets all three options

protected:
    void OnCreate() override;
    void OnStart() override { DoApply(); }
    void OnDestroy() override { EnableAllLogs(); }
};

// TODO(devtools): OnScreenLog, the last lines of the log over the picture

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
