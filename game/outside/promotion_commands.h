#pragma once
#include "engine/core/signal.h"
#include "game/outside/cross_promotion.h"

// What the game makes of the page of other games: rewards, notices of failures, and events for analytics.
namespace services {
using namespace engine;

ENUM(CrossPromotionAction, Open = 0, InstallApp, ClaimReward, Close)
class CrossPromotionMetricSignal : public Signal<CrossPromotionAction, Ref<crosspromotion::CrossPromotionItemConfig>> {
};

class InitCrossPromotionCmd : public Command {
    void Execute() override;
};

}
