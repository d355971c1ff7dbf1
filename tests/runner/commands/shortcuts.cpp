// Ways to a screen or a state that no player has.
#include "engine/scene/scenes.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/config/config_manager.h"
#include "game/ui_services/sound_manager.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/waiting_response.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"

namespace runner {
namespace {

using namespace ui_services;
using app::SignalManager;
using player_data::CurrentHero;
using player_data::UserDataUtils;

// The kind "waiting" returns before KEY is read, since it shows no text; all others need one.
// Title and buttons are looked up for each kind, but only a question and a heading use the two
// answers.
void ShowNotice(const Words& words) {
    auto& kind = words[0];
    if (kind == "waiting") return SignalManager::Get<ShowWaitingResponsePopupSignal>()->Dispatch(true, 0);
    std::string text = LocalizationText::GetString(words[1]);
    std::string title = LocalizationText::GetString("SETTING_TITLE");
    std::string no = LocalizationText::BTN_NO;
    std::string yes = LocalizationText::BTN_YES;
    if (kind == "question") SignalManager::Get<ShowConfirmPopupSignal>()->Dispatch({text, no, yes, {}, {}, true});
    else if (kind == "heading") SignalManager::Get<ShowConfirmWithTitlePopupSignal>()->Dispatch({title, text, no, yes});
    else if (kind == "error") SignalManager::Get<ShowErrorPopupSignal>()->Dispatch({text, LocalizationText::BTN_CLOSE});
    else if (kind == "tooltip") ShowTooltip(text);
    else Fail("there is no such notice");
}

const ScriptCommand notice("notice KIND [KEY]", "shows a question, heading, error, tooltip or waiting", ShowNotice);

// Changes the label in place and nothing else, so the text lasts only until the game writes there
// again.
const ScriptCommand put("put OBJECT KEY [VALUE] ...", "shows that text, with such values, in its first label",
                        [](const Words& words) {
                            std::string text = LocalizationText::GetString(words[1]);
                            // Values are counted from 0, though they start at the third word: with
                            // the text "{0} of {1}", the values 3 and 5 give "3 of 5". They go in
                            // one after another, so a value that holds "{1}" itself is filled by
                            // the next.
                            for (std::size_t i = 2; words.Has(i); ++i)
                                text = Replace(text, "{" + std::to_string(i - 2) + "}", words[i]);
                            Find(words[0])->GetBelow<Label>()->text = text;
                            Pass(0.3);
                        });

const ScriptCommand enter("enter", "from the start through the title to the main screen",
                          [](const Words&) { EnterMainScreen(); });

// Goes straight to the scene without the steps that lead there in play; what it expects from them
// must already be set. The frame lets it come up before the next command.
const ScriptCommand scene("scene NAME", "opens it at once", [](const Words& words) {
    Scenes::Load(words[0]);
    Frame();
});

// The text is put under one fixed name, so each call replaces the template of the last. The
// objects are not replaced: every call makes a place of its own, and earlier sketches stay below
// the popups' root.
const ScriptCommand sketch("sketch JSON", "shows an object, written as a template is, over the game",
                           [](const Words& words) {
                               Assets::Put("Sketch", ".template.json", words[0]);
                               auto place =
                                   GameObject::New("Sketches", Utils::PopupsRoot(Utils::GetCamera(PopupCamera::UI_4)));
                               // The place must be on the layer that goes with the camera whose
                               // root it hangs from; it is set before the child is added.
                               place->SetLayer(Layer::UI4);
                               place->Add<Panel>();
                               Utils::AddChild("Sketch", place);
                               Frame();
                           });

const ScriptCommand table("table NAME JSON", "tries whether this text would do as the table", [](const Words& words) {
    // NAME serves twice, as the name of the config type and as that of the asset. A wrong one
    // fails here, before any text is put.
    auto* type = Type::ByName("Scripts.Config." + words[0]);
    if (!type) Fail("there is no such table");
    // This text stays in the assets after the command, so a later read of the same table can meet
    // it.
    Assets::Put("Config/" + words[0], ".json", words[1]);
    // A manager of its own reads the table from the text just put, instead of asking the one the
    // game already uses. Asking for the type is the whole trial; the result isn't needed.
    auto manager = Make<config::ConfigManager>();
    manager->Init();
    manager->GetConfig(type);
    Frame();
});

const ScriptCommand sound("sound PATH", "plays a sound effect", [](const Words& words) {
    app::Service::Get<SoundManager>()->PlaySfx(words[0], 1);
    Frame();
});

const ScriptCommand nameHero("name_hero NAME", "the current hero's; at the title: he isn't asked for one",
                             [](const Words& words) { CurrentHero()->displayName = words[0]; });

const ScriptCommand heroLevel("hero_level LEVEL", "the current hero has this level", [](const Words& words) {
    int level = UserDataUtils::GetCurrentCharacterLevel();
    if (level != words.Whole(0)) Fail("his level is " + std::to_string(level));
});

}
}
