#pragma once
#include "engine/core/callback.h"
#include <fmt/core.h>
#include <string>

namespace engine {

enum class LogLevel { Information, Warning, Error, Exception };

struct LogLine {
    LogLevel level;
    std::string message;
    std::string trace;     // of an exception
    bool routine = false;  // an error line that normal play writes
};

void WriteLog(LogLevel level, fmt::string_view text, fmt::format_args values, bool routine = false);

// Log("{} heroes loaded", count). A level that is switched off costs next to nothing.
template <class... A>
void Log(fmt::format_string<A...> text, A&&... values) {
    WriteLog(LogLevel::Information, text, fmt::make_format_args(values...));
}
template <class... A>
void LogWarning(fmt::format_string<A...> text, A&&... values) {
    WriteLog(LogLevel::Warning, text, fmt::make_format_args(values...));
}
template <class... A>
void LogError(fmt::format_string<A...> text, A&&... values) {
    WriteLog(LogLevel::Error, text, fmt::make_format_args(values...));
}
// An error line that is written in normal play too. Playtests fail on all others.
template <class... A>
void LogRoutineError(fmt::format_string<A...> text, A&&... values) {
    WriteLog(LogLevel::Error, text, fmt::make_format_args(values...), true);
}
// What was being done comes first: LogException(error, "daily reward").
void LogException(const std::exception& error, std::string_view doing = {});
std::string ErrorText(const std::exception& error);  // message, line break, trace

// Runs one piece of game code; what escapes it is logged and ends only that call.
void LogEscaped() noexcept;
template <class F>
void Guard(F&& call) noexcept {
    try {
        call();
    } catch (...) {
        LogEscaped();
    }
}

// The switches of the log and those who read along, always on the main thread.
class LogStream {
public:
    static void Enable(LogLevel level, bool on);
    static bool Enabled(LogLevel level);
    static CallbackList<LogLine>& Lines();
};

}
