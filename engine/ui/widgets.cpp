#include "engine/ui/widgets.h"
#include "engine/ui/interface.h"
#include "engine/core/log.h"
#include "engine/render/screen.h"
#include "engine/scene/loop.h"

namespace engine {

static Registered<Panel> panelType;
static Registered<Widget> widgetType;
static Registered<FollowTarget> followType;

// ---- Which panel draws which widget

void Interface::Walk(const Ref<GameObject>& object, Ref<Panel> panel, Ref<Widget> above) {
    if (!object->Active()) return;
    if (auto own = object->Get<Panel>(); own && own->ActiveAndEnabled()) {
        own->outer = panel;
        own->above = above;
        panel = own;
        above = nullptr;
    }
    if (auto widget = object->Get<Widget>()) {
        widget->panel = panel;
        widget->above = above;
        above = widget;
        if (panel && widget->ActiveAndEnabled()) panel->widgets.push_back(widget);
    }
    for (auto& child : object->Children()) Walk(child, panel, above);
}

void Interface::Settle() {
    if (!std::exchange(stale, false)) return;
    for (auto* panel : panels) panel->widgets.clear();
    for (auto* panel : panels) {
        auto parent = panel->gameObject->Parent();
        bool outermost = true;
        for (; parent && outermost; parent = parent->Parent())
            if (auto outer = parent->Get<Panel>(); outer && outer->ActiveAndEnabled()) outermost = false;
        if (outermost) Walk(panel->gameObject, {}, {});
    }
}

void Panel::OnEnable() {
    Renderer::OnEnable();
    Interface::panels.push_back(this);
    Interface::stale = true;
}
void Panel::OnDisable() {
    Renderer::OnDisable();
    std::erase(Interface::panels, this);
    widgets.clear();
    Interface::stale = true;
}
void Panel::OnParentChanged() { Interface::stale = true; }
void Widget::OnEnable() {
    Interface::stale = true;
    if (gameObject->Get<Widget>().Raw() != this)
        LogWarning("{} has two widgets; only its first is drawn", gameObject->name);
}
void Widget::OnDisable() { Interface::stale = true; }
void Widget::OnParentChanged() { Interface::stale = true; }

// ---- Panels

Ref<Panel> Panel::Of(const Ref<GameObject>& object) {
    for (auto at = object; at; at = at->Parent())
        if (auto panel = at->Get<Panel>(); panel && panel->Enabled()) return panel;
    return {};
}

// The corners of an area of one object, as a rectangle in the space of another.
static Rect Into(const Matrix& toSpace, const Matrix& place, const Rect& area) {
    Matrix way = toSpace * place;
    Vector2 least{FLT_MAX, FLT_MAX}, most{-FLT_MAX, -FLT_MAX};
    for (int i = 0; i < 4; ++i) {
        Vector3 p = way.Point({i & 1 ? area.Right() : area.x, i & 2 ? area.Top() : area.y, 0});
        least = {std::min(least.x, p.x), std::min(least.y, p.y)};
        most = {std::max(most.x, p.x), std::max(most.y, p.y)};
    }
    return {least.x, least.y, most.x - least.x, most.y - least.y};
}

Rect Panel::Region() const {
    if (regionWidget) {
        Rect area = regionWidget->Area();  // first, for it may move the widget
        return Into(gameObject->World().Inverse(), regionWidget->gameObject->World(), area);
    }
    return {region.x + clipOffset.x, region.y + clipOffset.y, region.width, region.height};
}

float Panel::FinalAlpha() const {
    Interface::Settle();
    return alpha * (above ? above->FinalAlpha() : outer ? outer->FinalAlpha() : 1);
}

bool Panel::Shows(const Vector3& point) const {
    Interface::Settle();
    if (FinalAlpha() < Interface::unseen) return false;
    for (Ref<Panel> p(const_cast<Panel*>(this)); p; p = p->outer)
        if (p->clipping == Clipping::Clip && !p->Region().Contains(p->gameObject->World().Inverse().Point(point)))
            return false;
    return true;
}

void Panel::Draw(Canvas& canvas) {
    Interface::Settle();
    if (FinalAlpha() < Interface::unseen) return;
    auto deeper = [](auto& a, auto& b) { return a->depth < b->depth; };
    if (!std::is_sorted(widgets.begin(), widgets.end(), deeper))
        std::stable_sort(widgets.begin(), widgets.end(), deeper);
    int clips = 0;
    for (Ref<Panel> p(this); p; p = p->outer)
        if (p->clipping == Clipping::Clip) {
            canvas.PushClip(p->gameObject->World(), p->Region());
            ++clips;
        }
    Matrix toPanel = gameObject->World().Inverse();
    Rect shown = clipping == Clipping::Clip ? Region() : Rect();
    for (auto& widget : widgets) {
        float seen = widget->FinalAlpha() * widget->color.a;
        if (seen < Interface::unseen) continue;
        auto& place = widget->gameObject->World();
        if (clipping == Clipping::Clip) {
            Rect area = Into(toPanel, place, widget->Shown());
            if (area.x > shown.Right() + Interface::margin || area.Right() < shown.x - Interface::margin ||
                area.y > shown.Top() + Interface::margin || area.Top() < shown.y - Interface::margin)
                continue;
        }
        Guard([&] { widget->Draw(canvas, place, widget->color.WithAlpha(seen)); });
    }
    while (clips-- > 0) canvas.PopClip();
}

// ---- Size and place

static constexpr Vector2 pivots[] = {{0, 1},    {0.5f, 1}, {1, 1},    {0, 0.5f}, {0.5f, 0.5f},
                                     {1, 0.5f}, {0, 0},    {0.5f, 0}, {1, 0}};

Rect Widget::Shown() {
    FitContent();
    if (aspect == Aspect::WidthLeads && aspectRatio > 0) height = int(std::lround(float(width) / aspectRatio));
    if (aspect == Aspect::HeightLeads && aspectRatio > 0) width = int(std::lround(float(height) * aspectRatio));
    Vector2 at = pivots[int(pivot)];
    return {-at.x * float(width), -at.y * float(height), float(width), float(height)};
}
Rect Widget::Area() {
    UpdateAnchors();
    return Shown();
}
int Widget::Width() { return int(Area().width); }
int Widget::Height() { return int(Area().height); }

float Widget::FinalAlpha() const {
    Interface::Settle();
    return alpha * (above ? above->FinalAlpha() : panel ? panel->FinalAlpha() : 1);
}
Ref<Panel> Widget::GetPanel() const { return Panel::Of(gameObject); }

void Widget::SetAnchor(const Ref<GameObject>& target, int l, int b, int r, int t) {
    left = {target, 0, l};
    bottom = {target, 0, b};
    right = {target, 1, r};
    top = {target, 1, t};
}

Rect Interface::ScreenFor(Layer layer, const Matrix& toSpace) {
    if (auto camera = Camera::For(layer)) {
        Bounds view = camera->View();
        return Into(toSpace, Matrix(),
                    {view.least.x, view.least.y, view.most.x - view.least.x, view.most.y - view.least.y});
    }
    float width = float(Screen::Width()) / Screen::InterfaceUnit(),
          height = float(Screen::Height()) / Screen::InterfaceUnit();
    return Into(toSpace, Matrix(), {-width / 2, -height / 2, width, height});
}

// What one side is tied to, in the space of the widget's parent.
Rect Widget::Target(const Anchor& anchor, const Matrix& toParent) {
    if (!anchor.target) return Interface::ScreenFor(gameObject->layer, toParent);
    Rect area;
    if (auto widget = anchor.target->Get<Widget>()) area = widget->Area();
    else if (auto panel = anchor.target->Get<Panel>()) {
        if (panel->clipping == Clipping::None) return Interface::ScreenFor(gameObject->layer, toParent);
        area = panel->Region();
    }
    return Into(toParent, anchor.target->World(), area);
}

namespace {

// The widgets whose anchors one question has led to. Each is solved once for it, or every link of a chain would
// multiply the work by 4.
class AnchorQuestion {
public:
    explicit AnchorQuestion(const Widget* widget) : isFirst(met.empty()) { met.push_back(widget); }
    ~AnchorQuestion() {
        if (isFirst) met.clear();
    }
    static bool HasMet(const Widget* widget) { return std::ranges::find(met, widget) != met.end(); }

private:
    static inline std::vector<const Widget*> met;
    bool isFirst;
};

}

void Widget::UpdateAnchors() {
    const bool isTied = left.Used() || right.Used() || bottom.Used() || top.Used();
    if (!isTied || AnchorQuestion::HasMet(this)) return;
    const AnchorQuestion question(this);
    auto parent = gameObject->Parent();
    if (auto outer = parent ? parent->GetAbove<Widget>() : nullptr) outer->UpdateAnchors();

    const Matrix toParent = parent ? parent->World().Inverse() : Matrix();
    // Along one axis; `extent` tells where a target begins there and how long it is.
    const auto tie = [&](const Anchor& low, const Anchor& high, float pivot, int& size, float& at, auto&& extent) {
        const auto side = [&](const Anchor& a) {
            auto [start, length] = extent(Target(a, toParent));
            return start + length * a.relative + float(a.offset);
        };
        if (!low.Used() && !high.Used()) return;
        if (low.Used() && high.Used()) {
            const float begin = side(low), end = side(high);
            size = std::max(0, int(std::lround(std::clamp(end - begin, 0.0f, 100000.0f))));
            at = begin + (end - begin) * pivot;
            return;
        }
        FitContent();
        at = low.Used() ? side(low) + float(size) * pivot : side(high) - float(size) * (1 - pivot);
    };
    Vector3 place = gameObject->LocalPosition();
    const Vector2 own = pivots[int(pivot)];
    tie(left, right, own.x, width, place.x, [](const Rect& r) { return std::pair(r.x, r.width); });
    tie(bottom, top, own.y, height, place.y, [](const Rect& r) { return std::pair(r.y, r.height); });
    if (place != gameObject->LocalPosition()) gameObject->SetLocalPosition(place);
}

// What is switched on below the object counts, whether or not the object itself is shown yet.
static void AddBounds(const Ref<GameObject>& object, const Matrix& toSpace, bool withChildren,
                      std::optional<Rect>& all) {
    if (auto widget = object->Get<Widget>()) {
        Rect area = widget->Area(), one = Into(toSpace, object->World(), area);
        if (!all) all = one;
        float right = std::max(all->Right(), one.Right()), top = std::max(all->Top(), one.Top());
        all->x = std::min(all->x, one.x);
        all->y = std::min(all->y, one.y);
        all->width = right - all->x;
        all->height = top - all->y;
    }
    if (withChildren)
        for (auto& child : object->Children())
            if (child->ActiveSelf()) AddBounds(child, toSpace, true, all);
}
Rect Widget::BoundsOf(const Ref<GameObject>& object, const Ref<GameObject>& relativeTo, bool withChildren) {
    std::optional<Rect> all;
    AddBounds(object, relativeTo ? relativeTo->World().Inverse() : Matrix(), withChildren, all);
    return all.value_or(Rect());
}

void Widget::Draw(Canvas&, const Matrix&, const Color&) {}

static void SolveAnchors() {
    Interface::Settle();
    for (auto* panel : std::vector(Interface::panels))
        for (auto& widget : Interface::WidgetsOf(*panel))
            if (widget) Guard([&] { widget->UpdateAnchors(); });
}
static Loop::Part solve(Loop::Layout, 10, &SolveAnchors);

void FollowTarget::Follow() {
    if (!target) return;
    auto from = Camera::For(target->layer), to = Camera::For(gameObject->layer);
    Vector3 place = target->Position() + offset;
    if (from && to && from != to) {
        Vector3 seen = from->WorldToViewport(place), here = to->WorldToViewport(gameObject->Position());
        place = to->ViewportToWorld({seen.x, seen.y, here.z});
    }
    gameObject->SetPosition(place);
}

template const Type* TypeOf<Widget>();
template const Type* TypeOf<Ref<Widget>>();
template const Type* TypeOf<Panel>();

}
