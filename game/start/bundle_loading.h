#pragma once
#include "game/ui_services/assets_loader.h"

namespace start {
using namespace engine;

// Fetches the bundles that are missing or outdated, and opens them all. Where that fails, the player may try again or
// play on with what the game has.
class BundleLoadAssetsControlLogic : public ui_services::AbsLoadAssetControlLogic {
public:
    void LoadAssets(Callback<> onFinish) override;

private:
    void CheckSpace();
    void CheckConnection();
    Routine Reach(std::string address);
    void Download();
    void Open();
    void Ask(const std::string& problem, void (BundleLoadAssetsControlLogic::*retry)());

    Callback<> onFinish;
};

}
