#pragma once
#include "engine/io/social_network.h"

namespace player_data {
using namespace engine;

// The player's social network: signing in, the game's page and group there, sharing and inviting.
//     FacebookSocial::InitSocial()->Share([] { … }, [](std::string text) { … });
// A failure is told in a few words, which hold "Cancel" when the player has changed his mind.
class FacebookSocial : public Object {
public:
    using Failed = Callback<std::string>;
    using Invited = Callback<std::vector<std::string>>;  // the ids of the friends whom the player has chosen
    using Parameters = std::map<std::string, std::string>;
    static constexpr const char* testerName = "Morvik";  // his purchases stay out of the statistics

    static Ref<FacebookSocial> InitSocial();  // the one client, made when it is first asked for

    // Links to the page and the group, each for the network's application and for a browser.
    FacebookSocial(std::string likeUrlProtocol, std::string likeUrl, std::string groupAppUrl, std::string groupWebUrl,
                   std::string inviteMessage, std::string shareUrl);

    void Init(Callback<bool> done);
    void Login(Callback<> success, Failed error);  // asks anew each time, and keeps the token
    static std::string facebookToken();
    void Like(Callback<> success, Failed error);
    void JoinGroup(Callback<> success, Failed error);
    void Share(Callback<> success, Failed error);                  // signs in first
    void Invite(Invited success, Failed error);                    // signs in first
    void SendEventIap(float price, const Parameters& parameters);  // a purchase for real money

    const std::string& UserId() const { return userId; }  // before the first login the device's
    static inline Ref<SocialNetwork> network = Make<SocialStandIn>();

private:
    static void Process(const std::optional<SocialNetwork::Result>& result, const Callback<>& success,
                        const Failed& error);
    bool KeepLogin(const std::string& json);
    static void OpenEither(const std::string& inApplication, const std::string& inBrowser);

    const std::string _likeUrlProtocol, likeUrl, groupAppUrl, groupWebUrl, inviteMessage, shareUrl;
    std::string userId;
};

}
