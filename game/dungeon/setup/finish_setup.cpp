/*
 * Closes the set-up of a dungeon and hands over to play. Execute starts the stages and dispatches
 * DungeonPrepareSignal with a callback; the command bound to it holds the battle still while the
 * mode's opening effect plays, then lets it go and calls back, which dispatches
 * OnDungeonStartSignal. The opening runs as a coroutine, so Execute goes on to music, ambience and
 * metric without waiting for its end. Subclasses decide through the virtual methods what is
 * skipped and what is heard.
 */
#include "game/dungeon/setup/finish_setup.h"
#include "engine/core/log.h"
#include "game/analytics/metric.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/battle/battle_field.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/movement/character_mediator.h"
#include "game/config/dungeon_config.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/stages/dungeon.h"
#include "game/dungeon/stages/dungeon_systems.h"
#include "game/records/character_data.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/scene_loader.h"
#include "game/ui_services/sound_manager.h"

namespace dungeon {
using app::Service;
using ui_services::SoundManager;

// ---- The end of the set-up

void BaseFinishSetupDungeonCmd::Execute() {
    if (DestroyLoadingScreen()) ui_services::SceneLoader::Get()->ForceDestroyLoadingScreen();
    // A mode that answers false leaves the stages unstarted, yet the opening below is still
    // played.
    if (EnableDungeonUpdate()) {
        auto dungeon = DungeonService::Binder()->Get<Dungeon>();
        dungeon->StartUp();
        dungeon->Start();
    }
    auto signals = DungeonService::Signals();
    // The callback holds signals by value, since it is called at the end of the opening, when
    // Execute has long returned.
    signals->Get<DungeonPrepareSignal>()->Dispatch([signals] { signals->Get<OnDungeonStartSignal>()->Dispatch(); });
    PlayBgm();
    PlayAmbience();
    RunData()->CountDamageAndDeaths();
    services::Metric::Get()->Finish(services::MetricName::GeneralEnterDungeonMode, Time::Now());
    OnExecute();
}

// Map id 3 gives "MAP_3", which is looked up in the enum that the caller names, so music and
// ambience share one naming rule. A map without an entry is logged and gives an empty result, and
// the caller then starts no sound.
template <class Sound>
static std::optional<Sound> SoundOfMap() {
    std::string name = fmt::format("MAP_{}", RunData()->GetDungeon()->mapId);
    Sound sound = ToEnum(name, Sound::NONE);
    if (sound != Sound::NONE) return sound;
    Log("Parse enum error: {}", name);
    return {};
}

void AdventureModeFinishSetupDungeonCmd::PlayBgm() {
    if (auto music = SoundOfMap<ui_services::MusicScene>()) Service::Get<SoundManager>()->playMusic(*music, 0);
}

void AdventureModeFinishSetupDungeonCmd::PlayAmbience() {
    if (auto ambience = SoundOfMap<ui_services::Ambience>()) Service::Get<SoundManager>()->PlayAmbience(*ambience);
}

void AdventureModeFinishSetupDungeonCmd::OnExecute() {
    Service::Get<SoundManager>()->PlaySfx(ui_services::UISfx::DUNGEON_START);
    TellTutorial(tutorial::TutorialKey::DUNGEON_START);
}

// ---- The start of play

namespace {

// The stages, the battle systems, and input with AI are switched together. The first two take the
// flag reversed, the signal takes it as it is: holding means enableUpdate false and
// DisableInputAndAISignal true.
void HoldBattle(bool hold) {
    auto world = DungeonService::World();
    world->systemManager->GetSystem<DungeonSystem>()->enableUpdate = !hold;
    EnableBattleSystems(world, !hold);
    RunSignal<DisableInputAndAISignal>()->Dispatch(hold);
}

// The arguments are copies, as the coroutine outlives the command that starts it. The hold is
// lifted before finish is called, so whoever hears of the start finds the battle running.
Routine Prepare(Ref<IDungeonStartLogic> startLogic, Callback<> finish) {
    HoldBattle(true);
    co_yield startLogic->EffectPrepare(DungeonService::Binder());
    HoldBattle(false);
    finish();
}

class DungeonPrepareCmd : public Command {
    Inject<IBattleModeLogic> battleModeLogic;
    Inject<Callback<>> finish;
    void Execute() override {
        app::VORNCoroutiner::StartCoroutine(Prepare(battleModeLogic->GetDungeonStartLogic(), finish));
    }
};

// Group 3 gives the entry two after the first; group 1 and any group outside 2 to 5 give the
// first. This needs the entries for groups 1 to 5 to stand in a row in EffectPathIndex.
EffectPathIndex StartEffectOf(int groupId) {
    constexpr auto first = EffectPathIndex::Char_1_SpawnFx;
    return groupId >= 2 && groupId <= 5 ? EffectPathIndex(int(first) + groupId - 1) : first;
}

class OnDungeonStartCmd : public Command {
    Inject<IBattleModeLogic> battleModeLogic;
    // Needs the main character to be in the world already, as the effect is spawned at his
    // position.
    void Execute() override {
        auto effect = StartEffectOf(battleModeLogic->MainCharacterData()->groupId);
        auto hero = DungeonService::MainCharacter()->GetComponent<CharacterMediatorComponent>();
        SpawnEffect(HackToolsForEffector::Get()->GetEffectPath(effect), hero->Position());
        battleModeLogic->GetDungeonStartLogic()->OnDungeonStart();
    }
};

void BindStartOfPlay(Context& context) {
    context.commandBinder->Bind<DungeonPrepareSignal>().To<DungeonPrepareCmd>();
    context.commandBinder->Bind<OnDungeonStartSignal>().To<OnDungeonStartCmd>();
}
const Bindings bindings("start of play", BindStartOfPlay);

}

}
