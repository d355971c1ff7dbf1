#include "engine/core/time.h"
#include "engine/ui/lists.h"

namespace engine {

static Registered<ScrollView> scrollView;
static Registered<DragScroll> dragScroll;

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
Vector2 ScrollView::Outside(Vector2 moved) const {
    Rect c = Content(), r = panel->Region();
    r.x -= moved.x;
    r.y -= moved.y;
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

bool ScrollView::Glide(Vector2 by) {
    constexpr float sliver = 8;
    const Vector2 before = springing ? speed / slowDown : Vector2();  // so far it still goes
    const Vector2 wanted = before + Allowed(by), to = wanted + Outside(wanted);
    if (isManualDisableScroll || (to - before).Length() < sliver) return false;
    speed = to * slowDown;
    springing = true;
    return true;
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
    const Rect c = Content(), r = panel->Region();
    barsShow = c;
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
