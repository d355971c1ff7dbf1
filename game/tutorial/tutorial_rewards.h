#pragma once
#include "engine/core/signal.h"
#include "game/config/config_manager.h"
#include "game/records/item_info.h"
#include <map>

namespace tutorial {
using namespace engine;

// Records a group of lessons as finished, once; with the flag set, its reward follows.
class CompleteTutorialSignal : public Signal<int, bool> {};
class AddCompleteTutorialRewardSignal : public Signal<int> {};
class SendTutorialPrepareDataSignal : public Signal<int> {};  // hands out, once, what a group needs

struct TutorialStepInfo {
    RECORD(TutorialStepInfo)
    FIELD(int, tutorialGroup) = 0;
    FIELD(int, prepareItemId) = 0;
    FIELD(int, rewardItemId) = 0;
};

// Rows with the same id form a set.
struct TutorialStepPrepareData {
    RECORD(TutorialStepPrepareData)
    FIELD(int, prepareItemId) = 0;
    FIELD(std::string, type);
    FIELD(int, value) = 0;
};
struct TutorialStepRewardInfo {
    RECORD(TutorialStepRewardInfo)
    FIELD(int, rewardItemId) = 0;
    FIELD(std::string, type);
    FIELD(int, value) = 0;
};

// What a group of lessons hands out before it begins, and when it is done.
class TutorialRewardConfig : public config::IConfig {
    RECORD(TutorialRewardConfig)
    FIELD(OrderedMap<TutorialStepInfo>, group);
    FIELD(OrderedMap<TutorialStepPrepareData>, prepareItems);
    FIELD(OrderedMap<TutorialStepRewardInfo>, rewardItems);

    void OnMapValue(std::string_view) override;
    player_data::ItemList GetPrepareItemInfos(int tutorialGroupId) const;
    player_data::ItemList GetRewardInfo(int tutorialGroupId) const;

private:
    std::map<int, player_data::ItemList> prepare, reward;
};

}
