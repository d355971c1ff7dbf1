#pragma once
#include "game/battle/skills/factory/skill_factory.h"

// From authored frames to the event frames that a skill runs. Effects are looked up now, not when a frame fires.
namespace battle {

// Fills the timeline of one new skill.
class FrameConverter {
public:
    // `ownId` is the skill's number under the group and sub id of its caster.
    FrameConverter(const SkillFactorySetup& setup, SkillFactory& factory, const std::string& skillId,
                   const items::SkillConfigId& ownId, const SkillConfig& skillConfig, float timeScale);
    void AddFramesTo(Skill& skill) const;

private:
    void AddDamageFrames(const EventFrameConfig& efc, Skill& skill) const;
    Ref<EventFrame> Convert(const EventFrameConfig& efc, float time) const;  // none: the entry makes no frame
    Ref<EventFrame> WithWorld(Ref<EventFrame> frame) const;
    Vfx VfxOf(const EventFrameConfig& efc) const;
    VfxFollowBone WithEffect(VfxFollowBone vfx) const;
    SfxRandomly InTime(SfxRandomly sfx) const;
    CornerJump InTime(CornerJump jump) const;
    Move MoveOf(const EventFrameConfig& efc) const;
    Jump JumpOf(const EventFrameConfig& efc) const;
    void ApplySignatureJump(Jump& jump) const;
    Teleport TeleportOf(const EventFrameConfig& efc) const;

    const SkillFactorySetup& setup;
    SkillFactory& factory;
    const std::string& skillId;
    const items::SkillConfigId& ownId;
    const SkillConfig& skillConfig;
    float timeScale;
};

bool IsMainCharacterAlive();  // nothing is summoned unless he is
// One of them by chance, with settings of its own.
ProjectileTrajectoryParams CreateProjectileTrajectoryParams(const std::vector<ProjectileTrajectoryConfig>& configs);

}
