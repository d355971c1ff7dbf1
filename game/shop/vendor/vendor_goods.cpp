/*
 * Fills, renews and sells the set of offers that the vendor holds for a hero. The hero's vendor
 * data keeps the offers, the time at which their set appeared and the number of paid refreshes.
 * RefreshWhenDue brings a new set once the cooldown is over, and before that only rolls again what
 * no longer fits the hero's level. Other code reads the set through Offers, which leaves out
 * entries without an item or product. A purchase runs through the payment signal to Paid, which
 * counts the payments and gives the goods with the last one.
 */
#include "game/shop/vendor/vendor_goods.h"
#include "engine/core/lists.h"
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/runes/rune_utils.h"
#include "game/doors/boost_items.h"
#include "game/items/equipment/card_attributor.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/saturated.h"
#include "game/shop/shop_utils.h"
#include "game/shop/vendor/vendor_signals.h"
#include "game/ui_services/common_popups.h"

namespace shop {

using namespace player_data;
using app::SignalManager;
using app::TimeUtils;
using config::GetConfig;
using config::ShopVendorConfig;
using Product = config::ShopVendorProductInfo;

// ---- The set of offers

static Ref<ItemInfo> ItemOf(const Product& product, const VendorGoods::Hero& hero) {
    switch (product.GetItemType()) {
        // For equipment and runes the value steers a random roll, so two calls for the same
        // product can bring different pieces.
        case ItemType::Equipment:
            return Make<ItemInfo>(items::EquipmentTools::GenerateEquipmentLogic(hero.groupId)->Generate(product.value));
        case ItemType::Rune:
            return Make<ItemInfo>(
                items::RuneUtils::GenerateRandomRune(product.value, GetConfig<config::RandomRuneConfig>()));
        default: return Make<ItemInfo>(product.GetItemType(), product.value, 1);
    }
}

Ref<ItemInfo> VendorGoods::Roll(const Product& product, const Hero& hero) {
    auto item = ItemOf(product, hero);
    // RollForNewLevel compares this value with the product's. If a generated piece kept another
    // one, it would be rolled again at each check.
    item->value = product.value;
    return item;
}

void VendorGoods::RefreshShopVendorItem(Hero& hero, int time, bool isPaid) {
    auto data = hero.GetShopVendorData();
    auto& offers = data->ItemDatas;
    // Entries without an item or product go first, which lets the lines below use each offer
    // without a check.
    offers = VendorGoods::Offers(hero);
    std::erase_if(offers, [](auto& offer) { return offer->soldOut || offer->invest == 0; });  // partly paid ones stay
    // Keeps a product whose partly paid offer stayed from being drawn a second time.
    auto isKept = [&](int id) {
        return std::ranges::any_of(offers, [=](auto& offer) { return offer->productId == id; });
    };

    auto table = GetConfig<ShopVendorConfig>();
    const int level = UserDataUtils::GetCharacterLevel(hero);
    std::vector<items::Card> cards;
    for (auto& product : table->GetListShopVendorProductInfos(level))
        if (!isKept(product->productId) && (product->GetItemType() != ItemType::ExpTicket || dungeon::CanGainExp(hero)))
            cards.push_back({product->productId, product->weight});

    // With 2 offers kept there is room for 8; if only 5 products are left to draw from, 5 are
    // picked and the set has 7.
    const int room = VendorGoods::mostOffers - int(offers.size());
    for (auto& card : items::CardAttributor::PickMultipleCards(cards, std::min(room, int(cards.size())))) {
        auto offer = Make<ShopVendorItemData>();
        offer->productId = card.Id;
        // The ids were drawn from the list of this same level, so the lookup finds them.
        offer->ItemInfo = VendorGoods::Roll(*table->GetProductInfo(level, card.Id), hero);
        offers.push_back(offer);
    }
    data->lastTimeAppearInSeconds = time;
    // A set that comes by itself doesn't use up any of the paid refreshes.
    if (isPaid) ++data->refreshCount;
}

// Prices follow the hero's level at once, so a piece that was rolled for a lower one would be too dear.
static bool RollForNewLevel(VendorGoods::Hero& hero) {
    bool isChanged = false;
    for (auto& offer : VendorGoods::Offers(hero)) {
        const auto product = VendorGoods::ProductOf(*offer, hero);
        if (offer->soldOut || offer->ItemInfo->value == product->value) continue;
        // Only the item is replaced. The offer stays the same object and keeps its invest, so
        // videos already watched for it still count.
        offer->ItemInfo = VendorGoods::Roll(*product, hero);
        isChanged = true;
    }
    return isChanged;
}

// A late one keeps to the times at which the sets before it changed.
bool VendorGoods::RefreshWhenDue(Hero& hero) {
    auto data = hero.GetShopVendorData();
    const int now = TimeUtils::CurrentTimeInSecond();
    // The first set comes at once, and its cooldown starts now.
    if (data->ItemDatas.empty()) {
        RefreshShopVendorItem(hero, now, false);
        return true;
    }
    // At least 1, since fmod by 0 gives no number that could be turned into an int.
    const double cooldown = std::max(GetConfig<ShopVendorConfig>()->GetShopVendorRefreshInfo().cooldown, 1);
    const double elapsed =
        (TimeUtils::CurrentTime() - TimeUtils::ParseToDateTime(data->lastTimeAppearInSeconds)).TotalSeconds();
    if (elapsed <= cooldown) return RollForNewLevel(hero);
    // With a cooldown of 3600 and 8000 seconds gone, two periods are over and 800 seconds of the
    // third. The set is dated 800 seconds back, and the next one is due in 2800.
    RefreshShopVendorItem(hero, now - int(std::fmod(elapsed, cooldown)), false);
    return true;
}

Ref<Product> VendorGoods::ProductOf(const ShopVendorItemData& offer, const Hero& hero) {
    return GetConfig<ShopVendorConfig>()->GetProductInfo(UserDataUtils::GetCharacterLevel(hero), offer.productId);
}

std::vector<Ref<ShopVendorItemData>> VendorGoods::Offers(Hero& hero) {
    // A copy of the list whose entries are shared with the hero's data: removing one here leaves
    // the stored list alone, but a change to an offer is a change to the stored one.
    auto offers = hero.GetShopVendorData()->ItemDatas;
    std::erase_if(offers, [&](auto& offer) { return !offer || !offer->ItemInfo || !ProductOf(*offer, hero); });
    return offers;
}

int VendorGoods::SecondsLeft(Hero& hero) {
    const auto shownAt = TimeUtils::ParseToDateTime(hero.GetShopVendorData()->lastTimeAppearInSeconds);
    const double cooldown = GetConfig<ShopVendorConfig>()->GetShopVendorRefreshInfo().cooldown;
    return Whole(cooldown - (TimeUtils::CurrentTime() - shownAt).TotalSeconds());
}

int VendorGoods::PaidRefreshesLeft(Hero& hero) {
    const int most = GetConfig<ShopVendorConfig>()->GetShopVendorRefreshInfo().maxShopVenderRefresh;
    // The limit may be lower than what was already used: 5 refreshes with a limit of 3 give 0, not
    // -2.
    return std::max(0, most - hero.GetShopVendorData()->refreshCount);
}

// ---- What is bought

namespace {

class BuyShopVendorItemCmd : public Command {
    Inject<ShopVendorItemData> offer;

