#pragma once
#include "engine/ui/lists.h"
#include "engine/ui/widgets.h"
#include "game/records/item_info.h"

// How the screens of arena and raid show rewards.
namespace online {
using namespace engine;

// A button of rewards, which beckons while one waits: its tweens run, and it sparkles.
class RewardButton {
public:
    RewardButton() = default;
    explicit RewardButton(Ref<GameObject> button);
    void Beckon(bool on);

private:
    Ref<GameObject> button, fx;
};

// One reward of a list (GUIPrefabs/Arena/RewardListItemView).
class RewardListItemView : public Component {
    RECORD(RewardListItemView, Component)
    FIELD(Ref<Label>, lb_number);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_name);
    FIELD(int, box) = 66;              // of the icon
    FIELD(std::string, beforeAmount);  // a card is named instead
    void Show(const player_data::ItemInfo& item);
};
void ShowRewards(const player_data::ItemList& rewards, const Ref<Table>& row);  // in the item views below that row
Color ColourOfPlace(int place);                                                 // from 0: the best three stand out

}
