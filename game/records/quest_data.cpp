#include "game/records/quest_data.h"
#include "game/app/time_utils.h"

namespace live {

CampaignData::CampaignData() : timeGenerated(app::TimeUtils::CurrentTimeInSecond()), lastLoginTime(timeGenerated) {}

}
