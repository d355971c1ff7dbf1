/*
 * Rolls a pet as one chain of draws: rarity, tier, main stats, bonus stats, share stats and last
 * the look. The rarity drawn first picks the table rows of each later step but the tier, so it has
 * to be set before them. Since the draws share one generator, adding, dropping or moving one
 * changes what follows for the same seed. The stat and look tables are only read, and a pool of
 * row pointers is what gets used up while rolling.
 */
#include "game/player_data/gear/pet_generation.h"
#include "engine/core/log.h"
#include "engine/core/lists.h"
#include "engine/core/text.h"
#include "game/ui_services/pick_by_rate.h"
#include "game/ui_services/utils.h"

namespace items {
namespace {
using ui_services::Utils::RandomRange;

// An empty table gives the fallback without a draw, so the steps after it start from the
// generator's unchanged state.
template <class Kind>
Kind DrawKind(const std::vector<config::DropPercentage<Kind>>& table, Kind ifEmpty) {
    if (table.empty()) {
        LogError("Tier drop config count is zero");
        return ifEmpty;
    }
    return ui_services::Utils::PickByRate(table, &config::DropPercentage<Kind>::DropRate).value;
}

// Two rising numbers are a range with both ends included: {1, 3} asks for RandomRange(1, 4), whose
// upper end is left out, and gives 1, 2 or 3. A single number, or a pair such as {2, 2}, gives the
// first number without a draw, and an empty list gives 0.
int DrawCount(const std::vector<int>& quantity) {
    if (quantity.size() == 2 && quantity[0] < quantity[1]) return RandomRange(quantity[0], quantity[1] + 1);
    return quantity.empty() ? 0 : quantity[0];
}

// Needs both ends of the range: at() throws on a shorter list. The value is rounded after the
// draw.
float DrawValue(const std::vector<double>& range) {
    return float(RoundToEven(RandomRange(float(range.at(0)), float(range.at(1))), GeneratePetLogic::Round()));
}

// Erasing the row is what keeps one pet from getting the same row twice. The rest keep their
// order.
template <class T>
T Take(std::vector<T>& pool, int index) {
    T taken = pool[std::size_t(index)];
    pool.erase(pool.begin() + index);
    return taken;
}

// The pool must not be empty, as index 0 would then be out of range. Callers check this first.
template <class T>
T TakeAny(std::vector<T>& pool) {
    return Take(pool, RandomRange(0, int(pool.size())));
}

}

Ref<PetConfigId> GeneratePetLogic::Generate(int randomPetId, const config::RandomPetConfig& cards,
                                            int visualIdPrefer) const {
    auto* card = cards.GetRandomPet(randomPetId);
    if (!card) {
        LogError("Not found random pet: {}", randomPetId);
        return {};
    }
    return Generate(card->GetRarityDropPercentages(), card->GetTierDropPercentages(), card->visualCategory,
                    visualIdPrefer);
}

Ref<PetConfigId> GeneratePetLogic::Generate(const Rarities& rarities, const Tiers& tiers,
                                            const std::string& visualCategory, int visualIdPrefer) const {
    auto pet = GenerateWithoutLook(rarities, tiers);
    pet->visualId = GenerateVisualId(pet->Rarity, visualCategory, visualIdPrefer);
    return pet;
}

// The category is drawn here, between the share stats and the look, so this way can take one draw
// more than the overload that is given a category.
Ref<PetConfigId> GeneratePetLogic::Generate(const Rarities& rarities, const Tiers& tiers, int visualIdPrefer) const {
    auto pet = GenerateWithoutLook(rarities, tiers);
    pet->visualId = GenerateVisualId(pet->Rarity, GetVisualCategoryWithRarity(pet->Rarity), visualIdPrefer);
    return pet;
}

Ref<PetConfigId> GeneratePetLogic::GenerateWithoutLook(const Rarities& rarities, const Tiers& tiers) const {
    auto pet = Make<PetConfigId>();
    pet->Rarity = GenerateRarity(rarities);
    pet->Tier = GenerateTier(tiers);
    pet->mainStat = GenerateMainStat(pet->Rarity, pet->Tier);
    pet->bonusStats = GenerateBonusStats(pet->Rarity);
    pet->shareStats = GenerateShareStats(pet->Rarity);
    return pet;
}

Rarity GeneratePetLogic::GenerateRarity(const Rarities& rarities) { return DrawKind(rarities, Rarity::MAGIC); }

EquipmentTier GeneratePetLogic::GenerateTier(const Tiers& tiers) { return DrawKind(tiers, EquipmentTier::ONE); }

// Nothing is picked here: each row found for the rarity and tier gives one stat, a whole number.
// std::max keeps the bounds from crossing, so {10, 7} is asked for as 10 to 10.
std::vector<PetStat> GeneratePetLogic::GenerateMainStat(Rarity rarity, EquipmentTier tier) const {
    std::vector<PetStat> rolled;
    for (auto* row : stats->FindMainStats(rarity, tier)) {
        const int least = row->value.at(0);
        rolled.push_back({float(RandomRange(least, std::max(least, row->value.at(1)))), row->StatType()});
    }
    return rolled;
}

// The count is a wish that the pool may cut short: a count of 3 with two rows left gives two
// stats, not an error.
std::vector<PetStat> GeneratePetLogic::GenerateBonusStats(Rarity rarity) const {
    const int count = DrawCount(stats->FindBonusStatQuantity(rarity).quantity);
    auto pool = stats->FindBonusStatValues(rarity);
    std::vector<PetStat> rolled;
    while (int(rolled.size()) < count && !pool.empty()) {
        auto* row = TakeAny(pool);
        rolled.push_back({DrawValue(row->value), row->StatType()});
    }
    return rolled;
}

// Fixed rows go first, in table order and without a draw for the choice, and only the places left
// are drawn from the others. With a count of 3 and two fixed rows, both are taken and one more is
// drawn. The count limits the fixed rows too: a count of 1 takes just the first.
std::vector<PetShareStat> GeneratePetLogic::GenerateShareStats(Rarity rarity) const {
    const int count = DrawCount(stats->FindShareStatQuantity(rarity).quantity);
    auto [always, others] = SeparateShareStat(rarity);
    std::vector<PetShareStat> rolled;
    while (int(rolled.size()) < count && !(always.empty() && others.empty())) {
        auto* row = always.empty() ? TakeAny(others) : Take(always, 0);
        rolled.push_back({DrawValue(row->value), row->ShareStatType()});
    }
    return rolled;
}

auto GeneratePetLogic::SeparateShareStat(Rarity rarity) const -> std::pair<ShareRows, ShareRows> {
    ShareRows always, others;
    for (auto* row : stats->FindShareStatValues(rarity))
        (std::ranges::count(stats->GetShareStatAlwaysHas(), row->ShareStatType()) ? always : others).push_back(row);
    return {always, others};
}

std::string GeneratePetLogic::GetVisualCategoryWithRarity(Rarity rarity) const {
    std::vector<std::string> categories;
    for (auto* look : looks->GetPetVisualAvailableInfosForRarity(rarity))
        for (auto& category : look->visualCategory) AddOnce(categories, category);
    return categories.empty() ? "" : TakeAny(categories);
}

// A preferred look counts only if both the rarity and the category offer it, and it then saves the
// draw. Otherwise one is drawn, or 0 is returned when nothing is offered.
int GeneratePetLogic::GenerateVisualId(Rarity rarity, const std::string& visualCategory, int visualIdPrefer) const {
    auto offered = looks->GetPetVisualAvailableInfosForRarity(rarity, visualCategory);
    if (visualIdPrefer > 0 && std::ranges::count(offered, visualIdPrefer, &config::PetVisualAvailableInfo::visualId))
        return visualIdPrefer;
    return offered.empty() ? 0 : TakeAny(offered)->visualId;
}

}
