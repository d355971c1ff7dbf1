#pragma once
#include "engine/core/ref.h"
#include "game/battle/terms/damage_terms.h"

namespace battle {
using namespace engine;

class Character;
class EventFrame;
class Skill;

// The ear of a passive skill: it hears what happens to the skill and its caster, and acts on one kind of event.
class EventTrigger : public RegionObject {
public:
    virtual void OnCreated(const Ref<Skill>& /*skill*/) {}
    virtual void OnEventFrameAdd(const Ref<EventFrame>& /*ef*/) {}
    virtual void OnUpdate(float /*dt*/) {}
    virtual void OnBeHit(const Ref<Character>& /*byCaster*/) {}
    virtual void OnHitTarget(const Ref<Character>& /*target*/, DamageSource /*source*/) {}
    virtual void OnProjectileLaunch(const Ref<Skill>& /*bySkill*/) {}
    virtual void OnSkillCast(const Ref<Skill>& /*skill*/) {}
    virtual void OnInterrupt() {}
    virtual void OnSkillEnd() {}  // the last it hears, whether or not it was interrupted
};

}
