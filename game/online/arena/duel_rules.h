#pragma once
#include "game/config/config_manager.h"

namespace online {

// `soak battles` fails when the rules of fights have changed, and says what stands here then.
constexpr std::uint64_t rulesOfFights = 0x70db5ccab98b60da;

// The rules by which duels are fought now. One that was fought by others would end otherwise when it is shown again.
inline std::string RulesOfDuels() {
    return fmt::format("{:x} {}", rulesOfFights, config::GetConfigManager()->Version());
}

}
