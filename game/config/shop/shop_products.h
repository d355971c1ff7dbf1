#pragma once
#include "engine/core/date.h"
#include "game/config/shop/bundle_triggers.h"
#include "game/records/item_info.h"

// The rows of the shop's table. Texts that name a member of an enumeration are parsed when they are asked for, and
// raise when they name none.
namespace config {
using namespace engine;

// What every product has, in whichever table it stands.
class IProductInfo : public Object {
    RECORD(IProductInfo)
    FIELD(int, productId) = 0;
    FIELD(double, price) = 0;  // dollars for "Cash"
    FIELD(std::string, currency);
    FIELD(std::string, icon);
    FIELD(int, sale) = 0;  // per cent
    FIELD(bool, enable) = false;
    FIELD(std::string, sku);
    FIELD(std::string, name);  // a text key

    std::string GetFinalSku() const;  // as the store knows it
};

// ---- Resources. A purchase gives the amount and the bonus, whatever the sign of that.

class ShopCrystalProductInfo : public IProductInfo {
    RECORD(ShopCrystalProductInfo, IProductInfo)
    ShopCrystalProductInfo() { currency = "Cash"; }
    FIELD(int, crystal) = 0;
    FIELD(int, bonus) = 0;
};

class ShopSoulProductInfo : public IProductInfo {
    RECORD(ShopSoulProductInfo, IProductInfo)
    ShopSoulProductInfo() { currency = "Crystal"; }
    FIELD(int, soul) = 0;
    FIELD(int, bonus) = 0;
};

ENUM(StaminaType, Dungeon = 0, Arena)
class ShopStaminaProductInfo : public IProductInfo {
    RECORD(ShopStaminaProductInfo, IProductInfo)
    ShopStaminaProductInfo() { currency = "Crystal"; }
    FIELD(std::string, type);
    FIELD(int, stamina) = 0;  // or arena keys
    FIELD(int, bonus) = 0;
    config::StaminaType StaminaType() const { return ToEnum<config::StaminaType>(type); }
};

class ShopSpecialProductInfo : public IProductInfo {
    RECORD(ShopSpecialProductInfo, IProductInfo)
    ShopSpecialProductInfo() { currency = "Crystal"; }
    FIELD(int, quantity) = 0;
    FIELD(int, bonus) = 0;
    FIELD(std::string, boosterType);
    items::BoostItemType GetBoostItemType() const { return ToEnum<items::BoostItemType>(boosterType); }
};

// ---- Cards

ENUM(ShopTreasureType, UNDEFINED = 0, WEAPON, ARMOR, ACCESSORY, COSMETIC, RUNE, PET, ANCIENT)
ENUM(ShopTreasureSubTabType, WEAPON = 0, ARMOR, ACCESSORY, ANCIENT, PET, RUNE, ORE_RUNE, COSMETIC_SET, COSMETIC_WEAPON,
     COSMETIC_WING)

class ShopTreasureProductInfo : public IProductInfo {
    RECORD(ShopTreasureProductInfo, IProductInfo)
    ShopTreasureProductInfo() { currency = "Crystal"; }
    FIELD(std::string, title);
    FIELD(std::string, description);
    FIELD(std::string, equipmentCategory);
    FIELD(std::string, subCategory);
    FIELD(int, quantity) = 0;         // of cards
    FIELD(int, baseEquipmentId) = 0;  // the random row that each is rolled from
    FIELD(int, bonusId) = 0;          // the random row of one more card; none unless above 0
    FIELD(std::string, rarityDescription);
    ShopTreasureType GetCategory() const { return ToEnum<ShopTreasureType>(equipmentCategory); }
    ShopTreasureSubTabType GetSubCategory() const { return ToEnum<ShopTreasureSubTabType>(subCategory); }
};

// ---- Level-up and subscription packages

ENUM(PackageType, LevelUpPackage = 0, SubscriptionPackage)
class ShopPackProductInfo : public IProductInfo {
    RECORD(ShopPackProductInfo, IProductInfo)
    ShopPackProductInfo() { currency = "Crystal"; }
    FIELD(std::string, type);
    PackageType GetPackageCode() const { return ToEnum<PackageType>(type); }
};

class LevelUpPackageRewardInfo : public Object {
    RECORD(LevelUpPackageRewardInfo)
    FIELD(int, level) = 0;
    FIELD(std::string, rewardType);
    FIELD(int, value) = 0;
    player_data::ItemType RewardType() const { return ToEnum<player_data::ItemType>(rewardType); }
    Ref<player_data::ItemInfo> GetReward() const;
};

class SubscribePackageRewardInfo : public Object {
    RECORD(SubscribePackageRewardInfo)
    FIELD(int, productId) = 0;
    FIELD(std::string, rewardType);  // an unknown one is logged and gives Invalid
    FIELD(int, instantly) = 0;
    FIELD(int, perDay) = 0;
    FIELD(int, dayCount) = 0;
    Ref<player_data::ItemInfo> GetInstantlyReward() const;
    Ref<player_data::ItemInfo> GetDailyReward() const;
};

// ---- Bundles

// Its contents are the rewards whose bundleRewardId is its productId.
class BundlePackageProductInfo : public IProductInfo {
    RECORD(BundlePackageProductInfo, IProductInfo)
    FIELD(int, buyCount) = 0;  // how often it can be bought
    FIELD(int, bundleRewardId) = 0;
    FIELD(std::string, mapTriggerFrom);
    FIELD(std::string, mapTriggerTo);
    FIELD(std::string, description);
    FIELD(std::string, goodName);  // for analytics
    FIELD(std::vector<std::string>, category);
    FIELD(bool, isHot) = false;
    FIELD(int, orderInShopPack) = 0;
    FIELD(bool, appendPostfixForMetric) = false;
    FIELD(int, height) = 0;  // of its picture on a card
    FIELD(int, positionY) = 0;
    FIELD(bool, showIconInDetailPopup) = false;
    FIELD(int, heightDetail) = 0;
    FIELD(int, positionYDetail) = 0;
    FIELD(bool, enableBuy) = false;
    FIELD(std::string, startTime);
    FIELD(std::string, endTime);

