#pragma once
#include "game/config/dungeon_config.h"
#include "game/config/dungeons/entry_price.h"
#include "game/config/stat_rows.h"
#include "game/records/item_info.h"
#include <map>
#include <unordered_map>

namespace config {

class BloodyTowerConfigConstant : public Object {
    RECORD(BloodyTowerConfigConstant)
    FIELD(double, ruleStarHpThreshold) = 0;
    FIELD(int, highestFloorPlayable) = 0;
    FIELD(bool, enableResurrectionInDungeon) = false;
    FIELD(int, freeEntriesPerDay) = 0;
    FIELD(int, maxDailyEntry) = 0;  // 0: no limit
};

// A floor of the tower, which is also its dungeon of one stage.
class BloodyTowerFloorInfo : public IDungeonInfo {
    RECORD(BloodyTowerFloorInfo, IDungeonInfo)
    FIELD(int, floor) = 0;
    FIELD(int, timeRequire) = 0;
    FIELD(int, staminaRequire) = 0;
    FIELD(int, giftPassFloor) = 0;  // soul that counts as collected when the floor is passed
    FIELD(int, stageId) = 0;
    FIELD(std::string, rewardType);  // of all three stars
    FIELD(int, reward1Star) = 0;
    FIELD(int, reward2Star) = 0;
    FIELD(int, reward3Star) = 0;
    FIELD(int, levelRequire) = 0;

    Ref<player_data::ItemInfo> GetReward1Star() const { return Reward(reward1Star); }
    Ref<player_data::ItemInfo> GetReward2Star() const { return Reward(reward2Star); }
    Ref<player_data::ItemInfo> GetReward3Star() const { return Reward(reward3Star); }
    Ref<player_data::ItemInfo> GetReward() const { return GetReward1Star(); }
    std::vector<Ref<player_data::ItemInfo>> StarRewards() const {
        return {GetReward1Star(), GetReward2Star(), GetReward3Star()};
    }

private:
    Ref<player_data::ItemInfo> Reward(int value) const;
};

// The tower: its rules, floors and stages, and the monsters' strength, which changes with the floor.
class BloodyTowerConfig : public IConfig {
    RECORD(BloodyTowerConfig)
    FIELD(OrderedMap<Ref<BloodyTowerConfigConstant>>, constants);
    FIELD(OrderedMap<EntryPrice>, entries);
    FIELD(OrderedMap<Ref<BloodyTowerFloorInfo>>, floors);
    FIELD(OrderedMap<Ref<Stage>>, stages);

    void OnMapValue(std::string_view content) override;
    std::string_view SheetPrefix() const override { return "monsterFloor"; }

    Ref<BloodyTowerConfigConstant> GetConfigConstant() const { return constants.At("0"); }
    EntryPrice GetEntry(int entryCount) const { return PriceOfEntry(entries, entryCount); }
    bool HasFloor(int floor) const { return byFloor.contains(floor); }
    Ref<BloodyTowerFloorInfo> GetBloodyTowerFloorInfo(int floor) const;  // raises for an unknown one
    Ref<BloodyTowerFloorInfo> FindFloorById(int id) const;
    Ref<Stage> FindStageById(int id) const;
    // Reads the sheet monsterFloorN with the greatest N up to the floor; floors below all of them use monsterFloor1.
    Ref<HeroLevelStats> FindHeroBasicStats(int groupId, int id, int level, int floor) const;

private:
    std::map<int, OrderedMap<Ref<HeroLevelStats>>> monsterFloors;
    std::unordered_map<int, Ref<BloodyTowerFloorInfo>> byFloor;
};

}
