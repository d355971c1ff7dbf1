/*
 * Stores a fighter's skills by role and finds them again by order. Roles with one skill are
 * optionals, where a second Add replaces the first; the others are vectors, where the sequence of
 * Add calls decides which order leads to which skill. The getters raise when a skill is missing,
 * while FindByOrder returns null. Both hand out the stored skill itself rather than a copy, so a
 * later Add or change to the same role can invalidate or alter what a caller still holds.
 */
#include "game/battle/skills/fighter/equipped_skills.h"

namespace battle {
namespace {

const EquippedSkill& Required(const EquippedSkills::Given& skill, const char* failure) {
    if (!skill) Raise(ErrorKind::NullReference, failure);
    return *skill;
}

const EquippedSkill* Find(const std::vector<EquippedSkill>& skills, int index) {
    // The size is cast to int to keep the comparison signed, and a negative index is turned away
    // before it could become a huge size_t.
    return index >= 0 && index < int(skills.size()) ? &skills[std::size_t(index)] : nullptr;
}

const EquippedSkill& AtIndex(const std::vector<EquippedSkill>& skills, int index) {
    auto* skill = Find(skills, index);
    if (!skill) Raise(ErrorKind::Index, fmt::format("index {} is outside of {} skills", index, skills.size()));
    return *skill;
}

const EquippedSkill& AtOrder(const std::vector<EquippedSkill>& skills, int order) {
    // Order 1 is index 0, so order 0 becomes -1, finds nothing and raises.
    auto* skill = Find(skills, order - 1);
    if (!skill) Raise(ErrorKind::Index, "Invalid order of " + std::to_string(order));
    return *skill;
}

}

// Relies on the enum listing each cast next to its release, so that two values in a row share one
// order. Three places after CAST_SKILL1 gives 1 + 3 / 2 = 2, the release of the second skill; two
// places after CAST_SKILL_ANCIENT_1 gives 100 + 2 / 2 = 101.
int EquippedSkills::OrderOf(ActionType action) {
    using enum ActionType;
    if (action < CAST_SKILL1 || action > CAST_SKILL_ANCIENT_2_RELEASE) return 0;
    const bool isAncient = action >= CAST_SKILL_ANCIENT_1;
    const int first = int(isAncient ? CAST_SKILL_ANCIENT_1 : CAST_SKILL1);
    return (isAncient ? firstAncientOrder : 1) + (int(action) - first) / 2;
}

void EquippedSkills::AddCombo(const Given& combo) { combos.push_back(Required(combo, "Combo skill is null")); }
void EquippedSkills::AddDash(const Given& skill) { dash = Required(skill, "Dash is null"); }
void EquippedSkills::AddDashAtk(const Given& skill) { dashAtk = Required(skill, "Dash atk is null"); }
void EquippedSkills::AddJump(const Given& skill) { jump = Required(skill, "Jump is null"); }
void EquippedSkills::Add2ndJump(const Given& skill) { secondJump = Required(skill, "secondJump is null"); }
void EquippedSkills::AddJumpAtk(const Given& jumpAtk) { jumpAtks.push_back(Required(jumpAtk, "Jump is null")); }
void EquippedSkills::AddActive(const Given& active) { actives.push_back(Required(active, "Equip skill is null")); }
void EquippedSkills::AddAncient(const Given& skill) { ancients.push_back(Required(skill, "Ancient skill is null")); }

void EquippedSkills::ChangeActiveSkill(const EquippedSkill& active, int index) {
    // Called only for its check: it raises before the write below could go out of range. The index
    // counts from 0, so index 0 replaces what GetActive(1) returns.
    AtIndex(actives, index);
    actives[std::size_t(index)] = active;
}

const EquippedSkill& EquippedSkills::GetCombo(int order) const { return AtOrder(combos, order); }
const EquippedSkill& EquippedSkills::GetDash() const { return Required(dash, "Dash has not been set"); }
const EquippedSkill& EquippedSkills::GetDashAtk() const { return Required(dashAtk, "Dash atk has not been set"); }
const EquippedSkill& EquippedSkills::GetJump() const { return Required(jump, "Jump has not been set"); }
const EquippedSkill& EquippedSkills::Get2ndJump() const { return Required(secondJump, "secondJump has not been set"); }
const EquippedSkill& EquippedSkills::GetJumpAtk(int order) const { return AtOrder(jumpAtks, order); }
const EquippedSkill& EquippedSkills::GetActive(int order) const { return AtIndex(actives, order - 1); }
const EquippedSkill& EquippedSkills::GetAncient(int order) const {
    // The remainder turns order 100 into index 0 and 101 into index 1.
    return AtIndex(ancients, order % firstAncientOrder);
}

const EquippedSkill* EquippedSkills::FindByOrder(int order) const {
    // Order 0, which OrderOf gives for actions that cast nothing, becomes index -1 here and yields
    // null, so the result of OrderOf can be passed on unchecked.
    return order >= firstAncientOrder ? Find(ancients, order % firstAncientOrder) : Find(actives, order - 1);
}

}