    bool IsValidStartTime() const { return !startTime.empty(); }
    bool IsValidEndTime() const { return !endTime.empty(); }
    Date GetStartTime() const;  // the earliest date for what is none
    Date GetEndTime() const;
    bool HasSaleWindow() const { return IsValidStartTime() && IsValidEndTime(); }
    bool IsInSaleWindow() const;  // until a day after its end; always without a window
};

// What a package grants.
class PackageRewardInfo : public Object {
    RECORD(PackageRewardInfo)
    FIELD(std::string, rewardType);
    FIELD(int, rewardValue) = 0;  // the amount, or the row of a random item
    FIELD(int, order) = 0;
    player_data::ItemType GetItemType() const;  // an unknown one is logged and paid as soul
    Ref<player_data::ItemInfo> GetItemInfo() const;
};

class BundlePackageRewardInfo : public PackageRewardInfo {
    RECORD(BundlePackageRewardInfo, PackageRewardInfo)
    FIELD(int, bundleRewardId) = 0;
};

ENUM(BundleCategoryType, OneProduct = 0, ThreeProduct)
class BundlePackageCategoryInfo : public Object {
    RECORD(BundlePackageCategoryInfo)
    FIELD(std::string, category);
    FIELD(std::string, localizeName) = "empty";
    FIELD(std::vector<std::string>, triggers);  // it offers itself when all of one list hold
    FIELD(std::vector<std::string>, triggers2);
    FIELD(std::vector<std::string>, triggers3);
    FIELD(std::string, showType);
    BundleCategoryType GetBundleCategoryType() const;
    std::array<BundleTriggers, 3> GetBundleTriggerInfo() const;
};

}
