/*
 * Plays the game's reward claims against the in-process service while the answers to its writes
 * can be dropped, and checks that a reward the service has marked but the game never heard about
 * can still be collected, once. The fixture joins a raid and an arena season, and its helpers wrap
 * asynchronous calls in Wait, so a test reads as a plain sequence. The service's records and the
 * hero's list of open claims carry over from step to step, so the order inside a test matters.
 * Further tests cover a save that can't be written, a change of hero, the limit of the list and a
 * rival device.
 */
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "game/lobby/account/gift_codes.h"
#include "game/online/arena/arena_functions.h"
#include "game/online/backend/character_id.h"
#include "game/online/backend/character_storage.h"
#include "game/online/backend/open_claims.h"
#include "game/online/raid/season/raid_records.h"
#include "game/online/request_notices.h"
#include "game/player_data/save_controller.h"
#include "game/records/arena_data.h"
#include "tests/unit/online/own_service.h"

namespace online {
namespace {

// One use is allowed, so a second payout would show as a success where "Depleted code" is
// expected. The expiry lies far beyond the days by which the tests move the clock.
constexpr const char* seed = R"({"tree": {}, "giftCodes": {
    "ONCE": {"code": "ONCE", "group": -1, "usageCount": 1, "expireTimeInSeconds": 9000000000,
             "rewards": [{"itemType": "Soul", "itemId": -1, "quantity": 500}]}}})";

struct LostAnswers : OwnService {
    LostAnswers() : OwnService(seed) {
        // The raid is joined, the hero saved and the arena joined strictly one after the other,
        // since each Wait runs frames until its answer is there.
        const std::string id = GetCharacterId(*hero).Obtain();
        Wait<bool, StatusCode, std::string>(
            [&](auto done) { Make<raid::JoinSeason>(raid::ConstantConfigHttpEndPoints(), id, "1.0")->Join(done); });
        Wait<bool, std::string>(
            [&](auto done) { Make<MainCharacterDataStorage>(RealtimeDatabase::At())->Save(hero, done); });
        Wait<bool, StatusCode, std::string, Ref<JoinSeasonResult>>(
            [&](auto done) { Make<JoinSeason>(ConstantConfigHttpEndPoints(), id, 1, 1, "1.0")->Join(done); });
        milestones = Make<GlobalReward>(RealtimeDatabase::At(), raid::ConstantConfigHttpEndPoints());
    }
    // The hook is taken out here, before the base destructor closes the backend, so it can't reach
    // into the next test.
    ~LostAnswers() override { backend::Interpose({}); }

    // The service carries out all that changes something, and the game never hears of it.
    void LoseAnswers(bool on) {
        if (!on) return backend::Interpose({});
        backend::Interpose(
            [](const std::string& target, float, const backend::Answered& answered, const backend::Ask& ask) {
                // Writes are told from reads by their path. Reads pass untouched, so a test can
                // still look at the service while answers are being lost.
                const bool isChange = target.find("/set") != target.npos || target.find("/update") != target.npos;
                if (!isChange) return ask(answered);
                // The request is sent as usual and just its callback is replaced, by one that
                // reports status 0 and "timeout". The captures are copies because the answer may
                // come after this function has returned.
                ask([=](int, const std::string&, const std::string&) { answered(0, "", "timeout"); });
            });
    }

    bool ClaimMilestone(int reward) {
        const std::string id = GetCharacterId(*hero).Obtain();
        return std::get<0>(Wait<bool, std::string, GlobalRewardStatus>(
            [&](auto done) { milestones->Claim(RaidDifficulty::Hard, id, reward, done); }));
    }
    // The status sits in a temporary tuple, so the list is returned by value.
    std::vector<int> Milestones() {
        const std::string id = GetCharacterId(*hero).Obtain();
        return std::get<2>(Wait<bool, std::string, GlobalRewardStatus>(
                               [&](auto done) { milestones->ReadStatus(RaidDifficulty::Hard, id, done); }))
            .progress;
    }
    // A new operation is made for each attempt. What one attempt leaves for the next must
    // therefore lie in the service or with the hero, not in this object.
    lobby::Result UseCode() {
        return std::get<0>(Wait<lobby::Result>([&](auto done) {
            Make<lobby::GiftCodeOperation>(RealtimeDatabase::At())->Use("Kai_" + device::Identifier(), "ONCE", done);
        }));
    }

