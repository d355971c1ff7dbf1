#pragma once
#include "game/config/items/pet_tables.h"
#include "game/records/items/pet.h"

namespace items {

// Rolls new pets with the game's generator, which it doesn't seed. The caller stores them.
//     auto pet = GeneratePetLogic().Generate(randomPetId, *GetConfig<RandomPetConfig>(), -1);
class GeneratePetLogic {
public:
    using Rarities = std::vector<config::RarityDropPercentage>;
    using Tiers = std::vector<config::TierDropPercentage>;
    using ShareRows = std::vector<const config::PetGenerationConfig::ShareStatValue*>;

    explicit GeneratePetLogic(Ref<config::PetGenerationConfig> stats = config::GetConfig<config::PetGenerationConfig>(),
                              Ref<config::PetVisualConfig> looks = config::GetConfig<config::PetVisualConfig>())
        : stats(std::move(stats)), looks(std::move(looks)) {}

    // The preferred look is taken where the rolled rarity offers it; -1 prefers none.
    // An unknown id is logged and gives none.
    Ref<PetConfigId> Generate(int randomPetId, const config::RandomPetConfig& cards, int visualIdPrefer) const;
    Ref<PetConfigId> Generate(const Rarities& rarities, const Tiers& tiers, const std::string& visualCategory,
                              int visualIdPrefer) const;
    // Rolls among the looks of all categories.
    Ref<PetConfigId> Generate(const Rarities& rarities, const Tiers& tiers, int visualIdPrefer) const;

    // The steps, in the order of their draws
    static Rarity GenerateRarity(const Rarities& rarities);
    static EquipmentTier GenerateTier(const Tiers& tiers);
    std::vector<PetStat> GenerateMainStat(Rarity rarity, EquipmentTier tier) const;
    std::vector<PetStat> GenerateBonusStats(Rarity rarity) const;
    std::vector<PetShareStat> GenerateShareStats(Rarity rarity) const;
    std::string GetVisualCategoryWithRarity(Rarity rarity) const;
    int GenerateVisualId(Rarity rarity, const std::string& visualCategory, int visualIdPrefer) const;

    std::pair<ShareRows, ShareRows> SeparateShareStat(Rarity rarity) const;  // what every pet has, and the rest
    static int Round() { return 3; }                                         // decimals of what is rolled

private:
    Ref<PetConfigId> GenerateWithoutLook(const Rarities& rarities, const Tiers& tiers) const;

    Ref<config::PetGenerationConfig> stats;
    Ref<config::PetVisualConfig> looks;
};

}
