/*
 * Checks the way from the store to the hero: PaymentService takes a reported purchase, hands out
 * the goods, saves, and only then confirms it to the store. TestStore plays the store; Sell()
 * reports a purchase through its callback, and its fields show what was asked for and confirmed.
 * Further tests cover refusals, price texts and a bought hero. Subscriber adds claiming and
 * spending, and its tests move the clock about to see that paid days are neither lost nor paid
 * twice.
 */
#include "game/doors/hero_commands.h"
#include "game/doors/shop_signals.h"
#include "game/live/quests/quest_notices.h"
#include "game/player_data/clock_mistakes.h"
#include "game/player_data/news.h"
#include "game/player_data/save_controller.h"
#include "game/records/bought_data.h"
#include "game/records/sku.h"
#include "game/shop/packages/bundle_offers.h"
#include "game/shop/payment_service.h"
#include "game/shop/shop_utils.h"
#include "game/shop/subscriptions/subscriptions.h"
#include "tests/unit/bag/smithy.h"

using namespace shop;
using app::Service;
using player_data::ItemInfo;
using player_data::ItemList;
using player_data::ItemType;
using player_data::UserResourcesUtils;
using Saves = player_data::SaveAndLoadDataController;

namespace {

class TestStore : public Store {
public:
    void Connect() override { onConnected(refusal); }
    std::optional<Price> FindPrice(const std::string&) override { return price; }
    void Buy(const Product& product) override {
        if (isBroken) Raise(ErrorKind::InvalidOperation, "the store is out of order");
        asked = product;
    }
    bool IsBuying() override { return isBuying; }
    // Looks into the save file at the very moment of confirming. The order matters: a purchase
    // confirmed before it is saved would be lost if the game stopped in between.
    void Confirm(const std::string& transactionId) override {
        confirmed.push_back(transactionId);
        const bool isSaved = files::Exists(Saves::FilePath2());
        savedBefore = isSaved && files::Read(Saves::FilePath2()).find(transactionId) != std::string::npos;
    }

    std::string refusal;
    std::optional<Price> price;
    Product asked;
    bool isBuying = false;
    bool isBroken = false;
    std::vector<std::string> confirmed;
    bool savedBefore = false;  // the last one was in the save when it was confirmed
};

struct Counter : Smithy {
    Counter() {
        for (auto* feature : {"purchase results", "resource products", "rewards", "subscriptions"})
            app::Feature::Bind(feature, *Context::Root());
        auto saves = Make<Saves>();
        saves->SetTarget(Service::Get<player_data::UserData>());
        Service::Set<Saves>(saves);
        payments = Make<PaymentService>(store);
        Service::Set<PaymentService>(payments);
        payments->Init(Service::Get<player_data::UserData>());
        // Starts from zero crystals, so that the balance is exactly what the purchases brought.
        hero->ConsumeCrystal(hero->GetCrystal(), "");
    }
    static std::string Id(const std::string& sku) { return Sku::PREFIX + sku; }
    void Sell(const std::string& sku, const std::string& transaction) { store->onPurchased({Id(sku), transaction}); }

    Ref<TestStore> store = Make<TestStore>();
    Ref<PaymentService> payments;
};

}

TEST_F(Counter, APurchaseIsDeliveredOnceAndConfirmedWhenItIsSaved) {
    Sell("crystal2", "t1");
    EXPECT_EQ(hero->GetCrystal(), 525);
    EXPECT_DOUBLE_EQ(hero->realMoneySpent, 4.99);
    EXPECT_EQ(store->confirmed, std::vector<std::string>{"t1"});
    EXPECT_TRUE(store->savedBefore);

    // A transaction told again brings no second delivery but is confirmed again. One for an
    // unknown product is confirmed too, though it brings nothing.
    Sell("crystal2", "t1");
    Sell("nothing", "t2");
    EXPECT_EQ(hero->GetCrystal(), 525);
    EXPECT_EQ(store->confirmed, (std::vector<std::string>{"t1", "t1", "t2"}));
}

TEST_F(Counter, WhatCannotBeSavedStaysWithTheStore) {
    // A plain file at this path makes saving fail. The goods are handed out but the purchase is
    // not confirmed, so the store can report it again.
    files::Write(folder.path + "/data", "in the way");
    Sell("crystal1", "t1");
    EXPECT_EQ(hero->GetCrystal(), 100);
    EXPECT_TRUE(store->confirmed.empty());
    Sell("crystal1", "t1");  // told again: the goods are there
    EXPECT_EQ(hero->GetCrystal(), 100);
}

