#include "game/battle/skills/actions/teleport.h"
#include "engine/core/guard.h"
#include "game/battle/battle_utils.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/environment.h"

namespace battle::actions {

namespace {
constexpr float wholeMap = 999;
}

Teleport::Teleport(Ref<battle::EventFrame> frame, Ref<Character> caster, Ref<Environment> world)
    : ef(std::move(frame)),
      teleport(ef->teleport),
      caster(std::move(caster)),
      environment(std::move(world)),
      mostLeftX(environment->MostLeftOfMap() + teleport->padding),
      mostRightX(environment->MostRightOfMap() - teleport->padding) {}

void Teleport::Update(float dt) {
    elapsed += dt;
    if (!targetTracked && elapsed >= teleport->frameToTrackTargetPosition) {
        targetTracked = true;
        TrackTarget();
    }
    if (!notificationPlayed && elapsed >= teleport->notificationFrame) {
        notificationPlayed = true;
        PlayNotification();
    }
}

bool Teleport::PerformTeleport() {
    if (elapsed < ef->Frame()) {
        LogError("Teleport too soon");
        return false;
    }
    if (!NamesOf(teleport->mode).Name(int(teleport->mode)))
        Raise(ErrorKind::NotSupported, "Cannot teleport with mode: " + ToText(teleport->mode));
    if (teleport->mode == TeleportMode::RelativePosition)
        caster->DisplaceBy({caster->FacingDirection() * trackedPosition.x, trackedPosition.y, trackedPosition.z});
    else caster->DisplaceBy(trackedPosition - caster->Position());
    return true;
}

void Teleport::TrackTarget() {
    trackedPosition = FindDestination();
    if (!teleport->lookAtTarget) return;
    if (GetTargetPosition(GetTarget()).x > trackedPosition.x) caster->SetFacingDirectionToRight();
    else caster->SetFacingDirectionToLeft();
}

Vector3 Teleport::FindDestination() const {
    Vector3 here = caster->Position();
    switch (teleport->mode) {
        case TeleportMode::RelativePosition: return teleport->relativePosition;
        case TeleportMode::TargetPosition: return GetTargetPosition(GetTarget());
        case TeleportMode::RandomOnMap: {
            float x = BattleUtils::RandomRange(mostLeftX, mostRightX);
            return {x, environment->GroundOfMap(x), 0};
        }
        case TeleportMode::RandomCornerOfMap:
            return {BattleUtils::RandomRangeInteger(0, 2) == 0 ? mostLeftX : mostRightX, here.y, here.z};
        case TeleportMode::RandomAroundTargetPosition: return GetRandomPositionAroundTarget();
        case TeleportMode::CenterMapRelativePosition: {
            float x = (mostLeftX + mostRightX) * 0.5f + teleport->relativePosition.x;
            return {x < mostLeftX ? mostLeftX : std::min(x, mostRightX), here.y + teleport->relativePosition.y, here.z};
        }
    }
    Raise(ErrorKind::NotSupported, "Cannot calculate track position with mode: " + ToText(teleport->mode));
}

void Teleport::PlayNotification() const {
    if (!teleport->notificationPrefab) return;
    Guard(LogLevel::Error,
          [&] { environment->ObtainSceneObject(teleport->notificationPrefab)->SetPosition(trackedPosition); });
}

Ref<Character> Teleport::GetTarget() const {
    Characters enemies = environment->FindNearbyCharacters(caster, {}, wholeMap,
                                                           {FindingFilter::ExcludeAllies, FindingFilter::ExcludeMe});
    return enemies.empty() ? nullptr : enemies.front();
}

Vector3 Teleport::GetTargetPosition(const Ref<Character>& target) const {
    if (!target) return caster->Position();
    Vector3 position = target->Position();
    if (teleport->isIgnoreTargetY) position.y = caster->SpawnPosition().y;
    return position;
}

int Teleport::GetTargetFacingDirection(const Ref<Character>& target) const {
    return int((target ? target : caster)->FacingDirection());
}

Vector3 Teleport::GetRandomPositionAroundTarget() const {
    Ref<Character> target = GetTarget();
    Vector3 at = GetTargetPosition(target);
    float leftNear = std::max(at.x - teleport->minDistanceToTarget, mostLeftX);
    float leftFar = std::max(at.x - teleport->maxDistanceToTarget, mostLeftX);
    float rightNear = std::min(at.x + teleport->minDistanceToTarget, mostRightX);
    float rightFar = std::min(at.x + teleport->maxDistanceToTarget, mostRightX);
    bool toLeft = IsTeleportToLeftSide(std::abs(leftFar - leftNear), std::abs(rightFar - rightNear),
                                       GetTargetFacingDirection(target), at);
    float x = toLeft ? BattleUtils::RandomRange(leftNear, leftFar) : BattleUtils::RandomRange(rightNear, rightFar);
    return {x, at.y + teleport->offsetY, caster->Position().z};
}

// A side that is certain draws all the same.
bool Teleport::IsTeleportToLeftSide(float leftLength, float rightLength, int targetFacingDirection,
                                    Vector3 targetPos) const {
    switch (teleport->side) {
        case TeleportSide::Front: return BattleUtils::RandomHit(targetFacingDirection == -1 ? 1 : 0);
        case TeleportSide::Behind: return BattleUtils::RandomHit(targetFacingDirection == -1 ? 0 : 1);
        case TeleportSide::Switch: return BattleUtils::RandomHit(targetPos.x > caster->Position().x ? 0 : 1);
        default:
            return BattleUtils::RandomHit(leftLength + rightLength > 0 ? leftLength / (leftLength + rightLength)
                                                                       : 0.5f);
    }
}

}
