#pragma once
#include "engine/ui/widgets.h"

namespace ui_services {
using namespace engine;

// What the letters cover of a label's area.
Rect Letters(const Ref<Label>& label);

// Something that is read, tapped or looked at, in interface units from the screen's middle.
struct Sight {
    Rect area;
    float weight = 1;      // how much it matters whether it is covered
    bool mayMove = false;  // long lists are moved, and fighters move on
};
std::vector<Sight> SightsBelow(const Ref<GameObject>& notice);
Rect Common(const Rect& a, const Rect& b);  // without a size if there is nothing
Vector2 InUnits(const Vector2& pixel);      // from the screen's middle
// How much of it is covered, in square units by weight; what may move doesn't count.
float CoveredBy(const Rect& area, const std::vector<Sight>& sights);

// Finds where a notice disturbs least. Keep it to look again: its memory takes longer to get than to fill.
class FreePlaces {
public:
    void Look(const std::vector<Sight>& sights);

    struct Place {
        Rect area;
        std::size_t size = 0;  // which of them
    };
    // For one of the sizes, with its middle on one of the spots or as near as can be; the earlier the better.
    Place Best(const std::vector<Vector2>& sizes, const std::vector<Vector2>& spots) const;

private:
    void Add(const Sight& sight);
    void SumUp();
    float CoveredBy(const Rect& area) const;
    std::size_t Index(int column, int row) const { return std::size_t(row * (columns + 1) + column); }
    float Sum(int column, int row) const { return sums[Index(column, row)]; }

    Vector2 corner;  // the left lower one of the screen
    int columns = 0, rows = 0;
    std::vector<float> changes;  // from one cell to the next
    std::vector<float> sums;     // for each cell's corner, of all that lies to the left and below
};

}
