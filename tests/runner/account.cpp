/*
 * Makes the accounts with which a run can begin. Steps enter themselves in a registry as they are
 * constructed, and PrepareAccount starts the game in its own process, validates the account and
 * runs them over it by stage.
 */
#include "tests/runner/account.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/records/user_data.h"
#include "game/player_data/validation.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/registry.h"
#include <filesystem>

namespace runner {

using Steps = Registry<const AccountStep*>;

std::span<const AccountPlan> AccountPlans() {
    static const AccountPlan plans[] = {{"new", 1}, {"level10", 10}, {"level30", 30}, {"top", AccountPlan::topLevel}};
    return plans;
}

// The reference stays valid, because the plans are static.
const AccountPlan& AccountNamed(const std::string& name) {
    auto plan = std::ranges::find(AccountPlans(), name, &AccountPlan::name);
    if (plan == AccountPlans().end()) Fail("there is no account \"" + name + "\"");
    return *plan;
}

AccountStep::AccountStep(const std::string& name, Stage stage, Action action) : stage(stage), action(action) {
    // Only the pointer is kept, so a step has to live as long as the registry is used, as the
    // namespace constants do.
    Steps::Add(name, this);
}

void AccountStep::RunAll(const AccountPlan& plan) {
    // The stages are the outer loop, so every Level step is done before a later step asks for the
    // hero's level.
    for (auto stage : {Level, Progress, Belongings, Loadout})
        for (auto& [name, step] : Steps::All()) {
            if (step->stage != stage) continue;
            step->action(plan);
            Frame();
        }
}

bool PrepareAccount(const std::string& name) {
    if (!options.keepData) std::filesystem::remove_all(options.data);
    // Looked up before the game starts, since the game may write a save of its own.
    const bool wouldReplace = options.keepData && std::filesystem::exists(options.data + "/data");
    return PlayInOwnProcess([&] {
        auto& plan = AccountNamed(name);
        if (wouldReplace) Fail("a prepared account would replace the save in " + options.data);
        WaitForTitle();
        app::SignalManager::Get<player_data::ValidateUserDataSignal>()->Dispatch(
            app::Service::Get<player_data::UserData>());
        AccountStep::RunAll(plan);
    });
}

}
