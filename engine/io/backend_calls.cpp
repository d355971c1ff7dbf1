#include "engine/core/document.h"
#include "engine/core/posted.h"
#include "engine/core/time.h"
#include "engine/io/authentication.h"
#include "engine/io/backend.h"
#include "engine/io/web.h"

// Database and sign-in, as operations of the backend.
namespace engine {

namespace {

constexpr float timeLimit = 30;
constexpr double longestCall = 120;  // with the wait for a token

struct Reply {
    int status;
    std::string text;
    std::string error;

    bool IsWhole() const { return status == 200 && error.empty(); }
    Document Body() const {
        try {
            return Document::Parse(text);
        } catch (const Error&) {
            return {};
        }
    }
    bool IsJson() const { return text == "null" || !Body().IsNone(); }
    bool IsDone() const { return IsWhole() && text == "null"; }  // of calls that only change something
    bool IsRefused() const { return status >= 400 && !Text("name").empty(); }
    std::string Reason() const { return Body()["name"].Text(error.empty() ? "UnexpectedAnswer" : error); }
    std::string Text(const char* member) const { return Body()[member].Text(); }
    CallEnd End() const {
        if (IsWhole()) return CallEnd::Completed;
        return error == "aborted" ? CallEnd::Canceled : CallEnd::Faulted;
    }
};

void Ask(const std::string& address, const std::string& body, std::function<void(const Reply&)> answer) {
    WebRequest::Post(address, body, timeLimit)->onDone.Add([answer](const Ref<WebRequest>& request) {
        answer({request->Status(), request->Text(), request->Error()});
    });
}

// With an id, since the answer may be all that was lost: the service carries it out once. But a device that has slept
// meanwhile sends nothing again, for its player may have gone on elsewhere.
void Change(const std::string& operation, const std::string& path, const std::string& json,
            std::function<void(const Reply&)> answer) {
    std::string address = Query(operation, {{"path", path}, {"claim", backend::RandomId()}});
    const double start = Time::Real();
    Ask(address, json, [=](const Reply& reply) {
        const bool hasSlept = Time::Real() > start + longestCall;
        if (reply.IsDone() || reply.IsRefused() || hasSlept) answer(reply);
        else Ask(address, json, answer);
    });
}

class BackendDatabase : public RealtimeDatabase {
public:
    void SetJson(const std::string& path, const std::string& json, Answer answer) override {
        Change("backend:db/set", path, json, [=](const Reply& reply) { answer(Changed(reply)); });
    }
    void Read(const std::string& path, Answer answer) override {
        Ask(Query("backend:db/read", {{"path", path}}), "", [=](const Reply& reply) { answer(Found(reply)); });
    }
    void ReadFirst(const std::string& path, int children, Answer answer) override {
        Ask(Query("backend:db/first", {{"path", path}, {"count", children}}), "",
            [=](const Reply& reply) { answer(Found(reply)); });
    }
    void Update(const Entries& entries, Answer answer) override {
        Document body{Document::Map()};
        for (const auto& [path, json] : entries) body.Set(path, Document::Parse(json));
        Change("backend:db/update", "", body.ToJson(), [=](const Reply& reply) { answer(Changed(reply)); });
    }
    void Remove(const std::string& path, Answer answer) override {
        Change("backend:db/remove", path, "", [=](const Reply& reply) { answer(Changed(reply)); });
    }

private:
    static DatabaseAnswer Changed(const Reply& reply) { return OfTheService(reply, reply.IsDone()); }
    static DatabaseAnswer Found(const Reply& reply) { return OfTheService(reply, reply.IsJson()); }
    static DatabaseAnswer OfTheService(const Reply& reply, bool isExpected) {
        bool isForeign = reply.IsWhole() && !isExpected;
        return isForeign ? DatabaseAnswer::Fault("something else than the service has answered") : Ended(reply);
    }
    static DatabaseAnswer Ended(const Reply& reply) {
        if (reply.End() == CallEnd::Completed) return {.json = reply.text};
        return {reply.End(), "null", reply.Reason(), reply.error, {}};
    }
};

class BackendAuthentication : public Authentication {
public:
    void CreateUser(const std::string& email, const std::string& password, Done done) override {
        Enter("create", Document().Set("email", email).Set("password", password), {.email = email}, done);
    }
    void SignInWithEmail(const std::string& email, const std::string& password, Done done) override {
        Document request = Document().Set("provider", "password").Set("email", email).Set("password", password);
        Enter("signIn", request, {.email = email}, done);
    }
    void SignInWithGameServices(const std::string& identityToken, Done done) override {
        Enter("signIn", Document().Set("provider", "games").Set("token", identityToken), {}, done);
    }
    void SignInWithSocialNetwork(const std::string&, Done done) override { TellUnavailable(done); }
    void SignInAnonymously(Done done) override { Enter("signIn", Document().Set("provider", "anonymous"), {}, done); }
    void LinkGameServices(const std::string& identityToken, Done done) override {
        Ask("backend:auth/link", Document().Set("token", identityToken).ToJson(), [=, this](const Reply& reply) {
            Answer answer = Ended(reply, reply.IsDone());
            if (currentUser) answer.user = *currentUser;
            done(answer);
        });
    }
    void LinkSocialNetwork(const std::string&, Done done) override { TellUnavailable(done); }
    void SignOut() override {
        currentUser.reset();
        Ask("backend:auth/signOut", "{}", [](const Reply&) {});
    }
    void SignInPlayer(const std::string& name, const std::string& password, bool isNew, Token done) override {
        Document request = Document().Set("name", name).Set("password", password).Set("create", isNew);
        Ask("backend:auth/player", request.ToJson(), [=](const Reply& reply) {
            std::string token = reply.Text("token");
            done(token, token.empty() ? reply.Reason() : "");
        });
    }

private:
    void Enter(const char* operation, const Document& request, BackendUser user, Done done) {
        Ask(fmt::format("backend:auth/{}", operation), request.ToJson(), [=, this](const Reply& reply) mutable {
            Answer answer = Ended(reply, !reply.Text("id").empty());
            if (answer.end == CallEnd::Completed) {
                user.id = reply.Text("id");
                user.provider = "Firebase";
                currentUser = user;
                answer.user = user;
            }
            done(answer);
        });
    }
    static Answer Ended(const Reply& reply, bool isSound) {
        bool isForeign = reply.IsWhole() && !isSound;  // something else than the service has answered
        Answer answer{.end = isForeign ? CallEnd::Faulted : reply.End(), .user = {}, .failures = {}};
        if (answer.end == CallEnd::Faulted) answer.failures = {{reply.Body()["code"].Whole(), reply.Reason()}};
        return answer;
    }
    static void TellUnavailable(const Done& done) {
        Post([done] { done(Answer{CallEnd::Faulted, {}, {{1, "ProviderNotAvailable"}}}); });
    }
};

}

Ref<RealtimeDatabase> RealtimeDatabase::At(const std::string&) {
    static Ref<RealtimeDatabase> database = Make<BackendDatabase>();
    return database;
}

Ref<Authentication> Authentication::DefaultInstance() {
    static Ref<Authentication> authentication = Make<BackendAuthentication>();
    return authentication;
}

}
