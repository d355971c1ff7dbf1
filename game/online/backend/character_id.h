#pragma once
#include <string>

namespace player_data {
class MainCharacterData;
}

namespace online {

// A hero's id online: "device_name_time". A name with "_" can't be read back, and such a player isn't found.
class CharacterId {
public:
    CharacterId(std::string deviceId, std::string characterName, int characterCreationTime)
        : deviceId(std::move(deviceId)),
          characterName(std::move(characterName)),
          characterCreationTime(characterCreationTime) {}
    CharacterId(std::string characterName, int characterCreationTime)
        : CharacterId("", std::move(characterName), characterCreationTime) {}
    explicit CharacterId(const std::string& raw);  // raises for what is none
    virtual ~CharacterId() = default;

    virtual std::string Obtain();  // its text

    std::string deviceId;
    std::string characterName;
    int characterCreationTime = 0;
    std::string raw;
};

class BotId : public CharacterId {
public:
    BotId(const std::string& characterName, int count) : CharacterId(characterName, 0), count(count) {}
    std::string Obtain() override;
    int count;
};

CharacterId GetCharacterId(const player_data::MainCharacterData& hero);
bool IsCharacterId(const std::string& text);
bool IsBot(const std::string& id);

// Why the server keeps his records from this device: he came there with another, and the two share no account yet.
bool IsOthersHero(const std::string& reason);

}
