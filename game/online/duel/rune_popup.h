#pragma once
#include "engine/core/random.h"
#include "game/config/dungeons/arena_config.h"
#include "game/dungeon/popups/choice_card.h"

namespace online {
using namespace engine;

// Draws from the clock. Those of the battle must stay what they are, or its replay would go another way.
Random RandomByClock();

class ArenaRuneView : public dungeon::ChoiceCard {
    RECORD(ArenaRuneView, dungeon::ChoiceCard)
    void Show(const config::ArenaRuneInfo& rune);
};

// Three runes, one of which the player takes into the duel. If he doesn't choose in time, he gets the one that his keys
// have framed, or any of them.
class SelectArenaRunePopup : public Component {
    RECORD(SelectArenaRunePopup, Component)
    using Rune = Ref<config::ArenaRuneInfo>;
    FIELD(Ref<dungeon::CardChoice>, choice);
    FIELD(Ref<Label>, lb_time);

    void Show(Callback<Rune> callback);
    void AutoSelectRune();

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void SelectRune(int place);

    std::vector<Rune> runeInfos;
    Callback<Rune> onFinish;
    float time = 99;
};

}
