#pragma once
#include "game/app/localization.h"
#include "game/online/arena/arena_state.h"

// Four seasons in a row share a name and a picture, and a numeral tells them apart. After `cycle` names the first comes
// again. All count from 1.
namespace online {

inline int NameGroup(int seasonCount, int cycle) { return (seasonCount - 1) / 4 % cycle + 1; }
inline int PlaceInGroup(int seasonCount) { return seasonCount > 0 ? (seasonCount - 1) % 4 + 1 : 0; }

inline std::string SeasonName(std::string_view mode, int seasonCount, int cycle) {
    const std::string key = fmt::format("{}_SEASON_{}_NAME", mode, NameGroup(seasonCount, cycle));
    return app::LocalizationText::GetString(key) + " " + ArenaUtilities::ToRoman(PlaceInGroup(seasonCount));
}

}
