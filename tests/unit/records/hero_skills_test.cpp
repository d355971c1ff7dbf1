/*
 * Skill ids, loadouts and the choice of a controller layout are tested on records built by hand,
 * without a player or services. The loadout cases change a record through its own methods and then
 * compare the slots, the points or a clone.
 */
#include "game/records/items/hero_skills.h"
#include "game/config/controller_layouts.h"
#include "tests/unit/temporary_folder.h"
#include <gtest/gtest.h>

using namespace items;

TEST(SkillIds, AreThreeNumbers) {
    // Each part is read as a number, so zeros in front, blanks and a plus sign vanish. Too few
    // parts, too many or an empty one make the constructor throw.
    EXPECT_EQ(SkillConfigId("01_ +2_3").ParseConfigId(), "1_2_3");
    EXPECT_EQ(AncientSkillConfigId(5001).ParseConfigId(), "0_0_5001");
    for (auto* wrong : {"1_2", "1_2_3_4", "1__3"}) EXPECT_THROW(SkillConfigId{wrong}, Error) << wrong;
}

TEST(Loadouts, KeepTheFourthSlotForAnUltimate) {
    struct Case {
        std::vector<int> before;
        int skillId, index;
        std::vector<int> after;
    };
    // 1007 and 1008 are ultimates: they need three skills before them and go to the fourth slot,
    // replacing one already there, whatever the index. Other skills overwrite the slot at a valid
    // index. Beyond the list they are appended, unless three are equipped or the skill is already
    // among them.
    const Case cases[] = {{{1, 2}, 1007, 0, {1, 2}},
                          {{1, 2, 3}, 1007, 0, {1, 2, 3, 1007}},
                          {{1, 2, 3, 1007}, 1008, 0, {1, 2, 3, 1008}},
                          {{1, 2, 3}, 4, 5, {1, 2, 3}},
                          {{1, 2, 3}, 3, 1, {1, 3, 3}},
                          {{1, 2}, 2, 2, {1, 2}},
                          {{1, 2}, 4, 9, {1, 2, 4}}};
    for (auto& [before, skillId, index, after] : cases) {
        auto loadout = Make<SkillEquippedData>();
        loadout->listActiveSkillEquipped = before;
        loadout->EquipSkill(skillId, index);
        EXPECT_EQ(loadout->listActiveSkillEquipped, after) << skillId << " at " << index;
    }
}

TEST(Loadouts, CountPointsAndAreComparedWithTheirClones) {
    auto loadout = Make<SkillEquippedData>();
    loadout->EquipSkill(1001, 0);
    loadout->InvestToRuneOfSkill(1001, SkillRuneType::Tactic, 2);
    loadout->DivestRuneOfSkill(1001, SkillRuneType::Power);
    loadout->InvestSignatureSkill(1, 3);
    loadout->InvestPassiveSkill(2001, 5);
    loadout->DivestPassiveSkill(2001);
    // 2 for the rune, 3 for the signature skill and 5 - 1 for the passive make 9. Divesting the
    // Power rune, which had no points, takes nothing away.
    EXPECT_EQ(loadout->GetPointInvested(), 9);

    auto clone = loadout->Clone();
    EXPECT_FALSE(loadout->HasModifyData(*clone, {1001}, {1}, {2001}));
    clone->Reset();
    EXPECT_EQ(clone->GetPointInvested(), 0);
    EXPECT_TRUE(loadout->HasModifyData(*clone, {1001}, {}, {}));
    // Only the ids passed in are compared, so the difference in 1001 does not count here.
    EXPECT_FALSE(loadout->HasModifyData(*clone, {1002}, {}, {}));
}

TEST(ControllerLayouts, FallBackToTheDevicesAndThenToTheFirst) {
    TemporaryFolder folder;
    Preferences::SetInt("default_control_layout", 2);
    auto skills = Make<CharacterSkillData>();
    EXPECT_EQ(skills->GetControllerLayoutId(), 2);
    skills->SetControllerLayoutId(3);
    auto layouts = config::ControllerLayoutConfig::Get();
    EXPECT_EQ(layouts->GetLayout(skills->GetControllerLayoutId()).id, 3);
    EXPECT_EQ(layouts->GetLayout(99).id, 1);
}
