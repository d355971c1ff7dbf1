#include "engine/render/font.h"
#include "engine/core/log.h"
#include <deque>
#include <ft2build.h>
#include <hb-ot.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace engine {

namespace {

struct Face {
    std::shared_ptr<const std::string> bytes;
    FT_Face drawing = nullptr;
    hb_font_t* shaping = nullptr;
    float unit = 1, ascent = 1, descent = 0;  // of the em
};
std::deque<Face>& faces = *new std::deque<Face>;  // the libraries below end after everything else
FT_Library library = nullptr;

int AddFace(std::shared_ptr<const std::string> bytes, int index) {
    if (!library && FT_Init_FreeType(&library)) Raise(ErrorKind::NotSupported, "no fonts can be read");
    Face f;
    f.bytes = std::move(bytes);
    if (FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(f.bytes->data()), FT_Long(f.bytes->size()), index,
                           &f.drawing))
        Raise(ErrorKind::BadData, "is no font");
    auto* blob = hb_blob_create(f.bytes->data(), unsigned(f.bytes->size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    auto* face = hb_face_create(blob, unsigned(index));
    f.shaping = hb_font_create(face);
    f.unit = 1.0f / float(hb_face_get_upem(face));
    hb_face_destroy(face);
    hb_blob_destroy(blob);
    float gap = std::max(float(f.drawing->height - f.drawing->ascender + f.drawing->descender) * f.unit, 0.0f);
    f.ascent = float(f.drawing->ascender) * f.unit + gap / 2;
    f.descent = -float(f.drawing->descender) * f.unit + gap / 2;
    faces.push_back(std::move(f));
    return int(faces.size()) - 1;
}

// The faces of a font file with several: one for each way of writing shared characters.
int languageFace = 2;
const std::vector<int>& Fallbacks() {
    static std::vector<int> current;
    static int made = -1;
    if (made == languageFace) return current;
    made = languageFace;
    current.clear();
    static std::vector<Ref<Font>> fonts = Assets::LoadAll<Font>("Fonts/Fallback");
    static std::map<std::pair<int, int>, int> others;
    for (auto& font : fonts) {
        int face = font->face;
        if (languageFace && faces[std::size_t(face)].drawing->num_faces > languageFace) {
            auto [other, isNew] = others.try_emplace({face, languageFace}, 0);
            if (isNew) other->second = AddFace(faces[std::size_t(face)].bytes, languageFace);
            face = other->second;
        }
        current.push_back(face);
    }
    return current;
}

bool Covers(int face, char32_t character) {
    hb_codepoint_t glyph;
    return hb_font_get_nominal_glyph(faces[std::size_t(face)].shaping, character, &glyph);
}
int FaceFor(char32_t character, int wanted) {
    if (character < 0x20 || Covers(wanted, character)) return wanted;
    for (int face : Fallbacks())
        if (Covers(face, character)) return face;
    return wanted;
}

struct Shaped {
    unsigned index;
    int cluster;
    float advance, x, y;
};

// Words come again and again; in em units they fit every size.
const std::vector<Shaped>& Shape(int face, std::u32string_view text) {
    static std::unordered_map<std::u32string, std::vector<Shaped>> known;
    std::u32string key(text);
    key += char32_t(face);
    if (auto found = known.find(key); found != known.end()) return found->second;
    if (known.size() > 8000) known.clear();
    static hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(text.data()), int(text.size()), 0,
                        int(text.size()));
    hb_buffer_guess_segment_properties(buffer);
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    constexpr hb_feature_t tallFigures{HB_TAG('l', 'n', 'u', 'm'), 1, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
    hb_shape(faces[std::size_t(face)].shaping, buffer, &tallFigures, 1);
    unsigned count;
    auto* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    auto* places = hb_buffer_get_glyph_positions(buffer, &count);
    std::vector<Shaped> shaped(count);
    float unit = faces[std::size_t(face)].unit;
    for (unsigned i = 0; i < count; ++i)
        shaped[i] = {glyphs[i].codepoint, int(glyphs[i].cluster), float(places[i].x_advance) * unit,
                     float(places[i].x_offset) * unit, float(places[i].y_offset) * unit};
    return known.emplace(std::move(key), std::move(shaped)).first->second;
}

struct Look {
    std::uint32_t color = 0xffffffff;
    bool bold = false, italic = false, struck = false;
    bool operator==(const Look&) const = default;
};
struct Marked {
    std::u32string text;
    std::vector<Look> looks;
};

// Colours that texts name, by the digits of their tags, and those that the game's look has for them.
class TextColors : public Object {
    RECORD(TextColors)
    FIELD(OrderedMap<std::string>, shown);
    static std::string_view ShownFor(std::string_view digits) {
        static const bool areGiven = Assets::Exists("Settings/TextColors");
        const std::string* other = areGiven ? Assets::Settings<TextColors>()->shown.Find(digits) : nullptr;
        return other ? *other : digits;
    }
};

std::optional<std::uint32_t> HexColor(std::string_view digits) {
    if (digits.size() != 6 && digits.size() != 8) return {};
    std::uint32_t value = 0;
    for (char c : digits) {
        int digit = c >= '0' && c <= '9' ? c - '0' : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10 : -1;
        if (digit < 0) return {};
        value = value << 4 | std::uint32_t(digit);
    }
    if (digits.size() == 6) value = value << 8 | 255;
    return __builtin_bswap32(value);
}

// Tags change how the following characters look and vanish themselves; any other bracket is a character like the rest.
Marked ReadMarkup(std::string_view text, bool markup) {
    Marked marked;
    marked.text.reserve(text.size());
    marked.looks.reserve(text.size());
    std::vector<std::uint32_t> colors;
    int bold = 0, italic = 0, struck = 0;
    Look look;
    for (std::size_t i = 0; i < text.size();) {
        if (markup && text[i] == '[') {
            if (auto end = text.find(']', i); end != text.npos && end - i <= 9) {
                auto tag = text.substr(i + 1, end - i - 1);
                bool known = true;
                if (auto color = HexColor(TextColors::ShownFor(tag))) colors.push_back(*color);
                else if (tag == "-") {
                    if (!colors.empty()) colors.pop_back();
                } else {
                    bool closes = tag.size() == 2 && tag[0] == '/';
                    char letter = tag.size() == 1 || closes ? char(tag.back() | 32) : ' ';
                    int* count = letter == 'b' ? &bold : letter == 'i' ? &italic : letter == 's' ? &struck : nullptr;
                    if (!count) known = false;
                    else *count = std::max(*count + (closes ? -1 : 1), 0);
                }
                if (known) {
                    look = {colors.empty() ? 0xffffffff : colors.back(), bold > 0, italic > 0, struck > 0};
                    i = end + 1;
                    continue;
                }
            }
        }
        int place = int(i);
        UChar32 character;
        U8_NEXT_OR_FFFD(reinterpret_cast<const std::uint8_t*>(text.data()), place, int(text.size()), character);
        i = std::size_t(place);
        if (character == '\r') continue;
        marked.text += char32_t(character == '\t' ? ' ' : character);
        marked.looks.push_back(look);
    }
    return marked;
}

// Marks the characters before which a line may end: at blanks, between the signs of Chinese and Japanese, between the
// words of Thai.
void FindBreaks(std::u32string_view text, std::vector<bool>& breaks) {
    breaks.assign(text.size() + 1, false);
    if (std::all_of(text.begin(), text.end(), [](char32_t c) { return c < 0x250 && c != '-' && c != '/'; })) {
        for (std::size_t i = 1; i < text.size(); ++i) breaks[i] = text[i - 1] == ' ' && text[i] != ' ';
        return;
    }
    std::u16string units;
    std::vector<std::size_t> characters;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] > 0xffff) {
            units += char16_t(U16_LEAD(text[i]));
            characters.push_back(i);
            units += char16_t(U16_TRAIL(text[i]));
        } else units += char16_t(text[i]);
        characters.push_back(i);
    }
    UErrorCode error = U_ZERO_ERROR;
    static UBreakIterator* lines = ubrk_open(UBRK_LINE, "en", nullptr, 0, &error);
    if (!lines) return;
    ubrk_setText(lines, units.data(), int(units.size()), &error);
    for (int at = ubrk_first(lines); at != UBRK_DONE; at = ubrk_next(lines))
        if (at > 0 && at < int(units.size())) breaks[characters[std::size_t(at)]] = true;
    auto korean = [](char32_t c) { return c >= 0xac00 && c <= 0xd7a3; };  // its words stay whole
    for (std::size_t i = 1; i < text.size(); ++i)
        if (korean(text[i - 1]) && korean(text[i])) breaks[i] = false;
}

