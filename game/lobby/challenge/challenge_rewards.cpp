/*
 * Draws one row from a round's pool by rate and turns it into items. The pool yields just an id,
 * which is looked up in the reward table; the row's type then decides whether equipment, runes or
 * pets are rolled or a plain item is made. Rolled runes are merged by kind before they are
 * returned. The result is empty when the drawn id has no row.
 */
#include "game/lobby/challenge/challenge_rewards.h"
#include "game/analytics/challenge_events.h"
#include "game/bag/runes/rune_utils.h"
#include "game/config/items/pet_tables.h"
#include "game/lobby/challenge/challenge_signals.h"
#include "game/lobby/challenge/challenge_utils.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/gear/pet_generation.h"
#include "game/ui_services/pick_by_rate.h"

namespace live {
using player_data::ItemInfo;
using player_data::ItemList;
using player_data::ItemType;
using Reward = DailyChallengeRewardConfig::Reward;

// ---- What a drawn row becomes

namespace {

// For random rows value is the id to roll from and quantity the number of rolls: a quantity of 3
// gives three separate items, and 0 gives an empty list.
ItemList Rolled(const Reward& reward, Ref<ItemInfo> (*roll)(int)) {
    ItemList items;
    for (int count = 0; count < reward.quantity; ++count) items.push_back(roll(reward.value));
    return items;
}

Ref<ItemInfo> RollEquipment(int randomEquipmentId) {
    auto generator = items::EquipmentTools::GenerateEquipmentLogic(player_data::CurrentHero()->groupId);
    return Make<ItemInfo>(generator->Generate(randomEquipmentId));
}

Ref<ItemInfo> RollRune(int randomRuneId) {
    return Make<ItemInfo>(
        items::RuneUtils::GenerateRandomRune(randomRuneId, config::GetConfig<config::RandomRuneConfig>()));
}

Ref<ItemInfo> RollPet(int randomPetId) {
    constexpr int anyLook = -1;
    auto cards = config::GetConfig<config::RandomPetConfig>();
    return Make<ItemInfo>(items::GeneratePetLogic().Generate(randomPetId, *cards, anyLook));
}

ItemList Drop(const Reward& reward) {
    switch (reward.ItemType()) {
        case ItemType::RandomEquipment: return Rolled(reward, RollEquipment);
        case ItemType::RandomRune: return ValidateRunes(Rolled(reward, RollRune));
        case ItemType::RandomPet: return Rolled(reward, RollPet);
        default: return {Make<ItemInfo>(reward.RewardItem->type, reward.value, reward.quantity)};
    }
}

}

ItemList ValidateRunes(const ItemList& runes) {
    ItemList merged;
    for (auto& item : runes) {
        auto isSame = [&](const Ref<ItemInfo>& other) {
            return other->Rune->type == item->Rune->type && other->Rune->rarity == item->Rune->rarity;
        };
        auto known = std::ranges::find_if(merged, isSame);
        // The first rune of a type and rarity is kept and later ones only add to its quantity, so
        // 1, 2 and 1 of one kind become a single 4. The list holds the caller's own item, whose
        // quantity is therefore raised in place.
        if (known == merged.end()) merged.push_back(item);
        else (*known)->quantity += item->quantity;
    }
    return merged;
}

// ---- The draw

int DailyChallengeRewardGenerator::GenerateRewardId() const {
    return ui_services::Utils::PickByRate(rewardPool.rewardRates, [](auto& entry) { return entry.Rate / 100; }).Id;
}

ItemList DailyChallengeRewardGenerator::Generate() const {
    auto reward = config->FindRewardById(GenerateRewardId());
    return reward ? Drop(*reward) : ItemList();
}

}
