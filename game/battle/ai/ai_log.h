#pragma once
#include "engine/core/describe.h"

namespace battle {
using namespace engine;

// Which of a mind's decisions are traced. Nothing is written unless the first two are on.
class GameAILogTools : public Object {
    RECORD(GameAILogTools)
    FIELD(bool, enable) = false;
    FIELD(bool, AI_enableLog) = false;
    FIELD(bool, AI_logChangeState) = false;
    FIELD(bool, AI_logCooldown) = false;
    FIELD(bool, AI_logRecoveryTime) = false;
    FIELD(bool, AI_logTrigger) = false;
    FIELD(bool, AI_logPrepare) = false;
    FIELD(bool, AI_logDamgeTaken) = false;
    FIELD(bool, AI_logCurrentState) = false;
    FIELD(bool, AI_logBuffDuration) = false;
};

// The trace for developers who tune minds. Before you build a text for it, ask whether its switch is on.
class GameAILog {
public:
    static GameAILogTools& Tools();

    static void Log(std::string_view text);
    static void AILog(std::string_view text) { LogIf(Tools().AI_enableLog, text); }
    static void LogAIChangeState(std::string_view text) { LogIf(Tools().AI_logChangeState, text); }
    static void LogAIState(std::string_view text) { LogIf(Tools().AI_logCurrentState, text); }
    static void LogAITriggerPoint(std::string_view text) { LogIf(Tools().AI_logTrigger, text); }
    static void LogAIPrepare(std::string_view text) { LogIf(Tools().AI_logPrepare, text); }
    static void LogAIGlobalCooldown(std::string_view text) { LogIf(Tools().AI_logCooldown, text); }
    static void LogRecovery(std::string_view text) { LogIf(Tools().AI_logRecoveryTime, text); }
    static void LogAIInterruptHp(std::string_view text) { LogIf(Tools().AI_logDamgeTaken, text); }
    static void LogAIBuffDuration(std::string_view text) { LogIf(Tools().AI_logBuffDuration, text); }

private:
    static void LogIf(bool on, std::string_view text) {
        if (on) Log(text);
    }
};

}
