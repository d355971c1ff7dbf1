#pragma once
#include <cstdint>
#include <vector>

namespace engine {

// A part of the screen in pixels, from the left lower corner.
struct PixelArea {
    int x = 0, y = 0, width = 0, height = 0;
    bool IsEmpty() const { return width <= 0 || height <= 0; }
    PixelArea Within(const PixelArea& other) const;
};

// Finds where a picture differs from the one before, so that only that is drawn anew. Each tile of the screen has a sum
// of all that is drawn on it: another sum, another look.
class Changes {
public:
    static void Begin(int width, int height);                     // of the screen
    static void Add(const PixelArea& place, std::uint64_t look);  // there something is drawn that looks like that
    static std::vector<PixelArea> End();                          // they don't overlap
    static void Forget();                                         // the picture before is lost

    static constexpr std::uint64_t Mix(std::uint64_t sum, std::uint64_t value) {
        sum = (sum ^ value) * 0x9e3779b97f4a7c15;
        return sum ^ sum >> 32;
    }
};

}
