#pragma once
#include "game/config/config_manager.h"

namespace online {

// `soak battles` fails when the rules of fights have changed, and says what stands here then.
constexpr std::uint64_t rulesOfFights = 0xd89100ba58efddd7;

// One that was fought by other rules would end otherwise when it is shown again.
inline std::string RulesOfDuels() {
    return fmt::format("{:x} {}", rulesOfFights, config::GetConfigManager()->Version());
}

}