// One try at a size. False: a word had to be torn.
bool Fill(TextLayout& layout, const Marked& marked) {
    auto& style = layout.style;
    int face = (style.font ? style.font : Font::Text())->face;
    auto& main = faces[std::size_t(face)];
    layout.glyphs.clear();
    layout.lines.clear();
    layout.ascent = main.ascent * style.size;
    layout.lineHeight = (main.ascent + main.descent) * style.size;
    layout.characters = 0;
    bool whole = true;
    std::vector<bool> breaks;
    std::u32string_view text = marked.text;
    float widest = 0;

    for (std::size_t begin = 0; begin <= text.size();) {
        std::size_t end = std::min(text.find(U'\n', begin), text.size());
        auto paragraph = text.substr(begin, end - begin);
        std::size_t firstGlyph = layout.glyphs.size();
        float width = 0;
        for (std::size_t from = 0; from < paragraph.size();) {
            int drawnBy = FaceFor(paragraph[from], face);
            auto& look = marked.looks[begin + from];
            std::size_t to = from + 1;
            while (to < paragraph.size() && marked.looks[begin + to] == look &&
                   (u_getCombiningClass(UChar32(paragraph[to])) || FaceFor(paragraph[to], face) == drawnBy))
                ++to;
            for (auto& g : Shape(drawnBy, paragraph.substr(from, to - from))) {
                float advance = g.advance * style.size + (g.advance > 0 ? style.letterSpacing : 0);
                layout.glyphs.push_back({drawnBy, g.index, int(from) + g.cluster, g.x * style.size, g.y * style.size,
                                         advance, look.color, look.bold || style.bold, look.italic || style.italic,
                                         look.struck});
                width += advance;
            }
            from = to;
        }
        bool wraps = style.width > 0 && width > style.width + 0.01f;
        if (wraps) FindBreaks(paragraph, breaks);

        auto addLine = [&](std::size_t first, std::size_t last) {
            TextLayout::Line line{0, 0, 0, int(first), int(last - first)};
            float x = 0;
            for (std::size_t i = first; i < last; ++i) {
                auto& g = layout.glyphs[i];
                bool blank = paragraph[std::size_t(g.character)] == ' ';
                g.x += x;
                x += g.advance;
                if (!blank || last == layout.glyphs.size()) line.width = x;  // blanks at a wrapped end take no room
            }
            widest = std::max(widest, line.width);
            layout.lines.push_back(line);
        };
        std::size_t first = firstGlyph, lastBreak = firstGlyph;
        if (wraps) {
            float x = 0, xAtBreak = 0;
            for (std::size_t i = firstGlyph; i < layout.glyphs.size(); ++i) {
                auto& g = layout.glyphs[i];
                if (i > first && breaks[std::size_t(g.character)] && g.character != layout.glyphs[i - 1].character) {
                    lastBreak = i;
                    xAtBreak = x;
                }
                x += g.advance;
                if (x <= style.width + 0.01f || paragraph[std::size_t(g.character)] == ' ') continue;
                if (lastBreak > first) {
                    addLine(first, lastBreak);
                    first = lastBreak;
                    x -= xAtBreak;
                } else if (i > first && g.character != layout.glyphs[i - 1].character) {
                    addLine(first, i);
                    first = lastBreak = i;
                    x = g.advance;
                    whole = false;
                }
                xAtBreak = 0;
            }
        }
        addLine(first, layout.glyphs.size());
        for (std::size_t i = firstGlyph; i < layout.glyphs.size(); ++i) layout.glyphs[i].character += layout.characters;
        layout.characters += int(paragraph.size());
        begin = end + 1;
    }

    float room = style.width > 0 ? style.width : widest, step = layout.lineHeight + style.lineSpacing;
    for (std::size_t i = 0; i < layout.lines.size(); ++i) {
        auto& line = layout.lines[i];
        line.base = -(layout.ascent + step * float(i));
        line.x =
            style.align == TextAlign::Left ? 0 : (room - line.width) * (style.align == TextAlign::Center ? 0.5f : 1);
    }
    layout.size = {widest, marked.text.empty() ? 0 : layout.lineHeight + step * float(layout.lines.size() - 1)};
    return whole;
}

