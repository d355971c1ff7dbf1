/*
 * Drives time and charge cooldowns through Start, Update and the Adjust methods, then checks what
 * they report. Time passes only by the seconds given to Update, so each expected value follows
 * from the calls before it. The last test puts a cooldown inside a casting requirement and feeds
 * it casts through an observer registered in DungeonService.
 */
#include "game/battle/board/dungeon_service.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/status/character_events.h"
#include "tests/unit/stage.h"

namespace battle {
namespace {

using Cooldowns = Stage;

TEST_F(Cooldowns, AdjustmentsStayWithinTheTimer) {
    auto timer = Make<TimeCooldown>(5.0f);
    timer->Start();
    timer->AdjustRemainingWithRatio(0.5f);
    // A ratio above 1 does not lengthen the wait: 5 * 0.5 leaves 2.5, and 3 keeps it there. The
    // raw 10 does add time, but stops at the duration of 5.
    timer->AdjustRemainingWithRatio(3);
    EXPECT_EQ(timer->Remaining(), 2.5f);
    timer->AdjustRemainingWithRawValue(10);
    EXPECT_EQ(timer->Remaining(), 5);
    // The duration bottoms out at 0 while the remaining 5 s stay, and the percentage is then 0
    // rather than a division by zero.
    timer->AdjustDurationWithRatio(-1);
    EXPECT_EQ((std::array{timer->Duration(), timer->Remaining(), timer->RemainingPercentage()}),
              (std::array{0.0f, 5.0f, 0.0f}));
    timer->AdjustRemainingWithRawValue(-10);
    EXPECT_TRUE(timer->IsComplete());
}

TEST_F(Cooldowns, ChargesComeBackOneAfterAnother) {
    auto charges = Make<ChargeCooldown>(2.0f, 3);
    charges->Start();
    charges->ConsumeAllCharges();
    EXPECT_FALSE(charges->IsComplete());
    // One charge comes back per 2 s, and the count stops at the cap of 3.
    for (int expected : {0, 1, 1, 2, 2, 3, 3, 3}) {
        charges->Update(1);
        EXPECT_EQ(charges->CurrentCharge(), expected);
    }
}

TEST_F(Cooldowns, WithFullChargesARatioWaitsAndARawValueIsLost) {
    auto charges = Make<ChargeCooldown>(8.0f, 2);
    charges->AdjustRemainingWithRatio(0.5f);
    charges->AdjustRemainingWithRawValue(-2);
    charges->Update(1);
    charges->Start();
    charges->Update(1);
    // The ratio is kept for the next start: 8 * 0.5 = 4, less 1 s. Had the raw -2 been kept too, 1
    // would be left.
    EXPECT_EQ(charges->Remaining(), 3);
}

TEST_F(Cooldowns, TheThreeCastKindCountsAnnouncedCastsOfTheFirstSkill) {
    auto observer = Make<DungeonObserverManager>();
    DungeonService::SetEntry(DungeonBlackBoardName::DUNGEON_OBSERVER_MANAGER, observer);
    auto requirement = Make<SkillCastingRequirement>(Make<Character2Skill1Cooldown>(2.0f));
    for (const char* skillId : {"2_1_1001", "2_1_1002", "2_1_1001", "2_1_1001"}) {
        requirement->StartCooldown();
        EXPECT_TRUE(requirement->IsCastable());
        observer->NotifyCastSkill(7, skillId);
    }
    requirement->StartCooldown();
    // Nothing remains after this, yet the skill is castable again only once Update has run. The
    // count of three then begins anew, so the next StartCooldown does not block.
    requirement->AdjustRemainingOfTimeCooldownByRatio(0);
    EXPECT_FALSE(requirement->IsCastable());
    EXPECT_EQ(requirement->GetRemaining(), 0);
    requirement->Update(2);
    requirement->StartCooldown();
    EXPECT_TRUE(requirement->IsCastable());
    // The service outlives the test, so the observer must not stay behind for the next one.
    DungeonService::Clear();
}

}
}
