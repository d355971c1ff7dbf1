// Duels between equals of all classes, each led by his own mind.
#include "game/app/signals.h"
#include "game/dungeon/dungeon_service.h"
#include "game/dungeon/dungeon_signals.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/stages/dungeon.h"
#include "game/online/arena/arena_state.h"
#include "game/online/duel/duel_mode.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "tests/runner/account.h"
#include "tests/runner/battle.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/run.h"
#include "tests/soak/soak.h"
#include <cmath>
#include <fmt/format.h>

namespace soak {
namespace {

using namespace runner;
using dungeon::DungeonResult;
using dungeon::DungeonService;
using engine::Make, engine::Ref;
using player_data::UserDataUtils;

constexpr int heroes = 4;
constexpr int starsOfChampion = 150;
constexpr double longestDuel = 150;
constexpr double mostWon = 0.65;  // by one class over another

struct Figures {
    std::array<std::array<double, heroes>, heroes>
        won{};  // duels, by the row's class over the column's; a draw is half
    int duels = 0;
    double seconds = 0;
};

Ref<player_data::MainCharacterData> Duellist(int group) {
    auto hero = UserDataUtils::CreateCharacter(group, 1, player_data::CharacterCreationContext::Demo);
    hero->displayName = "Wanderer";
    items::SkillDataUtils::AutoGenerateActiveSkillEquippedWithCurrentLevel(*hero, items::SkillPreset::PVP);
    return hero;
}

// What the first of the two has won.
double Duel(int left, int right, Figures& figures) {
    const auto rank = online::StarRank::ParseFromRawStars(starsOfChampion);
    auto pair = Make<online::ArenaModeParameter>(Duellist(left), Duellist(right), rank.tier, rank.division, 0,
                                                 "Bot_Wanderer_1");
    app::SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<online::ArenaModeLogic>(pair));
    WaitUntilLoaded();
    DungeonService::Signals()->Get<dungeon::SetEnableAISignal>()->Dispatch(true);
    auto stages = DungeonService::GetEntry<dungeon::Dungeon>(dungeon::DungeonBlackBoardName::DUNGEON_MONITOR);
    const double begin = SecondsPlayed();
    const bool isDecided = WaitUntil([&] { return stages->Result() != DungeonResult::Undefined; }, longestDuel);
    if (!isDecided) Fail("it doesn't end: " + Snapshot());
    figures.seconds += SecondsPlayed() - begin;
    ++figures.duels;
    const bool won = stages->Result() == DungeonResult::Completed;
    const bool isLate = !won && Battle::HealthOf(DungeonService::MainCharacter()) > 0;
    LeaveDungeon();
    WaitUntilLeft();
    return won ? 1 : isLate ? 0.5 : 0;
}

void CheckFairness(double won, int duels) {
    const double luck = 1 / std::sqrt(duels);  // two standard deviations
    if (std::abs(won - 0.5) > mostWon - 0.5 + luck) Fail("one class beats the other too often");
}

void MeetAll(int duelsOfAPair, Figures& figures) {
    EnterMainScreen();
    for (int one = 1; one <= heroes; ++one)
        for (int other = one + 1; other <= heroes; ++other) {
            double& won = figures.won[one - 1][other - 1];
            for (int duel = 0; duel < duelsOfAPair; ++duel) {
                SetPlace(fmt::format("duel {} of {} and {}", duel + 1, one, other));
                won += duel % 2 == 0 ? Duel(one, other, figures) : 1 - Duel(other, one, figures);
            }
            won /= duelsOfAPair;
            fmt::print("hero {} against hero {}: {:3.0f} %\n", one, other, 100 * won);
            std::fflush(stdout);
            CheckFairness(won, duelsOfAPair);
        }
}

Result RunDuels(double minutes) {
    const int duelsOfAPair = minutes < 1 ? 1 : int(minutes * 10);
    auto& figures = Shared<Figures>();
    const bool played = PrepareAccount("level30") && PlayInOwnProcess([&] { MeetAll(duelsOfAPair, figures); });
    const double seconds = figures.seconds / std::max(1, figures.duels);
    return {played, fmt::format("{} duels, {:.0f} s each", figures.duels, seconds)};
}

const Kind duels("duels", "ten duels between equals for each pair of classes and minute, led by their minds", RunDuels);

}
}
