/*
 * Checks the shop's packages: weekly bundles and the gear in them, the popups that offer them,
 * level-up packages, first top-ups and double experience. The fixture sets up the services and
 * binds the package features, and the tests then play the store and the screens: they dispatch the
 * signals of a successful purchase and listen for those that would open a popup. What a package
 * grants comes back through AddRewardFromItemInfoSignal into rewards, where each grant replaces
 * the one before. Time stands where SetClock puts it.
 */
#include "engine/core/json.h"
#include "engine/io/preferences.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/of_hero.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/config/shop/package_tables.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/feature_unlock.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/bought_data.h"
#include "game/records/progress_data.h"
#include "game/shop/packages/bundle_offers.h"
#include "game/shop/packages/bundles.h"
#include "game/shop/packages/first_top_up.h"
#include "game/shop/packages/level_up_packages.h"
#include "tests/unit/stage.h"
#include "tests/unit/temporary_folder.h"

using namespace shop;
using namespace player_data;
using app::Service;
using app::SignalManager;
using config::BundlePackageProductInfo;
using config::NewLevelUpPackageProductInfo;
using config::ShopConfig;

namespace {

// A new hero in the shipped shop on a Wednesday, with the packages' commands but no screens.
struct Packages : Stage {
    Packages() {
        SetClock(wednesday);
        auto system = Make<app::DefaultSystem>();
        auto tables = Make<config::ConfigSubSystem>();
        // Each test gets a ConfigManager of its own, so tables replaced with MapConfig need not be
        // put back.
        tables->ReloadWithNewConfigManager(Make<config::ConfigManager>());
        system->AddSubSystem(tables);
        Service::Set<app::DefaultSystem>(system);
        Service::Set<app::GameStaticData>(Make<app::GameStaticData>());
        Service::Set<SaveAndLoadDataController>(Make<SaveAndLoadDataController>());
        Service::Set<CurrentBundlePackageRewardVisualInfo>(Make<CurrentBundlePackageRewardVisualInfo>());
        BeginContext();
        for (auto* feature : {"bundles", "first top-up", "level-up packages"})
            app::Feature::Bind(feature, *Context::Root());
        SignalManager::Get<AddRewardFromItemInfoSignal>()->Add(
            [this](Ref<AddRewardParameter> granted) { rewards = granted->ItemInfos; });
        Service::Set<UserData>(UserDataUtils::InitDataTest(1, 1));
        hero = CurrentHero();
    }
    // The services are static; without this the next test would start with the ones made here.
    ~Packages() override { Service::ResetAll(); }

    template <class S, class... A>
    void Dispatch(const A&... values) {
        SignalManager::Get<S>()->Dispatch(values...);
    }
    // Changes the experience alone. A test that depends on the level-up signal dispatches it
    // itself.
    void Reach(int level) { hero->SetExp(UserDataUtils::GetExpNeedToUpToLevel(hero->groupId, hero->subId, level)); }
    int Sum(ItemType type) {
        int sum = 0;
        for (auto& item : rewards)
            if (item->type == type) sum += item->value;
        return sum;
    }

    static constexpr std::int64_t day = 86400, wednesday = 1609891200 + 9 * 3600;  // 6 January 2021, 09:00
    TemporaryFolder folder;
    Ref<MainCharacterData> hero;
    ItemList rewards;  // granted last
};

}

