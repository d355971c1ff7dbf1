// The main screen's buttons, the nodes of the world map and the tombstones there.
#include "game/app/signals.h"
#include "game/config/dungeon_config.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/main_scene_entry.h"
#include "game/lobby/main_scene_popup.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/feature_records.h"
#include "game/records/items/inventory.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"

namespace runner {
namespace {

// Turns the script's word for a node into its id. A word that can't be parsed ends the run here,
// so callers needn't check the result.
int NodeOf(const std::string& text) {
    int nodeId = 0;
    if (!lobby::WorldMapUtils::ParseToNodeId(text, nodeId)) Fail("there is no such node");
    return nodeId;
}

// The feature's own conditions are eased first, then it is marked as unlocked for the hero. The
// signal asks for the main screen again, and the frame lets the game react before the script's
// next line.
void Unlock(const Words& words) {
    const auto feature = ToEnum<app::FeatureName>(words[0]);
    auto gate = lobby::FeatureUtils::GetConfig()->GetFeatureUnlockInfo(feature);
    gate->enable = true;
    // Both levels are lowered together, so that neither keeps the feature shut.
    gate->levelRequire = gate->highestLevelRequire = 1;
    gate->dungeonRequire = "NULL";
    player_data::CurrentHero()->featureUnlocked->UnlockFeature(feature);
    app::SignalManager::Get<lobby::ShowMainScenePopupSignal>()->Dispatch();
    Frame();
}

void ShowAllButtons(const Words&) {
    auto screen = Find("MainScenePopup")->Get<lobby::MainScenePopup>();
    // A button under another view, such as a popup within the screen, stays as it is. Shown are
    // those with no view above them or with this screen as that view.
    for (auto& button : screen->gameObject->AllBelow<Button>(true))
        if (!button->GetAbove<View>() || button->GetAbove<View>() == screen) button->gameObject->SetActive(true);
    // Some take the place of others: the sale that of the vendor.
    for (auto* spare : {"Offers/Subscription", "Offers/DoubleExp", "Town/Vendor"})
        screen->gameObject->Find(spare)->SetActive(false);
    Frame();
}

// The four fixed words are tried first; anything else must be the name of a boost item, as ToEnum
// is given it.
int Amount(const std::string& what) {
    if (what == "soul") return player_data::CurrentHero()->GetSoul();
    if (what == "gear") return player_data::CurrentHero()->inventoryData->TotalEquipmentCount();
    if (what == "stamina") return int(player_data::CurrentHero()->stamina.CurrentKeyNow());
    if (what == "tombstones") return int(player_data::CurrentHero()->hellModeData->deathLocations.size());
    return player_data::CurrentHero()->inventoryData->GetQuantityOfBoostItem(ToEnum<items::BoostItemType>(what));
}

// Both bounds belong to the range: `owns soul 5 5` asks for exactly 5.
void CheckAmount(const Words& words) {
    const int amount = Amount(words[0]);
    if (amount < words.Whole(1) || amount > words.Whole(2)) Fail(fmt::format("he has {}", amount));
}

const ScriptCommand unlock("unlock FEATURE", "opens it until the next start, and returns to the main screen", Unlock);
const ScriptCommand allButtons("all_buttons", "shows as many on the main screen as there can be", ShowAllButtons);
const ScriptCommand owns("owns WHAT LEAST MOST", "soul, stamina, gear, tombstones or a boost item", CheckAmount);

const ScriptCommand stars("node_stars NODE STARS", "sets them; 0 is open and -1 locked", [](const Words& words) {
    // -1 and 0 are statuses just as the star counts are, so the number is cast as it stands.
    player_data::CurrentHero()->worldMapData->UpdateNodeProgress(NodeOf(words[0]), lobby::NodeStatus(words.Whole(1)));
});

const ScriptCommand tombstone("tombstone NODE X SOUL", "as if the hero had fallen there", [](const Words& words) {
    player_data::CurrentHero()->hellModeData->AddDeathLocation(NodeOf(words[0]), float(words.Number(1)),
                                                               words.Whole(2));
});

}
}
