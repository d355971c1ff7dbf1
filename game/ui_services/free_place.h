#pragma once
#include "engine/ui/widgets.h"

namespace ui_services {
using namespace engine;

// What the letters cover of a label's area.
Rect Letters(const Ref<Label>& label);

// Something that is read, tapped or looked at on the screen in front, in interface units from the screen's middle.
struct Sight {
    Ref<GameObject> object;
    Rect area;
    float weight = 1;  // how much it matters whether it is covered
    bool isInList = false;
};
std::vector<Sight> SightsBelow(const Ref<GameObject>& notice);

// Where a notice disturbs least. Who looks again and again keeps it, for its memory takes longer to get than to fill.
class FreePlaces {
public:
    void Look(const std::vector<Sight>& sights);

    struct Place {
        Rect area;
        std::size_t size = 0;  // which of them
    };
    // For one of the sizes, the earlier the better, as near to the usual place as can be.
    Place Best(const std::vector<Vector2>& sizes, Vector2 usual) const;
    float CoveredBy(const Rect& area) const;  // in square units, by weight

private:
    void Add(const Rect& area, float weight);
    void SumUp();
    float Sum(int column, int row) const { return sums[std::size_t(row * (columns + 1) + column)]; }

    Vector2 corner;  // the left lower one of the screen
    int columns = 0, rows = 0;
    std::vector<float> sums;  // for each cell's corner, of all that lies to the left and below
};

}
