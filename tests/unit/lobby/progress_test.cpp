/*
 * Checks how a new hero's road through the dungeons opens nodes, difficulties, features and star
 * chests. Progress is made through RoadProgress on the hero's own world map, and the tests then
 * ask the utilities what that progress allows. Node ids count from 0 while place names count from
 * 1, so 1_1_NORMAL is node 0. Some tests also edit preferences or the loaded tables, and the
 * lookups that follow must heed the change.
 */
#include "engine/io/preferences.h"
#include "game/analytics/metric.h"
#include "game/bag/runes/rune_views.h"
#include "game/config/dungeon_config.h"
#include "game/config/dungeons/star_chests.h"
#include "game/config/game_constants.h"
#include "game/config/reward_rows.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/last_places.h"
#include "game/doors/world_map_signals.h"
#include "game/dungeon/results/road_progress.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/place_texts.h"
#include "game/lobby/world_map/node_rewards.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/items/equipment.h"
#include "tests/unit/new_hero.h"

using namespace lobby;
using app::Service;
using config::ScenarioDifficulty;
using player_data::UserDataUtils;

namespace {

struct Road : NewHero {
    // The signal is static and outlives the test, while a listener added by a test refers to that
    // test's locals.
    ~Road() override { services::Sender::onSend.Clear(); }
    WorldMapData& Map() { return *hero->worldMapData; }
    void Clear(int node, int stars) { RoadProgress::ClearDungeonAndUnLockNextDungeon(node, stars, Map(), *dungeons); }

    // Initialised after the NewHero base, whose constructor registers the tables this is taken
    // from.
    Ref<config::DungeonConfig> dungeons = config::Dungeons();
};

}

TEST_F(Road, EveryFeatureHasARowWhoseGateCanBePassed) {
    for (auto feature : EnumMembers<FeatureName>()) {
        const auto row = FeatureUtils::GetConfig()->GetFeatureUnlockInfo(feature);
        // An assertion, since the row is dereferenced below. A disabled row needs no passable
        // gate, but its icon must exist if it notifies.
        ASSERT_TRUE(row) << ToText(feature);
        EXPECT_TRUE(!row->enableNotify || items::Utils::GetAtlas("Atlases/Icons")->Holds(row->icon)) << row->icon;
        if (!row->enable) continue;
        const auto gate = FeatureUtils::GetMapUnlock(feature);
        EXPECT_TRUE(gate.unlocked || dungeons->GetDungeonInfo(gate.dungeonId)) << ToText(feature);
    }
}

TEST_F(Road, FeaturesOpenByDungeonLevelAndHighestLevel) {
    Clear(0, 3);
    EXPECT_FALSE(FeatureUtils::IsUnlockFeature(FeatureName::Store));  // its dungeon is open, but not cleared
    // Zero stars still make a clear. Clearing node 0 had merely opened node 1, the store's gate.
    Clear(1, 0);
    EXPECT_TRUE(FeatureUtils::IsUnlockFeature(FeatureName::Store));
    EXPECT_TRUE(FeatureUtils::GetMapUnlockName(FeatureName::Store).ends_with(" Normal"));
    // This feature is gated by level and not by a dungeon, so there is no place to name.
    EXPECT_EQ(FeatureUtils::GetMapUnlockName(FeatureName::CardShop), "");

    SetLevel(5);
    EXPECT_FALSE(FeatureUtils::IsUnlockFeature(FeatureName::CardShop));
    SetLevel(6);
    EXPECT_TRUE(FeatureUtils::IsUnlockFeature(FeatureName::CardShop));

    EXPECT_FALSE(FeatureUtils::IsUnlockFeature(FeatureName::SwitchCharacter));
    // The hero stays at level 6. A second character at level 15 is what opens the feature, so the
    // gate looks beyond the current hero.
    auto veteran = Make<player_data::MainCharacterData>();
    veteran->groupId = veteran->subId = 1;
    veteran->SetExp(UserDataUtils::GetExpNeedToUpToLevel(1, 1, 15));
    Service::Get<player_data::UserData>()->AddCharacter(veteran);
    EXPECT_TRUE(FeatureUtils::IsUnlockFeature(FeatureName::SwitchCharacter));
}

TEST_F(Road, AnEmptySocketSaysFromWhereOnItCanBeFilled) {
    // Built anew at each call, because the words depend on progress: with the gate uncleared they
    // end in map and node, such as "1-5", and afterwards they are the plain text for an empty
    // slot.
    auto text = [] { return items::EquipmentRuneSlotView::Describe(items::EquipmentType::WEAPON, {}); };
    const int gate = FeatureUtils::GetMapUnlock(FeatureName::Rune).dungeonId;
    auto dungeon = dungeons->GetDungeonInfo(gate);
    EXPECT_TRUE(text().ends_with(fmt::format("{}-{}", dungeon->mapId, dungeon->nodeOrder))) << text();
    Clear(gate, 1);
    EXPECT_EQ(text(), app::LocalizationText::GetString("EMPTY_RUNE_SLOT"));
}

