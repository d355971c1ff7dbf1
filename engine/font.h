#pragma once
#include "engine/render.h"
#include <climits>

namespace engine {

// A typeface. Characters that it lacks come from the fonts below "Fonts/Fallback".
class Font : public Asset { RECORD(Font, Asset)
    ~Font();
    static Ref<Font> Text();                                     // "Fonts/Text", for whoever names no font
    static void SetLanguage(std::string_view code);              // "ja", "ko", "zh-CN" …: they draw some shared characters differently
    struct Faces;
    std::unique_ptr<Faces> faces;
};

ENUM(TextAlign, Left = 0, Center, Right)

// How a text looks. Lengths are interface units.
struct TextStyle {
    Ref<Font> font;                                              // none: Font::Text()
    float size = 20;
    bool bold = false, italic = false;
    bool markup = true;                                          // off: shown literally, as for names typed by players
    TextAlign align = TextAlign::Left;
    float width = 0;                                             // lines wrap here; 0: only at line breaks
    float height = 0;                                            // with a height, the text shrinks until it fits; 0: it may grow
    float letterSpacing = 0, lineSpacing = 0;

    float outline = 0;
    Vector2 shadow;                                              // how far it lies to the right and up
    Color outlineColor{0, 0, 0, 1}, shadowColor{0, 0, 0, 0.5f};
    Color top, bottom;                                           // white leaves the text's own colour
};

// A text with every glyph in its place. The origin is the left top corner, y points up.
struct TextLayout {
    struct Glyph {
        int face = 0;                                            // which font of the game draws it
        unsigned index = 0;
        int character = 0;                                       // the place among the characters shown, for typewriters
        int line = 0;
        float x = 0, y = 0;                                      // on the base line
        float advance = 0;
        Color color;                                             // from the markup
        bool bold = false, italic = false, struck = false;
    };
    struct Line { float x = 0, top = 0, width = 0, height = 0, base = 0; int first = 0, count = 0; };      // glyphs from `first`

    Vector2 size;
    std::vector<Line> lines;
    std::vector<Glyph> glyphs;
    int characters = 0;
    TextStyle style;                                             // with the size that was chosen
};

TextLayout LayOut(std::string_view text, const TextStyle& style);

// Draws the first `characters` of the text with its left top corner at the origin of `place`.
void DrawText(Canvas& canvas, const TextLayout& layout, const Matrix& place, const Color& color = {}, int characters = INT_MAX);

// What a reader sees of a text with markup.
std::string WithoutMarkup(std::string_view text);

}
