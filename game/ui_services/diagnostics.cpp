/*
 * Sets which levels the log writes, mirrors log lines into a label and shows the frame rate. The
 * two components with an instance outlive scene changes and register themselves in OnCreate. Log
 * lines reach OnScreenLog::Read only between its OnEnable and OnDisable, while HUDFPS counts in
 * OnFrame and turns the counts into text in a task started by OnStart.
 */
#include "game/ui_services/diagnostics.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "game/records/preference_store.h"
#include <fmt/format.h>
#include "game/app/build_config.h"

namespace ui_services {

static Registered<HUDFPS, DebugLogOptions, OnScreenLog> registered;

void DebugLogOptions::OnCreate() {
    gameObject->KeepThroughScenes();
    instance = this;
    DoApply();
}

bool DebugLogOptions::IsDevelopmentBuild() {
#ifdef __OPTIMIZE__
    return app::BuildConfig::IsDevelopment();
#else
    return true;
#endif
}

static void EnableLevels(bool information, bool warnings, bool errors) {
    LogStream::Enable(LogLevel::Information, information);
    LogStream::Enable(LogLevel::Warning, warnings);
    LogStream::Enable(LogLevel::Error, errors);
}

void DebugLogOptions::DoApply() {
    // The three options matter only where this test fails: a development build with
    // enableAllForDevelopmentBuild set writes all three levels whatever they say.
    if (enableAllForDevelopmentBuild && IsDevelopmentBuild()) EnableAllLogs();
    else EnableLogsWithOptions();
}
void DebugLogOptions::EnableAllLogs() { EnableLevels(true, true, true); }
void DebugLogOptions::EnableLogsWithOptions() { EnableLevels(logInfo, logWarning, logError); }
void DebugLogOptions::EnableLogByConfig() {
    logInfo = logWarning = logError = true;
    DoApply();
}

void OnScreenLog::OnStart() {
    for (int i = 1; i <= 4; ++i) Log("Log{}", i);
}

// A record that is logged as a whole would push all other lines out of sight.
static std::string Shortened(const std::string& message) {
    constexpr int mostLetters = 300;
    return Length(message) > mostLetters ? Substring(message, 0, mostLetters) + " …" : message;
}

void OnScreenLog::Read(const LogLine& line) {
    if (line.level == LogLevel::Warning) return;
    const char* type = line.level == LogLevel::Information ? "Log"
                       : line.level == LogLevel::Error     ? "Error"
                                                           : "Exception";
    myLogQueue.push_back(fmt::format("\n [{}] : {}", type, Shortened(line.message)));
    // The trace is an entry of its own, and unlike the message it isn't shortened.
    if (line.level == LogLevel::Exception) myLogQueue.push_back("\n" + line.trace);
    myLog.clear();
    for (auto& entry : myLogQueue) myLog += entry;
    if (myLogQueue.size() > mostEntries) myLogQueue.pop_front();
    if (label) label->text = myLog;
}

void HUDFPS::OnCreate() {
    gameObject->KeepThroughScenes();
    instance = this;
    Enable = Preferences::GetBool(player_data::PreferenceStore::FPS);
}

void HUDFPS::OnStart() {
    Time::targetRate = 60;
    StartTask(Read());
}

void HUDFPS::OnFrame() {
    seconds += Time::RealDelta();
    ++frames;
    if (label->Enabled() != Enable) label->SetEnabled(Enable);
}

Routine HUDFPS::Read() {
    for (;; co_yield Seconds{frequency}) {
        // An average over the time since the last reading: 30 frames in 0.5 seconds give 60.
        // Before any time has been counted the rate is 0 instead of a division by zero.
        float rate = seconds > 0 ? float(frames) / seconds : 0;
        // fmt throws on a negative precision, so the field is forced into 0 to 10.
        label->text = fmt::format("FPS: {:.{}f}", rate, std::clamp(nbDecimal, 0, 10));
        label->color = rate >= 30 ? Color{} : rate > 10 ? Color::Hex(0xff4d5e) : Color::Hex(0xffc46b);
        seconds = 0;
        frames = 0;
    }
}

}
