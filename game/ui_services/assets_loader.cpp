/*
 * Runs each request as a coroutine that reports through the request's callbacks. A row of requests
 * yields to the single Run for each entry in turn, so the next one starts only when the last has
 * ended.
 */
#include "game/ui_services/assets_loader.h"
#include "engine/core/log.h"

namespace ui_services {

void ResourcesSubSystem::Load(const Ref<LoadAssetRequest>& request) {
    app::VORNCoroutiner::StartCoroutine(Run(request));
}
void ResourcesSubSystem::Load(const Ref<LoadMultiAssetsRequest>& request) {
    app::VORNCoroutiner::StartCoroutine(Run(request));
}

Routine ResourcesSubSystem::Run(Ref<LoadAssetRequest> request) {
    auto& path = request->resourcePath;
    auto asset = Assets::AtHand(path);
    if (!asset) {
        request->assetProgressDelegate(path, 0);
        co_yield NextFrame{};
        asset = Assets::Load(path);
    }
    if (asset) {
        request->assetProgressDelegate(path, 1);
        request->assetSuccessDelegate(asset);
    } else {
        LogError("there is no asset {}", path);
        request->assetFailureDelegate(path);
    }
}

Routine ResourcesSubSystem::Run(Ref<LoadMultiAssetsRequest> row) {
    for (auto& request : row->request) {
        co_yield Run(request);
        // Run hands back no result, so success is read from whether the asset is now at hand. The
        // failed request has already called its own failure callback.
        if (Assets::AtHand(request->resourcePath)) continue;
        row->AssetFailureDelegate(request->resourcePath);
        co_return;
    }
    row->MultiAssetsCompleteDelegate();
}

}
