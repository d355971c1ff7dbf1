/*
 * Script commands that create heroes, alter or save the account and check classes and masteries.
 * Each is a constant built from a usage line, a short help text and a function, which gets the
 * script's words counted from zero after the command's name. Those that act call the game's own
 * utilities or dispatch its signals; those that check compare live player data or a view's text
 * with the words, and call Fail with what they found.
 */
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/doors/hero_commands.h"
#include "game/doors/mastery_signals.h"
#include "game/heroes/masteries/mastery_popup.h"
#include "game/heroes/roster/selection_views.h"
#include "game/player_data/heroes/hero_classes.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "tests/runner/account.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"

namespace runner {
namespace {

const ScriptCommand playing(
    "playing GROUP HEROES", "the selected hero's class, and how many the account has", [](const Words& words) {
        auto count = app::Service::Get<player_data::UserData>()->MainCharacterCollectDatas.size();
        // Both numbers must match: "playing 3 2" needs a selected hero of group 3 and two entries
        // in the collection. The message gives both, so it shows which one was off.
        if (player_data::CurrentHero()->groupId != words.Whole(0) || int(count) != words.Whole(1))
            Fail(fmt::format("group {} of {} heroes", player_data::CurrentHero()->groupId, count));
    });

const ScriptCommand playAs("play_as GROUP [ACCOUNT]",
                           "a new hero of that class, with what one of level 30 has, or of a prepared account",
                           [](const Words& words) {
                               using namespace lobby;
                               app::SignalManager::Get<CreateCharacterSignal>()->Dispatch(
                                   CharacterSelectionUtils::GetCharacterCode(words.Whole(0)), "Wayfarer",
                                   CharacterCreationSource::Free);
                               // The account steps run after the creation has been dispatched.
                               // With no second word they are those of "level30", so "play_as 2"
                               // and "play_as 2 level30" do the same.
                               AccountStep::RunAll(AccountNamed(words.Has(1) ? words[1] : "level30"));
                           });

const ScriptCommand offerDeletion("hero_deletable", "shows the selection's hidden button", [](const Words&) {
    Find("CharacterSelectionPopup/Select")->Get<lobby::SelectCharacterWidget>()->btn_delete->SetActive(true);
});

const ScriptCommand save("save_now", "writes the account at once", [](const Words&) { player_data::SaveNow(); });

const ScriptCommand lookAtMasteries("mastery_stranger LEVEL", "the open screen shows another's hero",
                                    [](const Words& words) {
                                        auto stranger = player_data::UserDataUtils::CreateCharacter(
                                            4, 1, player_data::CharacterCreationContext::Demo);
                                        // The level is set before Show, so the popup gets the
                                        // character with its masteries already raised. The popup
                                        // itself must be open already, as it is only looked up
                                        // here.
                                        lobby::MasteryUtils::SetTotalMasteryLevel(words.Whole(0), *stranger);
                                        Find("MasteryPopup")->Get<lobby::MasteryPopup>()->Show(stranger, false);
                                    });

// No screen has this panel, so it is put together here.
const ScriptCommand nextStep(
    "mastery_next RUNES", "what the first mastery's next step asks; training all does nothing", [](const Words& words) {
        using namespace engine;
        auto root = GameObject::New("NextStep");
        // Switched off before the view is added, and never switched on again. The view's fields
        // are then filled by hand, which has to be done before UpdateData writes to them.
        root->SetActive(false);
        auto view = root->Add<lobby::MasteryLevelUpView>();
        for (auto* label : {&view->lb_current, &view->lb_next, &view->lb_price, &view->lb_runeRequire})
            *label = root->Add<Label>();
        view->sp_rune = root->Add<Sprite>();
        auto mastery = lobby::MasteryUtils::GetMasteryInfos().front();
        // Dispatched before the view is filled: if training all did change the mastery, the view
        // would ask for another number of runes and the comparison below would fail.
        app::SignalManager::Get<lobby::TrainAllMasterySignal>()->Dispatch(mastery);
        view->UpdateData(mastery);
        // Compared as text, so the script must write the number just as the label shows it.
        if (view->lb_runeRequire->text != words[0]) Fail("it asks " + view->lb_runeRequire->text);
        root->Destroy();
    });

const ScriptCommand masteries("mastery_total LEVEL", "the sum of the hero's masteries", [](const Words& words) {
    const int total = lobby::MasteryUtils::GetTotalMasteryLevel(*player_data::CurrentHero());
    if (total != words.Whole(0)) Fail("it is " + std::to_string(total));
});

}
}
