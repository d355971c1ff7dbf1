/*
 * Walks through the arena as a player would: in from the main screen, over the ranking lists to a
 * stranger's page, through a duel, and on to the daily reward. After each excursion the start
 * button of the preparation popup is the goal again, so the next step begins from a known place.
 */
#include "tests/runner/command.h"
#include "tests/runner/hands.h"
#include "tests/soak/errands/errand.h"

namespace soak {
namespace {

using namespace runner;

void Command(std::vector<std::string> words) { ScriptCommand::Run(words); }

const std::vector<std::string> intoArena = {"ChallengeMapPopup/Arena", "MainScenePopup/Challenge"};

// The list opens at one's own row, so others may be in sight than its first.
std::vector<std::string> Rows() {
    // Names Cell0 to Cell99; a row beyond these would not be found.
    std::vector<std::string> rows;
    for (int row = 0; row < 100; ++row) rows.push_back(fmt::format("Ranks/List/Cells/Cell{}", row));
    return rows;
}
bool IsRowInSight() { return std::ranges::any_of(Rows(), Player::CanTouch); }

// The lists, a stranger's page, and a duel that is won.
const Errand duel("arena", "level30", nullptr, [](Player& player) {
    EnterMainScreen();
    player.Reach("ArenaPreparationPopup/Start", intoArena);
    player.Reach("a list", IsRowInSight, {"ArenaPreparationPopup/Tabs/Season", "ArenaPreparationPopup/Tabs/League"});
    player.Reach("UserInfoPopup/Skills", Rows());
    player.Reach("ArenaPreparationPopup/Start", {"<"});
    player.Reach("a duel", [] { return bool(Look("DuelArenaStartWarningContainer")); },
                 {"ArenaPreparationPopup/Start", "ChallengeMapPopup/Arena"});
    // The duel is settled by command, so the errand doesn't hang on how well the hero fights.
    Command({"duel_decide", "win"});
    player.Reach("ArenaPreparationPopup/Start", {"Front/Buttons/Exit", "ChallengeMapPopup/Arena"});
    player.Reach("RewardReceivePopup", {"Today/Claim"});
    player.Reach("ArenaPreparationPopup/Start", {"<"});
});

}
}
