/*
 * Sorts the login gifts into brackets by lowest level, and finds a hero's bracket by his level.
 */
#include "game/config/quests/daily_login_config.h"
#include "engine/core/lists.h"
#include "game/config/reading/row_reader.h"

namespace config {

using live::DailyLoginGift;

static const Tables<DailyLoginConfig> tables;

void DailyLoginConfig::OnMapValue(std::string_view content) {
    // The floor for levels below the lowest numbered sheet; without it the look-up could step back
    // past the beginning.
    cache[0] = ValuesOf(lv1);
    ReadNumberedSheets<DailyLoginGift>(content, "lv", [&](int level, Gifts gifts) {
        if (!cache.emplace(level, std::move(gifts)).second)
            Raise(ErrorKind::BadData, fmt::format("there are two sheets for level {}", level));
    });
    for (auto& [level, gifts] : cache) std::ranges::stable_sort(gifts, {}, &DailyLoginGift::day);
}

const DailyLoginConfig::Gifts& DailyLoginConfig::GetDailyLoginGifts(int characterLv) const {
    // With brackets 0, 1, 10 and 20, level 15 finds 20 as the next above and steps back to 10.
    return std::prev(cache.upper_bound(std::max(characterLv, 0)))->second;
}

}
