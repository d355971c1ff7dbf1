#pragma once
#include "engine/core/signal.h"

namespace config {
class CampaignQuestItem;
}

// The seven-day campaign: quests for a hero's first days. A feature that one of them counts tells it so:
//     live::ReportToCampaign(live::CampaignMetrics::PASS_A_TOWER_FLOOR, 1, {"12"});
namespace live {
using namespace engine;

// What is counted. Where cookies are named, a quest counts only the reports that have its own.
ENUM(CampaignMetrics, CHECK_IN = 0,  // days
     PASS_A_DUNGEON,                 // map, node, difficulty
     OPEN_ANY_CARD_SHOP, ENHANCE_ANY_EQUIPMENT, TRAIN_ANY_MASTERY,
     REACH_A_DIVISION_IN_ARENA,  // tier, division
     PASS_A_TOWER_FLOOR,         // floor
     REACH_A_LEVEL, REACH_A_TOTAL_STARS_IN_ADVENTURE,
     PASS_A_RAID,  // difficulty
     CLAIM_ANY_QUEST)

struct UpdateCampaignQuestParameters {
    CampaignMetrics metricId = CampaignMetrics::CHECK_IN;
    int value = 0;  // to add
    std::vector<std::string> cookies = {};
};
class UpdateCampaignQuestSignal : public Signal<UpdateCampaignQuestParameters> {};
void ReportToCampaign(CampaignMetrics metric, int value = 1, std::vector<std::string> cookies = {});  // by that signal

class UpdateCampaignArenaQuestSignal : public Signal<> {};  // the arena's season has been loaded

struct ShowCampaignParameters {
    Callback<> onClosePopup;
    ShowCampaignParameters& ListenOnClosePopup(Callback<> callback) {
        onClosePopup = std::move(callback);
        return *this;
    }
};
class ShowCampaignPopupSignal : public Signal<ShowCampaignParameters> {};

class ClaimCampaignQuestSignal : public Signal<Ref<config::CampaignQuestItem>> {};
class UpdateCampaignPopupSignal : public Signal<> {};  // a quest was claimed

}