    Ref<GlobalReward> milestones;
};

TEST_F(LostAnswers, WhatWasClaimedUnheardIsStillToBeHad) {
    LoseAnswers(true);
    EXPECT_FALSE(ClaimMilestone(1));
    EXPECT_FALSE(ClaimMilestone(2));
    EXPECT_FALSE(UseCode().success);
    LoseAnswers(false);

    // The service has already marked both milestones, yet neither is listed: a claim that is still
    // open doesn't count as taken. Claiming 2 closes its claim, and from then on the list shows
    // it.
    EXPECT_EQ(Milestones(), std::vector<int>());
    EXPECT_TRUE(ClaimMilestone(2));
    EXPECT_EQ(Milestones(), std::vector{2});
    EXPECT_TRUE(ClaimMilestone(1));
    EXPECT_FALSE(ClaimMilestone(1));
    // The first use pays the one reward of the seed although the service had counted the lost
    // attempt. The second finds the code used up.
    EXPECT_EQ(UseCode().rewards.size(), 1u);
    EXPECT_EQ(UseCode().error, "Depleted code");
    EXPECT_TRUE(hero->duelArenaData->openClaims.empty());
}

TEST_F(LostAnswers, NothingIsClaimedThatAFullDiskWouldLose) {
    auto saves = Make<player_data::SaveAndLoadDataController>();
    app::Service::Set<player_data::SaveAndLoadDataController>(saves);
    saves->SetTarget(app::Service::Get<player_data::UserData>());
    // A plain file at this path makes saving fail until it is deleted further down.
    files::Write(files::Persistent() + "/data", "in the way");
    const std::string reason = WordsFor("SERVICE_UNREACHABLE");  // no server is to blame, also before a save is due
    EXPECT_EQ(reason, app::LocalizationText::GetString(claims::cannotSave));
    EXPECT_EQ(GetArenaErrorMessage(StatusCode::ERROR_INTERNAL), reason);
    EXPECT_EQ(WordsForKept("DUEL_WON_KEPT"), reason);
    // A refusal with a cause of its own keeps its own words, even while nothing can be saved.
    EXPECT_NE(GetArenaErrorMessage(StatusCode::ERROR_ALREADY_CLAIM_REWARD), reason);
    EXPECT_EQ(UseCode().error, reason);
    EXPECT_FALSE(ClaimMilestone(1));
    // Fifteen days bring season 1 to its end, so its reward would be due and the refusal below
    // comes from the failing save.
    Time::Advance(15 * 86400.0);
    const auto season = Wait<bool, StatusCode, std::string, Ref<ClaimRewardResult>>(
        [&](auto done) { Make<ClaimReward>(1, GetCharacterId(*hero).Obtain())->Claim(done); });
    EXPECT_EQ(std::get<2>(season), claims::cannotSave);
    files::Delete(files::Persistent() + "/data");
    EXPECT_NE(GetArenaErrorMessage(StatusCode::ERROR_INTERNAL), reason);
    // The code allows a single use, so this success also shows that the refused attempt above used
    // up nothing.
    EXPECT_TRUE(UseCode().success);
    EXPECT_TRUE(ClaimMilestone(1));
    app::Service::Unset<player_data::SaveAndLoadDataController>();
}

TEST_F(LostAnswers, AnotherHeroMayEndAClaim) {
    // The claim is opened under the first hero and closed under the second. The lookup must
    // therefore reach past the selected hero, and closing must empty the list of the one who
    // opened it.
    claims::Open("giftCodeUsage/ONCE/x");
    auto account = app::Service::Get<player_data::UserData>();
    auto other =
        player_data::UserDataUtils::CreateCharacter(account, 2, 1, player_data::CharacterCreationContext::Free);
    account->SetSelectCharacter(other->id);
    EXPECT_TRUE(claims::IsOpen("giftCodeUsage/ONCE/x"));
    claims::Close("giftCodeUsage/ONCE/x");
    EXPECT_TRUE(hero->duelArenaData->openClaims.empty());
}

