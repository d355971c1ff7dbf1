#pragma once
#include "game/battle/skills/actions/action.h"

namespace battle::actions {

// Runs from the cast on: at one moment it decides where the caster will go, at another it marks the place,
// and when its frame fires it takes him there.
class Teleport : public Action {
public:
    Teleport(Ref<battle::EventFrame> ef, Ref<Character> caster, Ref<Environment> environment);
    void Update(float dt) override;
    bool PerformTeleport();  // false, with a line in the log, when the skill's clock has jumped ahead of its own
    const Ref<battle::EventFrame>& EventFrame() const { return ef; }

private:
    void TrackTarget();
    Vector3 FindDestination() const;
    void PlayNotification() const;
    Ref<Character> GetTarget() const;
    Vector3 GetTargetPosition(const Ref<Character>& target) const;
    int GetTargetFacingDirection(const Ref<Character>& target) const;
    Vector3 GetRandomPositionAroundTarget() const;
    bool IsTeleportToLeftSide(float leftLength, float rightLength, int targetFacingDirection, Vector3 targetPos) const;

    Ref<battle::EventFrame> ef;
    Payload<battle::Teleport> teleport;
    Ref<Character> caster;
    Ref<Environment> environment;
    float mostLeftX;
    float mostRightX;
    float elapsed = 0;
    bool targetTracked = false;
    bool notificationPlayed = false;
    Vector3 trackedPosition;  // of a relative teleport: the offset
};

}
