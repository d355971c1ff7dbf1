/*
 * Declares the table of names for players. The mapped rows stay in an ordered map, while the
 * getters return references to plain vectors that belong to the config, so a caller must not
 * outlive it with them.
 */
#pragma once
#include "game/config/config_manager.h"

namespace config {

struct RandomDisplayFirstNameValue {
    RECORD(RandomDisplayFirstNameValue)
    FIELD(std::string, firstName);
};
struct RandomDisplayLastNameValue {
    RECORD(RandomDisplayLastNameValue)
    FIELD(std::string, lastname);
};

// Names for players who give none.
class RandomDisplayNameConfig : public IConfig {
    RECORD(RandomDisplayNameConfig)
    FIELD(OrderedMap<RandomDisplayFirstNameValue>, firstNames);
    // Empty until OnMapValue has run, then in the order of the table.
    const std::vector<RandomDisplayFirstNameValue>& GetFirstNames() const { return m_firstName; }
    const std::vector<RandomDisplayLastNameValue>& GetLastName() const { return m_lastName; }
    void OnMapValue(std::string_view content) override;

private:
    std::vector<RandomDisplayFirstNameValue> m_firstName;
    std::vector<RandomDisplayLastNameValue> m_lastName;
};

}
