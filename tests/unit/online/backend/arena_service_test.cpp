/*
 * Calls the game's storages and end points directly and checks what the service keeps, hands on
 * and refuses. A hero's copy is stored first, then he joins, finds an opponent and reports the
 * duel with the ids the search gave him. Much of the rest is about reading: a stored copy is
 * brought up to date, cut down to what is possible or turned away by the reader, so tests write a
 * changed copy and look at what comes back. MetOnAServer does the same with a separate server
 * process and several devices, which differ by folder and device id.
 */
#include "engine/io/authentication.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/online/arena/arena_functions.h"
#include "game/online/backend/character_storage.h"
#include "game/online/raid/raid_functions.h"
#include "game/online/raid/raid_heroes.h"
#include "game/player_data/cloud/key_postfix.h"
#include "game/player_data/gear/pet_generation.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/items/hero_skills.h"
#include "game/records/items/inventory.h"
#include "tests/lantern_server.h"
#include "tests/unit/online/own_service.h"

// The game's side of the arena against the service that it runs inside itself.
namespace online {
namespace {

constexpr const char* seed = R"({
    "tree": {
        "arena/config/bots/mainCharactersData/Bot_Minh_1": {"displayName": "Minh", "level": 5, "power": 90},
        "arena/config/bots/progress/Bot_Minh_1": {"s": 3}
    },
    "giftCodes": {}
})";

// The seed holds a single bot, so a search made by the only hero can have just one result.
struct ArenaService : OwnService {
    ArenaService() : OwnService(seed) {}

    // Whom others meet once his copy has been changed on its way; none if they refuse him.
    Ref<MainCharacterData> MetBy(const std::function<void(Document&)>& change) {
        auto storage = Make<MainCharacterDataStorage>(RealtimeDatabase::At());
        Document copy = Document::Parse(storage->SnapshotOf(*hero));
        auto older = DeepCopy(hero);
        player_data::Appender().AppendPostfixToDictionaryKeys(older);
        copy.Set("inventoryData", Document::From(*older->inventoryData));  // an older game sends the whole bag
        change(copy);
        const std::string id = GetCharacterId(*hero).Obtain();
        // The write must be over before the read starts, or the read could meet the copy of an
        // earlier call.
        Wait<DatabaseAnswer>([&](auto done) {
            RealtimeDatabase::At()->SetJson("arena/usersData/mainCharactersData/" + id, copy.ToJson(), done);
        });
        return std::get<2>(
            Wait<bool, std::string, Ref<MainCharacterData>>([&](auto done) { storage->Read(id, done); }));
    }
};

