/*
 * Each case gets a small world of its own: tables written as JSON, a fixed clock, the global
 * services and a new account. Most then dispatch signals through the injection binder, as the game
 * would, and read the outcome from the hero whom the bound features change. The set-up has an
 * order, since the account is created from the tables and a feature must be bound before its
 * signals have any effect. A derived fixture adds a second context for validation and the change
 * of day.
 */
#include "game/app/game_static_data.h"
#include "game/analytics/general_events.h"
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/bag/rewards/granting.h"
#include "game/config/account/key_config.h"
#include "game/config/account/level_up_config.h"
#include "game/config/dungeon_config.h"
#include "game/config/dungeons/raid_config.h"
#include "game/config/dungeons/tower_config.h"
#include "game/config/game_constants.h"
#include "game/config/heroes/character_tables.h"
#include "game/config/heroes/mastery_config.h"
#include "game/config/heroes/soul_link_config.h"
#include "game/config/items/drop_tables.h"
#include "game/config/quests/achievement_config.h"
#include "game/config/quests/campaign_config.h"
#include "game/config/quests/daily_login_config.h"
#include "game/config/quests/daily_quest_config.h"
#include "game/config/shop/piggy_bank_config.h"
#include "game/config/shop/vendor_config.h"
#include "game/doors/feature_unlock.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/player_data/day_change.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/player_data/validation.h"
#include "game/records/bought_data.h"
#include "game/records/items/hero_skills.h"
#include "game/records/progress_data.h"
#include "game/records/tutorial_data.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/tutorial/tutorial_rewards.h"
#include "tests/unit/temporary_folder.h"
#include <gtest/gtest.h>
#include "game/records/raid_data.h"
#include "game/player_data/play_time.h"
#include "game/player_data/news.h"

using namespace player_data;
using app::Service;

namespace {

// The tables that the first levels need.
struct FewTables : config::ConfigManager {
    void Init() override {
        // The curve ends at level 3, reached at 300 experience in total after steps of 100 and
        // 200. The experience cases run into this ceiling and expect the Atk of its row, 30.
        MapConfig<config::HeroConfig>(
            R"({"basic": {"1_1": {"groupId": 1, "id": 1}}, "statsCaps": {"1_1": {}}, "level_1_1": {
            "1_1_1": {"groupId": 1, "id": 1, "level": 1, "Atk": 10},
            "1_1_2": {"groupId": 1, "id": 1, "level": 2, "Atk": 20, "expNeededToReachLevel": 100, "expToNextLevel": 100},
            "1_1_3": {"groupId": 1, "id": 1, "level": 3, "Atk": 30, "expNeededToReachLevel": 300, "expToNextLevel": 200}}})");
        MapConfig<config::CharacterSelectionConfig>(
            R"({"characterInit": {"1_1": {"groupId": 1, "id": 1, "level": 1, "soul": 50, "skillPointBonus": 2}}})");
        MapConfig<config::KeyConfig>(
            R"({"keys": {"s": {"max": 60, "intervalInSeconds": 360}, "v": {"max": 10, "intervalInSeconds": 3600}, "a": {"max": 5, "intervalInSeconds": 3600}}})");
        MapConfig<config::JsonRandomEquipmentConfig>("{}");
        // A new hero starts with 3 daily entries and 2 tries for the room, and the raid case adds
        // to both.
        MapConfig<config::RaidBossConfig>(R"({
            "constants": {"0": {"maxDailyEntry": 3}},
            "rooms": {"1": {"difficulty": "NORMAL", "limitTryPerDay": 2}}})");
        MapConfig<config::JsonAchievementConfig>("{}");
        MapConfig<config::CampaignConfig>("{}");
        MapConfig<config::DailyLoginConfig>("{}");
        MapConfig<config::DailyQuestConfig>(R"({"masterQuests": {"1": {"id": 1}}})");
        MapConfig<lobby::FeatureUnlockConfig>("{}");
        MapConfig<config::BloodyTowerConfig>(R"({"constants": {"0": {"highestFloorPlayable": 2}}})");
        MapConfig<config::MasteryConfig>("{}");
        MapConfig<config::PiggyBankConfig>("{}");
        MapConfig<config::ShopVendorConfig>("{}");
        MapConfig<config::SoulLinkConfig>(R"({"constants": {"0": {"enabled": false}}})");
        MapConfig<config::GameConfigConstant>(R"({"config": {"initHpPotion": 3}})");
        // Their order on the map leaves node 0 open and node 1 locked for a new player.
        MapConfig<config::DungeonConfig>(
            R"({"dungeons": {"0": {"id": 0, "mapId": 1, "nodeOrder": 1}, "1": {"id": 1, "mapId": 1, "nodeOrder": 2}}})");
        MapConfig<config::LevelUpRewardConfig>(
            R"({"rewards": {"2": {"level": 2, "crystal": 5}, "3": {"level": 3, "crystal": 7}}})");
    }
};

