/*
 * Checks the skill loadout of a lobby hero: which slots fill at which level, which skills may go
 * into battle, how skill points are bought and how an edited copy is saved. The PVE and PVP
 * presets are kept apart, so tests name the one they mean. Purchases and saves are sent as signals
 * to the commands that the fixture binds; the rest is read straight from the data utilities.
 */
#include "game/config/game_constants.h"
#include "game/doors/skill_signals.h"
#include "game/dungeon/modes/try_modes.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "tests/unit/bag/smithy.h"
#include <gtest/gtest.h>

using namespace lobby;
using app::Service;
using items::SkillDataUtils;
using player_data::UserDataUtils;
using Ids = std::vector<int>;
using enum SkillPreset;

namespace {

struct SkillBook : Smithy {
    SkillBook() {
        Service::Set<player_data::SaveAndLoadDataController>(Make<player_data::SaveAndLoadDataController>());
        app::Feature::Bind("skill commands", *Context::Root());
    }

    Ref<items::SkillEquippedData> Loadout(SkillPreset preset) {
        return SkillDataUtils::GetSkillEquippedData(*hero, preset);
    }
    void SetLevel(int level) {
        // The level is not stored directly: it is turned into the experience that the table of
        // hero 1, 1 asks for.
        hero->SetExp(UserDataUtils::ExpProgressToExp(float(level),
                                                     config::GetConfig<config::HeroConfig>()->GetListUserExp(1, 1)));
    }
    int LevelOfSlot(int slot) { return SkillDataUtils::GetLevelRequireToUnlockSkillSlot(*hero, slot); }
    // Keeps what is already in the PVE loadout and only tops it up, so successive calls build on
    // each other.
    Ids FilledAt(int level) {
        SetLevel(level);
        SkillDataUtils::AutoGenerateActiveSkillEquippedWithCurrentLevel(*hero, PVE);
        return Loadout(PVE)->listActiveSkillEquipped;
    }
};

}

TEST_F(SkillBook, SlotsFillAsTheyOpenAndKeepWhatWasChosen) {
    EXPECT_EQ(FilledAt(LevelOfSlot(2) - 1), Ids{1001});
    EXPECT_EQ(FilledAt(LevelOfSlot(2)), (Ids{1001, 1002}));
    // A choice of his own, in his own order. The next fill must leave both where they are and
    // append 1002 as the third.
    Loadout(PVE)->listActiveSkillEquipped = {1004, 1001};
    EXPECT_EQ(FilledAt(LevelOfSlot(4) - 1), (Ids{1004, 1001, 1002}));
    EXPECT_EQ(FilledAt(LevelOfSlot(4)), (Ids{1004, 1001, 1002, 1007}));
}

TEST_F(SkillBook, UnknownAndLockedSkillsStayOutOfBattle) {
    Loadout(PVE)->listActiveSkillEquipped = {1999, 1006, 1001};
    // The battle list drops the unknown 1999 and the locked 1006. The rows below keep all three
    // positions instead, with null for the unknown one, so a caller must check each row.
    EXPECT_EQ(SkillDataUtils::GetListActiveSkillEquipped(*hero, PVE), Ids{1001});
    auto rows = SkillDataUtils::GetActiveSkillStatsEquipped(*hero, PVE);
    ASSERT_EQ(rows.size(), 3u);
    EXPECT_FALSE(rows[0]);
    EXPECT_EQ(rows[1]->skillId, 1006);
}

TEST_F(SkillBook, PointsAreBoughtUpToTheCapAndOnlyWhenPaid) {
    auto& constants = config::GetConfig<config::GameConfigConstant>()->config;
    const int most = constants.maxSkillPointCanPurchase, price = constants.crystalPerSkillPoint;
    hero->skillPointPurchased = most - 2;
    // Five are asked for but only two are left below the cap, and he is one crystal short of those
    // two. Nothing is bought, not even one, and a tooltip appears.
    hero->crystal = 2 * price - 1;
    Dispatch<PurchaseSkillPointSignal>(5);
    EXPECT_EQ(hero->skillPointPurchased, most - 2);
    EXPECT_EQ(tooltips, 1);

    hero->crystal = 5 * price;
    // -1 buys nothing, 5 is cut to the two that are left, and 1 meets the cap. Two are paid for,
    // so three prices remain of five.
    for (int wanted : {-1, 5, 1}) Dispatch<PurchaseSkillPointSignal>(wanted);
    EXPECT_EQ(hero->skillPointPurchased, most);
    EXPECT_EQ(hero->crystal, 3 * price);
}

TEST_F(SkillBook, AWorkingCopyReachesOnePresetWhenItIsSaved) {
    // Makes both presets equal first, so the only difference is the rune edited below.
    hero->pvpPresetData->TransferData(*hero->pvePresetData);
    auto copy = SkillDataUtils::CloneMainCharacterData(*hero);
    auto edited = SkillDataUtils::GetSkillEquippedData(*copy, PVP);
    edited->InvestToRuneOfSkill(1001, SkillRuneType::Power, 4);
    EXPECT_TRUE(SkillDataUtils::HasModifyCharacterSkillData(*copy, PVP));

    Dispatch<SaveCharacterSkillDataSignal>(edited, PVP);
    EXPECT_FALSE(SkillDataUtils::HasModifyCharacterSkillData(*copy, PVP));
    EXPECT_EQ(SkillDataUtils::GetSkillPointRemaining(*hero, PVP), 0);  // though he has spent more than he has
    EXPECT_EQ(SkillDataUtils::GetSkillPointRemaining(*hero, PVE), 1);
}

// The button layout must survive both the cloning of the hero and the start of the trial mode.
TEST_F(SkillBook, SkillsAreTriedWithTheChosenButtons) {
    hero->characterSkillData->SetControllerLayoutId(4);
    auto mode = Make<dungeon::TestSkillModeLogic>(SkillDataUtils::CloneMainCharacterData(*hero), PVE, Callback<>());
    EXPECT_EQ(mode->MainCharacterData()->characterSkillData->GetControllerLayoutId(), 4);
}
