#pragma once
#include "engine/scene/context.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"

// What a stage asks of the player, and how long he has for it.
namespace dungeon {
using namespace engine;

class StageGoal;
namespace Configs {
class Stage;
}

// One goal with its count.
class DungeonObjectiveItemView : public View {
    RECORD(DungeonObjectiveItemView, View)
    FIELD(Color, colorUpdate);
    FIELD(Color, colorCompleted);
    FIELD(Ref<Label>, lb_content);
    FIELD(Ref<Label>, text);  // the word that flies by: new, updated or complete
    FIELD(Ref<GameObject>, wgCompleted);
    FIELD(Ref<TweenAlpha>, tweenAlpha);        // of the flying word
    FIELD(Ref<TweenPosition>, tweenPosition);  // of the flying word

    void Show(const Ref<StageGoal>& shown);
    void UpdateData(Ref<StageGoal> counted);  // if it is the one shown
    void OnClearStage(int order);             // completes a goal that has no number to reach

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    void Write(bool update);
    Routine Animate(float delay, bool complete);

    Ref<StageGoal> goal;
    bool isStageClear = false;
};

class DungeonObjectiveView : public View {
    RECORD(DungeonObjectiveView, View)
    FIELD(Ref<GameObject>, table);

    void EnterStage(std::vector<Ref<StageGoal>> goals);  // the first seven
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    std::vector<Ref<DungeonObjectiveItemView>> objectiveItemViews;
};

// A stage's countdown: a small clock, and a large number at its beginning and in its last ten seconds.
class DungeonStageLosingConditionView : public View {
    RECORD(DungeonStageLosingConditionView, View)
    FIELD(Ref<GameObject>, container);
    FIELD(Ref<Label>, lb_time);
    FIELD(Ref<Widget>, plate);  // behind it
    FIELD(Ref<Label>, lb_timeInTween);
    FIELD(Ref<engine::PlayTween>, PlayTween);  // group 1 pops the large number up, 2 takes it away
    FIELD(Ref<TweenPosition>, tweenPosition);
    FIELD(Ref<GameObject>, start);
    FIELD(Ref<GameObject>, end);
    FIELD(Ref<GameObject>, finish);  // the last ten seconds stand here, below all faces and between the controls

    void OnEnterStage(int order);
    void EnterStage(const Configs::Stage& stage);
    void OnDungeonUpdate(float deltaTime);
    float TimeLeft() const { return time; }
    bool IsShown() const;  // below the time played
    void OnClearStage() { container->SetActive(false); }

protected:
    void OnCreate() override;

private:
    void ShowTimeLeft();
    void PlayEffectTime(int seconds);
    void FlyToClock();
    void ShowLargeNumber();

    float time = 0;
    bool isShort = false;
};

}
