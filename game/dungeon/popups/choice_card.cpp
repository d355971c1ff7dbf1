#include "game/dungeon/popups/choice_card.h"
#include "game/battle/effects/effect_table.h"

namespace dungeon {

void ChoiceCard::OnCreate() {
    fx = battle::InstantiateUIFx(battle::EffectPathIndex::SelectArenaRuneFx, gameObject, 3, true);
    fx->SetActive(false);
    OnClick(gameObject).Add(this, &ChoiceCard::Select);
}

void ChoiceCard::PlayShow(int startFrame, int lengthInFrames) {
    gameObject->SetActive(true);
    fx->SetActive(false);
    for (auto& tween : {TweenHide, tweenAlpha}) {
        tween->ResetToBeginning();
        tween->SetEnabled(false);
    }
    Begin(*TweenScale, startFrame, lengthInFrames);
}

void ChoiceCard::PlayChosen() {
    tweenAlpha->Restart();
    fx->SetActive(true);
}

void ChoiceCard::PlayHide() {
    if (gameObject->Active()) TweenHide->Restart();
}

void ChoiceCard::Begin(Tweener& tween, int startFrame, int lengthInFrames) {
    tween.delay = float(startFrame) / framesPerSecond;
    tween.duration = float(lengthInFrames) / framesPerSecond;
    tween.Restart();
}

}
