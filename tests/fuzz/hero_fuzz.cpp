/*
 * Plays arena and raid visits with a stranger whose hero is a damaged copy of the player's own,
 * and aborts when a visit ends in a Failure or changes the player's belongings without a won
 * dungeon. The first non-empty input starts the game, takes the sound copy and hooks the backend;
 * later inputs go on in that same running game. Damaged turns each input into text in handedOver,
 * which the hooked backend gives as the answer to hero reads. One visit is then played, and GoHome
 * brings the game back to the main screen, where the next input has to begin.
 */
#include "engine/core/posted.h"
#include "engine/core/document.h"
#include "engine/core/log.h"
#include "engine/io/backend.h"
#include "engine/ui/touch.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/battle/board/dungeon_service.h"
#include "game/dungeon/stages/dungeon.h"
#include "game/online/arena/arena_cache.h"
#include "game/online/arena/arena_functions.h"
#include "game/online/arena/arena_heroes.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/backend/character_storage.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_utils.h"
#include "game/player_data/current_hero.h"
#include "game/records/arena_data.h"
#include "game/records/items/hero_skills.h"
#include "game/records/items/inventory.h"
#include "game/ui_services/waiting_response.h"
#include "tests/runner/account.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/run.h"
#include <boost/algorithm/string/replace.hpp>
#include <filesystem>

