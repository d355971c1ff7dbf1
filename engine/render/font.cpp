#include "engine/render/font.h"
#include "engine/core/log.h"
#include "engine/render/typefaces.h"
#include <deque>

namespace engine {

namespace {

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

Registered<Font> registered;
Ref<Object> ReadFont(const std::string&, std::string&& bytes) {
    auto font = Make<Font>();
    font->face = AddFace(std::make_shared<std::string>(std::move(bytes)), 0);
    return font;
}
Assets::Kind ttf(".ttf", &TypeOf<Font>, ReadFont), otf(".otf", &TypeOf<Font>, ReadFont),
    ttc(".ttc", &TypeOf<Font>, ReadFont);

}

const Face& FaceAt(int face) { return faces[std::size_t(face)]; }

int FaceFor(char32_t character, int wanted) {
    if (character < 0x20 || Covers(wanted, character)) return wanted;
    for (int face : Fallbacks())
        if (Covers(face, character)) return face;
    return wanted;
}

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
    hb_shape(FaceAt(face).shaping, buffer, &tallFigures, 1);
    unsigned count;
    auto* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    auto* places = hb_buffer_get_glyph_positions(buffer, &count);
    std::vector<Shaped> shaped(count);
    float unit = FaceAt(face).unit;
    for (unsigned i = 0; i < count; ++i)
        shaped[i] = {glyphs[i].codepoint, int(glyphs[i].cluster), float(places[i].x_advance) * unit,
                     float(places[i].x_offset) * unit, float(places[i].y_offset) * unit};
    return known.emplace(std::move(key), std::move(shaped)).first->second;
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
    auto& f = FaceAt(face);
    return (f.ascent + f.descent) * size;
}

template const Type* TypeOf<Font>();
template const Type* TypeOf<Ref<Font>>();

}
