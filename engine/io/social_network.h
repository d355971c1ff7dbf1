#pragma once
#include "engine/core/callback.h"
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// The door to a social network. Its answers come on the main thread.
class SocialNetwork : public Object {
public:
    struct Result {
        std::string error;
        bool isCancelled = false;  // by the player
        std::string json;          // what the network says
    };
    using Answer = Callback<std::optional<Result>>;

    virtual bool IsInitialized() = 0;
    virtual void Init(Callback<> done) = 0;
    virtual void ActivateApp() = 0;
    virtual void FetchDeferredAppLinkData() = 0;  // of the link that led to this application

    virtual bool IsLoggedIn() = 0;
    virtual void LogOut() = 0;
    virtual void LogInWithReadPermissions(const std::vector<std::string>& permissions, Answer answer) = 0;

    virtual void ShareLink(const std::string& address, Answer answer) = 0;
    struct Request {
        std::string message;
        std::vector<std::string> filters;  // who may be chosen
        int maxRecipients = 0;             // 0: as many as the network allows
    };
    virtual void AppRequest(const Request& request, Answer answer) = 0;
    virtual void LogPurchase(float amount, const std::string& currency,
                             const std::map<std::string, std::string>& parameters) = 0;
};

// Stands where there is no network: it refuses whatever a player asks of it.
class SocialStandIn : public SocialNetwork {
public:
    bool IsInitialized() override { return isInitialized; }
    void Init(Callback<> done) override {
        isInitialized = true;
        done();
    }
    void ActivateApp() override {}
    void FetchDeferredAppLinkData() override {}
    bool IsLoggedIn() override { return false; }
    void LogOut() override {}
    void LogInWithReadPermissions(const std::vector<std::string>&, Answer answer) override { Refuse(answer); }
    void ShareLink(const std::string&, Answer answer) override { Refuse(answer); }
    void AppRequest(const Request&, Answer answer) override { Refuse(answer); }
    void LogPurchase(float, const std::string&, const std::map<std::string, std::string>&) override {}

private:
    static void Refuse(const Answer& answer) { answer(Result{.error = "there is no social network", .json = {}}); }
    bool isInitialized = false;
};

}
