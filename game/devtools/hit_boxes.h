#pragma once
#include "engine/scene/physics.h"
#include "game/battle/effects/gizmos.h"

namespace battle {
class Collider;
class Skill;
}

namespace devtools {
using namespace engine;

// Outlines, among the gizmos of a running battle, all that hits and all that can be hit.
class HitBoxes : public battle::SceneGizmoRendererComponent {
    RECORD(HitBoxes, SceneGizmoRendererComponent)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Watch(int, std::string, Ref<battle::Skill> skill) { casts.push_back(skill); }
    void Outline(const BoxCollider& body);
    void Outline(const battle::Collider& blow);
    std::vector<Ref<battle::Skill>> casts;
};

}