TEST_F(Packages, BundlesAreLimitedByWeeks) {
    auto bought = hero->GetBundlePackageBoughtData();
    EXPECT_EQ(bought->GetLastResetTime(), wednesday) << "the first week ends on its day, too";
    // Counted from Wednesday 09:00: two days lead to Friday 09:00, and 15 hours more to Saturday
    // 00:00.
    constexpr std::int64_t saturday = 2 * day + 15 * 3600;  // its first second
    // The day of the reset may be a name or a number, with 6 the same as Saturday. Text that names
    // no day still renews after seven days, and "someday" does not after six. If the reset day is
    // the day of the last reset, a full week has to pass. In the last row the last reset is 400
    // days old, so it is made up for at once, on a Wednesday, without waiting for Saturday.
    const struct {
        const char* dayOfReset;
        std::int64_t last, now;  // since Wednesday
        bool isRenewed;
    } cases[] = {
        {"Saturday", 0, saturday - 60, false}, {"Saturday", 0, saturday, true}, {"6", 0, saturday, true},
        {"Wednesday", 0, 6 * day, false},      {"Wednesday", 0, 7 * day, true}, {"someday", 0, 6 * day, false},
        {"someday", 0, 7 * day, true},         {"9", 0, 7 * day, true},         {"Saturday", -day * 400, 0, true},
    };
    for (auto& [dayOfReset, last, now, isRenewed] : cases) {
        bought->BoughtProduct(101);
        // Set after the purchase, so that the case decides when the week began, whatever buying
        // does to that time.
        bought->lastTimeReset = int(wednesday + last);
        SetClock(wednesday + now);
        Preferences::SetString("reset_iap_enabled", "");
        CheckWeeklyReset(*hero);
        // The first check must leave the count alone, although in some cases the reset is already
        // due.
        EXPECT_GT(bought->GetPurchasedCount(101), 0);
        Preferences::SetString("reset_iap_enabled", "false");  // any text switches it on
        Preferences::SetString("reset_iap_dow", dayOfReset);
        CheckWeeklyReset(*hero);
        EXPECT_EQ(bought->GetPurchasedCount(101) == 0, isRenewed) << dayOfReset << ' ' << now;
        // Cases that were not renewed still hold a count, which would spill over into the next
        // case.
        bought->ResetPurchasedCount();
    }
    // Resetting clears the counts of the week, but that the product was ever bought is remembered.
    EXPECT_TRUE(bought->HasBoughtProduct(101));
}

TEST_F(Packages, ABundleBringsItsRewardsInTheLooksOnDisplay) {
    Ref<BundlePackageProductInfo> kit;
    ASSERT_TRUE(config::GetConfig<ShopConfig>()->GetBundlePackageProductInfo(601, kit));
    auto looks = Service::Get<CurrentBundlePackageRewardVisualInfo>();
    looks->SetVisualId(items::EquipmentType::WEAPON, {1});
    // The second call replaces the looks set for this type; the reward below carries 3 and no
    // longer 1.
    looks->SetVisualId(items::EquipmentType::WEAPON, {3});
    EXPECT_FALSE(HasReachedLimit(*kit));
    Dispatch<BuyBundlePackageSuccessSignal>(kit);
    // A single purchase uses up the limit of this bundle.
    EXPECT_TRUE(HasReachedLimit(*kit));
    EXPECT_EQ(Sum(ItemType::Soul), 12000);
    ASSERT_EQ(rewards[0]->type, ItemType::RandomEquipment);
    ASSERT_EQ(rewards[0]->preferredLooks->size(), 1u);
    EXPECT_EQ(rewards[0]->preferredLooks->at(0).visualIds, std::vector{3});
}

TEST_F(Packages, TwoAncientsOfOnePackDifferAsTheyDidOnDisplay) {
    Ref<BundlePackageProductInfo> pack;
    ASSERT_TRUE(config::GetConfig<ShopConfig>()->GetBundlePackageProductInfo(501, pack));
    auto generator = items::EquipmentTools::GenerateEquipmentLogic(hero->groupId);
    // The value of a random equipment reward is the card from which the piece is generated.
    const int card = RewardsOf(*pack).back()->value;
    const int first = generator->Generate(card)->visualId;
    // The last argument rules out the look already drawn, so the pair on display differs.
    const int second = generator->Generate(card, nullptr, {first})->visualId;
    ASSERT_NE(first, second);
    Service::Get<CurrentBundlePackageRewardVisualInfo>()->SetVisualId(items::EquipmentType::ANCIENT, {first, second});
    Dispatch<BuyBundlePackageSuccessSignal>(pack);

    // Generates each random reward with the looks it carries, as opening it would. Both looks were
    // stored in one list, so the purchase has to deal them out in order, one to each reward; if
    // both rewards had the whole list, the two pieces could turn out alike.
    std::vector<int> brought;
    for (auto& reward : rewards)
        if (reward->type == ItemType::RandomEquipment)
            brought.push_back(generator->Generate(reward->value, reward->preferredLooks.get())->visualId);
    EXPECT_EQ(brought, (std::vector{first, second}));
}

