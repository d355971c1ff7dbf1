#pragma once
#include "game/records/character_data.h"
#include "game/records/interstitial_data.h"
#include "game/records/feature_records.h"

namespace player_data {

ENUM(UserDataType, Init = 0, Guest, Facebook, Google)

// When the clock last went back, and from where; nothing once it has come forward again.
struct ClockSetBack {
    RECORD(ClockSetBack)
    FIELD(int, from) = 0;
    FIELD(int, to) = 0;
    FIELD(int, lastFrom) = 0;  // where it went back in several steps: from where in the last one
    std::int64_t Seconds() const { return std::int64_t(from) - to; }
};

// The account: everything that is saved hangs here. One is registered while the game runs.
class UserData : public Object {
    RECORD(UserData)
    Ref<UserData> InitData();      // of a new player who has not signed in
    std::string FindFlaw() const;  // why it can't be played, without a word of its content; empty when it can

    void AddCharacter(const Ref<MainCharacterData>& hero);  // gives him the next id
    void DeleteCharacter(const Ref<MainCharacterData>& hero);
    void SetSelectCharacter(int characterId) { currentSelectCharacter = characterId; }
    Ref<MainCharacterData> GetCurrentCharacterData() const { return GetMainCharacterData(currentSelectCharacter); }
    Ref<MainCharacterData> GetMainCharacterData(int id) const;  // none when no hero has the id
    Ref<MainCharacterData> FindCharacterWithGroupId(int groupId, int subId) const;

    const std::string& GetUserId();              // at first the device's
    void SetFirebaseUID(const std::string& id);  // of all heroes too
    bool HasLinkWith(UserDataType type) const { return std::find(linked.begin(), linked.end(), type) != linked.end(); }
    void LinkDataTo(UserDataType type) {
        if (!HasLinkWith(type)) linked.push_back(type);
    }

    void IncreaseNumberOfClosingRatePopUp(int nodeId);  // after this adventure
    bool IsOpenedRatePopUpAtDungeon(int nodeId) const;

    FIELD(int, currentSelectCharacter) = 0;
    FIELD(int, lasTimePlayed) = 0;  // stamped by every write
    FIELD(std::string, userId);
    FIELD(std::string, fireBaseUserId);
    FIELD(std::vector<Ref<MainCharacterData>>, MainCharacterCollectDatas);
    FIELD(std::string, lastVersionPlayed);
    FIELD(int, lastTimeCheckNewDay) = 0;
    FIELD(ClockSetBack, clockSetBack);
    FIELD(std::string, lastDeviceId);
    FIELD(int, lastTimeShowAskForSave) = 0;
    FIELD(int, skillPointPurchased) = 0;  // by older releases; moves to the selected hero
    FIELD(bool, hasRateApp) = false;
    FIELD(int, numberofCloseRatePopUp) = 0;
    FIELD(OrderedMap<bool>, ratingDict);  // by dungeon id
    FIELD(UserDataType, type) = UserDataType::Guest;
    FIELD(std::vector<UserDataType>, linked);
    FIELD(Ref<NotificationData>, notificationData) = Make<NotificationData>();
    FIELD(bool, hasUseNewLogin) = false;
    FIELD(std::vector<int>, characterCanCreateFree);  // hero groups
    FIELD(shop::InterstitialData, interstitialData);
    FIELD(std::vector<std::string>, validPurchasedProducts);  // the store's transactions whose goods were granted
};

}
