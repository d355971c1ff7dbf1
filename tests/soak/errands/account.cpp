/*
 * Plays two errands around the player's account: a save that goes online and is loaded again, and
 * a gift code that is redeemed. Each names one goal after another along with the buttons and
 * inputs that may lead there, and every goal starts from the screen where the last one ended.
 */
#include "engine/scene/scenes.h"
#include "tests/runner/hands.h"
#include "tests/soak/errands/errand.h"

namespace soak {
namespace {

using namespace runner;

// Used on the way to the save and to the load alike, since either may ask the player to sign in.
const std::vector<std::string> signIn = {"ConfirmPopup/Buttons/Right",      "FacebookDataSelectionPopup/Buttons/Yes",
                                         "PlayerSignInPopup/Name=willow",   "PlayerSignInPopup/Password=deep river",
                                         "PlayerSignInPopup/Buttons/Right", "PlayerSignInPopup/Buttons/Left",
                                         "LinkAccountPopup/Buttons/Right"};

// Takes its list by value, so signIn stays as it is for the next use.
std::vector<std::string> After(std::vector<std::string> first, const char* last) {
    first.push_back(last);
    first.push_back("Setting");
    return first;
}

// An account is made, the hero saved there, and brought back.
const Errand account("account", "level10", nullptr, [](Player& player) {
    EnterMainScreen();
    player.Reach(
        "a save online", [&] { return player.HasHeard("SAVE_DATA_SUCCESS"); },
        After(signIn, "SettingPopup/Buttons/Save"));
    // The title scene is the sign that the load went through, so the main screen has to be entered
    // anew afterwards.
    player.Reach(
        "the save", [] { return Scenes::Active() == "TitleScene"; }, After(signIn, "SettingPopup/Buttons/Load"));
    EnterMainScreen();
});

const Errand giftCode("gift code", "level10", nullptr, [](Player& player) {
    EnterMainScreen();
    const std::vector<std::string> redeem = {"GiftCodePopup/Input=LANTERN", "GiftCodePopup/Buttons/Right",
                                             "SettingPopup/Buttons/GiftCode", "Setting"};
    player.Reach("RewardReceivePopup", redeem);
    player.Reach("GiftCodePopup/Buttons/Right", {"RewardReceivePopup"});
    // Goes back until the settings button can be touched again.
    player.Reach("Setting", {"<"});
});

}
}
