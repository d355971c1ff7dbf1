#pragma once
#include "engine/core/callback.h"
#include <string>

namespace engine {

// The door to a network of advertisements: rewarded videos, and pictures that fill the screen for a while. Its events
// come on the main thread. Every showing of a video ends with either onRewarded or onShowFailed.
class AdNetwork : public Object {
public:
    struct Reward {
        std::string placement;
        std::string name;
        int amount = 0;
    };
    struct Failure {
        int code = 0;
        std::string description;
    };

    virtual void InitRewardedVideo(const std::string& appKey) = 0;
    virtual void ValidateIntegration() = 0;  // only logs
    virtual void OnApplicationPause(bool isPaused) = 0;
    virtual bool IsRewardedVideoAvailable() = 0;
    virtual void ShowRewardedVideo(const std::string& placement) = 0;

    CallbackList<bool> onAvailabilityChanged;
    CallbackList<> onOpened, onStarted, onEnded, onClosed;
    CallbackList<Reward> onRewarded;
    CallbackList<Failure> onShowFailed;

    virtual void InitInterstitial(const std::string& appKey) = 0;
    virtual void LoadInterstitial() = 0;
    virtual bool IsInterstitialReady() = 0;
    virtual void ShowInterstitial() = 0;  // ends with onClosed or onShowFailed

    struct InterstitialEvents {
        CallbackList<> onReady, onShowSucceeded, onClicked, onOpened, onClosed;
        CallbackList<Failure> onLoadFailed, onShowFailed;
    } interstitial;
};

}
