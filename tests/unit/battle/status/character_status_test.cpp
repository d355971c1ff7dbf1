/*
 * Checks how a fighter's status is replaced, which casts count as his own actions, how item
 * cooldowns run down and which monsters get a marker. The first test works on a bare component,
 * while the others go through the arena's world, its dungeon services and systems added for the
 * test. Casts reach their listener through the shared dungeon observer, and cooldowns and markers
 * change as the world is stepped.
 */
#include "game/battle/status/character_status.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/item_cooldowns.h"
#include "game/battle/crowd/monster_indicator.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/status/character_events.h"
#include "tests/unit/battle/arena.h"

namespace battle {
namespace {

using Statuses = Arena;

// The offers are made to one component in turn, so each result depends on those before it. Root
// ranks below Stun and is refused, Invulnerable and Death rank higher, and after Death not even
// Default gets in.
TEST_F(Statuses, OnlyAnEqualOrHigherOneReplacesTheCurrent) {
    auto status = Make<CharacterStatusComponent>();
    auto after = [&](const Ref<ICharacterStatus>& offered) {
        status->ChangeStatus(offered);
        return status->CurStatus->CharacterStatus();
    };
    EXPECT_EQ(after(Make<StunStatus>()), Status::Stun);
    EXPECT_EQ(after(Make<RootStatus>()), Status::Stun);
    EXPECT_EQ(after(Make<InvulnerableStatus>()), Status::Invulnerable);
    EXPECT_TRUE(status->IsInvulnerable());
    EXPECT_EQ(after(Make<DeathStatus>(DeathReason::Normally, 0)), Status::Death);
    EXPECT_EQ(after(Make<DefaultStatus>()), Status::Death);
}

TEST_F(Statuses, OnlyHisOwnActiveSkillsAreAFightersActions) {
    auto observer = DungeonService::Observer();
    auto entity = world->CreateEntity();
    auto listener = entity->MakeComponent<EntityActionListenerComponent>();
    listener->WatchCasts(entity, observer);
    int actions = 0;
    listener->Add([&] { ++actions; });

    // The third number must be there and be high enough: 1007 counts, 1000 and 3 do not. A
    // trailing letter spoils the id, but a further part as in 4_1_1007_2 is accepted.
    for (const char* id : {"4_1_1000", "4_1_3", "1007", "4_1007", "4_1_1007x", "4_1_"})
        observer->NotifyCastSkill(0, id);
    // The id is a valid one, but the caster is 1 and the watched entity is 0.
    observer->NotifyCastSkill(1, "4_1_1007");
    EXPECT_EQ(actions, 0);
    observer->NotifyCastSkill(0, "4_1_1007");
    observer->NotifyCastSkill(0, "4_1_1007_2");
    EXPECT_EQ(actions, 2);

    world->Clear();
    observer->NotifyCastSkill(world->CreateEntity()->Id, "4_1_1007");
    EXPECT_EQ(actions, 2) << "the id is somebody else's now";
}

TEST_F(Statuses, AnItemCoolsDownWithTheSteps) {
    auto cooldowns = DungeonService::GetEntry<SkillCooldownManager>("skillCooldownManager");
    AddSystem<SkillCooldownSystem>(BattleLayer::actions);
    cooldowns->SetupCooldown(6, 10);
    // The second setup for the same item is ignored, or the cooldown could not be over after 599
    // steps. Setting up does not start it; ResetCooldown does.
    cooldowns->SetupCooldown(6, 99);
    EXPECT_EQ(cooldowns->GetCooldown(6), 0);
    cooldowns->ResetCooldown(6);
    // Item 7 was not set up, so resetting it does nothing and its cooldown stays 0.
    cooldowns->ResetCooldown(7);
    Step(499);
    EXPECT_GT(cooldowns->GetCooldown(6), 0);
    Step(100);
    // Ten seconds are 500 steps. The countdown stops at the first value at or just below zero
    // instead of running on towards -1.98.
    EXPECT_NEAR(cooldowns->GetCooldown(6), -0.01, 0.011);
    EXPECT_EQ(cooldowns->GetCooldown(7), 0);
}

// Markers depend on the kind of goal as well as on the id: stage 1 names the same monster under
// KillAll and marks nobody.
TEST_F(Statuses, TheLivingTargetsOfTheCurrentStageAreMarked) {
    using Goal = DungeonIndicatorSystem::Goal;
    auto system = AddSystem<DungeonIndicatorSystem>(BattleLayer::indicators, [](int stage) {
        return std::vector{Goal{stage == 2 ? "KillEnemyOfSpecificId" : "KillAll", {"1001_1_1"}}};
    });
    auto wanted = Dummy()->MakeComponent<MonsterIndicatorComponent>("1001_1_1");
    auto other = Dummy()->MakeComponent<MonsterIndicatorComponent>("1002_1_1");
    // It has the wanted id but no stats, so nothing except being dead can keep it unmarked.
    auto dead = Dummy({.stats = {}})->MakeComponent<MonsterIndicatorComponent>("1001_1_1");
    system->OnStageCycle(1);
    Step();
    EXPECT_FALSE(wanted->IsActivated());
    system->OnStageCycle(2);
    Step();
    EXPECT_TRUE(wanted->IsActivated());
    EXPECT_FALSE(other->IsActivated());
    EXPECT_FALSE(dead->IsActivated());
}

}
}
