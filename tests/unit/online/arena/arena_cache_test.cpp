/*
 * Checks what the arena remembers on disk and when it renews or pays something. Several tests make
 * a second cache object after changing the first, which proves that the data went through a file
 * and not just through memory. The reward tests bind the feature to the root context, dispatch its
 * signals and listen for the grants that come out.
 */
#include "engine/io/backend.h"
#include "engine/io/device_key.h"
#include "engine/io/files.h"
#include "game/app/feature.h"
#include "game/online/arena/arena_cache.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/resource_commands.h"
#include "tests/unit/bag/smithy.h"

namespace online {
namespace {

struct ArenaCache : Smithy {
    Ref<ArenaOpponentInfo> Opponent(const std::string& id) {
        auto opponent = Make<ArenaOpponentInfo>();
        opponent->opponentId = id;
        // Opponents share the test's hero, so they differ by id alone.
        opponent->MainCharacterData = hero;
        return opponent;
    }
};

TEST_F(ArenaCache, TheLastFiveDuelsOutliveTheGameWithTheirFighters) {
    auto sword = Add(items::EquipmentType::WEAPON, items::Rarity::RARE);
    // Worn before the power is measured, so that the gear has a part in the number compared after
    // loading.
    hero->_characterEquippedEquipmentData->EquipEquipment(items::EquipmentType::WEAPON, sword->collectID);
    const int power = player_data::UserDataUtils::GetCharacterTotalPower(*hero);

    auto cache = Make<ArenaLeaderBoardCacheData>();
    auto replay = Make<ArenaReplayData>();
    replay->mainCharacterData = hero;
    // Six duels for five places: duel 1 drops out and duel 6 comes first. Even numbers are wins,
    // which is why the first row is one.
    for (int duel = 1; duel <= 6; ++duel) cache->AddRecord(duel % 2 == 0, Opponent(std::to_string(duel)), replay);
    cache->SetOpponentInfo(Opponent("7"), "duel7");

    auto later = Make<ArenaLeaderBoardCacheData>();
    const ArenaRows rows = later->GetRowDatas(ArenaPreparationTabType::RECORD);
    ASSERT_EQ(rows.size(), 5u);
    EXPECT_EQ(rows.front()->userId, "6");
    EXPECT_TRUE(rows.front()->isWin);
    EXPECT_EQ(player_data::UserDataUtils::GetCharacterTotalPower(*rows.front()->ArenaReplayData->mainCharacterData),
              power);
    EXPECT_EQ(later->GetLastOpponentInfo()->duelId, "duel7");

    later->RemoveLastOpponent();
    // A third cache shows that the removal was saved too.
    EXPECT_FALSE(Make<ArenaLeaderBoardCacheData>()->GetLastOpponentInfo());
}

TEST_F(ArenaCache, EachServerHasRecordsOfItsOwnWhichBeginAsACopy) {
    // Switches the backend to an address and opens the cache that belongs to it.
    auto play = [](const std::string& address) {
        backend::Configure({.address = address, .seed = {}, .guestDomain = {}});
        return Make<ArenaLeaderBoardCacheData>();
    };
    play("")->SetOpponentInfo(Opponent("7"), "duel7");
    auto there = play("http://lan.example:8480");
    EXPECT_EQ(there->GetLastOpponentInfo()->duelId, "duel7");
    // Removed on this server alone; the records it was copied from keep their opponent.
    there->RemoveLastOpponent();
    EXPECT_TRUE(play("")->GetLastOpponentInfo());
    // The same server as lan.example:8480, where the opponent was just removed. Taken for a new
    // server, it would have begun with a copy and found duel7.
    EXPECT_FALSE(play("lan.example/5407-2458-5679-3369")->GetLastOpponentInfo()) << "it has only got a word";
    EXPECT_TRUE(play("https://friends.example")->GetLastOpponentInfo());
    device_key::Meet("https://friends.example/word");
    const std::string files = files::Persistent() + "/arena-";
    // Puts a file without an opponent under the name made from the address and its word, where ":"
    // and "/" become "_". Finding no opponent below shows that this file was read, since the
    // records of friends.example have one.
    std::filesystem::copy(files + "lan.example_8480.data", files + "friends.example_word.data");
    EXPECT_FALSE(play("https://friends.example/word/5407-2458-5679-3369")->GetLastOpponentInfo())
        << "its file was named by the whole address";
    ArenaLeaderBoardCacheData::BringFrom("lan.example:8480/5407-2458-5679-3369");
    EXPECT_FALSE(Make<ArenaLeaderBoardCacheData>()->GetLastOpponentInfo()) << "it has moved";
    // The backend's settings don't belong to the fixture, so the empty address is put back.
    play("");
}

TEST_F(ArenaCache, AFifthHeroTakesThePlaceOfAllOthers) {
    RecordCacheData records;
    for (const char* hero : {"a", "b", "c", "d"}) records.AddRecord(hero, Make<ArenaLeaderboardRowData>());
    // A second record for a known hero takes no new place. The fifth hero, "e", then clears the
    // records of the four before it.
    records.AddRecord("a", Make<ArenaLeaderboardRowData>());
    EXPECT_EQ(records.GetRecord("a").size(), 2u);
    records.AddRecord("e", Make<ArenaLeaderboardRowData>());
    EXPECT_TRUE(records.GetRecord("a").empty());
    EXPECT_EQ(records.GetRecord("e").size(), 1u);
}

TEST_F(ArenaCache, LeaderboardsAreRenewedOnlyWhileTheyAreShown) {
    auto cache = Make<ArenaLeaderBoardCacheData>();
    int downloads = 0;
    app::SignalManager::Get<GetArenaLeaderBoardDataSignal>()->Add([&] { ++downloads; });
    cache->UpdateCooldown(100);
    cache->UpdateCurrentLeague({});
    // One second past the cooldown of 100, so being hidden is the sole reason why nothing is
    // downloaded yet. Once shown, the cache asks once and not again at the next call.
    engine::Time::Advance(101);
    cache->OnSimTime(1100);
    EXPECT_EQ(downloads, 0);
    cache->SetShown(true);
    cache->OnSimTime(1100);
    EXPECT_EQ(downloads, 1);
    cache->OnSimTime(1100);
    EXPECT_EQ(downloads, 1);
}

TEST_F(ArenaCache, EachPromotionIsPaidOnceAndEqualRewardsComeAsOne) {
    app::Feature::Bind("arena rewards", *Context::Root());
    player_data::ItemList granted;
    app::SignalManager::Get<player_data::AddRewardFromItemInfoSignal>()->Add(
        [&](const Ref<player_data::AddRewardParameter>& reward) { granted = reward->ItemInfos; });
    auto claim = [&](int rankId) {
        // Emptied first, so a claim that grants nothing counts as 0 and not as the previous grant.
        granted.clear();
        Dispatch<AddRewardFromArenaPromotionRewardSignal>(rankId);
        return int(granted.size());
    };
    EXPECT_GT(claim(2), 0);
    EXPECT_EQ(claim(2), 0);
    auto& table = *ArenaUtilities::GetArenaConfig();
    // Rank ids leave gaps between tiers: Bronze begins at 1 and Silver at 11, so no rank has id 6.
    // Going from 2 to 11 passes this row, and its conspicuous amount must turn up exactly once.
    auto& betweenTiers = table.PromotionArenaRankReward["6"];
    betweenTiers.RankID = 6;
    betweenTiers.crystalID = 77777;
    EXPECT_GT(claim(11), 0);
    EXPECT_EQ(std::ranges::count(granted, 77777, [](auto& item) { return item->value; }), 1);
    table.PromotionArenaRankReward.Remove("6");
    EXPECT_TRUE(hero->duelArenaData->GetValueFromPromotionRewardDataDict(11));
    EXPECT_FALSE(hero->duelArenaData->canClaimedPromotionReward);
}

TEST_F(ArenaCache, ADaysRewardThatTheTableNoLongerHasDoesntStandBeforeOthers) {
    app::Feature::Bind("arena rewards", *Context::Root());
    int granted = 0;
    app::SignalManager::Get<player_data::AddRewardFromItemInfoSignal>()->Add(
        [&](const Ref<player_data::AddRewardParameter>&) { ++granted; });
    // Day 99 has no row in the table and waits in front. Two taps must yield one grant, for 1, and
    // leave nothing to claim.
    hero->duelArenaData->unclaimedOfEarlierDays = {99, 1};
    for (int tap = 0; tap < 2; ++tap)
        Dispatch<ClaimDuelArenaParticipateRewardSignal>(ArenaUtilities::DuelsForDailyReward());
    EXPECT_EQ(granted, 1);
    EXPECT_FALSE(ArenaUtilities::HasDailyReward());
}

}
}
