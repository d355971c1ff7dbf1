/*
 * Sets the game's clock over the network in two requests: one finds the zone of the device, the
 * next the time in that zone. Both go through the same retry loop, which writes a good document
 * into a shared answer that the outer routine reads once the loop has ended. The second request
 * needs the zone from the first, so without a zone the routine ends early and leaves the clock
 * alone.
 */
#include "game/start/time_service.h"
#include "engine/scene/assets.h"
#include "engine/core/document.h"
#include "engine/core/log.h"
#include "engine/io/web.h"
#include "game/app/coroutiner.h"
#include "game/start/entry_context.h"
#include "game/app/time_utils.h"

namespace start {

void GetTimeFromServerCmd::Execute() {
    auto build = Assets::Settings<BuildConfig>();
    if (build->countryServiceAddress.empty() || build->timeServiceAddress.empty()) return;
    VORNCoroutiner::StartCoroutine(Ask(build->countryServiceAddress, build->timeServiceAddress, build->timeServiceKey),
                                   false);
}

// The first good answer, asked for again each second; none when all attempts failed.
static Routine Attempts(int count, std::string address, std::shared_ptr<Document> answer,
                        bool (*good)(const Document&)) {
    for (; count > 0; --count) {
        auto request = WebRequest::Get(address);
        auto done = [request] { return request->Done(); };
        co_yield Until(done);
        try {
            // The name passed to Parse ends before the '?', so the query, and with it the key, is
            // not part of it.
            auto document = request->Error().empty()
                                ? Document::Parse(request->Text(), address.substr(0, address.find('?')))
                                : Document();
            if (good(document)) {
                *answer = document;
                co_return;
            }
            if (!request->Error().empty()) Log("time: {}", request->Error());
        } catch (const Error& error) {
            LogRoutineError("time: {}", error.Message());
        }
        // A failed parse uses up an attempt too. The wait also follows the last one: three
        // failures take at least three seconds.
        co_yield Seconds(1);
    }
}

static std::string ZoneQuery(const std::string& address) {
    return Query(address + "/json", {{"fields", "country,countryCode,timezone"}});
}
static std::string TimeQuery(const std::string& address, const std::string& key, const std::string& zone) {
    return Query(address + "/v2.1/get-time-zone", {{"key", key}, {"format", "json"}, {"by", "zone"}, {"zone", zone}});
}

Routine GetTimeFromServerCmd::Ask(std::string countryAddress, std::string timeAddress, std::string key) {
    auto answer = std::make_shared<Document>();
    co_yield Attempts(3, ZoneQuery(countryAddress), answer,
                      [](const Document& d) { return !d["timezone"].Text().empty(); });
    std::string zone = (*answer)["timezone"].Text();
    if (zone.empty()) co_return;
    *answer = {};
    co_yield Attempts(5, TimeQuery(timeAddress, key, zone), answer,
                      [](const Document& d) { return d["status"].Text() == "OK" && d["timestamp"].IsWhole(); });
    // Zero counts as no answer, so the clock is set only by a timestamp other than zero.
    if (int now = (*answer)["timestamp"].Whole()) TimeUtils::SetTimeStamp(now);
}

}
