#pragma once
#include "game/battle/terms/movement_terms.h"
#include "tests/runner/roster.h"

// A shipped fighter uses one skill by the buttons, in a battle of its own, at a foe who only stands there.
namespace soak {
using namespace engine;

struct Trial {
    const runner::ShippedFighter& fighter;
    Ref<battle::SkillConfig> skill;  // none for a weapon's passive
    std::string weaponPassive;       // or this
    battle::Direction facing = battle::Direction::Left;
    bool interrupted = false;
    Vector2 stand{1.5f, fighter.flies ? 1.0f : 0.0f};  // from his foe, and above the road
    int lot = 0;                                       // another one, for what the skill draws
};

// True when it has hit the foe. Fails the run when the buttons don't cast it, when it never ends, and when it leaves
// anything behind.
bool CastActive(const Trial& trial);

// True when it hits the foe although heavy blows meet the caster until then.
bool StrikesUnderBlows(const Trial& trial);

// A monster falls by the skill, or in the middle of it, cursed and frozen. The next of its kind, who gets its model,
// must be as it was.
void FallForTheNext(const Trial& trial);

// A form ends in the middle of the skill, under a curse and, if it faces right, in ice. When its hero takes it again,
// it must be as it was.
void LeaveFormMeanwhile(const Trial& trial);

// A passive answers to blows and wounds, so the two fight.
void BearPassive(const Trial& trial);

}
