/*
 * Runs web requests as routines that poll until an answer or a timeout, and sorts the answers for
 * arena and raid. HttpRequest starts Transfer, which reports a bare text; ArenaHttpRequest has
 * Receive parse that text as an envelope and call either the success or the failure callback.
 * EndPoints moves the table's addresses to another place.
 */
#include "game/online/backend/http_request.h"
#include "engine/core/log.h"
#include "engine/io/web.h"
#include "game/app/coroutiner.h"
#include "game/ui_services/waiting_response.h"

namespace online {

constexpr float pollInterval = 0.25f;
constexpr int defaultTimeout = 60;

// ---- Texts

static std::string OnlyAscii(std::string text) {
    std::string plain;
    for (char c : text) {
        // Of the bytes C3 A9, one letter in UTF-8, the second masks to 80 and is skipped.
        bool isFollowing = (c & 0xc0) == 0x80;  // of a letter beyond ASCII, which becomes one mark
        if (!isFollowing) plain += c < 0 ? '?' : c;
    }
    return plain;
}

// Nobody waits for an answer any more once a change of scene has ended the request.
struct EndOfWait {
    bool isAnswered = false;
    // Runs whenever the routine's frame goes: at its end, after an exception, or when it is
    // destroyed while it waits. The flag tells the first from the others.
    ~EndOfWait() {
        auto waits = isAnswered ? nullptr : app::Service::Get<ui_services::WaitResponseManager>();
        if (waits) waits->OnServerResponse(ui_services::WaitResponseManager::ARENA_API);
    }
};

// Takes values, not references: the routine still runs when its caller has returned.
static Routine Transfer(std::optional<std::string> body, std::string url, float timeout, HttpRequest::Answer callback) {
    EndOfWait wait;
    // The transport's own limit lies beyond the one that is counted here.
    auto request =
        body ? WebRequest::Post(url, OnlyAscii(*body), timeout * 4 + 10) : WebRequest::Get(url, timeout * 4 + 10);
    // Counts waits, not the clock. With a timeout of 5 it gives up at 5.25, after 21 waits, while
    // the transport's limit is 30. A timeout of 0 still allows one wait.
    for (float elapsed = 0; !request->Done(); elapsed += pollInterval) {
        if (elapsed > timeout) {
            request->Abort();
            callback(false, "");
            wait.isAnswered = true;
            co_return;
        }
        co_yield Seconds{pollInterval};
    }
    const bool isAnswered = request->Error().empty();
    callback(isAnswered, isAnswered ? request->Text() : "");
    wait.isAnswered = true;  // not after an error, which leaves nobody else to end the wait
}

Routine HttpRequest::GetText(std::string url, Answer callback) const {
    return Transfer(std::nullopt, std::move(url), float(timeout), std::move(callback));
}
Routine HttpRequest::PostText(std::string url, std::string text, Answer callback) const {
    return Transfer(std::move(text), std::move(url), float(timeout), std::move(callback));
}
void HttpRequest::GetAsText(const std::string& url, Answer callback) const {
    app::VORNCoroutiner::StartCoroutine(GetText(url, std::move(callback)));
}
void HttpRequest::PostAsText(const std::string& url, const std::string& text, Answer callback) const {
    app::VORNCoroutiner::StartCoroutine(PostText(url, text, std::move(callback)));
}

// ---- Envelopes

ResponseFromServer::ResponseFromServer(std::string answer) : json(std::move(answer)) {
    try {
        // A text that can't be parsed leaves root as it was by default, while json keeps the text.
        root = Document::Parse(json);
    } catch (const Error& error) {  // something else than the service has answered
        LogRoutineError("{}", error.what());
    }
}

int ArenaHttpRequest::GetTimeout() const {
    // The constructor raises negative limits to 0, so below 0 means only that none was given.
    if (timeout >= 0) return timeout;
    Log("Timeout: {}", defaultTimeout);
    return defaultTimeout;
}

void ArenaHttpRequest::Receive(bool isAnswered, const std::string& text, const Success& success,
                               const Failure& failed) {
    // Transport errors arrive here too, and are told as a timeout as well.
    if (!isAnswered) return failed(StatusCode::ERROR, "Timeout");
    auto response = Make<ResponseFromServer>(text);
    auto status = StatusCode(response->ShowStatusCode());
    if (status == StatusCode::SUCCESS) success(status, response->ShowMessage(), response);
    else failed(status, response->ShowMessage());
}

void ArenaHttpRequest::Act(const std::string& url, Success success, Failure failed) const {
    // Holds copies of the callbacks and nothing of this object, which may be gone before the
    // answer.
    HttpRequest(GetTimeout()).GetAsText(url, [=](bool isAnswered, const std::string& text) {
        Receive(isAnswered, text, success, failed);
    });
}

void ArenaHttpRequest::ActPost(const std::string& url, const std::string& text, Success success, Failure failed) const {
    HttpRequest(GetTimeout()).PostAsText(url, text, [=](bool isAnswered, const std::string& answer) {
        Receive(isAnswered, answer, success, failed);
    });
}

void AskServerTime(const std::string& url, Callback<bool, StatusCode, std::string, std::int64_t> callback) {
    auto success = [=](StatusCode status, const std::string& message, const Ref<ResponseFromServer>& response) {
        const std::int64_t now = response->Result()["value"].Long();
        // A success with a time of 0 or less is turned into a failure, so callers can rely on a
        // positive time.
        if (now > 0) callback(true, status, message, now);
        else callback(false, StatusCode::ERROR_INTERNAL, message, 0);
    };
    auto failed = [=](StatusCode status, const std::string& message) { callback(false, status, message, 0); };
    HttpRequest(HttpRequest::shortTimeout).GetAsText(url, [=](bool isAnswered, const std::string& text) {
        ArenaHttpRequest::Receive(isAnswered, text, success, failed);
    });
}

// ---- Addresses

std::string EndPoints::At(const std::string& address) const {
    // Keeps what follows the last colon or slash: "a/b:join" at the place "backend:" becomes
    // "backend:join". Without either, npos + 1 is 0 and the whole address is kept. Nothing is put
    // between, so a place must end in its own separator.
    return place.empty() ? address : place + address.substr(address.find_last_of(":/") + 1);
}

Ref<HttpEndPoints> ConstantConfigHttpEndPoints() { return Make<HttpEndPoints>(); }
Ref<HttpEndPoints> TestRemoteHttpEndPoints() { return Make<HttpEndPoints>("http://127.0.0.1:8480/"); }
Ref<HttpEndPoints> ProductionHttpEndPoints() { return Make<HttpEndPoints>("backend:"); }
Ref<HttpEndPoints> LocalHttpEndPoints(const std::string& serverIp) {
    return Make<HttpEndPoints>(serverIp + "/lantern-road/local/");
}

}
