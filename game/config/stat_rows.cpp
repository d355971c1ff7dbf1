#include "game/config/stat_rows.h"

namespace config {

void HeroBasicStats::AddTo(EntityAbilities& block) const {
    block.CritChance += CritChance;
    block.CritDamage += CritDamage;
    block.MagicResist += MagicResist;
    block.DamageReduction += DamageReduction;
    block.DamageBlockPerAttack += DamageBlockPerAttack;
    block.MagicDamageBarrier += MagicDamageBarrier;
    block.DamageAmplification += DamageAmplification;
    block.KnockbackWeight += KnockbackWeight;
    block.KnockdownWeight += KnockdownWeight;
    block.AtkSpd += AtkSpd;
    block.MovSpd += MovSpd;
    block.BlockChance += BlockChance;
    block.DodgeChance += DodgeChance;
    block.SkillCritChance += skillCritChance;
    block.SkillCritDamage += skillCritDamage;
    block.BonusDamagePvP += bonusDamagePvp;
}

void HeroLevelStats::AddTo(EntityAbilities& block) const {
    block.HP += HP;
    block.Def += Def;
    block.Atk += Atk;
    block.MagicResist += MagicResist;
    block.DamageReduction += DamageReduction;
    block.DamageBlockPerAttack += DamageBlockPerAttack;
    block.MagicDamageBarrier += MagicDamageBarrier;
    block.KnockbackWeight += KnockbackWeight;
    block.KnockdownWeight += KnockdownWeight;
}

}
