/*
 * Turns deaths in battle into progress for achievements and daily quests. Both listeners subscribe
 * in their constructors to the same stream of deaths, and each picks out its own group. A hero's
 * death is counted directly, while a monster's goes through Report, which looks up its id and type
 * to choose what to count.
 */
#include "game/dungeon/results/death_listeners.h"
#include "engine/core/guard.h"
#include "game/app/service.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/monster_marks.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/templates/template_args.h"
#include "game/config/dungeon_config.h"
#include "game/config/stat_builders.h"
#include "game/player_data/goals/achievement_logic.h"
#include "game/player_data/goals/daily_quest_logic.h"

namespace live {

using battle::BattleUtils;
using battle::DamageCalculationSystem;
using battle::Entity;
using player_data::AchievementLogic;
namespace Achievement = player_data::Achievement;
namespace DailyQuest = player_data::DailyQuest;

static void Count(Achievement::MetricsList metric, const std::vector<std::string>& cookies = {}) {
    // Without an achievement service the count is skipped, and the daily quests are still reported
    // by the callers.
    if (auto achievements = app::Service::Get<AchievementLogic>()) achievements->UpdateMetric(metric, 1, cookies);
}

HeroDeathListener::HeroDeathListener() {
    DamageCalculationSystem::ListenToEntityDeath({this, &HeroDeathListener::OnEntityDeath});
}

void HeroDeathListener::OnEntityDeath(const Ref<Entity>& dead) {
    if (dead->Group() != BattleUtils::ALLIANCE_GROUP) return;
    Count(Achievement::DIE);
    DailyQuest::Report(DailyQuest::DIE, 1);
}

MonsterDeathListener::MonsterDeathListener(Ref<battle::IBattleModeLogic> mode) : mode(std::move(mode)) {
    DamageCalculationSystem::ListenToEntityDeath({this, &MonsterDeathListener::OnEntityDeath});
}

void MonsterDeathListener::OnEntityDeath(const Ref<Entity>& dead) {
    // Enemies without a monster id are passed over, because Report reads the id without checking
    // that the component exists.
    if (dead->Group() != BattleUtils::ENEMY_GROUP || !dead->HasComponent<battle::MonsterIdEntityComponent>()) return;
    Guard(LogLevel::Information, [&] { Report(*dead); });
}

void MonsterDeathListener::Report(const Entity& monster) {
    const std::string id = monster.GetComponent<battle::MonsterIdEntityComponent>()->monsterId;
    auto stats = monster.GetComponent<battle::CacheTemplateArgsComponent>()->args->heroData->GetHeroLevelStats();
    // A boss counts here and again below as a monster: one killed adds 1 each to KILL_ANY_BOSS,
    // KILL_ANY_MONSTER and KILL_SPECIFIC_MONSTER.
    if (stats->type == "boss") {
        Count(Achievement::DEFEAT_BOSS, {id, ToText(mode->CurrentlyEnterDungeonInfo()->GetDifficulty())});
        DailyQuest::Report(DailyQuest::KILL_ANY_BOSS, 1);
    }
    Count(Achievement::KILL_A_MONSTER);
    DailyQuest::Report(DailyQuest::KILL_ANY_MONSTER, 1);
    DailyQuest::Report(DailyQuest::KILL_SPECIFIC_MONSTER, 1, {id});
}

}
