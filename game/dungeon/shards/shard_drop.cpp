// Between a victory's last blow and its popup, the shard that it brings finds the hero.
#include "engine/core/log.h"
#include "engine/render/model.h"
#include "engine/render/smooth_motion.h"
#include "game/app/coroutiner.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/states/state_machine_component.h"
#include "game/battle/terms/state_name.h"
#include "game/battle/world/entity_world.h"
#include "game/config/hero_config.h"
#include "game/config/heroes/memory_shard_config.h"
#include "game/doors/shard_signals.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/results/run_end.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/shards/ease_move.h"
#include "game/player_data/current_hero.h"
#include "game/records/user_data.h"
#include "game/ui_services/after_fight.h"
#include "game/ui_services/assets_loader.h"
#include "game/ui_services/sound_manager.h"

namespace dungeon {
namespace {

using lobby::ShowCollectNewShardPopupSignal;

constexpr float cameraOffDelay = 0.7f;
constexpr float rightOfMiddle = 0.55f;

Ref<ui_services::SoundManager> Sound() { return app::Service::Get<ui_services::SoundManager>(); }
Ref<Camera> BattleView() { return CameraComponent::OfBattle()->camera; }
std::string PathOf(EffectPathIndex effect) { return HackToolsForEffector::Get()->GetEffectPath(effect); }

// The kinds differ in the joints they seek on the hero's model. BeginWhenLoaded lets through 1 to
// 5, so the last line serves 2, 4 and 5.
Ref<EaseMove> AddMover(GameObject& piece, int groupId) {
    if (groupId == 1) return piece.Add<EaseMove>();
    if (groupId == 3) return piece.Add<EaseMoveChar3>();
    return piece.Add<EaseMoveChar2>();
}

// On the side of the screen that the hero has left free.
Vector3 Corner(const Vector3& hero, const Vector3& offset) {
    const Vector3 middle = BattleView()->ViewportToWorld({0.5f, 0.5f, 0});
    // The signs of the offset's x and y don't count, and its z is used as it stands. With the
    // middle at (10, 1) and an offset of (-3, 2, 5), a hero at 0.6 of the width gives (7, 3, 5),
    // one at 0.5 gives (13, 3, 5).
    const float side = BattleView()->WorldToViewport(hero).x > rightOfMiddle ? -1 : 1;
    return {middle.x + side * std::abs(offset.x), middle.y + std::abs(offset.y), offset.z};
}

// Else he would swing on through all of it, or stay in the air where the last blow has left him.
void StopHero() {
    auto hero = DungeonService::MainCharacter();
    auto states = hero->GetComponent<CharacterStateMachineComponent>();
    // A dead hero keeps his state; the lines below would put him back to idle.
    if (states->GetCurrentStateName() == StateName::DIE) return;
    auto character = hero->GetComponent<SkillComponent>()->character;
    character->InterruptChannelingSkill();
    character->InterruptOngoingModifiers();
    if (character->IsSkillOngoing(config::arcaneFormSkillId))
        character->InterruptSkill(config::arcaneFormSkillId);  // its model wouldn't last
    // Idle is entered before the machine is switched off, so that it is left in that state.
    states->HeroStateMachine->ChangeToIdleState();
    states->SetEnable(false);
    auto movement = hero->GetComponent<MovementComponent>();
    movement->DeleteMovingRequest();
    movement->ForceStopMove();
    auto body = hero->GetComponent<CharacterMediatorComponent>();
    body->SetPosition(BattleUtils::ClampPositionToGround(body->Position()));
}

// Leaves the hero alone with the light. Only the picture shows it.
Routine FadeAllies(float from, float to) {
    constexpr float seconds = 0.4f, outside = 50;
    std::vector<Ref<GameObject>> allies;
    for (const Ref<Entity>& ally : DungeonService::World()->groupManager->GetEntities(BattleUtils::ALLIANCE_GROUP))
        if (ally != DungeonService::MainCharacter()) allies.push_back(ModelOf(ally));
    // Shifts add up in aside, so the way out and the way back must be equal: 0, then -50 after the
    // fade out, then 0 again before the fade in.
    const auto move = [&](float way) {
        for (const auto& ally : allies)
            if (auto motion = ally ? ally->GetBelow<SmoothMotion>() : nullptr) motion->aside.x += way;
    };
    if (from == 0) move(outside);
    // Frames of 0.15 s give 0.15, 0.3 and, cut by min, 0.4, so alpha falls from 1 to 0.625, 0.25
    // and exactly 0. The yield follows each change, hence the allies are moved away only in the
    // frame after they have become invisible.
    for (float passed = 0; passed < seconds; co_yield NextFrame{}) {
        passed = std::min(passed + Time::Delta(), seconds);
        for (const auto& ally : allies)
            if (ally)
                for (auto& surface : ally->AllBelow<Surface>())
                    surface->OwnMaterial()->SetFloat("_Alpha", Lerp(from, to, passed / seconds));
    }
    if (to == 0) move(-outside);
}

// Loading leads to BeginWhenLoaded, the mover's end to ShowPopup, and the popup's callback to End;
// GiveUp goes straight to End. The command keeps no reference to the drop, so the callbacks of
// loader and mover carry one.
class ShardDrop : public RegionObject {
public:
    explicit ShardDrop(Ref<config::MemoryShardInfo> shardInfo) : shardInfo(std::move(shardInfo)) {}

