/*
 * Packs a metric, an amount and its cookies into one signal and dispatches it.
 */
#include "game/doors/campaign_signals.h"
#include "game/app/signals.h"

namespace live {

void ReportToCampaign(CampaignMetrics metric, int value, std::vector<std::string> cookies) {
    app::SignalManager::Get<UpdateCampaignQuestSignal>()->Dispatch({metric, value, std::move(cookies)});
}

}
