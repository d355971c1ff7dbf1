#pragma once
#include "game/config/config_manager.h"
#include "game/config/shop/shop_products.h"
#include <map>

namespace config {

// What the shop sells. Lists hold the enabled rows by ascending product id, unless they say otherwise.
class ShopConfig : public IConfig {
    RECORD(ShopConfig)
    FIELD(OrderedMap<Ref<ShopCrystalProductInfo>>, shopCrystal);
    FIELD(OrderedMap<Ref<ShopSoulProductInfo>>, shopSoul);
    FIELD(OrderedMap<Ref<ShopStaminaProductInfo>>, shopStamina);
    FIELD(OrderedMap<Ref<ShopSpecialProductInfo>>, shopSpecial);
    FIELD(OrderedMap<Ref<ShopPackProductInfo>>, shopPack);
    FIELD(OrderedMap<Ref<ShopTreasureProductInfo>>, shopTreasure);
    FIELD(OrderedMap<Ref<LevelUpPackageRewardInfo>>, levelUpPackage);
    FIELD(OrderedMap<Ref<SubscribePackageRewardInfo>>, subscriptionPackage);
    FIELD(OrderedMap<Ref<BundlePackageProductInfo>>, shopBundles);
    FIELD(OrderedMap<Ref<BundlePackageRewardInfo>>, bundleRewards);
    FIELD(OrderedMap<Ref<BundlePackageCategoryInfo>>, bundleCategories);  // by their ids
    FIELD(OrderedMap<int>, categoryIds);                                  // filled when it is loaded

    template <class Row>
    using List = std::vector<Ref<Row>>;
    using Bundles = List<BundlePackageProductInfo>;

    void OnMapValue(std::string_view content) override;

    const List<ShopCrystalProductInfo>& GetListShopCrystalProductInfos() const { return crystals; }
    const List<ShopSoulProductInfo>& GetListShopSoulProductInfos() const { return souls; }
    const List<ShopStaminaProductInfo>& GetListShopStaminaProductInfos() const { return stamina; }
    const List<ShopSpecialProductInfo>& GetListShopSpecialProductInfos() const { return specials; }
    const List<ShopPackProductInfo>& GetListShopPackProductInfos() const { return packs; }
    const List<ShopTreasureProductInfo>& GetListShopTreasureProductInfos() const { return treasures; }

    // These find a product by the id that the store reports, also a disabled one.
    bool FindShopCrystalProductInfoBySku(std::string_view sku, Ref<ShopCrystalProductInfo>& product) const;
    bool FindShopPackProductInfoBySku(std::string_view sku, Ref<ShopPackProductInfo>& product) const;
    bool FindBundlePackageProductInfoBySku(std::string_view sku, Ref<BundlePackageProductInfo>& product) const;

    // ---- The older level-up and subscription packages
    Ref<ShopPackProductInfo> GetPackageProductInfo(PackageType type) const;
    const List<LevelUpPackageRewardInfo>& GetListLevelUpPackageRewardInfos() const { return levelUpRewards; }
    Ref<SubscribePackageRewardInfo> GetSubscribePackageRewardInfo() const;
    player_data::ItemList GetListSubscribeItemInfos(int day) const;  // day 0 is the purchase

    // ---- Bundles that are on sale now
    Bundles GetBundlePackageProductInfos() const;  // in the table's order
    bool GetBundlePackageProductInfo(int productId, Ref<BundlePackageProductInfo>& product) const;

    // ---- Bundles that were on sale when the table was loaded
    Bundles GetBundlePackageProductInfosWithCategory(std::string_view category) const;
    const Bundles& GetListBundlePackageProductShowOne() const { return bundlesShownAlone; }

    // ---- Bundles whatever their window
    Bundles GetRunePackageProductInfos() const;
    Bundles GetPetPackageProductInfos() const;
    Bundles GetAncientPackageProductInfos() const;

    List<BundlePackageRewardInfo> GetBundlePackageRewardInfos(int bundleRewardId) const;  // by their order
    List<BundlePackageCategoryInfo> GetBundlePackageCategoryInfos() const;
    Ref<BundlePackageCategoryInfo> GetBundlePackageCategoryInfo(std::string_view category) const;  // or a blank one
    int GetCategoryId(std::string_view category) const;                                            // or 0

private:
    void IndexCategories();
    void IndexOlderPackages();
    void IndexBundles();
    bool IsShownAlone(const BundlePackageProductInfo& bundle) const;
    Bundles BundlesWhose(std::string BundlePackageProductInfo::*text, std::string_view holds) const;

    List<ShopCrystalProductInfo> crystals;
    List<ShopSoulProductInfo> souls;
    List<ShopStaminaProductInfo> stamina;
    List<ShopSpecialProductInfo> specials;
    List<ShopPackProductInfo> packs;
    List<ShopTreasureProductInfo> treasures;
    List<LevelUpPackageRewardInfo> levelUpRewards;  // by level, then by kind
    std::map<int, player_data::ItemList> subscriptionDays;
    OrderedMap<Ref<BundlePackageCategoryInfo>> categories;
    std::map<int, List<BundlePackageRewardInfo>> rewardGroups;
    OrderedMap<Bundles> bundlesByCategory;
    Bundles bundlesShownAlone;
};

}
