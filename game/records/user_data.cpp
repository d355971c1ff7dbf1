/*
 * Looks after the account's list of heroes, the selection among them and the few values that
 * belong to the player himself. The selection is an id and not a pointer, so it is looked up in
 * the list at each use and can point to nobody. FindFlaw checks a whole account for what the other
 * methods take for granted: no empty entries, and a selected hero who exists.
 */
#include "game/records/user_data.h"
#include "engine/io/device.h"
#include <set>

namespace player_data {

Ref<UserData> UserData::InitData() {
    currentSelectCharacter = 0;
    type = UserDataType::Init;
    return this;
}

// The name of a record that the hero lacks and nothing would make for him.
static const char* MissingRecord(const MainCharacterData& hero) {
    // These are compared with the field names letter by letter, capitals included, so renaming
    // such a field means changing its entry here.
    static const std::set<std::string_view> mayBeAbsent{
        "facebookRewardData", "shopVendorData", "levelUpPackageBoughtData",  "BundlePackageBoughtData",
        "tutorialData",       "CountryInfo",    "firstAnniversaryLoginData", "eventWarData"};
    for (auto& field : TypeOf<MainCharacterData>()->fields) {
        if (field.type()->kind != Kind::Handle || mayBeAbsent.contains(field.name)) continue;
        bool present = false;
        field.Read(&hero, [&](const void* handle) { present = HeldObject(handle); });
        if (!present) return field.name;
    }
    return nullptr;
}

// The loop must come first: looking up the selected hero reads the id of entries in the list,
// which an empty one would not survive.
std::string UserData::FindFlaw() const {
    for (auto& hero : MainCharacterCollectDatas) {
        if (!hero) return "a hero is missing";
        if (auto* record = MissingRecord(*hero)) return std::string("a hero lacks his ") + record;
    }
    // An empty list is accepted only when a version was played before; without one, the account
    // counts as flawed.
    const bool hasDeletedLastHero = MainCharacterCollectDatas.empty() && !lastVersionPlayed.empty();
    return hasDeletedLastHero || GetCurrentCharacterData() ? "" : "the selected hero isn't there";
}

// The hero is in the list before the search, so his own id counts too. With others at 1 and 4 and
// his at 0 he gets 5; alone with 0 he gets 1.
void UserData::AddCharacter(const Ref<MainCharacterData>& hero) {
    MainCharacterCollectDatas.push_back(hero);
    int highest = hero->id;
    for (auto& other : MainCharacterCollectDatas) highest = std::max(highest, other->id);
    hero->id = highest + 1;
}
void UserData::DeleteCharacter(const Ref<MainCharacterData>& hero) {
    auto& heroes = MainCharacterCollectDatas;
    if (auto place = std::find(heroes.begin(), heroes.end(), hero); place != heroes.end()) heroes.erase(place);
    // If the selected hero is gone, the first one left takes his place. With none left the old id
    // stays, and the lookup finds nobody.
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

// The device's identifier is stored on the first call, so later calls return the same id until
// userId is changed.
const std::string& UserData::GetUserId() {
    if (userId.empty()) userId = device::Identifier();
    return userId;
}
void UserData::SetFirebaseUID(const std::string& id) {
    fireBaseUserId = id;
    for (auto& hero : MainCharacterCollectDatas) hero->firebaseUID = id;
}

// Closing it twice at node 12 leaves one entry "12" but adds 2 to the count.
void UserData::IncreaseNumberOfClosingRatePopUp(int nodeId) {
    const auto node = std::to_string(nodeId);
    if (!ratingDict.Contains(node)) ratingDict[node] = true;
    ++numberofCloseRatePopUp;
}
bool UserData::IsOpenedRatePopUpAtDungeon(int nodeId) const {
    auto* opened = ratingDict.Find(std::to_string(nodeId));
    return opened && *opened;
}

}
