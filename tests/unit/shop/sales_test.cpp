/*
 * Checks the sales that come and go with time: the vendor's goods, the piggy banks, the flash sale
 * and the days of double value. A test usually replaces a shipped table with a few rows through
 * Table(), moves the clock, and asks the sale's functions what is on. What was drawn, paid or
 * saved lives in the hero's records between those calls, so the order of calls matters. The
 * fixture puts the shipped tables back when it ends.
 */
#include "engine/core/random.h"
#include "game/config/event_tables.h"
#include "game/config/shop/vendor_config.h"
#include "game/doors/feature_unlock.h"
#include "game/live/quests/quest_notices.h"
#include "game/player_data/save_controller.h"
#include "game/shop/sales/double_value.h"
#include "game/shop/sales/flash_sale.h"
#include "game/shop/sales/piggy_bank.h"
#include "game/shop/shop_utils.h"
#include "game/shop/vendor/vendor_goods.h"
#include "game/shop/vendor/vendor_signals.h"
#include "tests/unit/bag/smithy.h"
#include <set>

using namespace shop;
using namespace engine;
using player_data::ItemType;

namespace {

constexpr int hour = 3600;

struct Sales : Smithy {
    Sales() {
        for (auto* feature : {"rewards", "vendor"}) app::Feature::Bind(feature, *Context::Root());
        // This is a full hour, which the vendor test needs for its refresh times to come out even.
        SetTime(400'000 * hour);
        app::Service::Set<player_data::SaveAndLoadDataController>(Make<player_data::SaveAndLoadDataController>());
    }
    // Keeps now in step with the clock, since the tests reckon later times from it. Calling
    // SetClock directly leaves now behind.
    void SetTime(int seconds) {
        now = seconds;
        SetClock(seconds);
    }
    // Replaced tables would last beyond the test. Each entry restores the shipped text, so the
    // order does not matter, even for a table replaced several times.
    ~Sales() override {
        for (auto& restore : replaced) restore();
    }
    template <class T>
    void Table(std::string text) {
        // Read from the asset and not from the current table, which may itself be a replacement by
        // now.
        auto shipped = Assets::Load<TextAsset>(std::string("Config/") + T::recordName)->text;
        replaced.push_back([shipped] { config::GetConfigManager()->MapConfig<T>(shipped); });
        config::GetConfigManager()->MapConfig<T>(std::move(text));
    }
    void Open(const char* feature) {
        // Replaces the whole unlock table, so a feature opened by an earlier call is gone from it.
        Table<lobby::FeatureUnlockConfig>(fmt::format(
            R"({{"features": {{"a": {{"featureName": "{}", "enable": true, "dungeonRequire": "NULL"}}}}}})", feature));
    }
    int now = 0;
    std::vector<std::function<void()>> replaced;
};

}

// ---- The vendor

TEST_F(Sales, TheVendorChangesHisGoodsOnTheHourHoweverLateOneComes) {
    Table<config::ShopVendorConfig>(R"({"refreshInfo": {"a": {"cooldown": 3600}},
        "items": {"a": {"productId": 1, "itemType": "Soul", "value": 50, "weight": 5}, "b": {"productId": 2, "itemType": "Crystal", "weight": 1},
                  "c": {"productId": 3, "itemType": "Soul", "weight": 0}},
        "lv5": {"a": {"productId": 1, "itemType": "Soul", "value": 70, "weight": 5}}})");
    EXPECT_TRUE(VendorGoods::RefreshWhenDue(*hero));
    // The goods with weight 0 are never drawn, which leaves two of the three.
    EXPECT_EQ(VendorGoods::Offers(*hero).size(), 2u);
    EXPECT_FALSE(VendorGoods::RefreshWhenDue(*hero));

    const int first = now;
    // Two and a half hours later the refresh is dated to the last full step, first + 2 hours, and
    // not to now. Half of the next hour has therefore passed, and half is left.
    SetTime(first + 5 * hour / 2);
    EXPECT_TRUE(VendorGoods::RefreshWhenDue(*hero));
    EXPECT_EQ(hero->GetShopVendorData()->lastTimeAppearInSeconds, first + 2 * hour);
    EXPECT_EQ(VendorGoods::SecondsLeft(*hero), hour / 2);

    // A higher level has another list: what is not on it is left out, and the amount is that of the new one.
    hero->SetExp(player_data::UserDataUtils::GetExpNeedToUpToLevel(1, 1, 5));
    ASSERT_EQ(VendorGoods::Offers(*hero).size(), 1u);
    // The change of list makes a refresh due, although half an hour of the old one was left.
    EXPECT_TRUE(VendorGoods::RefreshWhenDue(*hero));
    EXPECT_EQ(VendorGoods::Offers(*hero)[0]->ItemInfo->value, 70);
    EXPECT_FALSE(VendorGoods::RefreshWhenDue(*hero));
}

