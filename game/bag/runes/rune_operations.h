#pragma once
#include "game/bag/runes/rune_utils.h"

namespace player_data {
class MainCharacterData;
}

// What can be done with a stack of runes. Each checks everything first, and raises where the hero lacks something.
namespace items {

struct RuneStacks {
    Ref<Rune> lowerRune, higherRune;
};

class RuneOperation {
public:
    RuneOperation(RuneUtils::Table table, Ref<player_data::MainCharacterData> hero, RuneType type, RuneRarity rarity);

protected:
    Ref<Rune> Find(RuneRarity of) const;
    Ref<Rune> FindOrAdd(RuneRarity of) const;

    RuneUtils::Table table;
    Ref<player_data::MainCharacterData> hero;
    RuneType type;
    RuneRarity rarity;
};

class RuneCombination : public RuneOperation {
public:
    using RuneOperation::RuneOperation;
    RuneStacks Combine(int amount) const;  // makes so many of the next rarity, for soul
};

class RuneDisassembling : public RuneOperation {
public:
    using RuneOperation::RuneOperation;
    RuneStacks Disassemble(int amount) const;  // breaks so many into the rarity below
};

class RuneSelling : public RuneOperation {
public:
    RuneSelling(RuneUtils::Table table, Ref<player_data::MainCharacterData> hero, RuneType type, RuneRarity rarity,
                int count);
    Ref<Rune> Sell() const;  // the stack

private:
    int count;
};

}
