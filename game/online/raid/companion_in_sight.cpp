/*
 * Shifts the picture of a companion sideways when the hero would cover it. Watch makes an object
 * for one companion; in each frame OnFrame gets the wanted shift from WantedAside and eases the
 * SmoothMotion below his model towards it. The side chosen is remembered between frames in
 * isBehind.
 */
#include "game/online/raid/companion_in_sight.h"
#include "engine/core/time.h"
#include "engine/render/smooth_motion.h"
#include "engine/scene/stillness.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/hits/hit_steps.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/world/entity_world.h"

namespace online {

using namespace engine;
using battle::BattleUtils, battle::DungeonService, battle::Entity;

static Registered<CompanionInSight> registered;

void CompanionInSight::Watch(const Ref<Entity>& companion) {
    GameObject::New("CompanionInSight")->Add<CompanionInSight>()->companion = companion;
}

// Gives 1 or -1 along x, towards the boss, or the hero's facing when there is no boss.
static float SideOfBoss(const Ref<Entity>& hero) {
    const auto boss = DungeonService::World()->tagManager->GetEntity(BattleUtils::BOSS_TAG);
    if (!boss) return battle::FacingOf(hero);
    return battle::ModelOf(boss)->Position().x < battle::ModelOf(hero)->Position().x ? -1 : 1;
}

// The nearest place in which he can be seen. It doesn't change sides with a hero who only turns.
float CompanionInSight::WantedAside(float place, const Ref<Entity>& hero) {
    constexpr float body = 0.85f, wings = 1.4f, turn = 0.5f, halfStep = 0.3f;
    const float forwards = SideOfBoss(hero);
    const float apart = place - battle::ModelOf(hero)->Position().x;
    // Two limits keep him from flickering between sides. With forwards at 1, he goes behind once
    // he is more than 0.8 back and returns once he is no more than 0.5 back; at 0.6 he stays as he
    // was.
    isBehind = apart * forwards < (isBehind ? -turn : -turn - halfStep);
    const float side = isBehind ? -forwards : forwards;
    const float room = side == battle::FacingOf(hero) ? body : wings;
    // Only the missing distance is added: if 0.85 is needed and he already stands 0.3 to that
    // side, the shift is 0.55; at 1.0 it is 0.
    return side * std::max(room - apart * side, 0.0f);
}

void CompanionInSight::OnFrame() {
    constexpr float lag = 0.2f;
    const auto& world = DungeonService::World();
    const auto hero = world ? world->tagManager->GetEntity(BattleUtils::MAIN_CHARACTER_TAG) : nullptr;
    if (!isMotionSeen || !hero || !companion || BattleUtils::IsPaused() || battle::HasFallen(companion)) return;
    const auto& model = battle::ModelOf(companion);
    const auto motion = model ? model->GetBelow<SmoothMotion>() : nullptr;
    if (!motion || !battle::ModelOf(hero)) return;
    const float wanted = WantedAside(model->Position().x, hero);
    const bool isHeroPassing = hero->GetComponent<battle::MovementComponent>()->velocity.x != 0;
    // While the hero moves, the shift may shrink but not grow, so merely walking past doesn't push
    // the picture away.
    if (isHeroPassing && std::abs(wanted) > std::abs(motion->aside.x)) return;
    // A frame of 0.05 seconds covers a quarter of what is left. The limit of 1 keeps a long frame
    // from overshooting.
    motion->aside.x += (wanted - motion->aside.x) * std::min(Time::Delta() / lag, 1.0f);
}

}