TEST_F(Road, ADifficultyStandsApartFromItsPlace) {
    // Only a difficulty at the very end is marked, together with the space before it; the earlier
    // "Normal" stays plain. Without marks of the caller's own, the colour tags are used.
    EXPECT_EQ(items::Utils::MarkDifficulty("The Normal road Hard"), "The Normal road[F1AD4DFF] Hard[-]");
    EXPECT_EQ(items::Utils::MarkDifficulty("The court (Hell)", "[i]", "[/i]"), "The court[i] (Hell)[/i]");
    EXPECT_EQ(items::Utils::MarkDifficulty("Floor 3"), "Floor 3");
}

TEST_F(Road, AnOverrideReplacesOnlyWhatItSoundlyNames) {
    // The store's own gate is level 1 and dungeon 1. "8" lacks the bar and changes nothing, and an
    // unreadable level spoils the dungeon beside it too. A level of 0 is passed over while its
    // dungeon 1_5 still becomes id 4. NULL takes the dungeon gate away, giving -1. In the last
    // case spaces are dropped, so " 1 2 " reads as 12, and the third part is ignored.
    const struct {
        const char* text;
        int level, dungeon;
    } cases[] = {{"", 1, 1},  {"8|", 8, 1},      {"x|1_5_NORMAL", 1, 1},        {"0|1_5_NORMAL", 1, 4},
                 {"8", 1, 1}, {"3|NULL", 3, -1}, {" 1 2 | 1_3_NORMAL|x", 12, 2}};
    for (auto& [text, level, dungeon] : cases) {
        Preferences::SetString("store_unlock", text);
        EXPECT_EQ(FeatureUtils::GetLevelUnlock(FeatureName::Store), level) << text;
        EXPECT_EQ(FeatureUtils::GetMapUnlock(FeatureName::Store).dungeonId, dungeon) << text;
    }
    Preferences::SetString("store_unlock", "1|NULL");
    EXPECT_TRUE(FeatureUtils::IsUnlockFeature(FeatureName::Store));
    // A disabled row wins over an override that would let everybody in, and its level is reported
    // as 999.
    FeatureUtils::GetConfig()->GetFeatureUnlockInfo(FeatureName::Store)->enable = false;
    EXPECT_FALSE(FeatureUtils::IsUnlockFeature(FeatureName::Store));
    EXPECT_EQ(FeatureUtils::GetLevelUnlock(FeatureName::Store), 999);
}

TEST_F(Road, StarsOnlyRiseAndLossesCountUntilTheFirstClear) {
    std::vector<std::string> events;
    services::Sender::onSend.Add([&](std::string name, services::CustomEventData) { events.push_back(name); });
    // This loss comes before the first clear and counts; the one after the clears doesn't, so the
    // count ends at 1. Clearing with 0 stars is worth 1, 3 raises it to 3, and 2 leaves it there.
    // The replays send no further events.
    RoadProgress::UpdateLoseProgress(0, Map(), *dungeons);
    Clear(0, 0);
    EXPECT_EQ(Map().GetTotalStarCollected(), 1);
    Clear(0, 3);
    Clear(0, 2);
    RoadProgress::UpdateLoseProgress(0, Map(), *dungeons);
    EXPECT_EQ(Map().GetTotalStarCollected(), 3);
    EXPECT_EQ(Map().GetNodeProgress(0)->loseBeforeClear, 1);
    EXPECT_EQ(events, (std::vector<std::string>{"PlayerProgression.FirstTimeClearDungeon",
                                                "PlayerProgression.UnlockDungeonNode"}));
    // Node 1 is the furthest open node and the target whenever the remembered dungeon can't be
    // used. Node 0 can be entered, so it is kept.
    for (int enteredLast : {-1, 20, 0}) {  // nowhere; where only another hero may go; here
        Places()->lastAdventureDungeonId = enteredLast;
        EXPECT_EQ(ShowWorldmapParameter(ShowWorldMapType::CurrentNode).nodeTarget, enteredLast == 0 ? 0 : 1);
    }

    config::ScenarioStarChestRewardInfo chest;
    chest.mapId = 1;
    // One more than the 3 stars held so far. The single star from node 1 then makes exactly 4,
    // which is enough.
    chest.requireStar = 4;
    EXPECT_EQ(WorldMapUtils::GetStarChestStatus(Map(), *dungeons, chest), StarChestStatus::Locked);
    Clear(1, 1);
    EXPECT_EQ(WorldMapUtils::GetStarChestStatus(Map(), *dungeons, chest), StarChestStatus::Available);
    Map().OpenStarChest(chest.id);
    EXPECT_EQ(WorldMapUtils::GetStarChestStatus(Map(), *dungeons, chest), StarChestStatus::Opened);
}

