/*
 * Keeps the time left for each item id and lowers it by the frame's time.
 */
#include "game/battle/board/item_cooldowns.h"
#include "game/battle/board/dungeon_service.h"

namespace battle {

// The time left starts at 0, so an item is ready until its first reset.
void SkillCooldownManager::SetupCooldown(int id, double cooldown) { cooldowns.emplace(id, CooldownData{cooldown}); }

void SkillCooldownManager::ResetCooldown(int id) {
    auto found = cooldowns.find(id);
    if (found != cooldowns.end()) found->second.currentCooldown = found->second.originalCooldown;
}

float SkillCooldownManager::GetCooldown(int id) const {
    auto found = cooldowns.find(id);
    return found == cooldowns.end() ? 0 : float(found->second.currentCooldown);
}

void SkillCooldownManager::Update(float deltaTime) {
    // May end just below 0: 0.01 less 0.03 gives -0.02, still ready.
    for (auto& [id, cooldown] : cooldowns)
        if (cooldown.currentCooldown > 0) cooldown.currentCooldown -= deltaTime;
}

// Fetched once, so the manager must be filed beforehand.
SkillCooldownSystem::SkillCooldownSystem()
    : skillCooldownManager(
          DungeonService::GetEntry<SkillCooldownManager>(DungeonBlackBoardName::SKILL_COOLDOWN_MANAGER)) {}

}
