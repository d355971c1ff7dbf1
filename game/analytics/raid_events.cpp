/*
 * Reports raid seasons and raid battles. Season events add a seasonal code to the common values.
 * Battle events take a callable instead of finished data, and it is called inside the lambda given
 * to Metric::Send, so an error while collecting the battle's data is caught by the guard too.
 */
#include "game/analytics/raid_events.h"
#include "game/analytics/metric.h"
#include "game/records/raid_data.h"

namespace services {

// ---- Seasons

static void SendSeason(MetricName name, const CoreloopData& data, int seasonalCode) {
    Metric::Send(name, [&] { return data.Common().AddRaidSeasonalCode(seasonalCode); });
}
void SendCoreLoopJoinRaid(const CoreloopData& data, int seasonalCode) {
    SendSeason(MetricName::CoreloopJoinRaid, data, seasonalCode);
}
void SendCoreLoopClaimRaidSeasonalReward(const CoreloopData& data, int seasonalCode) {
    SendSeason(MetricName::CoreloopClaimRaidSeasonalReward, data, seasonalCode);
}

// ---- Battles

static CustomEventData ValuesOf(const RaidBattleMetric& battle) {
    // Shared by enter, win and lose, so the three can be compared field by field. It starts from
    // the character and level alone, not from Common().
    return CustomEventData(battle.data.CharacterName())
        .AddLevel(battle.data.Level())
        .AddCharacterPower(battle.characterPower)
        .AddBossPower(battle.bossPower)
        .AddDifficulty(ToText(battle.difficulty))
        .AddMode(battle.isMultiple ? "Multiple" : "Single")
        .AddRaidSeasonalCode(battle.seasonalCode);
}

void SendCoreLoopEnterRaid(RaidBattleValues battle) {
    Metric::Send(MetricName::CoreloopEnterRaid, [&] { return ValuesOf(battle()); });
}
void SendCoreLoopWinRaid(RaidBattleValues battle, int seconds) {
    Metric::Send(MetricName::CoreloopWinRaid, [&] { return ValuesOf(battle()).AddDuration(float(seconds)); });
}
// A lost battle has one of two reasons: "Timeout" when time ran out, otherwise "Die".
void SendCoreLoopLoseRaid(RaidBattleValues battle, bool isOutOfTime) {
    Metric::Send(MetricName::CoreloopLoseRaid,
                 [&] { return ValuesOf(battle()).AddLosingReason(isOutOfTime ? "Timeout" : "Die"); });
}

}