TEST_F(Sales, AnOfferForVideoPointsIsPaidOneByOne) {
    Table<config::ShopVendorConfig>(
        R"({"items": {"a": {"productId": 1, "itemType": "Soul", "value": 500, "weight": 1, "price": 2, "currency": "VideoPoint"}}})");
    hero->videoTicket.SetupConfig(5, 86400);
    hero->videoTicket.SetCurrentKey(5);
    SetSoul(0);
    VendorGoods::RefreshWhenDue(*hero);
    auto offer = VendorGoods::Offers(*hero).at(0);
    // The price is 2 and a purchase pays one point, so the first leaves the offer open with invest
    // at 1. The second completes it and brings the souls, and 5 - 2 = 3 points remain.
    Dispatch<BuyShopVendorItemSignal>(offer);
    EXPECT_EQ(std::pair(offer->invest, offer->soldOut), std::pair(1, false));
    EXPECT_EQ(hero->GetSoul(), 0);
    VendorGoods::RefreshShopVendorItem(*hero, now, true);
    EXPECT_EQ(VendorGoods::Offers(*hero), std::vector{offer}) << "what is partly paid stays";
    Dispatch<BuyShopVendorItemSignal>(offer);
    EXPECT_TRUE(offer->soldOut);
    EXPECT_EQ(hero->GetSoul(), 500);
    EXPECT_EQ(int(hero->videoTicket.CurrentKeyNow()), 3);
}

// ---- Piggy banks

TEST_F(Sales, BothBanksFillUpToTheirLimitAlsoWhenOneIsAtItsEnd) {
    Open("PiggyBank");
    Table<config::PiggyBankConfig>(
        R"({"soul": {"a": {"piggyBankType": "SOUL", "saveMultiple": 0.5, "init": 30, "max": 100}},
        "crystal": {"a": {"piggyBankType": "CRYSTAL", "saveMultiple": 0.001, "max": 10}}})");
    auto soul = hero->GetPiggyBankData(PiggyBankType::SOUL), crystal = hero->GetPiggyBankData(PiggyBankType::CRYSTAL);
    PiggyBanks::Validate(*hero);
    // Validating twice must not pay the starting amount of 30 twice.
    PiggyBanks::Validate(*hero);
    PiggyBanks::SaveSoul(*hero, 120);
    // 120 souls at 0.5 add 60 to the initial 30, which makes 90. For the crystal bank 120 * 0.001
    // is a mere 0.12, which still counts as 1.
    EXPECT_EQ(std::pair(soul->GetSavedValue(), crystal->GetSavedValue()), std::pair(90, 1));
    // One purchase brings the crystal bank to its end, so it stays at 1. The soul bank must go on
    // regardless: 90 + 60 = 150 is cut to its limit of 100.
    crystal->purchasedCount = 1;
    PiggyBanks::SaveSoul(*hero, 120);
    EXPECT_EQ(std::pair(soul->GetSavedValue(), crystal->GetSavedValue()), std::pair(100, 1));
}

// ---- The flash sale

TEST_F(Sales, TheFirstSituationThatHoldsRaisesTheChancesOfItsItems) {
    // Conditions are tried in the order of the table. The unknown type is passed over, the second
    // does not hold for this hero, and the third does, so the fourth adds nothing.
    Table<config::FlashSaleEventConfig>(R"({"conditions": {
            "a": {"conditionType": "NONSENSE", "enable": true, "itemIdBonusRate": [1]},
            "b": {"conditionType": "LEVEL_MORE_THAN", "conditionValue": 2, "enable": true, "itemIdBonusRate": [1]},
            "c": {"conditionType": "LEVEL_MORE_THAN", "conditionValue": 1, "enable": true, "itemIdBonusRate": [3], "bonusRate": 0.1},
            "d": {"conditionType": "SOUL_LESS_THAN", "conditionValue": 99999, "enable": true, "itemIdBonusRate": [5]}},
        "items": {"a": {"productId": 3, "rate": 0.15}}})");
    const auto raised = FlashSaleEventUtilities::GenerateItemRateUp(*hero);
    ASSERT_EQ(raised.size(), 1u);
    EXPECT_EQ(raised[0].itemId, 3);
    const auto item = FlashSaleEventUtilities::GetConfig()->GetAllItemInfos()[0];
    // Rates become parts of ten thousand: 0.15 gives 1500, and the bonus of 0.1 lifts it to 2500.
    EXPECT_EQ(FlashSaleEventUtilities::ConvertToCard(*item, {}).AttributionRate, 1500);
    EXPECT_EQ(FlashSaleEventUtilities::ConvertToCard(*item, raised).AttributionRate, 2500);
}

