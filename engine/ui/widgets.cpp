#include "engine/ui/widgets.h"
#include "engine/ui/interface.h"
#include "engine/core/log.h"
#include "engine/scene/loop.h"

namespace engine {

static Registered<Panel> panelType;
static Registered<Widget> widgetType;
static Registered<Sprite> spriteType;
static Registered<Picture> pictureType;
static Registered<Label> labelType;
static Registered<Typewriter> typewriterType;
static Registered<FollowTarget> followType;

// ---- Who is drawn by whom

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
    if (regionWidget)
        return Into(gameObject->World().Inverse(), regionWidget->gameObject->World(), regionWidget->Area());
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
void Widget::SetAnchorToCenter(const Ref<GameObject>& target, int l, int b, int r, int t) {
    left = {target, 0.5f, l};
    bottom = {target, 0.5f, b};
    right = {target, 0.5f, r};
    top = {target, 0.5f, t};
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
    auto& place = anchor.target->World();
    if (auto widget = anchor.target->Get<Widget>()) return Into(toParent, anchor.target->World(), widget->Area());
    if (auto panel = anchor.target->Get<Panel>())
        return panel->clipping == Clipping::None ? Interface::ScreenFor(gameObject->layer, toParent)
                                                 : Into(toParent, place, panel->Region());
    return Into(toParent, place, {});
}

// Those that one question has led to. Each is solved once for it, or every link of a chain would multiply the work
// by 4.
static std::vector<const Widget*> met;

void Widget::UpdateAnchors() {
    bool across = left.Used() || right.Used(), upright = bottom.Used() || top.Used();
    if ((!across && !upright) || solving) return;
    if (std::ranges::find(met, this) != met.end()) return;
    struct Solving {
        bool& on;
        bool isFirst;
        ~Solving() {
            on = false;
            if (isFirst) met.clear();
        }
    } guard{solving = true, met.empty()};
    met.push_back(this);
    auto parent = gameObject->Parent();
    for (auto up = parent; up; up = up->Parent())
        if (auto outer = up->Get<Widget>()) {
            outer->UpdateAnchors();
            break;
        }
    Matrix toParent = parent ? parent->World().Inverse() : Matrix();
    Vector3 place = gameObject->LocalPosition();
    auto tie = [&](const Anchor& low, const Anchor& high, float pivot, int& size, float& at, auto&& from) {
        auto side = [&](const Anchor& a) {
            auto [start, length] = from(Target(a, toParent));
            return start + length * a.relative + float(a.offset);
        };
        if (!low.Used() && !high.Used()) return;
        if (low.Used() && high.Used()) {
            float begin = side(low), end = side(high);
            size = std::max(0, int(std::lround(std::clamp(end - begin, 0.0f, 100000.0f))));
            at = begin + (end - begin) * pivot;
        } else if (FitContent(); low.Used()) at = side(low) + float(size) * pivot;
        else at = side(high) - float(size) * (1 - pivot);
    };
    Vector2 own = pivots[int(pivot)];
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

// ---- Sprites

struct Span {
    float from, to, uvFrom, uvTo;
};

static void DrawCells(Canvas& canvas, const Ref<Material>& material, const Ref<Texture>& texture, const Matrix& place,
                      std::uint32_t color, std::span<const Span> across, std::span<const Span> upright) {
    std::array<Vertex, 36> corners;
    std::size_t used = 0;
    for (auto& y : upright)
        for (auto& x : across) {
            if (x.to <= x.from || y.to <= y.from) continue;
            corners[used++] = {place.Point({x.from, y.from, 0}), {x.uvFrom, y.uvFrom}, color};
            corners[used++] = {place.Point({x.from, y.to, 0}), {x.uvFrom, y.uvTo}, color};
            corners[used++] = {place.Point({x.to, y.to, 0}), {x.uvTo, y.uvTo}, color};
            corners[used++] = {place.Point({x.to, y.from, 0}), {x.uvTo, y.uvFrom}, color};
        }
    if (used) canvas.Quads(material, texture, {corners.data(), used});
}

// Cuts a span to the part from `low` to `high`.
static Span Cut(Span s, float low, float high) {
    float length = s.to - s.from, uv = s.uvTo - s.uvFrom;
    if (length <= 0) return s;
    float from = std::clamp(low, s.from, s.to), to = std::clamp(high, s.from, s.to);
    return {from, to, s.uvFrom + uv * (from - s.from) / length, s.uvFrom + uv * (to - s.from) / length};
}

// The three parts along one side of a sprite that stretches only between its borders. The padding lies outside the
// widget.
static std::array<Span, 3> Slices(float from, float to, float paddingLow, float paddingHigh, float borderLow,
                                  float borderHigh, float unit, float uvFrom, float uvPixel, float pixels) {
    float begin = from - paddingLow / unit, end = to + paddingHigh / unit, low = borderLow / unit,
          high = borderHigh / unit;
    if (low + high > end - begin) {
        float shrink = (end - begin) / (low + high);
        low *= shrink;
        high *= shrink;
    }
    float a = uvFrom + borderLow * uvPixel, b = uvFrom + (pixels - borderHigh) * uvPixel;
    return {Span{begin, begin + low, uvFrom, a}, Span{begin + low, end - high, a, b},
            Span{end - high, end, b, uvFrom + pixels * uvPixel}};
}

static void DrawRadial(Canvas& canvas, const Ref<Material>& material, const Ref<Texture>& texture, const Matrix& place,
                       std::uint32_t color, const Span& x, const Span& y, float from, float to, bool inverted) {
    std::vector<Vertex> fan;
    std::vector<std::uint16_t> triangles;
    auto add = [&](Vector2 p) {  // from the middle, -1 to 1
        if (inverted) p.x = -p.x;
        float u = (p.x + 1) / 2, v = (p.y + 1) / 2;
        fan.push_back({place.Point({x.from + (x.to - x.from) * u, y.from + (y.to - y.from) * v, 0}),
                       {x.uvFrom + (x.uvTo - x.uvFrom) * u, y.uvFrom + (y.uvTo - y.uvFrom) * v},
                       color});
    };
    auto edge = [](float turn) {  // the point of the square in that direction, clockwise from the top
        float angle = turn * 2 * pi, s = std::sin(angle), c = std::cos(angle),
              reach = std::max(std::abs(s), std::abs(c));
        return Vector2{s / reach, c / reach};
    };
    add({0, 0});
    add(edge(from));
    for (float corner = 0.125f; corner < 1; corner += 0.25f)
        if (corner > from && corner < to) add(edge(corner));
    add(edge(to));
    for (std::uint16_t i = 2; i < fan.size(); ++i) triangles.insert(triangles.end(), {0, std::uint16_t(i - 1), i});
    canvas.Add(material, texture, fan, triangles);
}

static void ReportMissing(const Sprite& missing) {
    static std::set<std::string> reported;
    auto line = fmt::format("there is no sprite \"{}\" in {}", missing.sprite,
                            missing.atlas ? missing.atlas->path : "no atlas");
    if (reported.insert(line).second) LogError("{}: {}", missing.gameObject->name, line);
}

const AtlasSprite* Sprite::Found() const {
    if (sprite.empty()) return nullptr;
    auto* found = atlas ? atlas->sprites.Find(sprite) : nullptr;
    if (!found) ReportMissing(*this);
    return found;
}

// A run that draws nothing misses the same sprites as one that does.
static void LookUpUndrawnSprites() {
    if (Screen::drawFrames) return;
    Interface::Settle();
    for (auto* panel : Interface::panels)
        for (auto& widget : Interface::WidgetsOf(*panel))
            if (auto sprite = Cast<Sprite>(widget)) sprite->Found();
}
static Loop::Part lookUp(Loop::Draw, 10, &LookUpUndrawnSprites);

static float At(const std::vector<float>& list, std::size_t i) { return i < list.size() ? list[i] : 0; }

void Sprite::MakeNative() {
    auto* found = Found();
    if (!found) return;
    width = int(std::lround((At(found->rect, 2) - At(found->padding, 0) - At(found->padding, 2)) / atlas->scale));
    height = int(std::lround((At(found->rect, 3) - At(found->padding, 1) - At(found->padding, 3)) / atlas->scale));
}

void Sprite::Draw(Canvas& canvas, const Matrix& place, const Color& tint) {
    auto* found = Found();
    if (!found || !atlas->texture) return;
    float amount = std::clamp(fillAmount, 0.0f, 1.0f), start = std::clamp(fillStart, 0.0f, 1.0f);
    if (amount <= start) return;
    auto& r = found->rect;
    auto& pad = found->padding;
    auto& border = found->border;
    float u = 1 / float(atlas->texture->width), v = -1 / float(atlas->texture->height),
          bottom = (At(r, 1) + At(r, 3)) * -v;  // v runs down
    Rect area = Shown();
    bool sliced = At(border, 0) + At(border, 1) + At(border, 2) + At(border, 3) > 0, filled = amount < 1 || start > 0;
    std::array<Span, 3> x, y;
    std::size_t parts = 1;
    if (sliced) {
        // A sliced bar gets shorter and keeps its ends.
        if (filled && fillDirection != FillDirection::Radial) {
            float low = fillInverted ? 1 - amount : start, high = fillInverted ? 1 - start : amount;
            if (fillDirection == FillDirection::Horizontal) {
                area.x += area.width * low;
                area.width *= high - low;
            } else {
                area.y += area.height * low;
                area.height *= high - low;
            }
        }
        x = Slices(area.x, area.Right(), At(pad, 0), At(pad, 2), At(border, 0), At(border, 2), atlas->scale,
                   At(r, 0) * u, u, At(r, 2));
        y = Slices(area.y, area.Top(), At(pad, 1), At(pad, 3), At(border, 1), At(border, 3), atlas->scale, bottom, v,
                   At(r, 3));
        parts = 3;
    } else {
        float kx = area.width / std::max(1.0f, At(r, 2) - At(pad, 0) - At(pad, 2)),
              ky = area.height / std::max(1.0f, At(r, 3) - At(pad, 1) - At(pad, 3));
        x[0] = {area.x - At(pad, 0) * kx, area.Right() + At(pad, 2) * kx, At(r, 0) * u, (At(r, 0) + At(r, 2)) * u};
        y[0] = {area.y - At(pad, 1) * ky, area.Top() + At(pad, 3) * ky, bottom, bottom + At(r, 3) * v};
    }
    if (mirrored) {
        float sum = x[0].from + x[parts - 1].to;
        std::reverse(x.begin(), x.begin() + std::ptrdiff_t(parts));
        for (std::size_t i = 0; i < parts; ++i) {
            std::swap(x[i].from, x[i].to);
            x[i].from = sum - x[i].from;
            x[i].to = sum - x[i].to;
            std::swap(x[i].uvFrom, x[i].uvTo);
        }
    }
    auto color = Pack(tint);
    if (filled && fillDirection == FillDirection::Radial) {
        Span wide{x[0].from, x[parts - 1].to, x[0].uvFrom, x[parts - 1].uvTo},
            high{y[0].from, y[parts - 1].to, y[0].uvFrom, y[parts - 1].uvTo};
        DrawRadial(canvas, material, atlas->texture, place, color, wide, high, start, amount, fillInverted);
        return;
    }
    if (filled && !sliced) {
        auto& cut = fillDirection == FillDirection::Horizontal ? x[0] : y[0];
        float from = fillDirection == FillDirection::Horizontal ? area.x : area.y,
              length = fillDirection == FillDirection::Horizontal ? area.width : area.height;
        cut = fillInverted ? Cut(cut, from + length * (1 - amount), from + length * (1 - start))
                           : Cut(cut, from + length * start, from + length * amount);
    }
    DrawCells(canvas, material, atlas->texture, place, color, {x.data(), parts}, {y.data(), parts});
}

void Picture::MakeNative() {
    if (texture) SetSize(texture->width, texture->height);
}

void Picture::Draw(Canvas& canvas, const Matrix& place, const Color& tint) {
    if (!texture && !material) return;
    Rect area = Shown(), seen = part;
    if (cover && texture && area.width > 0 && area.height > 0) {
        float wanted = area.width / area.height,
              given = float(texture->width) * part.width / (float(texture->height) * part.height);
        if (given > wanted) {
            seen.width = part.width * wanted / given;
            seen.x = part.x + (part.width - seen.width) / 2;
        } else {
            seen.height = part.height * given / wanted;
            seen.y = part.y + (part.height - seen.height) / 2;
        }
    }
    Span x{area.x, area.Right(), seen.x, seen.Right()}, y{area.y, area.Top(), 1 - seen.y, 1 - seen.Top()};
    DrawCells(canvas, material, texture, place, Pack(tint), {&x, 1}, {&y, 1});
}

// ---- Texts

TextStyle Label::Style() const {
    int across = align != LabelAlign::Automatic ? int(align) - 1 : int(pivot) % 3;
    TextStyle s;
    s.font = font;
    s.size = fontSize;
    s.bold = bold;
    s.italic = italic;
    s.markup = !literal;
    s.align = TextAlign(across);
    s.width = fit == LabelFit::Free ? 0 : float(width);
    s.height = fit == LabelFit::Shrink ? float(height) : 0;
    s.letterSpacing = letterSpacing;
    s.lineSpacing = lineSpacing;
    return s;
}

static bool Same(const TextStyle& a, const TextStyle& b) {
    return a.font == b.font && a.size == b.size && a.bold == b.bold && a.italic == b.italic && a.markup == b.markup &&
           a.align == b.align && a.width == b.width && a.height == b.height && a.letterSpacing == b.letterSpacing &&
           a.lineSpacing == b.lineSpacing;
}

const TextLayout& Label::Layout() {
    TextStyle wanted = Style();
    if (fonts != Interface::fonts || text != laidOut || !Same(wanted, laidOutStyle)) {
        fonts = Interface::fonts;
        laidOut = text;
        laidOutStyle = wanted;
        layout = LayOut(text, wanted);
    }
    auto& s = layout.style;
    s.outline = outline;
    s.outlineColor = outlineColor;
    s.shadow = shadow;
    s.shadowColor = shadowColor;
    s.top = gradientTop;
    s.bottom = gradientBottom;
    return layout;
}

void Label::LayOutAnew() { ++Interface::fonts; }

void Label::FitContent() {
    if (fit == LabelFit::Shrink) return;
    auto& size = Layout().size;
    if (fit == LabelFit::Free) width = int(std::ceil(size.x));
    height = int(std::ceil(size.y));
}

void Label::Draw(Canvas& canvas, const Matrix& place, const Color& tint) {
    if (text.empty()) return;
    Rect area = Shown();
    auto& laid = Layout();
    Vector2 corner{area.x, area.Top() - (area.height - laid.size.y) * (1 - pivots[int(pivot)].y)};
    DrawText(canvas, laid, place * Matrix{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, corner}, tint, charactersShown);
}

void Typewriter::OnEnable() {
    if (!running) Restart();
}
void Typewriter::Restart() {
    running = true;
    shown = 0;
    if (auto label = Get<Label>()) label->charactersShown = 0;
}
void Typewriter::Finish() {
    if (auto label = Get<Label>()) label->charactersShown = INT_MAX;
    if (std::exchange(running, false)) onFinished();
}
void Typewriter::OnFrame() {
    auto label = Get<Label>();
    if (!running || !label) return;
    shown += charactersPerSecond * Time::RealDelta();
    if (int(shown) >= label->Layout().characters) Finish();
    else label->charactersShown = int(shown);
}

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
template const Type* TypeOf<Sprite>();
template const Type* TypeOf<Ref<Sprite>>();
template const Type* TypeOf<Label>();
template const Type* TypeOf<Ref<Label>>();
template const Type* TypeOf<Panel>();

}