TEST_F(ArenaService, AHeroIsStoredJoinsFindsAnOpponentAndReportsHisDuel) {
    auto endPoints = ConstantConfigHttpEndPoints();
    auto storage = Make<TimestampMainCharacterDataStorage>(RealtimeDatabase::At());
    const std::string id = GetCharacterId(*hero).Obtain();
    // Played before the save, as the copy is a picture of the hero at that moment; the 5400
    // seconds are looked for in it below.
    hero->AddTimePlayed(5400);
    auto [saved, saveError] = Wait<bool, std::string>([&](auto done) { storage->Save(hero, done); });
    EXPECT_TRUE(saved) << saveError;

    auto [found, readError, copy] =
        Wait<bool, std::string, Ref<MainCharacterData>>([&](auto done) { storage->Read(id, done); });
    ASSERT_TRUE(found) << readError;
    EXPECT_EQ(copy->displayName, "Kai");
    EXPECT_EQ(copy->totalTimePlayed2, 5400) << "his page tells it";
    EXPECT_FALSE(copy->worldMapData) << "no fight needs it";
    EXPECT_EQ(copy->power, player_data::UserDataUtils::GetCharacterTotalPower(*hero));

    // Joining comes after the save, since the service has to know the hero whom it lets in. He
    // starts with one star, and the victory further down makes it two.
    auto [joined, joinStatus, joinMessage, season] = Wait<bool, StatusCode, std::string, Ref<JoinSeasonResult>>(
        [&](auto done) { Make<JoinSeason>(endPoints, id, 7, 100, "1.0")->Join(done); });
    ASSERT_TRUE(joined) << int(joinStatus) << joinMessage;
    EXPECT_EQ(season->newSeasonProgress->s, 1);

    auto [met, findStatus, findMessage, opponent] = Wait<bool, StatusCode, std::string, Ref<FindOpponentResult>>(
        [&](auto done) { Make<FindOpponent>(endPoints, id, "1.0")->Find(done); });
    ASSERT_TRUE(met) << int(findStatus) << findMessage;
    EXPECT_EQ(opponent->userId, "Bot_Minh_1");
    // The same number as the bot's power in the seed, so the search tells what was stored and
    // doesn't work it out anew.
    EXPECT_EQ(opponent->p, 90);
    Time::Advance(10);  // they fight

    auto [counted, resultStatus, resultMessage, progress] =
        Wait<bool, StatusCode, std::string, Ref<UpdateDuelResultData>>([&](auto done) {
            // Takes the duel's id and the opponent's id from the search; the service can count
            // only a duel that it has given out itself.
            Make<UpdateDuelResult>(endPoints, id, opponent->duelId, opponent->userId, DuelResult::Win, 7, 100)
                ->Update(done);
        });
    ASSERT_TRUE(counted) << int(resultStatus) << resultMessage;
    EXPECT_EQ(progress->s, 2);

    using Progresses = GetUserSeasonProgressesAndRewardStatusResult;
    auto [known, status, message, progresses] = Wait<bool, StatusCode, std::string, Ref<Progresses>>([&](auto done) {
        std::vector all = {SeasonsAndReward::current, SeasonsAndReward::previous, SeasonsAndReward::reward};
        Make<GetUserSeasonProgressesAndRewardStatus>(endPoints, all, id)->Get(done);
    });
    ASSERT_TRUE(known) << int(status) << message;
    EXPECT_TRUE(progresses->currentSeason->joined);
    EXPECT_TRUE(progresses->rewardClaimStatus) << "there was no season before";
}

TEST_F(ArenaService, OthersGetWhatTheyMeetAndNothingElse) {
    hero->exp = 7;
    hero->soul = 8;
    // The helmet goes into the bag and isn't put on, so the list in the snapshot must be as long
    // as that of the worn pieces and leave this one out.
    Add(items::EquipmentType::HELMET, items::Rarity::RARE);
    const auto worn = items::EquipmentTools::GetWornEquipments(*hero);
    const Document sent = Document::Parse(Make<MainCharacterDataStorage>(RealtimeDatabase::At())->SnapshotOf(*hero));
    EXPECT_EQ(sent["exp"].Whole(), 7);
    // What he owns is nobody's business: his 8 souls leave the device as 0, while the experience,
    // which sets his level, is sent as it is.
    EXPECT_EQ(sent["soul"].Whole(), 0);
    EXPECT_EQ(sent["inventoryData"]["equipmentCollectDatas"].Count(), int(worn.size()));

    // A copy is brought up to date when it is read and carries its power with it. The hero gets
    // the same treatment here, or the comparison would find differences that have nothing to do
    // with the service.
    BringUpToDate(hero);
    hero->power = player_data::UserDataUtils::GetCharacterTotalPower(*hero);
    const auto met = MetBy([](Document&) {});
    ASSERT_TRUE(met);
    EXPECT_EQ(WhatOthersMeet(*met), WhatOthersMeet(*hero)) << "the service hands on what is needed";
}

TEST_F(ArenaService, BeginsAnewWhenItsFileIsNoDatabase) {
    const std::string file = files::Persistent() + "/backend.sqlite";
    // These bytes lack the header that a SQLite file starts with. They must be in place before the
    // first request, which is what makes the service open its file.
    files::Write(file, std::string(8192, '\0'));
    auto [saved, message] = Wait<bool, std::string>(
        [&](auto done) { Make<MainCharacterDataStorage>(RealtimeDatabase::At())->Save(hero, done); });
    EXPECT_TRUE(saved) << message;
    // The unreadable file is moved aside under another name and not deleted, so what was in it can
    // still be looked at.
    EXPECT_TRUE(files::Exists(file + ".damaged"));
}

