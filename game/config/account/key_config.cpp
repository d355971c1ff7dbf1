/*
 * Finds a counter's row by its code; a missing row raises, so callers never get a null.
 */
#include "game/config/account/key_config.h"

namespace config {

static const Tables<KeyConfig> tables;

const KeyConfigElement& KeyConfig::Get(std::string_view code) const {
    auto* element = keys.Find(code);
    if (!element) Raise(ErrorKind::MissingKey, "the key table lacks \"" + std::string(code) + "\"");
    return *element;
}

}
