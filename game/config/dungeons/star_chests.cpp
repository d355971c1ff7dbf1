/*
 * Groups the star chests by map and difficulty when the table is read, so that a lookup needs only
 * the joined key.
 */
#include "game/config/dungeons/star_chests.h"
#include "game/config/reading/rows.h"

namespace config {

static const Tables<ScenarioStarChestConfig> tables({.allowDownload = true});

static std::string KeyOf(int mapId, ScenarioDifficulty difficulty) {
    return std::to_string(mapId) + "_" + ToText(difficulty);
}
void ScenarioStarChestConfig::OnMapValue(std::string_view) {
    for (auto& [key, chest] : chests) cache[KeyOf(chest->mapId, chest->GetDifficulty())].push_back(chest);
    // The sort is stable, so chests that ask for equally many stars keep the order in which the
    // loop above added them.
    for (auto& [key, list] : cache) std::ranges::stable_sort(list, {}, &ScenarioStarChestRewardInfo::requireStar);
}
const std::vector<Ref<ScenarioStarChestRewardInfo>>& ScenarioStarChestConfig::GetChestRewardInfos(
    int mapId, ScenarioDifficulty difficulty) const {
    return ListOf(cache, KeyOf(mapId, difficulty));
}

}
