/*
 * Names, sells and grants the plain resources of the shop. Crystals are sold for real money: the
 * StoreProducts entry finds them by store id and supplies title, delivery and report for the
 * purchase. Soul, stamina, arena keys and special items go through Pay, which sends the price and
 * a delivery action to the payment command. On both ways the goods are handed out by GrantBought,
 * followed by a success signal.
 */
#include "game/shop/resource_products.h"
#include "engine/core/text.h"
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/shop_signals.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/save_controller.h"
#include "game/shop/payment_service.h"
#include "game/shop/shop_utils.h"
#include "game/shop/store_products.h"
#include "game/ui_services/utils.h"

namespace shop {

using namespace player_data;
using app::LocalizationText;
using app::SignalManager;
using config::StaminaType;
using items::BoostItemType;
using ui_services::Utils::NumberQuantityFormat;

// ---- Names

static std::string Amount(std::string_view format, int amount) {
    // The number is formatted first and then put into the translated text, so the format takes a
    // string and not an int.
    return LocalizationText::Format(format, NumberQuantityFormat(amount));
}

// The soul ticket has no case of its own and shares the default with unknown types. ItemOf treats
// those differently and gives Invalid.
static std::string TitleFormat(BoostItemType type) {
    switch (type) {
        case BoostItemType::HpPotion: return "SHOP_SPECIAL_HP_POTION_CARD_TITLE_FORMAT";
        case BoostItemType::BonusExpGainTicket: return "SHOP_SPECIAL_EXP_TICKET_CARD_TITLE_FORMAT";
        case BoostItemType::AutoTicket: return "SHOP_SPECIAL_AUTO_TICKET_TITLE_FORMAT";
        default: return "SHOP_SPECIAL_SOUL_TICKET_TITLE_FORMAT";
    }
}

std::string Title(const config::ShopCrystalProductInfo& product) {
    return Amount("SHOP_CRYSTAL_CARD_TITLE_FORMAT", product.crystal);
}
std::string Title(const config::ShopSoulProductInfo& product) {
    return Amount("SHOP_SOUL_CARD_TITLE_FORMAT", product.soul);
}
std::string Title(const config::ShopStaminaProductInfo& product) {
    // One product class covers both stamina and arena keys; its type decides the name here and the
    // granted item in BuyStaminaCmd.
    const bool isKey = product.StaminaType() == StaminaType::Arena;
    return Amount(isKey ? "SHOP_ARENA_KEY_TITLE_FORMAT" : "SHOP_STAMINA_CARD_TITLE_FORMAT", product.stamina);
}
std::string Title(const config::ShopSpecialProductInfo& product) {
    return Amount(TitleFormat(product.GetBoostItemType()), product.quantity);
}

// ---- Granting

void GrantBought(ItemType type, int amount, int bonus, RewardReason reason) {
    // The bonus counts by its size, whatever its sign: an amount of 100 with a bonus of 20 or of
    // -20 grants 120 as a single item entry.
    GiveRewards({Make<ItemInfo>(type, amount + std::abs(bonus), 1)}, reason);
}

namespace {

const StoreProducts crystals(StoreFamily::Crystal, [](const std::string& id) -> std::optional<StoreGoods> {
    Ref<config::ShopCrystalProductInfo> product;
    if (!config::GetConfig<config::ShopConfig>()->FindShopCrystalProductInfoBySku(id, product)) return {};
    // Holds the product by reference count, as it runs only after the store has answered. It does
    // not call SaveNow as Pay does, because PaymentService::Complete saves after delivery,
    // together with the transaction id.
    const auto deliver = [product] {
        GrantBought(ItemType::Crystal, product->crystal, product->bonus, RewardReason::CrystalProduct);
        SignalManager::Get<OnBuyCrystalSuccessSignal>()->Dispatch();
    };
    // The last argument names the goods by amount: 500 crystals give "Crystal_500".
    StoreGoods goods(*product, deliver, "Crystal_" + ToText(product->crystal));
    goods.title = Title(*product);
    goods.report = [id](services::ShopAndIapData data) { services::SendShopAndIapBuyResource(data, "crystal", id); };
    return goods;
});

// ---- Buying. What is paid in the game is paid first, and then granted and saved.

using BuyCrystalCmd = BuyInStoreCmd<config::ShopCrystalProductInfo>;

// Success has to be named by the caller, while Product follows from the argument. The grant is
// packed into an action for the payment command, so when the balance is short neither the goods
// nor the success signal nor the save happens.
template <class Success, class Product>
void Pay(const Ref<Product>& product, Reason reason, Callback<> grant) {
    // Copies the grant, because a payment in video points may finish long after Pay has returned.
    const auto deliver = [grant] {
        grant();
        SignalManager::Get<Success>()->Dispatch();
        SaveNow();  // the player may buy over a battlefield, where no save is due
    };
    SignalManager::Get<CheckAndConsumeResourcesToPurchaseSignal>()->Dispatch(ShopUtils::GetCurrency(product->currency),
                                                                             int(product->price), deliver, reason);
}

class BuySoulCmd : public Command {
    Inject<config::ShopSoulProductInfo> info;
    void Execute() override {
        // The action takes its own reference to the product, so it does not depend on this command
        // still existing when it runs.
        Pay<OnBuySoulSuccessSignal>(info.Get(), Reason::BuyShopSoul, [product = info.Get()] {
            GrantBought(ItemType::Soul, product->soul, product->bonus, RewardReason::SoulProduct);
        });
    }
};

class BuyStaminaCmd : public Command {
    Inject<config::ShopStaminaProductInfo> info;
    void Execute() override {
        // Decided before paying and captured, so the action grants exactly the kind that was
        // chosen here.
        const auto type = info->StaminaType() == StaminaType::Arena ? ItemType::ArenaKey : ItemType::Stamina;
        Pay<OnBuyStaminaSuccessSignal>(info.Get(), Reason::BuyShopStamina, [type, product = info.Get()] {
            GrantBought(type, product->stamina, product->bonus, RewardReason::StaminaProduct);
        });
    }
};

// Maps a boost type to the item that is granted. Invalid marks a type that cannot be sold, and
// BuySpecialItemCmd relies on it.
ItemType ItemOf(BoostItemType type) {
    switch (type) {
        case BoostItemType::HpPotion: return ItemType::CommonHpPotion;
        case BoostItemType::BonusExpGainTicket: return ItemType::ExpTicket;
        case BoostItemType::BonusSoulGainTicket: return ItemType::SoulTicket;
        case BoostItemType::AutoTicket: return ItemType::AutoTicket;
        default: return ItemType::Invalid;
    }
}

class BuySpecialItemCmd : public Command {
    Inject<config::ShopSpecialProductInfo> info;
    void Execute() override {
        const auto type = ItemOf(info->GetBoostItemType());
        // Leaves before Pay, so the player is not charged for something that could not be granted.
        if (type == ItemType::Invalid) return;
        Pay<OnBuySpecialItemSuccessSignal>(info.Get(), Reason::BuyShopSpecial, [type, product = info.Get()] {
            GrantBought(type, product->quantity, product->bonus, RewardReason::SpecialPackage);
        });
    }
};

void BindResourceProducts(Context& context) {
    auto& commands = *context.commandBinder;
    // Crystals alone go to the store command; the other three commands charge the hero through
    // Pay.
    commands.Bind<BuyCrystalSignal>().To<BuyCrystalCmd>();
    commands.Bind<BuySoulSignal>().To<BuySoulCmd>();
    commands.Bind<BuyStaminaSignal>().To<BuyStaminaCmd>();
    commands.Bind<BuySpecialItemSignal>().To<BuySpecialItemCmd>();
}
const app::Feature feature("resource products", BindResourceProducts);

}
}
