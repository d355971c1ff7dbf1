#pragma once
#include "game/app/time_engines.h"
#include "game/online/backend/character_storage.h"

// The copies of heroes that fight beside other players.
namespace online {

class RaidMainCharacterDataStorage : public TimestampMainCharacterDataStorage {
public:
    using TimestampMainCharacterDataStorage::TimestampMainCharacterDataStorage;

protected:
    std::string GetRefToCharacterData(const std::string& id) override;
    std::string GetRefToBot(const std::string& id) override;
    const std::vector<std::string>& GetFieldNamesToRemove() override;
};

// Of heroes who belong to nobody.
class RaidBotCharacterDataStorage : public RaidMainCharacterDataStorage {
public:
    RaidBotCharacterDataStorage(Ref<RealtimeDatabase> database, BotId botId)
        : RaidMainCharacterDataStorage(std::move(database)), botId(std::move(botId)) {}

protected:
    std::string GetCharacterId(const MainCharacterData&) override { return botId.Obtain(); }
    std::string GetRefToCharacterData(const std::string& id) override { return GetRefToBot(id); }

private:
    BotId botId;
};

// Keeps the copy of a hero fresh once he has joined a season.
class AutoSaveRaidCharacterData : public Object, public app::SimTimeObserver {
public:
    void Enable(const Ref<MainCharacterData>& hero);  // the first copy goes out after a second
    void UpdateCooldown(float seconds) { delay = seconds; }
    void OnSimTime(std::uint32_t milliseconds) override;

private:
    bool enabled = false;
    float time = 1800, delay = 3600;
    Ref<MainCharacterData> characterData;
};

}
