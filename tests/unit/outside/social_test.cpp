/*
 * Tests the player's social deeds in two halves. The client half runs FacebookSocial against a
 * fake network that writes each call as a word into `deeds`, while the client's callbacks write
 * into `heard`. The reward half sends the signals that follow a like, join, invitation or share,
 * and records the rewards granted under a small set of limits. It ends with the popup that shows
 * those rewards.
 */
#include "game/outside/social/community_popup.h"
#include "game/player_data/cloud/facebook_social.h"
#include "game/player_data/resource_commands.h"
#include "game/records/social_data.h"
#include "tests/unit/bag/smithy.h"

using namespace services;
using player_data::ItemInfo;
using player_data::ItemType;

// ---- The client

struct FakeNetwork : SocialNetwork {
    std::string deeds;
    // The reply to each login until a test changes it; an empty optional stands for no response at
    // all.
    std::optional<Result> next = Result{.error = {}, .json = R"({"user_id": "7", "access_token": "key"})"};
    bool isLoggedIn = false;

    // The state is read from the record itself, so clearing `deeds` would make the network count
    // as not initialized.
    bool IsInitialized() override { return deeds.find("init") != deeds.npos; }
    void Init(Callback<> done) override {
        deeds += "init ";
        done();
    }
    void ActivateApp() override { deeds += "active "; }
    void FetchDeferredAppLinkData() override {}
    bool IsLoggedIn() override { return isLoggedIn; }
    void LogOut() override { deeds += "out "; }
    void LogInWithReadPermissions(const std::vector<std::string>&, Answer answer) override {
        deeds += "login ";
        isLoggedIn = true;
        // Answers come inside the call, so tests can check the outcome at once without running
        // frames.
        answer(next);
    }
    void ShareLink(const std::string& address, Answer answer) override {
        deeds += "share:" + address + " ";
        // Sharing is reported as cancelled, which lets one test see both a success and a
        // cancellation.
        answer(Result{.error = {}, .isCancelled = true, .json = {}});
    }
    void AppRequest(const Request& request, Answer answer) override {
        deeds += "ask:" + request.message + " ";
        answer(Result{.error = {}, .json = R"({"request": "1", "to": "a,b"})"});
    }
    void LogPurchase(float amount, const std::string& currency,
                     const std::map<std::string, std::string>& goods) override {
        deeds += fmt::format("{}{}:{} ", amount, currency, goods.at("goodName"));
    }
};

struct SocialClient : Smithy {
    Ref<FakeNetwork> network = Make<FakeNetwork>();
    Ref<FacebookSocial> client = Make<FacebookSocial>("", "", "", "", "come", "link");
    std::string heard;
    Callback<> success = [this] { heard += "fine "; };
    Callback<std::string> error = [this](const std::string& text) { heard += text + " "; };

    SocialClient() { FacebookSocial::network = network; }
    ~SocialClient() override { FacebookSocial::network = Make<SocialStandIn>(); }
};

TEST_F(SocialClient, AsksThePlayerAnewForEachDeed) {
    client->Login(success, error);
    // The network's user id 7 gets the prefix "fb_".
    EXPECT_EQ(client->UserId(), "fb_7");
    EXPECT_EQ(FacebookSocial::facebookToken(), "key");
    client->Share(success, error);
    // The reply names the invited players as one text, "a,b"; the client splits it, so entry 1 is
    // "b".
    client->Invite([this](const std::vector<std::string>& ids) { heard += ids.at(1) + " "; }, error);
    // The first login initializes the network. Share and Invite each find the player logged in, so
    // they log out and in again before their own deed.
    EXPECT_EQ(network->deeds, "init login active out login share:link out login ask:come ");
    EXPECT_EQ(heard, "fine Cancel b ");
}

TEST_F(SocialClient, TellsEveryFailureInOneWay) {
    // The order of checks shows here: an error wins over a cancellation, and a cancellation over
    // the JSON. A reply with none of these is empty, and unreadable JSON is told as a login error.
    const std::pair<std::optional<SocialNetwork::Result>, std::string> answers[] = {
        {std::nullopt, "Null Response\n "},
        {SocialNetwork::Result{.error = "x", .isCancelled = true, .json = "{}"}, "Login Facebook Error "},
        {SocialNetwork::Result{.error = {}, .isCancelled = true, .json = "{}"}, "Cancel "},
        {SocialNetwork::Result{}, "Empty Response\n "},
        {SocialNetwork::Result{.error = {}, .json = "<html>"}, "Login Facebook Error "},
    };
    for (auto& [answer, told] : answers) {
        network->next = answer;
        heard.clear();
        client->Login(success, error);
        EXPECT_EQ(heard, told);
        // No failed login may leave a user id behind.
        EXPECT_EQ(client->UserId(), "");
    }
}

TEST_F(SocialClient, KeepsTestersOutOfTheStatistics) {
    client->SendEventIap(2.5f, {{"goodName", "Pack"}});
    // This name counts as a tester's, so the second purchase adds nothing to `deeds`.
    hero->displayName = "Morvik";
    client->SendEventIap(2.5f, {{"goodName", "Pack"}});
    EXPECT_EQ(network->deeds, "init 2.5USD:Pack active ");
}

