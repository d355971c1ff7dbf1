#pragma once
#include "game/fighters/generic/skill_parts.h"

namespace battle {

// A shooting skill that also leaves hitboxes standing in the world. Each may have an effect as its marker, which
// lasts as long as it does. The hitboxes belong to an inner melee skill that lives and ends with this one.
class MarkedHitboxSkill : public DefaultRangerSkill {
public:
    explicit MarkedHitboxSkill(const Dependencies& dependencies);

    void OnCast(const Ref<Character>& caster) override;
    void Interrupt() override;
    void OnFinish(const Ref<Character>& caster) override;

protected:
    // Schedule copies of a pattern; places are in the world. Without a pattern there is no effect.
    Ref<EventFrame> ScheduleHitbox(const Ref<EventFrame>& pattern, float time, Vector3 place);
    void SpawnVfx(const Ref<EventFrame>& pattern, float time, Vector3 place, const Ref<EventFrame>& markedHitbox = {});

    // Its markers have gone by then.
    virtual void OnMarkedHitboxEnded(Vector3 hitboxPlace, Vector3 markerPlace) = 0;

    void OnUpdate(float dt) override;
    void OnAfterVfxPlayed(const Ref<EventFrame>& ef, const Ref<GameObject>& vfx) override;

private:
    class CustomMelee;
    struct PlacedVfx {
        Vector3 place;
        Ref<EventFrame> markedHitbox;
    };

    void DespawnMeleeVfx(const Ref<EventFrame>& meleeFrame, Vector3 position);
    void EndMarkers();

    Ref<DefaultMeleeSkill> meleeSkill;
    std::map<const EventFrame*, Vector3> hitboxPlaces;
    PlannedEffects<PlacedVfx> mappingVfxPositions;
    std::map<const EventFrame*, std::vector<Ref<LentEffect>>> mappingMeleeFrameToVfxObjects;
    std::vector<Ref<LentEffect>> markers;  // all of them, oldest first
};

}
