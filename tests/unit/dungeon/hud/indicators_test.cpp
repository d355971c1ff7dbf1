/*
 * Opens pieces of the dungeon display on the arena's panel, feeds them health, fighters or goals,
 * lets time run and reads back what would be seen. Run has to pass between a change and its check
 * wherever a view fades, flashes or pulses.
 */
#include "game/battle/models/fighter_model.h"
#include "game/dungeon/hud/faint_before_fighters.h"
#include "game/dungeon/hud/health_bars.h"
#include "game/dungeon/hud/markers.h"
#include "game/dungeon/hud/objective_views.h"
#include "game/dungeon/results/run_trackers.h"
#include "tests/unit/battle/arena.h"

namespace dungeon {
namespace {

struct Indicators : battle::Arena {
    template <class V>
    Ref<V> Open(const std::string& name) {
        return ui_services::Utils::InstantiatePrefab<V>("GUIPrefabs/Dungeon/" + name, panel);
    }
};

TEST_F(Indicators, OnlyTheDeadReadNoPercentAndLongTimesAreMinutes) {
    // Percents round down, so 0.999 reads 99, but any health above zero reads at least 1.
    for (auto [fraction, percent] : {std::pair{0.0f, 0}, {0.005f, 1}, {0.011f, 1}, {0.999f, 99}, {1.0f, 100}})
        EXPECT_EQ(HealthBarView::Percent(fraction), percent);
    EXPECT_EQ(ModifierStatusView::TimeToStringMsFormat(59), "59s");
    EXPECT_EQ(ModifierStatusView::TimeToStringMsFormat(119), "1m");
}

TEST_F(Indicators, TheRimFlashesForAHitAndPulsesUntilHeIsHealed) {
    auto mask = Open<WarningMaskView>("WarningMask");
    auto isShownAfter = [&](float health, double seconds) {
        mask->Play(health);
        Run(seconds);
        return mask->rend->Enabled();
    };
    mask->Init();
    EXPECT_TRUE(isShownAfter(0.8f, 0.3));
    // Half a second has passed since the first blow: its flash is over, and the blow to 0.7 did
    // not start another.
    EXPECT_FALSE(isShownAfter(0.7f, 0.2));  // no second flash within the first
    EXPECT_TRUE(isShownAfter(0.25f, 5));
    EXPECT_TRUE(isShownAfter(0.29f, 1));
    // The pulse goes on at 0.29 and stops at 0.3, so the limit itself already counts as healed.
    EXPECT_FALSE(isShownAfter(0.3f, 0.1));
    mask->Play(0.5f);
    EXPECT_TRUE(isShownAfter(0.4f, 0.1));
    // Five seconds outlast any flash, so this blow must have started the pulse although a flash
    // was running.
    EXPECT_TRUE(isShownAfter(0.2f, 5));  // by a second blow within the flash
    EXPECT_FALSE(isShownAfter(0.5f, 0.1));
    mask->SetEnable(false);
    EXPECT_FALSE(isShownAfter(0.1f, 1));
}

TEST_F(Indicators, ABlowIntoMortalDangerIsRedAtOnce) {
    auto mask = Open<WarningMaskView>("WarningMask");
    auto rednessOfBlow = [&](float healthLeft) {
        // The comparison below may call its two sides in either order, so each blow starts afresh.
        mask->Init();
        mask->Play(healthLeft);
        Run(0.1);
        return mask->rend->alpha;
    };
    EXPECT_GT(rednessOfBlow(0.2f), 2 * rednessOfBlow(0.8f));
}

TEST_F(Indicators, APlateIsFaintWhileSomebodyIsBehindIt) {
    root->tag = "MainCamera";
    const auto plate = Box(panel, {400, 300}, 200, 60);
    plate->gameObject->Add<FaintBeforeFighters>();
    const auto fighter = Dummy();
    // The plate spans 300 to 500 around its centre at 400. 450 is behind it, while 520 is just
    // past its edge.
    for (auto [x, isFaint] : {std::pair{0, false}, {450, true}, {520, false}}) {
        battle::ModelOf(fighter)->SetPosition({float(x), 310});
        Run(0.3);
        EXPECT_EQ(plate->alpha < 0.5f, isFaint) << x;
    }
}

TEST_F(Indicators, HealthIsReadWhoeverIsBehindIt) {
    root->tag = "MainCamera";
    const auto corner = Box(panel, {400, 300}, 200, 60);
    corner->gameObject->Add<FaintBeforeFighters>();
    const auto hero = ui_services::Utils::InstantiatePrefab<HealthBarView>("GUIPrefabs/Dungeon/ArenaCharacterHealthBar",
                                                                           corner->gameObject);
    battle::ModelOf(Dummy())->SetPosition({450, 310});
    Run(0.3);
    // Name and slider both sit in the faint corner, yet only the name fades with it.
    EXPECT_LT(hero->lb_name->FinalAlpha(), 0.5f);
    EXPECT_NEAR(hero->slider->Get<Widget>()->FinalAlpha(), 1, 0.01f);
}

TEST_F(Indicators, SevenGoalsAreListedAndEachRowCountsItsOwn) {
    auto list = Open<DungeonObjectiveView>("DungeonObjectiveView");
    std::vector<Ref<StageGoal>> goals;
    for (int i = 0; i < 9; ++i) goals.push_back(Make<StageGoal>(i, "KillAllEnemy.3"));
    list->EnterStage(goals);
    auto rows = list->gameObject->AllBelow<DungeonObjectiveItemView>();
    ASSERT_EQ(rows.size(), 7u);
    EXPECT_EQ(rows[0]->Get<Widget>()->alpha, 0);  // no plate comes before its words

    // Goal 1 is offered to every row and only the row of that index may take it. Its count of 5 is
    // shown as 3/3, capped at the target.
    goals[1]->count = 5;
    for (auto& row : rows) row->UpdateData(goals[1]);
    EXPECT_FALSE(rows[0]->wgCompleted->Active());
    EXPECT_TRUE(rows[1]->wgCompleted->Active());
    EXPECT_TRUE(rows[1]->lb_content->text.ends_with("3/3[-]"));
}

TEST_F(Indicators, AGoalWithoutANumberIsCompleteWhenTheStageIsClear) {
    auto list = Open<DungeonObjectiveView>("DungeonObjectiveView");
    const auto everyone = Make<StageGoal>(0, "KillAllEnemy2");
    list->EnterStage({everyone});
    const auto row = list->gameObject->GetBelow<DungeonObjectiveItemView>();
    everyone->count = 10;
    row->UpdateData(everyone);
    // Without a number after a dot there is no target to reach, so even 10 kills leave the goal
    // open until OnClearStage.
    EXPECT_FALSE(row->wgCompleted->Active());
    row->OnClearStage(1);
    EXPECT_TRUE(row->wgCompleted->Active());
    // The same row is used again for the new stage and must lose its completed mark.
    list->EnterStage({Make<StageGoal>(0, "KillAllEnemy2")});
    EXPECT_FALSE(row->wgCompleted->Active());
}

}
}
