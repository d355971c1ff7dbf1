#include "game/player_data/cloud/cloud_save.h"
#include "engine/core/document.h"
#include "game/player_data/cloud/hero_compression.h"
#include "game/player_data/save_controller.h"
#include "game/records/items/crafting_data.h"
#include "game/records/progress_data.h"
#include "game/records/quest_data.h"
#include "game/ui_services/zip.h"
#include "tests/unit/bag/smithy.h"

namespace player_data {
namespace {

// Holds a single value whatever path is asked for. The JSON starts as "null", which stands for an
// account that was never saved. Setting next to a fault makes both writing and reading report it,
// though SetJson still stores the text.
struct OneValue : RealtimeDatabase {
    std::string path, json = "null";
    DatabaseAnswer next;
    void SetJson(const std::string& at, const std::string& value, Answer answer) override {
        path = at;
        json = value;
        answer(next);
    }
    void Read(const std::string&, Answer answer) override {
        DatabaseAnswer found = next;
        found.json = json;
        answer(found);
    }
    void ReadFirst(const std::string&, int, Answer) override {}
    void Update(const Entries&, Answer) override {}
    void Remove(const std::string&, Answer) override {}
};

// The hero gets Vietnamese letters and a symbol in his name, so that packing has to cope with
// characters of several bytes, and thirty helmets, so that the inventory has some bulk.
struct CloudSave : Smithy {
    TemporaryFolder folder;
    Ref<UserData> account = app::Service::Get<UserData>();
    Ref<OneValue> database = Make<OneValue>();

    CloudSave() {
        hero->worldMapData->AddNode(12);
        hero->worldMapData->AddNode(13);
        hero->timeCreateCharacter = 17;
        hero->displayName = "Đèn ☀";
        for (int piece = 0; piece < 30; ++piece) Add(items::EquipmentType::HELMET, items::Rarity::RARE);
    }

