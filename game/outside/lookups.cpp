/*
 * Asks two web services through one shared loop. Each question builds its address and supplies a
 * reader for its answer; the loop sends the request, hands the text to the reader, and tries again
 * until a value comes out or the attempts are spent. A reader that returns none therefore asks for
 * another attempt, and doesn't end the search.
 */
#include "game/outside/lookups.h"
#include "engine/core/document.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/web.h"
#include "engine/scene/assets.h"
#include "game/app/build_config.h"
#include "game/app/coroutiner.h"

namespace services {

static constexpr int countryAttempts = 3, timeAttempts = 5;

// Takes what is wanted out of an answer: none for a refusal, an error for what makes no sense.
template <class T>
using AnswerReader = std::optional<T> (*)(const Document& answer);

// A failed request, a refusal by the reader and an answer that raises an Error all come out as
// none, so the caller needs a single test to decide on another attempt.
template <class T>
static std::optional<T> ReadAnswer(const WebRequest& request, AnswerReader<T> read) {
    if (!request.Error().empty()) {
        Log("{}", request.Error());
        return std::nullopt;
    }
    Log("{}", request.Text());
    try {
        return read(Document::Parse(request.Text()));
    } catch (const Error& error) {
        LogError("{}", ErrorText(error));
        return std::nullopt;
    }
}

// Address and callback are held by value, because the routine outlives the function that starts
// it. With a count of 3 and no success it sends three requests, waits a second after each, the
// last included, and then calls back with false and an empty T.
template <class T>
static Routine Ask(std::string address, int count, AnswerReader<T> read, Callback<bool, T> callBack) {
    for (; count >= 1; --count) {
        auto request = WebRequest::Get(address);
        co_yield Until([request] { return request->Done(); });
        if (auto found = ReadAnswer(*request, read)) {
            callBack(true, *found);
            co_return;
        }
        co_yield Seconds{1};
    }
    callBack(false, T());
}

// Never gives none: there is either a country or an error from reading it.
static std::optional<Ref<CountryInfo>> ReadCountry(const Document& answer) {
    auto text = [&](const char* name) { return std::string(Trim(answer.At(name).Text())); };
    return Make<CountryInfo>(text("country"), text("countryCode"), text("timezone"));
}

void GetCountryApi(Callback<bool, Ref<CountryInfo>> callBack) {
    auto& service = Assets::Settings<app::BuildConfig>()->countryServiceAddress;
    // The callback runs before this function returns, so the caller must be ready for it by then.
    if (service.empty()) return callBack(false, nullptr);
    auto address = Query(service + "/json", {{"fields", "country,countryCode,timezone"}});
    app::VORNCoroutiner::StartCoroutine(Ask(address, countryAttempts, ReadCountry, std::move(callBack)), false);
}

static std::optional<UtcTimeInfo> ReadTime(const Document& answer) {
    // Any status but "OK" is a refusal, which leads to another attempt while there are some left.
    if (answer["status"].Text() != "OK") return std::nullopt;
    return UtcTimeInfo{ToNumber<int>(answer.At("gmtOffset").Text()), ToNumber<int>(answer.At("timestamp").Text())};
}

void GetUtcTimeApi(const std::string& timeZone, Callback<bool, UtcTimeInfo> callBack) {
    auto build = Assets::Settings<app::BuildConfig>();
    if (build->timeServiceAddress.empty()) return callBack(false, {});
    auto address = Query(build->timeServiceAddress + "/v2.1/get-time-zone",
                         {{"key", build->timeServiceKey}, {"format", "json"}, {"by", "zone"}, {"zone", timeZone}});
    app::VORNCoroutiner::StartCoroutine(Ask(address, timeAttempts, ReadTime, std::move(callBack)), false);
}

}
