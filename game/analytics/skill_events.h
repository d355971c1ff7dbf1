#pragma once
#include "game/analytics/coreloop_data.h"

// What players do with skill points. `skillPoint` counts those that weren't bought.
namespace services {

void SendCoreloopInvestSkillPoint(const CoreloopData& data, int skillPoint, int purchasedSkillPoint,
                                  const SkillIdRuneId& target);
void SendCoreloopUninvestSkillPoint(const CoreloopData& data, int skillPoint, int purchasedSkillPoint,
                                    const SkillIdRuneId& target);
void SendCoreloopPurchaseSkillPoint(const CoreloopData& data, int skillPoint, int purchasedSkillPoint, int quantity);

}
