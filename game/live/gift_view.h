#pragma once
#include "engine/ui/widgets.h"

namespace player_data {
class ItemInfo;
}

namespace live {
using namespace engine;

// A reward at a glance: its icon, in a box of that size around the middle of its parent, and what a player calls it:
// an amount, or the name of a card, of a material. True: it is an amount.
bool ShowGift(const player_data::ItemInfo& gift, const Ref<Sprite>& icon, const Ref<Label>& name, int box = 82);

}
