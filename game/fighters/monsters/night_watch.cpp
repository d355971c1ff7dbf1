// The Night Watch: a blow with the clock's hand, and its beams.
#include "engine/core/random.h"
#include "game/fighters/monsters/ground_strikes.h"

namespace battle {

namespace {

struct HandInfo {
    RECORD(HandInfo)
    FIELD(float, duration) = 0;  // not read
};

class Monster9003Skill2 : public SkillWith<DefaultMeleeSkill, HandInfo> {
public:
    using SkillWith::SkillWith;
};

struct BeamsInfo : GroundStrikesInfo {
    RECORD(BeamsInfo, GroundStrikesInfo)
    FIELD(int, columnCount) = 0;
    FIELD(float, rangerX) = 0;  // the width of all columns together
};

// Its first Damage frame strikes somewhere in each column about an enemy, its second on the enemy. Give the second a
// later time, or the two trade places.
class Monster9100Skill3 : public Monster75011Skill2 {
public:
    using Extras = BeamsInfo;
    using Monster75011Skill2::Monster75011Skill2;

private:
    void Activate() override {
        Vector3 spot = GetTargetPos();
        float lastOffsetX = -skillInfo.rangerX / 2;
        for (int column = 0; column < skillInfo.columnCount; ++column) {
            float nextOffsetX = lastOffsetX + skillInfo.rangerX / float(skillInfo.columnCount);
            Vector3 place = spot + Vector3(gameRandom.Range(lastOffsetX, nextOffsetX), 0, 0);
            ActivateDamage(place, 0);
            ActivateVfx(place);
            ActivateStartVfx(place);
            lastOffsetX = nextOffsetX;
        }
        ActivateDamage(spot, 1);
        ActivateBreakVfx(spot);
    }

    const BeamsInfo& skillInfo = skillConfig->Extras<BeamsInfo>();
};

}

static const SkillClasses<Monster9003Skill2, Monster9100Skill3> classes;

}
