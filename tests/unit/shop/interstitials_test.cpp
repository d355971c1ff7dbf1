/*
 * Checks when an interstitial ad may be shown, with a network class that merely flips a flag and
 * counts. The factory builds the shared InterstitialAds instance from the settings and the
 * account, Prepare() takes the decision, and IsAvailable() and Show() rely on it, so Prepare() has
 * to come before them. The tests raise the network's callbacks by hand to play an ad that failed
 * or was closed. The last test starts an AdController whose videos cannot be set up.
 */
#include "game/shop/ads/interstitials.h"
#include "game/app/application_handler.h"
#include "game/shop/ads/ad_controller.h"
#include "tests/unit/bag/smithy.h"

using namespace shop;
using namespace engine;

namespace {

struct Network : AdNetwork {
    void InitRewardedVideo(const std::string&) override {}
    void ValidateIntegration() override {}
    void OnApplicationPause(bool) override {}
    bool IsRewardedVideoAvailable() override { return false; }
    void ShowRewardedVideo(const std::string&) override {}
    void InitInterstitial(const std::string&) override {}
    // An ad is ready as soon as it is loaded and used up when shown, so isReady turning true again
    // proves that another load was asked for.
    void LoadInterstitial() override { isReady = true; }
    bool IsInterstitialReady() override { return isReady; }
    void ShowInterstitial() override {
        isReady = false;
        ++shows;
    }
    bool isReady = false;
    int shows = 0;
};

struct Interstitials : Smithy {
    Interstitials() {
        SetClock(1'000'000);
        account = app::Service::Get<player_data::UserData>();
        account->interstitialData.countryCode = "VN";
        settings.cooldown = 120;
        settings.rate = 1;
        settings.levelRange = {1, 5};
    }
    // The instance is static and would otherwise last into the next test.
    ~Interstitials() override { InterstitialAds::SetInstance({}); }
    bool IsAvailable() {
        // A new instance is produced on every call, so that settings changed since the last one
        // count.
        InterstitialAdsFactory{"key", network, settings, account}.Produce();
        InterstitialAds::Instance()->Prepare();
        return InterstitialAds::Instance()->IsAvailable();
    }
    Ref<Network> network = Make<Network>();
    config::InterstitialAdsConfigStructure settings;
    Ref<player_data::UserData> account;
};

}

TEST_F(Interstitials, EveryRequirementCanForbidThem) {
    EXPECT_TRUE(IsAvailable());
    settings.countryBlackList = {"VN"};
    EXPECT_FALSE(IsAvailable());
    // The country is now on both lists, and the white list wins.
    settings.countryWhiteList = {"VN"};
    EXPECT_TRUE(IsAvailable());
    settings.levelRange = {2, 5};
    EXPECT_FALSE(IsAvailable());
    // Both ends of the range belong to it: {1, 1} admits the hero whom {2, 5} kept out.
    settings.levelRange = {1, 1};
    EXPECT_TRUE(IsAvailable());
    settings.rate = 0;
    EXPECT_FALSE(IsAvailable());
    settings.rate = 1;
    account->validPurchasedProducts = {"bought once"};
    EXPECT_FALSE(IsAvailable());
}

TEST_F(Interstitials, OneThatFailedMakesTheNextWaitToo) {
    ASSERT_TRUE(IsAvailable());
    auto ads = InterstitialAds::Instance();
    std::vector<bool> answers;
    auto show = [&] { ads->Show([&](bool shown) { answers.push_back(shown); }); };
    show();
    network->interstitial.onShowFailed({1, "no picture"});
    EXPECT_EQ(answers, std::vector{false});
    // Set by hand, so that the cooldown alone decides below. After a failure at 1,000,000 with a
    // cooldown of 120, second 1,000,120 is still too early and 1,000,121 is not.
    network->isReady = true;
    SetClock(1'000'120);
    EXPECT_FALSE(ads->IsAvailable());
    SetClock(1'000'121);
    EXPECT_TRUE(ads->IsAvailable());

    show();  // without a new decision
    // The network was not asked again, yet the caller still gets his answer, the second false in
    // the list below.
    EXPECT_EQ(network->shows, 1);
    ads->Prepare();
    show();
    network->interstitial.onClosed();
    EXPECT_EQ(answers, (std::vector{false, false, true}));
    EXPECT_TRUE(network->isReady);
}

TEST_F(Interstitials, VideosThatCannotStartAreNoFailedStartOfTheGame) {
    struct Broken : Network {
        void InitRewardedVideo(const std::string&) override { Raise(ErrorKind::NotSupported, "no videos here"); }
    };
    // Kept in a variable because the same callback has to be removed at the end; the handler's
    // members are static and outlive this test.
    const Callback<LogLine> fail = [](const LogLine& line) { ADD_FAILURE() << line.message; };
    app::ApplicationHandler::exception.Add(fail);
    app::ApplicationHandler::enableCatchException = true;
    root->Add<app::ApplicationHandler>();
    root->Add<AdController>()->network = Make<Broken>();
    Run(0.1);
    app::ApplicationHandler::enableCatchException = false;
    app::ApplicationHandler::exception.Remove(fail);
}
