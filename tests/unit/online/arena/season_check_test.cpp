/*
 * Plays visits to the arena against the service that runs inside the game, and checks what the
 * player sees and keeps when answers are lost, refused or spoilt. The fixture counts screens and
 * errors as their signals arrive, so a test sends a signal, waits until a counter moves, then
 * compares counters, arena cache and hero. Faults come in through backend::Interpose, whose
 * function sees a request first and either passes it on or answers it itself. A duel begun by a
 * test stays in the arena cache as the last opponent, and a later visit has to settle it.
 */
#include "engine/io/files.h"
#include "engine/io/web.h"
#include "game/app/feature.h"
#include "game/app/of_hero.h"
#include "game/app/game_static_data.h"
#include "game/config/game_constants.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/tower_signals.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/online/arena/arena_cache.h"
#include "game/online/arena/arena_heroes.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/duel/duel_mode.h"
#include "game/online/duel/duel_report.h"
#include "game/online/raid/raid_heroes.h"
#include "game/online/raid/raid_state.h"
#include "game/online/request_notices.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/records/items/hero_skills.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/waiting_response.h"
#include "service/service.h"
#include "tests/unit/local_server.h"
#include "tests/unit/online/own_service.h"

namespace online {
namespace {

constexpr const char* bots = R"({
    "tree": {
        "arena/config/bots/mainCharactersData/Bot_Minh_1": {"displayName": "Minh", "level": 5, "power": 90},
        "arena/config/bots/mainCharactersData/Bot_Lan_1": {"displayName": "Lan", "level": 5, "power": 90},
        "arena/config/bots/progress/Bot_Minh_1": {"s": 3},
        "arena/config/bots/progress/Bot_Lan_1": {"s": 3}
    },
    "giftCodes": {}
})";

