/*
 * Changes the current hero's world map, a hero's class and the health of a boss. The first two
 * work on the records in memory and leave saving to their caller. The tools at the end are such
 * callers: they run a change, ask for a save and log the outcome. The boss's health belongs to the
 * running battle, so nothing is saved for it.
 */
#include "game/devtools/data/data_tools.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/world/entity_world.h"
#include "game/config/dungeon_config.h"
#include "game/devtools/test_scenes.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/save_controller.h"
#include "game/records/items/inventory.h"

namespace devtools {

using player_data::CurrentHero;
using player_data::SaveSoon;

// ---- The world map

static lobby::WorldMapData& WorldMap() { return *CurrentHero()->worldMapData; }

void WorldMapTest::UnlockAllNode() {
    // Only locked nodes are touched, so a node that already has stars doesn't fall back to being
    // merely unlocked.
    for (int id : config::Dungeons()->DungeonIds())
        if (WorldMap().GetNodeProgress(id)->status == lobby::NodeStatus::LOCKED)
            WorldMap().UpdateNodeProgress(id, lobby::NodeStatus::UNLOCKED);
}
void WorldMapTest::SetStarToAllNode() {
    // Unlike UnlockAllNode, this passes the chosen status on for each dungeon without looking at
    // the present one.
    for (int id : config::Dungeons()->DungeonIds()) WorldMap().UpdateNodeProgress(id, star);
}
void WorldMapTest::SetStarToNode() {
    // The id is typed in by hand, so it is looked up first. Otherwise progress could be written
    // for a dungeon that isn't in the config.
    if (config::Dungeons()->GetDungeonInfo(nodeId)) WorldMap().UpdateNodeProgress(nodeId, star);
    else LogError("Node ID doesn't exist!");
}

// ---- The class

Ref<player_data::MainCharacterData> ChangeCharacterGroup::Act(int toGroupId) {
    using items::EquipmentType;
    mainCharacterData->groupId = toGroupId;
    auto logic = items::EquipmentTools::GenerateEquipmentLogic(toGroupId);
    // Types that aren't in this list, such as a cosmetic weapon, are left as they are.
    for (auto type : {EquipmentType::HELMET, EquipmentType::WEAPON, EquipmentType::CHEST_ARMOR, EquipmentType::AMULET,
                      EquipmentType::PANT, EquipmentType::RING}) {
        auto worn = items::EquipmentTools::GetEquipmentEquippedInSlot(*mainCharacterData, type);
        if (!worn) continue;
        // Each list holds a single choice, which ties the roll to the type, rarity and tier of the
        // old piece. The rest is up to the new class's tables.
        auto anew = logic->Generate({{type}}, {{worn->Rarity()}}, {{worn->Tier()}}, "");
        // The rune slots and the collect id are carried over from the old config, which has to
        // happen before it is replaced below.
        anew->runeSlotCount = worn->configId->runeSlotCount;
        anew->collectId = worn->configId->collectId;
        // Only the config is exchanged. The worn item itself stays the same object in the same
        // slot.
        worn->configId = anew;
    }
    return mainCharacterData;
}

// ---- The boss

void TestBossHp::OnCreate() { input->onSubmit.Add(&TestBossHp::SetHealth); }

// Does nothing without a boss or when the text is no number. With a maximum of 8000, typing 50
// gives 50 * 8000 / 100 = 4000, while 150 is cut to 100 and gives 8000.
void TestBossHp::SetHealth(const std::string& percentage) {
    auto& fighters = *battle::DungeonService::World()->tagManager;
    // Asked before GetEntity, because the field can be used when no boss is in the battle.
    if (!fighters.IsRegistered(battle::BattleUtils::BOSS_TAG)) return;
    const auto percent = FindNumber<float>(percentage);
    if (!percent) return;
    auto health = fighters.GetEntity(battle::BattleUtils::BOSS_TAG)->GetComponent<battle::HealthComponent>();
    health->SetCurHealth(std::min(*percent, 100.0f) * health->MaxHealth() / 100);
}

// ---- Their scenes, in which the changes are saved

namespace {

// Adds to each change the save that the base class leaves out. The star and the node id come from
// the fields it inherits.
class WorldMapTool : public WorldMapTest {
    RECORD(WorldMapTool, WorldMapTest)
    void OpenAll() {
        UnlockAllNode();
        Tell();
    }
    void StarAll() {
        SetStarToAllNode();
        Tell();
    }
    void StarOne() {
        SetStarToNode();
        Tell();
    }

private:
    static void Tell() {
        SaveSoon();
        Log("{} stars on the world map", WorldMap().GetTotalStarCollected());
    }
};

class HeroClassTool : public Component {
    RECORD(HeroClassTool, Component)
    FIELD(int, toGroupId) = 2;
    void Change() {
        // Act hands back the very hero it was given, so the save that follows covers the change.
        auto hero = ChangeCharacterGroup(CurrentHero()).Act(toGroupId);
        SaveSoon();
        Log("{} is of the class {} now", hero->displayName, hero->groupId);
    }
};

const DevTool map("Data: world map", RunTool<WorldMapTool>({{"Unlock all", &WorldMapTool::OpenAll},
                                                            {"Set all to star", &WorldMapTool::StarAll},
                                                            {"Set the node to star", &WorldMapTool::StarOne}}));
const DevTool heroClass("Data: the hero's class", RunTool<HeroClassTool>({{"Change", &HeroClassTool::Change}}));
const Registered<TestBossHp> registered;

}
}
