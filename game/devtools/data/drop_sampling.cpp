/*
 * Draws items from drop tables many times over and counts what comes out, so that the real shares
 * can be compared with the tables. DropSampling keeps the tables and the drop logic, DoSample
 * draws and passes each item to the report, and the report logs its counts on request. The tool at
 * the end takes the grades, rarities and types from a dungeon and the equipment tables from a
 * hero's class.
 */
#include "game/devtools/data/drop_sampling.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "game/devtools/test_scenes.h"
#include "game/player_data/gear/equipment_generation.h"

namespace devtools {

DropSampling::DropSampling(int count, std::vector<items::GradeDropConfig> grades,
                           std::vector<items::RarityDropConfig> rarities, std::vector<items::TypeDropConfig> types,
                           std::string visualCategory, items::EquipmentDropLogic equipmentDropLogic)
    : count(count),
      grades(std::move(grades)),
      rarities(std::move(rarities)),
      types(std::move(types)),
      visualCategory(std::move(visualCategory)),
      equipmentDropLogic(std::move(equipmentDropLogic)) {}

// The report isn't cleared first: with a count of 20, two calls leave a drop count of 40.
void DropSampling::DoSample(items::HeroClass hero) {
    for (int i = 0; i < count; ++i)
        report.Record(true, *equipmentDropLogic.Drop(hero, grades, rarities, types, visualCategory));
}

// A draw that dropped nothing leaves the whole report untouched, the drop count included.
void DropSampling::Report::Record(bool dropped, const items::EquipmentConfigId& item) {
    if (!dropped) return;
    const std::string rarity = ToText(item.Rarity);
    ++dropCount;
    ++countByGrade[ToText(item.Tier)];
    ++countByRarity[rarity];
    ++countBySkillId[item.skillId];
    // Counted per skill and, within it, per level, so the levels of one skill add up to its number
    // in countBySkillId.
    ++countBySkillLevel[item.skillId][std::to_string(item.skillLevel)];
    // This counts stats, not items: one item with three bonus stats adds three, so the sum may
    // exceed the drop count.
    for (auto& stat : item.Stats) ++countByStatType[ToText(stat.type)];
    // Adding 0 still creates the entry, so a rarity that never came with a skill is listed with 0
    // instead of missing. Three items of one rarity, one of them with a skill, show 3 in
    // countByRarity and 1 here.
    withActiveSkill[rarity] += item.GetActiveSkillInfo() ? 1 : 0;
    // Keeps a list for each item, so the last line of the log grows with the number of draws.
    bonusStatsList.push_back(item.Stats);
}

void DropSampling::Report::Show() const {
    Log("Drop count: {}", dropCount);
    Log("Grade: {}", json::From(countByGrade));
    Log("Rarity: {}", json::From(countByRarity));
    Log("SkillId: {}", json::From(countBySkillId, false));
    Log("SkillLevel: {}\n{}", json::From(countBySkillLevel, false), json::From(countBySkillId, false));
    Log("Bonus Stat: {}", json::From(countByStatType, false));
    Log("Equipment has skill: {}", json::From(withActiveSkill));
    Log("Bonus stat types: {}", json::From(bonusStatsList));
}

namespace {

// Draws what a dungeon drops for a class of heroes.
class DropSamplingTool : public Component {
    RECORD(DropSamplingTool, Component)
    FIELD(int, count) = 20;
    FIELD(int, dungeonId) = 0;
    FIELD(int, heroGroup) = 1;
    void Sample() {
        auto drops = items::FindDungeonDropConfig(dungeonId);
        // A dungeon without a drop config ends the draw here, with nothing in the log.
        if (!drops) return;
        const auto tables = items::EquipmentTools::GenerateEquipmentLogic(heroGroup)->GetEquipmentDropConfig();
        // The sampling is made anew for each press of the button, so its report covers that press
        // alone.
        DropSampling sampling(count, drops->grades, drops->rarities, drops->types, "",
                              items::EquipmentDropLogic(tables));
        sampling.DoSample({heroGroup, 1});
        sampling.ShowReportToConsole();
    }
};

const DevTool tool("Data: drops", RunTool<DropSamplingTool>({{"Draw", &DropSamplingTool::Sample}}));

}
}