struct NewPlayer : testing::Test {
    TemporaryFolder folder;
    Ref<Context> bindings = Make<Context>();
    Ref<InjectionBinder> context = bindings->injectionBinder;
    Ref<MainCharacterData> hero;

    NewPlayer() {
        SetClock(1'800'000'000);
        auto system = Make<app::DefaultSystem>();
        auto subSystem = Make<config::ConfigSubSystem>();
        subSystem->ReloadWithNewConfigManager(Make<FewTables>());
        system->AddSubSystem(subSystem);
        // The tables must be reachable here before the next line, because the hero's starting
        // values are taken from them.
        Service::Set<app::DefaultSystem>(system);
        Service::Set<UserData>(UserDataUtils::InitDataTest(1, 1));
        app::Feature::Bind("resources", *bindings);
        app::Feature::Bind("rewards", *bindings);
        app::Feature::Bind("raid entries", *bindings);
        hero = CurrentHero();
    }
    ~NewPlayer() override {
        // Services are global and would otherwise carry over into the next test.
        Service::ResetAll();
        context->End();
    }
    // Only the signal type has to be named; the argument types are deduced. The binder hands out
    // the instance that the features listen to, while a signal made by hand would have no
    // listeners.
    template <class S, class... A>
    void Dispatch(const A&... values) {
        context->Get<S>()->Dispatch(values...);
    }
};

}

TEST_F(NewPlayer, StartsWithHisRowAndFullCounters) {
    EXPECT_EQ(hero->soul, 50);
    EXPECT_EQ(hero->id, 1);
    EXPECT_EQ(hero->stamina.CurrentKeyNow(), 60);
    EXPECT_EQ(hero->inventoryData->GetBoostItemCollectData(items::BoostItemType::HpPotion).quantity, 3);
    EXPECT_EQ(hero->worldMapData->AddNode(0)->status, lobby::NodeStatus::UNLOCKED);
    EXPECT_EQ(hero->worldMapData->AddNode(1)->status, lobby::NodeStatus::LOCKED);
    EXPECT_EQ(hero->characterSkillData->GetPointNormal(), 2);
    EXPECT_THROW(UserDataUtils::CreateCharacter(7, 1, CharacterCreationContext::Free), Error);
}

