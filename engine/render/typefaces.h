#pragma once
#include <ft2build.h>
#include <hb.h>
#include FT_FREETYPE_H

namespace engine {

// A typeface as its two libraries know it. Fonts, layouts and glyphs name it by a number.
struct Face {
    std::shared_ptr<const std::string> bytes;
    FT_Face drawing = nullptr;
    hb_font_t* shaping = nullptr;
    float unit = 1, ascent = 1, descent = 0;  // of the em
};
const Face& FaceAt(int face);

// The one that draws a character: the wanted one, or the first fallback that has it.
int FaceFor(char32_t character, int wanted);

// The glyphs of a word, in em units.
struct Shaped {
    unsigned index;
    int cluster;  // the character that it belongs to
    float advance, x, y;
};
const std::vector<Shaped>& Shape(int face, std::u32string_view text);

}
