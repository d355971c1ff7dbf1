#include "engine/json.h"
#include "engine/time.h"
#include "game/player_data/user_data.h"
#include <cstdlib>

using namespace player_data;

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    Time::Drive(std::int64_t(63'900'000'000) * 10'000'000);          // new records are stamped
    return 0;
}

// An account that can be read is saved as one that reads back as the same.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    std::string_view text(reinterpret_cast<const char*>(data), size);
    try {
        auto first = json::From(json::To<Ref<UserData>>(text), false);
        if (json::From(json::To<Ref<UserData>>(first), false) != first) std::abort();
    } catch (const Error&) {}
    return 0;
}
