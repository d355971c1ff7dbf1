#pragma once
#include "engine/core/signal.h"
#include "engine/render/render.h"
#include "game/battle/world/entity_system.h"

// Hit boxes, ranges and aims, drawn over a battle for developers who tune it. Every battle queues them; players see
// none.
namespace battle {

class IShape : public Object {
public:
    static constexpr Color green{0, 1, 0, 1};
    virtual Vector3 GetPos() const = 0;
    virtual Color GetColor() const = 0;
    virtual void SetPos(const Vector3& newPos) = 0;
    virtual void SetRotation(const Quaternion& rotate) = 0;
    virtual void Draw(Canvas&) const {}
};

class CubeShape : public IShape {
public:
    CubeShape(Vector3 pos, Vector3 size, Color color = green, Quaternion rotate = {})
        : size(size), pos(pos), color(color), rotate(rotate) {}
    Vector3 size, pos;
    Color color;
    Quaternion rotate;
    int HitboxId = -1;  // from 0 on it is filled

    void SetSize(Vector2 to) { size = to; }
    Vector3 GetPos() const override { return pos; }
    Color GetColor() const override { return color; }
    void SetPos(const Vector3& newPos) override { pos = newPos; }
    void SetRotation(const Quaternion& to) override { rotate = to; }
    void Draw(Canvas& canvas) const override;
};

class SphereShape : public IShape {
public:
    SphereShape(Vector3 pos, float radius, Color color = green) : radius(radius), pos(pos), color(color) {}
    float radius;
    Vector3 pos;
    Color color;
    int HitboxId = -1;

    Vector3 GetPos() const override { return pos; }
    Color GetColor() const override { return color; }
    void SetPos(const Vector3& newPos) override { pos = newPos; }
    void SetRotation(const Quaternion&) override {}
    void Draw(Canvas& canvas) const override;
};

class LineShape : public IShape {
public:
    LineShape(Vector3 from, Vector3 to, Color color = green) : from(from), to(to), color(color) {}
    Vector3 from, to;
    Color color;

    Vector3 GetPos() const override { return from; }
    Color GetColor() const override { return color; }
    void SetPos(const Vector3&) override {}
    void SetRotation(const Quaternion&) override;  // raises
    void Draw(Canvas& canvas) const override;
};

// The sender may keep the request and change it while it is queued; a duration of 0 ends it with the next step.
class GizmoDrawRequest : public Object {
public:
    GizmoDrawRequest(Ref<IShape> shape, float duration) : shape(std::move(shape)), duration(duration) {}
    Ref<IShape> shape;
    float duration;  // left
};

// Queues a shape in the running battle, if that has gizmos.
Ref<GizmoDrawRequest> ShowGizmo(const Ref<IShape>& shape, float duration);

class SceneGizmoRendererComponent : public Renderer {
    RECORD(SceneGizmoRendererComponent, Renderer)
    static inline bool visible = false;
    std::vector<Ref<IShape>> shapes;

    void SubmitDraw(std::vector<Ref<IShape>> to) { shapes = std::move(to); }
    void Draw(Canvas& canvas) override;
    int Order() const override { return INT_MAX; }
};

class GizmoRendererComponent : public IComponent {
public:
    GizmoRendererComponent();
    std::vector<Ref<GizmoDrawRequest>> requests;
    Ref<SceneGizmoRendererComponent> renderer;
    void Render();
};

// Counts the requests down.
class GizmoDrawSystem : public EntityProcessingSystemWithTime {
public:
    explicit GizmoDrawSystem(bool subscribeSimTime = true);

protected:
    void Process(const Ref<Entity>& entity, float deltaTime) override;
};

// Gives the battle on the blackboard its gizmos.
class InitBattleGizmoDrawCmd : public Command {
public:
    void Execute() override;
};

}
