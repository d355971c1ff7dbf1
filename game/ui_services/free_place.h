#pragma once
#include "engine/ui/widgets.h"

namespace ui_services {
using namespace engine;

class BasePopup;
Ref<BasePopup> FrontWindow();  // the last one that hides what lies behind it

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
std::vector<Sight> Figures();               // heroes and monsters, who move on
Rect Common(const Rect& a, const Rect& b);  // without a size if there is nothing
float CoveredBy(const Rect& area,
                const std::vector<Sight>& sights);  // in square units, by weight; lists can be moved, and don’t count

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