    void Execute() override {
        auto hero = CurrentHero();
        if (!Holds(hero->GetShopVendorData()->ItemDatas, offer.Get()))  // other goods came while the player was asked
            return ui_services::Refuse("SHOP_VENDOR_ITEM_SOLD_OUT");
        const auto product = VendorGoods::ProductOf(**offer, *hero);
        const auto currency = ShopUtils::GetCurrency(product->currency);
        const int price = Whole(product->price);
        // A price in videos is their number, and each is a purchase of its own: for a price of 3,
        // one video is taken now and 3 payments are needed. A price of 200 in another currency is
        // taken whole, as 1 payment.
        const int payments = currency == Currency::VideoPoint ? price : 1;
        SignalManager::Get<CheckAndConsumeResourcesToPurchaseSignal>()->Dispatch(
            currency, currency == Currency::VideoPoint ? 1 : price,
            [offer = offer.Get(), payments] { Paid(offer, payments); }, Reason::Vendor);
    }

    // Static, and given all it needs, because the payment may be answered after the command has
    // ended.
    static void Paid(const Ref<ShopVendorItemData>& offer, int payments) {
        auto& item = offer->ItemInfo;
        services::SendShopAndIapBuyFromVendor(services::ShopAndIapData(CurrentHero()), ToText(item->type),
                                              services::ProductId{offer->productId}.Value());
        // With 3 payments needed, invest goes to 1 and 2 without goods, and the third gives them
        // and closes the offer.
        if (++offer->invest >= payments) {
            GiveRewards({item}, RewardReason::ShopVendor);
            offer->soldOut = true;
        }
        // Also sent for a part payment, since the screen shows how many are paid.
        SignalManager::Get<OnBuyShopVendorItemSuccessSignal>()->Dispatch();
        SaveSoon();
    }
};

// Takes no payment itself: the signal has to be sent once the crystals are paid, as the popup that
// asks for the refresh does.
class RefreshShopVendorCmd : public Command {
    void Execute() override {
        auto hero = CurrentHero();
        services::SendShopAndIapResetVendor(services::ShopAndIapData(hero));
        // Counts as a paid refresh and starts the cooldown anew from this moment.
        VendorGoods::RefreshShopVendorItem(*hero, TimeUtils::CurrentTimeInSecond(), true);
        SignalManager::Get<OnRefreshShopVendorSuccessSignal>()->Dispatch();
        SaveSoon();
    }
};

void BindVendor(Context& context) {
    context.commandBinder->Bind<BuyShopVendorItemSignal>().To<BuyShopVendorItemCmd>();
    context.commandBinder->Bind<RefreshShopVendorSignal>().To<RefreshShopVendorCmd>();
}
const app::Feature feature("vendor", BindVendor);

}
}
