/*
 * Checks a monster id against the running battle, and loads what a requested monster needs before
 * it has it spawned. Load starts with the monster's own prefab. Each character that arrives adds
 * its skill effects and the monsters its skills summon, and these may bring in more. The pending
 * counter ties the callbacks together: it rises before a load is started and falls when that piece
 * is done, and Spawn runs when it reaches zero.
 */
#include "game/devtools/ai_test/requested_monster.h"
#include "engine/core/text.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/effects/preload_pool.h"
#include "game/battle/models/model_parts.h"
#include "game/config/monster_config.h"
#include "game/config/stat_builders.h"
#include "game/dungeon/setup/battle_assets.h"
#include "game/dungeon/setup/preloading.h"

namespace devtools {
using battle::DungeonService;

// The id is split at its underscores, so 1002_2 gives group 1002, sub id 2 and level 1. An error
// raised while reading it ends in the catch below, so the caller gets an empty result instead of
// an exception.
std::optional<battle::MobSpawnInfo> RequestedMonster::Find(const std::string& id, const Vector3& position) {
    try {
        const auto parts = Split(id, "_");
        if (parts.size() < 2) Raise(ErrorKind::BadData, "it lacks its sub id");
        const int groupId = ToNumber<int>(parts[0]);
        const int subId = ToNumber<int>(parts[1]);
        const int level = parts.size() > 2 ? ToNumber<int>(parts[2]) : 1;
        auto data = battle::RunningMode()->GenerateMonsterData(groupId, subId, level);
        // Data may be generated even for a pair that has no stats in this mode, so the stats are
        // what decides whether the monster exists.
        if (!data->GetHeroLevelStats()) Raise(ErrorKind::MissingKey, "it has no stats here");
        return battle::MobSpawnInfo{.position = position, .groupId = groupId, .subId = subId, .level = level};
    } catch (const Error& error) {
        LogRoutineError("There is no monster '{}': {}", id, error.Message());
        return {};
    }
}

void RequestedMonster::Load() { LoadCharacter(mob.groupId, mob.subId); }

void RequestedMonster::LoadCharacter(int groupId, int subId) {
    const std::string path = battle::GetCharacterPrefabPath(groupId, subId);
    // Two monsters may summon the same one, or each other. Without this check they would be loaded
    // twice, or without end.
    if (std::ranges::count(asked, path) > 0) return;
    asked.push_back(path);
    ++pending;
    // A character that fails to load is logged but not counted down. Pending then stays above zero
    // and Spawn is never reached.
    auto onFailure = [](const std::string& missing) { LogRoutineError("There is no {}", missing); };
    dungeon::LoadTemplate(path, {this, &RequestedMonster::LoadNeedsOf}, onFailure);
}

void RequestedMonster::LoadNeedsOf(const Ref<GameObject>& character) {
    for (auto& path : dungeon::SkillPathInPrefab(character)) {
        skillPrefabPaths.push_back(path);
        ++pending;
        dungeon::LoadTemplate(path, {this, &RequestedMonster::CountDown}, {this, &RequestedMonster::CountDown});
    }
    for (auto& minion : dungeon::FindMinionsOfSpawnerSkill(character)) {
        const config::MonsterId id(minion);
        LoadCharacter(id.GroupId, id.SubId);
    }
    // The character gives up its own count last, once its effects and minions are counted. Done
    // earlier, this could bring pending to zero halfway through and spawn the monster too soon.
    CountDown();
}

void RequestedMonster::CountDown() {
    if (--pending == 0) Spawn();
}

// All is loaded by now, so the pool takes it up at once, also while something else is still being loaded.
void RequestedMonster::Spawn() {
    auto pool = DungeonService::GetEntry<battle::PreloadPool>(battle::DungeonBlackBoardName::SKILL_PREFAB_POOL);
    for (auto& path : skillPrefabPaths) Log("{}", path);
    pool->AddPreload(skillPrefabPaths, &dungeon::PoolPreloadedEffects);
    pool->Preload();
    Log("OnPreloadComplete");
    battle::RunSignal<battle::SpawnMonsterSignal>()->Dispatch(mob, onSpawn);
}

}
