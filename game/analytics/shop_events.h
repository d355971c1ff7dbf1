#pragma once
#include "game/analytics/coreloop_data.h"

// What the shop sells, shows and leads to.
namespace services {

using ShopAndIapData = CoreloopData;

// ---- Bought. The sku is the id in the store, or ProductId{id}.Value() for what only the game's tables know.
void SendShopAndIapBuyResource(const ShopAndIapData& data, const std::string& goodName, const std::string& sku);
void SendShopAndIapBuyPackageBundle(const ShopAndIapData& data, const std::string& goodName, const std::string& sku,
                                    bool shouldAppendCharacterPostfix);
void SendShopAndIapBuyHero(const ShopAndIapData& data, const std::string& goodName, const std::string& sku);
void SendShopAndIapBuyCard(const ShopAndIapData& data, const std::string& goodName, const std::string& sku);
void SendShopAndIapBuyFromVendor(const ShopAndIapData& data, const std::string& goodName, const std::string& sku);
void SendShopAndIapResetVendor(const ShopAndIapData& data);
void SendShopAndIapWatchVod(const ShopAndIapData& data, const std::string& source);

// ---- Seen
void SendShopAndIapShowPackageBundle(const ShopAndIapData& data, const std::string& goodName, const std::string& sku);
void SendShopAndIapClickFirstTimePurchase(const ShopAndIapData& data);
void SendShopAndIapClickHotDeal(const ShopAndIapData& data);
void SendShopAndIapTestHero(const ShopAndIapData& data, const std::string& heroName);
void SendShopAndIapIntersAdsShow(const ShopAndIapData& data);

// ---- Visits. The screen ends one with Metric::Get()->Finish(MetricName::ShopAndIapPlayCardShop, Time::Now()).
void StartTrackShopAndIapPlayCardShop(const ShopAndIapData& data, float currentTime);
void StartTrackShopAndIapPlayResourceShop(const ShopAndIapData& data, float currentTime);
void StartTrackShopAndIapPlayCostumeGallery(const ShopAndIapData& data, float currentTime);

// ---- Notes for the log alone
ENUM(ItemLocationId, CosmeticGallery = 0, MainSceneNotify, MainScene, ShopTabPack, ShopTabHot, ResourceBar)
struct ItemLocationIdMethods {
    static std::string StringValue(ItemLocationId id);  // Shop.PackTab
};
void SendViewItem(const std::string& itemId, const std::string& itemLocationId);

ENUM(ItemCategory, Crystal = 0, Hot, Pack, CostumeGallery)
void SendViewItemList(ItemCategory itemCategory);

}
