// From the start button into the first round.
#include "game/analytics/challenge_events.h"
#include "game/analytics/metric.h"
#include "game/app/feature.h"
#include "game/doors/payment.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/items/equipment/seeded_roll.h"
#include "game/live/war/event_war.h"
#include "game/lobby/challenge/challenge_mode.h"
#include "game/lobby/challenge/challenge_rounds.h"
#include "game/lobby/challenge/challenge_signals.h"
#include "game/lobby/challenge/challenge_utils.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/save_controller.h"
#include "game/records/event_data.h"
#include "game/records/preference_store.h"
#include "game/ui_services/common_popups.h"

namespace live {

// Draws one sample for each round, in the order of the config, so the list is as long as the run.
// Every round needs at least one sample, since the drawn number is used as an index without a
// check.
std::vector<int> DailyChallengeGenerator::Generate(int seed) const {
    const items::SeededRoll roll(seed);
    std::vector<int> sampleIds;
    for (auto& round : config->GetRounds())
        sampleIds.push_back(round.samples[std::size_t(gameRandom.Range(0, int(round.samples.size())))]);
    return sampleIds;
}

namespace {

using player_data::CurrentHero;
using ui_services::Refuse;

// The gate before a run: each refusal shows its own message and ends the command, and nothing is
// recorded or paid before all of them are passed.
class CheckEnterDailyChallengeOfflineCmd : public Command {
    Inject<DailyChallengeConfig::Dungeon> dungeon;
    Inject<EnterDailyChallengeSignal> enter;
    Inject<shop::CheckAndConsumeResourcesToPurchaseSignal> pay;

    void Execute() override {
        if (DailyChallengeUtils::GetConfig()->GetRounds().empty()) return Refuse("COMING_SOON");
        if (!EventWarUtils::IsEventAvailable()) return Refuse("XMAS_LOGIN_TIME_REMAIN_END");
        auto hero = CurrentHero();
        if (DailyChallengeUtils::IsMaxEntryToday(*hero)) return Refuse("DAILY_CHALLENGE_MAX_ENTRY");
        // The callback holds a reference to the command, because the payment may call it after
        // Execute has returned.
        auto start = [self = Ref(this)] { self->Enter(); };
        int cost = 0;
        // A true result means that the entry starts without payment. Otherwise cost has been
        // filled in, and Enter runs only if the payment calls start.
        if (DailyChallengeUtils::GetCurrentEntryCost(*hero, cost)) start();
        else pay->Dispatch(shop::Currency::Crystal, cost, start, shop::Reason::EnterChallenge);
    }

    // Both the free and the paid way end here. The entry is recorded before the run is put
    // together, so it counts even if the player leaves at once.
    void Enter() {
        auto hero = CurrentHero();
        hero->GetDailyChallengeData()->OnEnterChallenge();
        const int seed = gameRandom.Range(INT32_MIN, INT32_MAX);
        const auto rounds = DailyChallengeGenerator(DailyChallengeUtils::GetConfig()).Generate(seed);
        enter->Dispatch({dungeon, DailyChallengeUtils::GenerateCharacter(*hero), rounds});
    }
};

// Builds the mode from what Enter dispatched. The roundIds it passes on are the sample ids that
// the generator drew, one for each round, not ids of rounds.
class EnterDailyChallengeCmd : public Command {
    Inject<EnterDailyChallengeParameters> parameters;
    Inject<dungeon::LoadDungeonSignal> loadDungeon;

    void Execute() override {
        auto mode = Make<dungeon::DailyChallengeModeLogic>(parameters->dungeon, parameters->mainCharacterData,
                                                           parameters->roundIds);
        const auto difficulty = parameters->dungeon->GetDifficulty();
        // Remembers the difficulty of the run that was last started, and asks for a save before
        // loading begins.
        player_data::PreferenceStore::SetInt(player_data::PreferenceStore::DAILY_CHALLENGE_DIFFICULTY, int(difficulty));
        player_data::SaveSoon();
        loadDungeon->Dispatch(mode);
        // Comes after the load has been dispatched, so the report does not hold up the start. The
        // progress it reads already includes what OnEnterChallenge recorded.
        services::Metric::Try([&] {
            auto progress = CurrentHero()->GetDailyChallengeData()->GetProgress(difficulty);
            services::SendEventWarStartChallenge(services::BaseData(), difficulty, progress.battleCount);
        });
    }
};

const app::Feature feature("daily challenge entry", [](Context& context) {
    context.commandBinder->Bind<CheckEnterDailyChallengeOfflineSignal>().To<CheckEnterDailyChallengeOfflineCmd>();
    context.commandBinder->Bind<EnterDailyChallengeSignal>().To<EnterDailyChallengeCmd>();
});

}
}
