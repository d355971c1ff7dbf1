// Duels and raids. Only what they report is reckoned; their battles have playtests of their own.
#include "game/app/service.h"
#include "game/doors/feature_unlock.h"
#include "game/live/campaign/campaign_logic.h"
#include "game/records/arena_data.h"
#include "tests/soak/days.h"

namespace soak {
namespace {

using lobby::FeatureUtils;

const DailyHabit dueling("duels and raids", [](Day&) {
    if (FeatureUtils::IsUnlockFeature(app::FeatureName::Arena))
        live::ArenaRankListener{app::Service::Get<live::CampaignLogic>()}.OnUpdateRank(online::ArenaTier::GOLD,
                                                                                       online::ArenaDivision::ONE, 0);
    if (FeatureUtils::IsUnlockFeature(app::FeatureName::Raid))
        live::ReportToCampaign(live::CampaignMetrics::PASS_A_RAID, 1, {"NORMAL"});
});

}
}
