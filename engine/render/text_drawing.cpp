#include "engine/render/drawing.h"
#include "engine/render/typefaces.h"
#include "engine/render/font.h"
#include "engine/render/screen.h"
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace engine {

namespace {

// Pictures of glyphs, packed in rows. When all pages are full they are begun anew.
struct Picture {
    Ref<Texture> page;
    int x = 0, y = 0, width = 0, height = 0, left = 0, top = 0;
};
class GlyphPages {
public:
    static constexpr int side = 2048;
    Picture Add(int width, int height, const std::uint8_t* pixels, int pitch) {
        if (width <= 0 || height <= 0 || width + 2 > side || height + 2 > side) return {};
        Row& row = RowFor(width, height);
        std::vector<std::uint8_t> tight(std::size_t(width) * std::size_t(height));
        for (int y = 0; y < height; ++y)
            std::copy_n(pixels + std::ptrdiff_t(y) * pitch, width, tight.begin() + std::ptrdiff_t(y) * width);
        row.page->Replace(row.x, row.y, width, height, tight.data());
        Picture picture{row.page, row.x, row.y, width, height};
        row.x += width + 1;
        return picture;
    }
    bool Full() const { return pages.size() > 2; }

private:
    struct Row {
        Ref<Texture> page;
        int x, y, height;
    };

    // The lowest one that has room and isn't much too high, else a new one.
    Row& RowFor(int width, int height) {
        const int least = height + 1, most = least + std::max(4, height / 4);
        Row* best = nullptr;
        for (auto& row : rows) {
            const bool fits = row.x + width + 1 <= side && row.height >= least && row.height <= most;
            if (fits && (!best || row.height < best->height)) best = &row;
        }
        return best ? *best : BeginRow(least + std::min(3, height / 8));
    }

    Row& BeginRow(int height) {
        if (pages.empty() || top + height > side) BeginPage();
        rows.push_back({pages.back(), 0, top, height});
        top += height;
        return rows.back();
    }

    void BeginPage() {
        pages.push_back(Texture::Stencil(side, side));
        const std::uint8_t block[9] = {255, 255, 255, 255, 255, 255, 255, 255, 255};
        pages.back()->Replace(0, 0, 3, 3, block);  // for lines through the text
        top = 4;
    }

    std::vector<Row> rows;
    std::vector<Ref<Texture>> pages;
    int top = 0;
};
std::unique_ptr<GlyphPages> pages;
std::unordered_map<std::uint64_t, Picture> pictures;

// One glyph at one size. Sizes are 64ths of a pixel; the quarter tells where between two pixels the glyph begins.
struct GlyphLook {
    int size, quarter, outline;

    std::uint64_t KeyFor(const TextLayout::Glyph& g) const {
        return std::uint64_t(g.index) | std::uint64_t(g.face) << 16 | std::uint64_t(size) << 24 |
               std::uint64_t(quarter) << 42 | std::uint64_t(outline) << 44 | std::uint64_t(g.bold) << 58 |
               std::uint64_t(g.italic) << 59;
    }
};

// The outline of a glyph; none for one without a shape, such as a blank.
FT_Glyph ShapeOf(const TextLayout::Glyph& g, const GlyphLook& look) {
    auto face = FaceAt(g.face).drawing;
    FT_Set_Char_Size(face, 0, look.size, 72, 72);
    const bool isHinted = look.size < 40 * 64 && !g.italic;
    if (FT_Load_Glyph(face, g.index, FT_LOAD_NO_BITMAP | (isHinted ? FT_LOAD_TARGET_LIGHT : FT_LOAD_NO_HINTING)) ||
        face->glyph->format != FT_GLYPH_FORMAT_OUTLINE)
        return nullptr;
    auto& shape = face->glyph->outline;
    if (g.bold) FT_Outline_Embolden(&shape, look.size / 22);
    if (g.italic) {
        FT_Matrix lean{0x10000, 0x3800, 0, 0x10000};
        FT_Outline_Transform(&shape, &lean);
    }
    FT_Outline_Translate(&shape, look.quarter * 16, 0);
    FT_Glyph glyph;
    return FT_Get_Glyph(face->glyph, &glyph) ? nullptr : glyph;
}

void Widen(FT_Glyph& glyph, int by) {
    static FT_Stroker stroker = [&] {
        FT_Stroker s;
        FT_Stroker_New(glyph->library, &s);
        return s;
    }();
    FT_Stroker_Set(stroker, by, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
}

const Picture& PictureOf(const TextLayout::Glyph& g, const GlyphLook& look) {
    const auto key = look.KeyFor(g);
    if (auto found = pictures.find(key); found != pictures.end()) return found->second;
    if (!pages || pages->Full()) {
        pages = std::make_unique<GlyphPages>();
        pictures.clear();
    }
    auto& made = pictures[key];
    FT_Glyph glyph = ShapeOf(g, look);
    if (!glyph) return made;
    if (look.outline) Widen(glyph, look.outline);
    if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        made = pages->Add(int(drawn->bitmap.width), int(drawn->bitmap.rows), drawn->bitmap.buffer, drawn->bitmap.pitch);
        made.left = drawn->left;
        made.top = drawn->top;
    }
    FT_Done_Glyph(glyph);
    return made;
}

Color Unpack(std::uint32_t c) {
    return {float(c & 255) / 255, float(c >> 8 & 255) / 255, float(c >> 16 & 255) / 255, float(c >> 24) / 255};
}

// Draws a text pass by pass: its shadow, its outline, its letters.
class TextPainter {
public:
    TextPainter(Canvas& canvas, const TextLayout& layout, const Matrix& place, const Color& color)
        : canvas(canvas),
          layout(layout),
          style(layout.style),
          place(place),
          color(color),
          pixels(canvas.camera->PixelsPerUnit(place.origin) * place.up.Length()),
          size(style.size * pixels) {}

    void Draw(int characters) {
        if (!(size > 1)) return;
        shown = characters;
        ChooseGlyphs();
        int outline = std::min(int(std::lround(style.outline / unit * 64)), 16000);
        bool shadowed = (style.shadow.x != 0 || style.shadow.y != 0) && style.shadowColor.a > 0;
        if (shadowed) DrawPass({style.shadow, outline, &style.shadowColor});
        if (outline > 0) DrawPass({{}, outline, &style.outlineColor});
        DrawPass({});
        if (page) Flush();
    }

private:
    struct Pass {
        Vector2 shift;
        int outline = 0;
        const Color* flat = nullptr;  // none: the letters' own colours
    };

    // A glyph is drawn for just this size where texts usually stand; growing and shrinking texts make do with the
    // nearest of a few.
    void ChooseGlyphs() {
        float usual = style.size * Screen::InterfaceUnit(), drawn = size;
        if (std::abs(size / usual - 1) > 0.01f) drawn = std::exp2(std::round(std::log2(size) * 12) / 12);
        drawn = std::min(drawn, 400.0f);
        size64 = int(std::lround(drawn * 64));
        unit = size / drawn / pixels;
        auto& camera = *canvas.camera;
        Vector3 ahead = camera.WorldToScreen(place.Point({1, 0, 0}));
        origin = camera.WorldToScreen(place.origin);
        upright = std::abs(ahead.y - origin.y) < 0.0001f && ahead.x > origin.x && camera.orthographic;
    }

    void DrawPass(const Pass& pass) {
        for (auto& line : layout.lines) {
            float base = line.base + pass.shift.y;
            if (upright) base += (std::round(origin.y + base * pixels) - (origin.y + base * pixels)) / pixels;
            for (int i = line.first; i < line.first + line.count; ++i) {
                auto& g = layout.glyphs[std::size_t(i)];
                if (g.character < shown) DrawGlyph(pass, g, {line.x + g.x + pass.shift.x, base + g.y}, line.base);
            }
        }
    }

    void DrawGlyph(const Pass& pass, const TextLayout::Glyph& g, Vector2 at, float base) {
        int quarter = upright ? SnapToPixels(at.x) : 0;
        auto shade = [&](float height) { return Shade(pass, g, base + layout.ascent - height); };
        auto& p = PictureOf(g, {size64, quarter, pass.outline});
        if (p.page) {
            float left = at.x + float(p.left) * unit, high = at.y + float(p.top) * unit,
                  low = high - float(p.height) * unit;
            Quad(p.page, {left, low, float(p.width) * unit, high - low},
                 {float(p.x), float(p.y), float(p.width), float(p.height)}, shade(high), shade(low));
        }
        auto& block = p.page ? p.page : page;
        if (g.struck && block) {
            float thick = std::max(std::round(size * 0.08f), 1.0f) / pixels, middle = at.y + style.size * 0.26f,
                  more = float(pass.outline) / 64 * unit;
            auto c = shade(middle);
            Quad(block, {at.x - more, middle - thick / 2 - more, g.advance + more * 2, thick + more * 2}, {1, 1, 1, 1},
                 c, c);
        }
    }

    // Moves a glyph to one of the places for which it has pictures: in small texts four to a pixel, else one.
    int SnapToPixels(float& x) const {
        float at = origin.x + x * pixels, steps = size < 40 ? 4 : 1;
        float to = std::round(at * steps) / steps;
        x += (std::floor(to) - at) / pixels;
        return int(std::lround((to - std::floor(to)) * 4)) & 3;
    }

    std::uint32_t Shade(const Pass& pass, const TextLayout::Glyph& g, float belowTop) const {
        Color own = Unpack(g.color);
        if (pass.flat)  // gone first, or it would darken a fading text
            return Pack(pass.flat->WithAlpha(pass.flat->a * own.a * color.a * color.a));
        float down = std::clamp(belowTop / layout.lineHeight, 0.0f, 1.0f);
        return Pack(color * own * (style.top == style.bottom ? style.top : Lerp(style.top, style.bottom, down)));
    }

    void Quad(const Ref<Texture>& from, const Rect& to, const Rect& part, std::uint32_t atTop, std::uint32_t atBottom) {
        if (page != from) {
            if (page) Flush();
            page = from;
        }
        constexpr float texel = 1.0f / GlyphPages::side;
        float left = part.x * texel, right = part.Right() * texel, high = part.y * texel, low = part.Top() * texel;
        corners.push_back({place.Point({to.x, to.y, 0}), {left, low}, atBottom});
        corners.push_back({place.Point({to.x, to.Top(), 0}), {left, high}, atTop});
        corners.push_back({place.Point({to.Right(), to.Top(), 0}), {right, high}, atTop});
        corners.push_back({place.Point({to.Right(), to.y, 0}), {right, low}, atBottom});
    }
    void Flush() {
        canvas.Quads({}, page, corners);
        corners.clear();
    }

    Canvas& canvas;
    const TextLayout& layout;
    const TextStyle& style;
    const Matrix& place;
    const Color& color;
    const float pixels;  // for one unit of the text
    const float size;    // in pixels
    float unit = 1;      // of one pixel of a glyph's picture
    int size64 = 0, shown = 0;
    Vector3 origin;
    bool upright = false;
    Ref<Texture> page;
    static inline std::vector<Vertex> corners;
};

}

void ForgetGlyphs() {
    pages = nullptr;
    pictures.clear();
}

void DrawText(Canvas& canvas, const TextLayout& layout, const Matrix& place, const Color& color, int characters) {
    if (!layout.glyphs.empty() && color.a > 0) TextPainter(canvas, layout, place, color).Draw(characters);
}

}
