/*
 * Runs a choice among cards. AddCards fills the places and must come before Open, which plays the
 * offered cards in one after another. A tap or EndInTime leads through Select and onSelect to
 * Choose, which closes the choice, hides the other cards and reports the place after a pause.
 */
#include "game/dungeon/popups/choice_card.h"
#include "engine/ui/key_focus.h"
#include "game/app/game_static_data.h"
#include "game/app/signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/ui_services/common_popups.h"

namespace dungeon {
using namespace battle;

static const Registered<CardChoice> registered;

void ChoiceCard::OnCreate() {
    fx = InstantiateUIFx(EffectPathIndex::SelectArenaRuneFx, gameObject, 3, true);
    fx->SetActive(false);
    OnClick(gameObject).Add(this, &ChoiceCard::Select);
}

void ChoiceCard::PlayShow(int startFrame, int lengthInFrames) {
    gameObject->SetActive(true);
    fx->SetActive(false);
    // Rewinds and stops both fades, so a card that was hidden or chosen earlier is visible again.
    for (auto& tween : {TweenHide, tweenAlpha}) {
        tween->ResetToBeginning();
        tween->SetEnabled(false);
    }
    Begin(*TweenScale, startFrame, lengthInFrames);
}

void ChoiceCard::Select() {
    onSelect();
    tweenAlpha->Restart();
    fx->SetActive(true);
}

void ChoiceCard::PlayHide() {
    if (gameObject->Active()) TweenHide->Restart();
}

void ChoiceCard::Begin(Tweener& tween, int startFrame, int lengthInFrames) {
    // A start of 60 and a length of 30 frames become a delay of 2 seconds and a duration of 1.
    tween.delay = float(startFrame) / framesPerSecond;
    tween.duration = float(lengthInFrames) / framesPerSecond;
    tween.Restart();
}

// ---- The choice

void CardChoice::AddCards(const char* path, Callback<int> callback) {
    onChosen = std::move(callback);
    for (auto& place : runeContainer) {
        auto card = ui_services::Utils::InstantiatePrefab<ChoiceCard>(path, place);
        card->onSelect = {this, [this, index = int(cards.size())] { Choose(index); }};
        cards.push_back(card);
    }
}

void CardChoice::Open(int offered) {
    isOpen = true;
    ChoiceCard::Begin(*blackMask, playAtFrame, tweenBlackMaskDuration);
    ChoiceCard::Begin(*tweenText, playAtFrame, tweenTextDuration);
    // A fourth card or later would share the third start.
    const int starts[] = {tweenRune1AtFrame, tweenRune2AtFrame, tweenRune3AtFrame};
    for (int i = 0; i < std::ssize(cards); ++i) {
        const auto place = std::size_t(i);
        runeContainer[place]->SetActive(i < offered);
        if (i < offered)
            cards[place]->PlayShow(playAtFrame + starts[std::min(place, std::size(starts) - 1)], tweenRuneDuration);
    }
    grid->Reposition();
}

bool CardChoice::IsOpen() const { return isOpen && !app::Session()->isPaused; }

void CardChoice::EndInTime(int byChance) {
    const auto framed = KeyFocus::Chosen();
    auto isFramed = [&](auto& card) { return framed && card->gameObject == framed->gameObject; };
    // Without a framed card, byChance must be a valid index into the cards.
    const auto found = std::ranges::find_if(cards, isFramed);
    (found == cards.end() ? cards.at(std::size_t(byChance)) : *found)->Select();
}

void CardChoice::Choose(int place) {
    // Closes the choice in the same step as the test, so later taps during the pause change
    // nothing.
    if (!std::exchange(isOpen, false)) return;
    for (int i = 0; i < std::ssize(cards); ++i)
        if (i != place) cards[std::size_t(i)]->PlayHide();
    ui_services::PauseInput(float(delayHide) / ChoiceCard::framesPerSecond, {this, [=, this] { onChosen(place); }});
}

}
