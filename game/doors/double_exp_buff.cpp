/*
 * Shows how long a hero's doubled experience lasts. A tap on the sign opens the bubble, which
 * rewrites its countdown on every frame until a tap closes it. The seconds come from the hero's
 * purchase record and are 0 without one.
 */
#include "game/doors/double_exp_buff.h"
#include "game/app/localization.h"
#include "game/app/time_utils.h"
#include "game/player_data/current_hero.h"
#include "game/records/bought_data.h"
#include "game/records/saturated.h"

namespace lobby {

using player_data::CurrentHero;

static Registered<DoubleExpIconView, MainSceneDoubleExpBuff> registered;

void DoubleExpIconView::OnCreate() {
    OnClick(btn_mask).Add(this, &DoubleExpIconView::Hide);
    prefix = "[FFFDD1FF]" + app::LocalizationText::GetString("DOUBLE_EXP_BUFF");
}

void DoubleExpIconView::Show() {
    // The hero is taken anew at each opening, and before UpdateText, which dereferences him.
    mainCharacterData = CurrentHero();
    gameObject->SetActive(true);
    UpdateText();
}

void DoubleExpIconView::UpdateText() {
    const int seconds = DoubleExpTimeLeft(*mainCharacterData);
    lb_text->text =
        prefix + ": [-][DBA32BFF]" + app::TimeUtils::InWords(app::TimeUtils::TimeToDayFormat(seconds)) + "[-]";
}

void MainSceneDoubleExpBuff::OnCreate() { OnClick(button).Add(iconView, &DoubleExpIconView::Show); }

int DoubleExpTimeLeft(const player_data::MainCharacterData& hero) {
    auto& bought = hero.doubleExpBoughtData;
    return bought ? player_data::Saturated(bought->SecondsLeft(app::TimeUtils::CurrentTimeInSecond())) : 0;
}

}
