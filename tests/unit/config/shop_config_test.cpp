/*
 * Builds shop tables from JSON text in memory and checks what their getters return: which rows a
 * list leaves out, how it is sorted, how a sku is looked up and how bundles follow the calendar.
 * Shop gives each test tables of its own, while the clock that SetClock moves is shared and has to
 * be set before the bundles are loaded or asked for.
 */
#include "game/config/shop/shop_config.h"
#include "game/records/sku.h"
#include "tests/unit/temporary_folder.h"
#include <gtest/gtest.h>

using namespace config;
using player_data::ItemType;

namespace {

Ref<ShopConfig> Shop(std::string text) {
    auto tables = Make<ConfigManager>();
    tables->MapConfig<ShopConfig>(std::move(text));
    return tables->GetConfig<ShopConfig>();
}

template <class Rows>
std::vector<int> Ids(const Rows& rows) {
    std::vector<int> ids;
    for (auto& row : rows) ids.push_back(row->productId);
    return ids;
}

}

TEST(ShopTable, ListsWhatIsEnabledButFindsEverythingTheStoreReports) {
    auto shop = Shop(R"({
        "shopCrystal": {"a": {"productId": 3, "enable": true}, "b": {"productId": 2, "sku": "old"}, "c": {"productId": 1, "enable": true}},
        "levelUpPackage": {"a": {"level": 5, "rewardType": "Soul"}, "b": {"level": 5, "rewardType": "Crystal"}, "c": {"level": 2, "rewardType": "Exp"}},
        "subscriptionPackage": {"a": {"rewardType": "Crystal", "instantly": 90, "perDay": 9, "dayCount": 30}, "b": {"rewardType": "Soul", "dayCount": 7}}})");
    // Product 2 has no enable and is left out. The rest is sorted by productId and not by row key,
    // else 3 from row "a" would lead.
    EXPECT_EQ(Ids(shop->GetListShopCrystalProductInfos()), (std::vector{1, 3}));
    Ref<ShopCrystalProductInfo> found;
    EXPECT_FALSE(shop->FindShopCrystalProductInfoBySku("old", found));
    // The lookup wants the whole sku with its prefix, and it finds product 2 though the list hides
    // it. The row names no currency, so "Cash" is the default.
    ASSERT_TRUE(shop->FindShopCrystalProductInfoBySku(shop::Sku::PREFIX + std::string("old"), found));
    EXPECT_EQ(found->currency, "Cash");

    EXPECT_EQ(shop->GetListLevelUpPackageRewardInfos()[1]->RewardType(), ItemType::Crystal);
    // On day 0 the first package gives its instant 90 and not the daily 9. The second one lasts 7
    // days, so day 7 still lists both and day 8 only the first.
    EXPECT_EQ(shop->GetListSubscribeItemInfos(0)[0]->value, 90);
    EXPECT_EQ(shop->GetListSubscribeItemInfos(7).size(), 2u);
    EXPECT_EQ(shop->GetListSubscribeItemInfos(8).size(), 1u);
}

TEST(ShopTable, BundlesAreIndexedAsTheyWereOnSaleWhenItLoaded) {
    SetClock(Date(2030, 5, 10, 12).ToSeconds());
    auto shop = Shop(R"({
        "bundleCategories": {"7": {"category": "Trio", "showType": "ThreeProduct"}, "8": {"category": "Solo", "showType": "OneProduct"}},
        "shopBundles": {
            "a": {"productId": 4, "enable": true, "category": ["Trio", "Solo"], "startTime": "2031-01-01"},
            "b": {"productId": 3, "enable": true, "category": ["Trio"], "startTime": "2030-05-01", "endTime": "2030-05-10"},
            "c": {"productId": 2, "enable": true, "category": ["Solo"], "startTime": "2030-05-12", "endTime": "2030-05-20", "goodName": "RunePack"},
            "d": {"productId": 1, "category": ["Trio"], "goodName": "RunePack"}},
        "bundleRewards": {"a": {"bundleRewardId": 4, "order": 2, "rewardValue": 20}, "b": {"bundleRewardId": 4, "order": 1, "rewardValue": 10}}})");
    // Bundle 4 is listed although it starts in 2031, and bundle 3 still counts at noon on the day
    // of its endTime.
    EXPECT_EQ(Ids(shop->GetBundlePackageProductInfosWithCategory("Trio")), (std::vector{3, 4}));
    // Bundle 1 has the same goodName but isn't enabled.
    EXPECT_EQ(Ids(shop->GetRunePackageProductInfos()), std::vector{2});
    // Rewards follow their order field: row "b" has order 1 and so its 10 comes before the 20 of
    // row "a".
    EXPECT_EQ(shop->GetBundlePackageRewardInfos(4)[0]->rewardValue, 10);
    EXPECT_EQ(shop->GetCategoryId("Solo"), 8);

    // The tables aren't loaded again. Bundle 3 drops out merely because the clock has passed its
    // end.
    SetClock(Date(2030, 5, 13).ToSeconds());
    EXPECT_EQ(Ids(shop->GetBundlePackageProductInfos()), (std::vector{4, 2}));
    EXPECT_EQ(Ids(shop->GetListBundlePackageProductShowOne()), std::vector{4});
}
