#pragma once
#include "game/records/items/item_types.h"
#include <set>

namespace dungeon {
using namespace engine;

// What is known about the current run.
// TODO(dungeon): its statistics and rewards
class DungeonDataManager : public RegionObject {
public:
    float GetMaxHp() const { return maxHp; }  // the hero's
    void SetMaxHp(float value) { maxHp = value; }

    bool IsUsedBoostItem(items::BoostItemType type) const { return usedBoostItems.contains(type); }
    void SetUseBoostItem(items::BoostItemType type, bool used) {
        if (used) usedBoostItems.insert(type);
        else usedBoostItems.erase(type);
    }

    void AddBonusExpGained(float share) { bonusExpGained += share; }
    void AddBonusSoulGained(float share) { bonusSoulGained += share; }
    void SetDoubleExp() {
        isDoubleExp = true;
        bonusExpGained += 1;
    }

    void UseHpPotion() { ++hpPotionsUsed; }
    int GetNumOfHpPotionUsed() const { return hpPotionsUsed; }
    void DungeonSkillUsed() { skillUsed = true; }
    bool CheckDungeonSkillUsed() const { return skillUsed; }
    void SetCurrentStage(int stageOrder) { curStage = stageOrder; }
    int GetCurrentStage() const { return curStage; }
    void SetCurrentWave(int wave) { curWave = wave; }
    int GetCurrentWave() const { return curWave; }

private:
    float bonusExpGained = 0, bonusSoulGained = 0;
    bool isDoubleExp = false, skillUsed = false;
    int hpPotionsUsed = 0, curStage = 0, curWave = 0;
    float maxHp = 0;
    std::set<items::BoostItemType> usedBoostItems;
};

}
