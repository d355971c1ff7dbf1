/*
 * Sells level-up packages and pays out their rewards level by level. An older package and the
 * newer ones share one popup through IShowLevelUpPackagePopupParameter, which hides where the
 * claims are kept. For the newer ones, the store's delivery notes the purchase, closes the offers
 * and opens the reward list; each claim then comes back as a signal with its level and the
 * parameter. Claims are stored as lists of levels in the hero's bought data, and those lists also
 * decide which card, button or offer he sees. The old package goes first until all its rewards are
 * claimed.
 */
#include "game/shop/packages/level_up_packages.h"
#include "engine/core/lists.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/home_button.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/bought_data.h"
#include "game/shop/payment_service.h"
#include "game/shop/store_products.h"

namespace shop {

using app::SignalManager;
using config::NewLevelUpPackageProductInfo;
using config::ShopConfig;
using config::ShopNewLevelUpPackageConfig;
using player_data::CurrentHero;
using player_data::MainCharacterData;
using player_data::UserDataUtils;
using Levels = std::vector<int>;
using Rewards = IShowLevelUpPackagePopupParameter::Rewards;

// Claims are kept by level, not by reward. Rewards at 0, 5 and 10 with 0 and 5 claimed give false;
// adding 10 gives true. An empty list of rewards counts as all claimed.
static bool AreAllClaimed(const Rewards& rewards, const Levels& claimed) {
    return std::ranges::all_of(rewards, [&](auto& reward) { return Holds(claimed, reward->level); });
}
static Ref<ShopNewLevelUpPackageConfig> Packages() { return config::GetConfig<ShopNewLevelUpPackageConfig>(); }
static const Rewards& OldRewards() { return config::GetConfig<ShopConfig>()->GetListLevelUpPackageRewardInfos(); }

// ---- What a list shows

void IShowLevelUpPackagePopupParameter::SendClaimRewardAtLevel(int level) {
    // Sends itself along, so that the command checks and marks the very package whose button was
    // pressed, old or new.
    SignalManager::Get<ClaimRewardAtLevelOfLevelUpPackageSignal>()->Dispatch(level, Ref(this));
}

// this-> is needed: the plain name means the argument, which has just been moved from. The field
// product must also stay declared before rewards, because fields are initialised in the order of
// their declaration.
ShowNewLevelUpPackageParameter::ShowNewLevelUpPackageParameter(Product product)
    : product(std::move(product)), rewards(Packages()->GetRewardInfos(this->product->productId)) {}

// Three conditions: this package is bought, the level isn't claimed yet, and the hero has reached
// it. A reward of level 10 is closed at level 9 and opens at 10.
bool ShowNewLevelUpPackageParameter::CanClaimRewardAtLevel(int level) {
    return CurrentHero()->HasBoughtLevelUpPackageWithProductId(product->productId) && !HasClaimedRewardAtLevel(level) &&
           UserDataUtils::GetCurrentCharacterLevel() >= level;
}

bool ShowNewLevelUpPackageParameter::HasClaimedRewardAtLevel(int level) {
    auto hero = CurrentHero();
    // The claimed levels belong to the package bought last. Without one there is nothing to look
    // in, and the answer is false.
    auto active = hero->GetLatestLevelUpPackageBought();
    return active && hero->HasBoughtLevelUpPackageWithProductId(product->productId) &&
           Holds(active->levelClaimed, level);
}

void ShowNewLevelUpPackageParameter::OnClaimRewardAtLevel(int level) {
    // With no package bought there is no list to note the level in, so the call does nothing.
    if (auto active = CurrentHero()->GetLatestLevelUpPackageBought()) AddOnce(active->levelClaimed, level);
}

// Fetched anew on each call, so it follows the current hero. The callers use it unchecked: the
// record has to exist even for a hero who never bought the package, and hasBought tells the two
// apart.
static Ref<LevelUpPackageBoughtData> OldPackage() { return CurrentHero()->GetOldLevelUpPackageBoughtData(); }

Ref<config::IProductInfo> ShowOldLevelUpPackageParameter::ProductInfo() {
    return config::GetConfig<ShopConfig>()->GetPackageProductInfo(config::PackageType::LevelUpPackage);
}
Rewards ShowOldLevelUpPackageParameter::LevelUpPackageRewardInfos() { return OldRewards(); }

bool ShowOldLevelUpPackageParameter::CanClaimRewardAtLevel(int level) {
    return OldPackage()->hasBought && !HasClaimedRewardAtLevel(level) &&
           UserDataUtils::GetCurrentCharacterLevel() >= level;
}
bool ShowOldLevelUpPackageParameter::HasClaimedRewardAtLevel(int level) {
    return OldPackage()->hasBought && Holds(OldPackage()->levelClaimed, level);
}
// Doesn't ask hasBought or the hero's level; the claim command does that through
// CanClaimRewardAtLevel beforehand.
void ShowOldLevelUpPackageParameter::OnClaimRewardAtLevel(int level) { AddOnce(OldPackage()->levelClaimed, level); }

// ---- The cards that lead there

namespace {

void ShowPackage(const Ref<IShowLevelUpPackagePopupParameter>& package) {
    SignalManager::Get<ShowLevelUpPackagePopupSignal>()->Dispatch(package);
}

class OldLevelUpPackageCardViewParameter : public AbsCardViewParameter {
    std::string Title() override { return PackCardTitle(package->ProductInfo()->name); }
    std::string Icon() override { return package->ProductInfo()->icon; }
    void OnClick(const Ref<GameObject>&) override { ShowPackage(package); }
    Ref<IShowLevelUpPackagePopupParameter> package = Make<ShowOldLevelUpPackageParameter>();
};

// The active package, until all of it is claimed and there is a higher one.
class NewLevelUpPackageCardViewParameter : public AbsCardViewParameter {
    std::string Title() override { return PackCardTitle("SHOP_PACK_NEW_LEVEL_UP_PACKAGE_CARD_NAME"); }
    std::string Icon() override { return "icon_levelUpPackage"; }

