/*
 * Turns the fields of the stat rows into transfer entries under string keys, and copies basic
 * rows. Each Properties2Map hands its fields over one by one, so a new stat field has no effect on
 * the entries until it gets a line here. Clone goes through one template that makes a row of the
 * caller's own class and copies the fields into it.
 */
#include "game/config/stat_rows.h"

namespace config {

void HeroBasicStats::Properties2Map() {
    // The keys are not spelled like the fields, nor in one style: CritChance goes in as
    // "critchance" but BlockChance as "BlockChance". Take a key over letter by letter.
    AddTransferData("critchance", TransferType::PLUS, CritChance);
    AddTransferData("critDamage", TransferType::PLUS, CritDamage);
    AddTransferData("magicResist", TransferType::PLUS, MagicResist);
    AddTransferData("DmgReduction", TransferType::PLUS, DamageReduction);
    AddTransferData("DmgBlockPerAttack", TransferType::PLUS, DamageBlockPerAttack);
    AddTransferData("MagicDamageBarrier", TransferType::PLUS, MagicDamageBarrier);
    AddTransferData("DmgAmplification", TransferType::PLUS, DamageAmplification);
    AddTransferData("KnockBackWeight", TransferType::PLUS, KnockbackWeight);
    AddTransferData("KnockdownWeight", TransferType::PLUS, KnockdownWeight);
    AddTransferData("atkSpd", TransferType::PLUS, AtkSpd);
    AddTransferData("movSpd", TransferType::PLUS, MovSpd);
    AddTransferData("BlockChance", TransferType::PLUS, BlockChance);
    AddTransferData("dodgeChance", TransferType::PLUS, DodgeChance);
    AddTransferData("skillCritChance", TransferType::PLUS, skillCritChance);
    AddTransferData("skillCritDamage", TransferType::PLUS, skillCritDamage);
    AddTransferData("bonusDamagePvp", TransferType::PLUS, bonusDamagePvp);
}

template <class Row>
static Ref<Row> CopyOf(const Row& row) {
    // Make runs the row's constructor first, so a pet row starts with the pet defaults before
    // CopyFields brings in the source's values.
    auto copy = Make<Row>();
    CopyFields(*copy, row);
    return copy;
}
Ref<HeroBasicStats> HeroBasicStats::Clone() const { return CopyOf(*this); }
// Looks the same as the line above, but the template takes its type from the class of this. The
// inherited version would make a plain HeroBasicStats out of a pet row.
Ref<HeroBasicStats> PetBasicStats::Clone() const { return CopyOf(*this); }

void HeroLevelStats::Properties2Map() {
    AddTransferData("maxHP", TransferType::PLUS, HP);
    AddTransferData("defPw", TransferType::PLUS, Def);
    AddTransferData("atkPw", TransferType::PLUS, Atk);
    // This key and the five below it are also used by HeroBasicStats, so both rows of a fighter
    // feed the same stat.
    AddTransferData("magicResist", TransferType::PLUS, MagicResist);
    AddTransferData("DmgReduction", TransferType::PLUS, DamageReduction);
    AddTransferData("DmgBlockPerAttack", TransferType::PLUS, DamageBlockPerAttack);
    AddTransferData("MagicDamageBarrier", TransferType::PLUS, MagicDamageBarrier);
    AddTransferData("KnockBackWeight", TransferType::PLUS, KnockbackWeight);
    AddTransferData("KnockdownWeight", TransferType::PLUS, KnockdownWeight);
}

}
