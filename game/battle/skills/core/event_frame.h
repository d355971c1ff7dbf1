#pragma once
#include "game/battle/skills/core/buffs.h"
#include "game/battle/skills/core/camera_fx.h"
#include "game/battle/skills/core/damage_records.h"
#include "game/battle/skills/core/frame_records.h"

namespace battle {

class EntityWorld;

// One entry of a skill's timeline: what to do, with which values, how many seconds after the cast.
//     auto lunge = EventFrame::OfMove(0.2f, {.distance = 3, .endFrame = 0.5f});
//     lunge->move->distance *= 2;
class EventFrame : public RegionObject {
public:
    static Ref<EventFrame> OfDamageWithMeleeProjectile(float frame, MeleeDamage values);
    static Ref<EventFrame> OfDamageWithRangerProjectile(float frame, RangerDamage values);
    static Ref<EventFrame> OfVfx(float frame, Vfx values);
    static Ref<EventFrame> OfSfx(float frame, Sfx values);
    static Ref<EventFrame> OfMaterial(float frame, SkillMaterial values);
    static Ref<EventFrame> OfSpawnMonster(float frame, SpawnMonster values);
    static Ref<EventFrame> OfMove(float frame, Move values);
    static Ref<EventFrame> OfJump(float frame, Jump values);
    static Ref<EventFrame> OfMoveTowardTarget(float frame, MoveTowardDirection values);
    static Ref<EventFrame> OfTeleport(float frame, Teleport values);
    static Ref<EventFrame> OfDisableCollider(float frame, DisableCollider values);
    static Ref<EventFrame> OfCameraFx(float frame, Ref<CameraFx> values);
    static Ref<EventFrame> OfBuff(float frame, Payload<Buff> values);
    static Ref<EventFrame> OfCornerJump(float frame, CornerJump values);
    static Ref<EventFrame> OfMoveUsingSpeed(float frame, MoveUsingSpeed values);
    static Ref<EventFrame> OfFlyUpward(float frame, FlyUpward values);
    static Ref<EventFrame> OfDrag(float frame, Drag values);
    static Ref<EventFrame> OfVfxFollowBone(float frame, VfxFollowBone values);
    static Ref<EventFrame> OfSfxRandomly(float frame, SfxRandomly values);
    static Ref<EventFrame> OfForceStopMove(float frame, ForceStopMove values);
    static Ref<EventFrame> OfPlayAnimation(float frame, PlayAnimation values);
    static Ref<EventFrame> OfSuicide(float frame, Suicide values);

    // A copy has the same time and its own values, but for a buff, which it shares. It has no entity world.
    static Ref<EventFrame> CloneFromOtherDamageWithMeleeProjectile(const Ref<EventFrame>& other);
    static Ref<EventFrame> CloneFromOtherDamageWithRangerProjectile(const Ref<EventFrame>& other);
    static Ref<EventFrame> CloneFromOtherVfx(const Ref<EventFrame>& other);
    static Ref<EventFrame> CloneFromOtherVfxEventFrame(const Ref<EventFrame>& vfxEventFrame);  // picks its effect anew
    static Ref<EventFrame> CloneFromOtherTeleport(const Ref<EventFrame>& other);
    static Ref<EventFrame> CloneFromOtherBuff(const Ref<EventFrame>& other);
    static Ref<EventFrame> CloneFromOtherVfxFollowBone(const Ref<EventFrame>& other);

    EventFrame(EventType type, float frame) : type(type), frame(frame) {}

    EventType Type() const { return type; }
    float Frame() const { return frame; }
    void SetFrame(float seconds) { frame = seconds; }
    void ReduceFrameBy(float seconds) { frame = std::max(0.0f, frame - seconds); }

    // Only the record of the frame's type is there.
    Payload<Damage> damage;
    Payload<MeleeDamage> meleeDamage;    // the same record as `damage`, if it is a melee one
    Payload<RangerDamage> rangerDamage;  // the same record as `damage`, if it is a ranger one
    Payload<Vfx> vfx;
    Payload<Sfx> sfx;
    Payload<SkillMaterial> skillMaterial;
    Payload<SpawnMonster> spawnMonster;
    Payload<Move> move;
    Payload<Jump> jump;
    Payload<MoveTowardDirection> moveTowardDirection;
    Payload<Teleport> teleport;
    Payload<DisableCollider> disableCollider;
    Ref<CameraFx> cameraFx;
    Payload<Buff> buff;
    Payload<CornerJump> cornerJump;
    Payload<MoveUsingSpeed> moveUsingSpeed;
    Payload<FlyUpward> flyUpward;
    Payload<Drag> drag;
    Payload<VfxFollowBone> vfxFollowBone;
    Payload<SfxRandomly> sfxRandomly;
    Payload<ForceStopMove> forceStopMove;
    Payload<PlayAnimation> playAnimation;
    Payload<Suicide> suicide;

    Ref<EntityWorld> entityWorld;  // needed by Move, CornerJump, Drag and ForceStopMove frames

private:
    EventType type;
    float frame;
};

}
