/*
 * Covers the account record, its repair after a changed clock, the currencies and refilling keys,
 * play time, and the files that saves are kept in. The clock tests feed a series of clock readings
 * to the code that sees them and then ask what the stamps in the account still say. The file tests
 * work in a temporary folder and move time forward by hand, since writing and backing up happen in
 * OnSimTime and not at the request. There the main file comes first, then the two backups in their
 * order.
 */
#include "engine/core/json.h"
#include "engine/core/record_walk.h"
#include "engine/core/text.h"
#include "game/player_data/save_controller.h"
#include "tests/unit/temporary_folder.h"
#include "game/records/bought_data.h"
#include "game/records/arena_data.h"
#include "game/records/raid_data.h"
#include <fmt/format.h>
#include <gtest/gtest.h>
#include "game/records/user_data.h"
#include "engine/core/document.h"
#include "game/app/service.h"
#include "game/config/config_manager.h"
#include "game/config/shop/flash_sale_config.h"
#include "game/player_data/clock_mistakes.h"
#include "game/player_data/play_time.h"
#include "game/player_data/power_calculator.h"
#include "game/records/progress_data.h"
#include "game/records/quest_data.h"
#include "game/records/items/crafting_data.h"
#include "game/records/items/hero_skills.h"
#include "game/records/event_data.h"

using namespace player_data;
using Saves = SaveAndLoadDataController;

// Gives the hero the parts that a playable save needs. The first hero added gets id 1, which is
// then selected.
static Ref<UserData> Account(const std::string& heroName = "Guest") {
    auto account = Make<UserData>();
    account->InitData();
    auto hero = Make<MainCharacterData>();
    hero->displayName = heroName;
    hero->inventoryData = Make<items::InventoryData>();
    hero->_characterEquippedEquipmentData = Make<items::CharacterEquippedEquipmentData>();
    hero->characterSkillData = Make<items::CharacterSkillData>();
    hero->worldMapData = Make<lobby::WorldMapData>();
    account->AddCharacter(hero);
    account->SetSelectCharacter(hero->id);
    return account;
}

TEST(UserData, HeroesKeepTheirIdsAndTheSelectionStaysValid) {
    auto account = Account();
    std::vector<Ref<MainCharacterData>> heroes{account->GetMainCharacterData(1)};
    for (int i = 0; i < 2; ++i) {
        heroes.push_back(Make<MainCharacterData>());
        account->AddCharacter(heroes.back());
    }
    // Ids count up from 1, so the third hero has 3.
    EXPECT_EQ(heroes[2]->id, 3);
    account->DeleteCharacter(heroes[0]);
    // The selected hero was deleted, so the selection moves on to one that still exists.
    EXPECT_EQ(account->currentSelectCharacter, 2);
    account->AddCharacter(heroes[0] = Make<MainCharacterData>());
    // Id 1 is free again but is not given out a second time; counting goes on after 3.
    EXPECT_EQ(heroes[0]->id, 4);
    account->DeleteCharacter(heroes[2]);
    EXPECT_EQ(account->currentSelectCharacter, 2);
    account->DeleteCharacter(heroes[1]);
    account->DeleteCharacter(heroes[0]);
    EXPECT_FALSE(account->GetCurrentCharacterData());
}

TEST(UserData, EveryMemberSurvivesASave) {
    // Letters of several bytes, a quote, a backslash and a line break each need care, as the text
    // is escaped twice on its way into a save.
    auto account = Account("Mưa \"\\\n");
    auto hero = account->GetCurrentCharacterData();
    auto sword = Make<items::EquipmentConfigId>();
    sword->Stats = {{0.1f, items::StatType::BONUS_HP, 0}};
    hero->inventoryData->equipmentCollectDatas["1"] = Make<items::EquipmentCollectData>(sword, 1);
    hero->inventoryData->runes = {Make<items::Rune>(1, 7, items::RuneType::TACTIC, items::RuneRarity::RARE)};
    hero->raidData->progressSeasons[online::RaidDifficulty::Hell].rank = 5;
    hero->hellModeData->AddDeathLocation(3, 1.5f, 20);
    const std::string text = Saves::ToText(account);
    // A save is a UTF-8 byte order mark followed by one JSON string, which holds the JSON of the
    // account. This is why the quotes inside are escaped, and why three bytes are skipped before
    // reading.
    EXPECT_TRUE(text.starts_with("\xEF\xBB\xBF\"{\\\"currentSelectCharacter\\\":1,"));
    auto read = Saves::FromText(text.substr(3));
    EXPECT_EQ(Saves::ToText(read), text);
    EXPECT_EQ(read->GetCurrentCharacterData()->displayName, "Mưa \"\\\n");
    EXPECT_EQ(read->GetCurrentCharacterData()->raidData->progressSeasons[online::RaidDifficulty::Hell].rank, 5);
    EXPECT_EQ(json::To<Ref<UserData>>("{}")->type, UserDataType::Guest);
}

