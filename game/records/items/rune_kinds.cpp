/*
 * Ranks a rune rarity and steps to its neighbours by searching the list of enum members, so the
 * values may have gaps.
 */
#include "game/records/items/rune_kinds.h"
#include <algorithm>

namespace items {

int RuneRarityMethods::Position(RuneRarity rarity) {
    auto all = EnumMembers<RuneRarity>();
    auto found = std::ranges::find(all, rarity);
    return found == all.end() ? 0 : int(found - all.begin()) + 1;
}

RuneRarity RuneRarityMethods::Higher(RuneRarity rarity) {
    auto all = EnumMembers<RuneRarity>();
    // The binary search needs the members in ascending order. It finds the first one above the
    // given value, which need not be a member itself.
    auto higher = std::ranges::upper_bound(all, rarity);
    if (higher == all.end())
        Raise(ErrorKind::InvalidOperation, "Rarity '" + ToText(rarity) + "' is highest. There is no higher rarity");
    return *higher;
}

RuneRarity RuneRarityMethods::Lower(RuneRarity rarity) {
    auto all = EnumMembers<RuneRarity>();
    auto notLower = std::ranges::lower_bound(all, rarity);
    if (notLower == all.begin())
        Raise(ErrorKind::InvalidOperation, "Rarity '" + ToText(rarity) + "' is lowest. There is no lower rarity");
    return *std::prev(notLower);
}

}
