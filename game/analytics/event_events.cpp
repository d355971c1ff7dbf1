/*
 * Sends the tokens and claims of the event war, and a level with a day count or mile for the
 * seasonal events. The event war's senders read the current hero; the seasonal ones take a level
 * from the caller and carry no hero name. The two lookups at the end turn a day or quest count
 * into an event name, by stepping from the first name of a family.
 */
#include "game/analytics/event_events.h"
#include "game/analytics/base_data.h"

namespace services {

static CustomEventData HeroAndLevel() {
    const BaseData hero;
    return CustomEventData(hero.CharacterName()).AddLevel(hero.Level());
}

void SendEventWarTokenIn(int token, int quantity, player_data::RewardReason source) {
    Metric::Send(MetricName::FeatureEventWarTokenIn,
                 [&] { return HeroAndLevel().AddToken(token).AddQuantity(quantity).AddSource(ToText(source)); });
}

void SendEventWarClaim(int rewardId, int token) {
    Metric::Send(MetricName::FeatureEventWarClaim,
                 [&] { return HeroAndLevel().AddRewardId(rewardId).AddToken(token); });
}

void SendFeatureAnni(MetricName name, int level, int continuousDayCount) {
    Metric::Send(name, [&] {
        return CustomEventData().AddLevel(Level{level}.Value()).AddContinuousDayCount(continuousDayCount);
    });
}

void SendFeatureXmas(MetricName name, int level, int mile) {
    Metric::Send(name, [&] { return CustomEventData().AddLevel(Level{level}.Value()).AddMile(mile); });
}

void SendFeatureXmasLogin(MetricName name, int level, int mile, int dayLeft) {
    Metric::Send(name,
                 [&] { return CustomEventData().AddLevel(Level{level}.Value()).AddDayLeft(dayLeft).AddMile(mile); });
}

// The names of a family follow each other, as its days and quests do.
static MetricName Following(MetricName first, int steps, int count) {
    if (steps < 0 || steps >= count) Raise(ErrorKind::MissingKey, "there is no event for this day or quest");
    return MetricName(int(first) + steps);
}
MetricName GetMetricNameForAnniversaryLoginOfDay(int day) {
    return Following(MetricName::FeatureAnniLoginDay1, day - 1, 7);
}
MetricName GetMetricNameForAnniversaryQuest(int questCount) {
    // 12 gives step 1, the second name; 7 is no multiple of 6 and 0 gives -1, so both raise, as
    // does 24 with step 3.
    return Following(MetricName::FeatureAnniQuest6, questCount % 6 == 0 ? questCount / 6 - 1 : -1, 3);
}

}