TEST_F(NewPlayer, StaminaIsAddedToWhatHasRefilled) {
    hero->stamina.CurrentKeyNow();
    hero->stamina.ConsumeKey(60);
    // Ten intervals of 360 seconds return 10 of the 60 spent, and the gift comes on top: 10 + 60 =
    // 70. A gift may pass the maximum of 60, and the refill has to be counted first or the 10
    // would be lost.
    SetClock(1'800'000'000 + 10 * 360);
    Dispatch<AddCharacterStaminaSignal>(60);
    EXPECT_EQ(hero->stamina.CurrentKeyNow(), 70);
}

TEST_F(NewPlayer, LevelsFollowTheCurve) {
    auto& rows = config::GetConfig<config::HeroConfig>()->GetListUserExp(1, 1);
    // Progress is the level plus the covered part of its step. 150 is 50 into the 200 of level 2,
    // hence 2.25. The last level has no step and reads 3.99, and -50 is half a step below level 1,
    // which gives 0.5 without clamping.
    for (auto [exp, progress] : {std::pair{0, 1.0f}, {150, 2.25f}, {299, 2.995f}, {300, 3.99f}, {-50, 0.5f}})
        EXPECT_FLOAT_EQ(UserDataUtils::GetExpProgress(exp, rows), progress);
    // The way back: 2.25 is 100 + 0.25 * 200 = 150. In the last level the fraction is ignored, and
    // a level beyond the curve gives 0.
    for (auto [progress, exp] : {std::pair{2.25f, 150}, {3.5f, 300}, {5.0f, 0}})
        EXPECT_EQ(UserDataUtils::ExpProgressToExp(progress, rows), exp);
    EXPECT_EQ(UserDataUtils::GetExpNeedToUpToLevel(1, 1, 4), 9999999);
}

TEST_F(NewPlayer, ExperienceRaisesLevelsOnceAndGrantsTheirRewards) {
    std::vector<int> levelUps;
    context->Get<CharacterLevelUpSignal>()->Add(
        [&](const CharacterLevelUpParameter& p) { levelUps.push_back(p.levelBefore * 10 + p.levelAfter); });
    // The first 5 are too few for a level. The next gain would overflow an int when added to them,
    // so it must stop at 300, and it crosses two levels in one signal, noted as 1 * 10 + 3 = 13.
    // The last 5 change nothing.
    for (int gain : {5, INT32_MAX, 5}) Dispatch<AddCharacterExpSignal>(gain);
    EXPECT_EQ(levelUps, std::vector<int>{13});
    EXPECT_EQ(app::OfHero<CharacterLevelUpCacheData>()->lvAfter, 3);
    EXPECT_EQ(hero->exp, 300);
    EXPECT_EQ(hero->crystal, 12);
    EXPECT_EQ(hero->characterSkillData->pointBylevel, 2);
    EXPECT_EQ(hero->highestValueData->GetValue(ValueName::Attack), 30);

    hero->groupId = 7;  // a hero of whom the tables know nothing loses nothing
    Dispatch<AddCharacterExpSignal>(5);
    // Without a curve for group 7 the ceiling of 300 does not apply, so the 5 are simply added.
    EXPECT_EQ(hero->exp, 305);
}

TEST_F(NewPlayer, ARewardThatFailsLeavesTheOthersGrantedAndSaved) {
    auto saves = Make<SaveAndLoadDataController>();
    saves->SetTarget(Service::Get<UserData>());
    Service::Set<SaveAndLoadDataController>(saves);
    int finished = 0;
    // The two numbers are multiplied: 10 * 3 soul and the starting 50 make 80, 4 * 0 crystals make
    // none, and 2 * 1 makes two tickets. The pet stands second so that there are entries behind it
    // which its failure could stop.
    ItemList list{Make<ItemInfo>(ItemType::Soul, 10, 3), Make<ItemInfo>(ItemType::RandomPet, 1, 1),
                  Make<ItemInfo>(ItemType::Crystal, 4, 0), Make<ItemInfo>(ItemType::ExpTicket, 2, 1)};
    Dispatch<AddRewardFromItemInfoSignal>(Make<AddRewardParameter>(
        list, [&] { ++finished; }, false, RewardReason::GiftCode));
    EXPECT_EQ(hero->soul, 80);
    EXPECT_EQ(hero->crystal, 0);
    EXPECT_EQ(finished, 1);
    // Simulated time has to pass before the save is written. A new controller reads it back, which
    // shows what reached storage and not what is still in memory.
    saves->OnSimTime(2000);
    auto saved = Make<SaveAndLoadDataController>()->LoadUserData()->GetCurrentCharacterData();
    EXPECT_EQ(saved->inventoryData->GetBoostItemCollectData(items::BoostItemType::BonusExpGainTicket).quantity, 2);
}

TEST_F(NewPlayer, RaidEntriesAreGrantedAndCopiesShareTheirLooks) {
    ItemList list{Make<ItemInfo>(ItemType::RaidEntry, 2, 2)};
    auto reward = Make<AddRewardParameter>(list, Callback<>(), false, RewardReason::GiftCode);
    Dispatch<AddRewardFromItemInfoSignal>(reward);
    EXPECT_EQ(hero->raidData->dailyEntry.curKey, 3 + 4);
    EXPECT_EQ(hero->raidData->entries.At("Normal").curKey, 2 + 4);
    // The reward's second entry shares its list of looks with the original, so a look added to
    // list[0] after the grant is seen through the copy too.
    list[0]->preferredLooks->emplace_back();
    EXPECT_EQ(reward->ItemInfos[1]->equipmentVisualIdPrefer().size(), 1u);
}

TEST_F(NewPlayer, CopiesOfAFixedRewardAreItemsOfTheirOwn) {
    Service::Set<app::GameStaticData>(Make<app::GameStaticData>());
    auto& inventory = *hero->inventoryData;
    inventory.equipmentCollectDatas = {};
    auto sword = Make<ItemInfo>(Make<items::EquipmentConfigId>());
    sword->quantity = 2;
    Dispatch<AddRewardFromItemInfoSignal>(
        Make<AddRewardParameter>(ItemList{sword}, Callback<>(), false, RewardReason::GiftCode));
    ASSERT_EQ(inventory.TotalEquipmentCount(), 2);
    // Both swords come from one ItemInfo. With a common configId they would report the same
    // collectId; 1 and 2 show that each has its own.
    EXPECT_EQ(inventory.GetEquipmentCollectData(1)->configId->collectId, 1);
    EXPECT_EQ(inventory.GetEquipmentCollectData(2)->configId->collectId, 2);
    EXPECT_TRUE(NewItems()->Has(items::EquipmentCategory::WEAPON));
}

TEST_F(NewPlayer, OnlyAnOwnedBoostCanBeSwitchedOn) {
    Dispatch<items::UseBoostItemSignal>(items::BoostItemType::AutoTicket);
    EXPECT_FALSE(Preferences::GetBool("useAutoTicket", false));
    hero->inventoryData->AddQuantityOfBoostItem(items::BoostItemType::AutoTicket, 1);
    Dispatch<items::UseBoostItemSignal>(items::BoostItemType::AutoTicket);
    EXPECT_TRUE(Preferences::GetBool("useAutoTicket", false));
    Dispatch<items::UnUseBoostItemSignal>(items::BoostItemType::AutoTicket);
    // The fallback is true here, so false can only come from a stored value, not from a missing
    // one.
    EXPECT_FALSE(Preferences::GetBool("useAutoTicket", true));
}

TEST_F(NewPlayer, ALessonIsRewardedOnce) {
    app::Feature::Bind("tutorial rewards", *bindings);
    // Group 4 leads to item 9 and its 30 crystals. No group names item 8, whose single crystal
    // would show in the total if it were granted by mistake.
    config::GetConfigManager()->MapConfig<tutorial::TutorialRewardConfig>(R"({
        "group": {"0": {"tutorialGroup": 4, "rewardItemId": 9}},
        "rewardItems": {"0": {"rewardItemId": 9, "type": "Crystal", "value": 30}, "1": {"rewardItemId": 8, "type": "Crystal", "value": 1}}})");
    int shown = 0;
    // The listener counts the rewards that ask for a popup, clears that flag as it reads it, and
    // empties the finish callback.
    bindings->injectionBinder->Get<AddRewardFromItemInfoSignal>()->Add([&](const Ref<AddRewardParameter>& reward) {
        shown += std::exchange(reward->showPopup, false);
        reward->finish = {};
    });
    // Group 4 comes twice but pays once and is listed once. Group 5 has no reward and is still
    // recorded as complete.
    for (int group : {4, 4, 5}) Dispatch<tutorial::CompleteTutorialSignal>(group, true);
    EXPECT_EQ(hero->crystal, 30);
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(hero->tutorialData->listIdsComplete, (std::vector{4, 5}));
}