// Pictures of glyphs, packed in rows. When all pages are full they are begun anew.
struct Picture {
    Ref<Texture> page;
    int x = 0, y = 0, width = 0, height = 0, left = 0, top = 0;
};
class GlyphPages {
public:
    static constexpr int side = 1024;
    Picture Add(int width, int height, const std::uint8_t* pixels, int pitch) {
        if (width <= 0 || height <= 0 || width + 2 > side || height + 2 > side) return {};
        Row* best = nullptr;
        for (auto& row : rows)
            if (row.x + width + 1 <= side && row.height >= height + 1 &&
                row.height <= height + 1 + std::max(4, height / 4) && (!best || row.height < best->height))
                best = &row;
        if (!best) {
            int high = height + 1 + std::min(3, height / 8);
            if (pages.empty() || top + high > side) {
                pages.push_back(Texture::Stencil(side, side));
                const std::uint8_t block[9] = {255, 255, 255, 255, 255, 255, 255, 255, 255};
                pages.back()->Replace(0, 0, 3, 3, block);  // for lines through the text
                top = 4;
            }
            rows.push_back({pages.back(), 0, top, high});
            top += high;
            best = &rows.back();
        }
        std::vector<std::uint8_t> tight(std::size_t(width) * std::size_t(height));
        for (int y = 0; y < height; ++y)
            std::copy_n(pixels + std::ptrdiff_t(y) * pitch, width, tight.begin() + std::ptrdiff_t(y) * width);
        best->page->Replace(best->x, best->y, width, height, tight.data());
        Picture picture{best->page, best->x, best->y, width, height};
        best->x += width + 1;
        return picture;
    }
    bool Full() const { return pages.size() > 6; }

private:
    struct Row {
        Ref<Texture> page;
        int x, y, height;
    };
    std::vector<Row> rows;
    std::vector<Ref<Texture>> pages;
    int top = 0;
};
std::unique_ptr<GlyphPages> pages;
std::unordered_map<std::uint64_t, Picture> pictures;

