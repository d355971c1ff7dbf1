#pragma once
#include "engine/core/ref.h"
#include "game/battle/terms/action_timing.h"
#include "game/battle/terms/action_type.h"
#include <optional>

namespace battle {
using namespace engine;

class SkillConfig;

// One skill in one role, with the timing that its action state needs.
struct EquippedSkill {
    std::string skillId{};
    IgnoreInputWindow ignoreInputWindow{};
    AnimationFrame animationFrame{};
    AcceptInputWindow nextBlow{};  // attack speed doesn't shorten it, for hands stay as slow
    Ref<SkillConfig> skillConfig{};
};

// A fighter's skills by role; running, jumping and plain blows are skills too. Orders count from 1, those of ancient
// skills from 100. Adding none raises, and so does asking for what was never added.
class EquippedSkills : public RegionObject {
public:
    using Given = std::optional<EquippedSkill>;
    static constexpr int firstAncientOrder = 100;
    static int OrderOf(ActionType action);  // of the skill that it casts or lets go; 0 for other actions

    void AddCombo(const Given& combo);
    void AddDash(const Given& dash);
    void AddDashAtk(const Given& dashAtk);
    void AddJump(const Given& jump);
    void Add2ndJump(const Given& jump);
    void AddJumpAtk(const Given& jumpAtk);
    void AddActive(const Given& active);
    void AddAncient(const Given& ancient);
    void ChangeActiveSkill(const EquippedSkill& active, int index);

    const EquippedSkill& GetCombo(int order) const;
    const EquippedSkill& GetDash() const;
    const EquippedSkill& GetDashAtk() const;
    const EquippedSkill& GetJump() const;
    const EquippedSkill& Get2ndJump() const;
    const EquippedSkill& GetJumpAtk(int order) const;
    const EquippedSkill& GetActive(int order) const;
    const EquippedSkill& GetAncient(int order) const;
    const EquippedSkill* FindByOrder(int order) const;  // the active or ancient skill, or none

    int ComboCount() const { return int(combos.size()); }
    int JumpAtkCount() const { return int(jumpAtks.size()); }
    int GetActiveCount() const { return int(actives.size()); }
    int GetAncientCount() const { return int(ancients.size()); }
    bool HasDash() const { return dash.has_value(); }
    bool HasDashAtk() const { return dashAtk.has_value(); }
    bool HasJump() const { return jump.has_value(); }
    bool Has2ndJump() const { return secondJump.has_value(); }

private:
    std::vector<EquippedSkill> combos, jumpAtks, actives, ancients;
    std::optional<EquippedSkill> dash, dashAtk, jump, secondJump;
};

}
