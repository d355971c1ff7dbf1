#pragma once
#include "engine/core/document.h"
#include "engine/io/realtime_database.h"
#include "game/online/backend/character_id.h"
#include "game/player_data/cloud/cloud_save.h"

// The copies of heroes that other players fight. Data of others isn't trusted: what can't be read fails the read.
namespace online {
using namespace engine;
using player_data::MainCharacterData;

// All that other players fight and see of a hero, but none of his times. Experience counts by whole levels, and his bag
// not at all.
std::string WhatOthersMeet(const MainCharacterData& hero);

// Brings a hero from an older version of the game up to today's rules for gear, skills and masteries.
void BringUpToDate(const Ref<MainCharacterData>& hero);

// The arena's copies. The raid keeps some of its own.
class MainCharacterDataStorage : public Object {
public:
    using Saved = Callback<bool, std::string>;
    using Found = Callback<bool, std::string, Ref<MainCharacterData>>;
    static constexpr const char* path_to_main_character_data = "/arena/usersData/mainCharactersData";

    explicit MainCharacterDataStorage(Ref<RealtimeDatabase> database) : database(std::move(database)) {}

    void Save(const Ref<MainCharacterData>& hero, Saved callback);
    std::string SnapshotOf(const MainCharacterData& hero);  // the JSON that Save writes

    // Takes a hero's id, or a bot's, and brings his copy up to date. For a hero whom a search has found it fails where
    // he hasn't about the power that the search told: his copy has changed since.
    void Read(const std::string& id, Found callback, std::optional<std::int64_t> toldPower = {});

protected:
    virtual std::string GetCharacterId(const MainCharacterData& hero);
    virtual std::string GetRefToCharacterData(const std::string& id);
    virtual std::string GetRefToBot(const std::string& id);
    virtual void ProcessJsonObj(Document& snapshot) { (void)snapshot; }

private:
    Ref<RealtimeDatabase> database;
};

// Adds the time of the write, as the server knows it.
class TimestampMainCharacterDataStorage : public MainCharacterDataStorage {
public:
    using MainCharacterDataStorage::MainCharacterDataStorage;

protected:
    void ProcessJsonObj(Document& snapshot) override;
};

// The copies of heroes who belong to nobody.
template <class Storage>
class StorageOfBot : public Storage {
public:
    StorageOfBot(Ref<RealtimeDatabase> database, BotId botId) : Storage(std::move(database)), botId(std::move(botId)) {}

protected:
    std::string GetCharacterId(const MainCharacterData&) override { return botId.Obtain(); }
    std::string GetRefToCharacterData(const std::string& id) override { return this->GetRefToBot(id); }

private:
    BotId botId;
};
using BotCharacterDataStorage = StorageOfBot<MainCharacterDataStorage>;

class BotProgressStorage : public Object {
public:
    explicit BotProgressStorage(Ref<RealtimeDatabase> database) : database(std::move(database)) {}
    void Save(const std::string& botId, const std::string& json, MainCharacterDataStorage::Saved callback);

private:
    Ref<RealtimeDatabase> database;
};

using player_data::OutcomeText;

}
