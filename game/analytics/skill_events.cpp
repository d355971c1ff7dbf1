/*
 * Reports how skill points are invested, taken back and bought. The three events begin with the
 * same two balances on top of the common data; investing and taking back then add the skill and
 * rune concerned, and buying adds the quantity.
 */
#include "game/analytics/skill_events.h"
#include "game/analytics/metric.h"

namespace services {

// Both counts are plain ints, so swapping them would compile and silently mix bought points with
// the others. Keep this order in the callers too.
static CustomEventData WithPoints(const CoreloopData& data, int skillPoint, int purchasedSkillPoint) {
    return data.Common().AddSkillPoint(skillPoint).AddPurchasedSkillPoint(purchasedSkillPoint);
}

void SendCoreloopInvestSkillPoint(const CoreloopData& data, int skillPoint, int purchasedSkillPoint,
                                  const SkillIdRuneId& target) {
    // Sent with Metric::Deliver, while its counterpart below uses Metric::Send; keep the
    // difference when changing the two together.
    Metric::Deliver(MetricName::CoreloopInvestSkillPoint,
                    [&] { return WithPoints(data, skillPoint, purchasedSkillPoint).AddSkillIdRuneId(target.Value()); });
}

void SendCoreloopUninvestSkillPoint(const CoreloopData& data, int skillPoint, int purchasedSkillPoint,
                                    const SkillIdRuneId& target) {
    Metric::Send(MetricName::CoreloopUninvestSkillPoint,
                 [&] { return WithPoints(data, skillPoint, purchasedSkillPoint).AddSkillIdRuneId(target.Value()); });
}

void SendCoreloopPurchaseSkillPoint(const CoreloopData& data, int skillPoint, int purchasedSkillPoint, int quantity) {
    Metric::Send(MetricName::CoreloopPurchaseSkillPoint,
                 [&] { return WithPoints(data, skillPoint, purchasedSkillPoint).AddQuantity(quantity); });
}

}
