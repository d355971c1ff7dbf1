/*
 * Compares the ways shown on the main screen with the dungeons that should open them. CheckGates
 * walks the table and fails at the first way that is there too early or missing too late. The
 * command locked_until does the like for locked ways inside a popup, by the dungeon's name on the
 * lock, and shares NodeOf with it.
 */
#include "tests/soak/player/gates.h"
#include "game/config/dungeon_config.h"
#include "game/items/display/place_texts.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/progress_data.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include <fmt/format.h>

namespace soak {
namespace {

using namespace runner;

struct Gate {
    const char *button, *dungeon;
    bool stays = true;  // once it is open; offers come and go
};

constexpr Gate gates[] = {
    {"Town/Shop", "1_2"},
    {"Board/Quests", "1_3"},
    {"Offers/Campaign", "1_5", false},
    {"Offers/FirstTopUp", "1_9", false},
    {"Belongings/Storage", "2_1"},
    {"Belongings/Mastery", "2_3"},
    {"Offers/LevelUpPackage", "2_4", false},
    {"Town/Vendor", "2_5", false},
    {"Offers/HotDeal", "2_8", false},
    {"Belongings/Pets", "2_10"},
    {"Offers/SoulBank", "3_1", false},
    {"Offers/CrystalBank", "3_1", false},
    {"Offers/Subscription", "3_6", false},
    {"Belongings/Forge", "3_9"},
    {"Side/Gallery", "4_2"},
    {"Offers/RunePack", "4_4", false},
    {"Offers/FlashSale", "4_8", false},
    {"Offers/PetPack", "4_10", false},
    {"Offers/DoubleExp", "5_2", false},
    {"Offers/AncientPack", "5_4", false},
};

int NodeOf(const std::string& place) {
    int node = 0;
    // The table and the scripts write "2_7", and the parser gets "2_7_NORMAL". A misspelt place
    // fails here instead of being taken for node 0.
    if (!lobby::WorldMapUtils::ParseToNodeId(place + "_NORMAL", node)) Fail("there is no dungeon " + place);
    return node;
}

const ScriptCommand locked("locked_until OBJECT DUNGEON", "its lock names that dungeon", [](const Words& words) {
    const auto dungeon = config::Dungeons()->GetDungeonInfo(NodeOf(words[1]));
    const std::string told = Find(words[0] + "/Lock")->GetBelow<Label>()->text;
    // The name may stand anywhere in the lock's text, so the words around it don't matter.
    if (told.find(items::Utils::GetNodeName(*dungeon)) == std::string::npos) Fail("it says \"" + told + "\"");
});

}

void CheckGates() {
    auto road = player_data::CurrentHero()->worldMapData;
    for (auto& gate : gates) {
        // An offer that is open but not shown passes, as its stays is false; one that is shown
        // before its dungeon fails like the rest.
        const bool isOpen = road->HasCleared(NodeOf(gate.dungeon)), isShown = bool(Look(gate.button));
        if (isShown && !isOpen) Fail(fmt::format("{} is there before {}", gate.button, gate.dungeon));
        if (!isShown && isOpen && gate.stays) Fail(fmt::format("{} isn't there after {}", gate.button, gate.dungeon));
    }
}

}
