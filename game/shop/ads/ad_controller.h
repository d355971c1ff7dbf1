#pragma once
#include "engine/io/ads.h"
#include "engine/scene/scene.h"

namespace shop {
using namespace engine;

ENUM(RewardVideoResult, Success = 0, Failed)

class IAdsService : public Object {
public:
    virtual void Initialize() = 0;
    virtual void RequestRewardVideo() = 0;
    virtual bool IsRewardVideoAlready() = 0;
    virtual void ShowRewardVideo(Callback<RewardVideoResult> onResult) = 0;
};

class MediationAdsService : public IAdsService {
public:
    MediationAdsService(std::string mediationAppKey, Ref<AdNetwork> network);
    void Initialize() override;
    void RequestRewardVideo() override;
    bool IsRewardVideoAlready() override;
    void ShowRewardVideo(Callback<RewardVideoResult> onResult) override;

private:
    void ListenToNetwork();
    void AvailabilityChanged(bool available);
    void Rewarded(AdNetwork::Reward reward);
    void ShowFailed(AdNetwork::Failure failure);

    std::string mediationAppKey;
    Ref<AdNetwork> network;
    bool isVideoAvailable = false;
    Callback<RewardVideoResult> onResult;
};

// Brings the rewarded videos up when the game starts, and shows them. Features don't call it: they ask for a payment in
// video points.
class AdController : public Component {
    RECORD(AdController, Component)
    FIELD(std::string, mediationAppKey);
    FIELD(float, mediationVideoHitRate) = 0.3f;
    Ref<AdNetwork> network;  // the stand-in, unless one is given before it starts

    static Ref<AdController> Instantiate() { return adController; }  // none before the first scene
    void AdjustMediationVideoRewardHitRate(float rate);
    void ShowVideoReward(Callback<RewardVideoResult> onResult);  // answers once

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void Initialize();
    void RequestVideoReward();
    void Finish(RewardVideoResult result);

    static inline Ref<AdController> adController;
    std::vector<Ref<IAdsService>> adsServices;
    Ref<MediationAdsService> mediationAdsService;
    Callback<RewardVideoResult> pending;
};

}
