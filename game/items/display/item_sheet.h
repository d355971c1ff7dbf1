#pragma once
#include "game/items/display/item_cell.h"
#include "game/records/items/item.h"

namespace items {

struct ShowSubStatParameter;

// A piece or a pet with all that it gives, line by line, to be read and not acted on (GUIPrefabs/Equipment/ItemSheet).
class ItemSheet : public Component {
    RECORD(ItemSheet, Component)
    FIELD(Ref<ItemCell>, cell);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_kind);
    FIELD(Ref<GameObject>, rows);
    FIELD(float, room) = 360;  // below it; the lines move closer until they fit
    FIELD(Ref<GameObject>, rowPrefab);
    FIELD(Ref<Widget>, bound);
    enum class Part { MainStats, BonusStats, Skills };  // sockets count as bonus stats

    // Levels that the skills have gained, by their ids.
    using SkillGains = std::map<std::string, int>;
    void Show(const Ref<IItem>& item, const std::vector<ShowSubStatParameter>& mainStats,
              const std::vector<ShowSubStatParameter>& subStats, const SkillGains& gains = {});
    Ref<GameObject> BoundOf(Part part);  // a widget around its lines; none when it has none

private:
    struct Line {
        Part part;
        std::string title, value, change;
    };
    void ShowHeading(const Ref<IItem>& item);
    void AddStats(Part part, const std::vector<ShowSubStatParameter>& stats);
    void AddSocketsAndSkills(const Ref<IItem>& item, const SkillGains& gains);
    void LayOut();

    std::vector<Line> lines;
    float step = 0;
};

std::string StatValueText(StatType type, double value);  // as screens show it: 12.5%

}
