#pragma once
#include "engine/scene/scene.h"
#include "game/bag/runes/rune_utils.h"

// Aids for developers who tune runes.
namespace devtools {
using namespace engine;

// Counts what a roll gives, by the names of types and rarities, and logs both.
class RuneRandomLogicTest {
public:
    RuneRandomLogicTest(items::RuneRandomLogic randomLogic, int sampleCount)
        : randomLogic(std::move(randomLogic)), sampleCount(sampleCount) {}
    void Sample();
    OrderedMap<int> types, rarities;

private:
    items::RuneRandomLogic randomLogic;
    int sampleCount;
};

// Holds a stack's values in a scene.
class RuneTest : public Component {
    RECORD(RuneTest, Component)
    FIELD(items::RuneType, runeType) = items::RuneType::OFFENSE;
    FIELD(items::RuneRarity, runeRarity) = items::RuneRarity::DAMAGED;
    FIELD(int, count) = 0;
};

// Gives the current hero ores: of one type, or of all six for FORGE.
class ForgeTest : public Component {
    RECORD(ForgeTest, Component)
    FIELD(items::RuneType, runeType) = items::RuneType::FORGE;
    FIELD(int, runeAmount) = 1;
    void AddTestRunes() const;
};

}
