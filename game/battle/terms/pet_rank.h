#pragma once
#include "game/records/items/item_types.h"

namespace battle {

// A pet's rank, from 1, as three tiers of each rarity.
class PetRankConverter {
public:
    explicit PetRankConverter(int rank) : rank(rank) {
        if (rank < 1) engine::Raise(engine::ErrorKind::BadData, "Rank must be >= 1");
    }
    items::Rarity ShowRarity() const { return items::Rarity((rank - 1) / 3); }
    items::EquipmentTier ShowTier() const { return items::EquipmentTier((rank - 1) % 3 + 1); }

private:
    int rank;
};

}
