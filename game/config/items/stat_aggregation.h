#pragma once
#include "game/config/stat_block.h"
#include "game/records/items/equipment.h"
#include "game/records/items/hero_skills.h"

namespace config {
class MasteryConfig;
class PetData;

// What adds to a fighter's level and base rows. Each changes the block in place, and nothing is remembered.
namespace EntityStatMapTool {

void AddStat(items::StatType type, double value, EntityAbilities& block);  // skills' critical stats add nothing
void BonusStatsFromEquipment(const items::EquipmentCollectData& item, EntityAbilities& block);  // with its runes
void BonusStatsFromRunes(const items::EquipmentCollectData& item, EntityAbilities& block);
void BonusStatsFromPassiveSkills(EntityAbilities& block, const items::EquipmentCollectData& item, int groupId,
                                 int subId);
void BonusStatFromMastery(EntityAbilities& block, const items::MasteryData& trained, const MasteryConfig& table);
void BonusStatFromPet(EntityAbilities& block, PetData& pet);

}

// One row's values on their way into a block. With a merge the result begins as a copy of the target.
struct AbsTransferDataParameter {
    Ref<AbsStats> source;
    Ref<EntityAbilities> target;
    bool withMerge = true;

    static double Plus(double source, double) { return source; }
    static double Minus(double source, double) { return -source; }
    static double PlusPercent(double source, double target) { return target * (source / 100); }
    static double MinusPercent(double source, double target) { return target * (source / -100); }
};
AbsTransferDataParameter TransferDataWithMerge(Ref<AbsStats> source, Ref<EntityAbilities> target);
AbsTransferDataParameter TransferDataWithoutMerge(Ref<AbsStats> source, Ref<EntityAbilities> target);
Ref<EntityAbilities> TransferData(const Ref<EntityAbilities>& ret, const AbsTransferDataParameter& parameter);

}