TEST_F(Counter, PurchasesWaitWhileTheTitleShows) {
    auto& session = app::Session();
    session->SetCurrentScene("TitleScene");
    Sell("crystal1", "t1");
    Sell("crystal2", "t2");
    EXPECT_EQ(hero->GetCrystal(), 0);
    session->SetCurrentScene("Main");
    while (payments->HasWaitingPurchase()) payments->DeliverWaitingPurchase();
    // Nothing was lost while waiting: 100 from the first purchase and 525 from the second.
    EXPECT_EQ(hero->GetCrystal(), 625);
    EXPECT_EQ(store->confirmed.size(), 2u);
}

TEST_F(Counter, ARefusalIsToldInsteadOfRaised) {
    BuyInStore(Id("crystal1"));
    EXPECT_EQ(store->asked.id, Id("crystal1"));
    EXPECT_EQ(store->asked.price, 0.99);
    EXPECT_EQ(tooltips, 0);
    // A store that is busy and a product that is unknown each end in a tooltip, which makes two.
    store->isBuying = true;
    BuyInStore(Id("crystal1"));
    store->isBuying = false;
    BuyInStore(Id("nothing"));
    EXPECT_EQ(tooltips, 2);

    int unblocked = 0;
    app::SignalManager::Get<ui_services::HideBlockInputPopupSignal>()->Add([&] { ++unblocked; });
    store->isBroken = true;
    BuyInStore(Id("crystal1"));
    // The error must not leave the input blocked, or the player could do nothing more.
    EXPECT_EQ(unblocked, 1);
}

TEST_F(Counter, PricesAreTheStoresUnlessItReckonsInDollars) {
    // The sale is a percentage by which the paid price is already reduced, so the price before it
    // is worked back: 4.99 / 0.8 gives 6.24. At 100 that would divide by zero, and the paid price
    // is shown for both.
    auto expect = [](double sale, const char* paid, const char* before) {
        const auto text = ShopUtils::GetPriceLocalize("any", 4.99, sale);
        EXPECT_EQ(text.sale, paid);
        EXPECT_EQ(text.base, before);
    };
    expect(0, "[b]$4.99", "[b][s]$4.99");
    expect(20, "[b]$4.99", "[b][s]$6.24");
    expect(100, "[b]$4.99", "[b][s]$4.99");
    // A store price in dollars is passed over for the game's own 4.99.
    store->price = {"USD", 3.99, "$3.99"};
    expect(0, "[b]$4.99", "[b][s]$4.99");
    // This currency is shown without decimals: 120,000.5 reads as 120,000, and the price before
    // the sale as 120,000 / 0.8 = 150,000.
    store->price = {"VND", 120000.5, ""};
    expect(20, "[b]VND 120,000", "[b][s]VND 150,000");
    store->price = {"EUR", 5.49, ""};
    expect(50, "[b]EUR 5.49", "[b][s]EUR 10.98");
}

TEST_F(Counter, RewardsReadAsLines) {
    auto item = [](ItemType type, int value, int quantity = 1) { return Make<ItemInfo>(type, value, quantity); };
    // Rewards of one type are added up on the line where the type first came.
    EXPECT_EQ(ShopUtils::GetRewardLocalize(
                  ItemList{item(ItemType::Crystal, 100), item(ItemType::Soul, 1500), item(ItemType::Crystal, 100)}),
              "Crystals x200\nSouls x1,500");
    // Years count 365 days and months 30, so 400 = 365 + 30 + 5.
    EXPECT_EQ(ShopUtils::ConvertDayToString(400), "1 year 1 month 5 days");
}

