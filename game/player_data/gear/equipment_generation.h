#pragma once
#include "game/player_data/gear/equipment_roll.h"

namespace config {
class EquipmentVisualConfig;
}
namespace player_data {
class MainCharacterData;
}

namespace items {

enum class ReforgeType : int;

// Makes finished items for one hero class: for rewards, shops, crafting and a new hero. It never seeds the generator.
//     auto sword = EquipmentTools::GenerateEquipmentLogic(hero->groupId)->Generate(randomEquipmentId);
class AbsCharacterGenerateEquipmentLogic : public Object {
public:
    AbsCharacterGenerateEquipmentLogic(int groupId, const Ref<config::ConfigManager>& configManager);
    int CharacterGroupId() const { return hero.groupId; }
    int CharacterSubId() const { return hero.subId; }

    // Rolls by a row of the random-equipment table; a missing one raises. A preferred look is taken off its list when
    // used.
    Ref<EquipmentConfigId> Generate(int randomEquipmentId, std::vector<VisualId>* visualIdPrefer = nullptr,
                                    const std::vector<int>& ancientIdsToAvoid = {}) const;
    Ref<EquipmentConfigId> Generate(const std::vector<config::TypeDropPercentage>& types,
                                    const std::vector<config::RarityDropPercentage>& rarities,
                                    const std::vector<config::GradeDropPercentage>& grades,
                                    const std::string& visualCategory) const;
    // The row gives only the grades, and the look is the one named.
    Ref<EquipmentConfigId> CraftingRegenerate(int craftRandomId, const std::vector<config::TypeDropPercentage>& types,
                                              const std::vector<config::RarityDropPercentage>& rarities, int visualID,
                                              const std::string& visualCategory) const;

    // A copy with one side rolled anew. New tiers are drawn as in this row of the random-equipment table.
    static constexpr int REFORGE_RANDOM_ID = 7777771;
    Ref<EquipmentConfigId> ReforgeGenerate(ReforgeType type, const Ref<EquipmentConfigId>& base) const;

    const EquipmentDropConfig& GetEquipmentDropConfig() const { return tables; }
    const config::WeaponActiveSkill* GetWeaponActiveSkillConfig(const EquipmentCollectData& item) const;  // or none
    const config::WeaponPassiveSkill* GetWeaponPassiveSkillConfig(const EquipmentCollectData& item) const;

private:
    const config::RandomEquipment& Row(int randomEquipmentId) const;
    HeroClass hero;
    EquipmentDropConfig tables;
    EquipmentDropLogic edl;
    Ref<config::JsonRandomEquipmentConfig> randomEquipment;
    Ref<config::EquipmentVisualConfig> visuals;
};

namespace EquipmentTools {

Ref<AbsCharacterGenerateEquipmentLogic> GenerateEquipmentLogic(int groupId);  // raises for an unknown class

// Finishes a rolled item: sorts its bonus stats and gives it a look, which for an ancient is also its skill.
Ref<EquipmentConfigId> ValidateEquipmentHasGenerated(const Ref<EquipmentConfigId>& item,
                                                     const config::EquipmentVisualConfig& visuals,
                                                     const std::string& visualCategory,
                                                     std::vector<VisualId>* visualIdPrefer = nullptr);
// Seeds have no say in it.
int GenerateVisualId(const config::EquipmentVisualConfig& visuals, const EquipmentConfigId& item,
                     std::string visualCategory, std::vector<VisualId>* visualIdPrefer = nullptr);

// Moves saved bonus stats that lie outside their table's range into it.
void ValidateEquipmentStat(player_data::MainCharacterData& hero);
void LimitStats(player_data::MainCharacterData& hero);  // of another player, to what can be rolled today

}
}
