/*
 * Gives access to the effect paths kept in the HackToolsForEffector settings, and applies the
 * developer's stat overrides from the same object. All readers go through Get and share that one
 * object, so a record changed or appended by one is seen by the others. Path lookups, including
 * those for widget effects, end in At, which may grow the table even when the caller only reads.
 */
#include "game/battle/effects/effect_table.h"
#include "game/config/stat_block.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace battle {

static Registered<HackToolsForEffector> hackToolsForEffector;

Ref<HackToolsForEffector> HackToolsForEffector::Get() { return Assets::Settings<HackToolsForEffector>(); }

EffectEditorInfo& HackToolsForEffector::At(EffectPathIndex index) {
    auto place = std::size_t(index);
    // With five records, place 5 is appended empty and returned, while 6 raises. A negative index
    // skips the append and turns into a huge unsigned place, so it raises too. Appending can move
    // the records, so don't hold a reference from an earlier call across it.
    if (int(index) >= 0 && place >= EffectEditorInfos.size()) EffectEditorInfos.emplace_back();
    if (place >= EffectEditorInfos.size())
        Raise(ErrorKind::Index, fmt::format("the effect path table has no place {}", int(index)));
    return EffectEditorInfos[place];
}

// Each switched-on value replaces the stat instead of adding to it, so a switch left on with a
// value of 0 sets the stat to 0. Stats added up after this call come on top of the override.
void TestModifyStat(config::EntityAbilities& abilities) {
    const HackToolsForEffector& tuning = *HackToolsForEffector::Get();
    if (tuning.overrideHp) abilities.HP = tuning.maxHp;
    if (tuning.overrideDmgAgainstBoss) abilities.BonusDamageAgainstBoss = tuning.dmgAgainstBoss;
    if (tuning.overrideDodgeChance) abilities.DodgeChance = tuning.dodgeChance;
    if (tuning.overrideLifeOnHit) abilities.BonusHpPerHit = tuning.lifeOnHit;
    if (tuning.overrideBlockChance) abilities.BlockChance = tuning.blockChance;
    if (tuning.overrideBossDamageReduction) abilities.BossDamageReduction = tuning.bossDamageReduction;
    if (tuning.overrideLifePerSecond) abilities.HpRecoveryPerSecond = tuning.lifePerSecond;
    if (tuning.overrideLifeSteal) abilities.LifeSteal = tuning.lifeSteal;
    if (tuning.overrideMissChance) abilities.MissChance = tuning.missChance;
    if (tuning.overrideAttackSpd) abilities.BonusAttackSpeed = tuning.bonusAttackSpd;
    if (tuning.overrideBonusMovSpd) abilities.BonusMovSpd = tuning.bonusMovSpd;
    if (tuning.overrideSkillCritDmg) abilities.SkillCritDamage = tuning.skillCritDMg;
    if (tuning.overrideSkillCritRate) abilities.SkillCritChance = tuning.skillCritRate;
    if (tuning.overrideCritRate) abilities.CritChance = tuning.critRate;
}

Ref<GameObject> InstantiateUIFx(EffectPathIndex index, const Ref<GameObject>& parent, int panelDepthOffset,
                                bool updateRenderQueue) {
    const std::string& path = HackToolsForEffector::Get()->GetEffectPath(index);
    return ui_services::Utils::InstantiateUIFx(path, parent, panelDepthOffset, updateRenderQueue);
}

}
