/*
 * Plays one errand in two sittings. The first takes the hero into arena and raid, wins a raid by
 * command and moves the clock on by days; the second enters both again and collects what the
 * seasons have brought.
 */
#include "tests/runner/command.h"
#include "tests/runner/hands.h"
#include "tests/soak/errands/errand.h"

namespace soak {
namespace {

using namespace runner;

// Opening what was bought and going back are among the ways, here and for the raid, because the
// hero may come from an open reward or from the other mode.
const std::vector<std::string> intoArena = {"ChallengeMapPopup/Arena", "MainScenePopup/Challenge",
                                            "DrawShopBoughtPopup/OpenAll", "<"};
const std::vector<std::string> intoRaid = {"ChallengeMapPopup/Raid", "MainScenePopup/Challenge",
                                           "DrawShopBoughtPopup/OpenAll", "<"};

bool IsPaid() { return Look("DrawShopBoughtPopup") || Look("RewardReceivePopup"); }

// A hero who was in both seasons finds their rewards in the next.
const Errand rewards(
    "season rewards", "level30",
    [](Player& player) {
        EnterMainScreen();
        player.Reach("ArenaPreparationPopup/Start", intoArena);
        player.Reach("RaidPreparationPopup/Together", intoRaid);
        // The days pass only after both modes were entered and the raid was won, since he must
        // have taken part before the seasons end.
        ScriptCommand::Run({"raid_won", "Normal"});
        ScriptCommand::Run({"days", "15"});
    },
    [](Player& player) {
        EnterMainScreen();
        player.Reach("ArenaPreparationPopup/Start", intoArena);
        player.Reach(
            "a reward", IsPaid,
            {"RewardListPopup/Close", "ArenaRankRewardPopup/Buttons/Right", "ArenaPreparationPopup/Season/Reward"});
        player.Reach("RaidPreparationPopup/Together", intoRaid);
        player.Reach("a reward", IsPaid, {"RaidPreparationPopup/Season/Reward"});
        player.Reach("MainScenePopup/Challenge", {"DrawShopBoughtPopup/OpenAll", "<"});
    });

}
}
