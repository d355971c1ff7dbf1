/*
 * Keeps timed requests for simple shapes and draws them as coloured quads. ShowGizmo puts a
 * request into the component found on the blackboard; GizmoDrawSystem ages the requests, drops
 * those that have run out and hands the remaining shapes to the scene's renderer.
 * InitBattleGizmoDrawCmd has to run first, for until then ShowGizmo finds no component and queues
 * nothing.
 */
#include "game/battle/effects/gizmos.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/terms/battle_layer.h"
#include "game/battle/world/entity_world.h"

namespace battle {

namespace {

constexpr float lineWidth = 0.03f, fillAlpha = 0.3f;
constexpr int circleSides = 32;

void Fill(Canvas& canvas, const std::array<Vector3, 4>& corners, const Color& color) {
    Vertex vertices[4];
    for (std::size_t i = 0; i < 4; ++i) vertices[i] = {corners[i], {}, Pack(color)};
    canvas.Quad({}, {}, vertices);
}

void DrawLine(Canvas& canvas, const Vector3& from, const Vector3& to, const Color& color) {
    Vector2 along = Vector2(to - from).Normalized() * (lineWidth / 2);
    // A quarter turn of the half width: (0.015, 0) along the line gives (0, 0.015) to its side, so
    // the quad is 0.03 wide in all.
    Vector3 aside(-along.y, along.x);
    Fill(canvas, {from - aside, from + aside, to + aside, to - aside}, color);
}

}

void CubeShape::Draw(Canvas& canvas) const {
    Vector3 right = rotate * Vector3(size.x / 2, 0), up = rotate * Vector3(0, size.y / 2);
    std::array corners{pos - right - up, pos - right + up, pos + right + up, pos + right - up};
    // A box with an id is one translucent quad; others get four edges, the modulo joining the last
    // corner to the first.
    if (HitboxId >= 0) return Fill(canvas, corners, color.WithAlpha(fillAlpha));
    for (std::size_t i = 0; i < 4; ++i) DrawLine(canvas, corners[i], corners[(i + 1) % 4], color);
}

void SphereShape::Draw(Canvas& canvas) const {
    auto corner = [this](int index) {
        float angle = 2 * pi * float(index) / circleSides;
        return pos + Vector3(std::cos(angle), std::sin(angle)) * radius;
    };
    // The last edge ends at corner 32, a full turn, which closes the ring.
    for (int i = 0; i < circleSides; ++i) DrawLine(canvas, corner(i), corner(i + 1), color);
}

void LineShape::SetRotation(const Quaternion&) { Raise(ErrorKind::NotImplemented, "a line cannot be turned"); }

void LineShape::Draw(Canvas& canvas) const { DrawLine(canvas, from, to, color); }

// Returns a request even when no gizmos exist, so the caller can use it without a check.
Ref<GizmoDrawRequest> ShowGizmo(const Ref<IShape>& shape, float duration) {
    auto request = Make<GizmoDrawRequest>(shape, duration);
    auto gizmos = DungeonService::GetEntry<GizmoRendererComponent>(DungeonBlackBoardName::GIZMOS);
    if (gizmos) gizmos->requests.push_back(request);
    return request;
}

void SceneGizmoRendererComponent::Draw(Canvas& canvas) {
    if (!visible) return;
    for (auto& shape : shapes) shape->Draw(canvas);
}

GizmoRendererComponent::GizmoRendererComponent()
    : renderer(GameObject::New("GizmoRendererComponent")->Add<SceneGizmoRendererComponent>()) {}

void GizmoRendererComponent::Render() {
    renderer->shapes.clear();
    // Shapes are shared, not copied, so a sender who moves one moves what is drawn.
    for (auto& request : requests) renderer->shapes.push_back(request->shape);
}

GizmoDrawSystem::GizmoDrawSystem(bool subscribeSimTime)
    : EntityProcessingSystemWithTime(Aspect::One<GizmoRendererComponent>(), subscribeSimTime) {}

void GizmoDrawSystem::Process(const Ref<Entity>& entity, float deltaTime) {
    auto gizmos = entity->GetComponent<GizmoRendererComponent>();
    for (auto& request : gizmos->requests) request->duration -= deltaTime;
    // Runs out before Render: 0.05 s at steps of 0.02 leaves 0.03 and 0.01, which are shown, then
    // -0.01, which is not.
    std::erase_if(gizmos->requests, [](const auto& request) { return request->duration < 0; });
    gizmos->Render();
}

void InitBattleGizmoDrawCmd::Execute() {
    auto world = DungeonService::World();
    world->systemManager->SetSystem(Make<GizmoDrawSystem>(true), GameLoopType::Update, BattleLayer::gizmos);
    auto gizmos = world->CreateEntity()->MakeComponent<GizmoRendererComponent>();
    // From here on ShowGizmo can find the component.
    DungeonService::SetEntry(DungeonBlackBoardName::GIZMOS, gizmos);
}

}
