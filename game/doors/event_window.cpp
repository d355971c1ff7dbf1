/*
 * Answers whether the timed events can be entered and whether their tokens still have a use. The
 * window is asked of the remote settings at each call, and nothing is kept here.
 */
#include "game/doors/event_window.h"
#include "game/app/time_utils.h"
#include "game/config/remote/remote_settings.h"
#include "game/doors/feature_unlock.h"
#include "game/player_data/current_hero.h"

namespace live {

config::EventTimeInfo EventWindow() {
    auto [start, end] = config::FirebaseRemoteConfigUtils::GetDailyChallengeTime();
    config::EventTimeInfo window;
    window.startTime = start;
    window.endTime = end;
    return window;
}

bool IsEventOpen(app::FeatureName feature) {
    return lobby::FeatureUtils::IsUnlockFeature(feature) && EventWindow().IsOpen(app::TimeUtils::CurrentTime());
}

bool IsWarRewardAhead() {
    const int tokens = player_data::CurrentHero()->EventWarToken();
    // The comparison is strict: with rewards at 20 and 50 tokens, a hero with 49 has one ahead and
    // one with 50 has none.
    return std::ranges::any_of(config::GetConfig<config::EventWarConfig>()->GetListWarRewards(),
                               [&](auto& reward) { return reward.token > tokens; });
}

bool AreWarTokensSold() { return IsEventOpen(app::FeatureName::EventShop) && IsWarRewardAhead(); }

}
