#pragma once
#include "game/config/dungeons/challenge_config.h"
#include "game/dungeon/results/run_results.h"

namespace player_data {
class MainCharacterData;
}

namespace live {
using namespace engine;
using config::DailyChallengeConfig;
using config::DailyChallengeRewardConfig;
using config::ScenarioDifficulty;

// The result of one run.
class ChallengeEndParameters : public dungeon::DungeonWinParameter {
public:
    bool IsWin = true;
    int RoundOrder = 0;  // the one reached
    int EnemiesKilled = 0;
    ScenarioDifficulty Difficulty = ScenarioDifficulty::NORMAL;
};

// The text of a countdown: whole seconds, then tenths of the last one.
std::string SecondsLeftText(float seconds);

// The rules of the daily challenge, by its tables.
struct DailyChallengeUtils {
    using Hero = player_data::MainCharacterData;
    using Round = DailyChallengeConfig::Round;
    static constexpr float DEFAULT_STAGE_ACTIVATION_DURATION = 5;            // where no round says how long
    static constexpr float DEFAULT_LEVEL_UP_STAGE_ACTIVATION_DURATION = 15;  // for a choice of buffs

    static Ref<DailyChallengeConfig> GetConfig();
    static Ref<config::DailyChallengeMonsterConfig> GetMonsterConfig();
    static Ref<DailyChallengeRewardConfig> GetRewardConfig();
    static ScenarioDifficulty GetHighestDifficulty();

    // ---- The day's entries
    static int GetMaxEntryPerDay();  // 0: no limit
    static int GetFreeEntriesPerDay();
    static int GetConfigEntryCost(int entry);
    static bool IsMaxEntryToday(Hero& hero);
    static bool GetCurrentEntryCost(Hero& hero, int& cost);  // true while it is a free one

    // ---- The hero who fights: the same preset for all of his class, with his own name, looks and skills
    static Ref<Hero> GenerateCharacter(const Hero& hero);
    static Ref<Hero> GetCharacterPreset(const Hero& hero);

    // ---- In a run. Stages count from 1, and those after the last round are played like it.
    static const Round* GetRoundByStageOrder(int stageOrder);  // or none
    static float SecondsAfter(int stageOrder);                 // until the next round begins
    static const DailyChallengeConfig::Buff* GetBuff(int id);  // or none
    static const DailyChallengeRewardConfig::Pool* GetRewardPool(ScenarioDifficulty difficulty, int stageOrder);
    static Ref<ChallengeEndParameters> GenerateEndParameter(ScenarioDifficulty difficulty, bool isWin);
};

}
