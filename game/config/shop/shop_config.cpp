/*
 * Sorts the rows of the shop's table into lists and maps when it is loaded, and answers many of
 * the queries from those. OnMapValue ignores its text and works on the fields, so they must be
 * filled before it runs. Queries about bundles on sale now go back to the rows and ask the clock
 * on each call, while the lists by category keep what the clock said at loading.
 */
#include "game/config/shop/shop_config.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/config/reading/rows.h"
#include "game/config/shop/product_sheet.h"

namespace config {
namespace {

const Tables<ShopConfig> tables;

bool IsOnSale(const BundlePackageProductInfo& bundle) { return bundle.enable && bundle.IsInSaleWindow(); }

}

// ---- Loading

void ShopConfig::OnMapValue(std::string_view) {
    // This comes before IndexBundles, which looks up categories to tell what is shown alone; with
    // none indexed, no bundle would be. The Index steps append to some members, so they count on
    // those being empty.
    IndexCategories();
    crystals = Offered(shopCrystal);
    souls = Offered(shopSoul);
    stamina = Offered(shopStamina);
    specials = Offered(shopSpecial);
    packs = Offered(shopPack);
    treasures = Offered(shopTreasure);
    IndexOlderPackages();
    IndexBundles();
}

void ShopConfig::IndexCategories() {
    for (auto& [key, row] : bundleCategories) {
        const int id = ToNumber<int>(key);
        // The first row of a category wins in both maps, which keeps them in step: keys "3" and
        // "7" with the same category give id 3.
        if (categories.Contains(row->category)) continue;
        categories[row->category] = row;
        categoryIds[row->category] = id;
    }
}

void ShopConfig::IndexOlderPackages() {
    levelUpRewards = ValuesOf(levelUpPackage);
    // Comparing two rows of one level parses their kinds, so an unknown kind raises here, while
    // loading.
    std::stable_sort(levelUpRewards.begin(), levelUpRewards.end(), [](auto& a, auto& b) {
        return a->level != b->level ? a->level < b->level : a->RewardType() < b->RewardType();
    });
    for (auto& [key, row] : subscriptionPackage) {
        // Day 0 holds what the purchase pays at once; a dayCount of 30 then fills days 1 to 30.
        // Several rows add up on the days they share.
        subscriptionDays[0].push_back(row->GetInstantlyReward());
        for (int day = 1; day <= row->dayCount; ++day) subscriptionDays[day].push_back(row->GetDailyReward());
    }
}

void ShopConfig::IndexBundles() {
    for (auto& [key, row] : bundleRewards) rewardGroups[row->bundleRewardId].push_back(row);
    for (auto& [id, group] : rewardGroups) std::ranges::stable_sort(group, {}, &BundlePackageRewardInfo::order);

    for (auto& bundle : Offered(shopBundles)) {
        // A bundle whose window opens after loading stays out of both lists until the table is
        // loaded again.
        if (!bundle->IsInSaleWindow()) continue;
        for (auto& category : bundle->category) bundlesByCategory[category].push_back(bundle);
        if (IsShownAlone(*bundle)) bundlesShownAlone.push_back(bundle);
    }
}

bool ShopConfig::IsShownAlone(const BundlePackageProductInfo& bundle) const {
    // One such category is enough, and a name without a row counts for nothing.
    return std::ranges::any_of(bundle.category, [&](const std::string& name) {
        auto* category = categories.Find(name);
        return category && (*category)->GetBundleCategoryType() == BundleCategoryType::OneProduct;
    });
}

// ---- Products

bool ShopConfig::FindShopCrystalProductInfoBySku(std::string_view sku, Ref<ShopCrystalProductInfo>& product) const {
    return FindFirst(shopCrystal, product, HasSku(sku));
}
bool ShopConfig::FindShopPackProductInfoBySku(std::string_view sku, Ref<ShopPackProductInfo>& product) const {
    return FindFirst(shopPack, product, HasSku(sku));
}
bool ShopConfig::FindBundlePackageProductInfoBySku(std::string_view sku, Ref<BundlePackageProductInfo>& product) const {
    return FindFirst(shopBundles, product, HasSku(sku));
}

Ref<ShopPackProductInfo> ShopConfig::GetPackageProductInfo(PackageType type) const {
    // Only enabled packs are searched, so of two with the same type the lower product id wins.
    for (auto& pack : packs)
        if (pack->GetPackageCode() == type) return pack;
    return {};
}

Ref<SubscribePackageRewardInfo> ShopConfig::GetSubscribePackageRewardInfo() const {
    const auto rows = ValuesOf(subscriptionPackage);
    return rows.empty() ? Ref<SubscribePackageRewardInfo>() : rows.front();
}

player_data::ItemList ShopConfig::GetListSubscribeItemInfos(int day) const {
    // A day before 0 or past the longest dayCount gives an empty list.
    const auto found = subscriptionDays.find(day);
    return found == subscriptionDays.end() ? player_data::ItemList() : found->second;
}

// ---- Bundles

ShopConfig::Bundles ShopConfig::GetBundlePackageProductInfos() const {
    auto bundles = ValuesOf(shopBundles);
    std::erase_if(bundles, [](auto& bundle) { return !IsOnSale(*bundle); });
    return bundles;
}

bool ShopConfig::GetBundlePackageProductInfo(int productId, Ref<BundlePackageProductInfo>& product) const {
    // The sale test is part of the match, so a row that is off sale doesn't hide a later one with
    // the same id.
    return FindFirst(shopBundles, product, [&](auto& row) { return row.productId == productId && IsOnSale(row); });
}

ShopConfig::Bundles ShopConfig::GetBundlePackageProductInfosWithCategory(std::string_view category) const {
    return RowOf(bundlesByCategory, category);
}

ShopConfig::Bundles ShopConfig::BundlesWhose(std::string BundlePackageProductInfo::*text,
                                             std::string_view holds) const {
    auto bundles = Offered(shopBundles);
    // The text may stand anywhere, but its case counts: "Rune" is found in "BigRunePack" and not
    // in "runes".
    std::erase_if(bundles, [&](auto& bundle) { return ((*bundle).*text).find(holds) == std::string::npos; });
    return bundles;
}
ShopConfig::Bundles ShopConfig::GetRunePackageProductInfos() const {
    return BundlesWhose(&BundlePackageProductInfo::goodName, "Rune");
}
ShopConfig::Bundles ShopConfig::GetPetPackageProductInfos() const {
    return BundlesWhose(&BundlePackageProductInfo::goodName, "Pet");
}
ShopConfig::Bundles ShopConfig::GetAncientPackageProductInfos() const {
    return BundlesWhose(&BundlePackageProductInfo::sku, "ancient");
}

ShopConfig::List<BundlePackageRewardInfo> ShopConfig::GetBundlePackageRewardInfos(int bundleRewardId) const {
    if (const auto found = rewardGroups.find(bundleRewardId); found != rewardGroups.end()) return found->second;
    // For an unknown id, the log lists each group that exists with its size.
    for (auto& [id, group] : rewardGroups) LogError("{} {}", id, group.size());
    return {};
}

ShopConfig::List<BundlePackageCategoryInfo> ShopConfig::GetBundlePackageCategoryInfos() const {
    return ValuesOf(bundleCategories);
}

Ref<BundlePackageCategoryInfo> ShopConfig::GetBundlePackageCategoryInfo(std::string_view category) const {
    auto found = RowOf(categories, category);
    // The blank row spares callers a null check; its empty showType makes it a OneProduct.
    return found ? found : Make<BundlePackageCategoryInfo>();
}

int ShopConfig::GetCategoryId(std::string_view category) const { return RowOf(categoryIds, category); }

}
