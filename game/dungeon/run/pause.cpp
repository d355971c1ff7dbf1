// Pausing a run: its clock, its tasks, and all that moves on the hero, his enemies, the effects and the scenery. Pets
// and companions go on moving where they stand.
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/backdrop.h"
#include "engine/render/camera.h"
#include "engine/render/clips.h"
#include "engine/render/particles.h"
#include "engine/scene/scenes.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/system.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/world/entity_world.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/ui_services/sound_manager.h"

namespace dungeon {
namespace {

// Holds things still, and lets those that are still there go on as they were.
class Freezer : public RegionObject {
public:
    bool IsPause = false;

    void FreezeScene() {
        if (auto pool = Effects()) {
            pool->ListenToObtaining({this, &Freezer::FreezeEffect});
            for (auto& effect : pool->ShowAllGameObjectItems())
                if (effect && effect->gameObject->ActiveSelf()) FreezeEffect(effect);
        }
        if (auto loaded = DungeonService::ConfigCache(); loaded && loaded->dungeonVisual) Freeze(loaded->dungeonVisual);
        for (auto& backdrop : Scenes::All<Backdrop>()) Hold(backdrop, &Backdrop::windSpeed, backdrops);
        FreezeUnpooledEffects();
        FreezeFighter(DungeonService::MainCharacter());
        if (auto world = DungeonService::World())
            for (Ref<Entity> enemy : world->groupManager->GetEntities(BattleUtils::ENEMY_GROUP)) FreezeFighter(enemy);
    }

    void ThawScene() {
        if (auto pool = Effects()) pool->UnlistenToObtaining({this, &Freezer::FreezeEffect});
        for (auto& particles : std::exchange(particleSystems, {}))
            if (particles && particles->IsPaused()) particles->Play(false);
        Restore(backdrops, &Backdrop::windSpeed);
        Restore(animators, &Animator::speed);
        Restore(animations, &ClipState::speed);
        Restore(skeletons, &SkeletalPlayer::timeScale);
    }

private:
    template <class T>
    using Speeds = std::vector<std::pair<Ref<T>, float>>;

    static Ref<EffectPool> Effects() { return DungeonService::GetEntry<EffectPool>(DungeonBlackBoardName::VFX_POOL); }

    void FreezeEffect(Ref<app::GameObjectItem> effect) { Freeze(effect->gameObject); }

    // The effects that minds show stop too. The interface goes on.
    void FreezeUnpooledEffects() {
        auto camera = Camera::Main();
        for (auto& particles : Scenes::All<ParticleSystem>())
            if (camera && camera->Draws(particles->gameObject->layer)) Hold(particles);
    }

    void FreezeFighter(const Ref<Entity>& fighter) {
        auto mediator = fighter ? fighter->GetComponent<CharacterMediatorComponent>() : nullptr;
        if (mediator && mediator->GetGameObject()) Freeze(mediator->GetGameObject());
    }

    void Freeze(const Ref<GameObject>& object) {
        for (auto& particles : object->AllBelow<ParticleSystem>(true)) Hold(particles);
        for (auto& animator : object->AllBelow<Animator>(true)) Hold(animator, &Animator::speed, animators);
        for (auto& skeleton : object->AllBelow<SkeletalPlayer>(true))
            Hold(skeleton, &SkeletalPlayer::timeScale, skeletons);
        // Not only those that play: a new effect starts its clip with its first frame.
        for (auto& player : object->AllBelow<ClipPlayer>(true))
            for (auto& clip : player->States()) Hold(clip, &ClipState::speed, animations);
    }

    void Hold(const Ref<ParticleSystem>& particles) {
        if (!particles->IsPlaying()) return;  // resuming would set it off
        particles->Pause(false);
        particleSystems.push_back(particles);
    }

    // The first record has the speed from before the pause.
    template <class T>
    static void Hold(const Ref<T>& moving, float T::*speed, Speeds<T>& speeds) {
        if (std::ranges::count(speeds, moving, &Speeds<T>::value_type::first) == 0)
            speeds.emplace_back(moving, moving.Raw()->*speed);
        moving.Raw()->*speed = 0;
    }

    template <class T>
    static void Restore(Speeds<T>& speeds, float T::*speed) {
        for (auto& [moving, before] : std::exchange(speeds, {}))
            if (moving) moving.Raw()->*speed = before;
    }

    std::vector<Ref<ParticleSystem>> particleSystems;
    Speeds<Backdrop> backdrops;
    Speeds<Animator> animators;
    Speeds<ClipState> animations;
    Speeds<SkeletalPlayer> skeletons;
};

class PauseDungeonTimeCmd : public Command {
    Inject<bool> isPause;
    Inject<app::RoutineRunner> routineRunner;
    Inject<app::GameLoop> gameLoop;
    Inject<Freezer> freezer;

    void Execute() override {
        Log("pause {}", ToText(*isPause));
        gameLoop->Scale(isPause ? 0 : 1);
        app::Session()->isPaused = isPause;
        if (auto& sounds = app::Service::Get<ui_services::SoundManager>()) sounds->HoldBattle(isPause);
        if (std::exchange(freezer->IsPause, isPause) == isPause) return;
        Guard(LogLevel::Error, [this] { isPause ? Pause() : Resume(); });
    }

    void Pause() {
        routineRunner->PauseAllCoroutine();
        freezer->FreezeScene();
    }

    void Resume() {
        routineRunner->ResumeAllCoroutine();
        freezer->ThawScene();
    }
};

void BindPause(Context& context) {
    context.injectionBinder->BindSingle<Freezer>();
    context.commandBinder->Bind<PauseDungeonTimeSignal>().To<PauseDungeonTimeCmd>();
}
const Bindings bindings("pause", BindPause);

}
}
