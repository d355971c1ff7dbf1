#pragma once
#include "engine/io/mixer.h"

namespace engine {

// The system's sound device, which takes from its mixer what is to be heard.
class Loudspeaker {
public:
    static void Prepare();  // once, before the first

    Loudspeaker();
    Loudspeaker(const Loudspeaker&) = delete;
    ~Loudspeaker();
    bool Connected() const;

    Mixer mixer;

private:
    std::uint32_t device = 0;  // none, if there is no sound
};

}