// Runs PopupNotifyManager over small bundle tables and records what it offers: the product id when
// a single product is shown, the category when all its products are.
TEST_F(Packages, BundlesOfferThemselvesWhenTheirTriggersHold) {
    std::string offered;
    SignalManager::Get<ShowBundlePackageOneProductPopupSignal>()->Add(
        [&](Ref<AbsShowPackageInfoParameter> shown) { offered = std::to_string(shown->ProductInfo()->productId); });
    SignalManager::Get<ShowBundlePackageAllProductPopupSignal>()->Add(
        [&](Ref<AbsShowPackageThreeProductParameter> shown) { offered = shown->Category(); });
    // Opens the popups for level 1 without a dungeon, so that the triggers are what decides.
    config::GetConfigManager()->MapConfig<lobby::FeatureUnlockConfig>(
        R"({"features": {"1": {"featureName": "EnablePopupPackage", "enable": true, "levelRequire": 1, "dungeonRequire": "NULL"}}})");
    // Remembers the dungeon lost last. An offer that is made sets it back to -1, and without one
    // it stays, which the end of the loop checks.
    auto lost = app::OfHero<BundlePackageOneProductNotifyManager>();

    // All triggers in a list must hold, while "triggers" and "triggers3" are alternatives; an
    // empty list offers nothing. LOSE names a range of dungeons: the lost dungeon 3 lies within
    // 1_1 to 1_10 but before 2_1. Dates put the day first and end as the last day begins: on 6
    // January at 09:00 a span up to 7/1/2021 still holds, and one up to 6/1/2021 is over.
    const struct {
        const char *triggers, *showType, *offered;
    } cases[] = {
        {R"("triggers": ["SHOP_VENDOR"])", "OneProduct", "1"},
        {R"("triggers": ["SHOP_VENDOR"])", "ThreeProduct", "Test"},
        {R"("triggers": ["SHOP_VENDOR", "MAIN"])", "OneProduct", ""},
        {R"("triggers": ["MAIN"], "triggers3": ["SHOP_VENDOR", "LEVEL=1"])", "OneProduct", "1"},
        {R"("triggers": [])", "OneProduct", ""},
        {R"("triggers": ["SHOP_VENDOR", "LOSE=1_1_NORMAL;1_10_NORMAL"])", "OneProduct", "1"},
        {R"("triggers": ["SHOP_VENDOR", "LOSE=2_1_NORMAL;5_10_INSANE"])", "OneProduct", ""},
        {R"("triggers": ["AVAILABLE_TIME=1/1/2021;7/1/2021"])", "OneProduct", "1"},
        {R"("triggers": ["AVAILABLE_TIME=1/1/2021;6/1/2021"])", "OneProduct", ""},
        {R"("triggers": ["INTERVAL=3600", "RATE=100"])", "ThreeProduct", "Test"},
        {R"("triggers": ["LOGIN"])", "OneProduct", ""},
    };
    for (auto& [triggers, showType, wanted] : cases) {
        config::GetConfigManager()->MapConfig<ShopConfig>(fmt::format(
            R"({{"bundleCategories": {{"1": {{"category": "Test", "showType": "{}", {}}}}},
                 "shopBundles": {{"1": {{"productId": 1, "enable": true, "category": ["Test"], "buyCount": 1}}}}}})",
            showType, triggers));
        // The second case already shows this category under the same clock. Without forgetting
        // that time, the case with INTERVAL=3600 would come too soon after it.
        Preferences::DeleteKey("lastTimeBundlePackageAllProduct_Test");
        lost->LoseOnDungeon(3);
        // Made after the table is mapped, so that Setup() works with the triggers of this case.
        auto manager = Make<items::PopupNotifyManager>();
        manager->Setup();
        offered.clear();
        Preferences::SetString("auto_notify_bundle", "");
        manager->Check("shopVendor", {});
        // The popup may come a little after Check(), so time has to run before the result is read.
        Run(0.5);
        EXPECT_EQ(offered, "") << "switched off";
        Preferences::SetString("auto_notify_bundle", "true");
        manager->Check("shopVendor", {});
        Run(0.5);
        EXPECT_EQ(offered, wanted) << triggers;
        EXPECT_EQ(lost->dungeonID, *wanted ? -1 : 3);
    }
    hero->GetBundlePackageBoughtData()->BoughtProduct(1);
    offered.clear();
    auto manager = Make<items::PopupNotifyManager>();
    manager->Setup();
    manager->Check("shopVendor", {});
    Run(0.5);
    EXPECT_EQ(offered, "") << "sold out";
}

