/*
 * Links a hero's stored death locations with tombstones on the field. InitHellModeLogicCommand
 * builds the logic of the run, enters it on the blackboard and sets a system that ticks it; the
 * tombstones appear once their prefab has loaded. Walking up to one merely marks its tracker as
 * collected. The stored location is removed, and its soul counted, in OnDungeonWin, so a run that
 * ends otherwise leaves it for the next.
 */
#include "game/dungeon/hell_mode.h"
#include "engine/scene/assets.h"
#include "engine/scene/context.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/world/entity_world.h"
#include "game/config/dungeon_config.h"
#include "game/config/game_constants.h"
#include "game/config/remote/remote_settings.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/records/character_data.h"
#include "game/records/feature_records.h"
#include "game/records/saturated.h"
#include "game/records/soul_change_sources.h"

namespace dungeon {
namespace {

using player_data::SoulChangeSources;
using player_data::SourceText;

constexpr const char* tombstonePath = "Effect/Effect Other/BattleFieldIndicator";
constexpr const char* breakPath = "Effect/Effect Other/BattleFieldIndicator_Break";
constexpr float reach = 2, unknownPlace = 5;
constexpr int stepsPerCheck = 3, soulsShown = 5, systemLayer = 10;

Ref<GameObject> HeroObject() { return ModelOf(DungeonService::MainCharacter()); }

// Catches what reading the model throws, so that OnDungeonLose still takes the soul and stores a
// location, if at the stand-by x of 5.
float WhereHeroFell() {
    try {
        return HeroObject()->Position().x;
    } catch (const std::exception& error) {
        LogError("{}", ErrorText(error));
        return unknownPlace;
    }
}

// The tombstone stands until the broken prefab has loaded, and stays if loading fails. Its tracker
// is marked before this call, so the soul counts either way.
void Break(const Ref<GameObject>& tombstone) {
    auto show = [tombstone](const Ref<GameObject>& source) {
        if (!tombstone) return;  // the run was left
        const Vector3 place = tombstone->Position();
        Copy(source)->SetPosition(place);
        DropSoul2ToMainCharacter(place, soulsShown);
        tombstone->Destroy();
    };
    auto fail = [](const std::string& error) { LogError("Cannot load prefab {} error: {}", breakPath, error); };
    Assets::LoadInBackground<GameObject>(breakPath, show, fail);
}

class HellModeEntitySystem : public EntitySystemWithTime {
public:
    explicit HellModeEntitySystem(Ref<HellModeLogic> logic) : hellModeLogic(std::move(logic)) {}

private:
    void Process(float) override { hellModeLogic->Update(); }
    Ref<HellModeLogic> hellModeLogic;
};

}

// Leans on the order of ScenarioDifficulty: what comes before HELL is free of the penalty, without
// asking the remote settings.
bool HasDeathPenalty(config::ScenarioDifficulty difficulty) {
    if (difficulty < config::ScenarioDifficulty::HELL) return false;
    if (config::FirebaseRemoteConfigUtils::IsDeathPenaltyEnabled(difficulty)) return true;
    Log("Death penalty disabled!!!!!!");
    return false;
}

HellModeLogic::HellModeLogic(Ref<config::DungeonConfig> dungeonConfig,
                             Ref<player_data::MainCharacterData> mainCharacterData, int capacity)
    : dungeonConfig(std::move(dungeonConfig)), mainCharacterData(std::move(mainCharacterData)), capacity(capacity) {}

Ref<HellModeLogic> HellModeLogic::OfRun() {
    return DungeonService::GetEntry<HellModeLogic>(DungeonBlackBoardName::HELL_MODE_LOGIC);
}

bool HellModeLogic::IsDefeatCostly() {
    auto logic = OfRun();
    return logic && logic->IsHellModeEnableWithId(RunData()->GetNode());
}

bool HellModeLogic::IsHellModeEnableWithId(int dungeonId) const {
    return HasDeathPenalty(dungeonConfig->GetDungeonInfo(dungeonId)->GetDifficulty());
}

void HellModeLogic::OnDungeonStart(int dungeonId) {
    auto& stored = *mainCharacterData->hellModeData;
    for (auto& location : stored.FindDeathLocationsOfDungeon(dungeonId)) {
        // The callback holds the logic by a Ref, so the logic lives until the prefab arrives, even
        // if the run was left; the comparison with OfRun() then keeps it from raising a tombstone
        // in another run.
        auto raise = [self = Ref(this), location](const Ref<GameObject>& source) {
            if (OfRun() == self) self->RaiseTombstone(source, location);
        };
        auto fail = [](const std::string& error) { LogError("Cannot load tombstone prefab: {}", error); };
        Assets::LoadInBackground<GameObject>(tombstonePath, raise, fail);
    }
    // Cleared at the start, so that IsJustRemoveOldestLocation speaks of this run's defeat and not
    // of an earlier one.
    stored.lastestRemovedLocation = {};
}

void HellModeLogic::RaiseTombstone(const Ref<GameObject>& source, const Ref<player_data::DeathLocation>& location) {
    auto tombstone = Copy(source);
    tombstone->name += fmt::format("-Tombstone#{}", location->id);
    // A location keeps just its x, so the height is left to the clamp.
    tombstone->SetPosition(BattleUtils::ClampPositionToGround({location->x, 0, 0}));
    trackers.push_back({tombstone, location, HeroObject()});
}

void HellModeLogic::Update() {
    // Of three calls two return; the third brings the counter back to 0 and checks the distances.
    counter = (counter + 1) % stepsPerCheck;
    if (counter != 0) return;
    for (auto& tracker : trackers) tracker.Update();
}

void HellModeLogic::Tracker::Update() {
    // Must come first: Break destroys the tombstone of a collected tracker, and the test below
    // would then raise an error.
    if (collected) return;
    if (!tombstone) Raise(ErrorKind::NullReference, "Tomstone game object is null");
    if (!hero) hero = HeroObject();
    if (!hero) Raise(ErrorKind::NullReference, "Hero game object is null");
    const Vector3 way = hero->Position() - tombstone->Position();
    // 2 across and 1 up is about 2.24, still too far; 1.5 and 1 is about 1.8 and collects.
    if (std::hypot(way.x, way.y) > reach) return;
    collected = true;
    Break(tombstone);
}

// Pays nothing itself: the caller gets the sum, added in 64 bits and then saturated. A location
// that RemoveDeathLocation does not report as removed adds nothing.
int HellModeLogic::OnDungeonWin(int) {
    std::int64_t soul = 0;
    for (auto& tracker : trackers)
        if (tracker.collected && mainCharacterData->hellModeData->RemoveDeathLocation(tracker.deathLocation->id))
            soul += tracker.deathLocation->soul;
    return player_data::Saturated(soul);
}

void HellModeLogic::OnDungeonLose(int dungeonId) {
    if (!IsHellModeEnableWithId(dungeonId)) return;
    const float x = WhereHeroFell();
    // Read before ConsumeSoul takes it all; the same number goes into the location, even when it
    // is 0.
    const int soul = mainCharacterData->GetSoul();
    mainCharacterData->ConsumeSoul(soul, SourceText(SoulChangeSources::DungeonHellModeDeath));
    mainCharacterData->hellModeData->AddDeathLocation(dungeonId, x, soul);
    // Counted with the new one: at a capacity of 3, the fourth makes one crumble.
    if (GetDeathLocationsCount() > capacity) mainCharacterData->hellModeData->Crumble();
}

int HellModeLogic::GetDeathLocationsCount() const {
    return int(mainCharacterData->hellModeData->deathLocations.size());
}

bool HellModeLogic::IsJustRemoveOldestLocation() const {
    return bool(mainCharacterData->hellModeData->lastestRemovedLocation);
}

void InitHellModeLogicCommand::Execute() {
    auto mode = RunningMode();
    auto logic = Make<HellModeLogic>(config::Dungeons(), mode->MainCharacterData(),
                                     config::GetConfig<config::GameConfigConstant>()->config.hellModeMaxTombstone);
    DungeonService::Binder()->BindValue<HellModeLogic>(logic);
    // Must be set before OnDungeonStart, whose load callbacks raise a tombstone only while OfRun()
    // gives this logic.
    DungeonService::SetEntry(DungeonBlackBoardName::HELL_MODE_LOGIC, logic);
    logic->OnDungeonStart(mode->CurrentlyEnterDungeonId());
    DungeonService::World()->systemManager->SetSystem(Make<HellModeEntitySystem>(logic), GameLoopType::Update,
                                                      systemLayer);
}

}
