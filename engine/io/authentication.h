#pragma once
#include "engine/io/realtime_database.h"

namespace engine {

struct BackendUser {
    std::string id;
    std::string name;
    std::string email;
    std::string provider;
};

// The accounts of the backend. Each call answers once, later and on the main thread.
class Authentication : public Object {
public:
    enum ErrorCode { AccountExistsWithDifferentCredentials = 6, EmailAlreadyInUse = 8, CredentialAlreadyInUse = 10 };
    struct Failure {
        int code = 0;
        std::string name;
    };
    struct Answer {
        CallEnd end = CallEnd::Completed;
        BackendUser user;
        std::vector<Failure> failures;
    };
    using Done = Callback<Answer>;

    static Ref<Authentication> DefaultInstance();

    virtual void CreateUser(const std::string& email, const std::string& password, Done done) = 0;
    virtual void SignInWithEmail(const std::string& email, const std::string& password, Done done) = 0;
    virtual void SignInWithGameServices(const std::string& identityToken, Done done) = 0;
    virtual void SignInWithSocialNetwork(const std::string& accessToken, Done done) = 0;
    virtual void SignInAnonymously(Done done) = 0;
    virtual void LinkGameServices(const std::string& identityToken, Done done) = 0;
    virtual void LinkSocialNetwork(const std::string& accessToken, Done done) = 0;
    virtual void SignOut() = 0;
    const std::optional<BackendUser>& CurrentUser() const { return currentUser; }

    // The stand-in for the platform's game services: a player's name and password yield the identity token.
    using Token = Callback<std::string, std::string>;  // the token, or an error's name
    virtual void SignInPlayer(const std::string& name, const std::string& password, bool isNew, Token done) = 0;

protected:
    std::optional<BackendUser> currentUser;
};

}
