#include "game/doors/hero_commands.h"
#include "game/doors/shop_signals.h"
#include "game/live/quests/quest_notices.h"
#include "game/player_data/level_up_news.h"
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
        hero->ConsumeCrystal(hero->GetCrystal(), "", {});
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

    Sell("crystal2", "t1");
    Sell("nothing", "t2");
    EXPECT_EQ(hero->GetCrystal(), 525);
    EXPECT_EQ(store->confirmed, (std::vector<std::string>{"t1", "t1", "t2"}));
}

TEST_F(Counter, WhatCannotBeSavedStaysWithTheStore) {
    files::Write(folder.path + "/data", "in the way");
    Sell("crystal1", "t1");
    EXPECT_EQ(hero->GetCrystal(), 100);
    EXPECT_TRUE(store->confirmed.empty());
    Sell("crystal1", "t1");  // told again: the goods are there
    EXPECT_EQ(hero->GetCrystal(), 100);
}

TEST_F(Counter, PurchasesWaitWhileTheTitleShows) {
    auto& session = Service::Get<app::GameStaticData>();
    session->SetCurrentScene("TitleScene");
    Sell("crystal1", "t1");
    Sell("crystal2", "t2");
    EXPECT_EQ(hero->GetCrystal(), 0);
    session->SetCurrentScene("Main");
    while (payments->HasWaitingPurchase()) payments->DeliverWaitingPurchase();
    EXPECT_EQ(hero->GetCrystal(), 625);
    EXPECT_EQ(store->confirmed.size(), 2u);
}

TEST_F(Counter, ARefusalIsToldInsteadOfRaised) {
    BuyInStore(Id("crystal1"));
    EXPECT_EQ(store->asked.id, Id("crystal1"));
    EXPECT_EQ(store->asked.price, 0.99);
    EXPECT_EQ(tooltips, 0);
    store->isBuying = true;
    BuyInStore(Id("crystal1"));
    store->isBuying = false;
    BuyInStore(Id("nothing"));
    EXPECT_EQ(tooltips, 2);

    int unblocked = 0;
    app::SignalManager::Get<ui_services::HideBlockInputPopupSignal>()->Add([&] { ++unblocked; });
    store->isBroken = true;
    BuyInStore(Id("crystal1"));
    EXPECT_EQ(unblocked, 1);
}

TEST_F(Counter, PricesAreTheStoresUnlessItReckonsInDollars) {
    auto expect = [](double sale, const char* paid, const char* before) {
        const auto text = ShopUtils::GetPriceLocalize("any", 4.99, sale);
        EXPECT_EQ(text.sale, paid);
        EXPECT_EQ(text.base, before);
    };
    expect(0, "[b]$4.99", "[b][s]$4.99");
    expect(20, "[b]$4.99", "[b][s]$6.24");
    expect(100, "[b]$4.99", "[b][s]$4.99");
    store->price = {"USD", 3.99, "$3.99"};
    expect(0, "[b]$4.99", "[b][s]$4.99");
    store->price = {"VND", 120000.5, ""};
    expect(20, "[b]VND 120,000", "[b][s]VND 150,000");
    store->price = {"EUR", 5.49, ""};
    expect(50, "[b]EUR 5.49", "[b][s]EUR 10.98");
}

TEST_F(Counter, RewardsReadAsLines) {
    auto item = [](ItemType type, int value, int quantity = 1) { return Make<ItemInfo>(type, value, quantity); };
    EXPECT_EQ(ShopUtils::GetRewardLocalize(
                  ItemList{item(ItemType::Crystal, 100), item(ItemType::Soul, 1500), item(ItemType::Crystal, 100)}),
              "Crystals x200\nSouls x1,500");
    EXPECT_EQ(ShopUtils::ConvertDayToString(400), "1 year 1 month 5 days");
}

TEST_F(Counter, ABoughtHeroIsNamedAndBeginsWithMoreThanAFreeOne) {
    for (auto* feature : {"hero commands", "roster"}) app::Feature::Bind(feature, *Context::Root());
    auto levelUp = Make<player_data::CharacterLevelUpCacheData>();
    levelUp->SetLevelUp(3, 4);
    Service::Set<player_data::CharacterLevelUpCacheData>(levelUp);
    Service::Set<player_data::NewSkillUnlockNotifyData>(Make<player_data::NewSkillUnlockNotifyData>());
    Service::Set<player_data::NewSkillUnlockDataManager>(Make<player_data::NewSkillUnlockDataManager>());
    Service::Set<live::QuestUnlockNotifyManager>(Make<live::QuestUnlockNotifyManager>());
    Service::Set<BundlePackageOneProductNotifyManager>(Make<BundlePackageOneProductNotifyManager>());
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
    EXPECT_FALSE(levelUp->IsLevelUp());  // that was the other hero's
}

// ---- Subscriptions