// Sizes are 64ths of a pixel; the quarter tells where between two pixels the glyph begins.
const Picture& PictureOf(const TextLayout::Glyph& g, int size, int quarter, int outline) {
    std::uint64_t key = std::uint64_t(g.index) | std::uint64_t(g.face) << 16 | std::uint64_t(size) << 24 |
                        std::uint64_t(quarter) << 42 | std::uint64_t(outline) << 44 | std::uint64_t(g.bold) << 58 |
                        std::uint64_t(g.italic) << 59;
    if (auto found = pictures.find(key); found != pictures.end()) return found->second;
    if (!pages || pages->Full()) {
        pages = std::make_unique<GlyphPages>();
        pictures.clear();
    }
    auto& made = pictures[key];
    auto face = faces[std::size_t(g.face)].drawing;
    FT_Set_Char_Size(face, 0, size, 72, 72);
    if (FT_Load_Glyph(face, g.index,
                      FT_LOAD_NO_BITMAP | (size < 40 * 64 && !g.italic ? FT_LOAD_TARGET_LIGHT : FT_LOAD_NO_HINTING)) ||
        face->glyph->format != FT_GLYPH_FORMAT_OUTLINE)
        return made;
    auto& shape = face->glyph->outline;
    if (g.bold) FT_Outline_Embolden(&shape, size / 22);
    if (g.italic) {
        FT_Matrix lean{0x10000, 0x3800, 0, 0x10000};
        FT_Outline_Transform(&shape, &lean);
    }
    FT_Outline_Translate(&shape, quarter * 16, 0);
    FT_Glyph glyph;
    if (FT_Get_Glyph(face->glyph, &glyph)) return made;
    if (outline) {
        static FT_Stroker stroker = [] {
            FT_Stroker s;
            FT_Stroker_New(library, &s);
            return s;
        }();
        FT_Stroker_Set(stroker, outline, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    }
    if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        made = pages->Add(int(drawn->bitmap.width), int(drawn->bitmap.rows), drawn->bitmap.buffer, drawn->bitmap.pitch);
        made.left = drawn->left;
        made.top = drawn->top;
    }
    FT_Done_Glyph(glyph);
    return made;
}

