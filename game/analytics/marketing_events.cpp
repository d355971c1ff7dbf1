/*
 * Sends marketing events whose names carry the count reached, and decides when a level is worth
 * reporting. The thresholds come from a remote text that is parsed on first use and then kept by
 * MarketingMetricManager. Level-ups are wired here: the feature listens to LevelReachedSignal,
 * asks IsReached and sends. The battle and login functions check no threshold themselves, so that
 * is up to their caller.
 */
#include "game/analytics/marketing_events.h"
#include "engine/core/text.h"
#include "game/analytics/metric.h"
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/config/remote/remote_settings.h"
#include "game/player_data/resource_commands.h"

namespace services {

// ---- Thresholds

static std::vector<int> ReadParameters() {
    const std::string text = config::FirebaseRemoteConfigUtils::GetString("mmp");
    std::vector<int> numbers;
    if (text.empty()) return numbers;
    // A part's place is its MarketingMetricType, so the order must be kept: in "434,126,25" the 25
    // at index 2 belongs to LevelUp.
    for (auto& part : Split(Replace(text, " ", ""), ",")) numbers.push_back(ToNumber(part, 0));
    return numbers;
}

int MarketingMetricManager::GetIntParameter(MarketingMetricType type) {
    // An empty text gives a vector that is empty but present, so it is not read again either.
    if (!parameters) parameters = ReadParameters();
    const auto place = std::size_t(type);
    return place < parameters->size() ? (*parameters)[place] : std::numeric_limits<int>::max();
}

// Tests for equality: with a threshold of 25, level 25 matches and 26 does not, which gives one
// report at the threshold instead of one for each level beyond it.
bool MarketingMetricManager::IsReached(MarketingMetricType type, int count) {
    return count == app::Service::Get<MarketingMetricManager>()->GetIntParameter(type);
}

// ---- Events

static CustomEventData Begin(const BaseData& hero) {
    return CustomEventData(hero.CharacterName())
        .AddLevel(hero.Level())
        .AddVersion(hero.Version())
        .AddPlayingTime(hero.PlayingTime());
}

// A battleCount of 434 gives the name "Marketing.PvPBattle_434".
void SendMarketingPvPBattle(const BaseData& baseData, int battleCount) {
    Metric::Send(
        MetricName::MarketingPvPBattle, [&] { return Begin(baseData).AddBattleCount(battleCount); },
        "_" + ToText(battleCount));
}

void SendMarketingDailyLoginClaimed(const BaseData& baseData, int dayCount) {
    Metric::Send(
        MetricName::MarketingDailyLoginClaimed, [&] { return Begin(baseData).AddDailyCount(ToText(dayCount)); },
        "_" + ToText(dayCount));
}

void SendMarketingLevelUp(const BaseData& baseData) {
    // The suffix calls Level() before Send's own guard begins, so this outer guard covers that
    // call too.
    Metric::Try([&] {
        Metric::Send(
            MetricName::MarketingLevelUp, [&] { return Begin(baseData); }, "_" + baseData.Level());
    });
}

static const app::Feature feature("marketing events", [](Context& context) {
    context.injectionBinder->Get<player_data::LevelReachedSignal>()->Add([](int level) {
        Metric::Try([level] {
            if (MarketingMetricManager::IsReached(MarketingMetricType::LevelUp, level)) SendMarketingLevelUp({});
        });
    });
});

}
