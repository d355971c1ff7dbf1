/*
 * Plays sixty days of one account, split over several starts of the game, each in its own process.
 * RunDays moves the clock between starts, while Play moves it from day to day and lets every
 * registered habit act. Habits press for rewards through Day::Claim, which names the payment
 * before the press; PaidOnce then ties the reward signal to that name and fails on a repeat.
 * Figures and the file of paid names carry the state from one start to the next.
 */
#include "tests/soak/days.h"
#include "game/app/signals.h"
#include "game/lobby/main_scene_popup.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/popup.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/registry.h"
#include "tests/soak/soak.h"
#include <fstream>
#include <set>

namespace soak {

using player_data::AddRewardParameter;
using runner::Fail;
using Habits = runner::Registry<const DailyHabit*>;
using Checks = runner::Registry<const LastDayCheck*>;

// The registry keeps this pointer, so a habit has to stay where it was built, as a constant at
// namespace scope does.
DailyHabit::DailyHabit(const std::string& name, Act act) : act(act) { Habits::Add(name, this); }
LastDayCheck::LastDayCheck(const std::string& name, Check check) : check(check) { Checks::Add(name, this); }

namespace {

constexpr int allDays = 60;
constexpr int mostDaysOfStart = 4, mostInShort = 16;
constexpr double secondsOfDay = 24 * 3600;

// The loop in RunDays ends by the day that Play counts up in another process, hence the shared
// instance.
struct Figures {
    int day = 0, starts = 0, clocksBack = 0;
    int payments = 0;
};

// ---- What was paid, in a file that outlives each start of the game

class PaidOnce {
public:
    PaidOnce() : path(runner::options.data + "/paid.txt") {
        std::ifstream file(path);
        // Names paid in earlier starts count too, so a second payment after a restart is noticed.
        for (std::string line; std::getline(file, line);) paid.insert(line);
        app::SignalManager::Get<player_data::AddRewardFromItemInfoSignal>()->Add(
            [this](const Ref<AddRewardParameter>& reward) { OnReward(*reward); });
    }
    void Await(const std::string& what) { awaited = what; }
    int Count() const { return int(paid.size()); }

private:
    void OnReward(const AddRewardParameter& reward) {
        using enum player_data::RewardReason;
        constexpr player_data::RewardReason watched[] = {DailyLogin,      DailyLoginBonusReward, ClaimCampaignQuest,
                                                         StarChest,       ClaimAchievement,      ClaimDailyQuest,
                                                         ClaimMasterQuest};
        if (std::ranges::count(watched, reward.rewardReason) == 0) return;
        const bool isLeftOver = awaited.empty() && reward.rewardReason == ClaimDailyQuest;  // which a new day pays
        if (isLeftOver) return;
        if (awaited.empty()) Fail("a reward came unasked: " + ToText(reward.rewardReason));
        // The names have to differ wherever two payments are right: something paid daily needs the
        // day in its name. Two watched rewards from one press fail here as well.
        if (!paid.insert(awaited).second) Fail("it was paid twice: " + awaited);
        // The temporary stream closes at the end of this statement, so the name is in the file
        // before the game goes on.
        std::ofstream(path, std::ios::app) << awaited << '\n';
    }

    std::string path, awaited;
    std::set<std::string> paid;
};

std::unique_ptr<PaidOnce> book;

// ---- The days

void CloseRewards() {
    // Goes through a copy, since hiding a popup may change the list.
    for (auto& popup : std::vector(app::Service::Get<ui_services::PopupManager>()->Shown()))
        if (!Cast<lobby::MainScenePopup>(popup)) popup->Hide();
    runner::Frame();
}

// For a moment, as after an empty battery.
void LetClockStray(Random& random) {
    if (!random.Hit(0.2f)) return;
    const double away = random.Range(-20, 40) * secondsOfDay;
    for (double move : {away, -away}) {
        runner::SetDeviceClock(move);
        runner::Pass(1.5);
    }
}

void LiveThroughDay(Random& random) {
    LetClockStray(random);
    Day day(random);
    for (auto& [name, habit] : Habits::All()) {
        habit->act(day);
        CloseRewards();
    }
    Invariant::CheckAll();
}

void Play(int days, Figures& figures) {
    // Each start gets dice of its own that can be repeated: seed 7 and start 3 give 7003.
    Random random(runner::options.seed * 1000 + figures.starts);
    runner::EnterMainScreen();
    book = std::make_unique<PaidOnce>();
    for (int left = days; left > 0; --left) {
        runner::SetPlace(fmt::format("day {}, start {}", ++figures.day, figures.starts));
        LiveThroughDay(random);
        // The step to the day after the last one is left to RunDays, which may skip days or go
        // back.
        if (left == 1) break;
        runner::MoveClock(secondsOfDay);
        runner::Pass(1.5);
    }
    CheckSave();
    // Assigned, not added: the count already includes what the file held from earlier starts.
    figures.payments = book->Count();
    if (figures.day < allDays) return;
    for (auto& [name, check] : Checks::All()) check->check();
}

// Mostly the next day; sometimes a later one, or one that has been.
double DaysUntilNextStart(Random& random, Figures& figures) {
    // Of 100 draws about 20 skip days, 16 go back (a fifth of the other 80) and 64 give the next
    // day.
    if (random.Hit(0.2f)) return random.Range(2, 7);
    if (random.Hit(0.2f)) return ++figures.clocksBack, -random.Range(1, 4);
    return 1;
}

Result RunDays(double minutes) {
    const int most = minutes < 1 ? mostInShort : mostDaysOfStart;
    auto& figures = runner::Shared<Figures>();
    Random random(runner::options.seed);
    bool held = runner::PrepareAccount("new");
    while (held && figures.day < allDays) {
        ++figures.starts;
        // Never goes past the last day: with 58 days done, a draw of 4 becomes 2.
        const int days = std::min(random.Range(1, most + 1), allDays - figures.day);
        held = runner::PlayInOwnProcess([&] { Play(days, figures); });
        runner::SetClock(DaysUntilNextStart(random, figures) * secondsOfDay);
    }
    return {held, fmt::format("{} days in {} starts, {} with an earlier clock; {} rewards, none of them twice",
                              figures.day, figures.starts, figures.clocksBack, figures.payments)};
}

const Kind days("days", "two months of days; nothing that a day brings is paid twice", RunDays);

}

void Day::Claim(const std::string& what, FunctionRef<void()> press) {
    // The reward has to arrive while press runs, for the name is taken back right after it.
    book->Await(what);
    press();
    book->Await("");
    CloseRewards();
}

}
