#include "game/config/quests/daily_login_config.h"
#include "game/config/row_reader.h"

namespace config {

using live::DailyLoginGift;

static const Tables<DailyLoginConfig> tables;

void DailyLoginConfig::OnMapValue(std::string_view content) {
    auto& fallback = cache[0];
    for (auto& [key, gift] : lv1) fallback.push_back(gift);
    ReadNumberedSheets<DailyLoginGift>(content, "lv", [&](int level, Gifts gifts) {
        if (!cache.emplace(level, std::move(gifts)).second)
            Raise(ErrorKind::BadData, fmt::format("there are two sheets for level {}", level));
    });
    for (auto& [level, gifts] : cache) std::ranges::stable_sort(gifts, {}, &DailyLoginGift::day);
}

const DailyLoginConfig::Gifts& DailyLoginConfig::GetDailyLoginGifts(int characterLv) const {
    return std::prev(cache.upper_bound(std::max(characterLv, 0)))->second;
}

}
