/*
 * Brings the game into a dungeon and back to the main screen through its own signals instead of
 * menus, and reads the state for checks. LoadDungeon and LeaveDungeon end by dispatching a signal,
 * so the caller goes on with WaitUntilLoaded or WaitUntilLeft. Within a run AlwaysDrop and Fell
 * force loot and deaths. Snapshot and Belongings turn the battle and the hero's possessions into
 * values that can be compared before and after something happens.
 */
#include "tests/runner/run.h"
#include "engine/render/clips.h"
#include "engine/render/particles.h"
#include "engine/scene/scenes.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/world/entity_world.h"
#include "game/config/dungeon_config.h"
#include "game/config/items/drop_tables.h"
#include "game/doors/main_scene_entry.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/modes/adventure_mode.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/lobby/main_scene_popup.h"
#include "game/records/items/inventory.h"
#include "game/records/progress_data.h"
#include "game/records/user_data.h"
#include "game/ui_services/scene_loader.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include <fmt/format.h>

namespace runner {

using app::SignalManager;
using battle::BattleUtils;
using battle::DungeonService;
using namespace engine;

bool IsLoading() { return app::Session()->IsInLoadingScene(); }
bool IsInDungeon() { return Scenes::Active() == "Dungeon"; }

bool IsOnMainScreen() {
    // The popup manager is asked for only once it is set, so this may be called early in the start
    // of the game.
    if (!app::Service::IsSet<ui_services::PopupManager>() || IsLoading()) return false;
    auto& shown = app::Service::Get<ui_services::PopupManager>()->Shown();
    // The main screen must be the last popup shown; with another one after it, it doesn't count.
    if (shown.empty() || !Cast<lobby::MainScenePopup>(shown.back())) return false;
    // One area that wins the hit test at its own centre is enough. While something covers them
    // all, the answer stays false.
    return std::ranges::any_of(shown.back()->gameObject->AllBelow<TouchArea>(), [](auto& area) {
        auto pixel = PixelOn(area);
        return pixel && Touches::At(*pixel) == area;
    });
}

void LoadDungeon(int nodeId) {
    auto node = config::Dungeons()->GetDungeonInfo(nodeId);
    if (!node) Fail("there is no such dungeon");
    SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<dungeon::AdventureModeLogic>(node));
}

void WaitUntilLoaded() {
    if (!WaitUntil([] { return !IsLoading(); }, sceneChangeSeconds)) Fail("the loading screen stays");
}

void AlwaysDrop(int count) {
    auto table = config::GetConfig<config::JsonDungeonDropConfig>();
    // This is the row in the loaded table, not a copy, so the change also holds for later runs of
    // the same node while that table stays loaded. A run must be under way, since the row is found
    // by its node.
    auto* row = const_cast<config::DungeonDrop*>(table->FindDungeonDrop(dungeon::RunData()->GetNode()));
    row->maxDropCount = count;
    row->dropPercentage = 100;
}

void Fell(const Ref<battle::Entity>& fighter, const Ref<battle::Entity>& byWhom) {
    using namespace battle;
    auto health = fighter->GetComponent<HealthComponent>();
    // Whoever is already dead is left alone, so a second call doesn't kill him again.
    if (!health || !health->IsAlive()) return;
    // A fighter with 5000 health is set to 1 and then takes a hit of 1000. The death thus comes
    // from ordinary damage with byWhom as its source, which setting the health to zero would
    // bypass.
    health->SetCurHealth(1);
    auto hit = Make<DamageInfo>(DamageSource::BasicAttack, DamageType::Pure, byWhom, fighter, 1000.0f);
    hit->playBeHitVfx = false;
    health->ReceiveDamage(hit);
}

void LeaveDungeon() {
    auto stopLoading = [] {  // its screen comes a frame later
        // Asked anew at each try, so a loading screen that appears only after the first look is
        // removed as well.
        if (IsLoading()) ui_services::SceneLoader::Get()->ForceDestroyLoadingScreen();
        return !IsLoading();
    };
    // The result isn't used here; if loading still lasts, WaitUntilLeft is the one that fails.
    WaitUntil(stopLoading, sceneChangeSeconds);
    // Handed over as a callback, since the main screen is to be shown only when its scene is
    // there.
    auto showMainScreen = [] { SignalManager::Get<lobby::ShowMainScenePopupSignal>()->Dispatch(); };
    SignalManager::Get<lobby::CheckAndLoadMainSceneSignal>()->Dispatch(false, showMainScreen, 0);
}

void WaitUntilLeft() {
    if (!WaitUntil([] { return !IsInDungeon() && !IsLoading(); }, sceneChangeSeconds)) Fail("the run goes on");
    // The scene alone proves too little: a binder, signals or a pause left behind would reach into
    // the next run of the same process.
    if (DungeonService::Binder() || DungeonService::Signals()) Fail("the blackboard isn't empty");
    if (app::Session()->isPaused) Fail("the game is still paused");
}

std::string Snapshot() {
    std::string all = fmt::format("step {}", BattleUtils::frame);
    for (auto side : {BattleUtils::ALLIANCE_GROUP, BattleUtils::ENEMY_GROUP})
        for (Ref<battle::Entity> fighter : DungeonService::World()->groupManager->GetEntities(side)) {
            auto body = fighter->GetComponent<battle::CharacterMediatorComponent>();
            auto health = fighter->GetComponent<battle::HealthComponent>();
            all += fmt::format(" | {:.1f} {}", body->Position().x, health->CurHealth());
            const bool isHelper = side == BattleUtils::ALLIANCE_GROUP && fighter != DungeonService::MainCharacter();
            if (isHelper) continue;  // pets and companions go on moving in a pause
            for (auto& player : body->GetGameObject()->AllBelow<ClipPlayer>())
                if (auto clip = player->First()) all += fmt::format(" {} {}", clip->name, clip->time);
            for (auto& player : body->GetGameObject()->AllBelow<SkeletalPlayer>())
                if (auto entry = player->Current()) all += fmt::format(" {} {}", entry->Name(), entry->time);
            // Only systems that play are written, so one that starts or stops changes the text
            // too.
            for (auto& particles : body->GetGameObject()->AllBelow<ParticleSystem>())
                if (particles->IsPlaying()) all += fmt::format(" {}", particles->PlaybackTime());
        }
    return all;
}

Belongings Belongings::Of(const player_data::MainCharacterData& hero) {
    // The values are matched by position and must keep the order of the fields: exp, soul, gear,
    // stars.
    return {hero.GetExp(), hero.GetSoul(), hero.inventoryData->TotalEquipmentCount(),
            hero.worldMapData->GetTotalStarCollected()};
}

// Exp, soul and stars need only have grown, but gear must fit exactly: from 12 with a loot of 2 it
// has to be 14, and 15 is as wrong as 13.
bool Belongings::HasWholeWin(const Belongings& before, int loot) const {
    return exp > before.exp && soul > before.soul && stars > before.stars && gear == before.gear + loot;
}

std::string Belongings::Text() const {
    return fmt::format("{} exp, {} soul, {} gear, {} stars", exp, soul, gear, stars);
}

}
