#pragma once

// The window's own keys, by the names that Input gives them.
namespace engine {
constexpr const char* backKey = "Escape";
constexpr const char* fullScreenKey = "F11";
}
