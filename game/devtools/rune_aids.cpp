/*
 * Rolls a batch of random runes and logs how types and rarities are spread, and puts chosen runes
 * straight into the hero's inventory.
 */
#include "game/devtools/rune_aids.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/news.h"

namespace devtools {
using namespace items;

static Registered<RuneTest, ForgeTest> registered;

void RuneRandomLogicTest::Sample() {
    // Both counts start empty, so a second call doesn't add to the first.
    types = {};
    rarities = {};
    for (int i = 0; i < sampleCount; ++i) {
        auto rune = randomLogic.Drop();
        ++types[ToText(rune->type)];
        ++rarities[ToText(rune->rarity)];
    }
    Log("Rune type: {}", json::From(types));
    Log("Rune rarity: {}", json::From(rarities));
}

void ForgeTest::AddTestRunes() const {
    std::vector<RuneType> types{runeType};
    // FORGE stands for the whole list; another type gives only itself.
    if (runeType == RuneType::FORGE) types.assign(RuneUtils::ForgeRuneTypes.begin(), RuneUtils::ForgeRuneTypes.end());
    auto inventory = player_data::CurrentHero()->inventoryData;
    for (RuneType type : types) {
        inventory->AddRune(type, RuneRarity::LEGENDARY, runeAmount);
        player_data::NewItems()->Add(type);
    }
}

}
