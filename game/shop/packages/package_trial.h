#pragma once
#include "game/doors/shop_signals.h"
#include "game/records/items/equipment.h"
#include "game/records/items/pet.h"
#include <map>

namespace shop {

class AbsShowPackageInfoParameter;

// One of the items that a random reward may become, and the tiers that it may have.
struct OneProductEquipmentData {
    Ref<items::EquipmentConfigId> EquipmentConfigId;
    std::string tiers;  // II, or I~III
};
struct OneProductPetData {
    Ref<items::PetConfigId> PetConfigId;
    std::string tiers;
};

// The package whose looks are being tried on in a dungeon, so that the player comes back to it. A service.
class PackagePlayTestData : public Object {
public:
    using Picks = std::map<items::EquipmentType, OneProductEquipmentData>;
    bool IsTestBtnClicked = false;  // a try was begun; until the player pages on, its package shows what he has tried
    ShopTabType ShopTapType = ShopTabType::Hot;  // the tab to come back to; the shop notes each one that it shows
    Ref<AbsShowPackageInfoParameter> PackageInfo;
    Picks Equipment, Cosmetic;  // of the last preview
    std::optional<OneProductPetData> petConfigId;
};

void ShowTriedPackageAgain();  // on the main screen; nothing happens unless a try was begun

}