// Games with folders of their own, one after the other. Each is a device with a hero who joins both seasons.
struct MetOnAServer : ArenaService {
    void PlayOn(const std::string& device) {
        // The first use of a device makes its folder and a later one finds it again, so a device
        // that returns still has its files. Folder and device are set before the game is pointed
        // at the server, so that whatever it keeps for the new connection lands in the right
        // place.
        folders[device];
        files::SetPersistent(folders[device].path);
        device::Simulate(device);
        backend::Configure({.address = server.Address(), .seed = {}, .guestDomain = {}});
        // The device id is the first part of the hero's id, so the same Kai becomes another hero
        // on each device.
        hero->deviceId = device;
    }
    std::string SeedFile() const {
        files::Write(place.path + "/seed", seed);
        return place.path + "/seed";
    }
    std::string HeroId() { return GetCharacterId(*hero).Obtain(); }
    // Stores the copy for arena and raid before joining either. An ASSERT in here ends this
    // function alone; the test that called it goes on.
    void JoinBothSeasons() {
        auto arena = Make<TimestampMainCharacterDataStorage>(RealtimeDatabase::At());
        auto raid = Make<RaidMainCharacterDataStorage>(RealtimeDatabase::At());
        for (auto& storage : {arena, Ref<TimestampMainCharacterDataStorage>(raid)}) {
            auto [saved, reason] = Wait<bool, std::string>([&](auto done) { storage->Save(hero, done); });
            ASSERT_TRUE(saved) << reason;
        }
        auto [met, status, message, season] = Wait<bool, StatusCode, std::string, Ref<JoinSeasonResult>>(
            [&](auto done) { Make<JoinSeason>(ConstantConfigHttpEndPoints(), HeroId(), 7, 100, "1.0")->Join(done); });
        ASSERT_TRUE(met) << int(status) << message;
        auto [joined, raidStatus, raidMessage] = Wait<bool, StatusCode, std::string>([&](auto done) {
            Make<raid::JoinSeason>(raid::ConstantConfigHttpEndPoints(), HeroId(), "1.0")->Join(done);
        });
        ASSERT_TRUE(joined) << int(raidStatus) << raidMessage;
    }
    // Arena and raid must both lead to the same other hero and tell the same power for him. The
    // seeded bot is on this server too, yet a real player is expected.
    void ExpectToMeet(const std::string& other) {
        auto [met, status, message, opponent] = Wait<bool, StatusCode, std::string, Ref<FindOpponentResult>>(
            [&](auto done) { Make<FindOpponent>(ConstantConfigHttpEndPoints(), HeroId(), "1.0")->Find(done); });
        ASSERT_TRUE(met) << int(status) << message;
        EXPECT_EQ(opponent->userId, other);
        const int power = player_data::UserDataUtils::GetCharacterTotalPower(*hero);
        auto [found, raidStatus, raidMessage, companion] =
            Wait<bool, StatusCode, std::string, Ref<raid::FindPartyResult>>([&](auto done) {
                Make<raid::FindParty>(raid::ConstantConfigHttpEndPoints(), RaidDifficulty::Normal, 1, power, HeroId(),
                                      false, "1.0")
                    ->Find(done);
            });
        ASSERT_TRUE(found) << int(raidStatus) << raidMessage;
        EXPECT_EQ(companion->userId, other);
        EXPECT_EQ(opponent->p, companion->power);
        auto storage = Make<TimestampMainCharacterDataStorage>(RealtimeDatabase::At());
        // Read is told which power the search has promised. With 300 promised and 300 found the
        // copy is taken; with only 100 promised, the same copy is three times too strong and is
        // refused.
        for (int grown : {1, 3}) {
            auto [read, reason, copy] = Wait<bool, std::string, Ref<MainCharacterData>>(
                [&](auto done) { storage->Read(other, done, *opponent->p / grown); });
            EXPECT_EQ(read, grown == 1) << "a search has told another power: " << reason;
        }
    }

