#pragma once
#include "game/records/feature_unlocked.h"
#include <array>
#include <optional>
#include <string>

namespace soak {

// What a player does with a feature once it is open to him: playtest commands, a line each, that begin on the main
// screen and may end anywhere, even in a battle, which he then fights. Each group of features has its file below
// tests/soak/player/features/:
//     const FirstTime vendor(FeatureName::Vendor, "tap Town/Vendor \n until ShopVendorPopup");
class FirstTime {
public:
    using Question = bool (*)();
    FirstTime(app::FeatureName feature, std::string steps, Question hasSucceeded = nullptr);  // when its gate opens
    FirstTime(const std::string& what, Question isPossible, std::string steps);               // for what has no gate

    using Marks = std::array<bool, 64>;  // room for more than there are
    // Does what has become possible and isn't marked yet, tells when, and leaves a picture of each.
    static void TakeAll(Marks& done, const std::string& moment);
    static void PassOver(Marks& done);              // what is possible already
    static std::string Missing(const Marks& done);  // the names of what was never possible

private:
    bool IsPossible() const;
    void Do(const std::string& name) const;

    std::string steps;
    std::optional<app::FeatureName> feature;
    Question isPossible = nullptr, hasSucceeded = nullptr;
};

}