TEST_F(NewPlayer, ANewDayIsAnnouncedOnceAndAnotherDateAlways) {
    // A multiple of 86400 is midnight in UTC, and 1'728'000'000 still fits an int.
    constexpr int midnight = 20000 * 86400;
    int days = 0, dates = 0;
    context->Get<OnThroughNewDaySignal>()->Add([&](const Ref<UserData>&) { ++days; });
    context->Get<OnDateChangedSignal>()->Add([&] { ++dates; });
    context->Open();
    auto manager = Make<CheckNewDayManager>();
    auto account = Service::Get<UserData>();
    SetClock(midnight - 1);
    // The manager is given an account last played in the final second of the old day, so the very
    // next second belongs to a new one.
    account->lasTimePlayed = app::TimeUtils::CurrentTimeInSecond();
    manager->UpdateUserData(account);
    manager->OnSimTime(20);
    EXPECT_EQ(days, 0);
    dates = 0;  // the game may have been closed for long
    SetClock(midnight);
    // The date has changed, but 999 units of simulated time are not enough for the next check. The
    // 1 completes the thousand, and the further 1000 must not announce the same day again.
    manager->OnSimTime(999);
    EXPECT_EQ(days, 0);
    manager->OnSimTime(1);
    manager->OnSimTime(1000);
    EXPECT_EQ(days, 1);
    EXPECT_EQ(dates, 1);
    SetClock(midnight - 86400);  // he has set it back
    manager->OnSimTime(1000);
    // A clock set back gives another date, so dates rises, but it is no new day.
    EXPECT_EQ(days, 1);
    EXPECT_EQ(dates, 2);
}