    // The order of these members matters. The server is built from the folder and the seed file
    // within it, so place must come first, and as members are destroyed in reverse, the server is
    // gone before its folder is.
    TemporaryFolder place;
    std::map<std::string, TemporaryFolder> folders;
    LanternServer server{place.path, SeedFile()};
};

TEST_F(MetOnAServer, TwoGamesMeetAndASaveGoesToAThird) {
    const std::string first = "00000000000000000000000000000001", second = "00000000000000000000000000000002";
    for (auto& device : {first, second}) {
        PlayOn(device);
        JoinBothSeasons();
    }
    // The loop has left the game on the second device, so it is the first one's hero who must be
    // found.
    ExpectToMeet(first + "_Kai_17");

    auto accounts = Authentication::DefaultInstance();
    // The account is made while the game plays on the second device, and the save is kept under
    // the id of that account, not under the hero's.
    const auto [made] =
        Wait<Authentication::Answer>([&](auto done) { accounts->CreateUser("kai@home", "lantern", done); });
    const std::string save = "/usersData/" + made.user.id;
    const auto [kept] =
        Wait<DatabaseAnswer>([&](auto done) { RealtimeDatabase::At()->SetJson(save, R"({"soul": 7})", done); });
    EXPECT_TRUE(bool(kept)) << kept.message;

    PlayOn(first);
    ExpectToMeet(second + "_Kai_17");

    // A new folder without any sign-in. Name and password alone must lead to the same account, and
    // through its id to the save.
    PlayOn("00000000000000000000000000000003");
    const auto [signedIn] =
        Wait<Authentication::Answer>([&](auto done) { accounts->SignInWithEmail("kai@home", "lantern", done); });
    EXPECT_EQ(signedIn.user.id, made.user.id);
    const auto [carried] = Wait<DatabaseAnswer>([&](auto done) { RealtimeDatabase::At()->Read(save, done); });
    EXPECT_EQ(carried.json, R"({"soul": 7})");
}

TEST_F(ArenaService, ACopyThatLacksWhatAFightNeedsIsNoHero) {
    auto storage = Make<MainCharacterDataStorage>(RealtimeDatabase::At());
    const std::string id = GetCharacterId(*hero).Obtain();
    for (const char* member : {"pvePresetData", "characterSkillData", "inventoryData", "groupId"}) {
        Document copy = Document::Parse(storage->SnapshotOf(*hero));
        // The snapshot is taken anew in each round, so just one member is missing at a time and a
        // refusal can be put down to it.
        copy.Set(member, nullptr);
        // This member is a number, so it is tried with a value that is out of range and not with
        // null.
        if (std::string_view(member) == "groupId") copy.Set(member, 99);
        auto [stored] = Wait<DatabaseAnswer>([&](auto done) {
            RealtimeDatabase::At()->SetJson("arena/usersData/mainCharactersData/" + id, copy.ToJson(), done);
        });
        // The service has to take the copy. If the write failed, the read would fail as well and
        // prove nothing about the check on reading.
        ASSERT_TRUE(bool(stored)) << stored.message;
        auto [found, message, nobody] =
            Wait<bool, std::string, Ref<MainCharacterData>>([&](auto done) { storage->Read(id, done); });
        EXPECT_FALSE(found) << member;
    }
}

