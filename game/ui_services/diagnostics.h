#pragma once
#include "engine/core/log.h"
#include "engine/ui/widgets.h"
#include <deque>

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

// Shows the last lines of the log, warnings aside.
class OnScreenLog : public Component {
    RECORD(OnScreenLog, Component)
    static constexpr std::size_t mostEntries = 14;
    FIELD(Ref<Label>, label);
    std::string myLog;
    std::deque<std::string> myLogQueue;

protected:
    void OnEnable() override { LogStream::Lines().Add(this, &OnScreenLog::Read); }
    void OnStart() override;
    void OnDisable() override { LogStream::Lines().Remove(this, &OnScreenLog::Read); }

private:
    void Read(const LogLine& line);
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
