/*
 * Builds the analytics events of dungeon and tower runs and hands them to Metric. Plain events are
 * sent at once from a lambda that adds fields to the hero's common data. Deaths and the victory
 * wait inside Metric as pending events, found again by the names die and win, so this code keeps
 * no state of its own. Both must be set up when the run is entered: potions then raise the count
 * in the death event, and the victory gets its gains just before it is finished.
 */
#include "game/analytics/run_events.h"
#include "game/analytics/metric.h"
#include "game/config/dungeons/tower_config.h"

namespace services {
namespace {

constexpr MetricName die = MetricName::PlayerProgressionDieInDungeonMode;
constexpr MetricName win = MetricName::PlayerProgressionWinDungeonMode;

// Kept among the timed events, but never started or ended.
class DieInDungeonMode : public DurationMetric {
public:
    explicit DieInDungeonMode(const PlayerProgressionData& data) : DurationMetric(die), playerProgressionData(data) {}
    void OnSend() override {
        Metric::Send(die, [&] { return playerProgressionData.Common().AddHpPotionUsageCount(hpPotionUsageCount); });
    }
    PlayerProgressionData playerProgressionData;
    // Not reset when a death is sent, so it is a running total: two potions before the first death
    // report 2, and one more before the second reports 3.
    int hpPotionUsageCount = 0;
};

// The time measured by the tracking is reported as the current playing time, and the common
// playing time is taken out.
class WinDungeonMode : public DurationMetric {
public:
    explicit WinDungeonMode(const PlayerProgressionData& data) : DurationMetric(win), playerProgressionData(data) {}
    void OnSend() override {
        Metric::Send(win, [&] {
            return playerProgressionData.Common()
                .AddGainedExp(gains.exp)
                .AddGainedSoul(gains.soul)
                .AddGainedItemCount(GainedItemCount{gains.itemCount}.Value())
                .AddCurrentPlayingTime(Duration())
                .RemovePlayingTime();
        });
    }
    PlayerProgressionData playerProgressionData;
    DungeonGains gains;
};

// Callers read an empty reference as not tracking.
Ref<DieInDungeonMode> Deaths() { return Cast<DieInDungeonMode>(Metric::Get()->Pending(die)); }

}

void SendPlayerProgressionEnterDungeonMode(const PlayerProgressionData& data, bool expBoosterUsed, bool soulBoosterUsed,
                                           bool hpPotionUsed) {
    Metric::Send(MetricName::PlayerProgressionEnterDungeonMode, [&] {
        return data.Common()
            .AddUseExpBooster(expBoosterUsed)
            .AddUseSoulBooster(soulBoosterUsed)
            .AddUseHpPotion(hpPotionUsed);
    });
}

// Held without a start time, since a death reports a potion count and no duration.
void StartTrackPlayerProgressionDieInDungeonMode(const PlayerProgressionData& data) {
    Metric::Get()->Hold(Make<DieInDungeonMode>(data));
}

bool IsTrackingPlayerProgressionDieInDungeonMode() { return bool(Deaths()); }

void UseHpPotionOfPlayerProgressionDieInDungeonMode() {
    if (auto deaths = Deaths()) ++deaths->hpPotionUsageCount;
}

void SendPlayerProgressionDieInDungeonMode() {
    Metric::Try([] { Deaths()->OnSend(); });
}

void SendPlayerProgressionUseHpPotionInDungeonMode(const PlayerProgressionData& data, int currentHp, int maxHp) {
    Metric::Send(MetricName::PlayerProgressionUseHpPotionInDungeonMode, [&] {
        // The casts keep the fraction, so 30 of 120 gives 0.25. A maximum of zero or less gives 0
        // instead of a division by zero.
        float ratio = maxHp > 0 ? float(currentHp) / float(maxHp) : 0;
        return data.Common().AddCurrentHp(currentHp).AddMaxHp(maxHp).AddHpRatio(ratio);
    });
}

void SendPlayerProgressionResurrectInDungeonMode(const PlayerProgressionData& data) {
    Metric::Send(MetricName::PlayerProgressionRessurectInDungeonMode, [&] { return data.Common(); });
}

void SendPlayerProgressionLoseDungeonMode(const PlayerProgressionData& data, const std::string& reason) {
    Metric::Send(MetricName::PlayerProgressionLoseDungeonMode, [&] { return data.Common().AddLosingReason(reason); });
}

void StartTrackPlayerProgressionWinDungeonMode(const PlayerProgressionData& data, float startTime) {
    Metric::Get()->StartTrack(Make<WinDungeonMode>(data), startTime);
}

bool IsTrackingPlayerProgressionWinDungeonMode() { return Metric::Get()->IsTracking(win); }

void SendPlayerProgressionWinDungeonMode(const DungeonGains& gains, float currentTime) {
    // The gains must be in the pending event before Finish, because OnSend reads them from there;
    // left out, they would be reported as zeros.
    Metric::Try([&] { Cast<WinDungeonMode>(Metric::Get()->Pending(win))->gains = gains; });
    Metric::Get()->Finish(win, currentTime);
}

CustomEventData TowerPlayerProgressionData::Common() const {
    // The lookup turns the node id into a floor number: if id 1007 is floor 7, the event carries
    // Floor_7 and 1007. An id without a floor raises MissingKey.
    auto floor = config::GetConfig<config::BloodyTowerConfig>()->FindFloorById(nodeId);
    if (!floor) Raise(ErrorKind::MissingKey, fmt::format("Cannot find floor of id '{}'", nodeId));
    return CommonAt(fmt::format("Floor_{}", floor->floor), std::to_string(nodeId));
}

void SendPlayerProgressionEnterTowerMode(const TowerPlayerProgressionData& data) {
    Metric::Send(MetricName::PlayerProgressionEnterTowerMode, [&] { return data.Common(); });
}

void SendPlayerProgressionWinTowerMode(const TowerPlayerProgressionData& data) {
    Metric::Send(MetricName::PlayerProgressionWinTowerMode, [&] { return data.Common(); });
}

void SendPlayerProgressionLoseTowerMode(const TowerPlayerProgressionData& data, const std::string& reason) {
    Metric::Send(MetricName::PlayerProgressionLoseTowerMode, [&] { return data.Common().AddLosingReason(reason); });
}

}
