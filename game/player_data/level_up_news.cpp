/*
 * Marks all equipment categories, rune types and crafting materials as seen in the session, then
 * empties the three level-up stores.
 */
#include "game/player_data/level_up_news.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"

namespace player_data {

using app::Service;

void ForgetNews() {
    auto session = app::Session();
    for (auto category : EnumMembers<items::EquipmentCategory>()) session->SetHasSeenEquipmentWithCategory(category);
    for (auto type : EnumMembers<items::RuneType>()) session->SetHasSeenRuneWithType(type);
    session->SetHasSeenCraftingMaterial();
    Service::Get<CharacterLevelUpCacheData>()->Clear();
    Service::Get<NewSkillUnlockNotifyData>()->queue.clear();
    // An empty set replaces the last level-up's skills and so clears all three lists at once.
    Service::Get<NewSkillUnlockDataManager>()->LevelUp({});
}

}
