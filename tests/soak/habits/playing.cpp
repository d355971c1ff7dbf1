// What a player does with his hero, as far as quests may count it. Battles are only reckoned.
#include "game/app/signals.h"
#include "game/config/dungeon_config.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/campaign_signals.h"
#include "game/doors/card_signals.h"
#include "game/doors/deeds.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/tower_utils.h"
#include "game/dungeon/results/road_progress.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/goals/achievement_listeners.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/progress_data.h"
#include "tests/soak/days.h"
#include "tests/soak/road/growth.h"

namespace soak {
namespace {

using namespace player_data;
using app::SignalManager;
using lobby::WorldMapUtils;

// WinNextDungeon looks up the highest playable node anew on each run, so the runs of one day can
// climb from node to node.
constexpr int dungeonsOfDay = 10;

// Hands over one reward through the same signal that other rewards use. The count is fixed at 1,
// and DungeonEnd is given as the reason.
void Find(ItemType type, int card) {
    SignalManager::Get<AddRewardFromItemInfoSignal>()->Dispatch(Make<AddRewardParameter>(
        ItemList{Make<ItemInfo>(type, card, 1)}, Callback<>(), false, RewardReason::DungeonEnd));
}

// No battle takes place, so whatever a win would set off is done here by hand. The dungeon is
// looked up before it is cleared, because clearing opens the next one. The rewards and both
// reports must still name the one just won.
void WinNextDungeon() {
    auto dungeons = config::Dungeons();
    auto node = WorldMapUtils::GetHighestPlayableNode(*CurrentHero()->worldMapData, *dungeons);
    auto dungeon = dungeons->GetDungeonInfo(node->nodeId);
    lobby::RoadProgress::ClearDungeonAndUnLockNextDungeon(dungeon->id, 3, *CurrentHero()->worldMapData, *dungeons);
    SignalManager::Get<AddCharacterSoulSignal>()->Dispatch(dungeon->maxSoul, "Soak");
    SignalManager::Get<AddCharacterExpSignal>()->Dispatch(dungeon->maxExp);
    Find(ItemType::RandomEquipment, 101);
    Find(ItemType::RandomRune, 2);
    DungeonWinListener().OnDungeonWon(dungeon->id);
    SignalManager::Get<live::OnAdventureWonSignal>()->Dispatch(dungeon->id);
}

// Tries only the first product and leaves it when the crystals fall short. The list must hold at
// least one product, since front() is read before anything else.
void DrawCard() {
    auto& cards = config::GetConfig<config::ShopConfig>()->GetListShopTreasureProductInfos();
    if (CurrentHero()->GetCrystal() >= cards.front()->price)
        SignalManager::Get<shop::BuyTreasureSignal>()->Dispatch(cards.front());
}

// Each floor that his level opens.
void ClimbTower() {
    using lobby::BloodyTowerUtils;
    auto tower = BloodyTowerUtils::Progress();
    if (!tower->hasUnlock) return;
    const int highest = BloodyTowerUtils::GetHighestFloorPlayable();
    // The start and the upper bound are read once. With floor 4 cleared and 7 the highest, it
    // tries 5, 6 and 7, and stops at the first floor his level is too low for.
    for (int floor = tower->GetHighestClearedFloor() + 1; floor <= highest && BloodyTowerUtils::IsEnoughLevel(floor);
         ++floor) {
        tower->ClearFloor(floor, 3);
        live::ReportToCampaign(live::CampaignMetrics::PASS_A_TOWER_FLOOR, 1, {std::to_string(floor)});
    }
}

// The dungeons come first, as their experience, souls and finds are what the later steps draw on.
// Gear is chosen before worn gear is enhanced and spare gear sold.
const DailyHabit playing("playing", [](Day&) {
    for (int run = 0; run < dungeonsOfDay; ++run) WinNextDungeon();
    TrainMasteries();
    if (lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::CardShop)) DrawCard();
    WearTheBest();
    EnhanceWornGear();
    SellSpareGear();
    ClimbTower();
});

}
}
