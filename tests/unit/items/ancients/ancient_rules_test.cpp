/*
 * Holds the rules for ancients against numbers worked out by hand and against the game's own data.
 * Some tests map a small table first, so that each expected value can be traced, while others walk
 * the shipped rows and only ask that each is complete. The fixture registers a fresh user and
 * hands out his hero. Tests then put ancients into his bag, wear some of them, and ask the helpers
 * what to propose, what would be replaced and which slot is free.
 */
#include "game/items/ancients/ancient_utils.h"
#include "game/items/display/item_icons.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/player_data/gear/worn_ancients.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/character_data.h"
#include "game/records/items/inventory.h"
#include "tests/unit/items/equipment/shipped_gear.h"
#include <regex>

using namespace items;
using namespace items::AncientUtils;
using player_data::CurrentHero;
using player_data::UserDataUtils;

namespace {

struct Ancients : GearTables {
    Ancients() {
        app::Service::Set<player_data::UserData>(UserDataUtils::InitDataTest(1, 1));
        hero = CurrentHero();
    }

    // The visual id and the skill id get the same number, so look and skill agree until a test
    // parts them on purpose. The returned item is the bag's own entry, whose collectID is needed
    // for wearing it.
    Ref<EquipmentCollectData> Own(int skill, float attack) {
        auto rolled = Make<EquipmentConfigId>()->FakeData(EquipmentType::ANCIENT, EquipmentTier::ONE, Rarity::RARE,
                                                          EquipmentStat{attack});
        rolled->SetVisualId(skill);
        rolled->SetAncientSkillId(skill);
        return hero->inventoryData->AddNewEquipment(rolled);
    }
    void Wear(const Ref<EquipmentCollectData>& item, SlotType slot) {
        hero->_characterEquippedEquipmentData->EquipEquipment(EquipmentType::ANCIENT, item->collectID, slot);
    }

    Ref<MainCharacterData> hero;
};

}

TEST_F(Ancients, ExperienceBecomesLevelsAndPrices) {
    // The rows are given with level 3 before level 2, so the result can't rest on their order. One
    // rare material is worth 100 exp: level 2 takes 100, and level 3 takes 200 more.
    tables->MapConfig<config::AncientEnhancementConfig>(R"({"materials": {"RARE": {"exp": 100}}, "rareExp": {
        "a": {"level": 3, "materialRequire": 2, "materialRarity": "RARE", "soulRequire": 70},
        "b": {"level": 2, "materialRequire": 1, "materialRarity": "RARE", "soulRequire": 50}}})");
    // 50 exp is half of the first 100, hence 1.5. 200 exp is level 2 plus 100 of the next 200,
    // hence 2.5. 9000 stops at 3, the last level with a row.
    for (auto [exp, level] : {std::pair(0, 1.0f), {50, 1.5f}, {100, 2}, {200, 2.5f}, {9000, 3}})
        EXPECT_EQ(GetAncientSkillLevelProgress({{7000, 1}, 0, exp}, 10), level);
    // The last argument caps the level: the same 200 exp that gave 2.5 above gives 2 here.
    EXPECT_EQ(GetAncientSkillLevelProgress({{7000, 1}, 0, 200}, 2), 2);
    // The table has no MAGIC rows, so exp can't lift such an ancient above level 1.
    EXPECT_EQ(GetAncientSkillLevelProgress({{7000, 1}, 0, 200, Rarity::MAGIC}, 10), 1);
    // Level 3 asks for 70 souls per material, and four materials make 280. Level 1 has no row and
    // therefore no price.
    EXPECT_EQ(GetEnhanceSoulCost(*Own(7000, 1), 3, 4), 280);
    EXPECT_FALSE(GetEnhanceSoulCost(*Own(7000, 1), 1, 4));
}

TEST_F(Ancients, FiguresGrowEvenlyToTheTop) {
    auto row = Make<SkillRow>();
    row->maxEnhancedLevel = 5;
    row->minCooldown = 30;
    row->maxCooldown = 10;
    // Four steps lead from level 1 to 5 and share the 20 seconds between 30 and 10, so level 2 has
    // 25. Levels below 1 and above 5 are held at the ends.
    for (auto [level, cooldown] : {std::pair(0, 30), {2, 25}, {5, 10}, {9, 10}})
        EXPECT_EQ(GetCooldown(*row, level), cooldown);
    // With a single level there are no steps to divide by, and the cooldown is that of the top.
    row->maxEnhancedLevel = 1;
    EXPECT_EQ(GetCooldown(*row, 1), 10);
}

