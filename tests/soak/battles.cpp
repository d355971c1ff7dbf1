// Whole battles of shipped fighters, each drawn from its seed.
#include "engine/core/random.h"
#include "game/records/character_data.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/roster.h"
#include "tests/soak/bouts/bout.h"
#include "tests/soak/soak.h"

namespace soak {
namespace {

using namespace runner;

// Draws battles from seeds and plays each four times, every pass in a game process of its own. The
// first pass notes a hash for each battle, the second plays them in reverse order and fails on a
// different hash, and the last two, at 20 and 144 pictures a second, only have to get through.
// Matchmaker makes the bouts, Series plays a run of them, and RunBattles collects figures and
// hashes in shared memory.
constexpr int boutsInAMinute = 200;
constexpr int boutsOfABriefRun = 3;
// Sets runs apart: seed 3 starts at 300000, so its battle 7 has seed 300007. Runs overlap once
// they have more than 100000 battles.
constexpr int seedsOfARun = 100'000;

class Matchmaker {
public:
    Bout Draw(int seed) {
        // Seeding anew makes the bout independent of those drawn before, which the backward pass
        // needs. The order of draws below is part of the result: one more draw changes what
        // follows it.
        dice.Seed(seed);
        Bout bout{.plan = {.terrain = "", .isSeen = false, .seed = seed}};
        const int level = AnyOf(AnyOf(monsters).levels);
        bout.plan.hero = DrawHero(level);
        bout.plan.heroX = AnyX();
        // The upper bound is left out, so this draws -2 to 2, and three of the five values give no
        // allies.
        for (int allies = dice.Range(-2, 3); allies > 0; --allies) bout.allies.push_back(AnyX());
        bout.foes = DrawFoes(level);
        if (dice.Hit(0.5f)) bout.thumbs = DrawThumbs();
        return bout;
    }

private:
    template <class T>
    const T& AnyOf(const std::vector<T>& all) {
        return all[dice.Range(0, int(all.size()))];
    }
    float AnyX() { return dice.Range(1.0f, 29.0f); }

    Ref<player_data::MainCharacterData> DrawHero(int level) {
        // Draws until a hero with subId 1 comes up, so the shipped heroes must include one.
        const ShippedFighter* hero = nullptr;
        while (!hero || hero->subId != 1) hero = &AnyOf(heroes);
        std::vector<int> skills = hero->EquippableSkills();
        dice.Shuffle(skills);
        skills.resize(std::min<std::size_t>(skills.size(), 3));
        auto record =
            Battle::NewHero(hero->groupId, std::clamp(level + dice.Range(0, 12), 1, hero->levels.back()), skills);
        if (!hero->weaponPassives.empty() && dice.Hit(0.6f))
            GiveWeaponWithPassive(*record, AnyOf(hero->weaponPassives));
        gameRandom.Seed(dice.Seed());  // pets are rolled with it
        if (dice.Hit(0.3f)) GivePetToTakeAlong(*record, AnyOf(pets));
        return record;
    }

    std::vector<Bout::Foe> DrawFoes(int level) {
        std::vector<Bout::Foe> foes;
        bool hasBoss = false;
        double arrival = 0;
        for (int left = dice.Range(1, 9); left > 0; --left) {
            const ShippedFighter& monster = AnyOf(monsters);
            // A second boss is dropped and not replaced, so there may be fewer foes than drawn.
            // The first monster is always kept, so there is at least one.
            if (monster.isBoss && std::exchange(hasBoss, true)) continue;
            Vector2 place{AnyX(), dice.Range(0.0f, 3.0f)};
            foes.push_back({monster.MonsterIdNear(level), place, arrival});
            // Arrival never falls from one foe to the next, as the referee needs: it stops at the
            // first who isn't due.
            if (dice.Hit(0.3f)) arrival += dice.Range(0.0f, 4.0f);
        }
        return foes;
    }

    std::string DrawThumbs() {
        constexpr std::string_view letters = "<<>>aaaddjj123.";
        std::string thumbs;
        for (int moves = dice.Range(10, 50); moves > 0; --moves) {
            char letter = letters[dice.Range(0, int(letters.size()))];
            // A repeated letter is one long hold, as the referee acts only on a change; four in a
            // row last 0.8 seconds.
            thumbs.append(dice.Hit(0.6f) ? 1 : dice.Range(2, 8), letter);
        }
        return thumbs;
    }

    const std::vector<ShippedFighter> heroes = ShippedHeroes(), monsters = ShippedMonsters(), pets = ShippedPets();
    Random dice{0};
};

// Bouts that follow one another in one start of the game.
struct Series {
    int count;
    double picturesASecond;
    bool backwards = false;

    // The judge runs in the other process, so what it writes must lie in shared memory to be seen
    // by the caller.
    bool Play(FunctionRef<void(int index, const Outcome&)> judge) const {
        return PlayInOwnProcess([&] {
            WaitForTitle();
            for (auto level : {LogLevel::Information, LogLevel::Warning}) LogStream::Enable(level, false);
            Matchmaker matchmaker;
            for (int played = 0; played < count; ++played) {
                int index = backwards ? count - 1 - played : played;
                int seed = int(unsigned(options.seed) * seedsOfARun + unsigned(index));
                SetPlace(fmt::format("battle {} at {} pictures a second", seed, picturesASecond));
                judge(index, soak::Play(matchmaker.Draw(seed), picturesASecond));
            }
        });
    }
};

struct Figures {
    int played = 0, won = 0, repeated = 0, atOtherRates = 0;
    double seconds = 0;
};

Result RunBattles(double minutes) {
    const int count = minutes < 1 ? boutsOfABriefRun : int(minutes * boutsInAMinute);
    auto& figures = Shared<Figures>();
    auto* hashes = static_cast<std::uint64_t*>(SharedMemory(sizeof(std::uint64_t) * count));
    auto note = [&](int index, const Outcome& outcome) {
        // Filed by index and not by order of play, so that the backward pass finds the same
        // battle's hash.
        hashes[index] = outcome.hash;
        ++figures.played;
        figures.won += outcome.won;
        figures.seconds += outcome.seconds;
    };
    auto compare = [&](int index, const Outcome& outcome) {
        if (outcome.hash != hashes[index]) Fail("it went otherwise when it was played again");
        ++figures.repeated;
    };
    // Other frame times give other hashes, so nothing is compared.
    auto tally = [&](int, const Outcome&) { ++figures.atOtherRates; };

    SetPlace("the recorded battle");
    // Played backwards, a battle has other ones behind it, and finds its objects at other addresses.
    bool held = PlayInOwnProcess(PlayRecordedBout) && PlayInOwnProcess(PlayKnownDuels) &&
                Series{count, 60}.Play(note) && Series{count, 60, true}.Play(compare) &&
                Series{count, 20}.Play(tally) && Series{count, 144}.Play(tally);
    return {held,
            fmt::format("{} battles of {:.0f} minutes, {} won, {} repeated exactly, {} at other picture rates",
                        figures.played, figures.seconds / 60, figures.won, figures.repeated, figures.atOtherRates)};
}

const Kind battleSoak("battles", "plays the recorded battle, and 200 seeded ones for each minute, four times each",
                      RunBattles);

}
}
