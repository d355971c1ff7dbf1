/*
 * Copies the first names into a plain list once the table is read; an empty name ends the copying,
 * keeping those before it.
 */
#include "game/config/account/display_names.h"
#include "engine/core/log.h"

namespace config {

static const Tables<RandomDisplayNameConfig> tables;

void RandomDisplayNameConfig::OnMapValue(std::string_view) {
    for (auto& [key, name] : firstNames) {
        if (name.firstName.empty()) return LogError("parse random name config error: \"{}\" has no firstName", key);
        m_firstName.push_back(name);
    }
}

}
