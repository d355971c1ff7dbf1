/*
 * Rebuilds the list of outlines on each frame from two sources: the live projectiles of the skills
 * cast so far, and the enabled box colliders that belong to a battle entity. Skills arrive through
 * the cast event, so those cast before OnCreate are not seen. They stay in `casts` until they end.
 */
#include "game/devtools/hit_boxes.h"
#include "engine/scene/scenes.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/core/projectile.h"
#include "game/battle/skills/core/skill.h"
#include "game/battle/status/character_events.h"

namespace devtools {
using battle::CubeShape;
using battle::SphereShape;

static Registered<HitBoxes> registered;

void HitBoxes::OnCreate() {
    SceneGizmoRendererComponent::OnCreate();
    battle::DungeonService::Observer()->ListenOnCastSkillObject({this, &HitBoxes::Watch});
}

void HitBoxes::OnFrame() {
    shapes.clear();
    // Ended skills are dropped even while the outlines are hidden; otherwise the list would grow
    // with each cast. The loop below also relies on the null entries being gone.
    std::erase_if(casts, [](auto& skill) { return !skill || skill->HasEnded(); });
    if (!visible) return;
    for (auto& skill : casts)
        for (auto& projectile : skill->LiveProjectiles()) Outline(*projectile->GetCollider());
    for (auto& body : Scenes::All<BoxCollider>())
        if (body->Enabled() && body->Get<battle::EntityReference>()) Outline(*body);
}

void HitBoxes::Outline(const BoxCollider& body) {
    shapes.push_back(Make<CubeShape>(body.gameObject->World().Point(body.Center()), body.Size()));
}

void HitBoxes::Outline(const battle::Collider& blow) {
    constexpr Color cyan{0, 1, 1, 1};
    // Any shape but a circle is drawn as a box, turned as the blow is.
    if (blow.Shape() == battle::ColliderShape::Circle)
        shapes.push_back(Make<SphereShape>(blow.WorldPosition(), blow.Radius(), cyan));
    else shapes.push_back(Make<CubeShape>(blow.WorldPosition(), blow.Dimension(), cyan, blow.WorldRotation()));
}

}
