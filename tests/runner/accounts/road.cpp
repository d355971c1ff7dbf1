/*
 * Clears as many dungeons as the account's level calls for, walking node by node from node 0, and
 * then unlocks the features that count as open. The features come last, so that those which depend
 * on cleared dungeons are found open.
 */
#include "game/config/dungeon_config.h"
#include "game/doors/feature_unlock.h"
#include "game/dungeon/results/road_progress.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/world_map_utils.h"
#include "tests/runner/account.h"

namespace runner {
namespace {

using lobby::WorldMapUtils;

constexpr int levelAtEndOfNormal = 30;

// As far along the road as his level, and told of all that has opened on the way.
const AccountStep road("road", AccountStep::Progress, [](const AccountPlan& plan) {
    if (plan.IsNew()) return;
    auto hero = player_data::CurrentHero();
    auto dungeons = config::Dungeons();
    const int all = int(dungeons->DungeonIds().size());
    const int normal = all / int(engine::EnumMembers<config::ScenarioDifficulty>().size());
    // With 60 normal dungeons, level 15 clears 60 * 15 / 30 = 30, and level 45 would give 90 but
    // is held at 60. Multiplying first keeps the whole-number division from losing the fraction.
    const int cleared = plan.IsTop() ? all : std::min(normal, normal * plan.level / levelAtEndOfNormal);
    for (int count = 0, node = 0; count < cleared; ++count) {
        lobby::RoadProgress::ClearDungeonAndUnLockNextDungeon(node, 3, *hero->worldMapData, *dungeons);
        node = WorldMapUtils::GetNextNodeId(node, *dungeons);
    }
    for (auto feature : engine::EnumMembers<app::FeatureName>())
        if (lobby::FeatureUtils::IsUnlockFeature(feature)) hero->featureUnlocked->UnlockFeature(feature);
});

}
}