// ---- The rewards

struct SocialRewards : Smithy {
    std::vector<std::string> granted;
    Ref<FacebookRewardData> paid = hero->GetFacebookRewardData();

    SocialRewards() {
        app::Feature::Bind("social rewards", *Context::Root());
        // The share tiers are listed out of order, yet they are expected to apply by `times`: 200
        // from the first share, 100 from the third and 50 from the fifth.
        config::GetConfigManager()->MapConfig<FacebookRewardConfig>(R"({
            "like": {"1": {"rewardType": "Crystal", "value": 20}, "2": {"rewardType": "Soul", "value": 1}},
            "joinUs": {"1": {"rewardType": "Crystal", "value": 20}},
            "invite": {"1": {"rewardType": "Soul", "value": 100, "maxInvite": 5}},
            "share": {"3": {"times": 5, "rewardType": "Soul", "value": 50}, "1": {"times": 1, "rewardType": "Soul", "value": 200},
                      "2": {"times": 3, "rewardType": "Soul", "value": 100}}})");
        app::SignalManager::Get<player_data::AddRewardFromItemInfoSignal>()->Add(
            [this](const Ref<player_data::AddRewardParameter>& reward) {
                // Only the first item is recorded, as source and value, such as
                // "Reward.FacebookLike 20".
                granted.push_back(fmt::format("{} {}", reward->source, reward->ItemInfos[0]->value));
            });
    }
    Ref<ItemInfo> Crystals() { return Make<ItemInfo>(ItemType::Crystal, 20, 1); }
};

TEST_F(SocialRewards, PayEachDeedUpToItsLimit) {
    Dispatch<SendLikeFacebookSignal>(Crystals());
    Dispatch<SendLikeFacebookSignal>(Crystals());
    // A second like is refused silently, whereas a second join shows a tooltip.
    EXPECT_EQ(tooltips, 0);
    Dispatch<SendJoinFacebookSignal>(Crystals());
    Dispatch<SendJoinFacebookSignal>(Crystals());
    EXPECT_EQ(tooltips, 1);

    const auto& invitation = *config::GetConfig<FacebookRewardConfig>()->GetFacebookInviteRewardInfo();
    paid->facebookIdInvited = {"a", "b"};
    // The limit is 5 and two friends are already invited, so only three of these four pay: 3 * 100
    // = 300. All four ids are still recorded, which makes six.
    Dispatch<SendInvitedFacebookSignal>(invitation, std::vector<std::string>{"c", "d", "e", "f"});
    EXPECT_EQ(paid->facebookIdInvited.size(), 6u);
    Dispatch<SendInvitedFacebookSignal>(invitation, std::vector<std::string>{"g"});
    Dispatch<SendInvitedFacebookSignal>(invitation, std::vector<std::string>{});
    // The two dispatches above grant nothing and add a single tooltip between them.
    EXPECT_EQ(tooltips, 2);
    EXPECT_EQ(granted, (std::vector<std::string>{"Reward.FacebookLike 20", "Reward.FacebookJoin 20",
                                                 "Reward.FacebookInvite 300"}));
}

TEST_F(SocialRewards, FallWithTheNumberOfShares) {
    // Shares 1 and 2 pay 200, 3 and 4 pay 100, and 5 pays 50. The sixth lies beyond the last tier,
    // so it brings only a tooltip.
    for (int i = 0; i < 6; ++i) Dispatch<ShareFacebookSuccessSignal>();
    std::string values;
    // Drops the source and keeps the value with its leading space.
    for (auto& reward : granted) values += reward.substr(reward.find(' '));
    EXPECT_EQ(values, " 200 200 100 100 50");
    EXPECT_EQ(tooltips, 1);
}

TEST_F(SocialRewards, AreShownInTheCommunityPopup) {
    EXPECT_EQ(FacebookShareRewardRow::GetLbTitle(1, 2), "1st time");
    EXPECT_EQ(FacebookShareRewardRow::GetLbTitle(1, 4), "1 - 4th time");
    // An end of MAX - 1 marks the last, open tier, so the title names only its start.
    EXPECT_EQ(FacebookShareRewardRow::GetLbTitle(5, FacebookShareRewardInfo::MAX - 1), "Over 5th time");

    app::Feature::Bind("community", *Context::Root());
    app::Service::Set<ui_services::PopupManager>(Make<ui_services::PopupManager>());
    auto popup = Copy(Assets::Load<GameObject>("GUIPrefabs/Popups/FacebookCommunityPopup"), panel)
                     ->Get<FacebookCommunityPopup>();
    popup->Show();
    Frame();
    auto like = popup->FacebookLikeContainer;
    // Of the two like entries the row shows the first, worth 20 crystals, behind a bold tag.
    EXPECT_EQ(like->lb_quantiy->text, "[b]20");
    EXPECT_FALSE(like->wg_received->Active());
    // No like command runs here, so the flag is set by hand; the signal then makes the open popup
    // show the reward as received.
    paid->hasLike = true;
    Dispatch<OnLikedFacebookSuccessSignal>();
    EXPECT_TRUE(like->wg_received->Active());
}
