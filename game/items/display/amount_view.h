/*
 * Pairs a sprite with a label for one item; Show fills and uncovers both, while Hide switches the
 * object off and keeps its content.
 */
#pragma once
#include "engine/ui/widgets.h"
#include "game/records/item_info.h"

namespace lobby {
using namespace engine;

// An icon with its amount.
class CharacterLevelUpRewardView : public Component {
    RECORD(CharacterLevelUpRewardView, Component)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_quantity);

    virtual void Show(const player_data::ItemInfo& item);
    void Hide() { gameObject->SetActive(false); }
};

}
