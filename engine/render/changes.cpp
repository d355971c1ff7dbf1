/*
 * Finds the tiles of the screen that look different from last time and joins them into rectangles.
 * Begin sets up one sum per tile, Add mixes a look into each tile it touches, and End compares the
 * sums with the kept ones and then keeps the new. As mixing depends on order, drawing the same
 * things in another order counts as a change too.
 */
#include "engine/render/changes.h"
#include <algorithm>

namespace engine {

PixelArea PixelArea::Within(const PixelArea& other) const {
    const int left = std::max(x, other.x), bottom = std::max(y, other.y);
    return {left, bottom, std::max(std::min(x + width, other.x + other.width) - left, 0),
            std::max(std::min(y + height, other.y + other.height) - bottom, 0)};
}

namespace {

constexpr int side = 32;
PixelArea screen;
int columns = 0, rows = 0;
std::vector<std::uint64_t> sums, last;

// From one tile as far to the right as all have changed, then up. Those no longer count.
PixelArea TakeFrom(int column, int row, std::vector<char>& changed) {
    const auto at = [&](int x, int y) { return changed.begin() + y * columns + x; };
    const auto width = std::find(at(column, row), at(columns, row), char(false)) - at(column, row);
    int top = row;
    // Grows only while the whole width has changed, and unmarks each row so that no tile is taken
    // twice.
    while (top < rows && std::find(at(column, top), at(column, top) + width, char(false)) == at(column, top) + width)
        std::fill_n(at(column, top++), width, char(false));
    return PixelArea{column * side, row * side, int(width) * side, (top - row) * side}.Within(screen);
}

}

void Changes::Begin(int width, int height) {
    screen = {0, 0, width, height};
    // Rounded up, so a width of 100 has 4 columns; Within cuts the last one to the screen.
    columns = (width + side - 1) / side;
    rows = (height + side - 1) / side;
    sums.assign(std::size_t(columns) * std::size_t(rows), 0);
}

void Changes::Add(const PixelArea& place, std::uint64_t look) {
    const PixelArea seen = place.Within(screen);
    if (seen.IsEmpty()) return;
    const int right = (seen.x + seen.width - 1) / side, top = (seen.y + seen.height - 1) / side;
    for (int row = seen.y / side; row <= top; ++row)
        for (int column = seen.x / side; column <= right; ++column) {
            auto& sum = sums[std::size_t(row * columns + column)];
            sum = Mix(sum, look);
        }
}

std::vector<PixelArea> Changes::End() {
    // In percent of the tiles. For more it's cheaper to draw all: what lies in several areas is drawn in each.
    constexpr int most = 60, forEachArea = 1;
    std::vector<char> changed(sums.size(), true);
    // After Forget, or with another number of tiles, all count as changed.
    if (last.size() == sums.size())
        for (std::size_t i = 0; i < sums.size(); ++i) changed[i] = sums[i] != last[i];
    last = sums;
    const auto tiles = std::ssize(sums), due = std::ranges::count(changed, char(true));
    std::vector<PixelArea> areas;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            if (changed[std::size_t(row * columns + column)]) areas.push_back(TakeFrom(column, row, changed));
    // With 100 tiles and 50 due, 8 areas pass, as 5000 isn't above 5200; 12 lower the limit to
    // 4800 and the whole screen is returned.
    if (due * 100 > tiles * (most - std::ssize(areas) * forEachArea)) return {screen};
    return areas;
}

void Changes::Forget() { last.clear(); }

}