TEST_F(Counter, ASubscriptionPaysForEachDayUntilItEnds) {
    constexpr std::int64_t midnight = 20'000 * 86400;
    SetClock(midnight - 60);
    Sell("subscription.month", "t1");
    auto run = GetSubscribePackageLogic(*hero);
    EXPECT_EQ(hero->videoTicket.maxKey, 2);
    EXPECT_EQ(run->DayRemaining(), 29);
    EXPECT_TRUE(run->CanClaimRewardSubscriptionPackage(0) && run->CanClaimRewardSubscriptionPackage(1));
    EXPECT_FALSE(run->CanClaimRewardSubscriptionPackage(2));

    SetClock(midnight);
    EXPECT_TRUE(run->CanClaimRewardSubscriptionPackage(1) && run->CanClaimRewardSubscriptionPackage(2));
    for (int time = 0; time < 2; ++time) Dispatch<ClaimSubscriptionPackageRewardSignal>(2, run);
    EXPECT_EQ(hero->GetCrystal(), 15);
    Dispatch<ClaimSubscriptionPackageRewardSignal>(0, run);
    EXPECT_EQ(hero->GetCrystal(), 215);

    SetClock(midnight + 29 * 86400 - 1);
    EXPECT_EQ(run->DayRemaining(), 0);
    SetClock(midnight + 29 * 86400);
    EXPECT_FALSE(run->IsBought());
    ValidateVideoTicket(*hero);
    EXPECT_EQ(hero->videoTicket.maxKey, 0);
}

TEST_F(Counter, ASubscriptionUnderAWrongClockIsntLost) {
    constexpr std::int64_t now = 20'000 * 86400, day = 86400;
    SetClock(now - 40 * day);
    Sell("subscription.month", "t1");
    SetClock(now);
    auto run = GetSubscribePackageLogic(*hero);
    EXPECT_TRUE(run->CanClaimRewardSubscriptionPackage(0)) << "what was due at once, on any date";
    EXPECT_FALSE(run->CanClaimRewardSubscriptionPackage(1));
    ValidateVideoTicket(*hero);
    EXPECT_EQ(hero->videoTicket.maxKey, 0);

    Dispatch<ClaimSubscriptionPackageRewardSignal>(0, run);
    EXPECT_FALSE(run->IsBought());

    Sell("subscription.month", "t2");
    run = GetSubscribePackageLogic(*hero);
    SetClock(now - 40 * day);
    EXPECT_EQ(run->Today(), 1);
    EXPECT_TRUE(run->CanClaimRewardSubscriptionPackage(0) && run->CanClaimRewardSubscriptionPackage(1));
    Dispatch<ClaimSubscriptionPackageRewardSignal>(0, run);
    SetClock(now + 40 * day);
    EXPECT_FALSE(run->IsBought());
    SetClock(now + day);  // right again: the run goes on
    EXPECT_EQ(run->Today(), 2);
}

TEST_F(Counter, WhoSubscribesAgainWhileHisClockIsAheadHasBoth) {
    constexpr std::int64_t now = 20'000 * 86400, day = 86400;
    const auto claimAll = [&] {
        int count = 0;
        for (auto run = GetSubscribePackageLogic(*hero); run->IsRewardWaiting(); run = GetSubscribePackageLogic(*hero))
            for (int reward = 0; reward <= 30; ++reward)
                if (run->CanClaimRewardSubscriptionPackage(reward)) {
                    Dispatch<ClaimSubscriptionPackageRewardSignal>(reward, run);
                    ++count;
                }
        return count;
    };
    SetClock(now);
    Sell("subscription.month", "t1");
    EXPECT_EQ(claimAll(), 2);
    SetClock(now + 40 * day);
    Sell("subscription.week", "t2");
    EXPECT_EQ(claimAll(), 2);
    hero->newSubscribePackageBoughtDatas.back()->boughtTime = int(now);  // as the next day mends it

    SetClock(now + 4 * day);
    BringVideoTickets(*hero);
    EXPECT_EQ(hero->videoTicket.maxKey, 3);
    EXPECT_EQ(GetSubscribePackageLogic(*hero)->DayCount(), 7) << "the one that ends first is shown first";
    EXPECT_EQ(claimAll(), 4 + 4);
    SetClock(now + 29 * day);
    BringVideoTickets(*hero);
    EXPECT_EQ(hero->videoTicket.maxKey, 2);
    EXPECT_EQ(claimAll(), 25);
}

TEST_F(Counter, ASubscriptionBringsNoMoreVideoTicketsForAClockThatIsSetBack) {
    SetClock(20'000 * 86400);
    Sell("subscription.week", "t1");
    for (int morning = 0; morning < 6; ++morning) BringVideoTickets(*hero);
    EXPECT_EQ(hero->videoTicket.curKey, 1);
    BringVideoTickets(*hero);
    EXPECT_EQ(hero->videoTicket.curKey, 0);
}

TEST_F(Counter, TodaysVideoTicketsComeOnceTheClockThatStoodAheadIsRight) {
    constexpr std::int64_t now = 20'000 * 86400, day = 86400;
    SetClock(now);
    Sell("subscription.week", "t1");
    SetClock(now + 31 * day);
    BringVideoTickets(*hero);
    EXPECT_EQ(hero->videoTicket.curKey, 0);
    SetClock(now + day);
    for (int start = 0; start < 2; ++start) {
        ValidateVideoTicket(*hero);
        EXPECT_EQ(hero->videoTicket.curKey, 1 - start) << "and only once";
        hero->videoTicket.SetCurrentKey(0);
    }
}

TEST_F(Counter, AnOldSubscriptionIsServedUntilItsLastHourIsOver) {
    constexpr int now = 20'000 * 86400;
    SetClock(now);
    auto old = hero->GetOldSubscriptionPackageBoughtData();
    old->boughtTime = now - 86400 - 1;
    old->dayCount = 3;
    auto run = GetSubscribePackageLogic(*hero);
    EXPECT_EQ(run->Today(), 2);
    EXPECT_EQ(run->DayRemaining(), 1);
    old->boughtTime = now - 3 * 86400;
    EXPECT_FALSE(run->IsBought());
    EXPECT_FALSE(GetSubscribePackageLogic(*hero)->IsBought());
}
