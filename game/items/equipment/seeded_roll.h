#pragma once
#include "game/app/kept_random.h"
#include <optional>

namespace items {

// The generator follows a known seed while this lives. With none it runs on.
class SeededRoll {
public:
    explicit SeededRoll(std::optional<int> seed) {
        if (!seed) return;
        kept.emplace();
        engine::gameRandom.Seed(*seed);
    }

private:
    std::optional<app::KeptRandom> kept;
};

}