TEST_F(LostAnswers, AnOpenClaimIsForgottenAfterAHundredOthers) {
    // With 101 claims for 100 places the oldest goes, which is season 1. The list then begins with
    // "2,3,4,".
    for (int season = 1; season <= 101; ++season)
        claims::Open(fmt::format("raid/seasons/{}/1/usersWhoClaimRewardStatus/x", season));
    EXPECT_EQ(hero->duelArenaData->openClaims.size(), 100u);
    EXPECT_TRUE(claims::SeasonsOfOpen("raid", "x").starts_with("2,3,4,"));
    // Another user or another mode yields the word "none" and not an empty text, hence the doubled
    // word.
    EXPECT_EQ(claims::SeasonsOfOpen("raid", "y") + claims::SeasonsOfOpen("arena", "x"), "nonenone");
}

TEST_F(LostAnswers, OfTwoDevicesThatClaimAtOnceOneIsPaid) {
    Time::Advance(15 * 86400.0);
    const std::string path =
        fmt::format("arena/seasonal/seasons/1/usersWhoClaimRewardStatus/{}", GetCharacterId(*hero).Obtain());
    // Writing the mark straight into the database plays the part of the other device, as this game
    // has no open claim for it.
    auto other = Wait<DatabaseAnswer>([&](auto done) { RealtimeDatabase::At()->SetJson(path, "true", done); });
    EXPECT_TRUE(std::get<0>(other));
    // The second round matters: if the first refusal left an open claim behind, the mark would be
    // taken for our own and the reward paid after all.
    for (int i = 0; i < 2; ++i)
        EXPECT_FALSE(std::get<0>(Wait<bool, std::string>([&](auto done) {
            claims::Claim(RealtimeDatabase::At(), path, done);
        }))) << i;

    const std::string id = GetCharacterId(*hero).Obtain(), milestone = fmt::format(GlobalReward::PATH, 2, 2, id) + "/1";
    claims::Open(milestone);
    // Round one is paid and the claim is still open afterwards. Round two is refused and leaves
    // nothing open.
    for (bool isPaid : {true, false}) {
        auto claimed = Wait<bool, std::string, GlobalRewardStatus>(
            [&](auto done) { milestones->Claim(2, RaidDifficulty::Hard, id, {1}, done); });
        EXPECT_EQ(std::get<0>(claimed), isPaid);
        EXPECT_EQ(claims::IsOpen(milestone), isPaid) << "the raid closes what it has been paid for";
    }
}

TEST_F(LostAnswers, ASeasonPaysOnceHoweverLate) {
    Time::Advance(15 * 86400.0);
    const std::string id = GetCharacterId(*hero).Obtain();
    auto raid = Make<EndSeasonReward>(RealtimeDatabase::At());
    auto claimRaid = [&] {
        return std::get<0>(
            Wait<bool, std::string>([&](auto done) { raid->Claim(1, RaidDifficulty::Normal, id, done); }));
    };
    auto claimArena = [&] {
        return std::get<0>(Wait<bool, StatusCode, std::string, Ref<ClaimRewardResult>>(
            [&](auto done) { Make<ClaimReward>(1, id)->Claim(done); }));
    };
    auto seasonToClaim = [&] {  // 0: none
        using Progresses = GetUserSeasonProgressesAndRewardStatusResult;
        const std::vector all = {SeasonsAndReward::current, SeasonsAndReward::previous, SeasonsAndReward::reward};
        auto found = std::get<3>(Wait<bool, StatusCode, std::string, Ref<Progresses>>([&](auto done) {
            Make<GetUserSeasonProgressesAndRewardStatus>(ConstantConfigHttpEndPoints(), all, id)->Get(done);
        }));
        // A season counts as claimable if the hero joined it and its reward is not reported as
        // claimed.
        return found->previousSeason->joined && !found->rewardClaimStatus ? found->previousSeason->season : 0;
    };
    LoseAnswers(true);
    EXPECT_FALSE(claimRaid());
    EXPECT_FALSE(claimArena());
    LoseAnswers(false);
    // Together with the first fifteen days, season 1 now began 75 days ago. It is still offered
    // because its payment was never confirmed.
    Time::Advance(60 * 86400.0);
    EXPECT_EQ(seasonToClaim(), 1) << "though the service has marked it";
    EXPECT_TRUE(claimRaid());
    EXPECT_TRUE(claimArena());
    EXPECT_FALSE(claimRaid());
    EXPECT_FALSE(claimArena());
    EXPECT_EQ(seasonToClaim(), 0);
}

}
}
