/*
 * Fills the winner's panel and animates what he gained. Show writes the plain numbers at once,
 * then starts a routine that plays the run's experience, its bonus and finally the news; without a
 * gain it goes straight to the news. Experience totals pass through Progress, whose whole part is
 * the level and whose fraction is the fill of the bar. ShowLevel keeps that level in lv, which the
 * percent text consults, so the level has to be set before the fill. Bonuses from a video come
 * later through their own routines and build on the parameter that Show has stored.
 */
#include "game/dungeon/popups/win_user_info.h"
#include "game/app/level_text.h"
#include "game/app/localization.h"
#include "game/app/time_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/movement/character_mediator.h"
#include "game/doors/popup_notify.h"
#include "game/dungeon/popups/popup_helpers.h"
#include "game/player_data/user_data_utils.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/popup.h"

namespace dungeon {
using app::LocalizationText;
using app::Service;
using player_data::UserDataUtils;

static Registered<DungeonWinUserInfoContainer> userInfoContainer;

// TWEEN_DELTA_TIME is both the wait between two steps of the bar and, divided by secondsPerLevel,
// the size of a step, so changing it alters the smoothness but not the speed.
constexpr float secondsPerLevel = 1, TWEEN_DELTA_TIME = 0.02f, bonusBarDelay = 0.2f;
constexpr float soulCountSeconds = 1;
constexpr float restBeforeNews = 0.4f;  // in which the full bar is seen

// The hero is taken once from the running mode, so a mode must be running when this component is
// created.
void DungeonWinUserInfoContainer::OnCreate() { MainCharacter = RunningMode()->MainCharacterData(); }

void DungeonWinUserInfoContainer::Show(const Ref<DungeonWinParameter>& result) {
    gameObject->SetActive(true);
    parameter = result;
    lb_damageTaken->text = ToText(result->damageTaken);
    lb_name->text = result->name;
    lb_battleTime->text = app::TimeUtils::TimeToString(result->battleTime);
    lb_soul->text = ToText(result->soulCollected);
    soulBonusContainer->SetActive(result->soulBonus > 0);
    wg_doubleExp->SetActive(result->isDoubleExpBuff);
    UpdateTextBonusSoul(result->soulBonus);

    // A progress of 3.25 means level 3 with a quarter of the bar filled: ShowLevel gets 3 and
    // ShowExp 0.25.
    float from = Progress(result->expBefore);
    float to = Progress(result->expBefore + result->expCollected + result->expBonus);
    ShowLevel(int(from));
    ShowExp(from - std::trunc(from));
    expBar->UpdateBaseBar(0);
    expBar->UpdateBonusBar(0, 0);
    // Without a gain no animation draws the bar, so it is set here. At the highest level it stands
    // full, whatever the fraction.
    if (from == to) ShowProgress(IsMaxLevel(lv) ? 1 : from - std::trunc(from), Colour::Base);
    StartTask(from == to ? TellNews() : PlayRunBars());
}

void DungeonWinUserInfoContainer::AddBonusExp(int exp) { StartTask(PlayVideoBar(exp)); }

void DungeonWinUserInfoContainer::AddBonusSoul(int soul) { StartTask(CountSouls(soul)); }

// ---- The bar

Routine DungeonWinUserInfoContainer::PlayRunBars() {
    int earned = parameter->expBefore + parameter->expCollected;
    co_yield ExpBar(parameter->expBefore, earned, Colour::Base);
    co_yield ExpBar(earned, earned + parameter->expBonus, Colour::Bonus);
    co_yield TellNews();
}

Routine DungeonWinUserInfoContainer::PlayVideoBar(int exp) {
    // The video's share starts where the run's own bar ended, bonus included.
    int total = parameter->expBefore + parameter->expCollected + parameter->expBonus;
    co_yield ExpBar(total, total + exp, Colour::Bonus);
    co_yield TellNews();
}

// Not over a screen to which the player has gone on meanwhile.
Routine DungeonWinUserInfoContainer::TellNews() {
    co_yield Seconds{restBeforeNews};
    const auto result = gameObject->GetAbove<ui_services::BasePopup>();
    while (!Service::Get<ui_services::PopupManager>()->IsLatestPopup(result)) co_yield NextFrame{};
    Service::Get<items::PopupNotifyManager>()->Check(
        "dungeonWin", [] { TellTutorial(tutorial::TutorialKey::SHOW_DUNGEON_WIN_POPUP); });
}

// Plays one fill per level crossed. From 3.8 to 5.25 it fills 0.8 to 1, rises to level 4, fills 0
// to 1, rises to level 5 and ends with 0 to 0.25.
Routine DungeonWinUserInfoContainer::ExpBar(int fromExp, int toExp, Colour colour) {
    float from = Progress(fromExp), to = Progress(toExp);
    int level = int(from);
    float fill = from - float(level);
    co_yield Seconds{colour == Colour::Base ? 0 : bonusBarDelay};
    while (level < int(to)) {
        co_yield Fill(fill, 1, colour);
        fill = 0;
        LevelUp(++level, colour);
    }
    // No further level lies ahead here, so the bar is drawn full instead of at the fraction.
    if (IsMaxLevel(level)) ShowProgress(1, colour);
    else co_yield Fill(fill, to - std::trunc(to), colour);
}

Routine DungeonWinUserInfoContainer::Fill(float from, float to, Colour colour) {
    PlaySfx(UISfx::DUNGEON_LEVEL_PROGRESS);
    for (float value = from; value < to;) {
        co_yield Seconds{TWEEN_DELTA_TIME};
        // The last step is cut to land on the target: from 0.5 to 0.75 takes 13 steps of up to
        // 0.02.
        value = std::min(value + TWEEN_DELTA_TIME / secondsPerLevel, to);
        ShowProgress(value, colour);
    }
    // Draws the bar even when start and target are equal and the loop has not run.
    ShowProgress(to, colour);
}

void DungeonWinUserInfoContainer::ShowProgress(float fill, Colour colour) {
    // The base share is remembered because the bonus bar is drawn together with it: base 0.4 and a
    // bonus up to 0.6 arrive as 0.4 and 0.6, not as a difference.
    if (colour == Colour::Base) expBar->UpdateBaseBar(baseProgress = fill);
    else expBar->UpdateBonusBar(baseProgress, fill);
    ShowExp(fill);
}

void DungeonWinUserInfoContainer::LevelUp(int level, Colour colour) {
    // The base share belonged to the level just filled. Left in place, a bonus that crosses a
    // level would be drawn on top of it in the new one.
    expBar->UpdateBaseBar(baseProgress = 0);
    ShowLevel(level);
    ShowProgress(0, colour);
    PlayEffectLevelUp();
}

void DungeonWinUserInfoContainer::PlayEffectLevelUp() {
    tweenLevelUp->Restart();
    TweenPosition->Restart();
    PlaySfx(UISfx::DUNGEON_LEVELUP);
    // The effect appears at the hero's body in the battle, so his entity must still exist while
    // the bar plays.
    auto body = DungeonService::MainCharacter()->GetComponent<CharacterMediatorComponent>();
    auto& path = HackToolsForEffector::Get()->GetEffectPath(EffectPathIndex::LevelUpInDungeon);
    SpawnEffect(path, body->Position());
}

float DungeonWinUserInfoContainer::Progress(int exp) const {
    return UserDataUtils::GetExpProgress(exp, MainCharacter->groupId, MainCharacter->subId);
}

bool DungeonWinUserInfoContainer::IsMaxLevel(int level) const {
    return UserDataUtils::IsMaxLevel(level, MainCharacter->groupId, MainCharacter->subId);
}

// ---- The numbers

void DungeonWinUserInfoContainer::ShowLevel(int level) {
    lv = level;
    lb_level->text = app::HeroSheetLevel(level);
}

void DungeonWinUserInfoContainer::ShowExp(float value) {
    // The fraction is cut, not rounded: 0.999 shows 99%.
    expPercent->text = IsMaxLevel(lv) ? LocalizationText::GetString("LEVEL_MAX") : ToText(int(value * 100)) + "%";
}

void DungeonWinUserInfoContainer::UpdateTextBonusSoul(int value) { lb_soulBonus->text = "+  " + ToText(value); }

Routine DungeonWinUserInfoContainer::CountSouls(int soul) {
    for (float time = 0; time <= soulCountSeconds; time += Time::Delta()) {
        float share = tweenBonusExpFromWatchVod.At(time / soulCountSeconds);
        UpdateTextBonusSoul(parameter->soulBonus + ToWhole(share * float(soul)));
        co_yield NextFrame{};
    }
    // The loop ends on the first frame past the full second, so the curve's end may be skipped;
    // this sets the exact sum, 150 for a bonus of 100 and 50 more souls.
    UpdateTextBonusSoul(parameter->soulBonus + soul);
}

}
