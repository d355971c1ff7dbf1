/*
 * Turns products and rewards into the texts that the shop shows. A price comes from the payment
 * service if that has one in a foreign currency, and otherwise from the config tables; either way
 * the price before the discount is reckoned from it. Rewards are first merged and then described
 * line by line, with names looked up in the player's language.
 */
#include "game/shop/shop_utils.h"
#include "engine/core/text.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/feature_unlock.h"
#include "game/items/display/item_texts.h"
#include "game/records/bought_data.h"
#include "game/records/saturated.h"
#include "game/shop/payment_service.h"

namespace shop {

using app::LocalizationText;
using player_data::ItemInfo;
using player_data::ItemType;
using ui_services::Utils::NumberQuantityFormat;

Currency ShopUtils::GetCurrency(std::string_view name) { return ToEnum<Currency>(name); }

// ---- Prices

// A discount of everything leaves no price to reckon from.
static double BeforeDiscount(double price, double salePercent) {
    // A price of 75 at 25 percent off gives a part of 0.75 and so 100. At 100 percent the part is
    // 0, and the price is returned unchanged instead of being divided by zero.
    const double part = (100 - salePercent) / 100;
    return part > 0 ? price / part : price;
}

// Without its cents a small price would be less than what is charged.
static std::string Amount(double amount) {
    // Rounded to whole cents first: 4.99 gives 499, whose rest of 99 keeps the decimals, while
    // 5.00 is written without them. From 1000 on the cents are cut off, so 1234.56 counts as 1234.
    const std::int64_t cents = std::llround(amount * 100);
    if (amount < 1000 && cents % 100 != 0) return fmt::format("{:.2f}", amount);
    return NumberQuantityFormat(player_data::Saturated(cents / 100));
}

static std::optional<Store::Price> ForeignPrice(const std::string& productId) {
    // Without a payment service there is no foreign price, and the tables are used.
    auto& payments = app::Service::Get<PaymentService>();
    auto price = payments ? payments->LocalizedPrice(productId) : std::nullopt;
    // A store price in US dollars is dropped, so that dollars are shown from the tables.
    if (price && price->isoCurrencyCode == "USD") price.reset();
    return price;
}

// The base is filled in even without a discount: at a salePercent of 0 it states the same amount
// as the sale price.
ShopUtils::PriceText ShopUtils::GetPriceLocalize(const std::string& productId, double price, double salePercent) {
    if (const auto foreign = ForeignPrice(productId)) {
        const std::string code = foreign->isoCurrencyCode + " ";
        return {"[b]" + code + Amount(foreign->amount),
                "[b][s]" + code + Amount(BeforeDiscount(foreign->amount, salePercent))};
    }
    const std::string dollar = ui_services::Utils::GetRealMoneyText();
    return {"[b]" + dollar + ToText(price), "[b][s]" + dollar + Amount(BeforeDiscount(price, salePercent))};
}

ShopUtils::PriceText ShopUtils::GetPriceLocalize(const config::IProductInfo& product) {
    return GetPriceLocalize(product.GetFinalSku(), product.price, product.sale);
}

// ---- Texts

static std::string NameKey(ItemType type) {
    // An empty key means the type has no name here, and Describe then returns an empty text.
    switch (type) {
        case ItemType::Crystal: return "ITEM_TYPE_CRYSTAL";
        case ItemType::Stamina: return "ITEM_TYPE_STAMINA";
        case ItemType::Soul: return "ITEM_TYPE_SOUL";
        case ItemType::CommonHpPotion: return "ITEM_TYPE_HP_POTION";
        case ItemType::ExpTicket: return "ITEM_TYPE_EXP_TICKET";
        case ItemType::SoulTicket: return "ITEM_TYPE_SOUL_TICKET";
        case ItemType::AutoTicket: return "ITEM_TYPE_AUTO_TICKET";
        case ItemType::VideoTicket: return "ITEM_TYPE_VIDEO_TICKET";
        case ItemType::WarToken: return "ITEM_TYPE_WAR_TOKEN";
        case ItemType::ArenaKey: return "ITEM_TYPE_ARENA_KEY";
        default: return {};
    }
}

// The colour tells how good the card's items are at least.
static std::string DescribeCard(const std::string& name, items::Rarity least, int quantity) {
    return items::Utils::InRarityColor(name, least) + " x" + NumberQuantityFormat(quantity);
}

// For random cards the value picks the kind of card and only the quantity is counted. For other
// types the amount is value times quantity, so 50 by 3 counts as 150.
static std::string Describe(ItemType type, int value, int quantity) {
    using namespace items::Utils;
    switch (type) {
        case ItemType::RandomEquipment:
            return DescribeCard(GetRandomEquipmentCardName(value), GetRandomEquipmentMinRarity(value), quantity);
        case ItemType::RandomRune:
            return DescribeCard(GetRandomRuneCardName(value), ConvertRarity(GetRandomRuneMinRarity(value)), quantity);
        case ItemType::RandomPet:
            return DescribeCard(GetRandomPetCardName(value), GetRandomPetMinRarity(value), quantity);
        default: {
            const std::string key = NameKey(type);
            // Multiplied in 64 bits, as the product of two ints may not fit into an int.
            const int amount = player_data::Saturated(std::int64_t(value) * quantity);
            return key.empty() ? "" : LocalizationText::GetString(key) + " x" + NumberQuantityFormat(amount);
        }
    }
}

std::string ShopUtils::GetRewardLocalize(const player_data::ItemList& rewards) {
    struct Line {
        ItemType type;
        int value, quantity;
    };
    std::vector<Line> lines;
    for (auto& reward : rewards) {
        // Type and value must both match. Two rewards of value 10 with quantities 1 and 2 become
        // one line of quantity 3, while one of value 20 gets its own. Lines keep the order of
        // first appearance.
        auto same = std::ranges::find_if(
            lines, [&](auto& line) { return line.type == reward->type && line.value == reward->value; });
        if (same == lines.end()) lines.push_back({reward->type, reward->value, reward->quantity});
        else same->quantity += reward->quantity;
    }
    std::string text;
    for (auto& line : lines) {
        if (&line != &lines.front()) text += '\n';
        text += Describe(line.type, line.value, line.quantity);
    }
    return text;
}

std::string ShopUtils::GetRewardLocalize(const Ref<ItemInfo>& reward) {
    return GetRewardLocalize(player_data::ItemList{reward});
}

std::string ShopUtils::ConvertDayToString(int days) {
    std::string text;
    // Leaves out a unit whose count is 0, so 0 days give an empty text.
    const auto add = [&](int count, const char* unit) {
        if (count < 1) return;
        if (!text.empty()) text += ' ';
        text += ToText(count) + " " + LocalizationText::GetString(unit);
    };
    // A year counts 365 days and a month 30: 400 days leave 35 after the year, which makes 1 month
    // and 5 days.
    add(days / 365, "YEARS");
    add(days % 365 / 30, "MONTH");
    add(days % 365 % 30, "DAYS");
    return text;
}

bool ShopUtils::IsLimitedByTime(const config::BundlePackageProductInfo& bundle) { return bundle.HasSaleWindow(); }
bool ShopUtils::IsValidTime(const config::BundlePackageProductInfo& bundle) { return bundle.IsInSaleWindow(); }

}
