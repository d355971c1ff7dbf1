/*
 * Splits a version text at its dots into whole numbers, so that 1.10 counts as greater than 1.9,
 * and checks two versions for equality.
 */
#include "game/config/remote/config_version.h"
#include "engine/core/text.h"

namespace config {

static const Tables<VersionConstant> tables;

ConfigVersion::ConfigVersion(std::string text) : rawValue(std::move(text)) {
    for (auto& part : engine::Split(rawValue, ".")) split.push_back(ToNumber<int>(part));
}
bool ConfigVersion::EqualTo(const ConfigVersion& other) const {
    if (Length() != other.Length()) Raise(ErrorKind::InvalidOperation, "Different length, cannot compare");
    return split == other.split;
}

}