// The card leads either to an offer or to the claims of a package already bought, and the next
// package is offered when the one before is claimed to its end.
TEST_F(Packages, LevelUpPackagesPayAtTheirLevelsAndOneAfterAnother) {
    Ref<IShowLevelUpPackagePopupParameter> shown;
    int offers = 0;
    SignalManager::Get<ShowLevelUpPackagePopupSignal>()->Add(
        [&](Ref<IShowLevelUpPackagePopupParameter> p) { shown = p; });
    SignalManager::Get<ShowNewLevelUpPackageCategoryPopupSignal>()->Add(
        [&](config::ShopNewLevelUpPackageConfig::Products) { ++offers; });
    auto table = config::GetConfig<config::ShopNewLevelUpPackageConfig>();
    // Builds a new card for every press, so it reflects what is bought and claimed at that moment.
    auto press = [&] { LevelUpPackageCard(*hero)->OnClick({}); };
    Ref<NewLevelUpPackageProductInfo> first;
    ASSERT_TRUE(table->FindPackageProductInfoByProductId(1, first));

    Reach(12);
    press();
    EXPECT_EQ(offers, 1);
    Dispatch<BuyLevelUpPackageSuccessSignal>(first);
    Dispatch<BuyLevelUpPackageSuccessSignal>(first);  // the store may report it twice
    EXPECT_EQ(hero->levelUpPackageBoughtDatas.size(), 1u);
    // At level 12 the claims for 0, 8 and 12 are paid. The second 12 is ignored as a duplicate,
    // and 16 is refused because the hero is not there yet.
    for (int level : {0, 8, 12, 12, 16}) shown->SendClaimRewardAtLevel(level);
    EXPECT_EQ(hero->levelUpPackageBoughtDatas[0]->levelClaimed, (std::vector{0, 8, 12}));
    EXPECT_FALSE(HasLevelUpRewardToClaim(*hero, 12));

    Reach(20);
    EXPECT_TRUE(HasLevelUpRewardToClaim(*hero, 20));
    press();
    EXPECT_EQ(offers, 1) << "the first package is not finished yet";
    for (int level : {16, 20}) shown->SendClaimRewardAtLevel(level);
    // The crystals of level 20 alone, since rewards holds the last grant and not the sum of both.
    EXPECT_EQ(Sum(ItemType::Crystal), 300);
    // With 16 and 20 claimed the first package is complete, so the same press now brings the next
    // offer.
    press();
    EXPECT_EQ(offers, 2);
    EXPECT_TRUE(HasLevelUpPackageToShow(*hero));
}

