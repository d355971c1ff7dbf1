#include "game/online/arena/arena_heroes.h"
#include "game/app/signals.h"
#include "game/lobby/resource_bar.h"
#include "game/online/backend/character_storage.h"

namespace online {

void AutoSaveArenaCharacterData::Enable(const Ref<player_data::MainCharacterData>& hero) {
    mainCharacterData = hero;
    enble = true;
    time = 1;
}

void AutoSaveArenaCharacterData::OnSimTime(std::uint32_t milliseconds) {
    if (!enble || time < 0) return;
    time -= float(milliseconds) / 1000;
    if (time >= 0) return;
    time = delay;
    Make<MainCharacterDataStorage>(RealtimeDatabase::At())->Save(mainCharacterData, [](bool success, std::string) {
        if (success) app::SignalManager::Get<lobby::OnSaveToCloudSuccessSignal>()->Dispatch();
    });
}

Ref<ArenaUserInfo> CacheMainCharacterDataManager::GetMainCharacterData(const std::string& userId) const {
    auto found = dict.find(userId);
    return found == dict.end() ? nullptr : found->second;
}

}
