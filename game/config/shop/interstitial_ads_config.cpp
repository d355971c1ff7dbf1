/*
 * Declares the table of interstitial ads, with download allowed.
 */
#include "game/config/shop/interstitial_ads_config.h"

namespace config {

static const Tables<InterstitialAdsConfig> tables({.allowDownload = true});

}
