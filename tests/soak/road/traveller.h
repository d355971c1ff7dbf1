#pragma once
#include "engine/core/callback.h"
#include "game/config/dungeon_config.h"
#include "game/records/raid_data.h"
#include "tests/soak/road/bursts.h"
#include <string>
#include <vector>

// A plain player. He sets out from the main screen and comes back to it.
namespace soak {

void ChooseHero(int group);  // at the title

// In the order of the road, as far as they are laid out.
std::vector<int> PlayableNodes(config::ScenarioDifficulty difficulty = config::ScenarioDifficulty::NORMAL);
std::string NameOf(int nodeId);

struct StageReport {
    double seconds = 0;
    float wounds = 0;  // all the health that he lost, as so many times his whole
};

struct RunReport {
    bool won = false;
    bool outOfTime = false;
    bool hasRisen = false;  // he fell and went on, as the game offers once in a run
    int potions = 0;
    float leastHealth = 1;            // as a share
    std::vector<StageReport> stages;  // that he began
    Bursts::Report bursts;
    double Seconds() const;
    float Wounds() const;
};

void PrintRun(const std::string& place, int level, int attempt, const RunReport& run);

// The run that has begun, to its verdict. `act` plays for a moment each time. A run that stands still fails the soak.
RunReport WatchRun(engine::FunctionRef<void()> act);

bool CanPayToRise();  // with the hero's video points
void RiseAgain();     // from that offer

void WaitForHours(const char* what, engine::FunctionRef<bool()> isBack);  // a day at the most

// Waits for the stamina, lets the hero's own mind fight and drinks below a third of his health. Who is wary drinks
// sooner, and rises again after a fall while his video points last.
RunReport PlayNode(int nodeId, bool isWary = false);
RunReport PlayFloor(int floor, bool isWary = false);                  // of the tower, where nobody rises again
RunReport PlayRaid(online::RaidDifficulty difficulty, bool isAlone);  // or with the companion who is found
// The daily challenge, by the hero of the current one's class; the buffs are left to chance.
RunReport PlayChallenge(config::ScenarioDifficulty difficulty);

}
