/*
 * Takes the raid through whole seasons on the in-process service: joining, winning, claiming
 * milestones and end-of-season rewards, and reading ranks. The season tests call the service's
 * functions directly to build up a past, then send the game's signals and look at what the hero's
 * data and the popups show. Clock, service and hero data are shared within a test, so a season
 * must be won before the clock moves on, and loaded before its ranks are read. The later tests
 * need no service and check the parsing of claims, the choice of the best rank, the leaderboard
 * cache and the progress bar.
 */
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/doors/tower_signals.h"
#include "game/online/backend/character_id.h"
#include "game/online/raid/raid_functions.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/raid/screens/raid_views.h"
#include "game/online/raid/season/raid_leaderboards.h"
#include "game/online/raid/season/raid_records.h"
#include "game/player_data/resource_commands.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/waiting_response.h"
#include "tests/unit/online/own_service.h"

namespace online {
namespace {

struct RaidSeason : OwnService {
    // The service starts with an empty tree, so what a test reads back was put there by its own
    // calls.
    RaidSeason() : OwnService(R"({"tree": {}, "giftCodes": {}})") {}
    const Ref<raid::HttpEndPoints> endPoints = raid::ConstantConfigHttpEndPoints();
    template <class Record>
    Ref<Record> RecordOf() {
        // A new record object for each call keeps nothing from the last one, so a repeated claim
        // is judged by what the service has stored.
        return Make<Record>(RealtimeDatabase::At(), endPoints);
    }

