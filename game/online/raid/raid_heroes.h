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

// Whoever comes to the arena or the raid is met in both as he is now, if he has joined their seasons.
void RenewCopiesOf(const Ref<MainCharacterData>& hero);

}
