/*
 * Gives the database paths of the heroes' and bots' copies for the raid, and starts the upkeep of
 * a player's own copies for the arena and the raid.
 */
#include "game/online/raid/raid_heroes.h"
#include "engine/core/log.h"
#include "game/app/service.h"
#include "game/online/arena/arena_heroes.h"
#include "game/online/raid/raid_state.h"

namespace online {

std::string RaidMainCharacterDataStorage::GetRefToCharacterData(const std::string& id) {
    return "/raid/usersData/mainCharactersData/" + id;
}
std::string RaidMainCharacterDataStorage::GetRefToBot(const std::string& id) {
    return "/raid/config/bots/mainCharactersData/" + id;
}

Ref<MainCharacterDataStorage> AutoSaveRaidCharacterData::Storage() const {
    return Make<RaidMainCharacterDataStorage>(RealtimeDatabase::At());
}
void AutoSaveRaidCharacterData::OnSaved() {
    Log("AutoSaveRaidCharacterData");
    RaidState()->ForgetCharacterData();  // the player may look at his own hero
}

void RenewCopiesOf(const Ref<MainCharacterData>& hero) {
    // Each mode is judged by its own data, so a hero who has joined only the raid's season is
    // followed for the raid alone.
    if (hero->duelArenaData->newSeasonProgress) app::Service::Get<AutoSaveArenaCharacterData>()->Follow(hero);
    if (hero->raidData->hasJoinedSeason) app::Service::Get<AutoSaveRaidCharacterData>()->Follow(hero);
}

}
