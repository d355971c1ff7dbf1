/*
 * Turns a kept sample shot into a shower of copies, scheduled when the skill is cast.
 * AddEventFrame must have received a ranged shot before OnCast, as the copies are cloned from it.
 * OnCast lays out the columns, and each copy then draws a frame, a velocity and a column. Its
 * start is stored in copies and applied once its projectile is created.
 */
#include "game/fighters/heroes/volley.h"
#include "game/battle/battle_utils.h"

namespace battle {

void Character2Skill5::AddEventFrame(const Ref<EventFrame>& eventFrame) {
    const bool isShot = eventFrame->damage && eventFrame->damage->projectileType == ProjectileType::Ranger;
    // The first shot alone is held back; the copies come through here too and go on to the base.
    if (isShot && !sampleEventFrame) sampleEventFrame = eventFrame;
    else DefaultSkill::AddEventFrame(eventFrame);
}

void Character2Skill5::OnCast(const Ref<Character>& caster) {
    DefaultRangerSkill::OnCast(caster);
    caster->QueueAnimation("Idle");
    posToFill = pos = Random(0, info.amplitude, info.density);
    const int count = BattleUtils::RandomRangeInteger(info.numberOfProjectile.at(0), info.numberOfProjectile.at(1));
    for (int i = 0; i < count; ++i) ScheduleCopy();
}

std::vector<float> Character2Skill5::Random(float center, float width, int count) {
    if (count == 1) return {center};
    std::vector<float> columns;
    // A width of 8 round 0 with 5 columns gives -4, -2, 0, 2 and 4. A single column has returned
    // already, so the divisor is not 0.
    for (int i = 0; i < count; ++i) columns.push_back(center - width / 2 + float(i) * width / float(count - 1));
    return columns;
}

void Character2Skill5::ScheduleCopy() {
    const int frame = BattleUtils::RandomRangeInteger(info.frame.at(0), info.frame.at(1));
    const float forward = BattleUtils::RandomRange(info.velocity.at(0).x, info.velocity.at(1).x);
    const float upward = BattleUtils::RandomRange(info.velocity.at(0).y, info.velocity.at(1).y);
    const Vector2 velocity{forward * character->FacingDirection(), upward};
    auto copy = EventFrame::CloneFromOtherDamageWithRangerProjectile(sampleEventFrame);
    copy->SetFrame(SecondsOf(frame));
    copy->rangerDamage->rangerProjectileVelocity = velocity;
    AddEventFrame(copy);
    copies.push_back({copy, RandomPosition(velocity)});
}

float Character2Skill5::DrawColumn() {
    if (posToFill.empty()) return pos.at(std::size_t(BattleUtils::RandomRangeInteger(0, int(pos.size()))));
    const auto drawn = posToFill.begin() + BattleUtils::RandomRangeInteger(0, int(posToFill.size()));
    const float column = *drawn;
    posToFill.erase(drawn);
    return column;
}

// So far back that a shot comes down on its column.
Vector2 Character2Skill5::RandomPosition(Vector2 velocity) {
    const float column = DrawColumn();
    // At a steady velocity of (3, -6) a fall from 8 carries the shot 4 forward, so drift is -4.
    const float drift = velocity.y != 0 ? std::abs(velocity.x) * info.centerOffset.y / velocity.y : 0;
    const float ahead = (drift + info.centerOffset.x) * character->FacingDirection();
    return CenterPivot() + Vector2(column + ahead, info.centerOffset.y);
}

void Character2Skill5::OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>&) {
    const auto copy = std::ranges::find(copies, SkillUtils::GetEventFrameOfProjectile(projectile), &Copy::ef);
    if (copy != copies.end()) projectile->SetPosition(copy->position);
}

}