// Others meet him by what he says: his power, his name and his gear.
TEST_F(ArenaService, AHeroIsWhatHeSays) {
    auto sword = Add(items::EquipmentType::WEAPON, items::Rarity::ULTIMATE);
    // Kept before the sword is forged, as the measure for what the reader leaves of it.
    const float attack = sword->configId->MainStat.value;
    const int power = player_data::UserDataUtils::GetCharacterTotalPower(*hero);
    // For a power of 1000, 950 passes, while 800 and 3000 are refused: a small difference is
    // allowed, but he may make himself neither much weaker nor stronger than his gear.
    EXPECT_TRUE(MetBy([&](Document& copy) { copy.Set("power", power * 19 / 20); })) << "an older game has told it";
    EXPECT_FALSE(MetBy([&](Document& copy) { copy.Set("power", power * 4 / 5); }));
    EXPECT_FALSE(MetBy([&](Document& copy) { copy.Set("power", power * 3); }));
    // This name and the next differ by one letter, so the longest allowed length is pinned from
    // both sides. The third is short enough but has line breaks.
    EXPECT_TRUE(MetBy([&](Document& copy) { copy.Set("displayName", "Wwwwwwwwwwwwww"); }));
    EXPECT_FALSE(MetBy([&](Document& copy) { copy.Set("displayName", "Wwwwwwwwwwwwwww"); }));
    EXPECT_FALSE(MetBy([&](Document& copy) { copy.Set("displayName", "W\nw\nw"); }));

    // Gear of several rarities in each of the pet's slots, made by the game itself. The limits
    // must leave honest pieces untouched to the last digit, which the comparison of the two texts
    // shows.
    for (auto type : items::PetEquippedEquipmentData::slots)
        for (auto rarity : {items::Rarity::MAGIC, items::Rarity::RARE, items::Rarity::LEGENDARY}) Add(type, rarity);
    auto pet = hero->inventoryData->AddNewPet(
        items::GeneratePetLogic().Generate({{items::Rarity::LEGENDARY}}, {{items::EquipmentTier::ONE}}, "pet", -1));
    const std::string honest = json::From(*hero->inventoryData);
    items::EquipmentTools::LimitStats(*hero);
    EXPECT_EQ(json::From(*hero->inventoryData), honest);

    // From here on the gear lies in every way at once: values far too high, lists far too long, a
    // negative charge and skills that don't exist. The copy isn't refused for this; the reader
    // cuts each lie down and hands on the rest.
    sword->configId->MainStat.value = 1e6;
    sword->configId->Stats.resize(800, sword->configId->Stats.at(0));
    sword->runeSlots.resize(800);
    sword->usedCharge = -800;
    sword->configId->activeSkills = {{"Nobody", 1}};
    sword->configId->passiveSkills.clear();
    sword->configId->AddPassiveSkill("Nobody", 5);
    // Rage is a real skill, so it survives, but 200 entries of it must shrink to one.
    for (int i = 0; i < 200; ++i) sword->configId->AddPassiveSkill("Rage", 5);
    pet->PetConfigId->shareStats.at(0).value = 1e6;
    auto liar = MetBy([](Document&) {});
    ASSERT_TRUE(liar);
    auto met = liar->inventoryData->GetEquipmentCollectData(sword->collectID);
    EXPECT_LT(met->configId->MainStat.value, 2 * attack);
    EXPECT_LT(met->configId->Stats.size(), 10);
    EXPECT_LT(met->runeSlots.size(), 10);
    EXPECT_EQ(met->usedCharge, 0) << "or a relic never runs out";
    ASSERT_EQ(met->configId->passiveSkills.size(), 1u);
    EXPECT_EQ(met->configId->passiveSkills[0].name, "Rage");
    EXPECT_TRUE(met->configId->activeSkills.empty());
    EXPECT_LT(liar->inventoryData->GetPetCollectData(pet->collectID)->PetConfigId->shareStats.at(0).value, 10);

    // Without a tier there is nothing to measure the value by, so it is cut to 0 and not left at a
    // million.
    sword->configId->Tier = {};
    met = MetBy([](Document&) {})->inventoryData->GetEquipmentCollectData(sword->collectID);
    EXPECT_EQ(met->configId->MainStat.value, 0) << "no such sword is ever forged";

    // Each call makes a new sword, so hero and pet never share one. The slot is given apart from
    // the type, which allows a sword to be put where a ring belongs.
    auto putOn = [&](auto& wearer, items::EquipmentType slot) {
        wearer.EquipEquipment(slot, Add(items::EquipmentType::WEAPON, items::Rarity::ULTIMATE)->collectID);
    };
    pet->PetConfigId->shareStats.clear();
    hero->petEquippedData->EquipPet(pet->collectID);
    putOn(pet->petEquippedEquipmentData, items::EquipmentType::WEAPON);
    putOn(*hero->_characterEquippedEquipmentData, items::EquipmentType::WEAPON);
    EXPECT_TRUE(MetBy([](Document&) {}));
    putOn(pet->petEquippedEquipmentData, items::EquipmentType::RING);
    EXPECT_FALSE(MetBy([](Document&) {})) << "his pet has two swords";
    // The pet is put in order first, so that the last refusal can only be due to the hero's own
    // second sword.
    pet->petEquippedEquipmentData.UnequipAll();
    putOn(*hero->_characterEquippedEquipmentData, items::EquipmentType::RING);
    EXPECT_FALSE(MetBy([](Document&) {}));
}

