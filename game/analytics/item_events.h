#pragma once
#include "game/analytics/coreloop_data.h"
#include "game/analytics/metric.h"

// What players do with their equipment and pets. Levels are those before the enhancement.
namespace services {

void SendCoreloopUpgradeItem(const CoreloopData& data, const std::string& itemType, const std::string& rarity,
                             int currentEnhanceLevel, int visualId);
void SendCoreLoopUpgradePet(const CoreloopData& data, const std::string& petName, const std::string& petRarity,
                            int currentEnhanceLevel);
void SendCoreloopSellItem(const CoreloopData& data, const std::string& itemType, const std::string& rarity);
void SendCoreLoopSellPet(const CoreloopData& data, const std::string& petName, const std::string& petRarity);
void SendCoreloopExpandInventoryCapacity(const CoreloopData& data, int quantity, float cost,
                                         const std::string& currency);

// An ore rune rolled a copy of an item; the player took it, or kept what he had.
void SendCoreLoopReforgeBegin(const CoreloopData& data, const std::string& oreRuneName, const std::string& itemType,
                              const std::string& itemRarity);
void SendCoreLoopReforgeEnd(const CoreloopData& data, const std::string& oreRuneName, const std::string& itemType,
                            const std::string& itemRarity, const std::string& action);
void SendCoreLoopCraft(const CoreloopData& data, const std::string& itemType, const std::string& itemRarity);
void SendCoreLoopSalvage(const CoreloopData& data, int quantity);

}
