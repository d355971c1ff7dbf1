/*
 * Builds the entries of a skill's timeline, pairing each event type with the record slot that
 * belongs to it. The makers pass their values to one helper that creates the frame and fills the
 * slot; damage takes a step more, so that it can also be read without knowing its kind. An effect
 * is picked when its frame is made, a random sound only when it is asked for. Copies go back
 * through the makers, which therefore apply their changes again; CloneFromOtherVfx alone goes
 * round its maker, to keep the effect already picked.
 */
#include "game/battle/skills/core/event_frame.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "game/app/service.h"

namespace battle {

namespace {

// Which effect or sound is played never touches the battle's own draws.
template <class T>
T AnyOf(const std::vector<T>& choices) {
    // Seeded once, at the first pick. Being static in a template, it exists once per type of
    // choice, so prefabs and paths draw from separate sequences.
    static Random looks(int(Time::Utc() / 10000));
    // An empty list gives a default T instead of a draw. With three choices the call is Range(0,
    // 3), and the index has to be 0, 1 or 2, as the vector does not check it.
    return choices.empty() ? T() : choices[std::size_t(looks.Range(0, int(choices.size())))];
}

// Slot and Values are deduced apart, because most slots are a Payload while the value is the bare
// record. The type and the slot must match; nothing here compares them.
template <class Slot, class Values>
Ref<EventFrame> Of(EventType type, float time, Slot EventFrame::*slot, Values values) {
    auto frame = Make<EventFrame>(type, time);
    (*frame).*slot = std::move(values);
    return frame;
}

template <class Record>
Ref<EventFrame> OfDamage(float time, Payload<Record> EventFrame::*slot, Record values) {
    auto frame = Of(EventType::Damage, time, slot, std::move(values));
    // Reads the slot, not `values`, which has been moved from by now. Both handles then lead to
    // one record, so a change through either shows in the other.
    frame->damage = (*frame).*slot;
    return frame;
}

template <class Record>
const Record& DamageOfKind(const Payload<Record>& record) {
    // The slot is empty if the frame is of another type or holds the other kind of damage.
    if (!record) Raise(ErrorKind::InvalidCast, "The event frame holds no " + TypeName(typeid(Record)));
    return *record;
}

}

Ref<GameObject> Vfx::RandomPrefab() const { return AnyOf(vfxPrefabs); }

// Draws anew at each call, so one frame can give a different sound each time. Without paths the
// result has an empty path but keeps the speed.
Sfx SfxRandomly::RandomSfx() const { return {AnyOf(paths), speed}; }

Ref<EventFrame> EventFrame::OfDamageWithMeleeProjectile(float frame, MeleeDamage values) {
    // Overrides the caller's count: 3 becomes 1. A ranger record keeps its own.
    values.projectileCount = 1;
    return OfDamage(frame, &EventFrame::meleeDamage, std::move(values));
}

Ref<EventFrame> EventFrame::OfDamageWithRangerProjectile(float frame, RangerDamage values) {
    return OfDamage(frame, &EventFrame::rangerDamage, std::move(values));
}

Ref<EventFrame> EventFrame::OfVfx(float frame, Vfx values) {
    // Replaces a prefab set by the caller, even with an empty one if vfxPrefabs is empty. The
    // choice then stays fixed for this frame.
    values.vfxPrefab = values.RandomPrefab();
    return Of(EventType::Vfx, frame, &EventFrame::vfx, std::move(values));
}

Ref<EventFrame> EventFrame::OfSfx(float frame, Sfx values) {
    return Of(EventType::Sfx, frame, &EventFrame::sfx, std::move(values));
}

Ref<EventFrame> EventFrame::OfMaterial(float frame, SkillMaterial values) {
    return Of(EventType::Material, frame, &EventFrame::skillMaterial, std::move(values));
}

Ref<EventFrame> EventFrame::OfSpawnMonster(float frame, SpawnMonster values) {
    return Of(EventType::SpawnMonster, frame, &EventFrame::spawnMonster, std::move(values));
}

// Leaves entityWorld unset, so it has to be assigned before the frame is used.
Ref<EventFrame> EventFrame::OfMove(float frame, Move values) {
    return Of(EventType::Move, frame, &EventFrame::move, std::move(values));
}

Ref<EventFrame> EventFrame::OfJump(float frame, Jump values) {
    return Of(EventType::Jump, frame, &EventFrame::jump, std::move(values));
}

// Here the event type and its slot differ in name.
Ref<EventFrame> EventFrame::OfMoveTowardTarget(float frame, MoveTowardDirection values) {
    return Of(EventType::MoveTowardTarget, frame, &EventFrame::moveTowardDirection, std::move(values));
}

Ref<EventFrame> EventFrame::OfTeleport(float frame, Teleport values) {
    return Of(EventType::Teleport, frame, &EventFrame::teleport, std::move(values));
}

Ref<EventFrame> EventFrame::OfDisableCollider(float frame, DisableCollider values) {
    return Of(EventType::DisableCollider, frame, &EventFrame::disableCollider, std::move(values));
}

Ref<EventFrame> EventFrame::OfCameraFx(float frame, Ref<CameraFx> values) {
    return Of(EventType::CameraFx, frame, &EventFrame::cameraFx, std::move(values));
}

Ref<EventFrame> EventFrame::OfBuff(float frame, Payload<Buff> values) {
    return Of(EventType::Buff, frame, &EventFrame::buff, std::move(values));
}

Ref<EventFrame> EventFrame::OfCornerJump(float frame, CornerJump values) {
    return Of(EventType::CornerJump, frame, &EventFrame::cornerJump, std::move(values));
}

Ref<EventFrame> EventFrame::OfMoveUsingSpeed(float frame, MoveUsingSpeed values) {
    return Of(EventType::MoveUsingSpeed, frame, &EventFrame::moveUsingSpeed, std::move(values));
}

Ref<EventFrame> EventFrame::OfFlyUpward(float frame, FlyUpward values) {
    return Of(EventType::FlyUpward, frame, &EventFrame::flyUpward, std::move(values));
}

Ref<EventFrame> EventFrame::OfDrag(float frame, Drag values) {
    return Of(EventType::Drag, frame, &EventFrame::drag, std::move(values));
}

Ref<EventFrame> EventFrame::OfVfxFollowBone(float frame, VfxFollowBone values) {
    return Of(EventType::VfxFollowBone, frame, &EventFrame::vfxFollowBone, std::move(values));
}

Ref<EventFrame> EventFrame::OfSfxRandomly(float frame, SfxRandomly values) {
    return Of(EventType::SfxRandomly, frame, &EventFrame::sfxRandomly, std::move(values));
}

Ref<EventFrame> EventFrame::OfForceStopMove(float frame, ForceStopMove values) {
    return Of(EventType::ForceStopMove, frame, &EventFrame::forceStopMove, std::move(values));
}

Ref<EventFrame> EventFrame::OfPlayAnimation(float frame, PlayAnimation values) {
    return Of(EventType::PlayAnimation, frame, &EventFrame::playAnimation, std::move(values));
}

Ref<EventFrame> EventFrame::OfSuicide(float frame, Suicide values) {
    return Of(EventType::Suicide, frame, &EventFrame::suicide, std::move(values));
}

// The time is the current one: a frame at 0.5 reduced by 0.2 is copied at 0.3. The by-value
// parameter copies the record, and `damage` is linked to that copy.
Ref<EventFrame> EventFrame::CloneFromOtherDamageWithMeleeProjectile(const Ref<EventFrame>& other) {
    return OfDamageWithMeleeProjectile(other->frame, DamageOfKind(other->meleeDamage));
}

Ref<EventFrame> EventFrame::CloneFromOtherDamageWithRangerProjectile(const Ref<EventFrame>& other) {
    return OfDamageWithRangerProjectile(other->frame, DamageOfKind(other->rangerDamage));
}

Ref<EventFrame> EventFrame::CloneFromOtherVfx(const Ref<EventFrame>& other) {
    // Calls Of directly, since OfVfx would pick again. The source must be a Vfx frame.
    return Of(EventType::Vfx, other->frame, &EventFrame::vfx, *other->vfx);
}

Ref<EventFrame> EventFrame::CloneFromOtherVfxEventFrame(const Ref<EventFrame>& vfxEventFrame) {
    // Comes first because the next line already reads through the reference.
    app::NotNullReference::Check(vfxEventFrame, "vfxEventFrame");
    if (vfxEventFrame->type != EventType::Vfx) Raise(ErrorKind::InvalidOperation, "Invalid vfx event frame");
    return OfVfx(vfxEventFrame->frame, *vfxEventFrame->vfx);
}

Ref<EventFrame> EventFrame::CloneFromOtherTeleport(const Ref<EventFrame>& other) {
    return OfTeleport(other->frame, *other->teleport);
}

Ref<EventFrame> EventFrame::CloneFromOtherBuff(const Ref<EventFrame>& other) {
    // Hands on the handle, so changing the buff through the copy changes it for the source too.
    return OfBuff(other->frame, other->buff);
}

Ref<EventFrame> EventFrame::CloneFromOtherVfxFollowBone(const Ref<EventFrame>& other) {
    return OfVfxFollowBone(other->frame, *other->vfxFollowBone);
}

}
