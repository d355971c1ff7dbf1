/*
 * Declares the row, the two lists and the victory popup that present contributors' damage. Both
 * lists share one row type: the list beside the battle refills itself on a timer, while the
 * popup's list is filled when the popup hands it the result.
 */
#pragma once
#include "engine/ui/lists.h"
#include "game/dungeon/popups/win_popup.h"
#include "game/online/raid/raid_battle.h"
#include "game/online/raid/raid_results.h"

// How much damage each hero has dealt: beside the battle, and in the popup of a victory.
namespace online {

class RaidBattleContributeStatView : public Component {
    RECORD(RaidBattleContributeStatView, Component)
    FIELD(Ref<Label>, lbRank);
    FIELD(Ref<Label>, lbName);
    FIELD(Ref<Label>, lbDmg);
    FIELD(Color, firstColor);
    FIELD(Color, baseColor);
    void Show(int rank, int level, const std::string& name, float damage);  // no level: only the rest
    void Show(const std::string& name, float damage) { Show(0, 0, name, damage); }
    void Hide() { gameObject->SetActive(false); }
};

class RaidBattleContributeView : public Component {
    RECORD(RaidBattleContributeView, Component)
    FIELD(Ref<Table>, container);

protected:
    // Fixed at three, unlike the popup's list, whose length comes from the config.
    static constexpr int MAX_CONTRIBUTOR = 3;
    static constexpr float UPDATE_INTERVAL = 0.5f;
    void OnCreate() override;
    void OnFrame() override;

private:
    void Refresh();
    std::vector<Ref<RaidBattleContributeStatView>> statViews;
    // Starting at 0 makes the first refresh come at once instead of after a full interval.
    float delayCountdown = 0;
};

class RaidWinRankView : public Component {
    RECORD(RaidWinRankView, Component)
    FIELD(Ref<Table>, container);
    void Show(const RaidWinParameter& parameter);

protected:
    void OnCreate() override;

private:
    std::vector<Ref<RaidBattleContributeStatView>> statViews;
};

// One field bears the name of its own type, which is why that type is written with its namespace.
class RaidWinPopup : public dungeon::ResultPopup {
    RECORD(RaidWinPopup, dungeon::ResultPopup)
    FIELD(Ref<online::RaidWinRankView>, RaidWinRankView);
    FIELD(Ref<Label>, lb_battleTime);
    FIELD(Ref<Label>, lb_stageName);
    FIELD(Ref<Label>, lb_rank);
    FIELD(Ref<Sprite>, sp_rankBg);

    void Show(const Ref<RaidWinParameter>& parameter);
    void DisableAnotherView();
};

}
