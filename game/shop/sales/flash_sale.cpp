/*
 * Draws a personal sale for the hero, weighs the draw by his situation, and sells its goods
 * through the store. Refresh picks a rate-up from the first condition that holds, turns the
 * configured items into weighted cards, and saves the drawn ids with an end and a time for the
 * next sale in the hero's flashSaleEventData. The other queries read that saved data again each
 * time, so nothing about the sale is kept here. A purchase takes two steps: the command asks the
 * store, and Deliver marks the item as bought and hands it over.
 */
#include "game/shop/sales/flash_sale.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/config/reading/enum_parse.h"
#include "game/doors/boost_items.h"
#include "game/doors/feature_unlock.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/bought_data.h"
#include "game/records/items/inventory.h"
#include "game/records/saturated.h"
#include "game/shop/payment_service.h"
#include "game/shop/sales/sale_signals.h"
#include "game/shop/store_products.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/utils.h"

namespace shop {

using namespace player_data;
using app::SignalManager;
using app::TimeUtils;
using Utilities = FlashSaleEventUtilities;
using Item = config::FlashSaleItemInfo;

Ref<config::FlashSaleEventConfig> Utilities::GetConfig() { return config::GetConfig<config::FlashSaleEventConfig>(); }

// ---- The current sale

bool Utilities::IsRunning(const Hero& hero) {
    const auto sale = hero.flashSaleEventData;
    if (sale->itemIds.empty()) return false;
    const Date now = TimeUtils::CurrentTime(), end = TimeUtils::ParseToDateTime(sale->endTime);
    const auto* times = GetConfig()->GetFlashSaleTimeInfo();
    // Divided by 24.0 so that part of a day survives: 36 hours are 1.5 days.
    const double days = times ? times->timeEnd / 24.0 : 0;
    // A fresh sale can't end later than its full length from now, so an end far beyond that means
    // the clock was set back since the draw. With a length of 48 hours, an end more than 3 days
    // ahead counts as not running.
    const bool isOfWrongClock = end > now.AddDays(days + 1);  // a day more, for players who travel west
    return now <= end && !isOfWrongClock;
}

bool Utilities::IsEnableEvent(const Hero& hero) {
    if (!lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::FlashSaleEvent)) return false;
    const auto sale = hero.flashSaleEventData;
    // No ids means that no sale was ever drawn, so one can be drawn now. Between the end of a sale
    // and its nexTimeAppear the answer is no.
    return sale->itemIds.empty() || IsRunning(hero) ||
           TimeUtils::CurrentTime() >= TimeUtils::ParseToDateTime(sale->nexTimeAppear);
}

// Follows the order of the saved ids. An id that the config doesn't hold is left out, so the
// result can be shorter than the saved list.
config::FlashSaleEventConfig::Items Utilities::GetFlashSaleItemInfos(const Hero& hero) {
    config::FlashSaleEventConfig::Items offered;
    const auto all = GetConfig()->GetAllItemInfos();
    for (int id : hero.flashSaleEventData->itemIds)
        std::ranges::copy_if(all, std::back_inserter(offered), [&](auto& item) { return item->productId == id; });
    return offered;
}

// ---- The draw

static int LegendaryEquipmentCount(const MainCharacterData& hero) {
    const auto all = hero.inventoryData->GetAllEquipmentCollectDatas();
    return int(std::ranges::count_if(all, [](auto& item) {
        return item->Rarity() == items::Rarity::LEGENDARY &&
               items::EquipmentTools::GetEquipmentCategory(item->configId->EquipmentType) !=
                   items::EquipmentCategory::COSMETIC;
    }));
}

// For the same measure and value, LESS_THAN and MORE_THAN are exact opposites: with value 10, a
// hero of level 9 meets LEVEL_LESS_THAN, and one of level 10 meets LEVEL_MORE_THAN.
bool Utilities::IsMeetCondition(FlashSaleRateUpConditionType type, int value, const Hero& hero) {
    using enum FlashSaleRateUpConditionType;
    switch (type) {
        case SOUL_LESS_THAN: return hero.GetSoul() < value;
        case CRYSTAL_LESS_THAN: return hero.GetCrystal() < value;
        case LEGENDARY_EQUIPMENT_LESS_THAN: return LegendaryEquipmentCount(hero) < value;
        case LEVEL_LESS_THAN: return UserDataUtils::GetCharacterLevel(hero) < value;
        case MASTERY_LESS_THAN: return lobby::MasteryUtils::GetTotalMasteryLevel(hero) < value;
        case LEGENDARY_EQUIPMENT_MORE_THAN: return LegendaryEquipmentCount(hero) >= value;
        case LEVEL_MORE_THAN: return UserDataUtils::GetCharacterLevel(hero) >= value;
        case MASTERY_MORE_THAN: return lobby::MasteryUtils::GetTotalMasteryLevel(hero) >= value;
    }
    // Reached only with a type that isn't among the listed ones.
    return false;
}