Registered<Font, TextColors> registered;
Ref<Object> ReadFont(const std::string&, std::string&& bytes) {
    auto font = Make<Font>();
    font->face = AddFace(std::make_shared<std::string>(std::move(bytes)), 0);
    return font;
}
Assets::Kind ttf(".ttf", &TypeOf<Font>, ReadFont), otf(".otf", &TypeOf<Font>, ReadFont),
    ttc(".ttc", &TypeOf<Font>, ReadFont);

}

void ForgetGlyphs() {
    pages = nullptr;
    pictures.clear();
}

Ref<Font> Font::Text() {
    static Ref<Font> font;
    if (!font) font = Assets::Load<Font>("Fonts/Text");
    if (!font) Raise(ErrorKind::MissingKey, "the font Fonts/Text is missing");
    return font;
}

void Font::SetLanguage(std::string_view name) {
    languageFace = name.starts_with("Japan")        ? 0
                   : name.starts_with("Korea")      ? 1
                   : name.find("Trad") != name.npos ? 3
                                                    : 2;
}
float Font::LineHeight(float size) const {
    auto& f = faces[std::size_t(face)];
    return (f.ascent + f.descent) * size;
}

TextLayout LayOut(std::string_view text, const TextStyle& style) {
    TextLayout layout;
    layout.style = style;
    auto marked = ReadMarkup(text, style.markup);
    for (int tries = 0; tries < 24; ++tries) {
        bool whole = Fill(layout, marked);
        if (style.height <= 0 || (whole && layout.size.y <= style.height + 0.01f)) break;
        layout.style.size *= 0.94f;
    }
    return layout;
}

std::string WithoutMarkup(std::string_view text) {
    std::string plain;
    for (char32_t c : ReadMarkup(text, true).text) {
        char bytes[4];
        int length = 0;
        U8_APPEND_UNSAFE(bytes, length, UChar32(c));
        plain.append(bytes, std::size_t(length));
    }
    return plain;
}

