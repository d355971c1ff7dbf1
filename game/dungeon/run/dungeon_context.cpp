#include "game/dungeon/run/dungeon_context.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/kept_random.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/battle/battle_field.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/board/item_cooldowns.h"
#include "game/battle/hits/death_systems.h"
#include "game/battle/input/input_mapping.h"
#include "game/battle/status/character_events.h"
#include "game/doors/main_scene_entry.h"
#include "game/dungeon/drops/item_drops.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/stages/dungeon_systems.h"
#include "game/dungeon/stages/stage_commands.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/scene_loader.h"
#include <map>
#include <optional>

namespace dungeon {
using app::SignalManager;
using ui_services::SceneLoader;
using Name = DungeonBlackBoardName;

static Registered<DungeonContextView> registered;

// ---- Entering

namespace {

class BattleScene : public ui_services::AbsSceneLogic {
public:
    BattleScene(std::string sceneName, Ref<IBattleModeLogic> mode)
        : AbsSceneLogic(std::move(sceneName)),
          battleModeLogic(std::move(mode)),
          seed(app::TimeUtils::CurrentTimeInSecond()) {}

    // The seed is set only here, so that a request which the loader refuses leaves the running battle's draws alone.
    void OnExecute() override {
        player_data::SaveNow();  // what the player paid and did just before: in a dungeon no save is due
        BattleUtils::InitRandomSeed(seed);
        Log("Start load battle scene {}", seed);
        battleModeLogic->OnStartLoadScene();
        app::Session()->SetBattleModeLogic(battleModeLogic);
    }

private:
    Ref<IBattleModeLogic> battleModeLogic;
    int seed;
};

class LoadDungeonCmd : public Command {
    Inject<IBattleModeLogic> battleModeLogic;
    void Execute() override {
        SceneLoader::Get()->LoadScene({
            .SceneLogic = Make<BattleScene>("Dungeon", battleModeLogic.Get()),
            .enableTip = true,
            .loadingSceneType = ui_services::LoadingSceneType::Model,
            .autoDestroyLoadingScene = false,
            .minTime = 1,
        });
    }
};

void BindLoadDungeon(Context& context) { context.commandBinder->Bind<LoadDungeonSignal>().To<LoadDungeonCmd>(); }
const app::Feature feature("load dungeon", BindLoadDungeon);

class DungeonStartCommand : public Command {
    Inject<app::DefaultSystem> dungeonDefaultSystem{DungeonInjectionName::DUNGEON_DEFAULT_SYSTEM};
    Inject<DungeonSignalManager> signals;
    Inject<FinishLoadDungeonSignal> finishLoad;
    void Execute() override {
        PublishRunManagers(signals);
        finishLoad->Dispatch();
    }
};

}

void PublishRunManagers(const Ref<DungeonSignalManager>& signals) {
    DungeonService::SetEntry(Name::DUNGEON_SIGNAL_MANAGER, signals);  // first: the data listen to them
    DungeonService::SetEntry(Name::DUNGEON_DATA_MANAGER, Make<DungeonDataManager>());
    DungeonService::SetEntry(Name::DUNGEON_CACHE_CONFIG, Make<DungeonConfigCacheData>());
    DungeonService::SetEntry(Name::SKILL_COOLDOWN_MANAGER, Make<SkillCooldownManager>());
    DungeonService::SetEntry(Name::DUNGEON_OBSERVER_MANAGER, Make<DungeonObserverManager>());
    DungeonService::SetEntry(Name::DUNGEON_EQUIPMENT_OBTAINED_NOTIFY_CACHE,
                             Make<DungeonEquipmentObtainedNotifyCache>());
    DungeonService::SetEntry(Name::INPUT_MAPPING_DATA, Make<InputMappingDataManager>());
}

// Keeps the generator from which the screens draw. A battle seeds it in each step, so a player would have the same luck
// after each showing of one replay.
static std::optional<app::KeptRandom> randomOfTheScreens;

void DungeonContextView::OnStart() {
    if (!battle::RunningMode()) return AbandonRun("The dungeon has no battle mode");
    randomOfTheScreens.emplace();
    BattleUtils::BeginBattle();  // not sooner: the run before goes on until its scene is closed
    OrAbandonRun([this] { Begin(Make<DungeonContext>()); });
}

// ---- Leaving

namespace {

// The set-up may not have come far, and whatever fails here, the next run must find an empty blackboard.
class ClearBattleFieldCmd : public Command {
    Inject<DungeonFrameTimeSubscribe> clock;
    Inject<app::GameLoop> gameLoop;
    void Execute() override {
        Log("Clear battle field");
        if (auto signals = DungeonService::Signals())
            Guard(LogLevel::Error, [&] { signals->Get<PauseDungeonTimeSignal>()->Dispatch(false); });
        clock->UnSubscribeUpdate();
        gameLoop->UnregisterSimTimeObserver(clock.Get());
        if (auto world = DungeonService::World()) Guard(LogLevel::Error, [&] { Clear(*world); });
        DungeonService::Clear();
        randomOfTheScreens.reset();
        player_data::SaveSoon();  // potions, kills and a death's price, however it has ended
    }

