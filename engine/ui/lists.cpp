#include "engine/ui/lists.h"
#include "engine/scene/loop.h"
#include "engine/scene/tween.h"

namespace engine {

static Registered<Table> table;
static Registered<Grid> grid;
static Registered<ScrollView> scrollView;
static Registered<DragScroll> dragScroll;

// ---- Tables

static std::vector<Table*> tables;
static constexpr float slideTime = 0.2f;

struct Lists {
    static void Arrange() {
        for (auto* table : std::vector(tables)) {
            Ref<Table> keep(table);
            if (table->due || (table->automatic && table->Cells().size() != table->arranged))
                Guard([&] { table->Reposition(); });
        }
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
    arranged = cells.size();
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

// ---- Scrolling

static constexpr float slowDown = 4, springBack = 14, wheelStep = 90, stretch = 0.4f;

void ScrollView::OnCreate() {
    panel = gameObject->GetOrAdd<Panel>();
    first = gameObject->LocalPosition();
    if (verticalBar) verticalBar->onChange.Add(this, &ScrollView::BarMoved);
    if (horizontalBar) horizontalBar->onChange.Add(this, &ScrollView::BarMoved);
}

Rect ScrollView::Content() const { return Widget::BoundsOf(gameObject, gameObject); }

static float Back(float low, float high, float shownLow, float shownHigh, bool keepHigh) {
    if (high - low <= shownHigh - shownLow) return keepHigh ? shownHigh - high : shownLow - low;
    return low > shownLow ? shownLow - low : high < shownHigh ? shownHigh - high : 0;
}
Vector2 ScrollView::Outside() const {
    Rect c = Content(), r = panel->Region();
    return Allowed({Back(c.x, c.Right(), r.x, r.Right(), false), Back(c.y, c.Top(), r.y, r.Top(), true)});
}
Vector2 ScrollView::Allowed(Vector2 by) const {
    if (movement == ScrollMovement::Vertical) by.x = 0;
    if (movement == ScrollMovement::Horizontal) by.y = 0;
    return by;
}
bool ScrollView::ShouldMove() const {
    Rect c = Content(), r = panel->Region();
    return (movement != ScrollMovement::Horizontal && c.height > r.height + 0.5f) ||
           (movement != ScrollMovement::Vertical && c.width > r.width + 0.5f);
}

Vector2 ScrollView::Offset() const { return gameObject->LocalPosition() - first; }
void ScrollView::SetOffset(Vector2 to) { MoveBy(to - Offset()); }

void ScrollView::MoveBy(Vector2 by) {
    if (by == Vector2()) return;
    gameObject->SetLocalPosition(gameObject->LocalPosition() + Vector3(by));
    panel->clipOffset -= by;
    onMoved();
    UpdateBars();
}

void ScrollView::ResetPosition() {
    StopSpring();
    SetOffset({});
    RestrictWithinBounds();
}

void ScrollView::RestrictWithinBounds(bool instant) {
    if (instant) {
        StopSpring();
        MoveBy(Outside());
    } else springing = true;
}

void ScrollView::ScrollTo(const Ref<GameObject>& cell) {
    StopSpring();
    Rect c = Widget::BoundsOf(cell, gameObject), r = panel->Region();
    auto missing = [](float low, float high, float shownLow, float shownHigh) {
        return high > shownHigh ? shownHigh - high : low < shownLow ? shownLow - low : 0;
    };
    MoveBy(Allowed({missing(c.x, c.Right(), r.x, r.Right()), missing(c.y, c.Top(), r.y, r.Top())}));
}

void ScrollView::Press(bool down) {
    if (isManualDisableScroll) return;
    pressed = down;
    if (down) StopSpring();
    else springing = true;
}

void ScrollView::Drag(Vector2 by) {
    if (isManualDisableScroll || !ShouldMove()) return;
    by = Allowed(by);
    Vector2 over = Outside();  // pulling it farther out gets harder
    if (over.x * by.x < 0) by.x *= stretch;
    if (over.y * by.y < 0) by.y *= stretch;
    dragged += by;
    MoveBy(by);
}

void ScrollView::OnLateFrame() {
    if ((verticalBar || horizontalBar) && Content() != barsShow) UpdateBars();
    float time = Time::RealDelta();
    if (time <= 0) return;
    if (pressed) {
        speed = speed * 0.4f + dragged / time * 0.6f;
        dragged = {};
        return;
    }
    if (!springing) return;
    Vector2 back = Outside();
    if (back.Length() > 0.5f) {
        speed = speed * std::exp(-springBack * time);
        MoveBy(back * (1 - std::exp(-springBack * time)) + speed * time);
    } else if (speed.Length() > 10) {
        MoveBy(speed * time);
        speed = speed * std::exp(-slowDown * time);
    } else {
        MoveBy(back);
        StopSpring();
    }
}

void ScrollView::UpdateBars() {
    if ((!verticalBar && !horizontalBar) || !panel) return;
    Rect c = barsShow = Content(), r = panel->Region();
    struct Updating {
        bool& on;
        ~Updating() { on = false; }
    } guard{updatingBars = true};
    auto update = [&](const Ref<ScrollBar>& bar, float content, float shown, float before) {
        if (!bar) return;
        bool needed = content > shown + 0.5f;
        if (hideUnneededBars && bar->gameObject->ActiveSelf() != needed) bar->gameObject->SetActive(needed);
        bar->SetSize(needed ? shown / content : 1);
        bar->SetValue(needed ? before / (content - shown) : 0);
    };
    update(verticalBar, c.height, r.height, c.Top() - r.Top());
    update(horizontalBar, c.width, r.width, r.x - c.x);
}

void ScrollView::BarMoved() {
    if (updatingBars) return;
    StopSpring();
    Rect c = Content(), r = panel->Region();
    Vector2 by;
    if (verticalBar && c.height > r.height) by.y = verticalBar->value * (c.height - r.height) - (c.Top() - r.Top());
    if (horizontalBar && c.width > r.width) by.x = (r.x - c.x) - horizontalBar->value * (c.width - r.width);
    MoveBy(Allowed(by));
}

void DragScroll::OnCreate() {
    auto area = TouchArea::Of(gameObject);
    area->onPress.Add(this, &DragScroll::Pressed);
    area->onDrag.Add(this, &DragScroll::Dragged);
    area->onScroll.Add(this, &DragScroll::Scrolled);
}
Ref<ScrollView> DragScroll::View() const {
    return !Enabled() ? Ref<ScrollView>() : scrollView ? scrollView : GetAbove<ScrollView>();
}
void DragScroll::Pressed(Ref<GameObject>, bool down) {
    if (auto view = View()) view->Press(down);
}
void DragScroll::Dragged(Ref<GameObject>, Vector2 by) {
    if (auto view = View()) view->Drag(by);
}
void DragScroll::Scrolled(Ref<GameObject>, float steps) {
    if (auto view = View()) {
        view->Drag(view->movement == ScrollMovement::Horizontal ? Vector2{steps * wheelStep, 0}
                                                                : Vector2{0, -steps * wheelStep});
        view->RestrictWithinBounds(false);
    }
}

}