// The handlers that the constructor adds hold a pointer to this fixture, so it must outlive the
// notices still on their way when a test ends; the destructor runs the game a little longer for
// that.
struct ArenaVisit : OwnService {
    ArenaVisit() : OwnService(bots) {
        Time::Drive(639'000'000'000'000'000);  // some day in 2025
        using app::Service;
        using app::SignalManager;
        Service::Set<ArenaCurrentSeasonDataManager>(Make<ArenaCurrentSeasonDataManager>());
        Service::Set<ArenaLeaderBoardCacheData>(Make<ArenaLeaderBoardCacheData>());
        Service::Set<AutoSaveArenaCharacterData>(Make<AutoSaveArenaCharacterData>());
        Service::Set<CacheMainCharacterDataManager>(Make<CacheMainCharacterDataManager>());
        Service::Set<DuelArenaStaticData>(Make<DuelArenaStaticData>());
        Service::Set<tutorial::TutorialManager>(Make<tutorial::TutorialManager>());
        Service::Set<ui_services::WaitResponseManager>(Make<ui_services::WaitResponseManager>());
        for (auto* feature : {"arena season", "duel"}) app::Feature::Bind(feature, *Context::Root());
        SignalManager::Get<ShowArenaPreparationPopupSignal>()->Add([this] { ++screens; });
        SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Add(
            [this](const ui_services::ShowErrorPopupParameter& popup) {
                ++errors;
                told = popup.content;
            });
        // Keeps the text alone. The tooltips counter that Ask reads belongs to the base, so
        // raising it here too would count a tooltip twice.
        SignalManager::Get<ui_services::ShowTooltipPopupSignal>()->Add(
            [this](const ui_services::ShowTooltipParameter& tooltip) { told = tooltip.text; });
        // Calls onFinish at once, as if the main scene stood ready, so that whatever waits for the
        // scene goes on within the test.
        SignalManager::Get<lobby::CheckAndLoadMainSceneSignal>()->Add(
            [](bool, const Callback<>& onFinish, int) { onFinish(); });
    }

    ~ArenaVisit() override { Run(0.6); }  // notices come half a second after the screen

    // Until a screen or an error has come.
    template <class S>
    void Ask() {
        // The sum is taken before the signal goes out, so an answer that comes during Dispatch
        // itself counts as well. Taken afterwards, it would already hold that answer and the wait
        // would go on for another.
        const int before = screens + errors + tooltips;
        auto hasCome = [&] { return screens + errors + tooltips > before; };
        Dispatch<S>();
        // At most 300 frames of 0.01, three seconds of game time, pass here; whatever needs
        // longer, such as a server on a real socket, is left to Await.
        for (int frame = 0; frame < 300 && !hasCome(); ++frame) Frame(0.01);  // the service inside the game is quick
        Await(hasCome, [&] { Frame(0.005); });
    }
    void Visit() { Ask<CheckShowArenaPopupSignal>(); }
    // Asks the service for an opponent directly, without the game's own door to a duel, and stores
    // the answer as the last opponent, which is what makes the duel pending. The callers visit
    // first, so that the hero has joined the season, and the search must succeed since its result
    // is used unchecked. The hero stands in as his own opponent's data; only the opponent's id and
    // the duel's id come from the service.
    void BeginDuel() {
        const std::string id = ArenaLeaderBoardCacheData::UserId();
        auto found = std::get<3>(Wait<bool, StatusCode, std::string, Ref<FindOpponentResult>>(
            [&](auto done) { Make<FindOpponent>(ConstantConfigHttpEndPoints(), id, "1.0")->Find(done); }));
        auto opponent = Make<ArenaOpponentInfo>();
        opponent->opponentId = found->userId;
        opponent->MainCharacterData = hero;
        ArenaCache()->SetOpponentInfo(opponent, found->duelId);
        Time::Advance(10);  // they fight
    }

    int screens = 0, errors = 0;
    std::string told;
};

TEST_F(ArenaVisit, ADuelThatTheServerCanNeverStoreIsGivenUp) {
    Visit();
    BeginDuel();
    backend::Interpose(
        [&](const std::string& target, float, const backend::Answered& answered, const backend::Ask& ask) {
            // Spoils the report of a duel and nothing else. Joining and reading progress still
            // reach the service, so an error in this test can come only from the duel.
            if (target.find("updateDuelResult") == target.npos) return ask(answered);
            // The copying capture matters: answered is a reference that may be gone by the time
            // the posted function runs.
            Post([=] { answered(200, R"({"statusCode": 103, "message": "", "result": null})", ""); });
        });
    // Ten visits, two in each of five hours. Nine end in an error and one in a screen, which makes
    // two screens with that of the first visit. Giving up earlier would show more screens, and
    // never giving up would show ten errors.
    for (int hour = 0; hour < 5; ++hour) {
        Visit();
        Visit();  // who taps again meets the same fault
        Time::Advance(3600);
    }
    backend::Interpose({});
    EXPECT_EQ(errors, 9);
    EXPECT_EQ(screens, 2);
}

TEST_F(ArenaVisit, ADuelThatTheGameCouldNotGoOnWithIsNotLost) {
    Visit();
    BeginDuel();
    // Read once the duel has begun, so that keys + 1 below is the entry handed back: with 4 left
    // here, 5 are expected.
    const int keys = hero->duelArenaData->EntryRemaining();
    auto session = app::Session();
    // The session must hold an arena battle before the signal goes out, since that is how an
    // abandoned run can be told to be a duel. It is emptied again afterwards because the session
    // is not the fixture's own.
    session->SetBattleModeLogic(Make<ArenaModeLogic>(Make<ArenaModeParameter>(hero, hero, ArenaTier::BRONZE)));
    Dispatch<dungeon::RunAbandonedSignal>();
    session->SetBattleModeLogic({});
    EXPECT_FALSE(ArenaCache()->GetLastOpponentInfo());
    EXPECT_EQ(hero->duelArenaData->EntryRemaining(), keys + 1);
}

TEST_F(ArenaVisit, AVictoryThatTheServerMissedIsCountedAtTheNextVisit) {
    Visit();
    ASSERT_EQ(screens, 1);
    // Starts at 0, which is not the expected -1, so the check also proves that the callback has
    // been called.
    int rank = 0;
    ArenaUtilities::GetUserCurrentSeasonMMRRank(*hero->duelArenaData->newSeasonProgress, [&](int no) { rank = no; });
    EXPECT_EQ(rank, -1) << "only champions have one";

    auto cache = ArenaCache();
    // Three ways to miss a report: no connection at all, a proper answer that carries a failure,
    // and a page that isn't JSON although its status is 200. In all three the duel must stay
    // pending.
    const service::Answer spoilt[] = {{0, ""},
                                      {200, R"({"statusCode": 103, "message": "the disk is full", "result": null})"},
                                      {200, "<html></html>"}};
    for (int duel = 1; auto& answer : spoilt) {
        SCOPED_TRACE(answer.body);
        BeginDuel();
        const auto begun = cache->GetLastOpponentInfo();
        backend::Interpose([&](const std::string&, float, const backend::Answered& answered, const backend::Ask&) {
            // Copies answered, which may be gone when this runs, but refers to answer, which lives
            // in the array outside the loop.
            Post([&, answered] { answered(answer.status, answer.body, answer.status ? "" : "gone"); });
        });
        auto [success, status, none] = Wait<bool, StatusCode, Ref<UpdateDuelResultData>>(
            [&](auto done) { ReportDuel(begun->duelId, begun->ArenaOpponentInfo->opponentId, DuelResult::Win, done); });
        EXPECT_FALSE(success);
        ASSERT_TRUE(cache->GetLastOpponentInfo());
        Visit();
        // Gives 1, 3 and 5 in the three rounds. The counter is never reset, so a round that told
        // its error once too often or not at all would also spoil the rounds after it.
        EXPECT_EQ(errors, duel * 2 - 1) << "a visit without the server would let him forget the duel";

        backend::Interpose({});
        Visit();
        // One screen from the visit before the loop and one for each round so far. The victories
        // below grow in step with the rounds, which shows that a duel reported twice, first in
        // vain and then at the visit, is counted once.
        EXPECT_EQ(screens, duel + 1);
        EXPECT_EQ(hero->duelArenaData->newSeasonProgress->w, duel);
        EXPECT_EQ(hero->duelArenaData->todayData.participate, duel);
        EXPECT_TRUE(cache->GetRowDatas(ArenaPreparationTabType::RECORD).at(0)->isWin);
        EXPECT_FALSE(cache->GetLastOpponentInfo());
        ++duel;
    }
}

TEST_F(ArenaVisit, TheServerKnowsTheRankThatTheLastSeasonPaysFor) {
    Visit();
    // Sixty stars in the hero's own save, of which the service knows nothing. If the reward
    // followed the save, the rank checked below would be higher than BRONZE.
    hero->duelArenaData->newSeasonProgress->s = 60;  // what a save says may be wrong
    Time::Advance(14 * 24 * 3600);
    Visit();
    EXPECT_EQ(screens, 2);
    EXPECT_EQ(SeasonOfArena()->GetSeasonalCode(), 2);
    EXPECT_FALSE(hero->duelArenaData->hasClaimEndSeasonReward);
    ASSERT_TRUE(hero->duelArenaData->previousRankdata);
    EXPECT_EQ(hero->duelArenaData->previousRankdata->ArenaTier, ArenaTier::BRONZE);

    using Progresses = GetUserSeasonProgressesAndRewardStatusResult;
    // Asks for the current season alone under a bot's id. It must succeed although the id isn't
    // the hero's, as the part about rewards has been left out of the question.
    auto [isKnown, status, message, stranger] = Wait<bool, StatusCode, std::string, Ref<Progresses>>([](auto done) {
        Make<GetUserSeasonProgressesAndRewardStatus>(ConstantConfigHttpEndPoints(),
                                                     std::vector{SeasonsAndReward::current}, "Bot_Minh_1")
            ->Get(done);
    });
    EXPECT_TRUE(isKnown) << "another player's reward is none of ours: " << int(status) << message;

    // Nothing is expected to listen at this address, so a visit that had to ask would end in an
    // error. A third screen shows that the season's data from the last visit is enough.
    backend::Configure({.address = "http://127.0.0.1:1", .seed = {}, .guestDomain = {}});
    Visit();
    EXPECT_EQ(screens, 3) << "the next visit has nothing to ask";
}

TEST_F(ArenaVisit, FollowsAHeroWhoJoinedTheNewSeasonOnAnotherDevice) {
    Visit();
    BeginDuel();
    auto cache = ArenaCache();
    const auto duel = cache->GetLastOpponentInfo();
    Wait<bool, StatusCode, Ref<UpdateDuelResultData>>(
        [&](auto done) { ReportDuel(duel->duelId, duel->ArenaOpponentInfo->opponentId, DuelResult::Win, done); });
    // The service has counted this victory already. Putting the duel back makes the next visit
    // report it a second time, now with a new season running.
    cache->SetOpponentInfo(duel->ArenaOpponentInfo, duel->duelId);  // as if the answer had been lost
    Time::Advance(14 * 24 * 3600);
    // Joins the second season past the game's own managers, so the hero in memory still carries
    // the progress of the first one and has to learn of the other from the service.
    Wait<bool, StatusCode, std::string, Ref<JoinSeasonResult>>([](auto done) {
        Make<JoinSeason>(ConstantConfigHttpEndPoints(), ArenaLeaderBoardCacheData::UserId(), 30, 90, "1.0")->Join(done);
    });
    bool hasReward = false;
    // Reads the reward while the screen's signal is being sent. A check after Visit would also
    // pass if the reward became known only once the screen had been opened.
    app::SignalManager::Get<ShowArenaPreparationPopupSignal>()->Add(
        [&] { hasReward = ArenaUtilities::HasSeasonalReward(); });
    Visit();
    EXPECT_EQ(screens, 2);
    EXPECT_TRUE(hasReward) << "the screen opens with its button at rest";
    auto season = SeasonOfArena();
    EXPECT_EQ(season->GetSeasonalCode(), 2);
    EXPECT_GT(season->GetSeasonEndTime(), season->GetCurrentTime());
    EXPECT_EQ(hero->duelArenaData->newSeasonProgress->w, 0) << "the old season's victory";
}

TEST_F(ArenaVisit, SaysWhatToDoWhenHisHeroCameFromAnotherDevice) {
    // The first round refuses the hero's copy, which is needed for joining. Two weeks later that
    // path is free again and the claim of the reward is refused instead, and both must lead to the
    // same advice.
    for (const std::string place :
         {"mainCharactersData", "usersWhoClaimRewardStatus"}) {  // joining, and a season later
        backend::Interpose(
            [&](const std::string& target, float, const backend::Answered& answered, const backend::Ask& ask) {
                if (target.find(place) == target.npos) return ask(answered);
                Post([=] { answered(403, R"({"code": 1, "name": "PermissionDenied"})", ""); });
            });
        told.clear();
        Visit();
        EXPECT_EQ(told, GetArenaErrorMessage(StatusCode::ERROR_INVALID_OR_MISSING_PARAM)) << place;
        Time::Advance(14 * 24 * 3600);
    }
    backend::Interpose({});
}

TEST_F(ArenaVisit, SaysThatAServerIsForInvitedPlayers) {
    backend::Interpose(
        [](const std::string& target, float, const backend::Answered& answered, const backend::Ask& ask) {
            // Compares the whole target, unlike the searches elsewhere: only the request for a
            // token is refused, and with it whatever needs one.
            if (target != "/token") return ask(answered);
            Post([=] { answered(401, R"({"code": 1, "name": "Uninvited"})", "HTTP status 401"); });
        });
    Visit();
    EXPECT_EQ(told, app::LocalizationText::GetString("ONLINE_UNINVITED"));
    backend::Interpose({});
}

TEST_F(ArenaVisit, SaysThatAFullServerCanKeepNeitherHimNorHisDuel) {
    // Refuses what would be stored and lets reading through, as a server without room would.
    auto takeNothing = [](const std::string& target, float, const backend::Answered& answered,
                          const backend::Ask& ask) {
        if (target.find("/db/set") == target.npos && target.find("updateDuelResult") == target.npos)
            return ask(answered);
        Post([=] { answered(507, R"({"code": 1, "name": "ServerFull"})", "HTTP status 507"); });
    };
    const std::string full = app::LocalizationText::GetString("ONLINE_SERVER_FULL");
    const int before = tooltips;
    for (bool isOnMap : {true, false}) {  // or after a duel, whose end a tooltip wouldn't outlast
        backend::Interpose(takeNothing);
        lobby::isChallengeMapShown = isOnMap;
        told.clear();
        errors = 0;
        Visit();
        // One second is longer than the half second by which notices trail, so a second popup for
        // the same fault would be counted before errors is compared with 1.
        Run(1);
        EXPECT_EQ(told, full);
        EXPECT_EQ(errors, 1);
    }
    EXPECT_EQ(tooltips, before) << "a popup says it";

    backend::Interpose({});
    // The hero needs room on the server to join and to get a duel, so the fault is lifted here and
    // put back once the duel is pending. That this is the first screen also shows that neither
    // refused visit opened the arena.
    Visit();
    ASSERT_EQ(screens, 1);
    BeginDuel();
    backend::Interpose(takeNothing);
    Visit();
    EXPECT_EQ(told, full);
    TellThatDuelIsKept(true);
    EXPECT_TRUE(told.ends_with(full)) << told;
    backend::Interpose({});
}

TEST_F(ArenaVisit, SaysWhyADuelIsKeptFromAServerWithAnotherCertificate) {
    LocalServer server([](const std::string&) { return LocalServer::Page{"wrong method", 405}; });
    files::Write(files::Persistent() + "/certificate-127.0.0.1_" + server.address.substr(17), "");  // it had TLS once
    backend::Configure({.address = server.address, .seed = {}, .guestDomain = {}});
    // This request has to end first, for the notice takes its closing words from the way the
    // server has failed.
    auto request = WebRequest::Get("backend:currentTimeInMillis");
    Await([&] { return request->Done(); }, [&] { Frame(0.001); });
    TellThatDuelIsKept(true);
    EXPECT_TRUE(told.ends_with(app::LocalizationText::GetString("ONLINE_SERVER_UNPROVEN"))) << told;
    backend::Configure({});
}

TEST_F(ArenaVisit, TheNextHeroFindsNoLeagueOfAnother) {
    Visit();
    // The round without BeginPlay is the control: it shows that a visit alone leaves the league in
    // place, so in the second round it is the change of hero that empties it.
    for (bool isNextHero : {false, true}) {
        ArenaCache()->UpdateCurrentLeague({Make<UserAndRank>()});
        if (isNextHero) app::BeginPlay();
        Visit();
        EXPECT_EQ(ArenaCache()->GetRowDatas(ArenaPreparationTabType::LEAGUE).empty(), isNextHero);
    }
}

TEST_F(ArenaVisit, AChampionWhomOthersHaveOvertakenSeesItBesideTheListToo) {
    // The fixture doesn't bind this feature, and the signal below would find nobody to answer it.
    app::Feature::Bind("arena leaderboards", *Context::Root());
    Visit();
    auto arena = hero->duelArenaData;
    arena->newSeasonProgress->t = "GrandChampion";
    arena->mmrRank = 1;  // in the list he is the third
    Dispatch<GetArenaLeaderBoardDataSignal>();
    Run(2);
    EXPECT_NE(arena->mmrRank, 1);
}

TEST_F(ArenaVisit, ADuelIsWorthItsOwnStarsWhateverHappenedOnAnotherDevice) {
    UserSeasonProgress known;
    known.s = 1;
    UpdateDuelResultData after;
    after.s = 12;
    after.sb = 10;
    // The service tells 10 stars before the duel and 12 after it, so 2 were won. Counted from the
    // 1 star this device knew, it would be 11. Ten stars read as division FOUR with 5 stars.
    auto won = Compare(true, known, after);
    EXPECT_EQ(std::tuple(won->DivisionBefore, won->starBefore, won->starChanged),
              std::tuple(ArenaDivision::FOUR, 5, 2));
    // A lost duel takes 13 stars to 12, and the change is given as 1, without a sign.
    after.sb = 13;
    EXPECT_EQ(Compare(false, known, after)->starChanged, 1);
}

TEST_F(ArenaVisit, AnOpponentWhoseIdNamesNobodyCostsNothing) {
    Visit();
    LocalServer server;
    // The id lacks the parts of a character id, so no copy can be read for it, although the answer
    // is otherwise in order and even names a duel.
    const std::string found = R"({"o": {"userId": "abc", "s": 3}, "di": "1"})";
    server.Set("/find", {Document()
                             .Set("statusCode", 1)
                             .Set("message", "")
                             .Set("result", Document().Set("v", Scramble(found)))
                             .ToJson()});
    std::string& address = config::GetConfig<config::GameConfigConstant>()->config.arenaFindOpponent;
    // The address lives in the shared config, so the usual one is kept and put back before the
    // checks.
    const std::string usual = std::exchange(address, server.address + "/find");
    backend::AnswerInline(false);
    hero->stamina.AddKey(20);
    hero->duelArenaData->AddKey(1);
    // Read after the extra entry was added, so equal numbers later mean that none was spent or
    // that it was given back.
    const int keys = hero->duelArenaData->EntryRemaining();
    Ask<CheckEnterDuelArenaSignal>();
    address = usual;
    EXPECT_EQ(tooltips, 1);
    EXPECT_EQ(hero->duelArenaData->EntryRemaining(), keys);
    EXPECT_FALSE(ArenaCache()->GetLastOpponentInfo());
}

TEST_F(ArenaVisit, TheCopyIsOfTheHeroWhoCameLastAndAsHeCame) {
    lobby::MasteryUtils::ValidateMasteryData(*hero);
    constexpr auto wings = items::EquipmentType::COSMETIC_WING;
    auto upload = app::Service::Get<AutoSaveArenaCharacterData>();
    // Follows the hero, lets enough simulated time pass for an upload that is due, then reads
    // through a new storage, so the result is what the service holds and not the object in memory.
    auto comeAndRead = [&] {
        upload->Follow(hero);
        upload->OnSimTime(1100);
        auto [isFound, message, copy] = Wait<bool, std::string, Ref<MainCharacterData>>([&](auto done) {
            Make<MainCharacterDataStorage>(RealtimeDatabase::At())->Read(GetCharacterId(*hero).Obtain(), done);
        });
        EXPECT_TRUE(isFound) << message;
        return copy;
    };
    auto other = DeepCopy(hero);
    other->displayName = "Mai";
    upload->Follow(other);
    // Mai was followed last but never got time to be uploaded. The copy must be found under this
    // hero's own id.
    comeAndRead();

    auto sword = Add(items::EquipmentType::WEAPON, items::Rarity::RARE);
    sword->AddRuneSlot();
    hero->_characterEquippedEquipmentData->EquipEquipment(items::EquipmentType::WEAPON, sword->collectID);
    // The changes add up, and each must bring a new copy by itself. The first does nothing because
    // the sword put on above is already the change; the rune needs the slot that was added there.
    const std::pair<const char*, Callback<>> changes[] = {
        {"another weapon", [] {}},
        {"a level", [&] { hero->exp = 1'000'000; }},
        {"no wings", [&] { hero->_characterEquippedEquipmentData->SetEnableVisual(wings, false); }},
        {"a mastery", [&] { hero->masteryData->GetMasteryLevelData(8)->AddExp(900); }},
        {"a rune", [&] { sword->runeSlots.back().Equip(items::RuneType::TACTIC, items::RuneRarity::COMMON); }},
        {"a reforged bonus",
         [&] {
             sword->configId->Stats.assign(1, {0.035f, items::StatType::BONUS_CRIT_CHANCE});
         }},
    };
    auto look = [](const MainCharacterData& of) {
        const auto worn = items::EquipmentTools::GetWornEquipments(of);
        return fmt::format("{} {} {} {}", of.exp, json::From(worn), json::From(of.masteryData),
                           json::From(of._characterEquippedEquipmentData));
    };
    for (auto& [name, change] : changes) {
        change();
        EXPECT_EQ(look(*comeAndRead()), look(*hero)) << name;
    }
    // Time played and a ring that isn't worn change nothing that others meet, so no upload follows
    // and the stored copy keeps its 0.
    Time::Advance(600);
    hero->AddTimePlayed(600);
    Add(items::EquipmentType::RING, items::Rarity::RARE);
    EXPECT_EQ(comeAndRead()->totalTimePlayed2, 0) << "nobody needs a new copy for that";

    auto stronger = DeepCopy(hero);
    stronger->exp = 2'000'000;
    Wait<bool, std::string>(
        [&](auto done) { Make<MainCharacterDataStorage>(RealtimeDatabase::At())->Save(stronger, done); });
    // However long the wait, an unchanged hero isn't sent again; otherwise this device would
    // overwrite the stronger copy with its own.
    upload->OnSimTime(10'000'000);
    EXPECT_EQ(comeAndRead()->exp, stronger->exp) << "from his other device, while this one stood idle";
}

TEST_F(ArenaVisit, WhoHasJoinedTheRaidIsMetThereTooAsHeCameToTheArena) {
    app::Service::Set<RaidDataManager>(Make<RaidDataManager>());
    auto upload = Make<AutoSaveRaidCharacterData>();
    app::Service::Set<AutoSaveRaidCharacterData>(upload);
    // The round without the raid must come first, because the copy stored in the other would still
    // be found. Nobody calls Follow here, so it is the visit to the arena that has to hand the
    // hero to the raid's upload.
    for (bool isRaider : {false, true}) {
        hero->raidData->hasJoinedSeason = isRaider;
        Visit();
        upload->OnSimTime(1100);
        auto found = Wait<bool, std::string, Ref<MainCharacterData>>([&](auto done) {
            Make<RaidMainCharacterDataStorage>(RealtimeDatabase::At())->Read(GetCharacterId(*hero).Obtain(), done);
        });
        EXPECT_EQ(std::get<0>(found), isRaider) << std::get<1>(found);
    }
}

}
}
