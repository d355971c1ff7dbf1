#include "game/records/user_data.h"
#include "engine/io/device.h"

namespace player_data {

Ref<UserData> UserData::InitData() {
    currentSelectCharacter = 0;
    type = UserDataType::Init;
    return this;
}

void UserData::AddCharacter(const Ref<MainCharacterData>& hero) {
    MainCharacterCollectDatas.push_back(hero);
    int highest = hero->id;
    for (auto& other : MainCharacterCollectDatas) highest = std::max(highest, other->id);
    hero->id = highest + 1;
}
void UserData::DeleteCharacter(const Ref<MainCharacterData>& hero) {
    auto& heroes = MainCharacterCollectDatas;
    if (auto place = std::find(heroes.begin(), heroes.end(), hero); place != heroes.end()) heroes.erase(place);
    if (!GetCurrentCharacterData() && !heroes.empty()) currentSelectCharacter = heroes.front()->id;
}
Ref<MainCharacterData> UserData::GetMainCharacterData(int id) const {
    for (auto& hero : MainCharacterCollectDatas)
        if (hero->id == id) return hero;
    return {};
}
Ref<MainCharacterData> UserData::FindCharacterWithGroupId(int groupId, int subId) const {
    for (auto& hero : MainCharacterCollectDatas)
        if (hero->groupId == groupId && hero->subId == subId) return hero;
    return {};
}

const std::string& UserData::GetUserId() {
    if (userId.empty()) userId = device::Identifier();
    return userId;
}
void UserData::SetFirebaseUID(const std::string& id) {
    fireBaseUserId = id;
    for (auto& hero : MainCharacterCollectDatas) hero->firebaseUID = id;
}
void UserData::IncreaseNumberOfClosingRatePopUp(int dungeonId) {
    ratingDict[std::to_string(dungeonId)] = true;
    ++numberofCloseRatePopUp;
}

}
