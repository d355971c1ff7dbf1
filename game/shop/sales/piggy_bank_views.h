#pragma once
#include "engine/ui/lists.h"
#include "game/records/bought_data.h"

namespace shop {

// The main screen's button to one of the banks: its level, and how much it holds.
class MainScenePiggyBank : public Component {
    RECORD(MainScenePiggyBank, Component)
    FIELD(shop::PiggyBankType, PiggyBankType) = shop::PiggyBankType::SOUL;
    FIELD(Ref<Label>, lb_quantity);
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Sprite>, sp_icon);

    void Active();                             // only for a bank that can still be broken
    static std::string Shortened(int amount);  // 25K
};

}
