#pragma once
#include "game/services/analytics/base_data.h"

namespace services {

// The hero with his way and his purse, as the events of items, skills and the shop tell of him.
class CoreloopData : public BaseData {
public:
    using BaseData::BaseData;
    std::string HighestNodeId() const;
    std::string HighestNodeValue() const;
    int CurrentGold() const;  // soul
    int CurrentCrystal() const;
    std::string HighestRankId() const;  // tier and division, as 3_2

    CustomEventData Common() const;  // the seven values with which these events begin
    CustomEventData Purse() const;   // six of them, with which quests and the social network are told
};
using DefaultCoreloopData = CoreloopData;

// The hero at one node of the campaign.
class PlayerProgressionData : public CoreloopData {
public:
    PlayerProgressionData(const Ref<player_data::MainCharacterData>& hero, int nodeId)
        : CoreloopData(hero), nodeId(nodeId) {}
    CustomEventData Common() const;

    int nodeId;

protected:
    CustomEventData CommonAt(const std::string& place, const std::string& placeValue) const;
};

// TODO(reports): the progression's two level-up events; those of a run are in run_events.h
void SendPlayerProgressionFirstTimeClearDungeon(const PlayerProgressionData& data, int failCount);
void SendPlayerProgressionUnlockDungeonNode(const PlayerProgressionData& data);
void SendPlayerProgressionUseHpPotionInDungeonMode(const PlayerProgressionData& data, int currentHp, int maxHp);

}
