#pragma once
#include "game/analytics/base_data.h"

namespace items {
enum class EquipmentType : int;
}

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

    // What he wears of a kind: "none" and -1 while the place is empty or can't be read.
    std::string Rarity(items::EquipmentType type) const;
    int Tier(items::EquipmentType type) const;
    int EnhanceLevel(items::EquipmentType type) const;
    int CurrentVideoPoint() const;

    int nodeId;

protected:
    CustomEventData CommonAt(const std::string& place, const std::string& placeValue) const;
};

// At one of several levels that were gained at once.
class LevelUpPlayerProgressionData : public PlayerProgressionData {
public:
    LevelUpPlayerProgressionData(int level, const PlayerProgressionData& data)
        : PlayerProgressionData(data), level(level) {}
    std::string Level() const override { return services::Level{level}.Value(); }

private:
    int level;
};

}
