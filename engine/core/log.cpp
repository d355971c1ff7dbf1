#include "engine/core/log.h"
#include "engine/core/guard.h"
#include "engine/core/posted.h"
#include <atomic>
#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

namespace engine {

static std::atomic<bool> enabled[] = {true, true, true, true};

static spdlog::logger& Output() {
    static auto logger = [] {
        auto made = spdlog::stderr_color_mt("game");
        made->set_pattern("%H:%M:%S.%e %^%l%$ %v");
        return made;
    }();
    return *logger;
}

static void Deliver(const LogLine& line) {
    static bool delivering = false;
    if (!OnMainThread() || delivering) {
        Post([line] { Deliver(line); });
        return;
    }
    delivering = true;
    struct End {
        ~End() { delivering = false; }
    } end;
    try {
        LogStream::Lines()(line);
    } catch (const std::exception& error) {
        Output().error("a reader of the log failed: {}", error.what());
    }
}

static void Write(const LogLine& line) {
    static constexpr spdlog::level::level_enum levels[] = {spdlog::level::info, spdlog::level::warn, spdlog::level::err,
                                                           spdlog::level::critical};
    static const bool showRoutine = std::getenv("LANTERN_VERBOSE");  // they would bury the real errors
    if (!line.routine || showRoutine)
        Output().log(levels[int(line.level)], "{}{}{}", line.message, line.trace.empty() ? "" : "\n", line.trace);
    Deliver(line);
}

void WriteLog(LogLevel level, fmt::string_view text, fmt::format_args values, bool routine) {
    if (enabled[int(level)]) Write({level, fmt::vformat(text, values), {}, routine});
}

static std::string Trace(const std::exception& error) {
    auto* own = dynamic_cast<const Error*>(&error);
    return own ? own->Trace() : TypeName(typeid(error));
}
std::string ErrorText(const std::exception& error) { return fmt::format("{}\n{}", error.what(), Trace(error)); }
static void LogCaught(LogLevel level, const std::exception& error, std::string_view doing) {
    if (enabled[int(level)])
        Write({level, fmt::format("{}{}{}", doing, doing.empty() ? "" : ": ", error.what()), Trace(error)});
}
void LogException(const std::exception& error, std::string_view doing) { LogCaught(LogLevel::Exception, error, doing); }

void LogEscaped() noexcept { LogEscaped(LogLevel::Exception, {}); }
void LogEscaped(LogLevel level, std::string_view doing) noexcept {
    try {
        throw;
    } catch (const std::exception& error) {
        LogCaught(level, error, doing);
    } catch (...) {
        LogError("something that is no error was thrown");
    }
}

void LogStream::Enable(LogLevel level, bool on) { enabled[int(level)] = on; }
bool LogStream::Enabled(LogLevel level) { return enabled[int(level)]; }
CallbackList<LogLine>& LogStream::Lines() {
    static CallbackList<LogLine> lines;
    return lines;
}

}
