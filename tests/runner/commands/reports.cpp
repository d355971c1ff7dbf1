// What analytics would hear.
#include "game/analytics/metric.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include <fmt/ranges.h>

namespace runner {
namespace {

using services::CustomEventData;

// The commands record the events sent to analytics and check them afterwards. Listening fills the
// shared list, report_says searches it and leaves it whole, and reported compares the names and
// empties it, which is why values must be asked for first.
std::vector<std::pair<std::string, CustomEventData>> heard;

void Listen(const Words&) {
    // Without this, a second listen would note each event twice.
    services::Sender::onSend.Clear();
    services::Sender::onSend.Add(
        [](const std::string& name, const CustomEventData& values) { heard.emplace_back(name, values); });
    heard.clear();
}
const ScriptCommand listen("listen", "notes what is reported from now on", Listen);

void CheckReported(const Words& words) {
    std::vector<std::string> names, expected;
    for (auto& [name, values] : heard) names.push_back(name);
    for (std::size_t i = 0; words.Has(i); ++i) expected.push_back(words[i]);
    // Emptied before the comparison, so the next check starts afresh even after a failure.
    heard.clear();
    if (names != expected) Fail(fmt::format("it was {}", fmt::join(names, " ")));
}
const ScriptCommand reported("reported EVENT...", "exactly these events, in this order, since the last time",
                             CheckReported);

bool Says(const CustomEventData& values, const std::string& key, const std::string& expected) {
    const std::string member = "\"" + key + "\":";
    const std::string json = values.Json();
    // The value may stand in the JSON bare or in quotes. The comma or brace behind it marks its
    // end, so 3 does not match 30.
    for (const std::string& value : {expected, '"' + expected + '"'})
        for (char end : {',', '}'})
            if (json.find(member + value + end) != std::string::npos) return true;
    return false;
}

void CheckValue(const Words& words) {
    std::string all;
    for (auto& [name, values] : heard) {
        if (name == words[0] && Says(values, words[1], words[2])) return;
        all += "\n    " + name + " " + values.Json();
    }
    Fail("there is none among" + all);
}
const ScriptCommand value("report_says EVENT KEY VALUE", "one of those events does; ask before reported", CheckValue);

}
}
