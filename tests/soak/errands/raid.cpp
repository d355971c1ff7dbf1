/*
 * Enters the raid's preparation popup, opens the list of rewards and returns, then starts a battle
 * and leaves it by the pause menu. The errand ends where it began, at the button for playing
 * together, which shows that giving up leads back properly.
 */
#include "tests/runner/command.h"
#include "tests/runner/hands.h"
#include "tests/runner/run.h"
#include "tests/soak/errands/errand.h"

namespace soak {
namespace {

using namespace runner;

// The ranks, a companion, and a battle that is given up.
const Errand raid("raid", "level30", nullptr, [](Player& player) {
    EnterMainScreen();
    const std::vector<std::string> intoRaid = {"ChallengeMapPopup/Raid", "MainScenePopup/Challenge"};
    player.Reach("RaidPreparationPopup/Together", intoRaid);
    player.Reach("RaidGlobalRewardPopup", {"RaidPreparationPopup/All/Reward"});
    player.Reach("RaidPreparationPopup/Together", {"<"});
    player.Reach("the battle", IsInDungeon,
                 {"RaidFindPartyPopup/Buttons/Start", "ConfirmPopup/Buttons/Left", "RaidPreparationPopup/Together"});
    // The ways stand in reverse order: pause first, then exit, then confirm.
    player.Reach("RaidPreparationPopup/Together", {"ConfirmPopup/Buttons/Right", "DungeonPausePopup/Exit", "Pause"});
});

}
}
