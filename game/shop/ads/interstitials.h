#pragma once
#include "engine/io/ads.h"
#include "game/config/shop/interstitial_ads_config.h"
#include "game/records/user_data.h"

namespace shop {
using namespace engine;

// The network's side of the pictures that fill the screen while a scene loads.
class MediationInterstitialSource : public Object {
public:
    MediationInterstitialSource(const std::string& mediationAppKey, Ref<AdNetwork> network);
    bool IsReady() { return network->IsInterstitialReady(); }
    void RequestNewAds() { network->LoadInterstitial(); }
    void Show(Callback<bool> answer);  // with whether one was shown
    void Leave();                      // the network, whose listeners hold this

private:
    void OnShowFailed(AdNetwork::Failure failure);
    void OnClosed();
    void Answer(bool shown) { Callback<bool>{callback}(shown); }
    Ref<AdNetwork> network;
    Callback<bool> callback;
};

// Shows an advertisement only when every requirement allows it. For each decision: Prepare, IsAvailable, Show.
class InterstitialAds : public Object {
public:
    class Requirement : public Object {
    public:
        virtual void Touch() {}  // a new decision begins
        virtual bool IsMet() = 0;
        virtual std::string Reason() = 0;  // why it is not met, for the log
        virtual void OnAdsShown() {}       // or failed to show
    };

    InterstitialAds(const std::string& mediationAppKey, Ref<AdNetwork> network);
    ~InterstitialAds() override { mediationSource->Leave(); }
    static const Ref<InterstitialAds>& Instance() { return instance; }  // none unless the factory has made it
    static void SetInstance(Ref<InterstitialAds> ads) { instance = std::move(ads); }

    void AddRequirement(const Ref<Requirement>& requirement);  // after those before it; none is passed over
    void Prepare();
    void RequestNewAds() { mediationSource->RequestNewAds(); }
    bool IsAvailable();
    void Show(Callback<bool> callback);

private:
    void Shown(const Callback<bool>& callback, bool shown);
    static inline Ref<InterstitialAds> instance;
    Ref<MediationInterstitialSource> mediationSource;
    std::vector<Ref<Requirement>> requirements;
    bool prepared = false;
};

// ---- What is required

class MediationReadyRequirement : public InterstitialAds::Requirement {
public:
    explicit MediationReadyRequirement(Ref<MediationInterstitialSource> source) : source(std::move(source)) {}
    bool IsMet() override { return source->IsReady(); }
    std::string Reason() override { return "The mediation network's interstitial is not ready"; }

private:
    Ref<MediationInterstitialSource> source;
};

class CooldownRequirement : public InterstitialAds::Requirement {
public:
    explicit CooldownRequirement(std::int64_t cooldownInSeconds) : cooldownInSeconds(cooldownInSeconds) {}
    bool IsMet() override;
    std::string Reason() override { return "Not yet cooldown"; }
    void OnAdsShown() override;

private:
    std::int64_t cooldownInSeconds;
    std::int64_t lastTimeShow = 0;
};

// Asks a web service for the player's country until it is known.
class CountryRequirement : public InterstitialAds::Requirement {
public:
    struct Lists {
        std::vector<std::string> black;  // counts only without the other
        std::vector<std::string> white;
        bool Allow(const std::string& code) const;
    };
    CountryRequirement(Ref<player_data::UserData> account, Lists lists);
    bool IsMet() override { return lists.Allow(account->interstitialData.countryCode); }
    std::string Reason() override;

private:
    Ref<player_data::UserData> account;
    Lists lists;
};

class IapRequirement : public InterstitialAds::Requirement {
public:
    explicit IapRequirement(Ref<player_data::UserData> account) : account(std::move(account)) {}
    bool IsMet() override { return account->validPurchasedProducts.empty(); }
    std::string Reason() override { return "User already bought IAP"; }

private:
    Ref<player_data::UserData> account;
};

class RateRequirement : public InterstitialAds::Requirement {
public:
    explicit RateRequirement(float rate) : rate(std::clamp(rate, 0.0f, 1.0f)) {}
    void Touch() override;
    bool IsMet() override { return hit; }
    std::string Reason() override { return "Rate requirement not met (missed)"; }

private:
    float rate;
    bool hit = false;
};

class UserLevelRequirement : public InterstitialAds::Requirement {
public:
    UserLevelRequirement(std::vector<int> levelRange, Ref<player_data::MainCharacterData> hero)
        : levelRange(std::move(levelRange)), mcd(std::move(hero)) {}
    bool IsMet() override;
    std::string Reason() override;

private:
    int Level() const;
    std::vector<int> levelRange;
    Ref<player_data::MainCharacterData> mcd;
};

// ---- The set-up. The game doesn't run it, so its loading screens show no advertisements.

struct InterstitialAdsFactory {
    std::string mediationAppKey;
    Ref<AdNetwork> network;
    config::InterstitialAdsConfigStructure config;
    Ref<player_data::UserData> userData;
    void Produce() const;
};

class InitInterstitialAdsCommand : public Command {
public:
    void Execute() override;
};

}