TEST_F(Counter, ABoughtHeroIsNamedAndBeginsWithMoreThanAFreeOne) {
    for (auto* feature : {"hero commands", "roster"}) app::Feature::Bind(feature, *Context::Root());
    app::OfHero<player_data::CharacterLevelUpCacheData>()->SetLevelUp(3, 4);
    // Holds the popup's answer, so that the test can give the name as a player would.
    Callback<std::string> name;
    app::SignalManager::Get<lobby::ShowChangeDisplayNamePopupSignal>()->Add(
        [&](lobby::ShowChangeDisplayNameParameter asked) { name = asked.Output; });
    Dispatch<lobby::BuyCharacterSignal>(lobby::BuyCharacterParameter{lobby::CharacterCode::Dodid});
    EXPECT_EQ(store->asked.id, Id("hero2"));
    Sell("hero2", "t1");
    name("Wren");
    auto created = player_data::CurrentHero();
    EXPECT_EQ(created->groupId, 2);
    EXPECT_EQ(created->displayName, "Wren");
    EXPECT_EQ(player_data::UserDataUtils::GetCharacterLevel(*created), 10);
    EXPECT_FALSE(app::OfHero<player_data::CharacterLevelUpCacheData>()->IsLevelUp());  // that was the other hero's
}

// ---- Subscriptions

struct Subscriber : Counter {
    // Claims all that is open and returns the number of rewards. The logic is fetched again after
    // each pass because another run may be waiting behind the one just emptied. Reward 0 comes
    // with the purchase, and the others belong to days 1 to DayCount().
    int ClaimAll() {
        int count = 0;
        for (auto run = GetSubscribePackageLogic(*hero); run->IsRewardWaiting(); run = GetSubscribePackageLogic(*hero))
            for (int reward = 0; reward <= run->DayCount(); ++reward)
                if (run->CanClaimRewardSubscriptionPackage(reward)) {
                    Dispatch<ClaimSubscriptionPackageRewardSignal>(reward, run);
                    ++count;
                }
        return count;
    }
    // Spends the tickets as well as counting them, so that later calls count new ones.
    int UseTickets() {
        const int count = UserResourcesUtils::GetCurrentVideoTicket(*hero);
        UserResourcesUtils::ConsumeVideoPoint(*hero, count);
        return count;
    }
};

TEST_F(Subscriber, ASubscriptionPaysForEachDayAndWhatIsNotClaimedWaits) {
    constexpr std::int64_t midnight = 20'000 * 86400;
    // One minute before midnight that minute is the whole first day, so the second begins at
    // midnight and its reward opens.
    SetClock(midnight - 60);
    Sell("subscription.month", "t1");
    auto run = GetSubscribePackageLogic(*hero);
    EXPECT_EQ(run->DayRemaining(), 29);
    EXPECT_TRUE(run->CanClaimRewardSubscriptionPackage(0) && run->CanClaimRewardSubscriptionPackage(1));
    EXPECT_FALSE(run->CanClaimRewardSubscriptionPackage(2));

    SetClock(midnight);
    EXPECT_TRUE(run->CanClaimRewardSubscriptionPackage(1) && run->CanClaimRewardSubscriptionPackage(2));
    // The second claim of the same day must bring nothing; 15 crystals are one day's share.
    for (int time = 0; time < 2; ++time) Dispatch<ClaimSubscriptionPackageRewardSignal>(2, run);
    EXPECT_EQ(hero->GetCrystal(), 15);
    Dispatch<ClaimSubscriptionPackageRewardSignal>(0, run);
    EXPECT_EQ(hero->GetCrystal(), 215);

    // The last second of day 30, counting the day of purchase as the first.
    SetClock(midnight + 29 * 86400 - 1);
    EXPECT_EQ(run->DayRemaining(), 0);
    SetClock(midnight + 100 * 86400);
    // A month has 31 rewards, the one at purchase and 30 daily ones. Two were claimed above, and
    // the other 29 still wait long after the end.
    EXPECT_EQ(ClaimAll(), 29);
    EXPECT_FALSE(GetSubscribePackageLogic(*hero)->IsBought());
}

TEST_F(Subscriber, WhoSubscribesAgainWhileHisClockIsAheadHasBoth) {
    constexpr std::int64_t now = 20'000 * 86400, day = 86400;
    SetClock(now);
    Sell("subscription.month", "t1");
    EXPECT_EQ(ClaimAll(), 2);
    SetClock(now + 40 * day);
    EXPECT_EQ(ClaimAll(), 29);
    Sell("subscription.week", "t2");
    EXPECT_EQ(ClaimAll(), 2);
    hero->newSubscribePackageBoughtDatas.back()->boughtTime = int(now);  // as the next day mends it
    // With its start moved back, the week is on its fifth day. Rewards 0 and 1 were claimed, so 2
    // to 5 are left, which makes four.
    SetClock(now + 4 * day);
    EXPECT_EQ(GetSubscribePackageLogic(*hero)->DayCount(), 7);
    EXPECT_EQ(ClaimAll(), 4);
    // The month brings two tickets a day and the week one, whether already in hand or still to
    // come.
    EXPECT_EQ(UseTickets() + hero->videoTicketsToCome, 30 * 2 + 7);
}

