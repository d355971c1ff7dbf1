#pragma once
#include "engine/scene/tween.h"
#include "engine/ui/lists.h"
#include "engine/ui/touch.h"

namespace dungeon {
using namespace engine;

// A card among several from which the player chooses one. It counts time in frames, of which a second has thirty.
class ChoiceCard : public Component {
    RECORD(ChoiceCard, Component)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_desc);
    FIELD(Ref<engine::TweenScale>, TweenScale);  // it appears,
    FIELD(Ref<TweenAlpha>, TweenHide);           // goes,
    FIELD(Ref<TweenAlpha>, tweenAlpha);          // or is chosen
    static constexpr float framesPerSecond = 30;

    void PlayShow(int startFrame, int lengthInFrames);
    void PlayHide();
    void Select();  // as a tap does
    static void Begin(Tweener& tween, int startFrame, int lengthInFrames);

    Callback<> onSelect;

protected:
    void OnCreate() override;

private:
    Ref<GameObject> fx;
};

// The cards of one choice, under a title and over a dark ground.
class CardChoice : public Component {
    RECORD(CardChoice, Component)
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
    FIELD(Ref<Table>, grid);
    FIELD(std::vector<Ref<GameObject>>, runeContainer);  // a place for each card

    // Puts a card of this template into each place. The first that is tapped ends the choice: the others go, and a
    // moment later its place is told.
    void AddCards(const char* path, Callback<int> onChosen);
    const std::vector<Ref<ChoiceCard>>& Cards() const { return cards; }
    void Open(int offered);        // so many of the cards come in; the places of the rest stay empty
    bool IsOpen() const;           // and not behind a pause, in which no time runs out
    void EndInTime(int byChance);  // by the card that the keys have framed, else by this one

private:
    void Choose(int place);

    std::vector<Ref<ChoiceCard>> cards;
    Callback<int> onChosen;
    bool isOpen = false;
};

}
