#pragma once
#include "game/battle/skills/core/environment.h"
#include "game/battle/skills/core/frame_records.h"

// What skills show of themselves.
namespace battle {

class GizmoDrawRequest;
class Projectile;

// One showing of a pooled effect. It goes back as it came, and is left alone from then on: it may serve someone else.
class LentEffect : public RegionObject {
public:
    explicit LentEffect(Ref<GameObject> object);
    static Ref<LentEffect> Of(Environment& environment, const std::string& path, Vector3 place = {});

    const Ref<GameObject> object;
    bool IsShowing() const { return object && !isReturned; }

    // Effects are drawn for a caster facing left. These turn one to the right.
    bool Flip();  // false: it has no ParticleRotation
    void MirrorFirstChild();

    void AttachTo(const Ref<GameObject>& holder);  // at its origin, until the end
    void PutOn(const Ref<GameObject>& model);      // it moves with a fighter, and is seen where he is

    void End();

private:
    void Detach();
    void Undo();

    Ref<GameObject> home;  // its parent in the pool
    Vector3 ownAngles, ownScale;
    bool hasOwnMotion = false;
    bool isAttached = false;
    Ref<GameObject> child;
    Vector3 childPosition, childAngles, childScale;
    bool isFlipped = false, isReturned = false;
};

// Ends it, if there is one.
inline void EndEffect(Ref<LentEffect>& effect) {
    if (auto shown = std::exchange(effect, nullptr)) shown->End();
}

// Points a pooled effect that has a ParticleRotation along a velocity, until it goes back.
void RotateEffectAlong(const Ref<GameObject>& effect, Vector2 velocity);

// The point to which the offset of a Vfx frame is added.
Vector3 OriginOfVfx(const Vfx& vfx, const Ref<Character>& caster, const Ref<Environment>& environment);

// The debug shapes of one cast's hitboxes.
class HitboxGizmos {
public:
    void Add(const Ref<Projectile>& hitbox, const Ref<GizmoDrawRequest>& request);
    void FollowHitboxes();
    void Clear();

private:
    struct Shown {
        Ref<Projectile> hitbox;
        Ref<GizmoDrawRequest> request;
    };
    std::vector<Shown> shown;
};

}
