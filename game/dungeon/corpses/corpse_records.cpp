/*
 * Keeps fallen heroes in memory by map and difficulty, and exchanges them through a realtime
 * database. Recognize makes two entries for a hero: his id in the node's list, and his data under
 * that id elsewhere. Fetching goes from the list, in OnCorpseListAvailable, to one record, in
 * Fetch, and then to RemoveCorpse, which counts the node's list before it deletes. These steps are
 * chained by callbacks, and Handled turns absent or unreadable data into false for them.
 */
#include "game/dungeon/corpses/corpse_records.h"
#include "engine/core/guard.h"
#include "engine/core/document.h"
#include "engine/core/json.h"
#include "engine/io/device.h"
#include "game/app/battle_random.h"
#include "game/app/service.h"
#include "game/app/time_utils.h"
#include "game/config/dungeon_config.h"
#include "game/player_data/cloud/key_postfix.h"
#include "game/player_data/current_hero.h"

namespace dungeon {
using player_data::MainCharacterData;

// Bounds one read of a node's list; a corpse is chosen among these ids, however many more the node
// has.
constexpr int mostListed = 100;

Ref<config::CorpseInfo> CorpseUtils::GetCorpseInfo() {
    return config::GetConfig<config::CorpseConfig>()->GetCorpseInfo();
}

// ---- On this device

static std::string KeyOf(int nodeId) {
    // Nodes of the same map and difficulty get the same key and so share one corpse. Nodes without
    // dungeon info all share the key "empty".
    auto node = config::Dungeons()->GetDungeonInfo(nodeId);
    return node ? fmt::format("{}_{}", node->mapId, node->difficulty) : "empty";
}

void CorpseDataManager::AddCorpseModel(const Ref<CorpseModel>& model) {
    // A corpse already kept under this key is replaced.
    corpse[KeyOf(model->DeathPosition.NodeId)] = model;
}

Ref<CorpseModel> CorpseDataManager::GetCorpseModel(int nodeId) const {
    auto found = corpse.find(KeyOf(nodeId));
    return found == corpse.end() ? nullptr : found->second;
}

// Since the key is shared, this clears the corpse for the other nodes of that map and difficulty
// too. It does nothing if there is none.
void CorpseDataManager::RefreshCorpseOfNode(int nodeId) { corpse.erase(KeyOf(nodeId)); }

Ref<CorpsePool> CorpseDataManager::GetCorpsePool() const {
    return Make<CorpsePool>(1.0f, CorpseUtils::MinCorpsePerNode(), RealtimeDatabase::At());
}

// ---- Sending

static std::string ListPath(int nodeId) {
    // Node 7 gives "corpses/corpseListOfNode/7", with the ids as keys below it.
    return fmt::format("{}/{}", CorpsePaths::PATH_TO_CORPSE_LIST_OF_NODE, nodeId);
}

static std::string RecordPath(const std::string& corpseId) {
    return fmt::format("{}/{}", CorpsePaths::PATH_TO_CORPSE_LIST, corpseId);
}

std::string DeviceId::Value() const { return device::Identifier(); }

static RealtimeDatabase::Answer LogSaving(const char* what) {
    // The answer comes later and holds just the pointer, so the text must outlive this call.
    // String literals, as Recognize passes them, do.
    return [what](const DatabaseAnswer& saved) {
        if (saved) Log("Save corpse {} successfully", what);
        else Log("Unable to save corpse {}", what);
    };
}

void CorpseRecognition::Recognize(const Ref<MainCharacterData>& mcd, int nodeId, int posOnXAxis) {
    app::NotNullReference::Check(mcd, "Main character data");
    Guard(LogLevel::Error, [&] {
        int now = app::TimeUtils::CurrentTimeInSecond();
        // The round trip through JSON makes a deep copy. The next step changes dictionary keys,
        // and without the copy it would change them in the hero still in play.
        auto copy = json::To<Ref<MainCharacterData>>(json::From(mcd));
        // Fetch takes the postfix off again after reading, so the two have to stay a pair.
        player_data::Appender().AppendPostfixToDictionaryKeys(copy);
        auto model = Make<CorpseModel>(copy, DeathPosition{nodeId, posOnXAxis});
        // Starting with the device's identifier lets OnCorpseListAvailable tell this device's own
        // corpses from others. The time is in whole seconds, so two corpses sent within one second
        // would share an id and its paths.
        std::string corpseId = fmt::format("{}_{}", deviceId->Value(), now);
        // The list needs just the key, so its value is a bare true. Neither write waits for the
        // other, so an id can be listed while its record is absent; Fetch answers that with a
        // failure.
        database->SetJson(ListPath(nodeId) + "/" + corpseId, "true", LogSaving("id"));
        database->SetJson(RecordPath(corpseId), json::From(model), LogSaving("data"));
    });
}

void CorpseSample::DoSample(const Ref<RealtimeDatabase>& database) {
    Make<CorpseRecognition>(database)->Recognize(player_data::CurrentHero(), 1, 0);
}

// ---- Fetching

// Runs `use` on what was read; false when there was nothing, or it couldn't be used.
static bool Handled(const DatabaseAnswer& snapshot, const char* what, FunctionRef<void(const std::string&)> use) {
    if (!snapshot) {
        Log("Unable to fetch corpse {}", what);
        return false;
    }
    // What others have stored may not parse. An exception thrown by the use of it is logged and
    // answered with false, so it doesn't reach the database's callback.
    try {
        use(snapshot.json);
        return true;
    } catch (const std::exception& error) {
        LogError("{}", ErrorText(error));
        return false;
    }
}

void CorpsePool::Obtain(int nodeId, Obtained callback) {
    app::BattleRandom::RandomHit(successRate);  // decides nothing, but is one of the battle's draws
    if (callback) return callback(false, nodeId, {});
    auto onList = [=, this](const DatabaseAnswer& snapshot) {
        Handled(snapshot, "list", [&](const std::string& list) { OnCorpseListAvailable(nodeId, callback, list); });
    };
    database->ReadFirst(ListPath(nodeId), mostListed, {this, onList});
}

void CorpsePool::OnCorpseListAvailable(int nodeId, Obtained callback, const std::string& snapshot) {
    const Document list = Document::Parse(snapshot);
    std::vector<std::string> foreign;
    // A player shouldn't meet his own fallen hero, so ids that start with this device's identifier
    // are left out. If none remain, the answer is a failure without a corpse.
    for (auto& [corpseId, listed] : list.Members())
        if (!corpseId.starts_with(device::Identifier())) foreign.push_back(corpseId);
    if (foreign.empty()) return callback(false, nodeId, {});
    const std::string& chosen = foreign[std::size_t(gameRandom.Range(0, int(foreign.size())))];
    Log("Selected corpse id: {}", chosen);
    // The chosen id lives in a local list, but Fetch captures it by value for its later answers.
    Fetch(nodeId, chosen, callback);
}

void CorpsePool::Fetch(int nodeId, const std::string& corpseId, Obtained callback) {
    auto onRecord = [=, this](const DatabaseAnswer& snapshot) {
        // Stays null if the read or the conversion fails, so the one check below covers these
        // cases and a record without a hero.
        Ref<CorpseModel> model;
        Handled(snapshot, "data", [&](const std::string& record) {
            auto found = json::To<Ref<CorpseModel>>(record);
            if (found) player_data::RemovePostfixFromDictionaryKeys(found->MainCharacterData);
            model = found;
        });
        if (!model || !model->MainCharacterData) return callback(false, nodeId, {});
        // The corpse is handed over before anything is removed, so it is obtained whether or not
        // the removal succeeds.
        callback(true, nodeId, model);
        RemoveCorpse(nodeId, RecordPath(corpseId), corpseId);
    };
    database->Read(RecordPath(corpseId), {this, onRecord});
}

void CorpsePool::RemoveCorpse(int nodeId, const std::string& pathToSelectedCorpse,
                              const std::string& selectedCorpseId) {
    auto onCount = [=, this](bool counted, int count) {
        // With a minimum of 5, a count of 5 keeps the corpse and 6 removes it, which leaves at
        // least 5. A failed count removes nothing.
        if (!counted || count <= minCorpsePerNode) return Log("Skip removing corpse");
        Log("Remove corpse: {}", pathToSelectedCorpse);
        // Record and id go together; an id left behind could be chosen again and would lead to no
        // data.
        database->Remove(pathToSelectedCorpse, {});
        database->Remove(ListPath(nodeId) + "/" + selectedCorpseId, {});
    };
    CountCorpses(nodeId, {this, onCount});
}

void CorpsePool::CountCorpses(int nodeId, Callback<bool, int> callback) {
    // One more than the minimum is enough to answer whether there are more than it, so a long list
    // isn't read in full. The count therefore stops at minCorpsePerNode + 1.
    database->ReadFirst(ListPath(nodeId), minCorpsePerNode + 1, [callback](const DatabaseAnswer& snapshot) {
        // Passed on if the list couldn't be read, together with false; callers must look at that
        // first.
        int count = -1;
        bool counted = Handled(snapshot, "list", [&](const std::string& list) {
            count = Document::Parse(list).Count();
            Log("Corpse count: {}", count);
        });
        callback(counted, count);
    });
}

}
