#pragma once
#include "game/config/config_manager.h"

namespace online {

// `soak battles` fails when the rules of fights have changed, and says what stands here then.
constexpr std::uint64_t rulesOfFights = 0x84ba376fbaa4a0c2;

// Duels by the rules before them can still be shown: out of a dash that followed another at once nobody could strike.
// The next change of the rules ends that, and with it `GoesByRulesBefore`.
constexpr std::uint64_t rulesBefore = 0xe828ed3052fe1695;
static_assert(rulesBefore != rulesOfFights);

// One that was fought by other rules would end otherwise when it is shown again.
inline std::string RulesOfDuels(std::uint64_t rules = rulesOfFights) {
    return fmt::format("{:x} {}", rules, config::GetConfigManager()->Version());
}

}
