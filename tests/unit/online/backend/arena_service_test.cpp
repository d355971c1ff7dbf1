#include "engine/core/posted.h"
#include "engine/io/backend.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "game/online/arena/arena_functions.h"
#include "game/online/backend/character_storage.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/items/inventory.h"
#include "game/records/progress_data.h"
#include "tests/lantern_server.h"
#include "tests/unit/items/smithy.h"
#include "tests/unit/temporary_folder.h"
#include <thread>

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

struct ArenaService : Smithy {
    ArenaService() {
        backend::Configure({.address = {}, .seed = [=] { return std::string(seed); }, .guestDomain = {}});
        backend::AnswerInline(true);
        hero->displayName = "Kai";
        hero->timeCreateCharacter = 17;
        hero->worldMapData->AddNode(12);
    }
    ~ArenaService() override { backend::Close(); }

    // Runs frames until an answer has come, and gives its values.
    template <class... A, class Ask>
    std::tuple<A...> Wait(Ask ask) {
        std::optional<std::tuple<A...>> answer;
        ask(Callback<A...>([&](const A&... values) { answer.emplace(values...); }));
        for (int frame = 0; frame < 1000 && !answer; ++frame) {
            Frame(0.01);
            if (!backend::IsInside()) std::this_thread::sleep_for(std::chrono::milliseconds(40));
        }
        EXPECT_TRUE(answer);
        return answer.value();
    }
};

TEST_F(ArenaService, AHeroIsStoredJoinsFindsAnOpponentAndReportsHisDuel) {
    auto endPoints = ConstantConfigHttpEndPoints();
    auto storage = Make<TimestampMainCharacterDataStorage>(RealtimeDatabase::At());
    const std::string id = GetCharacterId(*hero).Obtain();
    auto [saved, saveError] = Wait<bool, std::string>([&](auto done) { storage->Save(hero, done); });
    EXPECT_TRUE(saved) << saveError;

    auto [found, readError, copy] =
        Wait<bool, std::string, Ref<MainCharacterData>>([&](auto done) { storage->Read(id, done); });
    ASSERT_TRUE(found) << readError;
    EXPECT_EQ(copy->displayName, "Kai");
    EXPECT_TRUE(copy->worldMapData->nodeDict.Contains("12"));
    EXPECT_EQ(copy->power, player_data::UserDataUtils::GetCharacterTotalPower(*hero));

    auto [joined, joinStatus, joinMessage, season] = Wait<bool, StatusCode, std::string, Ref<JoinSeasonResult>>(
        [&](auto done) { Make<JoinSeason>(endPoints, id, 7, 100, "1.0")->Join(done); });
    ASSERT_TRUE(joined) << int(joinStatus) << joinMessage;
    EXPECT_EQ(season->newSeasonProgress->s, 1);

    auto [met, findStatus, findMessage, opponent] = Wait<bool, StatusCode, std::string, Ref<FindOpponentResult>>(
        [&](auto done) { Make<FindOpponent>(endPoints, id, "1.0")->Find(done); });
    ASSERT_TRUE(met) << int(findStatus) << findMessage;
    EXPECT_EQ(opponent->userId, "Bot_Minh_1");

    auto [counted, resultStatus, resultMessage, progress] =
        Wait<bool, StatusCode, std::string, Ref<UpdateDuelResultData>>([&](auto done) {
            Make<UpdateDuelResult>(endPoints, id, opponent->userId, DuelResult::Win, 7, 100)->Update(done);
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

TEST_F(ArenaService, TwoGamesOnOneServerMeet) {
    TemporaryFolder place;
    files::Write(place.path + "/seed", seed);
    LanternServer server(place.path, place.path + "/seed");
    auto endPoints = ConstantConfigHttpEndPoints();
    auto storage = Make<TimestampMainCharacterDataStorage>(RealtimeDatabase::At());
    std::string id;
    for (const std::string device : {"00000000000000000000000000000001", "00000000000000000000000000000002"}) {
        device::Simulate(device);
        backend::Configure({.address = server.Address(), .seed = {}, .guestDomain = {}});
        hero->deviceId = device;
        id = GetCharacterId(*hero).Obtain();
        auto [saved, reason] = Wait<bool, std::string>([&](auto done) { storage->Save(hero, done); });
        ASSERT_TRUE(saved) << reason;
        auto [joined, status, message, season] = Wait<bool, StatusCode, std::string, Ref<JoinSeasonResult>>(
            [&](auto done) { Make<JoinSeason>(endPoints, id, 7, 100, "1.0")->Join(done); });
        ASSERT_TRUE(joined) << int(status) << message;
    }
    auto [met, status, message, opponent] = Wait<bool, StatusCode, std::string, Ref<FindOpponentResult>>(
        [&](auto done) { Make<FindOpponent>(endPoints, id, "1.0")->Find(done); });
    ASSERT_TRUE(met) << int(status) << message;
    EXPECT_EQ(opponent->userId, "00000000000000000000000000000001_Kai_17");
    auto [found, reason, copy] =
        Wait<bool, std::string, Ref<MainCharacterData>>([&](auto done) { storage->Read(opponent->userId, done); });
    ASSERT_TRUE(found) << reason;
    EXPECT_EQ(copy->displayName, "Kai");
}

TEST_F(ArenaService, ACopyThatLacksWhatAFightNeedsIsNoHero) {
    auto storage = Make<MainCharacterDataStorage>(RealtimeDatabase::At());
    const std::string id = GetCharacterId(*hero).Obtain();
    for (const char* member : {"pvePresetData", "characterSkillData", "inventoryData", "groupId"}) {
        Document copy = Document::Parse(storage->SnapshotOf(*hero));
        copy.Set(member, nullptr);
        if (std::string_view(member) == "groupId") copy.Set(member, 99);
        auto [stored] = Wait<DatabaseAnswer>([&](auto done) {
            RealtimeDatabase::At()->SetJson("arena/usersData/mainCharactersData/" + id, copy.ToJson(), done);
        });
        ASSERT_TRUE(bool(stored)) << stored.message;
        auto [found, message, nobody] =
            Wait<bool, std::string, Ref<MainCharacterData>>([&](auto done) { storage->Read(id, done); });
        EXPECT_FALSE(found) << member;
    }
}

TEST_F(ArenaService, AnIdThatNamesNobodyFailsWithoutAQuestion) {
    auto storage = Make<MainCharacterDataStorage>(RealtimeDatabase::At());
    for (auto [id, reason] : {std::pair{"abc", "Incorrect format of raw character id: 'abc'"},
                              std::pair{"dev_a_b_17", "Incorrect char creation time: 'b'"}}) {
        std::string message;
        storage->Read(id, [&](bool, const std::string& text, const Ref<MainCharacterData>&) { message = text; });
        EXPECT_EQ(message, reason);
    }
}

}
}
