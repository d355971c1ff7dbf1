#pragma once
#include "engine/core/describe.h"

// How far a hero has come on the world map and in the tower.
namespace lobby {
using namespace engine;

ENUM(NodeStatus, LOCKED = -1, UNLOCKED, ONE_STAR, TWO_STAR, THREE_STAR)

class NodeProgress : public Object {
    RECORD(NodeProgress)
    NodeProgress() = default;
    explicit NodeProgress(int nodeId) : nodeId(nodeId) {}

    FIELD(NodeStatus, status) = NodeStatus::LOCKED;
    FIELD(int, nodeId) = 0;  // the dungeon's id
    FIELD(std::string, firstTimeClear);
    FIELD(int, loseBeforeClear) = 0;

    void SetNodeStatus(NodeStatus to);  // the first clear is stamped
    void UpdateLose();                  // counts until then
    bool IsCleared() const { return status > NodeStatus::UNLOCKED; }
};

class WorldMapData : public Object {
    RECORD(WorldMapData)
    FIELD(OrderedMap<Ref<NodeProgress>>, nodeDict);  // by node id in decimal
    FIELD(std::vector<int>, starChestOpened);

    void LoadDataSave(int startNode);                             // for a new hero; the nodes before it get one star
    void ValidateWithConfig(const std::vector<int>& dungeonIds);  // adds a locked node for each dungeon that has none
    Ref<NodeProgress> AddNode(int nodeId);                        // the one held, or a new locked one
    Ref<NodeProgress> GetNodeProgress(int nodeId) const;          // the one held, or a locked one that is not kept
    void UpdateNodeProgress(int nodeId, NodeStatus status) { GetNodeProgress(nodeId)->SetNodeStatus(status); }
    void UpdateLoseProgress(int nodeId) { GetNodeProgress(nodeId)->UpdateLose(); }
    bool HasCleared(int nodeId) const { return GetNodeProgress(nodeId)->IsCleared(); }
    int GetTotalStarCollected() const;

    void OpenStarChest(int chestId);
    bool IsStarChestOpened(int chestId) const;
};

ENUM(FloorStatus, UnAvailable = 0, Locked, Unlocked, Cleared1Star, Cleared2Star, Cleared3Star)

class BloodyTowerFloorData : public Object {
    RECORD(BloodyTowerFloorData)
    FIELD(int, floor) = 0;
    FIELD(FloorStatus, floorStatus) = FloorStatus::Locked;

    void UpdateStatus(FloorStatus status);  // never lowers it
    bool IsOpen() const { return floorStatus > FloorStatus::Locked; }
    int Stars() const { return std::max(int(floorStatus) - int(FloorStatus::Unlocked), 0); }
};

class BloodyTowerProgressData : public Object {
    RECORD(BloodyTowerProgressData)
    FIELD(std::vector<Ref<BloodyTowerFloorData>>, bloodyTowerFloorDatas);  // floors 1, 2, 3 …
    FIELD(bool, hasUnlock) = false;
    FIELD(bool, hasNotifyUnlock) = false;
    FIELD(int, entryCount) = 0;  // today
    FIELD(int, lastTimePlay) = 0;

    void ValidateWithConfig(int highestFloor);  // adds the missing floors, and opens each above a cleared one
    Ref<BloodyTowerFloorData> GetBloodyTowerFloorData(int floor) const;  // or none
    int GetHighestFloorUnlocked() const;                                 // 1 at least
    int GetHighestClearedFloor() const;                                  // 0 for none

    void OnEnterTower();
    Ref<BloodyTowerFloorData> ClearFloor(int floor, int star);  // gives the next floor if this has opened it
    void UnlockAllFloor();
    void ResetEntry();  // on a later day than that of the last entry

private:
    int HighestFloorAbove(FloorStatus status, int otherwise) const;
};

// Reward videos watched today after won dungeons.
class DungeonWatchVodData : public Object {
    RECORD(DungeonWatchVodData)
    FIELD(int, watchVodBonusExpCount) = 0;
    FIELD(int, watchVodBonusSoulCount) = 0;
    FIELD(int, watchVodRandomItemCount) = 0;
};

}
