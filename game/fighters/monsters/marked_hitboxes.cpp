/*
 * Keeps hitboxes standing at fixed places, each with an optional effect as its marker.
 * ScheduleHitbox gives a copy of the pattern to the inner melee skill and returns it; passing that
 * copy to SpawnVfx ties an effect to it. Once the effect has played, OnAfterVfxPlayed files it
 * under its hitbox, and when the hitbox finishes, DespawnMeleeVfx ends it and tells the derived
 * class. The outer skill casts, updates and ends the inner one, so the two run side by side.
 */
#include "game/fighters/monsters/marked_hitboxes.h"
#include "game/battle/skills/projectiles/trajectories.h"

namespace battle {

class MarkedHitboxSkill::CustomMelee : public DefaultMeleeSkill {
public:
    CustomMelee(const Dependencies& dependencies, MarkedHitboxSkill& mainSkill)
        : DefaultMeleeSkill(dependencies), mainSkill(&mainSkill) {}

private:
    // Left alone, a hitbox would follow the caster and turn with him, away from its marker.
    void OnProjectileCreated(const Ref<Projectile>& hitbox) override {
        Vector3 place = mainSkill->hitboxPlaces.at(SkillUtils::GetEventFrameOfProjectile(hitbox).Raw());
        hitbox->SetPosition(place);
        hitbox->SetTrajectory(Make<StandstillTrajectory>(place));
    }

    void OnProjectileFinishEvent(const Ref<Projectile>& hitbox) override {
        DefaultMeleeSkill::OnProjectileFinishEvent(hitbox);
        mainSkill->DespawnMeleeVfx(SkillUtils::GetEventFrameOfProjectile(hitbox), hitbox->Position());
    }

    void PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& damageInfo) override {
        mainSkill->PostModifierInfoAddition(ef, damageInfo);
    }

    MarkedHitboxSkill* mainSkill;  // its owner
};

// The inner skill may only store the reference here, as this object is still being built.
MarkedHitboxSkill::MarkedHitboxSkill(const Dependencies& dependencies)
    : DefaultRangerSkill(dependencies), meleeSkill(Make<CustomMelee>(dependencies, *this)) {}

void MarkedHitboxSkill::OnCast(const Ref<Character>& caster) {
    DefaultRangerSkill::OnCast(caster);
    meleeSkill->OnCast(caster);
}

void MarkedHitboxSkill::OnUpdate(float dt) {
    DefaultRangerSkill::OnUpdate(dt);
    meleeSkill->Update(dt);
}

void MarkedHitboxSkill::Interrupt() {
    DefaultRangerSkill::Interrupt();
    meleeSkill->Interrupt();
    EndMarkers();
}

void MarkedHitboxSkill::OnFinish(const Ref<Character>& caster) {
    DefaultRangerSkill::OnFinish(caster);
    meleeSkill->Finish(caster);
    EndMarkers();
}

Ref<EventFrame> MarkedHitboxSkill::ScheduleHitbox(const Ref<EventFrame>& pattern, float time, Vector3 place) {
    auto hitbox = EventFrame::CloneFromOtherDamageWithMeleeProjectile(pattern);
    hitbox->SetFrame(time);
    hitbox->meleeDamage->meleeStandstillAfterCreation = false;  // would take the place of its own trajectory
    hitboxPlaces[hitbox.Raw()] = place;
    meleeSkill->AddEventFrame(hitbox);
    return hitbox;
}

void MarkedHitboxSkill::SpawnVfx(const Ref<EventFrame>& pattern, float time, Vector3 place,
                                 const Ref<EventFrame>& markedHitbox) {
    if (pattern) DefaultRangerSkill::AddEventFrame(mappingVfxPositions.Plan(pattern, time, {place, markedHitbox}));
}

void MarkedHitboxSkill::OnAfterVfxPlayed(const Ref<EventFrame>& ef, const Ref<GameObject>& vfx) {
    auto placed = mappingVfxPositions.Take(ef);
    if (!placed) return;
    vfx->SetPosition(placed->place);
    if (!placed->markedHitbox) return;
    mappingMeleeFrameToVfxObjects[placed->markedHitbox.Raw()].push_back(PlayedVfx());
    markers.push_back(PlayedVfx());
}

void MarkedHitboxSkill::DespawnMeleeVfx(const Ref<EventFrame>& meleeFrame, Vector3 position) {
    // Taking the entry out makes a second finish do nothing. A hitbox whose marker never played
    // has no entry, so OnMarkedHitboxEnded is not called for it.
    auto own = mappingMeleeFrameToVfxObjects.extract(meleeFrame.Raw());
    if (!own) return;
    const Ref<LentEffect>& first = own.mapped().front();
    // Read before End, while the marker still has its place; for one that no longer shows, the
    // hitbox's place stands in.
    Vector3 markerPlace = first->IsShowing() ? first->object->Position() : position;
    for (const Ref<LentEffect>& marker : own.mapped()) marker->End();
    OnMarkedHitboxEnded(position, markerPlace);
}

void MarkedHitboxSkill::EndMarkers() {
    // From here on, a hitbox that finishes late finds no entry and reports nothing.
    mappingMeleeFrameToVfxObjects.clear();
    // The list still has the markers that ended with their hitbox, so End can reach the same one
    // twice.
    for (const Ref<LentEffect>& marker : std::exchange(markers, {})) marker->End();
}

}