// The player plays and pays while his clock shows any date, sets it in the open game or between two starts, and takes
// what comes or leaves it.
TEST_F(Subscriber, NoHistoryOfClocksTakesOrDoublesWhatWasPaidFor) {
    constexpr int day = 86400, noon = 20'500 * day + day / 2;
    auto& account = *Service::Get<player_data::UserData>();
    for (int seed = 0; seed < 100; ++seed) {
        SCOPED_TRACE(seed);
        // Seeding with the number of the history makes a failing one repeatable.
        Random chance(seed);
        hero->newSubscribePackageBoughtDatas.clear();
        int rewards = 0, tickets = 0;
        // One visit to the game. FollowClock runs only at a start and before SeeClock, while a
        // date changed in the open game is left to SeeClock alone. Claims and tickets are taken
        // half of the time, so that some are left waiting.
        const auto play = [&](int now, bool isOpen) {
            SetClock(now);
            if (!isOpen) player_data::FollowClock(account, now);
            player_data::SeeClock(account, now, isOpen ? std::optional(0) : std::nullopt,
                                  [&] { UserResourcesUtils::ResetVideoTicket(*hero); });
            ValidateVideoTickets(account);
            if (chance.Hit(0.5f)) rewards += ClaimAll();
            if (chance.Hit(0.5f)) tickets += UseTickets();
        };
        const int paysAt = chance.Range(0, 6);
        for (int step = 0; step < 12; ++step) {
            play(noon + chance.Range(-40, 40) * day, chance.Hit(0.5f));
            // The seed makes the transaction new in every history; a repeated one would not be
            // delivered again.
            if (step == paysAt) Sell("subscription.week", fmt::format("history {}", seed));
        }
        // Sixty days in a row let the run come to its end: the clock was at most 40 days ahead
        // when the week was bought, and 40 + 7 is well below 60.
        for (int date = 0; date < 60; ++date) play(noon + date * day, false);
        EXPECT_EQ(rewards, 1 + 7);
        EXPECT_EQ(tickets, 7);
    }
}

// Its tickets came with the days on which he played. He starts this game days later, twice.
TEST_F(Subscriber, ARunOfAnOlderSaveBringsTheRestOfItsTickets) {
    constexpr int now = 20'000 * 86400, day = 86400;
    auto& account = *Service::Get<player_data::UserData>();
    // A week brings seven tickets, and the days up to the last one seen have had theirs: seen 3
    // days after buying, days 1 to 4 are paid and 7 - 4 = 3 are left.
    for (auto [lastSeen, left] : {std::pair(0, 6), {3, 3}, {6, 0}, {40, 0}}) {
        SetClock(now);
        Sell("subscription.week", fmt::format("seen after {} days", lastSeen));
        // Puts the record into the state of an older save, which had not counted the days paid.
        hero->newSubscribePackageBoughtDatas.back()->ticketDays = 0;
        hero->videoTicketsToCome = 0;
        account.lastTimeCheckNewDay = now + lastSeen * day;
        SetClock(now + (lastSeen + 2) * day);
        // The second start must add nothing, even with the last seen day moved back.
        for (int start = 0; start < 2; ++start) {
            ValidateVideoTickets(account);
            account.lastTimeCheckNewDay = now;  // he has set the clock back
        }
        EXPECT_EQ(hero->videoTicketsToCome, left);
    }
}

TEST_F(Counter, AnOldSubscriptionIsServedUntilItsLastHourIsOver) {
    constexpr int now = 20'000 * 86400;
    SetClock(now);
    auto old = hero->GetOldSubscriptionPackageBoughtData();
    // Old runs count 24 hours from the purchase and not calendar days. One day and a second later
    // it is day 2 of 3, though midnight has passed twice. After exactly three times 24 hours it is
    // over.
    old->boughtTime = now - 86400 - 1;
    old->dayCount = 3;
    auto run = GetSubscribePackageLogic(*hero);
    EXPECT_EQ(run->Today(), 2);
    EXPECT_EQ(run->DayRemaining(), 1);
    old->boughtTime = now - 3 * 86400;
    EXPECT_FALSE(GetSubscribePackageLogic(*hero)->IsBought());
}
