#include "game/online/raid/raid_heroes.h"
#include "engine/core/log.h"
#include "game/app/signals.h"
#include "game/lobby/resource_bar.h"

namespace online {

std::string RaidMainCharacterDataStorage::GetRefToCharacterData(const std::string& id) {
    return "/raid/usersData/mainCharactersData/" + id;
}
std::string RaidMainCharacterDataStorage::GetRefToBot(const std::string& id) {
    return "/raid/config/bots/mainCharactersData/" + id;
}

const std::vector<std::string>& RaidMainCharacterDataStorage::GetFieldNamesToRemove() {
    static const std::vector<std::string> names = {"achievementData",
                                                   "bloodyTowerProgressData",
                                                   "crystal",
                                                   "crystalObscuredInt",
                                                   "dailyLoginDatas",
                                                   "dailyQuestData",
                                                   "dungeonWatchVodData",
                                                   "featureUnlocked",
                                                   "firstTopUpBoughtData",
                                                   "hellModeData",
                                                   "highestValueData",
                                                   "levelUpPackageBoughtData",
                                                   "newSubscribePackageBoughtDatas",
                                                   "piggyBankData",
                                                   "shopVendorData",
                                                   "soul",
                                                   "soulObscuredInt",
                                                   "stamina",
                                                   "subscribePackageBoughtDatas",
                                                   "timeCreateCharacter",
                                                   "tutorialData",
                                                   "videoPoint",
                                                   "worldMapData",
                                                   "duelArenaData",
                                                   "firstAnniversaryQuestData",
                                                   "firstAnniversaryLoginData"};
    return names;
}

void AutoSaveRaidCharacterData::Enable(const Ref<MainCharacterData>& hero) {
    characterData = hero;
    enabled = true;
    time = 1;
}

void AutoSaveRaidCharacterData::OnSimTime(std::uint32_t milliseconds) {
    if (!enabled || !(time >= 0)) return;
    time -= float(milliseconds) / 1000;
    if (time >= 0) return;
    time = delay;
    auto onSaved = [](bool success, const std::string&) {
        if (!success) return;
        app::SignalManager::Get<lobby::OnSaveToCloudSuccessSignal>()->Dispatch();
        LogRoutineError("AutoSaveRaidCharacterData");
    };
    Make<RaidMainCharacterDataStorage>(RealtimeDatabase::At())->Save(characterData, onSaved);
}

}
