#pragma once
#include "engine/scene/tween.h"
#include "game/dungeon/results/run_results.h"
#include "game/ui_services/small_widgets.h"

namespace player_data {
class MainCharacterData;
}

namespace dungeon {

// The hero who has won, and what he gained. The bar fills with the run's experience, then in a second colour with its
// bonuses. Once it stands, the player is told what is due after a victory, such as a new level, and then comes the
// tutorial.
class DungeonWinUserInfoContainer : public Component {
    RECORD(DungeonWinUserInfoContainer, Component)
    FIELD(Ref<Label>, lb_level);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, expPercent);
    FIELD(Ref<Label>, lb_battleTime);
    FIELD(Ref<Label>, lb_damageTaken);
    FIELD(Ref<Label>, lb_soul);
    FIELD(Ref<Label>, lb_soulBonus);
    FIELD(Ref<ui_services::ProgressBarTwoColor>, expBar);
    FIELD(Ref<GameObject>, soulBonusContainer);
    FIELD(Ref<GameObject>, wg_doubleExp);
    FIELD(Ref<TweenAlpha>, tweenLevelUp);
    FIELD(Ref<engine::TweenPosition>, TweenPosition);
    FIELD(Curve, tweenBonusExpFromWatchVod);  // of the souls that count up

    void Show(const Ref<DungeonWinParameter>& result);
    void AddBonusExp(int exp);    // after a video
    void AddBonusSoul(int soul);  // after a video
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    enum class Colour { Base, Bonus };
    Routine PlayRunBars();
    Routine PlayVideoBar(int exp);
    Routine ExpBar(int fromExp, int toExp, Colour colour);
    Routine Fill(float from, float to, Colour colour);
    Routine CountSouls(int soul);
    Routine TellNews();
    void ShowProgress(float fill, Colour colour);
    void LevelUp(int level, Colour colour);
    void PlayEffectLevelUp();
    void ShowLevel(int level);
    void ShowExp(float value);
    void UpdateTextBonusSoul(int value);
    float Progress(int exp) const;
    bool IsMaxLevel(int level) const;

    Ref<DungeonWinParameter> parameter;
    Ref<player_data::MainCharacterData> MainCharacter;
    float baseProgress = 0;
    int lv = 0;
};

}