// ---- The account as a whole

struct Account : NewPlayer {
    // Validation and the new day are bound in this context and not in the inherited one, so their
    // signals have to be fetched from here.
    Ref<Context> game = Make<Context>();
    Ref<UserData> account = Service::Get<UserData>();
    Account() {
        Service::Set<app::GameStaticData>(Make<app::GameStaticData>());
        Service::Set<SaveAndLoadDataController>(Make<SaveAndLoadDataController>());
        Service::Set<CheckNewDayManager>(Make<CheckNewDayManager>());
        Service::Set<PlayTimeManager>(Make<PlayTimeManager>());
        Service::Set<lobby::SoulLinkDataManager>(Make<lobby::SoulLinkDataManager>());
        game->injectionBinder->BindValue<bool>(false, services::USER_DATA_JUST_INITED);
        app::Feature::Bind("analytics", *game);
        app::Feature::Bind("validation", *game);
        app::Feature::Bind("new day", *game);
    }
    // This runs before the destructor of NewPlayer, so the binder ends while the services are
    // still registered.
    ~Account() override { game->injectionBinder->End(); }
};

TEST_F(Account, ValidationMendsAnOldSaveOnceAndForAll) {
    app::Service::Set<tutorial::TutorialManager>(Make<tutorial::TutorialManager>());
    // The account is put into an older shape: points kept on the account instead of the hero, no
    // map nodes, purchases without a current count, and a passive level stored outside the
    // loadouts.
    account->skillPointPurchased = 4;
    account->lastVersionPlayed = "1.50.9.9";
    hero->isUseNewExpFormula = false;
    hero->exp = 150;  // the tables have no older curve to measure it on
    hero->worldMapData->nodeDict.clear();
    hero->BundlePackageBoughtData = Make<shop::BundlePackageBoughtData>();
    hero->BundlePackageBoughtData->bought["7"] = 2;
    hero->pvePresetData = Make<items::SkillAndEquipmentPresetData>();
    hero->characterSkillData->passiveSkillLevelDatas["2001"].level = 3;
    game->injectionBinder->Get<player_data::ValidateUserDataSignal>()->Dispatch(account);
    EXPECT_EQ(hero->skillPointPurchased, 4);
    EXPECT_EQ(hero->exp, 150);
    EXPECT_EQ(hero->worldMapData->nodeDict.size(), 2u);
    EXPECT_EQ(hero->tutorialData->listIdsComplete.size(), 11u);
    EXPECT_EQ(hero->BundlePackageBoughtData->currentBought.At("7"), 2);
    auto& loadout = hero->pvePresetData->GetSkillEquippedData();
    EXPECT_EQ(loadout->GetPassiveSkillLevel(2001), 3);
    // One more point takes the loadout away from the old level 3. If the second validation carried
    // the old level over again, the two JSON snapshots would differ.
    loadout->InvestPassiveSkill(2001, 1);
    auto mended = json::From(account);
    game->injectionBinder->Get<player_data::ValidateUserDataSignal>()->Dispatch(account);
    EXPECT_EQ(json::From(account), mended);
}

TEST_F(Account, ANewDayReachesEveryCounterAlthoughOneStepFails) {
    hero->GetShopVendorData()->refreshCount = 3;
    // Without this data one step of the daily reset fails, and the other counters must be cleared
    // all the same. The signal is dispatched directly, so the clock plays no part.
    hero->duelArenaData = nullptr;
    hero->bloodyTowerProgressData->entryCount = 2;
    game->injectionBinder->Get<OnThroughNewDaySignal>()->Dispatch(account);
    EXPECT_EQ(hero->GetShopVendorData()->refreshCount, 0);
    EXPECT_EQ(hero->bloodyTowerProgressData->entryCount, 0);
}
