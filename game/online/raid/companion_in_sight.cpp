#include "game/online/raid/companion_in_sight.h"
#include "engine/core/time.h"
#include "engine/render/smooth_motion.h"
#include "engine/scene/stillness.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/hits/hit_steps.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/world/entity_world.h"

namespace online {

using namespace engine;
using battle::BattleUtils, battle::DungeonService, battle::Entity;

static Registered<CompanionInSight> registered;

void CompanionInSight::Watch(const Ref<Entity>& companion) {
    GameObject::New("CompanionInSight")->Add<CompanionInSight>()->companion = companion;
}

// The nearest place in which he can be seen; who stands in the hero's back has half a step until he changes sides.
float CompanionInSight::WantedAside(float place, const Ref<Entity>& hero) {
    constexpr float body = 0.85f, wings = 1.4f, turn = 0.5f, halfStep = 0.3f;
    const float looks = battle::FacingOf(hero);
    const float ahead = (place - battle::ModelOf(hero)->Position().x) * looks;
    isBehind = ahead < (isBehind ? -turn : -turn - halfStep);
    return looks * (isBehind ? std::min(-wings - ahead, 0.0f) : std::max(body - ahead, 0.0f));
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
    motion->aside.x += (wanted - motion->aside.x) * std::min(Time::Delta() / lag, 1.0f);
}

}
