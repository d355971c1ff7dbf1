#pragma once
#include "game/records/item_info.h"

namespace config {
class BundlePackageProductInfo;
class IProductInfo;
}
namespace player_data {
class MainCharacterData;
}

// Bundles: how often one can be bought, and what it brings.
namespace shop {
using namespace engine;

// The looks that the package on display shows for its random items; a purchase brings the same. A service.
class CurrentBundlePackageRewardVisualInfo : public Object {
public:
    using Looks = player_data::ItemInfo::Looks;
    void SetPetVisualId(int visualId) { currentPetVisualId = visualId; }
    int GetPetVisualId() const { return currentPetVisualId; }  // -1: any
    void SetVisualId(items::EquipmentType type, std::vector<int> visualIds);
    const Looks& GetListVisualIdPrefer() const { return currentEquipmentVisualInfos; }
    void Clear();

private:
    int currentPetVisualId = -1;
    Looks currentEquipmentVisualInfos;
};

// ---- The limit of purchases, which may be renewed every week

bool HasReachedLimit(const config::BundlePackageProductInfo& bundle);       // for the current hero
std::string TextAvailable(const config::BundlePackageProductInfo& bundle);  // "Bought 1 of 3, anew every Saturday"
void CheckWeeklyReset(player_data::MainCharacterData& hero);                // on each new day
void BuyWithinLimit(const Ref<config::BundlePackageProductInfo>& bundle);   // or tells the player that he can't

// ---- The goods

player_data::ItemList RewardsOf(const config::BundlePackageProductInfo& bundle);
void OrderPackage(const config::IProductInfo& product);  // in the store
// Gives the looks on display, too, and twice as much if packages held that when it was ordered.
void GrantPackage(const player_data::ItemList& rewards, player_data::RewardReason reason);

}
