#pragma once
#include "engine/core/signal.h"

namespace shop {
using namespace engine;

// Offers something for video points. If the player agrees, `confirm` has to take the points and deliver.
struct ShowViewVideoAdsPopupParameter {
    int currentVod = 0;
    int vodRequire = 0;
    std::string desc;
    Callback<> cancel, confirm;
};
class ShowViewVideoAdsPopupSignal : public Signal<ShowViewVideoAdsPopupParameter> {};

}
