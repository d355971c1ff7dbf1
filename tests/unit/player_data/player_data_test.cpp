#include "engine/core/json.h"
#include "game/player_data/save_controller.h"
#include "tests/unit/temporary_folder.h"
#include "game/records/bought_data.h"
#include "game/records/raid_data.h"
#include <gtest/gtest.h>

using namespace player_data;
using Saves = SaveAndLoadDataController;

static Ref<UserData> Account(const std::string& heroName = "Guest") {
    auto account = Make<UserData>();
    account->InitData();
    auto hero = Make<MainCharacterData>();
    hero->displayName = heroName;
    hero->inventoryData = Make<items::InventoryData>();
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
    EXPECT_EQ(heroes[2]->id, 3);
    account->DeleteCharacter(heroes[0]);
    EXPECT_EQ(account->currentSelectCharacter, 2);
    account->AddCharacter(heroes[0] = Make<MainCharacterData>());
    EXPECT_EQ(heroes[0]->id, 4);
    account->DeleteCharacter(heroes[2]);
    EXPECT_EQ(account->currentSelectCharacter, 2);
    account->DeleteCharacter(heroes[1]);
    account->DeleteCharacter(heroes[0]);
    EXPECT_FALSE(account->GetCurrentCharacterData());
}

TEST(UserData, EveryMemberSurvivesASave) {
    auto account = Account("Mưa \"\\\n");
    auto hero = account->GetCurrentCharacterData();
    auto sword = Make<items::EquipmentConfigId>();
    sword->Stats = {{0.1f, items::StatType::BONUS_HP, 0}};
    hero->inventoryData->equipmentCollectDatas["1"] = Make<items::EquipmentCollectData>(sword, 1);
    hero->inventoryData->runes = {Make<items::Rune>(1, 7, items::RuneType::TACTIC, items::RuneRarity::RARE)};
    hero->raidData->progressSeasons[online::RaidDifficulty::Hell].rank = 5;
    hero->hellModeData->AddDeathLocation(3, 1.5f, 20);
    const std::string text = Saves::ToText(account);
    EXPECT_TRUE(text.starts_with("\xEF\xBB\xBF\"{\\\"currentSelectCharacter\\\":1,"));
    auto read = Saves::FromText(text.substr(3));
    EXPECT_EQ(Saves::ToText(read), text);
    EXPECT_EQ(read->GetCurrentCharacterData()->displayName, "Mưa \"\\\n");
    EXPECT_EQ(read->GetCurrentCharacterData()->raidData->progressSeasons[online::RaidDifficulty::Hell].rank, 5);
    EXPECT_EQ(json::To<Ref<UserData>>("{}")->type, UserDataType::Guest);
}

TEST(MainCharacterData, CurrenciesStayInTheirRange) {
    auto hero = Make<MainCharacterData>();
    std::vector<std::string> seen;
    hero->OnSoulChanged.Add([&](int before, int after, const std::string& source) {
        seen.push_back(fmt::format("{} {} {}", before, after, source));
    });
    hero->AddSoul(-300, "chest", RewardReason::StarChest);
    hero->ConsumeSoul(500, "vendor", Reason::Vendor);
    EXPECT_EQ(hero->soul, 0);
    hero->AddSoul(INT32_MAX, "a", {});
    hero->AddSoul(INT32_MAX, "b", {});
    EXPECT_EQ(hero->soul, INT32_MAX);
    EXPECT_EQ(seen[1], "300 -200 vendor");
    hero->OnCrystalChanged.Add([](int, int, const std::string&) { Raise(ErrorKind::Index, "listener"); });
    hero->AddCrystal(5, "", {});
    EXPECT_EQ(hero->crystal, 5);
}

TEST(BaseKeyData, RefillsWhenItIsRead) {
    SetClock(1'800'000'000);
    BaseKeyData key;
    key.SetupConfig(5, 300);
    key.SetCurrentKey(2);
    key.lastTimeRecovery = "1000";
    EXPECT_EQ(key.CurrentKey(1750, 5, 300), 4.5f);
    EXPECT_EQ(key.lastTimeRecovery, "1600");
    EXPECT_EQ(key.CurrentKey(3000, 5, 300), 5);
    EXPECT_EQ(key.lastTimeRecovery, "2800");
    EXPECT_EQ(key.CurrentKey(2000, 5, 300), 5);  // the clock was set back
    key.AddKey(10);
    EXPECT_EQ(key.CurrentKeyNow(), 15);
    EXPECT_EQ(key.GetTimeToRecoveryFull(), 0);

    BaseKeyData fresh;
    fresh.SetupConfig(60, 360);
    EXPECT_EQ(fresh.CurrentKeyNow(), 60);

    auto hero = Make<MainCharacterData>();
    for (auto [tickets, price, ticketsLeft, pointsLeft] : {std::array{1, 2, 0, 3}, std::array{3, 2, 1, 4}}) {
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
    TemporaryFolder folder;
    auto saves = Make<Saves>();
    saves->SetTarget(Account());
    saves->OnSimTime(20);  // both backups are written at the start
    EXPECT_TRUE(files::Exists(Saves::BackupPath(0)) && files::Exists(Saves::BackupPath(1)));
    files::Delete(Saves::BackupPath(0));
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
    saves->OnSimTime(2100);
    EXPECT_TRUE(files::Exists(Saves::BackupPath(0)));
}

TEST(Saves, WhatCannotBeReadIsKeptAndTheNextBestFileIsTaken) {
    TemporaryFolder folder;
    auto saves = Make<Saves>();
    auto write = [](const std::string& path, const std::string& name) {
        files::Write(path, name.empty() ? "\"{\\\"secret" : Saves::ToText(Account(name)));
    };
    EXPECT_FALSE(saves->HasUserData());
    write(Saves::BackupPath(0), "backup 1");
    write(Saves::BackupPath(1), "backup 2");
    EXPECT_TRUE(saves->HasUserData());
    write(Saves::FilePath2(), "");
    EXPECT_EQ(saves->LoadUserData()->GetCurrentCharacterData()->displayName, "backup 1");
    EXPECT_TRUE(files::Exists(Saves::FilePath2() + ".unreadable1"));

    for (auto& path : {Saves::FilePath2(), Saves::BackupPath(0), Saves::BackupPath(1)}) write(path, "");
    try {
        saves->LoadUserData();
        ADD_FAILURE();
    } catch (const std::exception& error) {
        EXPECT_EQ(std::string(error.what()).find("secret"), std::string::npos) << error.what();
    }
    EXPECT_FALSE(saves->HasUserData());
    EXPECT_EQ(files::Read(Saves::FilePath2() + ".unreadable2"), "\"{\\\"secret");
}

TEST(Saves, TheFileOfAnOldReleaseIsTakenOver) {
    TemporaryFolder folder;
    auto saves = Make<Saves>();
    files::Write(Saves::FilePath(), files::Frame(json::From(Account("old"), false)));
    EXPECT_EQ(saves->LoadUserData()->GetCurrentCharacterData()->displayName, "old");
    saves->OnSimTime(2000);
    EXPECT_TRUE(files::Exists(Saves::FilePath2()) && files::Exists(Saves::FilePath()));
}
