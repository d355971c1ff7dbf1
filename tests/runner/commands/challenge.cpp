// Enters chosen rounds of the daily challenge, and checks what is kept of a run.
#include "game/app/signals.h"
#include "game/lobby/challenge/challenge_signals.h"
#include "game/lobby/challenge/challenge_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/event_data.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/run.h"
#include <fmt/format.h>

namespace runner {
namespace {

using engine::Ref;
using live::DailyChallengeUtils;
using player_data::CurrentHero;
using player_data::UserDataUtils;

config::ScenarioDifficulty Difficulty(const std::string& name) {
    return engine::ToEnum<config::ScenarioDifficulty>(name);
}

// The account's own hero is used if he is of the wanted group. Otherwise one is created for the
// occasion, and the current hero stays who he is. Either way the challenge gets what
// GenerateCharacter makes of him, not the hero himself.
Ref<player_data::MainCharacterData> Fighter(int groupId) {
    auto hero = CurrentHero();
    if (hero->groupId != groupId)
        hero = UserDataUtils::CreateCharacter(groupId, 1, player_data::CharacterCreationContext::Demo);
    return DailyChallengeUtils::GenerateCharacter(*hero);
}

const ScriptCommand enter("challenge GROUP DIFFICULTY SAMPLE ...",
                          "with a hero of that class; a round for each sample, 302 being the third's second way",
                          [](const Words& words) {
                              std::vector<int> samples;
                              // The samples start at the third word, after group and difficulty.
                              // The words "2 NAME 101 302" give the samples 101 and 302, and so
                              // two rounds in that order.
                              for (std::size_t word = 2; words.Has(word); ++word) samples.push_back(words.Whole(word));
                              auto dungeon =
                                  DailyChallengeUtils::GetConfig()->GetDungeonByDifficulty(Difficulty(words[1]));
                              app::SignalManager::Get<live::EnterDailyChallengeSignal>()->Dispatch(
                                  {dungeon, Fighter(words.Whole(0)), samples});
                              // Entering starts a load; waiting for its end lets the next command
                              // find the battle in place.
                              WaitUntilLoaded();
                          });

const ScriptCommand stands("challenge_stands DIFFICULTY RUNS ROUND", "so often played, and that far at best",
                           [](const Words& words) {
                               auto data = CurrentHero()->GetDailyChallengeData();
                               auto& progress = data->GetProgress(Difficulty(words[0]));
                               // The round comes from the best record, while the count covers the
                               // runs played. Both must match exactly: with RUNS 3, a fourth run
                               // fails the check even if the round is right.
                               const int round = progress.highestRecord.round;
                               if (progress.battleCount != words.Whole(1) || round != words.Whole(2))
                                   Fail(fmt::format("{} runs, round {}", progress.battleCount, round));
                           });

}
}