    // Has to run before the claim and rank signals are sent, since the features bound here are
    // what answers them.
    void PrepareClaims() {
        app::Service::Set<ui_services::WaitResponseManager>(Make<ui_services::WaitResponseManager>());
        app::Service::Set<RaidCurrentSeasonDataManager>(Make<RaidCurrentSeasonDataManager>());
        app::Feature::Bind("raid season", *Context::Root());
        app::Feature::Bind("raid claims", *Context::Root());
    }
    // The order is fixed: the hero joins the season, is given a party and, a minute later, reports
    // the win for it.
    void WinInNewSeason(const std::string& id) {
        Wait<bool, StatusCode, std::string>(
            [&](auto done) { Make<raid::JoinSeason>(endPoints, id, "1.0")->Join(done); });
        Wait<bool, StatusCode, std::string, Ref<raid::FindPartyResult>>([&](auto done) {
            Make<raid::FindParty>(endPoints, RaidDifficulty::Normal, 1, 100, id, true, "1.0")->Find(done);
        });
        Time::Advance(60);
        Wait<bool, StatusCode, std::string, Ref<raid::UpdateBattleResultResponse>>([&](auto done) {
            Make<raid::UpdateBattleResult>(endPoints, RaidDifficulty::Normal, id, true)->Update(done);
        });
    }
    void LoadSeason() {
        // The season is put in place before the rank data are asked for. The empty callback means
        // that no screen waits for them, and the frames afterwards let the answers arrive.
        SeasonOfRaid()->SetSeasonInfo(*std::get<3>(Wait<bool, StatusCode, std::string, Ref<raid::GetSeasonDataResult>>(
            [&](auto done) { Make<raid::GetSeasonData>(endPoints)->Get(done); })));
        app::SignalManager::Get<LoadRaidRankDataSignal>()->Dispatch({});
        Run(1);
    }
    // The pointer is followed without a check, so LoadSeason has to come first. The result is a
    // copy: call again after a claim to see the new state.
    RaidLeagueRankData Ranked() const { return *hero->raidData->GetPreviousRankData(RaidDifficulty::Normal); }
    // Moving the clock by exactly this much after a win leads into the next season.
    static constexpr double season = 14 * 86400.0;
};

TEST_F(RaidSeason, AMilestoneIsClaimedOnce) {
    const std::string id = GetCharacterId(*hero).Obtain();
    auto [joined, joinStatus, joinMessage] = Wait<bool, StatusCode, std::string>(
        [&](auto done) { Make<raid::JoinSeason>(endPoints, id, "1.0")->Join(done); });
    ASSERT_TRUE(joined) << int(joinStatus) << joinMessage;

    auto claim = [&](int reward) {
        return Wait<bool, std::string, GlobalRewardStatus>(
            [&](auto done) { RecordOf<GlobalReward>()->Claim(RaidDifficulty::Hard, id, reward, done); });
    };
    EXPECT_EQ(std::get<1>(claim(3)), "Success");
    EXPECT_EQ(std::get<1>(claim(3)), "Already claimed");
    // The list keeps the order of claiming, 3 before 1, and the refused repeat has added nothing
    // to it.
    EXPECT_EQ(std::get<2>(claim(1)).progress, (std::vector{3, 1}));
    auto [isRead, message, status] = Wait<bool, std::string, GlobalRewardStatus>(
        [&](auto done) { RecordOf<GlobalReward>()->ReadStatus(RaidDifficulty::Hard, id, done); });
    EXPECT_EQ(status.progress, (std::vector{3, 1})) << message;

    auto [known, killMessage, kills] = Wait<bool, std::string, int>(
        [&](auto done) { RecordOf<GlobalProgress>()->ReadCurrentSeasonKill(RaidDifficulty::Hard, done); });
    // A season without kills is a successful answer of 0, not a failure.
    EXPECT_TRUE(known) << killMessage;
    EXPECT_EQ(kills, 0);
}

TEST_F(RaidSeason, RanksThatCantBeReadAreToldOnceAndCloseNoOpenScreen) {
    using app::SignalManager;
    app::Service::Set<ui_services::WaitResponseManager>(Make<ui_services::WaitResponseManager>());
    app::Feature::Bind("raid season", *Context::Root());
    int told = 0, returns = 0;
    SignalManager::Get<lobby::ShowChallengeMapPopupSignal>()->Add([&] { ++returns; });
    SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Add(
        [&](const ui_services::ShowErrorPopupParameter& popup) {
            ++told;
            // The popup is clicked away at once, so a return to the map that hangs on the click is
            // counted too.
            popup.onClick();
        });
    backend::Interpose([](const std::string&, float, const backend::Answered& answered, const backend::Ask&) {
        // The service is never asked: each request gets a 500. Posting it delivers the answer
        // after the call has returned, as a network would.
        Post([=] { answered(500, "", ""); });
    });
    auto ask = [&](const Callback<>& whoWaits) {
        SignalManager::Get<LoadRaidRankDataSignal>()->Dispatch({whoWaits});
        Run(1);
    };
    // With nobody waiting the player is told but stays where he is. With a waiting callback he is
    // told once more and also led back.
    ask({});
    EXPECT_EQ(std::pair(told, returns), std::pair(1, 0));
    ask([] {});
    EXPECT_EQ(std::pair(told, returns), std::pair(2, 1));
    backend::Interpose({});
}

TEST_F(RaidSeason, WhatWasClaimedOnAnotherDeviceGivesWayToAnOlderSeason) {
    PrepareClaims();
    const std::string id = GetCharacterId(*hero).Obtain();
    // Both seasons are won and left unclaimed. The later one, 2, is offered first.
    for (int number = 1; number <= 2; ++number) {
        WinInNewSeason(id);
        Time::Advance(season);
    }
    LoadSeason();
    ASSERT_EQ(Ranked().season, 2);

    // The mark for season 2 is written past the game, as another device would leave it.
    Wait<DatabaseAnswer>([&](auto done) {
        RealtimeDatabase::At()->SetJson(fmt::format(EndSeasonReward::PATH, 2, 1, id), "true", done);
    });
    app::SignalManager::Get<ClaimRaidEndSeasonRewardSignal>()->Dispatch(Ranked());
    Run(1);
    // The refused season 2 must not block the older one: season 1 moves up and is still unclaimed.
    EXPECT_EQ(Ranked().season, 1);
    EXPECT_FALSE(hero->raidData->IsClaimedEndSeasonReward(RaidDifficulty::Normal));
}

TEST_F(RaidSeason, ItsRewardBringsTheMilestonesThatTheHeroHasNotClaimed) {
    PrepareClaims();
    // No threshold stays above 1, so the few wins of this test are enough for the first milestone.
    for (auto& [key, milestone] : RaidUtils::GetConfig()->globalKillRewards)
        milestone.killThreshold = std::min(milestone.killThreshold, 1);
    std::vector<std::size_t> rewards;
    // Payouts are caught at the signal and recorded by their number of items, one entry for each
    // grant.
    app::SignalManager::Get<player_data::AddRewardFromItemInfoSignal>()->Add(
        [&](const Ref<player_data::AddRewardParameter>& granted) { rewards.push_back(granted->ItemInfos.size()); });
    const std::string id = GetCharacterId(*hero).Obtain();
    // In season 1 the hero claims the milestone himself. In season 2 he leaves it.
    for (bool claims : {true, false}) {
        WinInNewSeason(id);
        if (claims)
            Wait<bool, std::string, GlobalRewardStatus>(
                [&](auto done) { RecordOf<GlobalReward>()->Claim(RaidDifficulty::Normal, id, 1, done); });
        Time::Advance(season);
    }
    LoadSeason();
    // The newer season is paid first, so rewards[0] belongs to season 2 and holds the two extra
    // items. Each round calls Ranked() afresh to get the season that is next.
    for (int claim = 0; claim < 2; ++claim) {
        app::SignalManager::Get<ClaimRaidEndSeasonRewardSignal>()->Dispatch(Ranked());
        Run(1);
    }
    ASSERT_EQ(rewards.size(), 2u);
    EXPECT_EQ(rewards[0], rewards[1] + 2) << "souls and powder of the first milestone";
    // Paying the season's reward must also mark its milestone as claimed, or it could be collected
    // again.
    auto [isRead, message, status] = Wait<bool, std::string, GlobalRewardStatus>(
        [&](auto done) { RecordOf<GlobalReward>()->ReadStatus(2, RaidDifficulty::Normal, id, done); });
    EXPECT_EQ(status.progress, std::vector{1}) << "a clock that was ahead may lead back there";
}

TEST(RaidRecords, ClaimedMilestonesAreReadFromWhateverIsStored) {
    // Quotes and blanks are skipped and "x" is dropped, while the numbers around it survive. Empty
    // text gives an empty list.
    EXPECT_EQ(GlobalRewardStatus::ReadProgressData(R"(" 1, x,3")"), (std::vector{1, 3}));
    EXPECT_TRUE(GlobalRewardStatus::ReadProgressData("").empty());
}

TEST(RaidRecords, TheBestRankIsTheEasierOfEquals) {
    RaidSeasonRankData season;
    EXPECT_EQ(season.GetHighestRank().rank, -1);
    // Hard and Insane share rank 3, and the easier one wins. Hell's -1 means no rank and must not
    // win as the smallest number.
    const std::pair<RaidDifficulty, int> ranks[] = {{RaidDifficulty::Normal, 12},
                                                    {RaidDifficulty::Hard, 3},
                                                    {RaidDifficulty::Hell, -1},
                                                    {RaidDifficulty::Insane, 3}};
    for (auto [difficulty, rank] : ranks) {
        season.ranks[difficulty].difficulty = difficulty;
        season.ranks[difficulty].rank = rank;
    }
    EXPECT_EQ(season.GetHighestRank().difficulty, RaidDifficulty::Hard);
}

TEST(RaidLeaderboards, EachDifficultyHasAClockOfItsOwnAndAnEmptyOneIsAskedForAgain) {
    auto boards = Make<RaidLeaderboardCacheData>();
    // The cooldown is handed over before the list it belongs to, and it counts for the difficulty
    // the list names, not for the chosen one.
    auto arrive = [&](RaidDifficulty difficulty, float seconds, std::size_t players) {
        boards->UpdateCooldown(seconds);
        boards->UpdateLeaderboard(difficulty, std::vector(players, Make<raid::UserInfo>()));
    };
    boards->Choose(RaidDifficulty::Normal);
    arrive(RaidDifficulty::Normal, 100, 1);
    arrive(RaidDifficulty::Hard, 1000, 1);  // asked for by a glance at its tab
    // Normal is still chosen, so its 100 seconds must stand although 1000 arrived for Hard in
    // between.
    EXPECT_LE(boards->GetTimeToRefreshLeaderboard(), 100);
    boards->Choose(RaidDifficulty::Hard);
    EXPECT_GT(boards->GetTimeToRefreshLeaderboard(), 100);
    boards->Choose(RaidDifficulty::Normal);
    EXPECT_LE(boards->GetTimeToRefreshLeaderboard(), 100);

    boards->Choose(RaidDifficulty::Hell);
    // An empty board counts as requested until it is chosen again, which frees it for a new
    // request. Normal, which has a player, keeps its state.
    arrive(RaidDifficulty::Hell, 100, 0);
    EXPECT_TRUE(boards->HasRequestedLeaderboard(RaidDifficulty::Hell));
    boards->Choose(RaidDifficulty::Hell);
    EXPECT_FALSE(boards->HasRequestedLeaderboard(RaidDifficulty::Hell));
    EXPECT_TRUE(boards->HasRequestedLeaderboard(RaidDifficulty::Normal));
}

TEST(RaidLeaderboards, AGlanceAtAnotherDoesNotRenewOneTwice) {
    // Download does nothing here, so a renewal can start without a request and no answer arrives
    // to disturb the timing.
    struct Quiet : RaidLeaderboardCacheData {
        void Download() override {}
    };
    auto boards = Make<Quiet>();
    boards->SetShown(true);
    boards->Choose(RaidDifficulty::Normal);
    // With a cooldown of 0 the board is due as soon as it arrives. The tick then meets the waiting
    // cooldown of 100, and coming back from Hard must not find the board due once more.
    boards->UpdateCooldown(0);
    boards->UpdateLeaderboard(RaidDifficulty::Normal, {Make<raid::UserInfo>()});
    boards->UpdateCooldown(100);
    boards->OnSimTime(1);
    boards->Choose(RaidDifficulty::Hard);
    boards->Choose(RaidDifficulty::Normal);
    EXPECT_GT(boards->GetTimeToRefreshLeaderboard(), 0);
}

TEST(RaidLeaderboards, WhatWasPaidForOneIsSettledByNoOther) {
    auto boards = Make<RaidLeaderboardCacheData>();
    int paidBack = 0, thanks = 0;
    // The first callback returns the price, the second confirms delivery. The payment belongs to
    // the board chosen at that moment.
    auto pay = [&] { boards->SetPaid([&] { ++paidBack; }, [&] { ++thanks; }); };
    boards->Choose(RaidDifficulty::Normal);
    pay();
    boards->Choose(RaidDifficulty::Hard);
    EXPECT_FALSE(boards->IsPaid());
    // Normal alone is paid for, so an arrival for Hard or a failure for Hell settles nothing.
    boards->UpdateLeaderboard(RaidDifficulty::Hard, {});
    boards->GiveUpLeaderboard(RaidDifficulty::Hell);
    EXPECT_EQ(paidBack + thanks, 0);
    // This second payment is for Hard. Both are now open side by side: Normal fails and is paid
    // back, Hard arrives and is confirmed.
    pay();
    boards->GiveUpLeaderboard(RaidDifficulty::Normal);
    EXPECT_EQ(paidBack, 1);
    boards->UpdateLeaderboard(RaidDifficulty::Hard, {});
    EXPECT_EQ(thanks, 1);
    pay();
    boards->Choose(RaidDifficulty::Normal);
    pay();
    // Hard and Normal are paid for again and still open. Forgetting the downloads returns both,
    // which takes paidBack from 1 to 3.
    boards->ForgetDownloads();
    EXPECT_EQ(paidBack, 3);
    EXPECT_EQ(thanks, 1);
}

TEST(RaidMilestones, TheBarGoesEvenlyFromOneToTheNext) {
    RaidGlobalProgressView::Milestones milestones(2);
    milestones[0].killThreshold = 1000;
    milestones[1].killThreshold = 3000;
    // The places 0.3 and 1 are where the milestones stand on the bar. 500 of 1000 kills is half of
    // 0.3, so 0.15. 2000 is halfway from 1000 to 3000, so 0.3 + 0.5 * 0.7 = 0.65. Past the last
    // milestone the bar stays full.
    auto share = [&](int kills) { return RaidGlobalProgressView::Share(milestones, {0.3f, 1}, 0, kills); };
    EXPECT_FLOAT_EQ(share(500), 0.15f);
    EXPECT_FLOAT_EQ(share(2000), 0.65f);
    EXPECT_FLOAT_EQ(share(3000), 1);
    EXPECT_FLOAT_EQ(share(3001), 1);
    // With one place for two milestones, 2000 kills are past the first and the bar is simply full.
    EXPECT_FLOAT_EQ(RaidGlobalProgressView::Share(milestones, {0.3f}, 0, 2000), 1) << "more milestones than places";
}

}
}