TEST_F(Road, HardOpensWithItsStarsAtItsFirstNode) {
    EXPECT_FALSE(WorldMapUtils::GetHighestPlayableNode(Map(), *dungeons, ScenarioDifficulty::HARD));
    const int last =
        dungeons->GetDungeonIdOfLastDungeonOfMap(dungeons->GetHighestMap()->id, ScenarioDifficulty::NORMAL);
    // Stops short of the last normal dungeon. By then the first hard node can be found, though it
    // is still locked.
    for (int node = 0; node < last; ++node) Clear(node, 3);
    auto first = WorldMapUtils::GetHighestPlayableNode(Map(), *dungeons, ScenarioDifficulty::HARD);
    EXPECT_EQ(WorldMapUtils::ParseNodeIdToString(first->nodeId, *dungeons), "1_1_HARD");
    EXPECT_EQ(first->status, NodeStatus::LOCKED);
    Clear(last, 1);
    // The node isn't fetched again, so clearing must change the existing record and not put a new
    // one in its place.
    EXPECT_EQ(first->status, NodeStatus::UNLOCKED);
}

TEST_F(Road, HardOpensWithALaterStarToo) {
    const int last =
        dungeons->GetDungeonIdOfLastDungeonOfMap(dungeons->GetHighestMap()->id, ScenarioDifficulty::NORMAL);
    for (int node = 0; node <= last; ++node) Clear(node, 1);
    auto first = Map().GetNodeProgress(WorldMapUtils::GetNextNodeId(last, *dungeons));
    const int required = dungeons->GetDifficultyInfo(ScenarioDifficulty::HARD)->requireStar;
    // With one star everywhere, Hard lacks only stars. Each replay raises a node from 1 to 3 and
    // so adds 2 to the total; the lock is checked before each replay, hence at each total below
    // the requirement.
    for (int node = 0; Map().GetTotalStarCollected() < required; ++node) {
        EXPECT_EQ(first->status, NodeStatus::LOCKED);
        Clear(node, 3);
    }
    EXPECT_EQ(first->status, NodeStatus::UNLOCKED);
}

TEST_F(Road, TheConstantsSayWhereItBeginsAndEnds) {
    auto& constants = config::GetConfig<config::GameConfigConstant>()->config;
    // Has to be set before the character is created. 1_6 is node 5: nodes 0 to 4 begin cleared
    // with one star each, making 5 stars, and node 5 is open.
    constants.highestDungeonUnlockWhenInit = "1_6_NORMAL";
    auto map = UserDataUtils::CreateCharacter(1, 1, player_data::CharacterCreationContext::Free)->worldMapData;
    EXPECT_EQ(map->GetTotalStarCollected(), 5);
    EXPECT_EQ(map->GetNodeProgress(5)->status, NodeStatus::UNLOCKED);
    EXPECT_EQ(map->GetNodeProgress(6)->status, NodeStatus::LOCKED);

    // A place without a difficulty is accepted as well. 2_1 is node 10, the last one that may be
    // played, so the lock begins at 11.
    constants.highestDungeonPlayable = "2_1";
    EXPECT_FALSE(WorldMapUtils::IsLockedByConfigConstant(10));
    EXPECT_TRUE(WorldMapUtils::IsLockedByConfigConstant(11));
    EXPECT_FALSE(WorldMapUtils::CanMovePreviousRegion(1, ScenarioDifficulty::NORMAL, *dungeons));
    EXPECT_TRUE(WorldMapUtils::CanMoveNextRegion(1, ScenarioDifficulty::NORMAL, *dungeons));
}

TEST_F(Road, ANodeShowsItsBestLootFirstAndAlwaysTheSame) {
    const auto samples = GetListRewardCanReceive(5);
    // At least two samples are needed for the strict comparison of the first and last rarity.
    ASSERT_GE(samples.size(), 2u);
    EXPECT_EQ(samples.front()->EquipmentType, items::EquipmentType::WEAPON);
    EXPECT_GT(samples.front()->Rarity, samples.back()->Rarity);
    EXPECT_EQ(GetListRewardCanReceive(5), samples);
}