TEST_F(Ancients, EveryOneOfTheGameIsDescribedAndPricedAtEveryLevel) {
    for (auto& [key, row] : config::GetConfig<config::AncientEquipmentConfig>()->activeSkillStats) {
        const int id = row->skillId, tier = row->level;
        const std::string text = GetSkillDesc({{id, tier}, 0, 350});
        // A brace, underscore or tilde left in the text would mean a placeholder or a key that
        // wasn't filled in.
        EXPECT_EQ(text.find_first_of("{_~"), std::string::npos) << text;
        EXPECT_FALSE(std::regex_search(text, std::regex(R"(\.\d\d)"))) << "feeding promises one digit: " << text;
        EXPECT_GT(GetMaxCharge(AncientSkillConfigId(id).ParseConfigId(), tier), 0);
        EXPECT_TRUE(Assets::Exists(fmt::format("Skills/Equipments/Ancients/{0}/{0}_{1}", id, tier)))
            << id << " has no skill";
        EXPECT_TRUE(Utils::GetAtlas(row->icon, AtlasName::SKILL_ICON, {})) << "there is no icon " << row->icon;
    }
    // Here the tilde is wanted, as it joins the values of the lowest and the highest tier.
    EXPECT_NE(GetSkillMinMaxTierAtLevel1Desc({{7000, 1}}, EquipmentTier::ONE, EquipmentTier::THREE).find("1600~2240%"),
              std::string::npos);
    for (auto rarity : {Rarity::RARE, Rarity::LEGENDARY, Rarity::ULTIMATE})
        for (int level = 1; level <= RowOf({7000, 1}).maxEnhancedLevel; ++level)
            EXPECT_TRUE(EnhancementConfig()->GetExpInfo(rarity, level));
    EXPECT_EQ(GetAIName(7000), "ANCIENT_FestivalRocket");
    EXPECT_EQ(errors, decltype(errors)());
}

TEST_F(Ancients, TheStrongestTwoAreProposedHoweverTheyLieInTheBag) {
    // The bag starts in ascending order, because next_permutation stops after the last order and
    // would skip those before the first one. With five different pairs it runs through all 120.
    std::vector<std::pair<int, float>> bag{{7000, 10}, {7000, 11}, {7001, 7}, {7001, 9}, {7002, 8}};
    do {
        hero->inventoryData = Make<InventoryData>();
        for (auto [skill, attack] : bag) Own(skill, attack);
        float sum = 0;
        for (auto& chosen : GetListAncientToFillInEquipped(*hero)) sum += chosen->configId->MainStat.value;
        // 11 and 10 would add up to more, but both are skill 7000. The best of each skill are 11,
        // 9 and 8, and two are taken.
        ASSERT_EQ(sum, 11 + 9);
    } while (std::ranges::next_permutation(bag).found);
}

TEST_F(Ancients, IsComparedWithWhatItWouldReplace) {
    auto strong = Own(7000, 10), weak = Own(7001, 5), twin = Own(7000, 4), found = Own(7002, 7);
    Wear(strong, SlotType::SLOT_1);
    // The second slot is still free, so a new skill replaces nothing. A twin of the worn skill has
    // to replace it even so, though it is weaker.
    EXPECT_FALSE(EquipmentTools::WornInPlaceOf(*hero, found));
    EXPECT_EQ(EquipmentTools::WornInPlaceOf(*hero, twin), strong);
    Wear(weak, SlotType::SLOT_2);
    // Once both slots are full, a new skill goes against the weaker of the two, 5 and not 10.
    EXPECT_EQ(EquipmentTools::WornInPlaceOf(*hero, found), weak);
}

TEST_F(Ancients, NoSkillIsWornTwice) {
    auto first = Own(7000, 30), twin = Own(7000, 20), other = Own(7001, 10);
    EXPECT_EQ(GetListAncientToFillInEquipped(*hero), (Equipments{first, other}));
    auto better = Own(7000, 40);
    EXPECT_EQ(GetListAncientToFillInEquipped(*hero), (Equipments{better, other}));
    // Wearing the twin bars its skill from the other slot, so even the 40 of the better one isn't
    // proposed.
    Wear(twin, SlotType::SLOT_1);
    EXPECT_EQ(GetListAncientToFillInEquipped(*hero), Equipments{other});

    Wear(other, SlotType::SLOT_2);
    // Only the look is changed here. Validating the skills leaves a single skill among the two
    // worn ancients, and validating the slots afterwards takes the second one off and keeps the
    // first.
    other->configId->SetVisualId(7000);
    ValidateAncientSkills(*hero);
    EXPECT_EQ(GetListAncientSkillEquipped(*hero).size(), 1u);
    ValidateAncientSlot(hero);
    EXPECT_EQ(GetEmptyAncientSlot(*hero), std::vector{SlotType::SLOT_2});
}
