#include "engine/ui/lists.h"
#include "engine/scene/loop.h"
#include "engine/scene/tween.h"

namespace engine {

static Registered<Table> table;
static Registered<Grid> grid;

static std::vector<Table*> tables;
static constexpr float slideTime = 0.2f;

static std::vector<std::pair<Ref<GameObject>, Vector2>> Measured(const std::vector<Ref<GameObject>>& cells) {
    std::vector<std::pair<Ref<GameObject>, Vector2>> measured;
    for (auto& cell : cells) {
        auto widget = cell->Get<Widget>();
        const Rect area = widget ? widget->Area() : Rect();
        measured.emplace_back(cell, Vector2{area.width, area.height});
    }
    return measured;
}

struct Lists {
    static void Arrange() {
        for (auto& table : std::vector<Ref<Table>>(tables.begin(), tables.end()))
            if (table && (table->due || (table->automatic && Measured(table->Cells()) != table->arranged)))
                Guard([&] { table->Reposition(); });
    }
};
static Loop::Part arrange(Loop::Layout, 0, &Lists::Arrange);

void Table::OnEnable() {
    tables.push_back(this);
    if (automatic) due = true;
}
void Table::OnDisable() { std::erase(tables, this); }

std::vector<Ref<GameObject>> Table::Cells() const {
    std::vector<Ref<GameObject>> cells;
    for (auto& child : gameObject->Children())
        if (child->ActiveSelf()) cells.push_back(child);
    if (order == ListOrder::ByName)
        std::stable_sort(cells.begin(), cells.end(), [](auto& a, auto& b) { return a->name < b->name; });
    return cells;
}

void Table::Reposition() {
    due = false;
    auto cells = Cells();
    arranged = Measured(cells);
    Arrange(cells);
    onReposition();
}

void Table::Put(const Ref<GameObject>& cell, Vector2 place) {
    Vector3 to{place.x, place.y, cell->LocalPosition().z};
    if (to == cell->LocalPosition()) return;
    if (slide && gameObject->Active()) TweenPosition::Begin(cell, slideTime, to);
    else cell->SetLocalPosition(to);
}

Vector2 Table::Corner(Vector2 size) const { return {-size.x * float(align) / 2, size.y * float(alignRows) / 2}; }

void Table::Arrange(const std::vector<Ref<GameObject>>& cells) {
    std::size_t across = columns > 0 ? std::size_t(columns) : std::max<std::size_t>(1, cells.size());
    std::vector<Rect> bounds;  // each around its cell's own place
    std::vector<float> widths(std::min(across, cells.size())), heights((cells.size() + across - 1) / across);
    for (std::size_t i = 0; i < cells.size(); ++i) {
        Rect b = Widget::BoundsOf(cells[i], gameObject);
        Vector3 at = cells[i]->LocalPosition();
        bounds.push_back({b.x - at.x, b.y - at.y, b.width, b.height});
        widths[i % across] = std::max(widths[i % across], b.width + 2 * padding.x);
        heights[i / across] = std::max(heights[i / across], b.height + 2 * padding.y);
    }
    Vector2 size;
    for (float w : widths) size.x += w;
    for (float h : heights) size.y += h;
    Vector2 corner = Corner(size), at = corner;
    for (std::size_t i = 0; i < cells.size(); ++i) {
        std::size_t column = i % across, row = i / across;
        auto& b = bounds[i];
        float spare = widths[column] - b.width - 2 * padding.x;
        Put(cells[i],
            {at.x + padding.x + spare * float(alignCells) / 2 - b.x, at.y - heights[row] / 2 - b.height / 2 - b.y});
        at.x += widths[column];
        if (column + 1 == across) {
            at.x = corner.x;
            at.y -= heights[row];
        }
    }
}

void Grid::Arrange(const std::vector<Ref<GameObject>>& cells) {
    int count = int(cells.size()), line = columns > 0 ? columns : std::max(1, count), lines = (count + line - 1) / line,
        used = std::min(line, count);
    Vector2 corner = Corner({cell.x * float(downFirst ? lines : used), cell.y * float(downFirst ? used : lines)});
    for (int i = 0; i < count; ++i) {
        int x = i % line, y = i / line;
        if (downFirst) std::swap(x, y);
        Put(cells[std::size_t(i)], {corner.x + cell.x * (float(x) + 0.5f), corner.y - cell.y * (float(y) + 0.5f)});
    }
}

}