// The order of the conditions in the config is their priority: the first that holds ends the
// search, and its bonus goes to each id it lists. The result is empty when none holds.
Utilities::RateUps Utilities::GenerateItemRateUp(const Hero& hero) {
    for (auto& condition : GetConfig()->GetRateUpConditionInfos()) {
        FlashSaleRateUpConditionType type{};
        // A row whose type can't be read is passed over, and the search goes on with the next.
        if (!config::EnumParseUtils::Parse(condition.conditionType, type, type)) continue;
        if (!IsMeetCondition(type, condition.conditionValue, hero)) continue;
        Log("Rate up: {} {}", condition.conditionType, condition.conditionValue);
        RateUps rateUps;
        for (int id : condition.itemIdBonusRate) rateUps.push_back({id, float(condition.bonusRate), type});
        return rateUps;
    }
    return {};
}

items::Card Utilities::ConvertToCard(const Item& item, const RateUps& itemRateUps) {
    float rate = float(item.rate);
    for (auto& rateUp : itemRateUps)
        if (rateUp.itemId == item.productId) rate += rateUp.bonusRate;
    return {item.productId, Whole(rate * 10000)};
}

std::vector<int> Utilities::GenerateRandomListIds(const RateUps& itemRateUps, const Hero& hero) {
    std::vector<items::Card> cards;
    // The plain rate decides who takes part, before any bonus: an item with rate 0 stays out even
    // if a condition favours it. Experience tickets are left out for a hero who can't gain
    // experience.
    for (auto& item : GetConfig()->GetAllItemInfos())
        if (item->rate > 0 && (item->GetItemInfo()->type != ItemType::ExpTicket || dungeon::CanGainExp(hero)))
            cards.push_back(ConvertToCard(*item, itemRateUps));
    std::vector<int> ids;
    for (auto& card : items::CardAttributor::PickMultipleCards(cards, itemCount)) ids.push_back(card.Id);
    return ids;
}

// Replaces the saved sale. Without configured times it raises before anything is changed.
void Utilities::Refresh(const Hero& hero) {
    constexpr int hour = 3600;
    const auto* times = GetConfig()->GetFlashSaleTimeInfo();
    if (!times) Raise(ErrorKind::NullReference, "the flash sale has no times");
    const int now = TimeUtils::CurrentTimeInSecond();
    auto offered = GenerateRandomListIds(GenerateItemRateUp(hero), hero);
    // The times are configured in hours and saved in seconds. With now at 1,000,000, a length of
    // 48 and an appearance between 72 and 96, the sale ends at 1,172,800 and the next comes
    // between 1,259,200 and 1,345,600.
    const int next =
        ui_services::Utils::RandomRange(now + times->minTimeAppear * hour, now + times->maxTimeAppear * hour);
    hero.flashSaleEventData->GenerateNewData(std::move(offered), now + times->timeEnd * hour, next);
    SaveSoon();
}

// ---- The announcement

bool FlashSaleEventNotify::IsNotify(const std::string&) {
    return lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::FlashSaleEvent) &&
           TimeUtils::CurrentTimeInSecond() >= CurrentHero()->flashSaleEventData->nexTimeAppear;
}

void FlashSaleEventNotify::Process(Callback<> onContinue, Callback<>) {
    SignalManager::Get<ShowFlashSaleEventPopupSignal>()->Dispatch(onContinue);
}

// ---- Purchases

namespace {

class BuyFlashSaleItemCmd : public Command {
    Inject<Item> item;
    // Only refuses or asks the store. The item is marked as bought in Deliver, so a purchase that
    // isn't completed leaves it on sale.
    void Execute() override {
        if (CurrentHero()->flashSaleEventData->HasBought(item->productId))
            return ui_services::Refuse("SHOP_VENDOR_ITEM_SOLD_OUT");
        BuyInStore(**item);
    }
};

// The mark is set before the signal goes out, because the view reads HasBought again when it hears
// it.
void Deliver(const Item& item) {
    CurrentHero()->flashSaleEventData->BoughtItem(item.productId);
    GiveRewards({item.GetItemInfo()}, RewardReason::FlashSaleEvent);
    SignalManager::Get<UpdateFlashSaleUISignal>()->Dispatch();
}

// Finds the goods for a store id; an id that isn't a flash sale item gives nothing. The deliver
// action holds its own reference to the item, which keeps it alive until the action runs.
const StoreProducts sold(StoreFamily::FlashSale, [](const std::string& id) -> std::optional<StoreGoods> {
    Ref<Item> item;
    if (!Utilities::GetConfig()->FindItem(id, item)) return {};
    auto deliver = [item] { Deliver(*item); };
    return StoreGoods(*item, deliver, item->goodName);
});

void BindFlashSale(Context& context) {
    context.commandBinder->Bind<BuyFlashSaleItemSignal>().To<BuyFlashSaleItemCmd>();
}
const app::Feature feature("flash sale", BindFlashSale);

}
}
