#pragma once
#include "game/online/backend/hero_upload.h"

// The copies of heroes that fight beside other players.
namespace online {

class RaidMainCharacterDataStorage : public TimestampMainCharacterDataStorage {
public:
    using TimestampMainCharacterDataStorage::TimestampMainCharacterDataStorage;

protected:
    std::string GetRefToCharacterData(const std::string& id) override;
    std::string GetRefToBot(const std::string& id) override;
};
using RaidBotCharacterDataStorage = StorageOfBot<RaidMainCharacterDataStorage>;

// Keeps the copy of a hero fresh once he has joined a season.
class AutoSaveRaidCharacterData : public AutoSaveCharacterData {
protected:
    Ref<MainCharacterDataStorage> Storage() const override;
    void OnSaved() override;
};

// Call this when a player comes to the arena or the raid. If he has joined their seasons, others then meet his hero in
// both as he is now.
void RenewCopiesOf(const Ref<MainCharacterData>& hero);

}