TEST_F(Sales, ASaleClosesUntilTheNextOneIsDue) {
    Open("FlashSaleEvent");
    EXPECT_TRUE(FlashSaleEventUtilities::IsEnableEvent(*hero));
    EXPECT_FALSE(FlashSaleEventUtilities::IsRunning(*hero)) << "nobody has looked at it";
    // The draw happens here. Until then the event is enabled but has no items and is not running.
    FlashSaleEventUtilities::Refresh(*hero);
    const auto& sale = *hero->flashSaleEventData;
    // A set drops duplicates, so six in it means that no item was drawn twice.
    EXPECT_EQ(std::set(sale.itemIds.begin(), sale.itemIds.end()).size(), 6u);
    EXPECT_EQ(FlashSaleEventUtilities::GetFlashSaleItemInfos(*hero).size(), 6u);
    // The second of endTime still belongs to the sale; the one after it does not.
    SetTime(sale.endTime);
    EXPECT_TRUE(FlashSaleEventUtilities::IsRunning(*hero));
    // The end now lies 48 hours ahead, more than a sale of the shipped table may last, so the
    // record is not believed.
    SetTime(sale.endTime - 2 * 86400);
    EXPECT_FALSE(FlashSaleEventUtilities::IsEnableEvent(*hero)) << "the clock stood ahead when it was drawn";
    SetTime(sale.endTime + 1);
    EXPECT_FALSE(FlashSaleEventUtilities::IsEnableEvent(*hero));
    EXPECT_FALSE(FlashSaleEventNotify().IsNotify("Main"));
    SetTime(sale.nexTimeAppear);
    EXPECT_TRUE(FlashSaleEventUtilities::IsEnableEvent(*hero));
    EXPECT_TRUE(FlashSaleEventNotify().IsNotify("Main"));

    // The limit follows the table: with timeEnd at 72, an end that lies 72 hours ahead is
    // accepted.
    Table<config::FlashSaleEventConfig>(R"({"info": {"a": {"timeEnd": 72}}})");
    hero->flashSaleEventData->GenerateNewData({1}, now + 72 * hour, now + 200 * hour);
    EXPECT_TRUE(FlashSaleEventUtilities::IsRunning(*hero)) << "a long one";
}

// ---- Double value

TEST_F(Sales, PackagesAreDoubledFromOneWeekdayToAnother) {
    // Says whether the event is on at an hour of a day in November 2026, for a weekly span between
    // two weekdays.
    const auto runs = [&](int day, int atHour, const char* from, const char* to) {
        Table<config::DoublePackageValueEventConfig>(fmt::format(
            R"({{"config": {{"a": {{"mode": "Weekly"}}}}, "weekly": {{"a": {{"startTime": "{}", "endTime": "{}"}}}}}})",
            from, to));
        SetClock(Date(2026, 11, day, atHour).ToSeconds());  // the first is a Sunday
        return DoublePackageValueEventUtilities::IsEnableEvent();
    };
    EXPECT_TRUE(runs(2, 0, "Monday", "Wednesday"));
    // The span closes as its last day begins: Wednesday the 4th at 00:00 is still in, and 01:00 is
    // out.
    EXPECT_TRUE(runs(4, 0, "Monday", "Wednesday"));
    EXPECT_FALSE(runs(4, 1, "Monday", "Wednesday"));
    EXPECT_FALSE(runs(5, 23, "Friday", "Monday"));
    EXPECT_TRUE(runs(7, 12, "Friday", "Monday"));
    EXPECT_TRUE(runs(8, 12, "Friday", "Monday"));  // on Sunday, when another week has begun
    EXPECT_FALSE(runs(9, 1, "Friday", "Monday"));

    // Equipment is doubled in quantity because its value names a card and is no amount. Skill
    // points are not doubled at all.
    auto doubled = [](ItemType type) {
        auto item = DoublePackageValueEventUtilities::ApplyDoubleValue(Make<player_data::ItemInfo>(type, 10, 1));
        return std::pair(item->value, item->quantity);
    };
    EXPECT_EQ(doubled(ItemType::Crystal), std::pair(20, 1));
    EXPECT_EQ(doubled(ItemType::RandomEquipment), std::pair(10, 2));
    EXPECT_EQ(doubled(ItemType::SkillPoint), std::pair(10, 1));
}