    // Clearing updates the world once more, in which no stage may be won or lost.
    static void Clear(EntityWorld& world) {
        for (auto& stages : world.systemManager->GetSystems<DungeonSystem>()) stages->enableUpdate = false;
        world.Clear();
    }
};

void LeaveForMainScreen() {
    auto showMainScreen = [] { SignalManager::Get<lobby::ShowMainScenePopupSignal>()->Dispatch(); };
    SignalManager::Get<lobby::CheckAndLoadMainSceneSignal>()->Dispatch(false, showMainScreen, 0);
}

void HoldAndApologise() {
    if (auto world = DungeonService::World()) world->enableUpdate = false;
    if (auto run = RunData()) run->SetDungeonEnd();  // or the back key would pause it, over the popup
    SignalManager::Get<RunAbandonedSignal>()->Dispatch();
    SceneLoader::Get()->ForceDestroyLoadingScreen();
    SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Dispatch(
        {app::LocalizationText::GetString("DUNGEON_CANNOT_GO_ON"), app::LocalizationText::BTN_CLOSE,
         LeaveForMainScreen});
}

}

void AbandonRun(const std::string& reason) {
    LogError("{}", reason);
    HoldAndApologise();
}

void OrAbandonRun(FunctionRef<void()> work) {
    try {
        work();
    } catch (const std::exception& error) {
        LogException(error, "setting up a battle");
        HoldAndApologise();
    }
}

// ---- Bindings

static std::map<std::string, Bindings::Binder, std::less<>>& AllBindings() {
    static std::map<std::string, Bindings::Binder, std::less<>> byName;
    return byName;
}

Bindings::Bindings(std::string_view name, Binder bind) {
    if (!AllBindings().emplace(name, bind).second)
        Raise(ErrorKind::InvalidOperation, "two bindings of the dungeon are called " + std::string(name));
}

void Bindings::BindAll(Context& context) {
    for (auto& [name, bind] : AllBindings()) bind(context);
}

namespace {

// What all modes share. A signal that the context didn't own would be the application's, and outlive the run.
struct DungeonBindingConfig {
    static void MapBindings(Context& context) {
        InjectionBinder& binder = *context.injectionBinder;
        binder.BindSingle<DungeonFrameTimeSubscribe>();
        binder.BindSingle<app::DefaultSystem>(DungeonInjectionName::DUNGEON_DEFAULT_SYSTEM);
        binder.BindValue<DungeonSignalManager>(Make<DungeonSignalManager>(context.injectionBinder));
        OwnSignals(binder);
        context.commandBinder->Bind<ClearBattleFieldSignal>().To<ClearBattleFieldCmd>();
        context.commandBinder->Bind<ClearAllCorpseSignal>().To<ClearAllCorpseCmd>();
        context.commandBinder->Bind<OnEnterDungeonStageSignal>().To<OnEnterDungeonStageCmd>();
        context.commandBinder->Bind<OnDungeonStageClearSignal>().To<OnDungeonStageClearCmd>();
        context.commandBinder->Bind<ChangeDungeonWaveSignal>().To<ChangeDungeonWaveCmd>();
        Bindings::BindAll(context);
    }

private:
    template <class... S>
    static void Own(InjectionBinder& binder) {
        (binder.BindSingle<S>(), ...);
    }

    static void OwnSignals(InjectionBinder& binder) {
        Own<OnSpawnMainCharacterSignal, OnSpawnPetOfEntitySignal, FinishSpawnMonsterSignal, HideBossNamePopupSignal,
            OnChangeDungeonWaveSignal, OnEnterDungeonStageSuccessSignal, UpdateDungeonObjectiveListStageSignal,
            UpdateDungeonObjectiveStageItemViewSignal, UpdateMainCharacterHealthSignal, OnChangeMaxHealthSignal,
            OnUseHpPotionSuccessSignal>(binder);
        Own<SetEnableWarningMaskSignal, ShowJoyStickSignal, StopMoveJoyStickSignal, HideDungeonObjectiveSignal,
            HideMainCharacterHealthInfoSignal, HideDungeonStageViewSignal, HideUserButtonSignal,
            ShowDungeonEffectGoNextStageSignal, HideHpPotionViewSignal, ShowButtonAttackSignal, ShowButtonJumpSignal,
            ShowButtonSkillSignal, ShowButtonDashSignal>(binder);
        Own<HideAllButtonAndOnlyShowLobbySignal, ClickBtnLobbySignal, OnReceiveX2ItemSignal,
            AddBonusSoulFromWatchVodSignal, AddBonusExpFromWatchVodSignal, AddEquipmentFromWatchVodSignal>(binder);
    }
};

}

void DungeonContext::MapBindings() {
    auto mode = battle::RunningMode();
    commandBinder->Bind<DungeonStartSignal>().To<DungeonStartCommand>().Once();
    DungeonBindingConfig::MapBindings(*this);
    injectionBinder->BindValue<IBattleModeLogic>(mode);
    mode->MapBindingContext(*this);
    DungeonService::SetEntry(Name::DUNGEON_INJECTION_BINDER, injectionBinder);
}

void DungeonContext::Launch() { injectionBinder->Get<DungeonStartSignal>()->Dispatch(); }

void DungeonContext::RemoveContext() {
    injectionBinder->Get<ClearBattleFieldSignal>()->Dispatch();
    injectionBinder->Get<app::DefaultSystem>(DungeonInjectionName::DUNGEON_DEFAULT_SYSTEM)->ShutDown();
}

}
