#include "game/dungeon/results/run_trackers.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/world/entity_world.h"
#include "game/config/monster_config.h"
#include "game/config/stat_builders.h"

namespace dungeon {

static bool IsEnemy(const Ref<Entity>& entity) { return entity->Group() == BattleUtils::ENEMY_GROUP; }

static Ref<BaseHeroTemplateArgs> ArgsOf(const Ref<Entity>& entity) {
    return entity->GetComponent<CacheTemplateArgsComponent>()->args;
}

void DungeonDamageTaken::OnEntityBeDealDamage(int entityId, float damage) {
    Ref<Entity> entity = DungeonService::World()->GetEntity(entityId);
    if (entity && entity->Tag() == BattleUtils::MAIN_CHARACTER_TAG) damageTaken += damage;
}

// ---- Goals

StageGoal::StageGoal(int index, std::string_view text) : cookies(Split(text, ".")), index(index) {
    type = ToEnum<GoalType>(cookies.front());
    cookies.erase(cookies.begin());
}

int StageGoal::GetRequire() const {
    constexpr int endless = 99999;
    if (type == GoalType::KillAllEnemy2) return endless;
    return cookies.empty() ? 0 : ToNumber<int>(cookies.back());
}

bool StageGoal::IsValid(const Ref<Entity>& entity) const {
    if (!IsEnemy(entity) || entity->GetComponent<SkillComponent>()->isSpawnByOther) return false;
    switch (type) {
        case GoalType::KillAllEnemy:
        case GoalType::KillAllEnemy2: return true;
        case GoalType::KillSpecificTypeOfEnemy:
            return entity->Tag() == (cookies.at(0) == "Boss" ? BattleUtils::BOSS_TAG : "");
        case GoalType::KillEnemyOfSpecificId: {
            config::MonsterId wanted(cookies.at(0));
            auto dead = ArgsOf(entity)->heroData;
            return wanted.GroupId == dead->groupId && wanted.SubId == dead->subId && wanted.Level == dead->level;
        }
    }
    return false;
}

void DungeonObjectiveManager::UpdateListGoal(const std::vector<std::string>& goals) {
    currentStageGoals.clear();
    for (auto& text : goals) currentStageGoals.push_back(Make<StageGoal>(int(currentStageGoals.size()), text));
    ReUpdateListGoal();
}

void DungeonObjectiveManager::ReUpdateListGoal() {
    RunSignal<UpdateDungeonObjectiveListStageSignal>()->Dispatch(currentStageGoals);
}

void DungeonObjectiveManager::DamageCalculationSystemOnEntityDeathEvent(Ref<Entity> entity) {
    for (auto& goal : std::vector(currentStageGoals)) {
        if (!goal->IsValid(entity) || goal->IsCompleted()) continue;
        ++goal->count;
        RunSignal<UpdateDungeonObjectiveStageItemViewSignal>()->Dispatch(goal);
        if (goal->IsCompleted()) ++completed;
    }
}

// ---- Kills

void DungeonMonsterKilledManager::DamageCalculationSystemOnEntityDeathEvent(Ref<Entity> entity) {
    if (!IsEnemy(entity)) return;
    auto args = ArgsOf(entity);
    ++dictionary[args->SpawnSource];
    if (args->heroData->GetHeroLevelStats()->type == "boss") ++bossKilled;
}

int DungeonMonsterKilledManager::GetListMonsterKilled() const {
    int sum = 0;
    for (auto& [source, killed] : dictionary) sum += killed;
    return sum;
}

int DungeonMonsterKilledManager::GetListMonsterKilledExcludeSpawner() const {
    auto found = dictionary.find(SpawnSource::Dungeon_System);
    return found == dictionary.end() ? 0 : found->second;
}

}
