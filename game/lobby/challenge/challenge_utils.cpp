/*
 * Answers the challenge's questions from its config tables, a remote setting and the hero's entry
 * count, without keeping state of its own. The count of entries made drives both the daily limit
 * and the price of the next entry. During a run, a stage's order is turned into the round whose
 * settings apply, and at the end the run's figures are gathered into one result.
 */
#include "game/lobby/challenge/challenge_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/config/remote/remote_settings.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/player_data/current_hero.h"
#include "game/records/event_data.h"

namespace live {

std::string SecondsLeftText(float seconds) {
    // Whole seconds are cut, not rounded: 3.7 reads 3, and 0.42 reads 0.4.
    return seconds < 1 ? fmt::format("{:.1f}", seconds) : std::to_string(int(seconds));
}

// ---- The tables

Ref<DailyChallengeConfig> DailyChallengeUtils::GetConfig() { return config::GetConfig<DailyChallengeConfig>(); }

Ref<config::DailyChallengeMonsterConfig> DailyChallengeUtils::GetMonsterConfig() {
    return config::GetConfig<config::DailyChallengeMonsterConfig>();
}

Ref<DailyChallengeRewardConfig> DailyChallengeUtils::GetRewardConfig() {
    return config::GetConfig<DailyChallengeRewardConfig>();
}

ScenarioDifficulty DailyChallengeUtils::GetHighestDifficulty() {
    return GetConfig()->GetConfigConstants().GetHighestDifficulty();
}

// ---- Entries

int DailyChallengeUtils::GetMaxEntryPerDay() { return config::FirebaseRemoteConfigUtils::GetInt("dc_max_entry"); }
int DailyChallengeUtils::GetFreeEntriesPerDay() { return GetConfig()->GetConfigConstants().freeEntriesPerDay; }
int DailyChallengeUtils::GetConfigEntryCost(int entry) { return GetConfig()->GetEntry(entry).cost; }

bool DailyChallengeUtils::IsMaxEntryToday(Hero& hero) {
    // The limit itself is tested first, since with 0, which means none, the comparison alone would
    // be true from the start.
    return GetMaxEntryPerDay() > 0 && hero.GetDailyChallengeData()->entryCount >= GetMaxEntryPerDay();
}

bool DailyChallengeUtils::GetCurrentEntryCost(Hero& hero, int& cost) {
    const int entries = hero.GetDailyChallengeData()->entryCount;
    const bool isFree = entries < GetFreeEntriesPerDay();
    // The price is that of the entry about to be made: with 2 free and 2 made, the third is looked
    // up.
    cost = isFree ? 0 : GetConfigEntryCost(entries + 1);
    return isFree;
}

// ---- Runs

const DailyChallengeConfig::Round* DailyChallengeUtils::GetRoundByStageOrder(int stageOrder) {
    const auto rounds = GetConfig()->GetRounds();
    if (rounds.empty()) return nullptr;
    // Stages past the last round reuse it: with 5 rounds, stage 7 gives min(7, 5) - 1 = 4. Orders
    // must start at 1; a 0 would give -1, which at() refuses with an exception.
    const int index = std::min(stageOrder, int(rounds.size())) - 1;
    // Found again by id, because the local list ends with this call and a pointer into it must not
    // be returned.
    return GetConfig()->FindRoundById(rounds.at(std::size_t(index)).id);
}

float DailyChallengeUtils::SecondsAfter(int stageOrder) {
    auto* round = GetRoundByStageOrder(stageOrder);
    return round ? round->delayChangeRound : DEFAULT_STAGE_ACTIVATION_DURATION;
}

const DailyChallengeConfig::Buff* DailyChallengeUtils::GetBuff(int id) { return GetConfig()->FindBuffById(id); }

const DailyChallengeRewardConfig::Pool* DailyChallengeUtils::GetRewardPool(ScenarioDifficulty difficulty,
                                                                           int stageOrder) {
    return GetRewardConfig()->FindRewardPoolByRoundOrder(difficulty, stageOrder);
}

Ref<ChallengeEndParameters> DailyChallengeUtils::GenerateEndParameter(ScenarioDifficulty difficulty, bool isWin) {
    auto run = dungeon::RunData();
    auto end = Make<ChallengeEndParameters>();
    end->name = run->GetDisplayName();
    // Read at the time of the call, so the result must be built before the run's exp is added if
    // this is to hold the earlier value.
    end->expBefore = player_data::CurrentHero()->GetExp();
    end->dungeonId = run->GetNode();
    end->damageTaken = run->GetDamageTaken();
    end->battleTime = run->GetTimePlayed();
    end->rewards = run->GetRewards();
    end->whyNoRewards = "DAILY_CHALLENGE_NO_ROUND_WON";
    end->RoundOrder = run->GetCurrentStage();
    end->EnemiesKilled = run->GetDungeonMonsterKilledManager()->GetListMonsterKilledExcludeSpawner();
    end->IsWin = isWin;
    end->Difficulty = difficulty;
    return end;
}

}
