#pragma once
#include "game/config/config_manager.h"

namespace online {

// `soak battles` fails when the rules of fights have changed, and says what stands here then.
constexpr std::uint64_t rulesOfFights = 0x70db5ccab98b60da;

// The rules before them can still be shown: whoever a stun took out of a skill was free to strike. With the next change
// of the rules that ends, and with it `FreesWhoIsStunnedInASkill`.
constexpr std::uint64_t rulesBefore = 0x70db5ccab98b60da;

// One that was fought by other rules would end otherwise when it is shown again.
inline std::string RulesOfDuels(std::uint64_t rules = rulesOfFights) {
    return fmt::format("{:x} {}", rules, config::GetConfigManager()->Version());
}

}
