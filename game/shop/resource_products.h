#pragma once
#include "game/config/shop/shop_products.h"
#include "game/records/reasons.h"

// Crystals, soul, stamina, arena keys, potions and tickets, as the shop names and hands them out.
namespace shop {
using namespace engine;

std::string Title(const config::ShopCrystalProductInfo& product);
std::string Title(const config::ShopSoulProductInfo& product);
std::string Title(const config::ShopStaminaProductInfo& product);
std::string Title(const config::ShopSpecialProductInfo& product);

// Hands the buyer an amount with its bonus, and shows it. The reward's end saves.
void GrantBought(player_data::ItemType type, int amount, int bonus, player_data::RewardReason reason);

}
