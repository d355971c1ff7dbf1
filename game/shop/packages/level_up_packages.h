#pragma once
#include "game/config/shop/package_tables.h"
#include "game/shop/packages/package_signals.h"

namespace player_data {
class MainCharacterData;
}

// Packages that pay out as the hero reaches their levels. One is bought after the other; the last bought is the active
// one. The older package, which is no longer sold, comes first for as long as it holds something.
namespace shop {

// What the list of a package's rewards shows, and what its buttons do.
class IShowLevelUpPackagePopupParameter : public Object {
public:
    using Rewards = std::vector<Ref<config::LevelUpPackageRewardInfo>>;
    virtual Ref<config::IProductInfo> ProductInfo() = 0;
    virtual Rewards LevelUpPackageRewardInfos() = 0;  // by level; those of level 0 come with the purchase
    void SendClaimRewardAtLevel(int level);
    virtual bool CanClaimRewardAtLevel(int level) = 0;
    virtual bool HasClaimedRewardAtLevel(int level) = 0;
    virtual void OnClaimRewardAtLevel(int level) = 0;  // only notes it
};

class ShowNewLevelUpPackageParameter : public IShowLevelUpPackagePopupParameter {
public:
    using Product = Ref<config::NewLevelUpPackageProductInfo>;
    explicit ShowNewLevelUpPackageParameter(Product product);
    Ref<config::IProductInfo> ProductInfo() override { return product; }
    Rewards LevelUpPackageRewardInfos() override { return rewards; }
    bool CanClaimRewardAtLevel(int level) override;
    bool HasClaimedRewardAtLevel(int level) override;
    void OnClaimRewardAtLevel(int level) override;

private:
    Product product;
    Rewards rewards;
};

class ShowOldLevelUpPackageParameter : public IShowLevelUpPackagePopupParameter {
public:
    Ref<config::IProductInfo> ProductInfo() override;
    Rewards LevelUpPackageRewardInfos() override;
    bool CanClaimRewardAtLevel(int level) override;
    bool HasClaimedRewardAtLevel(int level) override;
    void OnClaimRewardAtLevel(int level) override;
};

class ShowLevelUpPackagePopupSignal : public Signal<Ref<IShowLevelUpPackagePopupParameter>> {};
class ClaimRewardAtLevelOfLevelUpPackageSignal : public Signal<int, Ref<IShowLevelUpPackagePopupParameter>> {};
class OnClaimRewardOfLevelUpPackageSuccessSignal : public Signal<> {};

// What is on offer at the hero's level, with the highest first.
class ShowNewLevelUpPackageCategoryPopupSignal : public Signal<config::ShopNewLevelUpPackageConfig::Products> {};
class HideNewLevelUpPackageCategoryPopupSignal : public Signal<> {};

// ---- For the main screen and the shop's tab of packages

bool IsUseOldLevelUpPackage(player_data::MainCharacterData& hero);
Ref<AbsCardViewParameter> LevelUpPackageCard(player_data::MainCharacterData& hero);
bool HasLevelUpPackageToShow(player_data::MainCharacterData& hero);  // to buy or to claim
bool HasLevelUpRewardToClaim(player_data::MainCharacterData& hero, int level);

}
