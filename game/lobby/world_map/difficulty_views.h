#pragma once
#include "engine/ui/widgets.h"
#include "game/records/scenario_difficulty.h"
#include "game/ui_services/badge.h"

namespace lobby {
using namespace engine;

// The button of one difficulty. It tells why that can't be chosen, and warns of the death penalty.
class DifficultySelectionView : public Component {
    RECORD(DifficultySelectionView, Component)
    FIELD(config::ScenarioDifficulty, Difficulty) = config::ScenarioDifficulty::NORMAL;
    FIELD(Ref<Label>, lb_text);
    FIELD(Ref<GameObject>, btn_click);
    FIELD(Ref<GameObject>, btn_mask);  // shown while it is chosen

    bool disable = false;  // not in play yet
    CallbackList<config::ScenarioDifficulty> onSelect;
    void UpdateCurSelect(config::ScenarioDifficulty current);

protected:
    void OnCreate() override;

private:
    std::string Refusal() const;  // empty when it can be chosen
    void Click();
};

// On such a button: a star chest can be opened there.
class DifficultyNotify : public ui_services::AbsButtonNotify {
    RECORD(DifficultyNotify, AbsButtonNotify)
    bool IsNotify() override;
};

// The row of those buttons.
class CurrentDifficultyView : public Component {
    RECORD(CurrentDifficultyView, Component)
    void Init(config::ScenarioDifficulty difficulty) { Select(difficulty, true); }

protected:
    void OnCreate() override;

private:
    void Choose(config::ScenarioDifficulty difficulty) { Select(difficulty, false); }
    void Select(config::ScenarioDifficulty difficulty, bool isInit);

    std::vector<Ref<DifficultySelectionView>> difficultySelectionViews;
    config::ScenarioDifficulty Difficulty = config::ScenarioDifficulty::NORMAL;
};

}
