#pragma once
#include "engine/io/realtime_database.h"
#include "game/config/dungeons/dungeon_tables.h"
#include "game/records/character_data.h"

// Heroes who fell on other devices, and their exchange through the backend. The exchange is switched off: the
// CorpseDataManager neither sends nor fetches, and the service has no place for them.
namespace dungeon {
using namespace engine;

struct DeathPosition {
    RECORD(DeathPosition)
    FIELD(int, NodeId) = 0;
    FIELD(int, PosOnXAxis) = 0;
};

class CorpseModel : public Object {
    RECORD(CorpseModel)
    CorpseModel() = default;
    CorpseModel(Ref<player_data::MainCharacterData> hero, dungeon::DeathPosition position)
        : MainCharacterData(std::move(hero)), DeathPosition(position) {}
    FIELD(Ref<player_data::MainCharacterData>, MainCharacterData);
    FIELD(dungeon::DeathPosition, DeathPosition);
};

struct CorpseUtils {
    static Ref<config::CorpseInfo> GetCorpseInfo();
    static float DungeonTriggerCorpseRate() { return float(GetCorpseInfo()->corpseReceivedRate); }
    static float CorpseStatMultiple() { return float(GetCorpseInfo()->corpseStatMultiple); }
    static float PrayModifierAttackScale() { return float(GetCorpseInfo()->prayAttackScale); }
    static float PrayModifierDefScale() { return float(GetCorpseInfo()->prayDefScale); }
    static float PrayModifierHpScale() { return float(GetCorpseInfo()->prayHPScale); }
    static float PrayModifierDuration() { return float(GetCorpseInfo()->prayDuration); }
    static int MinCorpsePerNode() { return GetCorpseInfo()->minCorpsePerNode; }
};

class CorpsePool;

// One corpse for all nodes of a map and difficulty.
class CorpseDataManager : public Object {
public:
    bool Available() const { return false; }
    void RequestCorpse(int /*nodeId*/) {}
    void Recognize(const Ref<player_data::MainCharacterData>&, int /*nodeId*/, int /*posX*/) {}

    void AddCorpseModel(const Ref<CorpseModel>& model);
    Ref<CorpseModel> GetCorpseModel(int nodeId) const;  // or none
    void RefreshCorpseOfNode(int nodeId);               // forgets it
    Ref<CorpsePool> GetCorpsePool() const;              // to fetch from, once the exchange is on

private:
    std::map<std::string, Ref<CorpseModel>> corpse;
};

// ---- The exchange

struct CorpsePaths {
    static constexpr const char* PATH_TO_CORPSE = "corpses";
    static constexpr const char* PATH_TO_CORPSE_LIST = "corpses/corpseList";                // records, by id
    static constexpr const char* PATH_TO_CORPSE_LIST_OF_NODE = "corpses/corpseListOfNode";  // ids, by node
};

class DeviceId : public Object {
public:
    virtual std::string Value() const;
};

// Sends a fallen hero. His id is the device's and the time.
class CorpseRecognition : public Object {
public:
    explicit CorpseRecognition(Ref<RealtimeDatabase> database) : database(std::move(database)) {}
    void SetDeviceId(Ref<DeviceId> newDeviceId) { deviceId = std::move(newDeviceId); }
    void Recognize(const Ref<player_data::MainCharacterData>& mcd, int nodeId, int posOnXAxis);

private:
    Ref<RealtimeDatabase> database;
    Ref<DeviceId> deviceId = Make<DeviceId>();
};

// Takes a corpse of another device, and removes it where the node has enough others.
class CorpsePool : public Object {
public:
    using Obtained = Callback<bool, int, Ref<CorpseModel>>;  // success, node, corpse
    CorpsePool(float successRate, int minCorpsePerNode, Ref<RealtimeDatabase> database)
        : successRate(successRate), minCorpsePerNode(minCorpsePerNode), database(std::move(database)) {}

    void Obtain(int nodeId, Obtained callback);  // a callback is refused at once; only without one does it fetch
    void OnCorpseListAvailable(int nodeId, Obtained callback, const std::string& snapshot);
    void RemoveCorpse(int nodeId, const std::string& pathToSelectedCorpse, const std::string& selectedCorpseId);
    void CountCorpses(int nodeId, Callback<bool, int> callback);  // as far as one more than a node keeps

private:
    void Fetch(int nodeId, const std::string& corpseId, Obtained callback);

    float successRate;
    int minCorpsePerNode;
    Ref<RealtimeDatabase> database;
};

// For developers: sends the current hero as fallen at the start of node 1.
struct CorpseSample {
    static void DoSample(const Ref<RealtimeDatabase>& database);
};

}
