#include "engine/io/device_key.h"
#include "engine/io/backend.h"
#include "engine/io/files.h"
#include "service/query.h"
#include <curl/curl.h>
#include <memory>

namespace engine::device_key {

namespace {

constexpr std::size_t lengthOfId = 64;

std::string PathOfFirst() { return files::Persistent() + "/device.server"; }

struct First {
    std::string address;
    std::string root;  // no server ever sees it
};

First FirstServer() {
    const std::string text = files::ReadText(PathOfFirst());
    const std::size_t end = text.find('\n');
    const std::string root = end == text.npos ? "" : text.substr(end + 1, lengthOfId);
    if (root.size() < lengthOfId) Raise(ErrorKind::BadData, PathOfFirst() + " is damaged");
    return {text.substr(0, end), root};
}

// In one way, however it was typed.
std::string Plain(const std::string& address) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
    curl_url_set(url.get(), CURLUPART_URL, address.c_str(), CURLU_GUESS_SCHEME);
    std::string plain;
    for (CURLUPart part : {CURLUPART_SCHEME, CURLUPART_HOST, CURLUPART_PORT}) {
        char* text = nullptr;
        if (curl_url_get(url.get(), part, &text, CURLU_DEFAULT_PORT) != CURLUE_OK) return address;
        plain += (plain.empty() ? "" : " ") + std::string(text);
        curl_free(text);
    }
    for (char& letter : plain) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return plain;
}

// Only the player's own user account may read it, as all that is written there.
std::string Own() {
    const std::string path = files::Persistent() + "/device.key";
    if (!files::IsMissing(path)) return files::Read(path);
    std::string secret = backend::RandomId();
    files::Write(path, secret);
    return secret;
}

}

bool HasMetAServer() { return !files::IsMissing(PathOfFirst()); }

void Meet(const std::string& address) { files::Write(PathOfFirst(), address + '\n' + backend::RandomId()); }

std::string SecretFor(const std::string& address) {
    if (address.empty()) return Own();
    const First first = FirstServer();
    return Plain(first.address) == Plain(address) ? Own() : service::HashOf(first.root + Plain(address));
}

}
