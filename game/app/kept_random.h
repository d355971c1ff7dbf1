#pragma once
#include "engine/core/random.h"

namespace app {

// Keeps the state of the general generator and restores it at the end. Code that seeds the generator for itself holds
// one of these meanwhile, and afterwards the game draws as if nothing had happened.
class KeptRandom {
public:
    KeptRandom() = default;
    KeptRandom(const KeptRandom&) = delete;
    ~KeptRandom() { engine::gameRandom = before; }

private:
    const engine::Random before = engine::gameRandom;
};

}
