#pragma once
#include "engine/scene/scene.h"
#include "game/battle/terms/effect_path_index.h"

namespace config {
class EntityAbilities;
}

namespace battle {
using namespace engine;

struct CharOffset {
    RECORD(CharOffset)
    FIELD(int, groupId) = 0;
    FIELD(int, subId) = 0;
    FIELD(Vector3, offset);
};

struct CharScale {
    RECORD(CharScale)
    FIELD(int, groupId) = 0;
    FIELD(int, subId) = 0;
    FIELD(Vector3, scale) = {1, 1, 1};
};

struct JointInfo {
    RECORD(JointInfo)
    FIELD(std::string, jointName);
};

// An effect that no skill names, and how it sits on a character.
struct EffectEditorInfo {
    RECORD(EffectEditorInfo)
    FIELD(std::string, path);  // empty: there is none
    FIELD(StatusEffectLayer, effectPos) = StatusEffectLayer::Ground;
    FIELD(int, durationInFrames) = 0;
    FIELD(int, startAtFrame) = 0;
    FIELD(std::vector<CharOffset>, offsets);
    FIELD(std::vector<JointInfo>, jointInfos);
    FIELD(std::vector<CharScale>, scaleInfos);
    FIELD(std::string, name);  // of its place, for people who edit the table
};

// The effect path table, behind switches and values with which a developer can overrule a hero's stats.
class HackToolsForEffector : public Object {
    RECORD(HackToolsForEffector)
    FIELD(bool, overrideDamage) = false;
    FIELD(bool, overrideCritRate) = false;
    FIELD(bool, overrideHp) = false;
    FIELD(bool, overrideDodgeChance) = false;
    FIELD(bool, overrideDmgAgainstBoss) = false;
    FIELD(bool, overrideLifeOnHit) = false;
    FIELD(bool, overrideBlockChance) = false;
    FIELD(bool, overrideBossDamageReduction) = false;
    FIELD(bool, overrideLifePerSecond) = false;
    FIELD(bool, overrideLifeSteal) = false;
    FIELD(bool, overrideMissChance) = false;
    FIELD(bool, overrideAttackSpd) = false;
    FIELD(bool, overrideBonusMovSpd) = false;
    FIELD(bool, overrideSkillCritRate) = false;
    FIELD(bool, overrideSkillCritDmg) = false;
    FIELD(bool, overrideAutoPlay) = false;
    FIELD(bool, overrideMaxPotion) = false;
    FIELD(bool, overridePotion) = false;
    FIELD(float, damage) = 0;
    FIELD(float, critRate) = 0;
    FIELD(float, maxHp) = 0;
    FIELD(float, dodgeChance) = 0;
    FIELD(float, dmgAgainstBoss) = 0;
    FIELD(float, lifeOnHit) = 0;
    FIELD(float, blockChance) = 0;
    FIELD(float, bossDamageReduction) = 0;
    FIELD(float, lifePerSecond) = 0;
    FIELD(float, lifeSteal) = 0;
    FIELD(float, missChance) = 0;
    FIELD(float, bonusAttackSpd) = 0;
    FIELD(float, bonusMovSpd) = 0;
    FIELD(float, skillCritRate) = 0;
    FIELD(float, skillCritDMg) = 0;
    FIELD(int, maxPotion) = 0;
    FIELD(int, potion) = 1000;
    FIELD(bool, skillNoCooldown) = false;
    FIELD(bool, playerCorpse) = false;
    FIELD(bool, autoPlay) = false;
    FIELD(bool, disableEenemyAI) = false;
    FIELD(bool, disableArenaRune) = false;
    FIELD(bool, disableBossCameraEffect) = false;
    FIELD(bool, disableArenaStartEffect) = false;
    FIELD(std::vector<EffectEditorInfo>, EffectEditorInfos);  // by EffectPathIndex

    static Ref<HackToolsForEffector> Get();

    // The place right behind the last gets an empty record; any further one raises.
    const EffectEditorInfo& GetEffectEditorInfo(EffectPathIndex index) { return At(index); }
    const std::string& GetEffectPath(EffectPathIndex index) { return At(index).path; }
    void UpdateEffectEditorInfo(EffectPathIndex index, EffectEditorInfo info) { At(index) = std::move(info); }

private:
    EffectEditorInfo& At(EffectPathIndex index);
};

void TestModifyStat(config::EntityAbilities& abilities);  // the overrides that are switched on

// An effect of the table among widgets, so far above its panel's own.
Ref<GameObject> InstantiateUIFx(EffectPathIndex index, const Ref<GameObject>& parent, int panelDepthOffset,
                                bool updateRenderQueue);

}
