#pragma once
#include "engine/core/log.h"
#include <concepts>

namespace engine {

void LogEscaped(LogLevel level, std::string_view doing) noexcept;

// As Guard(call), for what the game can go on without: the log names what was being done, at a level of one's choice.
//     Guard(LogLevel::Error, "new day", [&] { ResetQuests(); });
template <class F>
void Guard(LogLevel level, std::string_view doing, F&& call) noexcept {
    try {
        call();
    } catch (...) {
        LogEscaped(level, doing);
    }
}
// Where the call is made so often that its words must cost nothing, a function makes them for the log.
template <std::invocable Words, class F>
void Guard(LogLevel level, const Words& doing, F&& call) noexcept {
    try {
        call();
    } catch (...) {
        LogEscaped(level, doing());
    }
}
template <class F>
void Guard(LogLevel level, F&& call) noexcept {
    Guard(level, {}, call);
}

}