TEST_F(ArenaService, AHeroKnowsNoMoreThanHisLevelAllows) {
    constexpr int levels = 29, startOfBoughtHero = 5, bought = 20, ofStarChests = 20;
    // 29 + 5 + 20 + 20 = 74 points. Level 30 is reached after 29 steps, which is why the
    // experience below is asked for levels + 1.
    constexpr int most = levels + startOfBoughtHero + bought + ofStarChests;
    hero->SetExp(player_data::UserDataUtils::GetExpNeedToUpToLevel(hero->groupId, hero->subId, levels + 1));
    auto& loadout = *hero->pvePresetData->skillEquippedData;
    loadout.listActiveSkillEquipped = {1001, 1002, 1003, 1007};
    loadout.SetRuneLevel(1001, items::SkillRuneType::Power, 5);
    loadout.SetSignatureSkillLevel(1, 5);
    // Together with the 5 of the rune and the 5 of the signature skill, these 64 spend exactly the
    // 74 points, so a limit that is one too low would already cut this honest loadout.
    loadout.SetPassiveSkillLevel(2001, most - 10);
    hero->pvePresetData->Init();
    auto sword = Add(items::EquipmentType::WEAPON, items::Rarity::ULTIMATE);
    const std::string honest = json::From(loadout), forged = json::From(*sword->configId);
    const auto met = [&] {
        auto copy = MetBy([](Document&) {});
        auto weapon = copy->inventoryData->GetEquipmentCollectData(sword->collectID);
        return std::pair(json::From(*copy->pvePresetData->skillEquippedData), json::From(*weapon->configId));
    };
    EXPECT_EQ(met(), std::pair(honest, forged));

    // Ids that are repeated, out of order and too many. What remains is the first four different
    // ones, 1007, 1001, 1002 and 1003, in the order of the honest list.
    loadout.listActiveSkillEquipped = {1007, 1001, 1001, 1002, 1003, 1004, 1007, 1005};
    loadout.SetPassiveSkillLevel(2001, most);
    // A negative level must count as 0. Added up as it stands, -74 would make room for the 74
    // points of the next skill.
    loadout.SetPassiveSkillLevel(2002, -most);
    loadout.SetPassiveSkillLevel(2003, most);
    for (int skill = 1001; skill <= 1008; ++skill) sword->configId->AddActiveSkill(fmt::format("1_1_{}", skill), 5);
    const auto [skills, weapon] = met();
    auto cut = json::To<Ref<items::SkillEquippedData>>(skills);
    EXPECT_EQ(cut->listActiveSkillEquipped, (std::vector{1001, 1002, 1003, 1007}));
    // Rune and signature skill take 10 of the 74 points first, so 64 are left for this skill and
    // none for 2003.
    EXPECT_EQ(cut->GetPassiveSkillLevel(2001), most - 10);
    EXPECT_EQ(cut->GetPassiveSkillLevel(2002), 0);
    EXPECT_EQ(cut->GetPassiveSkillLevel(2003), 0);
    // The skills written onto the sword go as well, so it can't be used to carry what the loadout
    // may not hold.
    EXPECT_EQ(weapon, forged);
}

