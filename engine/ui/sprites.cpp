#include "engine/core/log.h"
#include "engine/render/screen.h"
#include "engine/scene/loop.h"
#include "engine/ui/interface.h"

namespace engine {

static Registered<Sprite> spriteType;
static Registered<Picture> pictureType;

struct Span {
    float from, to, uvFrom, uvTo;
};

// What a widget draws its cells with.
struct Brush {
    Canvas& canvas;
    const Ref<Material>& material;
    const Ref<Texture>& texture;
    const Matrix& place;
    std::uint32_t color;
};

static void DrawCells(const Brush& brush, std::span<const Span> across, std::span<const Span> upright) {
    auto& [canvas, material, texture, place, color] = brush;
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

static void DrawRadial(const Brush& brush, const Span& x, const Span& y, float from, float to, bool inverted) {
    auto& [canvas, material, texture, place, color] = brush;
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

// What a sprite covers and shows: one cell, or three by three where only the middle stretches.
struct SpriteCells {
    std::array<Span, 3> across, upright;
    std::size_t count = 1;  // along each side

    void Mirror() {
        float sum = across[0].from + across[count - 1].to;
        std::reverse(across.begin(), across.begin() + std::ptrdiff_t(count));
        for (std::size_t i = 0; i < count; ++i) {
            std::swap(across[i].from, across[i].to);
            across[i].from = sum - across[i].from;
            across[i].to = sum - across[i].to;
            std::swap(across[i].uvFrom, across[i].uvTo);
        }
    }
    Span Whole(const std::array<Span, 3>& side) const {
        return {side[0].from, side[count - 1].to, side[0].uvFrom, side[count - 1].uvTo};
    }
};

// One side of a sprite, across or upright. The picture's lengths are pixels of its page.
struct Side {
    float from, to;  // of the widget
    float pixels;
    float paddingLow, paddingHigh;  // lies outside the widget
    float borderLow, borderHigh;    // doesn't stretch
    float uvFrom, uvPixel;

    Span Whole() const {
        float scale = (to - from) / std::max(1.0f, pixels - paddingLow - paddingHigh);
        return {from - paddingLow * scale, to + paddingHigh * scale, uvFrom, uvFrom + pixels * uvPixel};
    }
    std::array<Span, 3> Slices(float unit) const {
        float begin = from - paddingLow / unit, end = to + paddingHigh / unit;
        float low = borderLow / unit, high = borderHigh / unit;
        if (low + high > end - begin) {
            float shrink = (end - begin) / (low + high);
            low *= shrink;
            high *= shrink;
        }
        // Squeezed, the middle would come from a smaller copy of the picture, blurred on all sides: it is cut instead.
        const float middle = pixels - borderLow - borderHigh, room = (end - begin - low - high) * unit;
        const float cut = std::max(0.0f, middle - room) / 2;
        float a = uvFrom + (borderLow + cut) * uvPixel, b = uvFrom + (pixels - borderHigh - cut) * uvPixel;
        return {Span{begin, begin + low, uvFrom, uvFrom + borderLow * uvPixel}, Span{begin + low, end - high, a, b},
                Span{end - high, end, uvFrom + (pixels - borderHigh) * uvPixel, uvFrom + pixels * uvPixel}};
    }
};

static SpriteCells CellsOf(const AtlasSprite& sprite, const Atlas& atlas, const Rect& area, bool sliced) {
    auto& r = sprite.rect;
    auto& pad = sprite.padding;
    auto& border = sprite.border;
    const float u = 1 / float(atlas.texture->width), v = -1 / float(atlas.texture->height);  // v runs down
    const Side across{area.x,        area.Right(),  At(r, 2),     At(pad, 0), At(pad, 2),
                      At(border, 0), At(border, 2), At(r, 0) * u, u};
    const Side upright{area.y,     area.Top(),    At(r, 3),      At(pad, 1),
                       At(pad, 3), At(border, 1), At(border, 3), (At(r, 1) + At(r, 3)) * -v,
                       v};
    if (sliced) return {across.Slices(atlas.scale), upright.Slices(atlas.scale), 3};
    return {{across.Whole()}, {upright.Whole()}, 1};
}

void Sprite::Draw(Canvas& canvas, const Matrix& place, const Color& tint) {
    auto* found = Found();
    if (!found || !atlas->texture) return;
    const float amount = std::clamp(fillAmount, 0.0f, 1.0f), start = std::clamp(fillStart, 0.0f, 1.0f);
    if (amount <= start) return;
    const bool isBar = (amount < 1 || start > 0) && fillDirection != FillDirection::Radial;
    const bool isLevel = fillDirection == FillDirection::Horizontal;
    const float low = fillInverted ? 1 - amount : start, high = fillInverted ? 1 - start : amount;
    auto& border = found->border;
    const bool sliced = At(border, 0) + At(border, 1) + At(border, 2) + At(border, 3) > 0;
    Rect area = Shown();
    if (isBar && sliced) {  // gets shorter and keeps its ends
        float &from = isLevel ? area.x : area.y, &length = isLevel ? area.width : area.height;
        from += length * low;
        length *= high - low;
    }
    auto cells = CellsOf(*found, *atlas, area, sliced);
    if (mirrored) cells.Mirror();
    if (isBar && !sliced) {
        auto& side = isLevel ? cells.across[0] : cells.upright[0];
        float from = isLevel ? area.x : area.y, length = isLevel ? area.width : area.height;
        side = Cut(side, from + length * low, from + length * high);
    }
    const Brush brush{canvas, material, atlas->texture, place, Pack(tint)};
    if (fillDirection == FillDirection::Radial && (amount < 1 || start > 0))
        DrawRadial(brush, cells.Whole(cells.across), cells.Whole(cells.upright), start, amount, fillInverted);
    else DrawCells(brush, {cells.across.data(), cells.count}, {cells.upright.data(), cells.count});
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
    DrawCells({canvas, material, texture, place, Pack(tint)}, {&x, 1}, {&y, 1});
}

template const Type* TypeOf<Sprite>();
template const Type* TypeOf<Ref<Sprite>>();

}
