#pragma once
#include "game/player_data/goals/achievement_logic.h"
#include "game/records/items/skill_config_id.h"

// What the game tells the achievements of the current hero. Each kind of event has its listener, made where it happens:
//     EquipmentReforgeListener().OnReforge();
// Without a hero in play nobody is told. A report that fails is logged, and the event goes on.
namespace player_data {

class AchievementListener {
protected:
    static void Report(FunctionRef<void(AchievementLogic&)> report);
};

struct EquipmentCraftListener : AchievementListener {
    void OnCraft(ItemType kind, items::Rarity rarity) const;
};
struct EquipmentReforgeListener : AchievementListener {
    void OnReforge() const;
};
struct EquipmentUpgradeToMaxLevelListener : AchievementListener {
    void OnEquipmentUpgradeToMaxLevel(items::Rarity rarity, items::EquipmentType type) const;
};
struct ObtainItemListener : AchievementListener {
    void OnObtain(const ItemInfo& granted) const;
};
struct DungeonWinListener : AchievementListener {
    void OnDungeonWon(int dungeonId) const;  // once the hero has its stars
};
struct RuneUpgradeListener : AchievementListener {
    void OnRuneUpgrade(const items::SkillConfigId& skill, items::SkillRuneType rune, int before, int after) const;
};
struct MasteryUpgradeListener : AchievementListener {
    void OnMasteryUpgrade(int oldTotalLevel, int newTotalLevel) const;
};

// These compare the hero's highest values from before a change with those after it.
struct HeroStatsChangeListener : AchievementListener {
    void OnHighestValueOfHeroStatsChange(const HighestValueData& before, const HighestValueData& after) const;
};
struct SoulChangeListener : AchievementListener {
    void OnHighestValueOfSoulChange(int before, int after) const;
};

}
