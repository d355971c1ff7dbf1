#pragma once
#include "engine/ui/widgets.h"
#include "game/dungeon/results/run_results.h"

namespace dungeon {

class DungeonWinButtonX2 : public Component {
    RECORD(DungeonWinButtonX2, Component)
    FIELD(Ref<Label>, lb_multiple);
    void Promise(int amount, const char* kind);
};

// Three offers for a video point each: more experience, more souls, and a second piece like the best that dropped.
class DungeonWinBonusRewardContainer : public Component {
    RECORD(DungeonWinBonusRewardContainer, Component)
    FIELD(Ref<DungeonWinButtonX2>, btn_exp);
    FIELD(Ref<DungeonWinButtonX2>, btn_soul);
    FIELD(Ref<GameObject>, btn_equipment);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Sprite>, sp_quality);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<GameObject>, lb_leave);  // above the ways out, as long as an offer can be had

    void Show(const Ref<DungeonWinParameter>& result);
    void HideButton(BonusItemType type);
    void Hide();

protected:
    void OnCreate() override;
    void OnFrame() override { Invite(); }  // a video point may return meanwhile

private:
    void ShowItemOffer();
    void Invite();
    Ref<GameObject> ButtonOf(BonusItemType type) const;
    Ref<DungeonWinParameter> parameter;
    std::vector<Ref<GameObject>> sparks;
};

}