    // Returns the text of the answer, which is empty on success. The callback runs before Save
    // returns because the database answers at once; "no answer" remains if it is never called.
    std::string Save() {
        std::string message = "no answer";
        auto tell = [&](bool, const std::string& text) { message = text; };
        Make<FirebaseUserDataSavingOperation>(database)->Save("me", account, tell);
        return message;
    }
    std::pair<ErrorCode, Ref<UserData>> Load() {
        std::pair<ErrorCode, Ref<UserData>> result;
        auto take = [&](bool, const std::string&, ErrorCode code, const Ref<UserData>& found) {
            result = {code, found};
        };
        Make<FirebaseUserDataLoadingOperation>(database)->Load("me", take);
        return result;
    }
};

TEST_F(CloudSave, ComesBackAsItWasHoweverItIsPacked) {
    hero->GetShopVendorData();  // packing makes these where they are missing
    hero->GetTutorialData();
    hero->GetRandomSeedData()->SetTimeCreateCharacter(hero->timeCreateCharacter);
    // The hero gains an arena preset at the end of a round, so chunk size 0 is tried without one
    // and 3000 with one. The expected text is therefore taken anew in each round.
    for (int chunk : {0, 3000}) {
        const std::string before = json::From(account);
        for (auto* packed : {"", "true"}) {
            Preferences::SetString("zip_save", packed);
            Preferences::SetInt("zip_chuck_size", chunk);
            ASSERT_EQ(Save(), "");
            // Packing empties parts of a hero, as the stored worldMapData shows, so saving must
            // not do this to the account that is being played.
            EXPECT_EQ(json::From(account), before) << "the account in play was changed";
            const Document stored = Document::Parse(database->json)["MainCharacterCollectDatas"][0];
            // The first character of packed tells the cases apart: it is the terminator for "" and
            // a letter for "true". A packed hero has no plain worldMapData, and his parts are
            // found under compressedDatas instead.
            EXPECT_EQ(stored["worldMapData"].IsNone(), *packed != 0);
            EXPECT_EQ(stored["compressedData"]["compressedDatas"].Count(), *packed ? 12 : 0);
            auto [code, found] = Load();
            ASSERT_EQ(code, ErrorCode::Ok);
            EXPECT_EQ(json::From(found), before) << packed << chunk;
        }
        auto forTheArena = Make<items::SkillAndEquipmentPresetData>();
        forTheArena->Init();
        hero->SetPreset(items::SkillPreset::PVP, forTheArena);
    }
    EXPECT_EQ(database->path, "usersData/me");
}

TEST_F(CloudSave, WhatIsDamagedOrMissingIsNeverTakenForASave) {
    // Nothing has been saved yet, so the database holds "null". This gets a code of its own, so
    // that a new player can be told from a damaged save.
    EXPECT_EQ(Load().first, ErrorCode::NotExistedData);
    Preferences::SetString("zip_save", "true");
    Preferences::SetInt("zip_chuck_size", 0);
    Save();
    Document stored = Document::Parse(database->json);
    Document& part = stored.Member("MainCharacterCollectDatas");
    Document::List heroes = part.Elements();
    // Chunk size 0 keeps each part in one piece, so the inventory is a single entry whose packed
    // text can be replaced. The edited list then has to be put back into the document before it is
    // turned into JSON.
    heroes[0]
        .Member("compressedData")
        .Member("compressedDatas")
        .Member("Inventory_")
        .Member("__value__")
        .Set("value", "AAAA");
    database->json = stored.Set("MainCharacterCollectDatas", heroes).ToJson();
    auto [code, found] = Load();
    EXPECT_EQ(code, ErrorCode::Unknown);
    EXPECT_FALSE(found);
    database->json = "[1]";
    EXPECT_EQ(Load().first, ErrorCode::Unknown);
    database->next = DatabaseAnswer::Fault("PermissionDenied");
    EXPECT_EQ(Load().first, ErrorCode::Unknown);
    EXPECT_TRUE(Save().starts_with("Faulted, exception: PermissionDenied"));
}

TEST_F(CloudSave, AHeroOfTheFirstReleasesKeepsHisDungeons) {
    Preferences::SetString("zip_save", "");
    Save();
    Document stored = Document::Parse(database->json);
    Document::List heroes = stored["MainCharacterCollectDatas"].Elements();
    // The realtime database may return a map with small whole numbers as keys as an array with
    // null in the gaps. Positions 1 and 3 must become the keys "1" and "3", and the two nulls must
    // not become dungeons, which leaves two entries.
    const Document nodes = Document::Parse(R"([null, {"nodeId": 1, "status": 3}, null, {"nodeId": 3, "status": 0}])");
    heroes[0].Member("worldMapData").Set("nodeDict", nodes);
    database->json = stored.Set("MainCharacterCollectDatas", heroes).ToJson();
    auto [code, found] = Load();
    ASSERT_EQ(code, ErrorCode::Ok);
    auto& dungeons = found->MainCharacterCollectDatas[0]->worldMapData->nodeDict;
    ASSERT_EQ(dungeons.size(), 2u);
    EXPECT_EQ(dungeons["1"]->status, lobby::NodeStatus::THREE_STAR);
    EXPECT_EQ(found->MainCharacterCollectDatas[0]->displayName, hero->displayName);
}

TEST_F(CloudSave, OnlyWhatCannotBeReadIsTakenFromAnOldHero) {
    Save();
    Document stored = Document::Parse(database->json);
    Document::List heroes = stored["MainCharacterCollectDatas"].Elements();
    // A list stands where the loader expects something else. Loading must still succeed and keep
    // the other parts of the hero, here counted by his dungeons.
    heroes[0].Member("characterSkillData").Set("activeSkillRuneData", Document::Parse("[3]"));
    database->json = stored.Set("MainCharacterCollectDatas", heroes).ToJson();
    auto [code, found] = Load();
    ASSERT_EQ(code, ErrorCode::Ok);
    EXPECT_EQ(found->MainCharacterCollectDatas[0]->worldMapData->nodeDict.size(), hero->worldMapData->nodeDict.size());
}

TEST(UnpackingRoom, EndsForManyEmptyTextsAsForLongOnes) {
    auto unpack = [](int count, const std::string& text) {
        const std::vector texts(std::size_t(count), ui_services::Zip::CompressToString(text));
        // The room is 1,048,576 bytes. Fifty texts of 20,000 come to 1,000,000 and fit, while 53
        // come to 1,060,000 and do not. Ten thousand empty texts must be refused too, so a text
        // has to use up room even when it adds no content.
        UnpackingRoom room{1 << 20};
        return CompressorUtils::DecompressSplitData(texts, room).size();
    };
    EXPECT_EQ(unpack(50, std::string(20'000, 'x')), 1'000'000u);
    EXPECT_THROW(unpack(53, std::string(20'000, 'x')), Error);
    EXPECT_THROW(unpack(10'000, ""), Error);
}

TEST_F(CloudSave, HeroesForOthersArePackedOnlyWhenAskedFor) {
    auto copy = json::To<Ref<MainCharacterData>>(json::From(hero));
    const int items = copy->inventoryData->TotalEquipmentCount();
    // Without the zip_arena preference the call leaves the hero as he is.
    MainCharacterDataCompressOperation().Compress(copy);
    EXPECT_EQ(copy->inventoryData->TotalEquipmentCount(), items);
    Preferences::SetString("zip_arena", "true");
    MainCharacterDataCompressOperation().Compress(copy);
    EXPECT_EQ(copy->inventoryData->TotalEquipmentCount(), 0);
    EXPECT_TRUE(copy->worldMapData) << "others get none";
    EXPECT_EQ(copy->compressedData->compressedDatas.size(), 2u);
    // Room for 300 is too little for this hero, so unpacking reports failure. It is tried on a
    // deep copy, so that the packed hero stays whole for the successful attempt below.
    EXPECT_FALSE(UserDataDecompressOperation().DecompressCharacter(DeepCopy(copy), {300})) << "of a stranger";
    EXPECT_TRUE(UserDataDecompressOperation().DecompressCharacter(copy));
    EXPECT_EQ(copy->inventoryData->TotalEquipmentCount(), items);
}

TEST(CompressorUtils, SplitsBetweenCharacters) {
    // Sizes count bytes, and "đ" takes two in UTF-8. With size 2, "a" and "đ" would need three
    // bytes, so "a" stands alone. A character larger than the size gets its own piece instead of
    // being cut, size 0 means no splitting, and an empty text gives no pieces.
    struct {
        const char* text;
        int size;
        std::vector<std::string> pieces;
    } const cases[] = {{"abcd", 4, {"abcd"}}, {"abcde", 4, {"abcd", "e"}}, {"ađb", 2, {"a", "đ", "b"}},
                       {"đđ", 1, {"đ", "đ"}}, {"abc", 0, {"abc"}},         {"", 4, {}}};
    for (auto& c : cases) EXPECT_EQ(CompressorUtils::SplitRawData(c.text, c.size), c.pieces) << c.text << c.size;
}

}
}
