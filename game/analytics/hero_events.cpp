/*
 * Reports the steps of a hero's growth as analytics events. Each function picks a metric name and
 * hands Metric a lambda that builds the values. Metric calls it inside its guard before returning,
 * so capturing the arguments by reference is enough, and a failure while building costs the event
 * but does not reach the caller. The mastery event takes Metric::Deliver, the others Metric::Send.
 */
#include "game/analytics/hero_events.h"
#include "engine/core/log.h"

namespace services {

// A count of 1 picks the 1stTime event and 4 the 4thTime one; 0 or 5 logs an error and sends
// nothing. A source out of range is treated more mildly: the event still goes, with an empty
// source.
void SendPlayerProgressionCreateHero(config::CharacterName characterName, int count, int source) {
    using enum MetricName;
    constexpr MetricName names[] = {PlayerProgressionCreateHero1stTime, PlayerProgressionCreateHero2ndTime,
                                    PlayerProgressionCreateHero3rdTime, PlayerProgressionCreateHero4thTime};
    // Indexed by source, so the order carries the meaning: 2 gives "paid".
    constexpr const char* sources[] = {"free", "levelRequired", "paid"};
    if (count < 1 || count > std::ssize(names))
        return LogError("Undefined metric name for CreateHero metric with count = {}", count);
    Metric::Send(names[count - 1], [&] {
        return CustomEventData(characterName)
            .AddHeroId(std::to_string(int(characterName)))
            .AddSource(source >= 0 && source < std::ssize(sources) ? sources[source] : "");
    });
}

void SendPlayerProgressionLevelUp(const PlayerProgressionData& data) {
    Metric::Send(MetricName::PlayerProgressionLevelUp, [&] { return data.Common(); });
}

// The six rarities are all strings, so swapped arguments compile and end up under the wrong slot.
void SendPlayerProgressionLevelUpDetail(const BaseData& baseData, const std::string& weaponRarity,
                                        const std::string& helmetRarity, const std::string& chestRarity,
                                        const std::string& pantRarity, const std::string& amuletRarity,
                                        const std::string& ringRarity) {
    Metric::Send(MetricName::PlayerProgressionLevelUpDetail, [&] {
        return CustomEventData(baseData.CharacterName())
            .AddLevel(baseData.Level())
            .AddWeaponRarity(weaponRarity)
            .AddHelmetRarity(helmetRarity)
            .AddChestRarity(chestRarity)
            .AddPantRarity(pantRarity)
            .AddAmuletRarity(amuletRarity)
            .AddRingRarity(ringRarity);
    });
}

void SendPlayerProgressionUnlockDungeonNode(const PlayerProgressionData& data) {
    Metric::Send(MetricName::PlayerProgressionUnlockDungeonNode, [&] { return data.Common(); });
}

void SendPlayerProgressionFirstTimeClearDungeon(const PlayerProgressionData& data, int failCount) {
    Metric::Send(MetricName::PlayerProgressionFirstTimeClearDungeon,
                 [&] { return data.Common().AddFailCount(failCount); });
}

void SendCoreLoopInvestMastery(const CoreloopData& data, const std::string& masteryName, int levelBefore,
                               int totalLevelAfter) {
    // Deliver goes past Sender, so listeners on Sender::onSend do not see this event. The sub
    // level is from before the investment, the total from after it.
    Metric::Deliver(MetricName::CoreloopInvestMastery, [&] {
        return data.Common()
            .AddMasteryName(masteryName)
            .AddMasterySubLevel(levelBefore)
            .AddMasteryTotalLevel(totalLevelAfter);
    });
}

}
