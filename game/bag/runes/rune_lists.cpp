/*
 * Decides which runes a tab lists and in which order, as a filter that captures its tab and two
 * comparers that return a negative number when x comes first.
 */
#include "game/bag/runes/rune_lists.h"
#include "game/records/items/inventory.h"

namespace items {

bool IsOnRuneTab(RuneType type, RuneInventoryTabType tab) {
    using Tab = RuneInventoryTabType;
    switch (tab) {
        case Tab::OFFENSE: return type == RuneType::OFFENSE;
        case Tab::DEFENSE: return type == RuneType::DEFENSE;
        case Tab::SURVIVAL: return type == RuneType::SURVIVAL;
        case Tab::TACTIC: return type == RuneType::TACTIC;
        case Tab::ALL_EQUIPPABLE_RUNE:
        case Tab::RUNE: return RuneTypeExtends::FitsSocket(type);
        case Tab::ORE: return RuneTypeExtends::IsReforgeRune(type);
    }
    return false;
}

IGetCollectDataRule GetRuneWithTypeRule(RuneInventoryTabType tab) {
    return [tab](const Ref<ICollectData>& item) {
        auto rune = Cast<Rune>(item);
        return rune && IsOnRuneTab(rune->type, tab) && rune->count() > 0;
    };
}

static int LargerFirst(int x, int y) { return (y > x) - (y < x); }

int RuneComparer(const Ref<ICollectData>& x, const Ref<ICollectData>& y) {
    return LargerFirst(int(Cast<Rune>(x)->rarity), int(Cast<Rune>(y)->rarity));
}

int MixedRuneComparer(const Ref<ICollectData>& x, const Ref<ICollectData>& y) {
    // The type outweighs the rarity as long as rarities differ by less than 10. Type 1 with rarity
    // 3 gives 993 and type 2 with rarity 5 gives 985, so type 1 leads. The 1000 doesn't affect the
    // order.
    auto key = [](const Ref<Rune>& rune) { return int(rune->rarity) - 10 * int(rune->type) + 1000; };
    return LargerFirst(key(Cast<Rune>(x)), key(Cast<Rune>(y)));
}

}