TEST_F(ArenaService, EveryBotCanBeMet) {
    const std::string text = Assets::Load<TextAsset>("Service/Seed")->text;
    // The function owns a copy of the text, since it may be called long after this line, when the
    // service first needs its seed.
    backend::Configure({.address = {}, .seed = [=] { return text; }, .guestDomain = {}});
    const auto arena = Make<MainCharacterDataStorage>(RealtimeDatabase::At());
    const Ref<MainCharacterDataStorage> raid = Make<RaidMainCharacterDataStorage>(RealtimeDatabase::At());
    const Document bots = Document::Parse(text);
    int met = 0;
    for (auto& [path, bot] : bots["tree"].Members()) {
        // Progress and other entries of the tree aren't heroes. The start of the path tells which
        // storage reads a bot, and the part after the last slash is his id.
        if (path.find("/mainCharactersData/") == path.npos) continue;
        auto& storage = path.starts_with("arena") ? arena : raid;
        auto [found, message, hero] = Wait<bool, std::string, Ref<MainCharacterData>>(
            [&](auto done) { storage->Read(path.substr(path.rfind('/') + 1), done); });
        EXPECT_TRUE(found) << path << ": " << message;
        ++met;
    }
    // Without this the test would pass on a seed in which no path matches.
    EXPECT_GT(met, 0);
}

TEST_F(ArenaService, ACopyOfAnOlderGameComesUpToDate) {
    auto ring = Add(items::EquipmentType::RING, items::Rarity::ULTIMATE);
    // An older game's value for this bonus. The reader brings 0.03 down to 0.006, a fifth of it.
    ring->configId->Stats.assign(1, {0.03f, items::StatType::BONUS_LIFE_STEAL});
    hero->_characterEquippedEquipmentData->EquipEquipment(items::EquipmentType::RING, ring->collectID);
    // Here the skills stand in the old place and the preset is empty; after reading, the preset
    // must have taken them over. The mastery level is likewise given in one member and expected in
    // the total.
    hero->characterSkillData->listActiveSkillEquipped = {1003};
    hero->pvePresetData = Make<items::SkillAndEquipmentPresetData>();
    hero->masteryData->GetMasteryLevelData(8)->levelObscuredInt = 3;
    for (auto& storage : {Make<MainCharacterDataStorage>(RealtimeDatabase::At()),
                          Ref<MainCharacterDataStorage>(Make<RaidMainCharacterDataStorage>(RealtimeDatabase::At()))}) {
        Wait<bool, std::string>([&](auto done) { storage->Save(hero, done); });
        auto [found, message, copy] = Wait<bool, std::string, Ref<MainCharacterData>>(
            [&](auto done) { storage->Read(GetCharacterId(*hero).Obtain(), done); });
        ASSERT_TRUE(found) << message;
        auto worn = copy->inventoryData->GetEquipmentCollectData(ring->collectID);
        EXPECT_NEAR(worn->configId->Stats.at(0).value, 0.006, 1e-5);
        EXPECT_EQ(copy->pvePresetData->skillEquippedData->listActiveSkillEquipped, std::vector{1003});
        EXPECT_EQ(lobby::MasteryUtils::GetTotalMasteryLevel(*copy), 3);
    }
}

TEST_F(ArenaService, AnIdThatNamesNobodyFailsWithoutAQuestion) {
    auto storage = Make<MainCharacterDataStorage>(RealtimeDatabase::At());
    // The id is split at underscores, and the third part is the time of creation. In "dev_a_b_17"
    // that part is "b", and "017" fails because a number is never written with a leading zero.
    for (auto [id, reason] : {std::pair{"abc", "Incorrect format of raw character id: 'abc'"},
                              std::pair{"dev_a_b_17", "Incorrect char creation time: 'b'"},
                              std::pair{"dev_a_017", "Incorrect char creation time: '017'"}}) {
        std::string message;
        // There is no Wait here on purpose: the callback must have run when Read returns. If the
        // service were asked first, message would still be empty at the check.
        storage->Read(id, [&](bool, const std::string& text, const Ref<MainCharacterData>&) { message = text; });
        EXPECT_EQ(message, reason);
    }
}

}
}