// A purchase recorded in the old form goes before the new packages for as long as one of its
// levels is unclaimed.
TEST_F(Packages, AnOldLevelUpPackageIsServedUntilAllOfItIsClaimed) {
    config::GetConfigManager()->MapConfig<ShopConfig>(R"({"levelUpPackage": {
        "1": {"level": 5, "rewardType": "Crystal", "value": 30}, "2": {"level": 20, "rewardType": "Crystal", "value": 50}}})");
    Ref<IShowLevelUpPackagePopupParameter> shown;
    SignalManager::Get<ShowLevelUpPackagePopupSignal>()->Add(
        [&](Ref<IShowLevelUpPackagePopupParameter> p) { shown = p; });
    auto old = hero->GetOldLevelUpPackageBoughtData();
    old->hasBought = true;
    Reach(12);
    LevelUpPackageCard(*hero)->OnClick({});
    // Level 5 pays its 30 crystals once, and 20 is refused at level 12.
    for (int level : {5, 5, 20}) shown->SendClaimRewardAtLevel(level);
    EXPECT_EQ(old->levelClaimed, std::vector{5});
    EXPECT_EQ(Sum(ItemType::Crystal), 30);
    EXPECT_TRUE(IsUseOldLevelUpPackage(*hero));

    Reach(20);
    // The popup opened at level 12 is used again and pays now, so the level is read when a reward
    // is claimed and not when the popup opens.
    shown->SendClaimRewardAtLevel(20);
    EXPECT_FALSE(IsUseOldLevelUpPackage(*hero));
}

TEST_F(Packages, FirstTopUpsOpenByLevelAndDungeonAndEndWithTheFirst) {
    const auto ids = [] {
        std::vector<int> open;
        for (auto& product : GetFirstTimePurchaseProductInfos()) open.push_back(product->productId);
        return open;
    };
    EXPECT_EQ(ids(), std::vector{1});
    // Cleared first, so that the mark found below can come from the level-up signal alone.
    hero->firstTopUpBoughtData->SetFirstTopUpHasNewItem(false);
    Reach(20);
    Dispatch<CharacterLevelUpSignal>(CharacterLevelUpParameter{11, 20});
    EXPECT_TRUE(hero->firstTopUpBoughtData->hasNewItem);
    EXPECT_EQ(ids(), (std::vector{1, 2}));
    // The third product waits for this dungeon node to have a star; reaching level 20 was not
    // enough for it.
    hero->worldMapData->AddNode(29)->SetNodeStatus(lobby::NodeStatus::ONE_STAR);
    EXPECT_EQ(ids(), (std::vector{1, 2, 3}));
    auto featured = GetPriorityProduct(GetFirstTimePurchaseProductInfos());
    EXPECT_EQ(featured->productId, 3);

    Dispatch<BuyFirstTopUpPackageSuccessSignal>(featured);
    // The purchase is recorded under the final SKU and not under the product id.
    EXPECT_EQ(hero->firstTopUpBoughtData->skuOfProductBought, std::vector{featured->GetFinalSku()});
    EXPECT_EQ(Sum(ItemType::Crystal), 1400);
}

TEST(DoubleExperience, WhatIsOfferedIsFoundWhenItWasPaid) {
    const auto table = json::To<Ref<config::ShopDoubleExpPackageConfig>>(
        R"({"productInfos": {"1": {"productId": 1, "sku": "week", "enable": false}}})");
    // Set nowhere but inside the loop, so the last check also fails if nothing is offered. The
    // table's one row is disabled, and something has to be on offer all the same.
    Ref<config::DoubleExpPackageProductInfo> found;
    for (auto& offered : table->GetProductInfos())
        EXPECT_TRUE(table->FindShopPackProductInfoBySku(offered->GetFinalSku(), found));
    EXPECT_TRUE(found);
}

TEST(DoubleExperience, GoesOnForLongerWhileItRuns) {
    DoubleExpBoughtData bought;
    bought.Purchase(1000, 7);
    // Second 100,000 falls within the seven days that began at 1,000, so the start stays and the
    // days add up to 7 + 30 = 37.
    bought.Purchase(100000, 30);
    EXPECT_EQ(std::pair(bought.timePurchased, bought.duration), std::pair(1000, 37));
    bought.duration = 7;
    // Seven days are 604,800 seconds, so the run from 1,000 ends at 605,800. That second is
    // already outside, and a purchase made then starts afresh with its own 30 days.
    EXPECT_TRUE(bought.IsRunning(605799));
    EXPECT_FALSE(bought.IsRunning(605800));
    bought.Purchase(605800, 30);
    EXPECT_EQ(std::pair(bought.timePurchased, bought.duration), std::pair(605800, 30));
}
