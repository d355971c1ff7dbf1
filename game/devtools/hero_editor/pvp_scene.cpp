// Two heroes built by hand fight a duel.
#include "engine/core/json.h"
#include "engine/io/preferences.h"
#include "engine/scene/assets.h"
#include "game/app/build_config.h"
#include "game/app/signals.h"
#include "game/devtools/hero_editor/hero_editor.h"
#include "game/devtools/test_scenes.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/online/duel/duel_mode.h"

namespace devtools {
namespace {

using online::ArenaTier;

// Each side has a Hero for the coming fight and a JSON copy for later runs; Keep updates both
// whenever an editor reports an edit. Enter reads only the Hero members, and nothing but Keep sets
// them, so the OnEditData listeners must stay connected.
class PvPTestScene : public Component {
    RECORD(PvPTestScene, Component)
    FIELD(Ref<PvpTestCharacterContainer>, character1);
    FIELD(Ref<PvpTestCharacterContainer>, character2);
    FIELD(Ref<devtools::PopupList>, PopupList);  // of tiers
    FIELD(Ref<GameObject>, btn_start);

protected:
    void OnCreate() override {
        InitTest();
        character1->OnEditData.Add([this](const Hero& hero) { Keep(hero, leftData, &app::DevTools::pvpLeftData); });
        character2->OnEditData.Add([this](const Hero& hero) { Keep(hero, rightData, &app::DevTools::pvpRightData); });
        OnClick(btn_start).Add([this] { Enter(); });
        PlayAsTestHero();
        PopupList->items = TextsOf<ArenaTier>();
        // The value is set before the listener is added, as it comes from DIVISION itself and need
        // not be written back.
        PopupList->SetValue(DIVISION);
        PopupList->onChange.Add([](const std::string& chosen) { DIVISION = chosen; });
    }

    void OnStart() override {
        character1->Init(LastHero(&app::DevTools::pvpLeftData, 1), true);
        character2->Init(LastHero(&app::DevTools::pvpRightData, 2), true);
    }

private:
    using Side = std::string app::DevTools::*;
    // Anything other than the left side gets the right side's key, so a third side would need a
    // case of its own here.
    static const char* KeyOf(Side side) { return side == &app::DevTools::pvpLeftData ? "pvpLeftData" : "pvpRightData"; }

    static void Keep(const Hero& hero, Hero& fighter, Side side) {
        fighter = hero;
        auto& text = (*Assets::Settings<app::DevTools>()).*side;
        text = json::From(hero);
        Preferences::SetString(KeyOf(side), text);
    }
    // The hero of this run, or of the one before.
    static Hero LastHero(Side side, int groupIdAtFirst) {
        // Text in the settings goes before the stored preference, which is read only when the
        // settings hold none.
        const std::string& text = (*Assets::Settings<app::DevTools>()).*side;
        try {
            return KeptHero(text.empty() ? Preferences::GetString(KeyOf(side)) : text, groupIdAtFirst);
        } catch (const std::exception& error) {
            // A record that cannot be read is logged and replaced by a hero made from empty text
            // and the group id, so it does not keep the scene from starting.
            LogError("{}", ErrorText(error));
            return KeptHero("", groupIdAtFirst);
        }
    }
    void Enter() const {
        auto parameter = Make<online::ArenaModeParameter>(leftData, rightData, ToEnum<ArenaTier>(PopupList->value),
                                                          online::ArenaDivision::ONE, 0, "Test");
        app::SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<online::ArenaModeLogic>(parameter));
    }

    // Being static, the chosen tier outlives the component and is preselected when the scene is
    // opened again.
    static inline std::string DIVISION = "CHAMPION";
    Hero leftData, rightData;
};

const Registered<PvPTestScene> registered;

}
}
