// Duels between equals of all classes, each led by his own mind, at several levels and with all kinds of skills.
#include "game/online/arena/arena_state.h"
#include "game/online/duel/duel_mode.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/skill_data_utils.h"
#include "tests/runner/account.h"
#include "tests/runner/battle.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/run.h"
#include "tests/soak/bouts/bout.h"
#include "tests/soak/road/raised_hero.h"
#include "tests/soak/soak.h"
#include <cmath>
#include <filesystem>
#include <fmt/format.h>
#include <span>

namespace soak {
namespace {

using namespace runner;
using dungeon::DungeonResult;
using engine::Make, engine::Ref;
using player_data::CurrentHero;

// Groups count from 1 to this number, while the tables of wins are indexed from 0.
constexpr int heroes = 4;
constexpr int levels[] = {20, 35, 50, 65, 80};
constexpr int starsOfChampion = 150;
constexpr double mostWon = 0.65;  // by one class over another

using Hero = Ref<player_data::MainCharacterData>;
using Loadouts = std::vector<Hero>;  // one class with different gear and skills

using Wins = std::array<std::array<double, heroes>, heroes>;  // by the row's class over the column's; a draw is half

// Lies in shared memory and is filled by the processes that play the duels, so it must hold plain
// values only, without pointers or containers that allocate. The shortest duel starts at the upper
// limit so that the first real one replaces it.
struct Figures {
    std::array<Wins, std::size(levels)> won{};
    int duels = 0;
    double seconds = 0, shortest = longestDuel;
};

// Takes the usual skills, or others at random, and spends his points.
Hero Learn(bool chooses) {
    using Rules = items::SkillDataUtils;
    auto hero = CurrentHero();
    if (chooses) {
        auto skills = Rules::GetListActiveSkillAvailableWithLevel(*hero);
        gameRandom.Shuffle(skills);
        auto loadout = Rules::GetSkillEquippedData(*hero, items::SkillPreset::PVE);
        loadout->ResetListSkillEquipped();
        // Ordinary skills go first and stop at three, then ultimates fill up to four in all. With
        // three ordinary ones equipped a single ultimate fits; with only two known, two ultimates
        // would. The present size serves as the next slot, so the list has to be emptied before.
        for (bool ultimate : {false, true})
            for (int skill : skills)
                if (items::IsUltimateSkill(skill) == ultimate &&
                    loadout->listActiveSkillEquipped.size() < (ultimate ? 4 : 3))
                    loadout->EquipSkill(skill, int(loadout->listActiveSkillEquipped.size()));
    }
    SpendSkillPoints();
    // A copy, because the current hero is raised again for the next loadout.
    return DeepCopy(hero);
}

// Without this, each copy would hold the gear of all before it, too.
void EmptyBag(const player_data::MainCharacterData& hero) {
    for (auto& piece : hero.inventoryData->GetAllEquipmentCollectDatas())
        if (!items::EquipmentTools::IsEquippedEquipment(hero, piece->collectID))
            hero.inventoryData->RemoveEquipment(piece);
}

// Makes one hero for each duel of a pair. The first half keeps the usual skills and the rest
// choose at random: of ten, numbers 0 to 4 are usual and 5 to 9 random, while a single one
// chooses, as 0 >= 1 / 2 holds in whole numbers. The bag is emptied after the raising, which
// brings the gear, and before the copy is taken.
Loadouts Raise(int group, int level, int count) {
    Loadouts loadouts;
    for (int one = 0; one < count; ++one) {
        RaiseHero(group, level);
        EmptyBag(*CurrentHero());
        loadouts.push_back(Learn(one >= count / 2));
    }
    return loadouts;
}

// What the first of the two has won.
double Duel(const Hero& left, const Hero& right, Figures& figures) {
    const auto rank = online::StarRank::ParseFromRawStars(starsOfChampion);
    auto pair = Make<online::ArenaModeParameter>(left, right, rank.tier, rank.division, 0, "Bot_Wanderer_1");
    const DuelEnd end = PlayDuel(pair);
    figures.seconds += end.seconds;
    figures.shortest = std::min(figures.shortest, end.seconds);
    ++figures.duels;
    // Anything but a completed duel counts as half a win if it ended with "stands" set, and
    // otherwise as none.
    return end.result == DungeonResult::Completed ? 1 : end.stands ? 0.5 : 0;
}

// Raises all classes first, then lets each pair meet with loadouts of the same number, so usual
// skills meet usual ones and random meet random. Only the cells with one < other are filled, and
// AreFair reads no others.
void MeetAll(int level, int duelsOfAPair, Wins& won, Figures& figures) {
    std::array<Loadouts, heroes> equals;
    for (int group = 1; group <= heroes; ++group) equals[group - 1] = Raise(group, level, duelsOfAPair);
    EnterMainScreen();
    for (int one = 0; one < heroes; ++one)
        for (int other = one + 1; other < heroes; ++other)
            for (int duel = 0; duel < duelsOfAPair; ++duel) {
                SetPlace(fmt::format("duel {} of {} and {} at level {}", duel + 1, one + 1, other + 1, level));
                auto &left = equals[one][duel], &right = equals[other][duel];
                // The sides change with every duel, so that an advantage of the left place evens
                // out. In the odd ones the other class stands left, and its score is turned round:
                // if it wins with 1, this class gets 0, and a draw stays 0.5.
                won[one][other] += duel % 2 == 0 ? Duel(left, right, figures) : 1 - Duel(right, left, figures);
            }
}

bool AreFair(std::span<const Wins> wonAtLevels, int duelsAtALevel) {
    // The share of n even duels strays by 0.5 / sqrt(n), and twice that is 1 / sqrt(n). With 20
    // duels at each of 5 levels this is 0.1, so shares from 0.25 to 0.75 pass. A single duel gives
    // 1, so a sample can't fail here.
    const double luck = 1 / std::sqrt(duelsAtALevel * wonAtLevels.size());  // two standard deviations
    bool fair = true;
    for (int one = 0; one < heroes; ++one)
        for (int other = one + 1; other < heroes; ++other) {
            double share = 0;
            std::string byLevel;
            for (auto& won : wonAtLevels) {
                const double here = won[one][other] / duelsAtALevel;
                share += here / double(wonAtLevels.size());
                byLevel += fmt::format("{:4.0f}", 100 * here);
            }
            fmt::print("hero {} against hero {}: {:3.0f} %, by level{}\n", one + 1, other + 1, 100 * share, byLevel);
            // Doesn't stop at the first unfair pair, so that the figures of all pairs are printed.
            fair &= std::abs(share - 0.5) <= mostWon - 0.5 + luck;
        }
    return fair;
}

// Two duels a minute for each pair at each of five levels make the ten that the description
// promises. Below one minute, each pair meets once at the lowest level.
Result RunDuels(double minutes) {
    const bool isSample = minutes < 1;
    const int duelsAtALevel = isSample ? 1 : int(minutes * 2);
    const std::size_t levelsMet = isSample ? 1 : std::size(levels);
    auto& figures = Shared<Figures>();
    for (std::size_t i = 0; i < levelsMet; ++i) {
        // Each level starts without the data that the one before has left on disk, and in a
        // process of its own. Only what is written to the shared figures comes back from there.
        std::filesystem::remove_all(options.data);
        if (!PlayInOwnProcess([&] { MeetAll(levels[i], duelsAtALevel, figures.won[i], figures); }))
            return {false, "a duel"};
    }
    const bool fair = AreFair(std::span(figures.won).first(levelsMet), duelsAtALevel);
    return {fair, fmt::format("{} duels, {:.0f} s each, the shortest {:.0f}{}", figures.duels,
                              figures.seconds / figures.duels, figures.shortest,
                              fair ? "" : "; one class beats another too often")};
}

const Kind duels("duels", "ten duels between equals for each pair of classes and minute, led by their minds", RunDuels);

}
}
