#pragma once
#include "game/dungeon/stages/dungeon.h"
#include "tests/runner/battle.h"
#include <bit>

namespace online {
class ArenaModeParameter;
}

namespace soak {
using namespace engine;

class Hash {
public:
    void Add(std::uint32_t word) { value = (value ^ word) * 0x100000001b3; }
    void Add(float number) { Add(std::bit_cast<std::uint32_t>(number)); }
    void Add(std::string_view text) {
        for (char letter : text) Add(std::uint32_t(letter));
    }
    std::uint64_t value = 0xcbf29ce484222325;
};

// A whole battle, written down so that it can be played again.
struct Bout {
    struct Foe {
        std::string monsterId;
        Vector2 place;
        double arrival = 0;  // seconds after the beginning, ascending
    };

    runner::BattlePlan plan;    // its monsters are taken from the foes
    std::vector<float> allies;  // where they stand; they are the hero's doubles
    std::vector<Foe> foes;
    // What the player holds, a letter for each fifth of a second: < > the stick, a attack, d dash, j jump, 1 to 4 a
    // skill, . nothing. When it has run out, the hero plays by himself.
    std::string thumbs;
};

struct Outcome {
    std::uint64_t hash = 0;  // of every fighter's place, health and state, and the count of draws, in every picture
    double seconds = 0;
    bool won = false;
};

// Until the hero or all his foes have fallen. Fails the run on not-a-number, on a fighter outside the world, and when
// there is no end to it.
Outcome Play(const Bout& bout, double picturesASecond);

// Plays the bout of tests/soak/bouts/recorded/, and fails the run unless it goes as it once did. It replaces tables
// and templates for the rest of the process.
void PlayRecordedBout();

constexpr double longestDuel = 150;  // seconds

struct DuelEnd {
    dungeon::DungeonResult result;
    double seconds;        // with its opening
    bool stands;           // the player's hero
    std::uint64_t deaths;  // the hash of who fell when, and after how many draws
};

// Each duellist is led by his own mind.
DuelEnd PlayDuel(const Ref<online::ArenaModeParameter>& duel);

// Fails the run, and says what is needed, unless `online::rulesOfFights` is the number of the rules.
void PlayKnownDuels();

}
