/*
 * Lowers an action's point when the target's skills or shots threaten the own fighter. For skills,
 * a fixed box is laid around the target at the moment of the cast and tested once. Shots are
 * followed from creation to removal: each gets a box spanning its latest movement, and each step
 * in which one covers the fighter costs points. If the action is a dash to be steered, the shots'
 * likely landing places also choose its side. Removals are gathered first and carried out at the
 * end of the trigger's step.
 */
#include "game/battle/ai/triggers/skill_range.h"
#include "game/battle/ai/actions/dashes.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/effects/gizmos.h"
#include "game/battle/movement/collider_manager.h"
#include "game/battle/skills/core/projectile.h"
#include "game/battle/skills/core/skill.h"
#include <map>

namespace battle {

// The pointer leads into a table that lives as long as the program, so it may be kept. Unknown
// skills give null, which IsInRangeSkill takes as out of range.
const SkillHitBoxInfo* TargetSkillRangeLogic::GetSkillHitBoxInfo(std::string_view skillId) {
    static const std::map<std::string_view, SkillHitBoxInfo> boxes{
        {"1_1_1001", {{1.5f, 3}, {5, 6}}},     {"1_1_1002", {{1, 2}, {5, 4}}},
        {"1_1_1004", {{3, 1}, {7, 6}}},        {"1_1_1005", {{0, 1}, {7, 3}}},
        {"1_1_1006", {{3, 0.75f}, {6, 1.9f}}}, {"2_1_1002", {{6, 0}, {3, 3}}},
        {"2_1_1003", {{4, 0}, {8, 3}}},        {"2_1_1004", {{4.5f, 0}, {12, 6}}},
        {"2_1_1005", {{0, 0}, {12, 12}}},      {"2_1_1006", {{0.25f, 0}, {5.5f, 4}}},
        {"2_1_1007", {{0, 0}, {10, 10}}},      {"3_1_1001", {{5, 1.5f}, {4, 3}}},
        {"3_1_1002", {{3.5f, 2.5f}, {13, 5}}}, {"3_1_1003", {{4, 2.5f}, {12, 5}}},
        {"3_1_1004", {{3.5f, 2.5f}, {7, 5}}},  {"3_1_1005", {{4, 1}, {6, 4}}},
        {"3_1_1006", {{8, 2.5f}, {14, 5}}},    {"3_1_1007", {{0, 0}, {10, 10}}},
        {"4_1_1001", {{2.5f, 2.5f}, {4, 5}}},  {"4_1_1002", {{0, 2}, {9, 4}}},
        {"4_1_1003", {{4.8f, 2}, {9, 4}}},     {"4_1_1004", {{8, 1}, {4.5f, 3}}},
        {"4_1_1005", {{4.5f, 1}, {9, 3}}},     {"4_1_1006", {{3.5f, 2.5f}, {7, 5}}},
    };
    auto known = boxes.find(skillId);
    return known == boxes.end() ? nullptr : &known->second;
}

bool TargetSkillRangeLogic::IsInRangeSkill(const SkillHitBoxInfo* info) const {
    if (!info || !target) return false;
    // The offset is mirrored by the target's facing; height isn't looked at. An offset of 3 and a
    // width of 7 for a target at 10 with negative facing give a centre of 7, and so a range from
    // 3.5 to 10.5, ends included.
    float centre = target.Position().x + info->OffsetPos.x * Sign(target.Facing());
    float x = self.Position().x;
    return centre - info->Size.x * 0.5f <= x && x <= centre + info->Size.x * 0.5f;
}

InTargetSkillRangeTrigger::InTargetSkillRangeTrigger(const Ref<AbsAction>& action,
                                                     const Ref<ActionTriggerConfig>& config)
    : AbsTrigger(action, config) {
    DungeonService::Observer()->ListenOnCastSkill({this, &InTargetSkillRangeTrigger::OnCastSkill});
}

// Judged once for each cast: a fighter who walks into the box later isn't noticed.
void InTargetSkillRangeTrigger::OnCastSkill(int casterId, const std::string& skillId) {
    if (!action->IsTarget(casterId)) return;
    TargetSkillRangeLogic logic(own, action->Target());
    if (logic.IsInRangeSkill(logic.GetSkillHitBoxInfo(skillId))) Deduct();
}

// ---- Shots

using ShotTrigger = InTargetSkillProjectileRangeTrigger;

ShotTrigger::SimulateProjectile::SimulateProjectile(Ref<Skill> skill, Ref<Projectile> shot, Ref<Entity> entity,
                                                    Vector2 hitBoxSize)
    : projectile(std::move(shot)),
      skill(std::move(skill)),
      entity(std::move(entity)),
      hitBoxSize(hitBoxSize),
      currentPos(projectile->Position()) {
    GenerateNextPoint();
}

// The box sits midway between the last two places, with its height along the flight: from (0, 0)
// to (2, 0) its centre is (1, 0). A shot that hasn't moved keeps its former box, and has none
// before its first move.
void ShotTrigger::SimulateProjectile::GenerateNextPoint() {
    if (Vector3 now = projectile->Position(); now != currentPos) {
        Vector3 previousPos = std::exchange(currentPos, now);
        Vector3 direction = currentPos - previousPos;
        info = Info{(currentPos + previousPos) / 2, Quaternion::FromTo({0, 1, 0}, direction), hitBoxSize, direction};
    }
    // Needs no callback, as Update asks the timer itself whether the frame is over.
    timerAction.TimerFrame(1, {});
}

void ShotTrigger::SimulateProjectile::Update(float deltaTime) {
    timerAction.Update(deltaTime);
    // Renewed before the drawing and before the caller's IsCollision, so both see the latest box.
    if (timerAction.IsDone()) GenerateNextPoint();
    if (!info) return;
    auto box = Make<CubeShape>(info->pos, info->hitBox);
    box->SetRotation(info->rotation);
    if (IsCollision()) box->color = Color::Hex(0xff00ff);
    ShowGizmo(box, 0.02f);
}

// Asks which entities the turned box covers and looks for the own fighter among them.
bool ShotTrigger::SimulateProjectile::IsCollision() const {
    if (!info) return false;
    auto covered = ColliderManager::GetEntitiesCollide(info->pos, RectangleCollider{info->hitBox, info->rotation});
    return std::ranges::count(covered, entity) > 0;
}

bool ShotTrigger::SimulateProjectile::IsOrphan() const { return skill->HasEnded() || skill->IsInterrupted(); }

ShotTrigger::InTargetSkillProjectileRangeTrigger(const Ref<AbsAction>& action, const Ref<ActionTriggerConfig>& config)
    : AbsTrigger(action, config), dash(Cast<DashLeftTargetAction>(action)) {
    AllowDirection();
    DungeonService::Observer()->ListenOnCastSkillObject({this, &ShotTrigger::OnCastSkill});
    // OnTrigger takes the leave to steer away after using it, so it has to be renewed at each
    // awakening.
    action->ListenOnAwake({this, &ShotTrigger::AllowDirection});
}

void ShotTrigger::OnCastSkill(int, const std::string& skillId, const Ref<Skill>& skill) {
    // The skill's id decides here and the caster isn't looked at.
    if (skillId != config->skillId || !action->aiComponent->HasItsFighter()) return;
    skill->ListenOnCreateProjectile({this, &ShotTrigger::OnCreateProjectile});
    skill->ListenOnRemoveProjectile({this, &ShotTrigger::OnRemoveProjectile});
}

void ShotTrigger::OnCreateProjectile(const Ref<Skill>& skill, const Ref<Projectile>& projectile) {
    projectiles.push_back(Make<SimulateProjectile>(skill, projectile, own.entity, config->hitBoxSize));
}

void ShotTrigger::OnRemoveProjectile(const Ref<Skill>&, const Ref<Projectile>& projectile) {
    // Only noted here. Erasing at once would upset OnTrigger if a removal came while it walks
    // through the shots.
    removedProjectiles.push_back(projectile);
}

void ShotTrigger::OnTrigger(float deltaTime, float& point) {
    for (const Ref<SimulateProjectile>& shot : projectiles) {
        shot->Update(deltaTime);
        if (!shot->IsCollision()) continue;
        // Taken for each shot that covers the fighter and in each step: two shots with a deduction
        // of 5 cost 10 per step.
        point -= config->pointDeduct;
        // The side is worked out only while steering is allowed. If none can be picked the leave
        // remains, and a later hit may still use it.
        if (auto direction = enableSetDirection ? PickDirection() : std::nullopt) {
            dash->SetDirection(*direction);
            enableSetDirection = false;
        }
    }
    DropRemoved();
}

// The side on which fewer shots will come down, if some will on both.
std::optional<Direction> ShotTrigger::PickDirection() const {
    // How far ahead along its flight a shot is followed, and how near to the fighter it must land
    // to count.
    constexpr float foresight = 20, concern = 3;
    float x = own.Position().x;
    int left = 0, right = 0;
    for (const Ref<SimulateProjectile>& shot : projectiles) {
        const auto& info = shot->GetInfo();
        if (!info) continue;
        RayHit hit = Physics::Raycast(info->pos, info->direction, foresight,
                                      Mask(Layer::Gate, Layer::HardBlock, Layer::SoftBlock));
        // Only landings on the object named "bottom" count; a shot stopped by anything else first
        // is left out.
        if (!hit || hit.collider->gameObject->name != "bottom" || std::abs(hit.point.x - x) > concern) continue;
        ++(hit.point.x < x ? left : right);
    }
    // With shots on one side only nothing is picked, and the dash keeps the direction it has.
    // Otherwise 1 on the left and 2 on the right give Left, and a tie gives Right.
    if (left == 0 || right == 0) return {};
    return left < right ? Direction::Left : Direction::Right;
}

void ShotTrigger::DropRemoved() {
    for (const Ref<Projectile>& removed : removedProjectiles) {
        auto following =
            std::ranges::find_if(projectiles, [&](const auto& shot) { return shot->projectile == removed; });
        // A removed shot may not be in the list, for example when it was dropped as an orphan
        // before.
        if (following != projectiles.end()) projectiles.erase(following);
    }
    removedProjectiles.clear();
    // Catches shots whose skill has ended or was interrupted, even if their removal was never
    // told.
    std::erase_if(projectiles, [](const auto& shot) { return shot->IsOrphan(); });
}

}
