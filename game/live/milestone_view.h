#pragma once
#include "engine/ui/touch.h"
#include "game/dungeon/popups/win_popup.h"

namespace live {
using namespace engine;

// A reward on the way of an event, with what must have been collected for it (GUIPrefabs/Event/Milestone). Only those
// that can be claimed and those that come next take a tap, which the screen around them answers.
class MilestoneView : public Component {
    RECORD(MilestoneView, Component)
    FIELD(Ref<dungeon::DungeonRewardView>, reward);
    FIELD(Ref<Label>, lb_count);
    FIELD(Ref<GameObject>, wg_count);  // what holds the number
    FIELD(Ref<GameObject>, wg_claimable);
    FIELD(Ref<GameObject>, wg_mask);   // unless it is the next one or can be claimed
    FIELD(Ref<GameObject>, wg_ahead);  // over what isn't reached yet
    FIELD(Ref<GameObject>, wg_tick);

    struct State {
        bool next, claimed, reached;
    };
    void Show(const Ref<player_data::ItemInfo>& item, int threshold, State state);

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    Ref<GameObject> sparkles;
};

// The smallest threshold above a total; all milestones with it come next. None when all are reached.
template <class Row>
std::optional<int> NextThreshold(const std::vector<Row>& rows, int Row::*threshold, int total) {
    std::optional<int> next;
    for (auto& row : rows)
        if (row.*threshold > total) next = std::min(row.*threshold, next.value_or(row.*threshold));
    return next;
}

}
