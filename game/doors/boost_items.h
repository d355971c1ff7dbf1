#pragma once
#include "game/battle/terms/battle_mode.h"
#include "game/records/character_data.h"
#include "game/records/items/item_types.h"
#include "game/records/scenario_difficulty.h"

// The switches that say which potions and tickets the player takes into a battle. They are kept on the device.
namespace dungeon {

bool AllowsPotions(battle::BattleMode battleMode);
bool RaidAllowsPotions(config::ScenarioDifficulty difficulty);
bool IsUsedBoostItem(items::BoostItemType type, battle::BattleMode battleMode);  // with the mode's own rules
void SetUseBoostItem(items::BoostItemType type, bool isUse);
bool CanGainExp(const player_data::MainCharacterData& hero);   // not at the top level, where no ticket for it is spent
std::string GetKeyPrefOfBoostItem(items::BoostItemType type);  // empty for what is none of the four

}