    void LoadAssets(ui_services::ResourcesSubSystem& loader) {
        const std::pair<std::string, Ref<GameObject>*> wanted[] = {
            {PathOf(EffectPathIndex::MemoryShardAppear), &appearPrefab},
            {PathOf(EffectPathIndex::MemoryShardPiece), &shardPrefab},
            {PathOf(EffectPathIndex::MemoryShardHit), &hitPrefab},
            {PathOf(EffectPathIndex::MemoryShardAnchor), &anchorPrefab},
            {"Effect/Effect Other/MemoryShard/MemoryShardScriptConfig", &scriptPrefab}};
        for (auto& [path, place] : wanted) {
            // The path is copied, since wanted is gone once this method returns.
            const Callback<> fail = [self = Ref(this), path = path] {
                self->GiveUp("the shard's " + path + " is missing");
            };
            auto onLoaded = [self = Ref(this), place = place, fail](Ref<Object> asset) {
                if ((*place = Cast<GameObject>(asset))) self->BeginWhenLoaded();
                else fail();
            };
            loader.Load(Make<ui_services::LoadAssetRequest>(path, onLoaded, [fail](std::string) { fail(); }));
        }
    }

private:
    void BeginWhenLoaded() {
        // Each asset that arrives calls this, in whatever order, and the call that finds all five
        // places filled goes on. A missing asset leaves its place null, so after its GiveUp no
        // mover starts.
        if (!appearPrefab || !shardPrefab || !hitPrefab || !anchorPrefab || !scriptPrefab) return;
        const int groupId = player_data::CurrentHero()->groupId;
        if (groupId < 1 || groupId > 5)
            return GiveUp(fmt::format("EaseMove for character of group id '{}' has not been configured", groupId));
        auto piece = Copy(shardPrefab);
        piece->SetPosition(RunData()->DeathPositionOfLastMonster);
        // Only a pattern for values: the kind of mover depends on the hero, so the offset and the
        // tuning are carried over to the one added here.
        auto pattern = scriptPrefab->Get<EaseMove>();
        auto mover = AddMover(*piece, groupId);
        mover->target = ModelOf(DungeonService::MainCharacter());
        mover->shard = piece;
        // Read after SetPosition, else the flight wouldn't begin where the last monster died.
        mover->startPosition = piece->Position();
        mover->cameraEntity = DungeonService::CameraEntity();
        mover->destination = Corner(mover->target->Position(), pattern->destinationCenterOffset);
        mover->onEnd = [self = Ref(this)] { self->ShowPopup(); };
        mover->tuning = pattern->tuning;
    }

    void ShowPopup() {
        isPopupShown = true;
        app::VORNCoroutiner::StartCoroutine(HideBattle(Ref(this)));
        app::SignalManager::Get<ShowCollectNewShardPopupSignal>()->Dispatch(false, {}, shardInfo,
                                                                            {this, &ShardDrop::End});
    }

    // Static, with the drop as a parameter: the routine then holds its own reference during the
    // wait, where a member routine would hold a bare this.
    static Routine HideBattle(Ref<ShardDrop> drop) {
        co_yield Seconds{cameraOffDelay};
        // If the popup ends after 0.5 s, End has already switched the view on; without this check
        // it would be switched off at 0.7 s and stay so.
        if (drop->isPopupShown) BattleView()->SetEnabled(false);
    }

    void GiveUp(const std::string& reason) {
        LogError("{}", reason);
        End();
    }

    // Both ways end here, with a popup or after GiveUp. It takes back what the command has begun:
    // the allies return, and the delay of the input is lifted.
    void End() {
        isPopupShown = false;
        app::VORNCoroutiner::StartCoroutine(FadeAllies(0, 1));
        BattleView()->SetEnabled(true);
        RunData()->SetDelayReEnableInputWhenWill(false);
        ui_services::RestAfterFight();  // the stars are heard alone
    }

    Ref<config::MemoryShardInfo> shardInfo;
    Ref<GameObject> appearPrefab, shardPrefab, hitPrefab, anchorPrefab, scriptPrefab;
    bool isPopupShown = false;
};

class ShowDropMemoryShardEffectCmd : public Command {
    Inject<config::MemoryShardInfo> shardInfo;
    Inject<ui_services::ResourcesSubSystem> resourcesLoader;

    void Execute() override {
        ShowBattleInterface(false);
        StopHero();
        app::VORNCoroutiner::StartCoroutine(FadeAllies(1, 0));
        auto hide = [](Ref<GameObject> popup) { popup->SetActive(false); };
        app::SignalManager::Get<ShowCollectNewShardPopupSignal>()->Dispatch(true, hide, shardInfo, {});
        // Set before loading begins: a load that failed at once would run End, which clears this,
        // and in the other order it would stay set.
        RunData()->SetDelayReEnableInputWhenWill(true);
        Sound()->playMusic(ui_services::MusicScene::MEMORYSHARD_DROP_IN_COMBAT);
        Make<ShardDrop>(shardInfo)->LoadAssets(**resourcesLoader);
    }
};

const Bindings bindings("shard drop", [](Context& context) {
    context.commandBinder->Bind<ShowDropMemoryShardEffectSignal>().To<ShowDropMemoryShardEffectCmd>();
});

}
}
