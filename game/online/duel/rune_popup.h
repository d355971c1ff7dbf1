#pragma once
#include "engine/core/random.h"
#include "engine/ui/lists.h"
#include "game/config/arena_config.h"
#include "game/dungeon/popups/choice_card.h"

namespace online {
using namespace engine;

// Draws from the clock. Those of the battle must stay what they are, or its replay would go another way.
Random RandomByClock();

class ArenaRuneView : public dungeon::ChoiceCard {
    RECORD(ArenaRuneView, dungeon::ChoiceCard)
    using Rune = Ref<config::ArenaRuneInfo>;
    Callback<Rune> select;

    void Show(const Rune& rune, int playAtFrame, int duration);
    void Select() override;
    void Hide() { PlayHide(); }
    const Rune& RuneInfo() const { return runeInfo; }

private:
    Rune runeInfo;
};

// Three runes, one of which the player takes into the duel. Who doesn't choose in time gets any of them.
class SelectArenaRunePopup : public Component {
    RECORD(SelectArenaRunePopup, Component)
    using Rune = Ref<config::ArenaRuneInfo>;
    // In frames
    FIELD(int, playAtFrame) = 0;
    FIELD(int, tweenBlackMaskDuration) = 15;
    FIELD(int, tweenTextDuration) = 15;
    FIELD(int, tweenRuneDuration) = 30;
    FIELD(int, tweenRune1AtFrame) = 10;
    FIELD(int, tweenRune2AtFrame) = 60;
    FIELD(int, tweenRune3AtFrame) = 90;
    FIELD(int, delayHide) = 30;

    FIELD(Ref<TweenAlpha>, blackMask);
    FIELD(Ref<TweenAlpha>, tweenText);
    FIELD(Ref<Label>, lb_time);
    FIELD(Ref<Table>, grid);
    FIELD(std::vector<Ref<GameObject>>, runeContainer);  // a place for each card

    void Show(Callback<Rune> callback);
    void SelectRune(const Rune& rune);
    void AutoSelectRune();

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    static Routine Finish(Ref<SelectArenaRunePopup> self, Rune rune);

    std::vector<Ref<ArenaRuneView>> arenaRuneViews;
    std::vector<Rune> runeInfos;
    Callback<Rune> onFinish;
    float time = 99;
    bool hasSelect = false;
};

}
