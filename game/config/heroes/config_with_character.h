#pragma once
#include "engine/core/describe.h"

namespace config {
using namespace engine;

// One text for each hero.
class ConfigWithCharacter : public Object {
    RECORD(ConfigWithCharacter)
    FIELD(std::string, character11);
    FIELD(std::string, character21);
    FIELD(std::string, character31);
    FIELD(std::string, character41);
    FIELD(std::string, character51);

    std::string GetInfo(int groupId, int subId) const;  // "null" for a hero without text
    std::vector<std::string> GetAllConfig() const {
        return {character11, character21, character31, character41, character51};
    }
};

}
