#pragma once
#include "engine/core/date.h"
#include "game/records/item_info.h"
#include "game/records/reasons.h"
#include <map>

// What all live events share.
namespace live {
using namespace engine;

// Which events run.
struct EventUtilities {
    static bool IsUnlocked();  // any that the main screen's event button leads to
    static bool AnniversaryLogin();
    static bool AnniversaryQuest();
    static bool XmasLogin() { return false; }
    static bool XmasWar() { return false; }
    static bool DoublePackageValueEvent();
    static bool EventWar();
    static bool EventLogin();
    static bool FlashSaleEvent();
    static bool CampaignEvent();
};

// What is still to be brought to the player's notice since he tapped the title.
class LoginTriggerEventManager : public Object {
public:
    void ClearCache() { dic.clear(); }
    bool IsTrigger(const std::string& key) { return dic.try_emplace(key, true).first->second; }
    void SetReceivedResponse(const std::string& key) { dic[key] = false; }

private:
    std::map<std::string, bool> dic;  // true: pending
};

// Grants one reward and shows it. Equipment is rolled by the row that its value names.
void GrantEventReward(const Ref<player_data::ItemInfo>& item, player_data::RewardReason reason);

}
