/*
 * Looks up another player's hero by user id, giving none if uncached.
 */
#include "game/online/arena/arena_heroes.h"

namespace online {

Ref<ArenaUserInfo> CacheMainCharacterDataManager::GetMainCharacterData(const std::string& userId) const {
    auto found = dict.find(userId);
    return found == dict.end() ? nullptr : found->second;
}

}
