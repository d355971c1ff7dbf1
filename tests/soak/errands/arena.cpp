#include "tests/runner/command.h"
#include "tests/runner/hands.h"
#include "tests/soak/errands/errand.h"

namespace soak {
namespace {

using namespace runner;

void Command(std::vector<std::string> words) { ScriptCommand::Run(words); }

const std::vector<std::string> intoArena = {"ChallengeMapPopup/Arena", "MainScenePopup/Challenge"};

// The lists, a stranger's page, and a duel that is won.
const Errand duel("arena", "level30", nullptr, [](Player& player) {
    EnterMainScreen();
    player.Reach("ArenaPreparationPopup/Start", intoArena);
    player.Reach("Ranks/List/Cells/Cell4", {"ArenaPreparationPopup/Tabs/Season", "ArenaPreparationPopup/Tabs/League"});
    player.Reach("UserInfoPopup/Skills", {"Ranks/List/Cells/Cell4"});
    player.Reach("ArenaPreparationPopup/Start", {"<"});
    player.Reach("a duel", [] { return bool(Look("DuelArenaStartWarningContainer")); },
                 {"ArenaPreparationPopup/Start", "ChallengeMapPopup/Arena"});
    Command({"duel_decide", "win"});
    player.Reach("ArenaPreparationPopup/Start", {"Front/Buttons/Exit", "ChallengeMapPopup/Arena"});
    player.Reach("RewardReceivePopup", {"Today/Claim"});
    player.Reach("ArenaPreparationPopup/Start", {"<"});
});

}
}
