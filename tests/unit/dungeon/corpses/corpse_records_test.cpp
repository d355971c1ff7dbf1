/*
 * Follows corpse records from the device that sends them to the pool that hands them out, against
 * a database faked in memory. FallOn sends one record for node 7 under a chosen device name, and
 * the pool then reads, filters and removes entries of the same database. Since the fake answers
 * within the call, the tests look at results right after asking. The last test leaves the database
 * out and checks how nodes share a corpse in the data manager.
 */
#include "game/dungeon/corpses/corpse_records.h"
#include "engine/core/text.h"
#include "engine/io/device.h"
#include "game/config/dungeon_config.h"
#include "tests/unit/items/equipment/shipped_gear.h"

namespace dungeon {
namespace {

// Keeps each value under its whole path, and answers at once.
struct FakeDatabase : RealtimeDatabase {
    void SetJson(const std::string& path, const std::string& json, Answer answer) override {
        values[path] = json;
        answer({});
    }
    void Read(const std::string& path, Answer answer) override {
        // Counts single reads only. ReadFirst leaves the number alone, so a test can tell a
        // listing from the fetch of one record.
        ++reads;
        // A path that was not written reads as JSON null, not as an empty text.
        answer({.json = values.contains(path) ? values[path] : "null"});
    }
    void ReadFirst(const std::string& path, int children, Answer answer) override {
        std::vector<std::string> members;
        // Members come in the key order of the map. The slash after the path keeps node 70 out of
        // a listing of node 7, and no match gives an empty object.
        for (auto& [key, value] : values)
            if (key.starts_with(path + "/") && int(members.size()) < children)
                members.push_back(fmt::format("\"{}\": {}", key.substr(path.size() + 1), value));
        answer({.json = "{" + Join(members, ",") + "}"});
    }
    // Neither this nor Remove calls its answer, so a test can't wait for one here.
    void Update(const Entries&, Answer) override {}
    void Remove(const std::string& path, Answer) override { values.erase(path); }

    std::map<std::string, std::string> values;
    int reads = 0;
};

struct NamedDevice : DeviceId {
    explicit NamedDevice(std::string name) : name(std::move(name)) {}
    std::string Value() const override { return name; }
    std::string name;
};

struct Corpses : items::GearTables {
    Corpses() { device::Simulate("0123456789abcdef0123456789abcdef"); }
    void FallOn(const std::string& device) {
        auto hero = Make<player_data::MainCharacterData>();
        hero->displayName = "Mara";
        auto sender = Make<CorpseRecognition>(database);
        sender->SetDeviceId(Make<NamedDevice>(device));
        sender->Recognize(hero, 7, 12);
    }
    Ref<FakeDatabase> database = Make<FakeDatabase>();
    Ref<CorpsePool> pool = Make<CorpsePool>(1.0f, 2, database);
};

TEST_F(Corpses, OneThatWasSentComesBackWholeButNeverToItsOwnDevice) {
    FallOn(device::Identifier());
    pool->Obtain(7, {});
    // The only corpse is this device's own, so its record must not even be fetched.
    EXPECT_EQ(database->reads, 0);

    FallOn("other");
    Ref<CorpseModel> found;
    database->ReadFirst("corpses/corpseListOfNode/7", 100, [&](const DatabaseAnswer& list) {
        // found is captured by reference and must be filled before the check below, which holds
        // because the fake answers at once.
        pool->OnCorpseListAvailable(
            7, [&](bool, int, Ref<CorpseModel> model) { found = model; }, list.json);
    });
    ASSERT_TRUE(found);
    EXPECT_EQ(found->MainCharacterData->displayName, "Mara");
    EXPECT_EQ(found->DeathPosition.PosOnXAxis, 12);
    EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Corpses, ANodeKeepsItsLeastNumber) {
    for (auto device : {"a", "b", "c"}) FallOn(device);
    pool->Obtain(7, [](bool success, int, Ref<CorpseModel>) { EXPECT_FALSE(success); });
    // Each corpse takes two entries, so three make six, and the first request removes none.
    EXPECT_EQ(database->values.size(), 6u);
    pool->Obtain(7, {});
    EXPECT_EQ(database->values.size(), 4u);
    pool->Obtain(7, {});
    // Two corpses with four entries are left, and asking again takes no more.
    EXPECT_EQ(database->values.size(), 4u);
}

TEST_F(Corpses, TheNodesOfAMapAndDifficultyShareOne) {
    auto id = [](const char* node) { return *config::Dungeons()->ParseNodeId(node); };
    auto manager = Make<CorpseDataManager>();
    manager->AddCorpseModel(Make<CorpseModel>(nullptr, DeathPosition{id("1_1_NORMAL"), 0}));
    EXPECT_TRUE(manager->GetCorpseModel(id("1_5_NORMAL")));
    EXPECT_FALSE(manager->GetCorpseModel(id("1_1_HARD")));
    manager->RefreshCorpseOfNode(id("1_2_NORMAL"));
    EXPECT_FALSE(manager->GetCorpseModel(id("1_1_NORMAL")));
}

}
}