// The service hands over another player's hero as it was sent, whatever it holds. The game refuses or mends him; the
// player gets home, and his own hero stays as he was.
// The input's first byte says what is done with the stranger. Each three bytes after it change one value of a sound
// copy: two say which, one how.
namespace {

using namespace engine;
using namespace runner;
using app::SignalManager;
using player_data::CurrentHero;

// Read when the posted answer runs, not when the hero is asked for, so it has to be set before a
// visit starts and left alone until the visit is over.
std::string handedOver;  // for every hero that is asked for

// ---- Damage

const std::vector<Document>& OddValues() {
    static const std::vector<Document> values = [] {
        Document deep = 1;
        // Ends as the number 1 inside 60 lists, one within the other.
        for (int depth = 0; depth < 60; ++depth) deep = Document(Document::List{deep});
        // A deed byte picks from these by position, so a new value in the middle changes what the
        // stored inputs after it mean.
        std::vector<Document> odd = {nullptr,
                                     true,
                                     0,
                                     1,
                                     -1,
                                     3,
                                     100,
                                     1000000,
                                     INT32_MAX,
                                     INT32_MIN,
                                     INT64_MAX,
                                     INT64_MIN,
                                     0.5,
                                     -1e-300,
                                     1e30,
                                     1e308,
                                     NAN,
                                     INFINITY,
                                     "",
                                     "-1",
                                     "99999999999",
                                     "NaN",
                                     "1_1_9999",
                                     "DEFAULT",
                                     "[b]{0}",
                                     Document::List(),
                                     Document::Map(),
                                     deep,
                                     std::string(100'000, 'x'),
                                     Document::List(2000, 7),
                                     Document::List(2000, Document::Map())};
        return odd;
    }();
    return values;
}

// Makes a list or map far longer than the game would expect. A list of 2 elements ends with 602; a
// map keeps its member "p" and gains "0p" to "299p". The loops run over the untouched original, so
// the copy can grow meanwhile. A value without elements or members comes back as it is.
Document Repeated(const Document& value) {
    constexpr int times = 300;
    Document many = value;
    for (int time = 0; time < times; ++time) {
        for (auto& element : value.Elements()) many.Add(element);
        for (auto& [name, member] : value.Members()) many.Set(fmt::format("{}{}", time, name), member);
    }
    return many;
}

// One change to one value. In uses up the counter while it walks, so each change needs a new
// Damage.
struct Damage {
    int place;  // counted as they stand in the text
    int deed;
    std::optional<Document> taken = {};  // what stood there

    // An empty result means that the value is left out of its parent. Deeds from 4 upwards go
    // round the odd values: 4 gives the first, null, and with 31 values 35 gives null again.
    std::optional<Document> At(const Document& value, const Document& another) {
        // Kept even when the value is removed, so that a following deed 2 can put it somewhere
        // else.
        taken = value;
        const int odd = deed - 4;
        if (deed == 0) return std::nullopt;
        if (deed == 1) return Repeated(value);
        if (deed == 2) return another;
        if (deed == 3) return value.IsNumber() ? Document(-value.Real()) : Document(Document::List{value});
        return OddValues()[std::size_t(odd) % OddValues().size()];
    }

    // Copies the document while counting down, a parent before its children and members before
    // elements. In {"a":1,"b":[2]} place 0 is the whole map, 1 is the 1, 2 is the list and 3 is
    // the 2.
    std::optional<Document> In(const Document& value, const Document& another) {
        if (place-- == 0) return At(value, another);
        // Below zero the change has already been made, so whatever follows is returned whole
        // without being walked.
        if (place < 0 || (!value.IsMap() && !value.IsList())) return value;
        Document whole = value.IsMap() ? Document(Document::Map()) : Document(Document::List());
        for (auto& [name, member] : value.Members())
            if (auto changed = In(member, another)) whole.Set(name, *changed);
        for (auto& element : value.Elements())
            if (auto changed = In(element, another)) whole.Add(*changed);
        return whole;
    }
};

// Has to count the same values that Damage::In visits, or some places could not be reached. The
// value itself counts, so the result is at least 1 and can be divided by.
int CountOf(const Document& value) {
    int count = 1;
    for (auto& [name, member] : value.Members()) count += CountOf(member);
    for (auto& element : value.Elements()) count += CountOf(element);
    return count;
}

// Applies the changes one after another, each to the result of the one before. One or two bytes
// left at the end are ignored.
std::string Damaged(const Document& sound, const std::uint8_t* bytes, std::size_t size) {
    // Counted for the first document only; the caller passes the same sound copy every time.
    static const int places = CountOf(sound);
    Document hero = sound, last;
    for (; size >= 3; bytes += 3, size -= 3) {
        // With 100 places the bytes 1 and 2 give 258 % 100 = 58. Earlier changes may have made the
        // hero smaller, and a place past his end then changes nothing.
        Damage damage{(bytes[0] * 256 + bytes[1]) % places, bytes[2]};
        // If the root itself is removed, a default Document takes its place, so that there is
        // still something to write.
        hero = damage.In(hero, last).value_or(Document());
        last = damage.taken.value_or(Document());
    }
    return hero.ToJson();
}

// ---- What a player does with him

void WaitForAnswer() {
    // The popup needs a moment to come up; without this, its absence would be taken for an answer
    // at once.
    Pass(0.1);
    // A loading screen counts as an answer too, since a fight may begin while the popup is still
    // there.
    auto isAnswered = [] { return IsLoading() || !Look("WaitingResponsePopup"); };
    if (!WaitUntil(isAnswered, 100)) Fail("the waiting doesn't end");
}

// Called from plain screens as well as from a dungeon: Begin uses it after each challenge screen,
// and the test after each visit, even one that was refused.
void GoHome() {
    LeaveDungeon();
    WaitUntilLeft();
    WaitFor("MainScenePopup");
}

// Everything on his page is opened once.
void ReadHisPage() {
    // A new cache before the request keeps a hero from an earlier input from standing in for this
    // one.
    app::Service::CheckAndSetNewService<online::CacheMainCharacterDataManager>(
        Make<online::CacheMainCharacterDataManager>());
    // The name hardly matters, because the hooked backend gives handedOver for whichever hero is
    // read.
    SignalManager::Get<online::ViewArenaUserInfoSignal>()->Dispatch("Bot_Minh_1");
    WaitForAnswer();
    auto page = Look("UserInfoPopup");
    // No page means that the game refused him, which is a good outcome.
    if (!page) return;
    for (auto& area : page->AllBelow<TouchArea>()) {
        // The areas were gathered before the first click, and a click may destroy some of them.
        // "Back" is left out because it would close the page too early.
        if (!area || area->gameObject->name == "Back") continue;
        Touches::Click(area->gameObject);
        Pass(0.1);
        if (!Look("UserInfoPopup")) PressKey("Escape");
    }
    Pass(0.1);
}

void FightHim() {
    // Each duel takes from these, and the same account serves all inputs, so they are topped up
    // first.
    CurrentHero()->stamina.AddKey(100);
    CurrentHero()->duelArenaData->AddKey(5);
    SignalManager::Get<online::CheckEnterDuelArenaSignal>()->Dispatch();
    WaitForAnswer();
    // Staying outside means that the hero was refused; the caller still goes home.
    if (!WaitUntil(IsInDungeon, 1)) return;
    WaitUntilLoaded();
    Pass(12);
    ScriptCommand::Run({"duel_again", "win"});
    Pass(9);
    online::ArenaCache()->LoadCacheData();  // he is kept there until the duel counts
}

void RaidWithHim() {
    CurrentHero()->duelArenaData->AddKey(5);
    auto room = online::RaidUtils::GetRoom(online::RaidDifficulty::Normal);
    SignalManager::Get<online::FindRaidPartySignal>()->Dispatch({room, false});
    WaitForAnswer();
    auto start = Look("RaidFindPartyPopup/Buttons/Start");
    // Without a start button there is no party to go with, and the visit ends here.
    if (!start) return;
    Pass(0.3);
    Touches::Click(start);
    if (!WaitUntil(IsInDungeon, 5)) return;
    WaitUntilLoaded();
    Pass(10);
}

// With a strong companion even a short raid may be won, and paid.
bool HasWon() {
    // Without a dungeon there is no entry, which counts as not won.
    auto stages = battle::DungeonService::GetEntry<dungeon::Dungeon>(battle::DungeonBlackBoardName::DUNGEON_MONITOR);
    return stages && stages->Result() == dungeon::DungeonResult::Completed;
}

// Joins the records into one text that can be compared before and after. Stamina and arena keys
// are left out, as the visits themselves change them.
std::string OwnBelongings() {
    auto hero = CurrentHero();
    return json::From(hero->inventoryData) + json::From(hero->characterSkillData) + json::From(hero->pvePresetData) +
           json::From(hero->pvpPresetData);
}

// ---- The game

// Of whoever the search has found: the stranger who takes his place would be refused for another one.
std::string WithoutPower(const std::string& answer) {
    // Both pieces are scrambled because the answer is searched in its scrambled form. Only the
    // first match is renamed; an answer without one passes unchanged.
    return boost::replace_first_copy(answer, online::Scramble(R"("p":)"), online::Scramble(R"("_":)"));
}

// The order matters: the backend is hooked last, so the start and the first look at both challenge
// screens still get real answers.
Document Begin() {
    ExpectError("");  // a damaged hero may be complained of
    StartGame();
    EnterMainScreen();
    for (const char* screen : {"Arena", "Raid"}) {
        Tap(Touchable("Challenge"));
        WaitFor("ChallengeMapPopup");
        Pass(1);
        Tap(Touchable(fmt::format("ChallengeMapPopup/{}", screen)));
        Pass(3);
        GoHome();
    }
    online::MainCharacterDataStorage storage(RealtimeDatabase::At());
    Document copy = Document::Parse(storage.SnapshotOf(*CurrentHero()));
    // Searches go to the real backend and lose the power on the way back, hero reads are answered
    // here, and everything else passes through untouched.
    backend::Interpose([](const std::string& target, float, const backend::Answered& answered,
                          const backend::Ask& ask) {
        const bool isSearch = target.find("arena-findOpponent") != target.npos;
        if (isSearch)
            return ask([=](int status, const std::string& text, const std::string& error) {
                answered(status, WithoutPower(text), error);
            });
        const bool isHero = target.find("db/read") != target.npos && target.find("mainCharactersData") != target.npos;
        if (!isHero) return ask(answered);
        // Posted rather than called directly, so the answer comes after the request has returned.
        Post([=] { answered(200, handedOver, ""); });
    });
    return copy;
}

}

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    options.out = std::filesystem::absolute("game");
    options.data = options.out + "/data";
    // The account is made in a process of its own, so the game in this one is first started by
    // Begin.
    if (!PrepareAccount("top")) std::abort();
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    if (size == 0) return 0;
    try {
        static const Document sound = Begin();
        handedOver = Damaged(sound, data + 1, size - 1);
        const std::string before = OwnBelongings();
        const int what = data[0] % 8;
        // Most inputs read the page: 0 fights, 1 raids, and 2 to 7 open it. A first byte of 9
        // gives 1, a raid.
        what == 0 ? FightHim() : what == 1 ? RaidWithHim() : ReadHisPage();
        // Asked before going home, while the dungeon's entry can still be there. A win may pay, so
        // the comparison below is skipped for it.
        const bool hasWon = HasWon();
        GoHome();
        if (!hasWon && OwnBelongings() != before) Fail("the player's own hero has changed");
    } catch (const Failure& failure) {
        fmt::print("{}\n", failure.reason);
        // abort need not flush the output, and the reason would be lost.
        std::fflush(stdout);
        std::abort();
    }
    return 0;
}
