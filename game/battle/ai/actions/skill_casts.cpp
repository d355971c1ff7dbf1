/*
 * Casts skills for monsters and heroes by pressing the button of a slot and letting it go again.
 * CastAction holds what both share: a count of two steps that must run out before the action may
 * end, and a release in OnExit if none was sent before. A monster's cast has its slot fixed when
 * it is built and taps the button; a hero's cast looks its slot up by skill id in MapValue and
 * holds the button until it ends. Both start the mind's common cooldown as they begin, and both
 * wait for it in AwakeCondition.
 */
#include "engine/core/log.h"
#include "game/battle/ai/action.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/ai/ai_log.h"
#include "game/battle/battle_utils.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/cooldowns.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/fighter/equipped_skills.h"
#include "game/config/stat_builders.h"

// Actions that press a skill's button. They don't learn whether the cast came about.

namespace battle {

namespace {

// Relies on the press buttons of the slots lying two apart in ActionType: slot 1 gives CAST_SKILL1
// itself, slot 3 the value 4 above it.
ActionType ButtonOfSlot(int order) { return ActionType(int(ActionType::CAST_SKILL1) + 2 * (order - 1)); }

// Lasts two steps, or as long as its exit conditions say, and has let go of its button when it ends.
class CastAction : public AbsAction {
public:
    using AbsAction::AbsAction;

protected:
    void OnChangeToAwake(bool) override {
        hasReleaseInput = false;
        frame = delayFrameRelease;
    }
    // The exit conditions alone are not enough: flag holds the action until CountFrame has run
    // out, so a cast whose conditions are met at once still gets its two steps.
    bool IsExit() const override { return AbsAction::IsExit() && flag; }
    void OnExit() override {
        AbsAction::OnExit();
        if (!hasReleaseInput) body.Press(ReleaseOf(inputSkill));
        flag = false;
    }
    // From 2, the first call leaves 1 and returns false, the second leaves 0, sets flag and
    // returns true. Later calls stop at the first test, so the caller sees true once per run.
    bool CountFrame() {  // true in the last
        if (frame < 1 || --frame > 0) return false;
        return flag = true;
    }

    ActionType inputSkill = ActionType::CAST_SKILL1;
    bool hasReleaseInput = false;

private:
    static constexpr int delayFrameRelease = 2;
    int frame = 1;
    bool flag = false;
};

// Taps one of a monster's slots.
class CastSkillAction : public CastAction {
public:
    CastSkillAction(const Ref<NewMonsterAIComponent>& mind, const Ref<ActionConfig>& config, int order)
        : CastAction(mind, config) {
        inputSkill = ButtonOfSlot(order);
    }
    bool AwakeCondition() override {
        if (!AbsAction::AwakeCondition()) return false;
        // HasInFront is also false without a target, so with this option set the cast needs one.
        if (config->checkisInFrontOf && !body.HasInFront(Target())) return false;
        if (body.IsCasting() || !aiComponent->IsFinishCooldownSkill()) return false;
        // A range of 0 means that distance doesn't matter.
        return config->hasTargetInRangeX == 0 || body.IsWithinX(Target(), config->hasTargetInRangeX);
    }
    float SecondsToBlow() const override {
        const auto* skill = Skill();
        const AIBody target = Target();
        if (!skill || !skill->skillConfig || !target) return 0;
        // Only the distance along x counts, so a target straight above is taken as 0 away.
        return skill->skillConfig->SecondsToBlow(std::abs(target.Position().x - body.Position().x));
    }
    // A shot goes on when its archer is free again.
    bool MayStillStrike() const override {
        const auto* skill = Skill();
        return CastAction::MayStillStrike() || (skill && body.Character().IsSkillOngoing(skill->skillId));
    }

private:
    // The slot is worked back from the button, so inputSkill is the one place that says which
    // skill this is.
    const EquippedSkill* Skill() const { return body.Skills().FindByOrder(EquippedSkills::OrderOf(inputSkill)); }
    void OnExecute() override {
        body.Press(inputSkill);
        aiComponent->SetCooldownAllSkill(config->cooldownAllSkill);
    }
    void OnExecute(float) override {
        if (!CountFrame()) return;
        // Tells OnExit that the release has gone out, or it would send a second one.
        hasReleaseInput = true;
        body.Press(ReleaseOf(inputSkill));
    }
};

// Holds the slot in which a hero had its skill when the battle began.
class McCastSkillAction : public CastAction {
public:
    using CastAction::CastAction;
    bool AwakeCondition() override { return AbsAction::AwakeCondition() && aiComponent->IsFinishCooldownSkill(); }

protected:
    void MapValue() override {
        AbsAction::MapValue();
        skillIdText = config->skillIdText.empty() ? IdByNumber() : config->skillIdText;
        // The slot and the cooldown may go by different ids: a configured skillIdText finds the
        // slot, yet a skillId of 1 or more still names the cooldown.
        cooldownId = config->skillId >= 1 ? IdByNumber() : skillIdText;
        // The search goes down from the last active slot, so the highest wins if an id occurs
        // twice. It ends at 0 when none matches, and the action then stays unavailable.
        int order = body.Skills().GetActiveCount();
        while (order >= 1 && body.Skills().GetActive(order).skillId != skillIdText) --order;
        available = order >= 1 && order <= heroCasts;
        if (available) inputSkill = ButtonOfSlot(order);
    }
    // IsReady is false for a skill without a cooldown, so that case is let through first.
    bool IsEnable() const override { return available && (!body.CooldownOf(cooldownId) || body.IsReady(cooldownId)); }

    void OnExecute() override {
        if (GameAILog::Tools().AI_logChangeState)
            GameAILog::LogAIChangeState("Excute Cast skill: " + skillIdText + " " + aiComponent->mobType);
        aiComponent->SetCooldownAllSkill(config->cooldownAllSkill);
        if (config->changeDirectionToTarget) body.Face(body.Toward(Target()));
    }
    void OnExecute(float) override {
        body.Press(inputSkill);
        CountFrame();
    }
    void OnExit() override {
        // This must run before the flag is set, because CastAction sends the release only while
        // hasReleaseInput is false.
        CastAction::OnExit();
        hasReleaseInput = true;
    }

private:
    // Joins the numbers with underscores: group 3, sub 1 and skill 2 give 3_1_2. The fighter must
    // have hero data.
    std::string IdByNumber() const {
        auto hero = body.HeroData();
        return fmt::format("{}_{}_{}", hero->groupId, hero->subId, config->skillId);
    }
    std::string skillIdText, cooldownId;
    bool available = false;
};

struct McCastSkill7Action : McCastSkillAction {
    using McCastSkillAction::McCastSkillAction;
    void OnExecute() override {
        McCastSkillAction::OnExecute();
        if (body.entity->Group() == BattleUtils::ENEMY_GROUP) Log("cast skill");
    }
};

std::vector<ActionClasses::Class> AllCasts() {
    std::vector<ActionClasses::Class> all{ActionClasses::Of<McCastSkill7Action>(HeroCast(7))};
    for (int n = 1; n <= monsterCasts; ++n)
        all.push_back(ActionClasses::Named<CastSkillAction>(MonsterCast(n), fmt::format("CastSkill{}Action", n), n));
    // Slot 7 is left out because its own class is already in the list. No number is passed on,
    // since a hero's cast finds its slot by id.
    for (int n = 1; n <= heroCasts; ++n)
        if (n != 7)
            all.push_back(ActionClasses::Named<McCastSkillAction>(HeroCast(n), fmt::format("McCastSkill{}Action", n)));
    return all;
}
const ActionClasses classes(AllCasts());

}

}
