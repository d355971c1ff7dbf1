#pragma once
#include "engine/core/random.h"

namespace app {

// Whoever draws from a seed of his own for a while keeps the general generator, which then goes on as if nothing had
// been drawn.
class KeptRandom {
public:
    KeptRandom() = default;
    KeptRandom(const KeptRandom&) = delete;
    ~KeptRandom() { engine::gameRandom = before; }

private:
    const engine::Random before = engine::gameRandom;
};

}