    void OnClick(const Ref<GameObject>&) override {
        // The highest offer comes first, so front() is the best one for this level.
        const auto offered = Packages()->GetProductInfosWithLevel(UserDataUtils::GetCurrentCharacterLevel());
        if (auto active = CurrentHero()->GetLatestLevelUpPackageBought()) {
            Ref<NewLevelUpPackageProductInfo> product;
            // If the table no longer has the active package, there is no product to show and the
            // click does nothing.
            if (!Packages()->FindPackageProductInfoByProductId(active->productId, product)) return;
            const bool hasNewerTier = !offered.empty() && offered.front()->level > product->level;
            // The active package gives way only if a higher one is on offer and all of its own
            // rewards are claimed. With an active one of level 20 and an offer of level 40, a
            // single unclaimed reward still opens the old list; once it is claimed, the click
            // leads to the offers.
            if (!hasNewerTier || !AreAllClaimed(Packages()->GetRewardInfos(active->productId), active->levelClaimed))
                return ShowPackage(Make<ShowNewLevelUpPackageParameter>(product));
        }
        // Reached by a hero who has bought none of these packages, or who is done with the active
        // one and can move up.
        SignalManager::Get<ShowNewLevelUpPackageCategoryPopupSignal>()->Dispatch(offered);
    }
};

}

bool IsUseOldLevelUpPackage(MainCharacterData& hero) {
    auto old = hero.GetOldLevelUpPackageBoughtData();
    // Turns false with the last claim, and from then on the card, the button and the claim check
    // all go over to the newer packages.
    return old->hasBought && !AreAllClaimed(OldRewards(), old->levelClaimed);
}

Ref<AbsCardViewParameter> LevelUpPackageCard(MainCharacterData& hero) {
    if (IsUseOldLevelUpPackage(hero)) return Make<OldLevelUpPackageCardViewParameter>();
    return Make<NewLevelUpPackageCardViewParameter>();
}

bool HasLevelUpPackageToShow(MainCharacterData& hero) {
    if (IsUseOldLevelUpPackage(hero)) return true;
    const int level = UserDataUtils::GetCharacterLevel(hero);
    const auto offered = Packages()->GetProductInfosWithLevel(level);
    // Must come before the calls of front() below.
    if (offered.empty()) return false;
    auto active = hero.GetLatestLevelUpPackageBought();
    // For a first purchase, the best offer has to have a reward at the hero's level or above. The
    // rewards are sorted by level, so back() is the highest: if that is 30, the package shows at
    // level 30 but not at 31. The list must hold at least one reward.
    if (!active) return Packages()->GetRewardInfos(offered.front()->productId).back()->level >= level;
    if (!AreAllClaimed(Packages()->GetRewardInfos(active->productId), active->levelClaimed)) return true;
    Ref<NewLevelUpPackageProductInfo> product;
    // The search fills product, so it has to stand on the left; the level is read only if
    // something was found. A bought package that has left the table doesn't stand in the way of a
    // new offer.
    return !Packages()->FindPackageProductInfoByProductId(active->productId, product) ||
           product->level < offered.front()->level;
}

// The level is an argument, so the caller can ask about one other than the hero's present level.
bool HasLevelUpRewardToClaim(MainCharacterData& hero, int level) {
    // True if a reward within the level is still unclaimed. With rewards at 0, 10 and 20 and only
    // 0 claimed, level 15 gives true because of 10; with 10 claimed as well it gives false, as 20
    // is out of reach.
    auto waits = [&](const Rewards& rewards, const Levels& claimed) {
        return std::ranges::any_of(
            rewards, [&](auto& reward) { return reward->level <= level && !Holds(claimed, reward->level); });
    };
    if (IsUseOldLevelUpPackage(hero)) return waits(OldRewards(), hero.GetOldLevelUpPackageBoughtData()->levelClaimed);
    auto active = hero.GetLatestLevelUpPackageBought();
    return active && waits(Packages()->GetRewardInfos(active->productId), active->levelClaimed);
}

// ---- Buying and claiming

namespace {

using BuyLevelUpPackageCmd = BuyInStoreCmd<NewLevelUpPackageProductInfo>;

class BuyLevelUpPackageSuccessCmd : public Command {
    Inject<NewLevelUpPackageProductInfo> product;
    Inject<OnBuyLevelUpPackageSuccessSignal> onSuccess;
    Inject<HideNewLevelUpPackageCategoryPopupSignal> hideOffers;
    void Execute() override {
        auto hero = CurrentHero();
        // A second delivery of the same package ends here, so it neither makes a new record nor
        // opens the popup again.
        if (hero->HasBoughtLevelUpPackageWithProductId(product->productId)) return;
        // Makes this the active package, which the list opened below relies on for its claims. No
        // reward is given here; they are paid out through the claim command.
        hero->BoughtNewLevelUpPackage(product->productId);
        onSuccess->Dispatch();
        hideOffers->Dispatch();
        ShowPackage(Make<ShowNewLevelUpPackageParameter>(product.Get()));
    }
};

class ClaimRewardAtLevelOfLevelUpPackageCmd : public Command {
    Inject<int> level;
    Inject<IShowLevelUpPackagePopupParameter> parameter;
    Inject<OnClaimRewardOfLevelUpPackageSuccessSignal> onSuccess;
    void Execute() override {
        // The button's state may be out of date, for example after a double click, so the claim is
        // checked again here.
        if (!parameter->CanClaimRewardAtLevel(level)) return;
        // Noted before anything is given: should the same claim come in again meanwhile, the check
        // above turns it away.
        parameter->OnClaimRewardAtLevel(level);
        player_data::ItemList rewards;
        // One claim settles the whole level, so all rewards of that level have to be handed out
        // together.
        for (auto& reward : parameter->LevelUpPackageRewardInfos())
            if (reward->level == level) rewards.push_back(reward->GetReward());
        player_data::GiveRewards(rewards, player_data::RewardReason::LevelUpPackage);
        onSuccess->Dispatch();
    }
};

// Delivery goes through the success signal, so the check for a repeated purchase applies to it
// too. The report uses one fixed name for all these packages, and the store id tells them apart.
const StoreProducts products(StoreFamily::LevelUpPackage, [](const std::string& id) -> std::optional<StoreGoods> {
    Ref<NewLevelUpPackageProductInfo> product;
    if (!Packages()->FindPackageProductInfoBySku(id, product)) return {};
    auto deliver = [product] { SignalManager::Get<BuyLevelUpPackageSuccessSignal>()->Dispatch(product); };
    return StoreGoods(*product, deliver, product->goodName).ReportAsPackage("LevelUpPackage", id);
});

void BindLevelUpPackages(Context& context) {
    context.commandBinder->Bind<BuyLevelUpPackageSignal>().To<BuyLevelUpPackageCmd>();
    context.commandBinder->Bind<BuyLevelUpPackageSuccessSignal>().To<BuyLevelUpPackageSuccessCmd>();
    context.commandBinder->Bind<ClaimRewardAtLevelOfLevelUpPackageSignal>().To<ClaimRewardAtLevelOfLevelUpPackageCmd>();
}
const app::Feature feature("level-up packages", BindLevelUpPackages);
// The card is made at the click, so it fits what the hero has bought and claimed by then. It lasts
// only for this statement; what the popup needs travels in the signal.
const lobby::HomeButton homeButton({.place = "Offers/LevelUpPackage",
                                    .open = [](auto& button) { LevelUpPackageCard(*CurrentHero())->OnClick(button); },
                                    .feature = app::FeatureName::LevelUpPackage,
                                    .isShown = &HasLevelUpPackageToShow});

}
}
