#pragma once
#include "engine/core/signal.h"
#include "game/config/event_tables.h"
#include "game/records/feature_unlocked.h"
#include "game/records/reasons.h"

// The window that opens the event war, its login, its shop and the daily challenge.
namespace live {
using namespace engine;

config::EventTimeInfo EventWindow();
bool IsEventOpen(app::FeatureName feature);  // it is unlocked, and the window open
bool IsWarRewardAhead();                     // or tokens bring the hero nothing any more
bool AreWarTokensSold();                     // while the window is open and they bring something

struct AddEventWarTokenParams {
    int value;
    player_data::RewardReason source;
};
class AddEventWarTokenSignal : public Signal<AddEventWarTokenParams> {};

class ShowDailyChallengePopupSignal : public Signal<> {};

}