// Walks the first document and looks for the same place in the second. Members found only in the
// second go unnoticed, so the caller compares in both directions to find dropped as well as added
// ones. Values are compared at the leaves, where there is neither a map nor a list.
static void ExpectAllOf(const Document& members, const Document& in, const std::string& place) {
    for (auto& [name, value] : members.Members()) {
        if (in.Has(name)) ExpectAllOf(value, in[name], place + "." + name);
        else ADD_FAILURE() << place << " lacks " << name;
    }
    for (int i = 0; i < int(members.Elements().size()); ++i) ExpectAllOf(members[i], in[i], place + "[]");
    if (!members.IsMap() && !members.IsList()) EXPECT_EQ(members.ToJson(), in.ToJson()) << place;
}

// Players have saves like the stored one: no member of theirs is renamed or dropped. A new member joins the file.
TEST(UserData, EveryMemberOfAStoredSaveIsStillKnown) {
    const std::string text = files::ReadText("tests/unit/player_data/stored_account.json");
    const Document stored = Document::Parse(text), known = Document::From(json::To<Ref<UserData>>(text), false);
    ExpectAllOf(stored, known, "the account");
    ExpectAllOf(known, stored, "stored_account.json");
}

// ---- Clocks

constexpr int day = 86400, evening = 20'500 * day + 20 * 3600;

// Registers a config system around tables, which a test may fill later because the system shares
// the same manager. The moment used as evening is 20:00 UTC, so four hours of the day are left.
struct Clocks : testing::Test {
    Clocks() {
        auto system = Make<app::DefaultSystem>();
        auto subSystem = Make<config::ConfigSubSystem>();
        subSystem->ReloadWithNewConfigManager(tables);
        system->AddSubSystem(subSystem);
        app::Service::Set<app::DefaultSystem>(system);
    }
    ~Clocks() override { app::Service::ResetAll(); }
    Ref<config::ConfigManager> tables = Make<config::ConfigManager>();
};

// Visits 32-bit numbers whose field name contains "time" in any case, through every nested record.
// Parts without a name, such as list elements, go by the name of the field that holds them. Going
// by names means that a stamp added later is covered without a change here.
static void EachTime(const Type* type, void* value, std::string_view field, const auto& see) {
    if (type->kind == Kind::Int32 && ToLower(field).find("time") != field.npos)
        see(std::string(field), *static_cast<std::int32_t*>(value));
    EachPart(type, value, [&](const Type* partType, void* part, std::string_view name) {
        EachTime(partType, part, name.empty() ? field : name, see);
    });
}

