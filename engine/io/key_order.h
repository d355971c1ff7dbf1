#pragma once
#include <string_view>

namespace engine {

// Among the keys that went down in this frame, the first has the least. Those that didn't come last.
int OrderOfPress(std::string_view key);

}
