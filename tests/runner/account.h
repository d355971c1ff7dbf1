#pragma once
#include <span>
#include <string>

namespace runner {

// An account with which a run can begin: "new", "level10", "level30", "top".
struct AccountPlan {
    std::string name;
    int level;  // of the hero; topLevel: the highest there is

    static constexpr int topLevel = 1'000'000;
    bool IsNew() const { return level == 1; }
    bool IsTop() const { return level == topLevel; }
};
std::span<const AccountPlan> AccountPlans();
const AccountPlan& AccountNamed(const std::string& name);  // fails if there is none

// Gives an account one side of what a player of its level would have, by the game's own signals and commands. Steps run
// at the title, on a validated account, by stage and then by name; run again, they bring its belongings once more.
// Each stands in tests/runner/accounts/:
//     const AccountStep gear("gear", AccountStep::Belongings, [](const AccountPlan& plan) { … });
class AccountStep {
public:
    enum Stage { Level, Progress, Belongings, Loadout };
    using Action = void (*)(const AccountPlan&);
    AccountStep(const std::string& name, Stage stage, Action action);

    static void RunAll(const AccountPlan& plan);

private:
    Stage stage;
    Action action;
};

// Spreads the selected hero's free points evenly over his equipped skills, moves and passives.
void SpendSkillPoints();

// Leaves the save of this account in the game's folder, in place of all that was there. No game may be running.
bool PrepareAccount(const std::string& name);

}
