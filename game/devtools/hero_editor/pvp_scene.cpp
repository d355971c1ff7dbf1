// Two heroes built by hand fight a duel.
#include "engine/core/json.h"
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
        PopupList->SetValue(DIVISION);
        PopupList->onChange.Add([](const std::string& chosen) { DIVISION = chosen; });
    }

    void OnStart() override {
        auto tools = Assets::Settings<app::DevTools>();
        character1->Init(KeptHero(tools->pvpLeftData, 1), true);
        character2->Init(KeptHero(tools->pvpRightData, 2), true);
    }

private:
    static void Keep(const Hero& hero, Hero& side, std::string app::DevTools::*text) {
        side = hero;
        (*Assets::Settings<app::DevTools>()).*text = json::From(hero);
    }
    void Enter() const {
        auto parameter = Make<online::ArenaModeParameter>(leftData, rightData, ToEnum<ArenaTier>(PopupList->value),
                                                          online::ArenaDivision::ONE, 0, "Test");
        app::SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<online::ArenaModeLogic>(parameter));
    }

    static inline std::string DIVISION = "CHAMPION";
    Hero leftData, rightData;
};

const Registered<PvPTestScene> registered;

}
}
