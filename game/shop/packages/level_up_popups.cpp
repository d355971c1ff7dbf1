// The rewards of a level-up package, and the list of those on offer.
#include "engine/scene/mediator_of.h"
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/player_data/current_hero.h"
#include "game/records/preference_store.h"
#include "game/shop/packages/level_up_packages.h"
#include "game/shop/packages/pack_view.h"
#include "game/shop/shop_utils.h"
#include "game/ui_services/common_popups.h"

namespace shop {
namespace {

using config::NewLevelUpPackageProductInfo;
using player_data::CurrentHero;
using player_data::ItemList;
using player_data::PreferenceStore;
using ui_services::LocalizationText;
using ui_services::PopupCamera;

// ---- Rewards by level

struct LevelRewards {
    int level = 0;
    ItemList items;
};

// Opens a new group when the level differs from that of the group before, so it merges neighbours
// and does not sort: levels 0, 0, 5, 5 give two groups, while 0, 5, 0 give three. Groups keep the
// order of the input, and RewardDescription relies on that when it reads the first as level 0 and
// the last as the highest level. No rewards give no groups.
std::vector<LevelRewards> GroupByLevel(const IShowLevelUpPackagePopupParameter::Rewards& rewards) {
    std::vector<LevelRewards> groups;
    for (auto& reward : rewards) {
        if (groups.empty() || groups.back().level != reward->level) groups.push_back({reward->level, {}});
        groups.back().items.push_back(reward->GetReward());
    }
    return groups;
}

class LevelUpPackagePopup : public PackageRowsPopup {
    RECORD(LevelUpPackagePopup, PackageRowsPopup)
    Ref<IShowLevelUpPackagePopupParameter> parameter;

    // The parameter is kept beyond this call because UpdateData builds the rows anew from it.
    void Show(const Ref<IShowLevelUpPackagePopupParameter>& shown) {
        parameter = shown;
        ShowRows(*parameter->ProductInfo(), Rows());
    }
    // Runs on signals that may come before Show has set a parameter, and then does nothing.
    // Otherwise it asks the parameter again what is claimed, since the rows on screen are copies
    // that do not change by themselves.
    void UpdateData() {
        if (parameter) UpdateRows(Rows());
    }

private:
    std::vector<PackageRow> Rows() const {
        std::vector<PackageRow> rows;
        for (auto& [level, items] : GroupByLevel(parameter->LevelUpPackageRewardInfos())) {
            // Level 0 stands for what is paid at once and has its own text; level 10 becomes the
            // text of REACH_LEVEL, a space and 10.
            const std::string tip = level == 0 ? std::string(LocalizationText::INSTANTLY)
                                               : std::string(LocalizationText::REACH_LEVEL) + " " + ToText(level);
            // The callback holds its own copies of the parameter and the level. The level here is
            // a reference into the list from GroupByLevel, which is gone after the loop, before a
            // tap can come.
            rows.push_back({tip, items, parameter->CanClaimRewardAtLevel(level),
                            parameter->HasClaimedRewardAtLevel(level),
                            [parameter = parameter, level = level] { parameter->SendClaimRewardAtLevel(level); }});
        }
        return rows;
    }
};

class LevelUpPackagePopupMediator : public MediatorOf<LevelUpPackagePopup> {
    RECORD(LevelUpPackagePopupMediator, Mediator)
    void OnRegister() override {
        // A purchase and a claim can both change the state of rows already on screen, so both lead
        // to the same rebuild.
        Listen<OnBuyLevelUpPackageSuccessSignal, OnClaimRewardOfLevelUpPackageSuccessSignal>(
            &LevelUpPackagePopup::UpdateData);
    }
};

class ShowLevelUpPackagePopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<IShowLevelUpPackagePopupParameter> Parameter;
    void Execute() override {
        GetInstance<LevelUpPackagePopup>("GUIPrefabs/Shop/LevelUpPackagePopup", PopupCamera::UI_3)
            ->Show(Parameter.Get());
        services::SendShopAndIapShowPackageBundle({}, "LevelUpPackage", Parameter->ProductInfo()->GetFinalSku());
    }
};

// ---- On offer

class NewLevelUpPackageCategoryPopup : public PackListPopup {
    RECORD(NewLevelUpPackageCategoryPopup, PackListPopup)

