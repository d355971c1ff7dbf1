#pragma once
#include "game/config/config_manager.h"

namespace online {

// `soak battles` fails when the rules of fights have changed, and says what stands here then.
constexpr std::uint64_t rulesOfFights = 0xe828ed3052fe1695;

// Duels by the rules before them can still be shown: whoever was struck in the midst of a skill could strike meanwhile,
// and who was struck in a blow began it anew after his next skill. The next change of the rules ends that, and with it
// `GoesByRulesBefore`.
constexpr std::uint64_t rulesBefore = 0x70db5ccab98b60da;
static_assert(rulesBefore != rulesOfFights);

// One that was fought by other rules would end otherwise when it is shown again.
inline std::string RulesOfDuels(std::uint64_t rules = rulesOfFights) {
    return fmt::format("{:x} {}", rules, config::GetConfigManager()->Version());
}

}
