/*
 * Runs the download of asset bundles as a chain of steps: space, connection, download, opening.
 * Each step starts the next one when it succeeds, and otherwise asks the player, whose answer
 * either repeats that step or jumps to Open. All ways therefore lead to Open, which is the one
 * place that calls onFinish.
 */
#include "game/start/bundle_loading.h"
#include "engine/io/device.h"
#include "engine/io/web.h"
#include "game/app/coroutiner.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/start/title_scene.h"
#include "game/outside/asset_bundles.h"
#include "game/ui_services/common_popups.h"

namespace start {

using app::LocalizationText;
using app::Service;
using app::SignalManager;
using services::AssetBundleManager;

static Ref<AssetBundleManager> Bundles() { return Service::Get<AssetBundleManager>(); }

void BundleLoadAssetsControlLogic::LoadAssets(Callback<> whenFinished) {
    onFinish = std::move(whenFinished);
    if (Bundles()->AssetBundleRequireDownload().empty()) Open();
    else CheckSpace();
}

// The first button always plays on through Open; the second calls the given step again.
void BundleLoadAssetsControlLogic::Ask(const std::string& problem, void (BundleLoadAssetsControlLogic::*retry)()) {
    SignalManager::Get<ui_services::ShowConfirmPopupSignal>()->Dispatch({problem,
                                                                         LocalizationText::GetString("BTN_PLAY_ON"),
                                                                         LocalizationText::BTN_RETRY,
                                                                         {this, &BundleLoadAssetsControlLogic::Open},
                                                                         {this, retry}});
}

void BundleLoadAssetsControlLogic::CheckSpace() {
    int total = 0;
    // Bundles of 30 and 50 need 80: free storage of 80 is enough, while 79 brings up the question.
    for (auto& bundle : Bundles()->AssetBundleRequireDownload()) total += bundle.size;
    if (device::FreeStorage() >= total) return CheckConnection();
    Ask(LocalizationText::Format("NOT_ENOUGH_SPACE", total), &BundleLoadAssetsControlLogic::CheckSpace);
}

void BundleLoadAssetsControlLogic::CheckConnection() {
    // Only the first bundle's host is tried. The list must not be empty here, which LoadAssets
    // sees to before the chain starts.
    app::VORNCoroutiner::StartCoroutine(Reach(Bundles()->AssetBundleRequireDownload().front().host));
}

// Any answer will do.
Routine BundleLoadAssetsControlLogic::Reach(std::string address) {
    auto request = WebRequest::Get(address);
    co_yield Until([request] { return request->Done(); });
    // Status 0 means that no answer came. Even a 404 proves that the host can be reached.
    if (request->Status() != 0) Download();
    else Ask(LocalizationText::GetString("NO_INTERNET"), &BundleLoadAssetsControlLogic::CheckConnection);
}

void BundleLoadAssetsControlLogic::Download() {
    Bundles()->DownloadAssetBundles(
        {this, &BundleLoadAssetsControlLogic::Open},
        {this, [this](const std::string& error) { Ask(error, &BundleLoadAssetsControlLogic::Download); }},
        [](float progress) { SignalManager::Get<DownloadDynamicAssetProgressSignal>()->Dispatch(progress); });
}

// Pictures that the title has shown already change where they are.
static void RenewAtlas(Atlas& shown, const Atlas& fresh) {
    shown.page = fresh.page;
    shown.scale = fresh.scale;
    shown.sprites = fresh.sprites;
    shown.texture = fresh.texture;
    shown.MarkAsChanged();
}

void BundleLoadAssetsControlLogic::Open() {
    // Gathered before LoadBundles, since afterwards the same path may lead to another atlas.
    std::vector<Ref<Atlas>> shown;
    for (auto& path : Assets::Folder("Atlases/Icon")) {
        if (auto atlas = Cast<Atlas>(Assets::AtHand(path))) shown.push_back(atlas);
    }
    Bundles()->LoadBundles();
    for (auto& atlas : shown) {
        auto fresh = Assets::Load<Atlas>(atlas->path);
        // The old object is filled with the new content rather than replaced, so whoever holds it
        // sees the change. If the path still gives the same atlas, there is nothing to copy.
        if (fresh && fresh != atlas) RenewAtlas(*atlas, *fresh);
    }
    onFinish();
}

}