void DrawText(Canvas& canvas, const TextLayout& layout, const Matrix& place, const Color& color, int characters) {
    if (layout.glyphs.empty() || color.a <= 0) return;
    auto& style = layout.style;
    auto& camera = *canvas.camera;
    float pixels = camera.PixelsPerUnit(place.origin) * place.up.Length();  // for one unit of the text
    if (!(pixels * style.size > 1)) return;
    // A glyph is drawn for just this size where texts usually stand; growing and shrinking texts make do with the
    // nearest of a few.
    float size = style.size * pixels, usual = style.size * Screen::InterfaceUnit(), drawn = size;
    if (std::abs(size / usual - 1) > 0.01f) drawn = std::exp2(std::round(std::log2(size) * 12) / 12);
    drawn = std::min(drawn, 400.0f);
    int size64 = int(std::lround(drawn * 64));
    float unit = size / drawn / pixels;  // of one pixel of the glyph's picture
    Vector3 origin = camera.WorldToScreen(place.origin), ahead = camera.WorldToScreen(place.Point({1, 0, 0}));
    bool upright = std::abs(ahead.y - origin.y) < 0.0001f && ahead.x > origin.x && camera.orthographic;

    static std::vector<Vertex> corners;
    Ref<Texture> page;
    Ref<Material> none;
    auto flush = [&] {
        canvas.Quads(none, page, corners);
        corners.clear();
    };
    auto quad = [&](const Ref<Texture>& from, float left, float bottom, float right, float top, float u0, float v0,
                    float u1, float v1, std::uint32_t atTop, std::uint32_t atBottom) {
        if (page != from) {
            if (page) flush();
            page = from;
        }
        constexpr float texel = 1.0f / GlyphPages::side;
        corners.push_back({place.Point({left, bottom, 0}), {u0 * texel, v1 * texel}, atBottom});
        corners.push_back({place.Point({left, top, 0}), {u0 * texel, v0 * texel}, atTop});
        corners.push_back({place.Point({right, top, 0}), {u1 * texel, v0 * texel}, atTop});
        corners.push_back({place.Point({right, bottom, 0}), {u1 * texel, v1 * texel}, atBottom});
    };
    auto unpack = [](std::uint32_t c) {
        return Color{float(c & 255) / 255, float(c >> 8 & 255) / 255, float(c >> 16 & 255) / 255, float(c >> 24) / 255};
    };
    bool plain = style.top == style.bottom;

    auto pass = [&](Vector2 shift, int outline, const Color* flat) {
        for (auto& line : layout.lines) {
            float base = line.base + shift.y;
            if (upright) base += (std::round(origin.y + base * pixels) - (origin.y + base * pixels)) / pixels;
            float top = line.base + layout.ascent, bottom = top - layout.lineHeight;
            for (int i = line.first; i < line.first + line.count; ++i) {
                auto& g = layout.glyphs[std::size_t(i)];
                if (g.character >= characters) continue;
                float x = line.x + g.x + shift.x, y = base + g.y;
                int quarter = 0;
                if (upright) {
                    float at = origin.x + x * pixels, steps = size < 40 ? 4 : 1;
                    float to = std::round(at * steps) / steps;
                    quarter = int(std::lround((to - std::floor(to)) * 4)) & 3;
                    x += (std::floor(to) - at) / pixels;
                }
                std::uint32_t colors[2];
                auto shade = [&](float height) {
                    Color own = unpack(g.color);
                    if (flat)
                        return Pack(flat->WithAlpha(flat->a * own.a * color.a *
                                                    color.a));  // gone first, or it would darken a fading text
                    float down = std::clamp((top - height) / (top - bottom), 0.0f, 1.0f);
                    return Pack(color * own * (plain ? style.top : Lerp(style.top, style.bottom, down)));
                };
                auto& p = PictureOf(g, size64, quarter, outline);
                if (p.page) {
                    float left = x + float(p.left) * unit, high = y + float(p.top) * unit,
                          low = high - float(p.height) * unit;
                    colors[0] = shade(high);
                    colors[1] = plain || flat ? colors[0] : shade(low);
                    quad(p.page, left, low, left + float(p.width) * unit, high, float(p.x), float(p.y),
                         float(p.x + p.width), float(p.y + p.height), colors[0], colors[1]);
                }
                if (g.struck && pages) {
                    float thick = std::max(std::round(size * 0.08f), 1.0f) / pixels, middle = y + style.size * 0.26f,
                          more = float(outline) / 64 * unit;
                    auto c = shade(middle);
                    auto& any = p.page ? p.page : page;
                    if (any)
                        quad(any, x - more, middle - thick / 2 - more, x + g.advance + more, middle + thick / 2 + more,
                             1, 1, 2, 2, c, c);
                }
            }
        }
    };
    int outline = std::min(int(std::lround(style.outline / unit * 64)), 16000);
    bool shadowed = (style.shadow.x != 0 || style.shadow.y != 0) && style.shadowColor.a > 0;
    if (shadowed) pass(style.shadow, outline, &style.shadowColor);
    if (outline > 0) pass({}, outline, &style.outlineColor);
    pass({}, 0, nullptr);
    if (page) flush();
}

template const Type* TypeOf<Font>();
template const Type* TypeOf<Ref<Font>>();

}
