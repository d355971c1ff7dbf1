#pragma once
#include "game/config/config_manager.h"

namespace config {

struct Vconfig {
    RECORD(Vconfig)
    FIELD(std::string, version);
    FIELD(std::string, status);
};

// The version of a set of tables.
class VersionConstant : public IConfig {
    RECORD(VersionConstant)
    FIELD(Vconfig, config);
};

// A version such as 1.4.0.2.
class ConfigVersion {
public:
    explicit ConfigVersion(std::string text);  // raises when a part is no number
    const std::string& RawValue() const { return rawValue; }
    const std::vector<int>& Split() const { return split; }
    int Length() const { return int(split.size()); }
    bool GreaterThan(const ConfigVersion& other) const { return split > other.split; }  // 1.2.0.1 is greater than 1.2.0
    bool EqualTo(const ConfigVersion& other) const;  // raises for versions of different length
    bool GreaterThanOrEqualTo(const ConfigVersion& other) const { return GreaterThan(other) || EqualTo(other); }

private:
    std::string rawValue;
    std::vector<int> split;
};

}
