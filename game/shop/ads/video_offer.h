#pragma once
#include "engine/core/signal.h"

namespace shop {
using namespace engine;

// Offers something for video points. Whoever asks pays and delivers, when the player agrees.
struct ShowViewVideoAdsPopupParameter {
    int currentVod = 0;
    int vodRequire = 0;
    std::string desc;
    Callback<> cancel, confirm;
};
class ShowViewVideoAdsPopupSignal : public Signal<ShowViewVideoAdsPopupParameter> {};

}
