#pragma once
#include "engine/render/render.h"

namespace engine {

// A typeface. Characters that it lacks come from the fonts below "Fonts/Fallback".
class Font : public Asset {
    RECORD(Font, Asset)
    static Ref<Font> Text();  // "Fonts/Text", where none is named
    // "Japanese", "Korean", "Chinese" …: they write some shared characters differently.
    static void SetLanguage(std::string_view name);
    float LineHeight(float size) const;
    int face = 0;
};

ENUM(TextAlign, Left = 0, Center, Right)

// How a text looks. Lengths are interface units.
struct TextStyle {
    Ref<Font> font;  // none: Font::Text()
    float size = 20;
    bool bold = false, italic = false;
    bool markup = true;                 // off: shown literally, as for names typed by players
    TextAlign align = TextAlign::Left;  // within `width`, or within the widest line
    float width = 0;                    // lines wrap here; 0: only at line breaks
    float height = 0;                   // with a height, the text shrinks until it fits; 0: it may grow
    float letterSpacing = 0, lineSpacing = 0;

    // Only these may change after the text was laid out.
    float outline = 0;
    Vector2 shadow;  // how far it lies to the right and up
    Color outlineColor{0, 0, 0, 1}, shadowColor{0, 0, 0, 0.5f};
    Color top, bottom;  // the text's colour is multiplied by one that runs from top to bottom
};

// A text with every glyph in its place. The origin is the left top corner, y points up.
struct TextLayout {
    struct Glyph {
        int face = 0;  // which of the game's typefaces draws it
        unsigned index = 0;
        int character = 0;                 // its place among the characters shown, for typewriters
        float x = 0, y = 0, advance = 0;   // x from the line's begin, y from its base
        std::uint32_t color = 0xffffffff;  // from the markup
        bool bold = false, italic = false, struck = false;
    };
    struct Line {
        float x = 0, base = 0, width = 0;
        int first = 0, count = 0;
    };  // its glyphs begin with `first`

    Vector2 size;  // what the text covers, also when `width` is more
    std::vector<Line> lines;
    std::vector<Glyph> glyphs;
    int characters = 0;
    float lineHeight = 0, ascent = 0;
    TextStyle style;  // with the size that was chosen
};

TextLayout LayOut(std::string_view text, const TextStyle& style);

// Draws the first `characters` of the text with its left top corner at the origin of `place`.
void DrawText(Canvas& canvas, const TextLayout& layout, const Matrix& place, const Color& color = {},
              int characters = INT_MAX);

// What a reader sees of a text with markup.
std::string WithoutMarkup(std::string_view text);

extern template const Type* TypeOf<Font>();
extern template const Type* TypeOf<Ref<Font>>();

}