    void Show(const config::ShopNewLevelUpPackageConfig::Products& products) {
        std::vector<Pack> packs;
        // Whether a pack is sold out is settled here, when the list is shown. The callback holds
        // its own reference to the product, so it does not depend on the list that was passed in.
        for (auto& product : products)
            packs.push_back({.product = product,
                             .rewards = RewardDescription(*product),
                             .onBuy = [product] { Buy(product); },
                             .isSoldOut = HasBought(*product)});
        ShowPacks(LocalizationText::GetString("SHOP_PACK_NEW_LEVEL_UP_PACKAGE_CARD_NAME"), packs);
    }

private:
    static bool HasBought(const NewLevelUpPackageProductInfo& product) {
        return CurrentHero()->HasBoughtLevelUpPackageWithProductId(product.productId);
    }
    // A tap gets here even from a sold-out card, because ShowSoldOut leaves its button answering.
    // The purchase is therefore looked up again at the tap: a product already bought is refused
    // with a message, another goes out on the signal.
    static void Buy(const Ref<NewLevelUpPackageProductInfo>& product) {
        if (HasBought(*product)) ui_services::Refuse("PURCHASE_LIMITED");
        else app::SignalManager::Get<BuyLevelUpPackageSignal>()->Dispatch(product);
    }

    // What comes at once, and what the highest level brings.
    static std::string RewardDescription(const NewLevelUpPackageProductInfo& product) {
        const auto groups =
            GroupByLevel(config::GetConfig<config::ShopNewLevelUpPackageConfig>()->GetRewardInfos(product.productId));
        // The text below reads items 0 and 1 of the first and of the last group, so both must have
        // two. Emptiness is tested first because front() and back() need a group. Groups of 0 with
        // two items and 20 with one fail here; the error is logged and the card is shown with no
        // reward text.
        if (groups.empty() || groups.front().level != 0 || groups.front().items.size() < 2 ||
            groups.back().items.size() < 2) {
            LogError("level-up package {}: two rewards must come at once and two at its last level", product.productId);
            return "";
        }
        auto text = [](const LevelRewards& rewards, std::size_t index) {
            return ShopUtils::GetRewardLocalize(rewards.items[index]);
        };
        // Groups in between are left out: with levels 0, 10 and 20, the text names two rewards of
        // level 0 and two of level 20. If level 0 is the sole group, first and last are the same
        // one.
        auto &first = groups.front(), &last = groups.back();
        return LocalizationText::Format("LEVELUP_PACKAGE_REWARD_FORMAT", text(first, 0), text(first, 1), product.level,
                                        last.level, text(last, 0), text(last, 1));
    }
};

class NewLevelUpPackageCategoryPopupMediator : public MediatorOf<NewLevelUpPackageCategoryPopup> {
    RECORD(NewLevelUpPackageCategoryPopupMediator, Mediator)
    void OnRegister() override {
        Listen<HideNewLevelUpPackageCategoryPopupSignal>(&NewLevelUpPackageCategoryPopup::Hide);
    }
};

class ShowNewLevelUpPackageCategoryPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<config::ShopNewLevelUpPackageConfig::Products> ProductInfos;
    void Execute() override {
        GetInstance<NewLevelUpPackageCategoryPopup>("GUIPrefabs/Shop/NewLevelUpPackageCategoryPopup", PopupCamera::UI_3)
            ->Show(*ProductInfos);
        // front() needs a product, so an empty list records nothing, though the popup has been
        // shown. The key is made for the current hero, which keeps the last viewed product apart
        // for different heroes.
        if (!ProductInfos->empty())
            PreferenceStore::SetInt(
                PreferenceStore::OfHero(PreferenceStore::LAST_PRODUCT_ID_OF_LEVELUP_PACKAGE_VIEW, CurrentHero()->id),
                ProductInfos->front()->productId);
        SendViewOfPackage("NewLevelUpPackage");
    }
};

void BindLevelUpPopups(Context& context) {
    context.commandBinder->Bind<ShowLevelUpPackagePopupSignal>().To<ShowLevelUpPackagePopupCmd>();
    context.commandBinder->Bind<ShowNewLevelUpPackageCategoryPopupSignal>().To<ShowNewLevelUpPackageCategoryPopupCmd>();
    context.mediationBinder->Bind<LevelUpPackagePopup>().To<LevelUpPackagePopupMediator>();
    context.mediationBinder->Bind<NewLevelUpPackageCategoryPopup>().To<NewLevelUpPackageCategoryPopupMediator>();
}

const Registered<LevelUpPackagePopup, NewLevelUpPackageCategoryPopup> registered;
const app::Feature feature("level-up popups", BindLevelUpPopups);

}
}
