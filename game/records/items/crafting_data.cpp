/*
 * Tracks running crafts and hands out repeatable seeds for rolls. A craft is identified by recipe
 * and visual together, from CraftItem until ReceiveItem removes it. The key functions turn what is
 * rolled into a text and a bonus; SeedStream starts a sequence from these and the character's
 * creation time, then advances it on each request.
 */
#include "game/records/items/crafting_data.h"
#include "engine/core/text.h"
#include "game/app/time_utils.h"

namespace items {

static auto FindCraft(const std::vector<CraftItemProgress>& crafts, int recipeId, int visualId) {
    return std::ranges::find_if(crafts,
                                [&](auto& craft) { return craft.recipeId == recipeId && craft.visualId == visualId; });
}

void CraftingData::CraftItem(int recipeId, int visualId, int startTime) {
    if (!IsCrafting(recipeId, visualId))
        items.push_back({.recipeId = recipeId, .visualId = visualId, .startTime = startTime});
}

std::optional<CraftItemProgress> CraftingData::GetCraftItemProgress(int recipeId, int visualId) const {
    auto found = FindCraft(items, recipeId, visualId);
    return found == items.end() ? std::nullopt : std::optional(*found);
}

void CraftingData::ReceiveItem(int recipeId, int visualId) {
    if (auto found = FindCraft(items, recipeId, visualId); found != items.end()) items.erase(found);
}

bool CraftingData::IsClaimedInitRewards(CraftFeature feature) const {
    return std::ranges::count(initRewardsClaimed, feature) > 0;
}

// Seeds wrap around like the 32-bit numbers that saves hold.
static RandomSeedKey SeedKey(const std::string& first, const std::string& second, std::int64_t bonus) {
    // The sum is made in 64 bits and then cut to 32. A type numbered 1 with a rarity numbered 2
    // brings 110 from CraftRandomSeedKey, so the bonus becomes 210.
    return {first + "_" + second, int(bonus + 100)};
}

RandomSeedKey CraftRandomSeedKey(EquipmentType type, Rarity rarity) {
    return SeedKey(ToText(type), ToText(rarity), int(rarity) * 5 + int(type) * 100);
}

RandomSeedKey ReforgeRandomSeedKey(int collectId, RuneType runeType) {
    return SeedKey(ToText(runeType), ToText(collectId), int(runeType) + std::int64_t(collectId) * 50);
}

RandomSeedKey SalvageItemRandomSeedKey(const IItem& item) {
    const auto kind = item.EnhanceItemType();
    return SeedKey(ToText(kind), ToText(item.GetCollectID()), int(kind) * 100 + std::int64_t(item.GetCollectID()) * 10);
}

RandomSeedKey ShopTreasureRandomSeedKey(const std::string& categoryName, int category, int quantity) {
    return SeedKey(categoryName, ToText(quantity), std::int64_t(quantity) * 5 + category * 100);
}

int SeedStream::GetRandomSeed(const RandomSeedKey& key) {
    if (!randomSeeds.Contains(key.key)) Init(key);
    auto& seeds = randomSeeds[key.key];
    // A key that is present but has an empty list is not started again; it gets the clock instead.
    if (seeds.empty()) return app::TimeUtils::CurrentTimeInMilliseconds();
    const int seed = seeds.front();
    // Appending comes before erasing because the new seed builds on the last one. From 1105, 1106
    // the call returns 1105 and leaves 1106, 1107.
    seeds.push_back(WrappedSum(seeds.back(), 1));
    seeds.erase(seeds.begin());
    return seed;
}

void SeedStream::Init(const RandomSeedKey& key) {
    // The creation time must be set before a key is first asked for, since seeds already stored
    // don't follow a later change.
    const int base = WrappedSum(timeCreateCharacter, key.initBonusValue);
    auto& seeds = randomSeeds[key.key];
    seeds.push_back(base);
    seeds.push_back(WrappedSum(base, 1));
}

}
