// Each request that an errand sends is spoilt in turn. The player must get through all the same, and own in the end
// what he owns when all goes well.
#include "engine/core/document.h"
#include "engine/core/posted.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/io/backend.h"
#include "engine/ui/controls.h"
#include "game/player_data/current_hero.h"
#include "game/records/arena_data.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/waiting_response.h"
#include "tests/runner/account.h"
#include "tests/runner/hands.h"
#include "tests/runner/registry.h"
#include "tests/runner/run.h"
#include "tests/soak/errands/errand.h"
#include "tests/soak/items.h"
#include "tests/soak/soak.h"
#include <set>

namespace soak {

using namespace runner;
using Errands = Registry<const Errand*>;

// The registry is given the bare address of this object, so an errand has to live for as long as
// it may be looked up by name.
Errand::Errand(const std::string& name, std::string account, Play prepare, Play play)
    : account(std::move(account)), prepare(prepare), play(play) {
    Errands::Add(name, this);
}

// ---- The player

static constexpr double patience = 400;  // seconds for one goal

bool Player::CanTouch(const std::string& object) { return FreeNow(object).has_value(); }

void Player::Reach(const std::string& object, const std::vector<std::string>& ways) {
    Reach(
        object, [&] { return CanTouch(object); }, ways);
}

// The goal is tested before a way is taken, so one that holds already returns at once. A round
// takes at most one way and then lets 0.25 seconds pass, after a continue too, so that the game
// can react before the next test. While the game loads, isReached isn't asked at all.
void Player::Reach(const std::string& goal, const Test& isReached, const std::vector<std::string>& ways) {
    tried.clear();
    for (const double start = SecondsPlayed(); IsLoading() || !isReached(); Pass(0.25)) {
        if (SecondsPlayed() > start + patience) Fail("no way leads to " + goal);
        // No way is taken while a scene loads or an answer is awaited. Otherwise tries would count
        // against a way that can't show its effect yet. The time of patience runs on meanwhile.
        if (IsLoading() || Look("WaitingResponsePopup") || ReadMessages()) continue;
        TryAnyOf(ways);
    }
}

// Reads the texts before it taps, since the tap may close the popup that holds them. True means
// that a button was tapped. A text alone gives false, and Reach goes on to its ways.
bool Player::ReadMessages() {
    for (const char* label : {"ErrorPopup", "TooltipPopup", "PlayerSignInPopup/Error"}) {
        auto object = Look(label);
        auto text = object ? object->GetBelow<Label>() : nullptr;
        if (text && !text->text.empty()) Hear(text->text);
    }
    for (const char* button : {"ErrorPopup/Buttons/Right", "StartNewSeasonPopup/Go", "RaidStartNewSeasonPopup/Go"}) {
        if (TapIfFree(button)) return tried.clear(), true;  // the same may be told again
    }
    return false;
}

// The key is turned into its localized text and compared as a whole, so a message with further
// words around that text doesn't count.
bool Player::HasHeard(const std::string& key) const {
    return std::ranges::count(heard, app::LocalizationText::GetString(key)) > 0;
}

void Player::Hear(const std::string& message) {
    // A popup is read round after round while it stands, so the same words twice in a row are
    // noted once. After a different message they are noted again.
    if (!heard.empty() && heard.back() == message) return;
    for (const char* technical : {"xception", "Error:"})
        if (message.find(technical) != message.npos) Fail("this is for the log: " + message);
    heard.push_back(message);
    fmt::print("        {}\n", message);
    tried.clear();
}

// "PATH=TEXT" is an input that should hold this text.
bool Player::Take(const std::string& way) {
    if (way == "<") return PressKey("Escape"), true;
    const auto equals = way.find('=');
    const std::string object = way.substr(0, equals);
    if (equals == way.npos) return TapIfFree(object);
    auto input = Look(object) ? Look(object)->Get<engine::TextInput>() : nullptr;
    const std::string wanted = way.substr(equals + 1);
    // An input that holds the wanted text already counts as not taken, so that TryAnyOf moves on
    // to another way.
    if (!input || input->text == wanted || !TapIfFree(object)) return false;
    // As many backspaces as the old text is long go before the new one: to turn "abc" into "xy",
    // three backspaces and then "xy" are typed.
    Input::Type(std::string(input->text.size(), '\b') + wanted);
    Frame();
    return true;
}

// The way tried least comes first, and the stable sort keeps the caller's order among equals. With
// ways A and B and A tried once, B is next, then A again. Ways that can't be taken now are passed
// over without being counted.
void Player::TryAnyOf(std::vector<std::string> ways) {
    std::ranges::stable_sort(ways, {}, [&](auto& way) { return std::ranges::count(tried, way); });
    for (const std::string& way : ways) {
        if (!Take(way)) continue;
        // Three tries are allowed, and the fourth fails. Hear and ReadMessages empty the list, so
        // the count runs from the last new message or popup button. Escape is exempt, as it may be
        // needed many times.
        if (way != "<" && std::ranges::count(tried, way) == 3)
            Fail(fmt::format("{} comes to nothing, and nobody tells why", way));
        tried.push_back(way);
        return;
    }
}

// ---- What is done to an answer

namespace {

using engine::backend::Answered;

constexpr float slow = 20;             // seconds
constexpr double spoiltPerMinute = 8;  // of each errand
constexpr const char* page = "<html><body>Welcome to the hotel's network. Please log in.</body></html>";

// Spoil passes the request on for Unanswered, Slow, Page, Empty, Cut, Hollow and OtherTypes, so
// the backend may have done the work although the game gets a bad answer. Gone, BadGateway and
// StorageFailure never reach it. A repeat has to come out right in both cases.
ENUM(Fault, Gone, Unanswered, Slow, Page, Empty, Cut, BadGateway, Hollow, OtherTypes, StorageFailure)

void After(double seconds, std::function<void()> act) {
    const double due = SecondsPlayed() + seconds;
    // Posts itself again until the played time is due, instead of blocking. The game runs on
    // meanwhile, as it would while it waits for a network.
    engine::Post([=] { SecondsPlayed() >= due ? act() : After(due - SecondsPlayed(), act); });
}

// The same members, but each number a text, each text a number, each record a list and each list a record.
Document OtherTypesIn(const Document& value) {
    Document other;
    if (value.IsMap()) {
        // The names of the members are dropped here, and list elements get their position as a
        // name. So {"a":"x","b":[true]} becomes [7,{"0":"maybe"}].
        other = Document::List();
        for (auto& [name, member] : value.Members()) other.Add(OtherTypesIn(member));
    } else if (value.IsList()) {
        other = Document::Map();
        for (auto& element : value.Elements()) other.Set(std::to_string(other.Count()), OtherTypesIn(element));
    } else if (value.IsText()) {
        other = 7;
    } else if (value.IsBool()) {
        other = "maybe";
    } else {
        other = Document::Map();
    }
    return other;
}

std::string WithOtherTypes(const std::string& answer) {
    try {
        Document whole = Document::Parse(answer);
        // An answer with a statusCode keeps it and has just its result changed, so that the game
        // gets past the status and meets the wrong types further in. Without one the whole answer
        // is changed.
        if (!whole.Has("statusCode")) return OtherTypesIn(whole).ToJson();
        return whole.Set("result", OtherTypesIn(whole["result"])).ToJson();
    } catch (const Error&) {
        return "[]";
    }
}

void Spoil(Fault fault, const std::string& target, float timeLimit, const Answered& answered,
           const engine::backend::Ask& ask) {
    // The answer is posted instead of given at once, so that the callback doesn't run inside the
    // call that sends the request.
    auto answer = [=](int status, const std::string& text, const std::string& error = {}) {
        engine::Post([=] { answered(status, text, error); });
    };
    auto ignore = [](int, const std::string&, const std::string&) {};
    // What is neither database nor sign-in answers with a statusCode inside the text. Hollow and
    // StorageFailure choose their form by this.
    const bool isFunction = target.find("/db/") == target.npos && target.find("/auth/") == target.npos;
    switch (fault) {
        case Fault::Gone: return answer(0, "", "no connection");
        case Fault::Unanswered: return ask(ignore), After(timeLimit, [=] { answered(0, "", "timeout"); });
        case Fault::Slow:
            return ask([=](int status, const std::string& text, const std::string& error) {
                // With a limit of 30 seconds the true answer comes 20 seconds late. With a limit
                // of 15 the game gets a timeout after 15 instead, although the request was carried
                // out.
                if (slow < timeLimit) After(slow, [=] { answered(status, text, error); });
                else After(timeLimit, [=] { answered(0, "", "timeout"); });
            });
        case Fault::Page: return ask(ignore), answer(200, page);
        case Fault::Empty: return ask(ignore), answer(200, "");
        case Fault::Cut:
            return ask([=](int status, const std::string& text, const std::string&) {
                answered(status, text.substr(0, text.size() / 2), "transfer closed with outstanding data");
            });
        case Fault::BadGateway: return answer(502, page, "HTTP status 502");
        case Fault::Hollow: return ask(ignore), answer(200, isFunction ? R"({"statusCode":1})" : "{}");
        case Fault::OtherTypes:
            return ask([=](int status, const std::string& text, const std::string& error) {
                answered(status, WithOtherTypes(text), error);
            });
        case Fault::StorageFailure:
            return isFunction ? answer(200, R"({"statusCode":103,"message":"disk full","result":null})")
                              : answer(500, R"({"name":"StorageFailure"})", "HTTP status 500");
    }
}

// ---- Errands

struct Outcome {
    // Written in the process that plays and read in the one that compares. Hence the plain arrays:
    // a string would keep its text on the heap of one process.
    int requests = 0;
    char target[200] = {};  // of the spoilt one
    char ledger[4000] = {};
};

void Write(char (&place)[4000], const std::string& text) { std::snprintf(place, sizeof place, "%s", text.c_str()); }

std::string Belongs() {
    auto& hero = *player_data::CurrentHero();
    Ledger all = LedgerOf(hero);
    if (auto& season = hero.duelArenaData->newSeasonProgress) {
        all["victories"] = season->w;
        all["defeats"] = season->l;
    }
    Ledger kinds;  // which rune or powder came is open
    // Sums by the first word of the name: "rune red" 2 and "rune blue" 1 become "rune" 3. A name
    // without a space is kept whole.
    for (auto& [name, amount] : all) kinds[name.substr(0, name.find(' '))] += amount;
    std::string text;
    for (auto& [name, amount] : kinds) text += fmt::format("{} {}\n", name, amount);
    return text;
}

// Without a fault nothing is spoilt. With one, the request of that number, and the repeat of a claim left unanswered.
bool Run(const Errand& errand, std::optional<Fault> fault, int spoilt, Outcome& outcome) {
    // The same outcome serves run after run, so the count starts anew here.
    outcome.requests = 0;
    std::string claimUnanswered;
    return PlayInOwnProcess([&] {
        engine::backend::Interpose(
            [&](const std::string& target, float timeLimit, const Answered& answered, const engine::backend::Ask& ask) {
                const bool isRepeat = target == claimUnanswered;
                // Compared before the count goes up, so requests are numbered from 0.
                const bool isSpoilt = isRepeat || (fault && outcome.requests == spoilt);
                const bool willBeRepeated = target.find("claim=") != target.npos;  // by the game itself
                // The first claim left unanswered is remembered by its full target, and the same
                // target is spoilt once more. That second time clears the memory, so a third
                // attempt gets through.
                if (isSpoilt && fault == Fault::Unanswered && willBeRepeated) claimUnanswered = isRepeat ? "" : target;
                ++outcome.requests;
                if (!isSpoilt) return ask(answered);
                // The last part of the path without its query: "x/db/take?claim=5" gives "take".
                // The search for the slash ends at the question mark, so slashes in the query
                // don't matter.
                std::string name = target.substr(target.rfind('/', target.find('?')) + 1);
                name = name.substr(0, name.find("?"));
                std::snprintf(outcome.target, sizeof outcome.target, "%s", name.c_str());
                SetPlace(fmt::format("request {}, {}: {}", spoilt, name, ToText(*fault)));
                fmt::print("    {:3} {:14} {}\n", spoilt, ToText(*fault), name);
                Spoil(*fault, target, timeLimit, answered, ask);
            });
        Player player;
        errand.play(player);
        CheckSave();
        // Written last. When a run breaks off, the ledger may still be that of an earlier run, so
        // it counts only if Run returned true.
        Write(outcome.ledger, Belongs());
    });
}

struct Figures {
    int errands = 0, requests = 0, spoilt = 0;
};

// A changed amount shows up as two lines, such as "- gold 5" and "+ gold 7".
std::string DifferenceOf(const std::string& now, const std::string& before) {
    std::string difference;
    auto old = Split(before, "\n"), fresh = Split(now, "\n");
    for (auto& line : old)
        if (!std::ranges::count(fresh, line)) difference += "\n  - " + line;
    for (auto& line : fresh)
        if (!std::ranges::count(old, line)) difference += "\n  + " + line;
    return difference;
}

bool PlayErrand(const std::string& name, const Errand& errand, double minutes, Random& random, Figures& figures) {
    const std::string save = options.out + "/" + name;
    auto& usual = Shared<Outcome>();
    auto& outcome = Shared<Outcome>();
    SetPlace(name);
    if (!PrepareAccount(errand.account)) return false;
    if (errand.prepare && !PlayInOwnProcess([&] {
            Player player;
            errand.prepare(player);
        }))
        return false;
    // Kept after the preparation, so that each spoilt run starts from the same state as the one
    // without a fault.
    KeepSave(save);
    if (!Run(errand, {}, 0, usual)) return false;
    fmt::print("{}: {} requests\n", name, usual.requests);
    ++figures.errands;
    figures.requests += usual.requests;
    const auto answers = double(usual.requests) * double(EnumMembers<Fault>().size());
    // The chance for each pair of request and fault. 12 requests with 10 faults make 120 pairs; 5
    // minutes allow 40 of them, so the share is a third, and from 15 minutes on it is 1. Below one
    // minute nothing is spoilt and the errand is just played once.
    const double share = minutes < 1 ? 0 : std::min(1.0, minutes * spoiltPerMinute / answers);
    bool held = true;
    for (int request = 0; request < usual.requests; ++request)
        for (Fault fault : EnumMembers<Fault>()) {
            if (!random.Hit(float(share))) continue;
            TakeUpSave(save);
            SetPlace(fmt::format("{}, request {}", name, request));
            ++figures.spoilt;
            const bool isThrough = Run(errand, fault, request, outcome);
            const bool isSame = isThrough && std::string(outcome.ledger) == usual.ledger;
            if (isThrough && !isSame)
                fmt::print("{}, {} {}: he owns something else than usually{}\n", name, outcome.target, ToText(fault),
                           DifferenceOf(outcome.ledger, usual.ledger));
            held = held && isSame;
        }
    return held;
}

Result RunOutages(double minutes) {
    Figures figures;
    Random random(options.seed);
    bool held = true;
    // PlayErrand stands before held, or the first failure would keep the remaining errands from
    // being played.
    for (auto& [name, errand] : Errands::All()) held = PlayErrand(name, *errand, minutes, random, figures) && held;
    return {held, fmt::format("{} errands, {} requests, {} answers spoilt", figures.errands, figures.requests,
                              figures.spoilt)};
}

const Kind outages("outages", "spoils each answer that the player's errands online need", RunOutages);

}
}
