#pragma once
#include "game/player_data/gear/equipment_roll.h"

namespace devtools {
using namespace engine;

// Draws many items and counts what they are, to check the tables of drops. Runs add up.
//     DropSampling sampling(1000, drops.grades, drops.rarities, drops.types, "", logic);
//     sampling.DoSample();
//     sampling.ShowReportToConsole();
class DropSampling {
public:
    using Counts = OrderedMap<int>;

    // What was drawn, counted by name.
    struct Report {
        int dropCount = 0;
        Counts countByGrade, countByRarity;
        Counts countBySkillId;  // the empty text: no weapon skill
        OrderedMap<Counts> countBySkillLevel;
        Counts countByStatType;  // of the bonus stats
        Counts withActiveSkill;  // by rarity
        std::vector<std::vector<items::EquipmentStat>> bonusStatsList;

        void Record(bool dropped, const items::EquipmentConfigId& item);
        void Show() const;
    };

    DropSampling(int count, std::vector<items::GradeDropConfig> grades, std::vector<items::RarityDropConfig> rarities,
                 std::vector<items::TypeDropConfig> types, std::string visualCategory,
                 items::EquipmentDropLogic equipmentDropLogic);
    void DoSample(items::HeroClass hero = {});
    void ShowReportToConsole() const { report.Show(); }

    Report report;

private:
    int count;
    std::vector<items::GradeDropConfig> grades;
    std::vector<items::RarityDropConfig> rarities;
    std::vector<items::TypeDropConfig> types;
    std::string visualCategory;
    items::EquipmentDropLogic equipmentDropLogic;
};

}