// A year of gifts and quests would be lost to a clock that once was a year ahead.
TEST_F(Clocks, NoMomentInASaveStaysInTheFutureForLongerThanItCan) {
    constexpr int ahead = evening + 300 * day;
    auto account = json::To<Ref<UserData>>(files::ReadText("tests/unit/player_data/stored_account.json"));
    const auto stillAhead = [&](int now) {
        // Each run puts the same future moment into all time fields first, so whatever still
        // equals it afterwards was left alone by the repair.
        EachTime(TypeOf<UserData>(), account.Raw(), "", [](const auto&, int& moment) { moment = ahead; });
        TakeBackFutureStamps(*account, now);
        std::set<std::string> fields;
        EachTime(TypeOf<UserData>(), account.Raw(), "", [&](const auto& field, int moment) {
            if (moment == ahead) fields.insert(field);
        });
        return fields;
    };
    // Apart from the creation time, the fields that stay are lengths of time and not moments, so
    // comparing them with the clock would make no sense.
    EXPECT_EQ(stillAhead(evening),
              (std::set<std::string>{"timeCreateCharacter",  // the server knows him by it
                                     "battleTime", "playTimeOfCurrentSeason", "playTimeOfTotal", "totalTimePlayed2"}));
    EXPECT_GT(stillAhead(1'000'000'000).size(), 20u) << "a clock from before the game says nothing of the stamps";
}

TEST_F(Clocks, WhatMayLieAheadIsTakenBackOnlyBeyondThat) {
    // Both limits are in hours: a sale may end up to 30 hours ahead, and the next may appear up to
    // 480 hours, or 20 days, ahead.
    tables->MapConfig<config::FlashSaleEventConfig>(R"({"info": {"a": {"timeEnd": 30, "maxTimeAppear": 480}}})");
    auto account = Account();
    auto hero = account->GetCurrentCharacterData();
    // Places one stamp relative to the evening, runs the repair and returns where the stamp ended
    // up, so 0 would mean now and a negative number the past.
    const auto after = [&](int& stamp, int ahead) {
        stamp = evening + ahead;
        TakeBackFutureStamps(*account, evening);
        return stamp - evening;
    };
    auto& sale = *hero->flashSaleEventData;
    EXPECT_EQ(after(account->lastTimeShowAskForSave, 3600), 3600) << "this day has begun";
    // The evening is 20 hours into its day, so going back 20 hours and one second gives the last
    // second of the day before.
    EXPECT_EQ(after(account->lastTimeShowAskForSave, day), -20 * 3600 - 1) << "yesterday";
    EXPECT_EQ(after(sale.endTime, 30 * 3600), 30 * 3600);
    EXPECT_LT(after(sale.endTime, 3 * day), 0);
    EXPECT_EQ(after(sale.nexTimeAppear, 20 * day), 20 * day);
    EXPECT_LT(after(sale.nexTimeAppear, 21 * day), 0);
}

TEST_F(Clocks, WhoWaitsWaitsNoLongerWhenTheClockIsSetBack) {
    auto account = Account();
    auto hero = account->GetCurrentCharacterData();
    hero->craftingData->CraftItem(1, 1, evening - 60);
    hero->craftingData->CraftItem(2, 1, evening - 7 * 3600);
    // The reference is bound to the stored stamp itself, so it shows what FollowClock makes of it.
    auto& vendorCame = hero->GetShopVendorData()->lastTimeAppearInSeconds = evening;
    // The last clock reading on record. The new one lies six hours before it, which is how the
    // step back can be noticed.
    account->lastTimeCheckNewDay = evening;
    FollowClock(*account, evening - 6 * 3600);  // he has travelled west
    EXPECT_EQ(vendorCame, evening - 6 * 3600);
    // This item was started a minute before the evening, which is now in the future, so its start
    // moves to the new present. The next one was started seven hours before, still in the past,
    // and keeps its time.
    EXPECT_EQ(hero->craftingData->items[0].startTime, evening - 6 * 3600);
    EXPECT_EQ(hero->craftingData->items[1].startTime, evening - 7 * 3600);
}

// Shows one clock reading to the account and tells whether a new day began. With passed the game
// is running and knows how many seconds went by. Without it the game has just been started and has
// only the clock to go by.
static bool BeginsDay(UserData& account, int now, std::optional<int> passed = {}) {
    bool begins = false;
    if (!passed) FollowClock(account, now);  // as each start does before
    SeeClock(account, now, passed, [&] { begins = true; });
    return begins;
}

// Each is the clock's deviation: while he pays, and when he puts it right.
struct Mistake {
    std::vector<int> wrong, right = {0};
};

TEST_F(Clocks, PaidDaysRunInFullUnderAWrongClockAndNoDayBeginsTwice) {
    // The second evening is 25 hours after the first, so that it lies clearly within the next day.
    constexpr int hour = 3600, nextEvening = evening + day + hour;
    const Mistake mistakes[] = {{{-400 * day}},
                                {{-13 * day}},
                                {{-5 * hour}},
                                {{hour}},
                                {{12 * hour}},
                                {{day}},
                                {{6 * day}},
                                {{30 * day}},
                                {{-10 * day, -13 * day}},
                                {{6 * day, 0, -30 * day}},
                                {{30 * day, 0, -6 * day}},
                                {{-13 * day}, {-300}},
                                {{-13 * day}, {-2 * hour, 0}}};
    for (auto& [wrong, right] : mistakes)
        for (bool isClosed : {false, true}) {  // while he sets the clock
            SCOPED_TRACE(fmt::format("{} seconds, the game is {}", wrong.back(), isClosed ? "closed" : "open"));
            auto account = Account();
            auto hero = account->GetCurrentCharacterData();
            const auto look = [&](int now, int passed) {
                return BeginsDay(*account, now, isClosed ? std::nullopt : std::optional(passed));
            };
            look(evening, 0);
            // The clock goes wrong within a second of real time. The purchases are then stamped
            // with the last wrong reading.
            for (int deviation : wrong) look(evening + deviation, 1);
            auto& paid = *hero->doubleExpBoughtData;
            paid.Purchase(evening + wrong.back(), 2);
            auto subscription = hero->GetNewSubscriptionPackageBoughtData();
            subscription->boughtTime = evening + wrong.back();
            // Putting the clock right must not count as a new day, not even when it takes two
            // steps.
            for (int deviation : right) EXPECT_FALSE(look(evening + deviation, 1));
            EXPECT_TRUE(paid.IsRunning(evening + right.back()));

            // The true time since the last reading depends on how exactly the clock was corrected.
            // With 300 seconds still missing it is 86,400 + 3,600 + 300 = 90,300.
            EXPECT_TRUE(look(nextEvening, day + hour - right.back()));
            EXPECT_TRUE(paid.IsRunning(nextEvening));
            // One day has passed since the purchase, whatever date it was stamped with.
            EXPECT_EQ(subscription->DaysSince(nextEvening), 1);
            EXPECT_TRUE(look(nextEvening + 2 * day, 2 * day));
            // Two days were bought. They still ran after 25 hours and must be over after 73, so
            // the repair may not stretch them either.
            EXPECT_FALSE(paid.IsRunning(nextEvening + 2 * day));
        }
}

TEST_F(Clocks, WhatIsPaidForOutlivesAClockThatWentFromAheadToBehind) {
    constexpr int date = -30 * day;
    for (int ahead : {1, 6, 30})
        for (auto [isClosed, hour] : {std::pair(false, 0), {false, 3600}, {true, 0}, {true, 3600}}) {
            SCOPED_TRACE(fmt::format("{} days ahead, then 30 behind and {} s more, the game is {}", ahead, hour,
                                     isClosed ? "closed" : "open"));
            auto account = Account();
            auto subscription = account->GetCurrentCharacterData()->GetNewSubscriptionPackageBoughtData();
            // The clock is right, then ahead, then 30 days behind, perhaps an hour more, and right
            // again. No time passes between the readings.
            for (int deviation : {0, ahead * day, date, date - hour, 0}) {
                const int now = evening + deviation;
                BeginsDay(*account, now, isClosed ? std::nullopt : std::optional(0));
                // The purchase is stamped while the clock is behind. Were the stamp left there,
                // the return to the right date would make about 30 days seem to have gone by.
                if (deviation < 0) subscription->boughtTime = now;
            }
            EXPECT_LE(subscription->DaysSince(evening), 1);
        }
}

TEST_F(Clocks, ADayBeginsForWhoWasAwayForAboutAsLongAsHisClockHadStoodAhead) {
    constexpr std::pair<int, int> daysPlayedAndAway[] = {{0, 5}, {1, 5}};
    for (auto [played, away] : daysPlayedAndAway) {
        SCOPED_TRACE(fmt::format("played on {} days, then away for {}", played, away));
        auto account = Account();
        // The clock stands six days ahead, is put right, and the game is played on. The elapsed
        // time is reckoned from the last recorded reading and is 0 where the clock went back.
        for (int now : {evening + 6 * day, evening, evening + played * day})
            BeginsDay(*account, now, std::max(now - account->lastTimeCheckNewDay, 0));
        // After one day of play and five away, the clock shows the sixth day again, close to where
        // it had wrongly stood before. This must still be taken for a real absence, so a day
        // begins.
        EXPECT_TRUE(BeginsDay(*account, evening + (played + away) * day + 3600));
    }
}

TEST_F(Clocks, ARunningSubscriptionOutlivesTwoWrongDatesInARow) {
    constexpr std::pair<int, int> wrongDates[] = {{-16, -14}, {-24, -11}, {-29, 13}, {-27, -2}, {20, -9}, {1, -30}};
    for (auto [first, second] : wrongDates)
        for (bool isClosed : {false, true})
            for (int bought : {evening - day, evening}) {
                SCOPED_TRACE(fmt::format("{} and {} days, the game is {}, bought {}", first, second,
                                         isClosed ? "closed" : "open", bought == evening ? "today" : "yesterday"));
                auto account = Account();
                auto subscription = account->GetCurrentCharacterData()->GetNewSubscriptionPackageBoughtData();
                subscription->boughtTime = bought;
                for (int deviation : {0, first, second, 0})
                    BeginsDay(*account, evening + deviation * day, isClosed ? std::nullopt : std::optional(0));
                EXPECT_LE(subscription->DaysSince(evening), 1);
            }
}

TEST(UserData, TheRatingPromptRemembersItsDungeons) {
    // Dungeon 3 is listed with false, so being present in the record is not enough to count as
    // opened.
    auto account = json::To<Ref<UserData>>(R"({"ratingDict": {"3": false}})");
    account->IncreaseNumberOfClosingRatePopUp(4);
    EXPECT_TRUE(account->IsOpenedRatePopUpAtDungeon(4));
    EXPECT_FALSE(account->IsOpenedRatePopUpAtDungeon(3));
}

TEST(MainCharacterData, WarTokensGoToTheRecordOfTheEvent) {
    // A static member, shared by all heroes, so it is cleared in case an earlier test has set it.
    MainCharacterData::currentEventWarId = nullptr;
    auto hero = Make<MainCharacterData>();
    // No event is known yet, so these five go to the old record and stay there.
    hero->AddEventWarToken(5, "");
    hero->AddNewEventWarData(Make<live::EventWarData>("spring"));
    hero->eventWarLastestId = "spring";
    hero->AddEventWarToken(-3, "");
    // Adding the same event again must keep its record; an empty one in its place would lose the
    // tokens.
    hero->AddNewEventWarData(Make<live::EventWarData>("spring"));
    // The balance takes the size of the amount, so -3 adds 3, while the log beside it keeps the
    // sign.
    EXPECT_EQ(hero->EventWarToken(), 3);
    EXPECT_EQ(hero->GetEventWarData()->tokenData.tokenLogData.minTokenAdded, -3);
    EXPECT_EQ(hero->GetOldEventWarData()->tokenData.token, 5);
}

TEST(MainCharacterData, PowerIsReckonedInDoubles) {
    // Near 10,000 neighbouring floats lie about 0.001 apart, so 9,999.9999 would turn into 10,000
    // as a float. As a double it stays below, and the fraction is cut off.
    EXPECT_EQ((online::PowerCalculator{10'000, 0, 9'999.9999}.Calculate()), 9'999);
}

TEST(PlayTime, CountsOnlyForAValidatedAccount) {
    SetClock(1'800'000'000);
    auto account = Account();
    auto manager = Make<PlayTimeManager>();
    // Moves the device's clock and the game's own time together. Advancing the clock alone, as
    // below, is what sleep or a closed game looks like.
    auto play = [&](int seconds) {
        Time::Advance(seconds);
        manager->OnSimTime(std::uint32_t(seconds) * 1000);
    };
    const int& counted = account->GetCurrentCharacterData()->totalTimePlayed2;
    play(100);
    manager->UpdateUserData(account);
    play(40);
    // The 100 seconds before the account was handed over are not made up for.
    EXPECT_EQ(counted, 40);
    Time::Advance(8 * 3600);  // the device has slept
    play(1);
    play(40);
    // The eight hours of sleep are left out, and two seconds of tolerance cover the step in which
    // the device wakes.
    EXPECT_NEAR(counted, 80, 2);
    play(20);
    // Books the 20 seconds played since. A second call after eight idle hours must find nothing to
    // add.
    manager->Credit();  // the game is left, and ended hours later
    Time::Advance(8 * 3600);
    manager->Credit();
    EXPECT_NEAR(counted, 100, 2);
}

TEST(MainCharacterData, CurrenciesStayInTheirRange) {
    auto hero = Make<MainCharacterData>();
    std::vector<std::string> seen;
    hero->OnSoulChanged.Add([&](int before, int after, const std::string& source) {
        seen.push_back(fmt::format("{} {} {}", before, after, source));
    });
    // The sign is ignored, so this adds 300.
    hero->AddSoul(-300, "chest");
    hero->ConsumeSoul(500, "vendor");
    EXPECT_EQ(hero->soul, 0);
    hero->AddSoul(INT32_MAX, "a");
    hero->AddSoul(INT32_MAX, "b");
    EXPECT_EQ(hero->soul, INT32_MAX);
    // Listeners hear the result before it is limited: 300 - 500 = -200, although the balance
    // itself stops at 0.
    EXPECT_EQ(seen[1], "300 -200 vendor");
    // An error in a listener must neither reach the caller nor undo the change.
    hero->OnCrystalChanged.Add([](int, int, const std::string&) { Raise(ErrorKind::Index, "listener"); });
    hero->AddCrystal(5, "");
    EXPECT_EQ(hero->crystal, 5);
}

TEST(BaseKeyData, RefillsWhenItIsRead) {
    SetClock(1'800'000'000);
    BaseKeyData key;
    key.SetupConfig(5, 300);
    key.SetCurrentKey(2);
    key.lastTimeRecovery = "1000";
    // From 1000 to 1750 are 750 seconds: two whole keys of 300 seconds each, and half of the next.
    // 2 + 2.5 gives 4.5.
    EXPECT_EQ(key.CurrentKey(1750, 5, 300), 4.5f);
    // The stamp moves on by the two whole keys only, so the 150 seconds towards the next one are
    // kept.
    EXPECT_EQ(key.lastTimeRecovery, "1600");
    BaseKeyData setBack = key;
    EXPECT_EQ(setBack.CurrentKey(900, 5, 300), 4);  // the clock was set back: nothing is lost, and it counts from there
    EXPECT_EQ(setBack.CurrentKey(1200, 5, 300), 5);
    EXPECT_EQ(key.CurrentKey(3000, 5, 300), 5);
    // 1,400 seconds after 1600 hold four whole steps, so the stamp moves to 2800 even though the
    // count stops at 5.
    EXPECT_EQ(key.lastTimeRecovery, "2800");
    key.AddKey(10);
    // Added keys may go beyond the maximum, and reading them does not cut them back.
    EXPECT_EQ(key.CurrentKeyNow(), 15);
    EXPECT_EQ(key.GetTimeToRecoveryFull(), 0);

    BaseKeyData fresh;
    fresh.SetupConfig(60, 360);
    EXPECT_EQ(fresh.CurrentKeyNow(), 60);

    auto hero = Make<MainCharacterData>();
    // Tickets are spent before points. One ticket and four points at a price of 2 leave no ticket
    // and three points; three tickets leave one, and the points are untouched.
    for (auto [tickets, price, ticketsLeft, pointsLeft] : {std::array{1, 2, 0, 3}, std::array{3, 2, 1, 4}}) {
        // With so long a recovery time no ticket comes back while this runs.
        hero->videoTicket.SetupConfig(tickets, INT32_MAX);
        hero->videoTicket.SetKeyToMax();
        hero->videoPoint.SetupConfig(4, 300);
        hero->videoPoint.SetKeyToMax();
        EXPECT_EQ(UserResourcesUtils::GetCurrentVideoPoint(*hero), tickets + 4);
        UserResourcesUtils::ConsumeVideoPoint(*hero, price);
        EXPECT_EQ(UserResourcesUtils::GetCurrentVideoTicket(*hero), ticketsLeft);
        EXPECT_EQ(int(hero->videoPoint.CurrentKeyNow()), pointsLeft);
    }
}

TEST(Saves, RequestsAreGatheredAndBackupsFollow) {
    // Has to come before the first save, so that files are made in a folder of their own.
    TemporaryFolder folder;
    auto saves = Make<Saves>();
    saves->SetTarget(Account());
    saves->OnSimTime(100'000);
    // Until the account is validated, no backup is made, however much time passes.
    EXPECT_EQ(folder.Count(), 0);
    saves->SetValidated();
    saves->OnSimTime(20);
    EXPECT_TRUE(files::Exists(Saves::BackupPath(0)) && files::Exists(Saves::BackupPath(1)));
    files::Delete(Saves::BackupPath(0));
    // Each request starts the wait anew, and one second is not long enough, so ten requests in ten
    // seconds have not written anything. The first second without a request brings the file.
    for (int i = 0; i < 10; ++i) {
        saves->Save();
        saves->OnSimTime(1000);
    }
    EXPECT_FALSE(files::Exists(Saves::FilePath2()));
    saves->OnSimTime(1000);
    EXPECT_TRUE(files::Exists(Saves::FilePath2()));
    saves->OnSimTime(3000);
    saves->ForceSave();  // does not postpone the backup
    EXPECT_FALSE(files::Exists(Saves::BackupPath(0)));
    // 5.1 seconds have passed since the file was written. The forced save came 2.1 seconds ago, so
    // the backup would still be missing had it restarted the wait.
    saves->OnSimTime(2100);
    EXPECT_TRUE(files::Exists(Saves::BackupPath(0)));
}

TEST(Saves, AMinuteOfRequestsWithoutAPauseIsNotAllAtRisk) {
    TemporaryFolder folder;
    auto saves = Make<Saves>();
    saves->SetTarget(Account());
    for (int written = 0, second = 0; second < 60; ++second) {
        saves->Save();
        saves->OnSimTime(1000);
        // Deleting the file each second makes every write visible. Requests that never pause may
        // put off writing, but for less than 20 seconds at a time.
        if (files::Exists(Saves::FilePath2())) written = second;
        files::Delete(Saves::FilePath2());
        ASSERT_LT(second - written, 20);
    }
}

TEST(Saves, WhatCannotBeReadIsKeptAndTheNextBestFileIsTaken) {
    TemporaryFolder folder;
    auto saves = Make<Saves>();
    auto write = [](const std::string& path, const std::string& name) {
        // An empty name writes the beginning of a save that breaks off, with a word in it that
        // must not turn up in an error message.
        files::Write(path, name.empty() ? "\"{\\\"secret" : Saves::ToText(Account(name)));
    };
    EXPECT_FALSE(saves->HasUserData());
    write(Saves::BackupPath(0), "backup 1");
    write(Saves::BackupPath(1), "backup 2");
    EXPECT_TRUE(saves->HasUserData());
    write(Saves::FilePath2(), "");
    EXPECT_EQ(saves->LoadUserData()->GetCurrentCharacterData()->displayName, "backup 1");
    // The unreadable file is moved aside under a new name and not overwritten, so its content can
    // still be recovered.
    EXPECT_TRUE(files::Exists(Saves::FilePath2() + ".unreadable1"));

    for (auto& path : {Saves::FilePath2(), Saves::BackupPath(0), Saves::BackupPath(1)}) write(path, "");
    try {
        saves->LoadUserData();
        ADD_FAILURE();
    } catch (const std::exception& error) {
        EXPECT_EQ(std::string(error.what()).find("secret"), std::string::npos) << error.what();
    }
    // All three were moved aside, so nothing is left that counts as a save. The second damaged
    // main file got the number 2 and did not replace the first.
    EXPECT_FALSE(saves->HasUserData());
    EXPECT_EQ(files::Read(Saves::FilePath2() + ".unreadable2"), "\"{\\\"secret");
}

static std::string NameIn(const Ref<UserData>& account) { return account->GetCurrentCharacterData()->displayName; }

TEST(Saves, OneThatCannotBePlayedCountsAsUnreadableAndIsNotQuoted) {
    const std::string whole = json::From(Account(), false);
    // Each change leaves valid JSON that cannot be played: a selected hero who does not exist, a
    // missing map, a hero that is null, a number too large for its member, and a list in place of
    // a yes or no.
    auto changed = [&](const char* from, const char* to) { return Replace(whole, from, to); };
    for (const std::string& text :
         {std::string("{}"), changed("Character\":1", "Character\":4711"),
          changed("\"worldMapData\":{", "\"worldMapData\":null,\"x\":{"),
          changed("CollectDatas\":[", "CollectDatas\":[null,"), changed("\"soul\":0", "\"soul\":471100000000000"),
          changed("\"ratingDict\":{", "\"ratingDict\":{\"4711\":[]")}) {
        TemporaryFolder folder;
        files::Write(Saves::FilePath2(), json::From(text));
        try {
            Make<Saves>()->LoadUserData();
            ADD_FAILURE() << text;
        } catch (const Error& error) {
            // The digits 4711 mark content of the save. The search starts after the length of the
            // folder's path, since that path is part of the message and could contain the same
            // digits by chance.
            EXPECT_EQ(error.Message().find("4711", folder.path.size()), std::string::npos) << error.Message();
        }
        // Written again because the failed load has moved the first one aside. With a backup
        // present the same damage must no longer stop the game.
        files::Write(Saves::FilePath2(), json::From(text));
        files::Write(Saves::BackupPath(1), Saves::ToText(Account("backup")));
        EXPECT_EQ(NameIn(Make<Saves>()->LoadUserData()), "backup");
    }
}

TEST(Saves, WhatCannotBeReachedIsNeitherMissingNorDamaged) {
    namespace fs = std::filesystem;
    TemporaryFolder folder;
    auto saves = Make<Saves>();
    const std::string data = folder.path + "/data";
    files::Write(data, "no folder");
    // A plain file stands where the folder should be. Answering false here would look as if there
    // were no save at all, so an error is raised instead.
    EXPECT_THROW(saves->HasUserData(), Error);
    fs::remove(data);
    // A link to nothing, such as a folder on a drive that is not connected. It needs the same
    // answer.
    fs::create_symlink(folder.path + "/unplugged", data);
    EXPECT_THROW(saves->HasUserData(), Error);
    fs::remove(data);

    fs::create_directories(Saves::FilePath2());  // opens, but can't be read
    files::Write(Saves::BackupPath(0), Saves::ToText(Account()));
    const int before = folder.Count();
    // Reading fails although nothing proves the save damaged, so the backup must not be taken in
    // its place. The forced save afterwards must not replace it either, and the number of files
    // shows that nothing was moved or added.
    EXPECT_THROW(saves->LoadUserData(), Error);
    saves->ForceSave();
    EXPECT_TRUE(fs::is_directory(Saves::FilePath2()));
    EXPECT_EQ(folder.Count(), before);
}

TEST(Saves, ADamagedOneThatCannotBeMovedStillLeadsToItsBackup) {
    TemporaryFolder folder;
    // So long a path leaves no room for the longer name beside it.
    std::string deep = folder.path + '/';
    // Leaves just enough room for the path of the temporary file with its ending ".new"; sizeof
    // counts the closing zero too. The longer ending ".unreadable1" no longer fits. The loop below
    // sets a slash every 200 characters because a single name may not exceed 255 bytes on usual
    // file systems.
    const std::size_t length = PATH_MAX - sizeof("/data/playerInfo2.data.new");
    while (deep.size() < length) deep += deep.size() % 200 == 0 && deep.size() + 1 < length ? '/' : 'x';
    files::SetPersistent(deep);
    files::Write(Saves::FilePath2(), "damaged");
    files::Write(Saves::BackupPath(0), Saves::ToText(Account("backup")));
    EXPECT_EQ(NameIn(Make<Saves>()->LoadUserData()), "backup");
    // Moving it aside failed, which must neither stop the loading nor destroy the file.
    EXPECT_EQ(files::Read(Saves::FilePath2()), "damaged");
}

TEST(Saves, AFailedWriteIsTriedAgainAndToldOnce) {
    TemporaryFolder folder;
    auto saves = Make<Saves>();
    int told = 0;
    saves->onCannotSave.Add([&] { ++told; });
    saves->SetTarget(Account());
    // A file with the name of the folder makes writing fail.
    files::Write(folder.path + "/data", "in the way");
    saves->Save();
    for (int i = 0; i < 3; ++i) saves->OnSimTime(10'000);
    // Three attempts fail within 30 seconds, but the player hears of it once.
    EXPECT_EQ(told, 1);
    files::Delete(folder.path + "/data");
    // No new request is made: the failed one is still pending and succeeds now that the way is
    // free.
    saves->OnSimTime(10'000);
    EXPECT_TRUE(files::Exists(Saves::FilePath2()));
}

TEST(Saves, OnlyOneGameGetsTheFolder) {
    TemporaryFolder folder;
    EXPECT_TRUE(files::LockPersistent());
    // The lock is refused even to the same process while it is held.
    EXPECT_FALSE(files::LockPersistent());
}

TEST(Saves, TheFileOfAnOldReleaseIsTakenOver) {
    TemporaryFolder folder;
    auto saves = Make<Saves>();
    // The older file has its own name and its text is framed, with the same account inside.
    files::Write(Saves::FilePath(), files::Frame(json::From(Account("old"), false)));
    EXPECT_EQ(saves->LoadUserData()->GetCurrentCharacterData()->displayName, "old");
    // Loading from the old place asks for a save by itself, so the new file appears after the
    // usual wait. The old one is left where it is.
    saves->OnSimTime(2000);
    EXPECT_TRUE(files::Exists(Saves::FilePath2()) && files::Exists(Saves::FilePath()));
}
