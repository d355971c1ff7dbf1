/*
 * Reports purchases, views, clicks and visits in the shop. Purchases and views share helpers that
 * differ by metric name alone and build the event from the common data plus the good and its sku.
 * Visits are different: they start a timed event that stays in Metric until the screen finishes it
 * under the same name, which adds the duration. The item notes at the end are written to the log
 * and send no event.
 */
#include "game/analytics/shop_events.h"
#include "game/analytics/metric.h"

namespace services {

// ---- Bought and seen

static void SendGood(MetricName name, const ShopAndIapData& data, const std::string& goodName, const std::string& sku) {
    // The lambda refers to the caller's arguments instead of copying them, so it has to run before
    // this call returns.
    Metric::Send(name, [&] { return data.Common().AddGoodName(goodName).AddSku(sku); });
}

void SendShopAndIapBuyResource(const ShopAndIapData& data, const std::string& goodName, const std::string& sku) {
    SendGood(MetricName::ShopAndIapBuyResource, data, goodName, sku);
}

void SendShopAndIapBuyPackageBundle(const ShopAndIapData& data, const std::string& goodName, const std::string& sku,
                                    bool shouldAppendCharacterPostfix) {
    Metric::Send(MetricName::ShopAndIapBuyPackageBundle, [&] {
        // Lets one bundle be told apart by hero: with the postfix, sku pack_1 becomes pack_1, a
        // dot and the hero's name. Without it the sku stays as given.
        const std::string postfix = shouldAppendCharacterPostfix ? "." + ToText(data.CharacterName()) : "";
        return data.Common().AddGoodName(goodName).AddSku(sku + postfix);
    });
}

void SendShopAndIapBuyHero(const ShopAndIapData& data, const std::string& goodName, const std::string& sku) {
    SendGood(MetricName::ShopAndIapBuyHero, data, goodName, sku);
}
void SendShopAndIapBuyCard(const ShopAndIapData& data, const std::string& goodName, const std::string& sku) {
    SendGood(MetricName::ShopAndIapBuyCard, data, goodName, sku);
}
void SendShopAndIapBuyFromVendor(const ShopAndIapData& data, const std::string& goodName, const std::string& sku) {
    SendGood(MetricName::ShopAndIapBuyFromVendor, data, goodName, sku);
}
void SendShopAndIapShowPackageBundle(const ShopAndIapData& data, const std::string& goodName, const std::string& sku) {
    SendGood(MetricName::ShopAndIapShowPackageBundle, data, goodName, sku);
}

static void SendPlain(MetricName name, const ShopAndIapData& data) {
    Metric::Send(name, [&] { return data.Common(); });
}

void SendShopAndIapResetVendor(const ShopAndIapData& data) { SendPlain(MetricName::ShopAndIapResetVendor, data); }
void SendShopAndIapClickFirstTimePurchase(const ShopAndIapData& data) {
    SendPlain(MetricName::ShopAndIapClickFirstTimePurchase, data);
}
void SendShopAndIapClickHotDeal(const ShopAndIapData& data) { SendPlain(MetricName::ShopAndIapClickHotDeal, data); }
void SendShopAndIapIntersAdsShow(const ShopAndIapData& data) { SendPlain(MetricName::ShopAndIapIntersAdsShow, data); }

void SendShopAndIapWatchVod(const ShopAndIapData& data, const std::string& source) {
    // Goes through Metric::Deliver, unlike the other events here, so it can't simply be folded
    // into the shared helpers.
    Metric::Deliver(MetricName::ShopAndIapWatchVod, [&] { return data.Common().AddSource(source); });
}

void SendShopAndIapTestHero(const ShopAndIapData& data, const std::string& heroName) {
    Metric::Send(MetricName::ShopAndIapTestHero, [&] { return data.Common().AddGoodName(heroName); });
}

// ---- Visits

static void StartVisit(MetricName name, const ShopAndIapData& data, float currentTime) {
    // The data is captured by value because the builder outlives this call: it is kept with the
    // event until the visit ends. A reference would dangle by then. AddDuration is handed over as
    // the setter for the measured time.
    auto visit = Make<TimedEvent>(
        name, [data] { return data.Common(); }, &CustomEventData::AddDuration);
    Metric::Get()->StartTrack(visit, currentTime);
}

// The name given here is also the key by which the screen ends the visit, so the two must match.
void StartTrackShopAndIapPlayCardShop(const ShopAndIapData& data, float currentTime) {
    StartVisit(MetricName::ShopAndIapPlayCardShop, data, currentTime);
}
void StartTrackShopAndIapPlayResourceShop(const ShopAndIapData& data, float currentTime) {
    StartVisit(MetricName::ShopAndIapPlayResourceShop, data, currentTime);
}
void StartTrackShopAndIapPlayCostumeGallery(const ShopAndIapData& data, float currentTime) {
    StartVisit(MetricName::ShopAndIapPlayCostumeGallery, data, currentTime);
}

// ---- Notes

std::string ItemLocationIdMethods::StringValue(ItemLocationId id) {
    // These texts differ from the enumerators' own names, as with ShopTabPack, which gives
    // Shop.PackTab. A new enumerator needs its case here, or it is logged as Unknown.
    switch (id) {
        case ItemLocationId::CosmeticGallery: return "CosmeticGallery";
        case ItemLocationId::MainSceneNotify: return "MainScene.Notify";
        case ItemLocationId::MainScene: return "MainScene";
        case ItemLocationId::ShopTabPack: return "Shop.PackTab";
        case ItemLocationId::ShopTabHot: return "Shop.HotTab";
        case ItemLocationId::ResourceBar: return "ResourceBar";
    }
    return "Unknown";
}

// Takes the location as text, so a caller with an ItemLocationId has to convert it first.
void SendViewItem(const std::string& itemId, const std::string& itemLocationId) {
    Log("Send metric 'view_item', item_id {} item_location_id {}", itemId, itemLocationId);
}

void SendViewItemList(ItemCategory itemCategory) {
    Log("Send metric 'view_item_list', item_category {}", ToText(itemCategory));
}

}
