/*
 * Adds one extra monster to a stage. Each stage event starts a coroutine that waits, lets
 * DecideMimicAppearance choose, shows a notification and, once that has had its time, asks for the
 * monster by signal. These coroutines share spawnCount, so the first to get through shuts out the
 * rest. A second coroutine runs beside the first and keeps the effect in its place on the screen.
 */
#include "game/dungeon/stages/mimic_logic.h"
#include "game/app/coroutiner.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/templates/template_args.h"
#include "game/config/dungeon_config.h"
#include "game/config/monster_config.h"
#include "game/dungeon/stages/spawned_monsters.h"

namespace dungeon {
using app::VORNCoroutiner;

constexpr int bossNodeOrder = 10;

MimicLogic::MimicLogic(Ref<config::IDungeonInfo> dungeonInfo, Ref<SpawnedMonsterList> spawnedMonsterList,
                       Ref<SpawnMonsterSignal> spawnMonsterSignal, Ref<CameraComponent> cameraComponent)
    : dungeonInfo(std::move(dungeonInfo)),
      spawnedMonsterList(std::move(spawnedMonsterList)),
      spawnMonsterSignal(std::move(spawnMonsterSignal)),
      cameraComponent(std::move(cameraComponent)) {}

void MimicLogic::OnStageCycle(int stageOrder, StageCycle cycle) {
    VORNCoroutiner::StartCoroutine(Lurk(stageOrder, cycle));
}

Routine MimicLogic::Lurk(int stageOrder, StageCycle cycle) {
    co_yield Seconds{WAIT_TIME};
    if (!DecideMimicAppearance(stageOrder, cycle)) co_return;
    Log("Mimic appear at stage #{}", stageOrder);
    Notify();
    co_yield Seconds{NOTIFICATION_DURATION};
    SpawnMimic(stageOrder);
}

// A true answer uses up the single appearance, so this is a decision to act on and not a query to
// repeat.
bool MimicLogic::DecideMimicAppearance(int stageOrder, StageCycle cycle) {
    if (!dungeonInfo->MayMimicAppear() || cycle != StageCycle::Start) return false;
    // Stage orders count from 1: with three stage ids, stage 3 of the node with order 10 gets no
    // mimic.
    if (dungeonInfo->nodeOrder == bossNodeOrder && stageOrder == int(dungeonInfo->stageIds.size())) return false;
    if (spawnCount > 0 || !BattleUtils::RandomHit(dungeonInfo->MimicAppearRate())) return false;
    ++spawnCount;
    return true;
}

void MimicLogic::Notify() {
    auto& path = HackToolsForEffector::Get()->GetEffectPath(EffectPathIndex::MimicAppearanceNotification);
    if (path.empty()) return;
    vfx = SpawnEffect(path, {});
    VORNCoroutiner::StartCoroutine(UpdateVfxPos());
}

Routine MimicLogic::UpdateVfxPos() {
    constexpr float interval = 0.05f;
    while (vfxElapsed < NOTIFICATION_DURATION) {
        co_yield Seconds{interval};
        vfxElapsed += interval;
        // The time is counted before this test, so the loop ends even if the effect is gone.
        if (!vfx) continue;
        auto& camera = *cameraComponent->camera;
        // The depth of the world origin is passed along so that the corner is taken at the
        // distance of the battle, not at the camera itself.
        Vector3 corner = camera.ViewportToWorld({0, 0, camera.WorldToViewport({}).z});
        vfx->SetPosition({corner.x, corner.y, 0});
        Log("update vfx pos ({:.1f}, {:.1f}, 0.0)", corner.x, corner.y);
    }
    if (vfx) Recycle(vfx);
}

void MimicLogic::SpawnMimic(int stageOrder) {
    // The mimic never enters the list; its ticket only has to differ from those of the stage's own
    // monsters.
    int ticket = spawnedMonsterList->RandomUnusedTicketId(stageOrder);
    auto boundaries = cameraComponent->GetBoundaries();
    float middle = (boundaries.left.position + boundaries.right.position) / 2;
    config::MonsterId id(dungeonInfo->MimicId());
    MobSpawnInfo mimic{.position = BattleUtils::ClampPositionToGround({middle, 0, 0}),
                       .groupId = id.GroupId,
                       .subId = id.SubId,
                       .level = id.Level,
                       .ticketId = ticket,
                       .spawnSource = SpawnSource::MimicSystem,
                       .monsterData = {}};
    spawnMonsterSignal->Dispatch(mimic, {});
}

}
