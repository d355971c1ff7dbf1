/*
 * Fetches the trace switches once and puts a clock stamp before each line that gets through.
 */
#include "game/battle/ai/ai_log.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/scene/assets.h"

namespace battle {

static const Registered<GameAILogTools> switches;

GameAILogTools& GameAILog::Tools() {
    static GameAILogTools& tools = *Assets::Settings<GameAILogTools>();
    return tools;
}

void GameAILog::Log(std::string_view text) {
    if (!Tools().AI_enableLog || !Tools().enable) return;
    constexpr int hoursAhead = 7;
    Date now(Time::Utc());
    // The remainder is the part of the current second, here turned into 0 to 999. Half a second
    // gives 500, and the division below makes it 0.5.
    auto millisecond = now.ticks % TimeSpan::second / (TimeSpan::second / 1000);
    std::string fraction = ToText(float(millisecond) / 1000);
    engine::Log("( {}:{}:{}:{} ){}", now.Hour() + hoursAhead, now.Minute(), now.Second(), fraction, text);
}

}
