#pragma once
#include "game/player_data/gear/equipment_roll.h"
#include "game/records/items/rune_kinds.h"

namespace items {

// Rolls one side of an item anew, with the steps of its first roll. It never seeds the generator.
class ReforgeEquipmentDropLogic : public EquipmentDropLogic {
public:
    ReforgeEquipmentDropLogic(const EquipmentDropConfig& tables, HeroClass hero, std::vector<GradeDropConfig> grades)
        : EquipmentDropLogic(tables), characterId(hero), grades(std::move(grades)) {}

    Ref<EquipmentConfigId> Reforge(ReforgeType type, const Ref<EquipmentConfigId>& base) const;  // a changed copy
    static bool IsMaxLevel(const EquipmentDropConfig& tables, const EquipmentSkillInfo& activeSkill);

private:
    void ReforgeSocket(EquipmentConfigId& item) const;
    void ReforgeOptions(EquipmentConfigId& item) const;
    void ReforgeOptionValues(EquipmentConfigId& item) const;
    void ReforgeTier(EquipmentConfigId& item) const;
    void ReforgeActiveSkill(EquipmentConfigId& item) const;
    void ReforgeLevelActiveSkill(EquipmentConfigId& item) const;

    HeroClass characterId;
    std::vector<GradeDropConfig> grades;
};

}
