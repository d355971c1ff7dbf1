/*
 * Shows rewarded videos through an ad network and tells the caller how it went. The controller
 * creates the service on start, and the service turns the network's events into a result. A
 * request goes from ShowVideoReward to the service and the network, and the answer comes back
 * through Finish, which lifts the input blocker, calls the waiting callback and asks for the next
 * video. One callback waits at each level, so one video is handled at a time.
 */
#include "game/shop/ads/ad_controller.h"
#include "engine/core/guard.h"
#include "engine/ui/video_stand_in.h"
#include "game/app/application_handler.h"
#include "game/app/signals.h"
#include "game/ui_services/common_popups.h"

namespace shop {

using app::ApplicationHandler;
using app::SignalManager;

static Registered<AdController> registered;

// ---- The network

MediationAdsService::MediationAdsService(std::string mediationAppKey, Ref<AdNetwork> network)
    : mediationAppKey(std::move(mediationAppKey)), network(std::move(network)) {}

// The pause and resume handlers pass the app's state on to the network, true for paused.
void MediationAdsService::Initialize() {
    Log("MediationAdsService: Initialize");
    ApplicationHandler::onPause.Add(this, [this] { network->OnApplicationPause(true); });
    ApplicationHandler::onResume.Add(this, [this] { network->OnApplicationPause(false); });
    network->InitRewardedVideo(mediationAppKey);
    network->ValidateIntegration();
    ListenToNetwork();
}

// Only the three handlers bound to the service change its state or answer; the others just log.
void MediationAdsService::ListenToNetwork() {
    network->onOpened.Add([] { Log("RewardedVideoAdOpenedEvent"); });
    network->onClosed.Add([] { Log("RewardedVideoAdClosedEvent"); });
    network->onAvailabilityChanged.Add(this, &MediationAdsService::AvailabilityChanged);
    network->onStarted.Add([] { Log("RewardedVideoAdStartedEvent"); });
    network->onEnded.Add([] { Log("RewardedVideoAdEndedEvent"); });
    network->onRewarded.Add(this, &MediationAdsService::Rewarded);
    network->onShowFailed.Add(this, &MediationAdsService::ShowFailed);
}

void MediationAdsService::AvailabilityChanged(bool available) {
    Log("RewardedVideoAvailabilityChangedEvent, available: {}", available);
    isVideoAvailable = available;
}

void MediationAdsService::RequestRewardVideo() {
    isVideoAvailable = network->IsRewardedVideoAvailable();
    Log("RequestRewardVideo, available: {}", isVideoAvailable);
}

// A remembered yes holds until an event or a request changes it, while a remembered no is checked
// with the network again each time.
bool MediationAdsService::IsRewardVideoAlready() {
    if (!isVideoAvailable) isVideoAvailable = network->IsRewardedVideoAvailable();
    return isVideoAvailable;
}

// The callback is stored before the network is called, so that it is in place even if the result
// arrives during the call.
void MediationAdsService::ShowRewardVideo(Callback<RewardVideoResult> callback) {
    onResult = std::move(callback);
    network->ShowRewardedVideo("GeneralPlacement");
}

void MediationAdsService::Rewarded(AdNetwork::Reward reward) {
    Log("RewardedVideoAdRewardedEvent, placement: {}, reward: {}, amount: {}", reward.placement, reward.name,
        reward.amount);
    // The member is emptied before the call. The receiver may thus start another video and store a
    // new callback without losing it afterwards.
    std::exchange(onResult, {})(RewardVideoResult::Success);
}

void MediationAdsService::ShowFailed(AdNetwork::Failure failure) {
    Log("RewardedVideoAdShowFailedEvent, code: {}, description: {}", failure.code, failure.description);
    std::exchange(onResult, {})(RewardVideoResult::Failed);
}

// ---- The controller

void AdController::OnCreate() {
    // The object outlives scene changes, so the reference that Instantiate hands out stays good
    // from one scene to the next.
    gameObject->KeepThroughScenes();
    adController = Ref(this);
}

void AdController::OnStart() {
    // An exception during the set-up is caught here, and the start goes on to the request.
    Guard(LogLevel::Error, [&] { Initialize(); });
    RequestVideoReward();
}

// The network's listeners hold the service, which holds the network.
void AdController::OnDestroy() {
    // Without a service nothing was bound. Otherwise clearing these three events breaks the
    // circle; the listeners that only log hold no object and can stay.
    if (!mediationAdsService) return;
    network->onAvailabilityChanged.Clear();
    network->onRewarded.Clear();
    network->onShowFailed.Clear();
}

void AdController::Initialize() {
    if (!network) network = Make<VideoStandIn>();
    mediationAdsService = Make<MediationAdsService>(mediationAppKey, network);
    // The service is held twice: the list serves set-up and requests, the separate field serves
    // showing.
    adsServices.push_back(mediationAdsService);
    for (auto& service : adsServices) service->Initialize();
}

void AdController::RequestVideoReward() {
    Guard(LogLevel::Error, [&] {
        for (auto& service : adsServices)
            if (!service->IsRewardVideoAlready()) service->RequestRewardVideo();
    });
}

// Rates outside 0 to 1 are pulled to the nearer end: 1.4 becomes 1 and -0.2 becomes 0.
void AdController::AdjustMediationVideoRewardHitRate(float rate) {
    mediationVideoHitRate = std::clamp(rate, 0.0f, 1.0f);
    Log("Rewarded video hit rate: {}", mediationVideoHitRate);
}

void AdController::ShowVideoReward(Callback<RewardVideoResult> onResult) {
    // Stored first, since each way out of this method leads to Finish, which takes the callback
    // from here.
    pending = std::move(onResult);
    try {
        if (mediationAdsService->IsRewardVideoAlready()) {
            // As the front popup, the blocker keeps the back key from the screens behind the video.
            SignalManager::Get<ui_services::ShowBlockInputPopupSignal>()->Dispatch();
            return mediationAdsService->ShowRewardVideo({this, &AdController::Finish});
        }
    } catch (const std::exception& error) {
        // After an exception the flow drops to the last line, so the caller hears Failed just as
        // when no video is ready.
        LogException(error, "rewarded video");
    }
    Finish(RewardVideoResult::Failed);
}

// It also runs when no video was ready and no blocker was shown; the hide signal is sent
// regardless. The callback is taken out before it is called, so a new ShowVideoReward from within
// it keeps its own.
void AdController::Finish(RewardVideoResult result) {
    SignalManager::Get<ui_services::HideBlockInputPopupSignal>()->Dispatch();
    std::exchange(pending, {})(result);
    RequestVideoReward();
}

}
