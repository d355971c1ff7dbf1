/*
 * Reports the creation of a hero and the investment in a mastery. Each function picks the metric
 * and passes on a function that builds the event's values.
 */
#include "game/services/analytics/hero_events.h"
#include "engine/core/log.h"

namespace services {

// The count selects the metric, from 1: a count of 2 takes names[1], the second-time event. Counts
// of 0 or 5 are logged as an error and nothing is sent.
void SendPlayerProgressionCreateHero(config::CharacterName characterName, int count, int source) {
    using enum MetricName;
    constexpr MetricName names[] = {PlayerProgressionCreateHero1stTime, PlayerProgressionCreateHero2ndTime,
                                    PlayerProgressionCreateHero3rdTime, PlayerProgressionCreateHero4thTime};
    constexpr const char* sources[] = {"free", "levelRequired", "paid"};
    if (count < 1 || count > std::ssize(names))
        return LogError("Undefined metric name for CreateHero metric with count = {}", count);
    Metric::Send(names[count - 1], [&] {
        // Source 1 becomes "levelRequired"; a number outside 0 to 2 still sends the event, with an
        // empty source.
        return CustomEventData(characterName)
            .AddHeroId(std::to_string(int(characterName)))
            .AddSource(source >= 0 && source < std::ssize(sources) ? sources[source] : "");
    });
}

void SendCoreLoopInvestMastery(const CoreloopData& data, const std::string& masteryName, int levelBefore,
                               int totalLevelAfter) {
    Metric::Deliver(MetricName::CoreloopInvestMastery, [&] {
        return data.Common()
            .AddMasteryName(masteryName)
            .AddMasterySubLevel(levelBefore)
            .AddMasteryTotalLevel(totalLevelAfter);
    });
}

}
