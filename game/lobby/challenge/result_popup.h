#pragma once
#include "engine/ui/lists.h"
#include "game/dungeon/popups/win_popup.h"

namespace live {
using namespace engine;

class ChallengeEndParameters;

// The mode's own way on, beside those of every result.
class ChallengeWinButtonContainer : public Component {
    RECORD(ChallengeWinButtonContainer, Component)
    FIELD(Ref<GameObject>, btnChallenge);
    FIELD(Ref<Table>, table);
    void SetActiveButton(bool active);

protected:
    void OnCreate() override;
};

// How far a daily challenge went, and what it has paid.
class ChallengeWinPopup : public dungeon::ResultPopup {
    RECORD(ChallengeWinPopup, dungeon::ResultPopup)
    FIELD(Ref<Label>, lb_battleTime);
    FIELD(Ref<Label>, lb_rounds);
    FIELD(Ref<Label>, lb_stageName);
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<GameObject>, wg_rays);  // of a victory

    void Show(const Ref<ChallengeEndParameters>& end);
};

}
