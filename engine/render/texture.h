#pragma once
#include "engine/scene/assets.h"

namespace engine {

// A picture in video memory. Its colours are multiplied by their alpha; tools that draw need not care.
// Pictures from files that haven't been drawn for long make room for others; they come back when they are drawn again.
class Texture : public Asset {
    RECORD(Texture, Asset)
    int width = 0, height = 0;
    // The colours are multiplied by their alpha already.
    static Ref<Texture> FromPixels(int width, int height, const void* rgba, std::string name = "");
    static Ref<Texture> Stencil(int width, int height);  // alpha alone, one byte a pixel, empty at first
    void Replace(int x, int y, int width, int height, const void* pixels);
    void SetRepeat(bool across, bool up);  // beyond its edges the picture begins anew; else the edge goes on
    // For pictures that are drawn turned, or at half their size or less. `sharpHalf`: mostly at half of it.
    void SetMipmaps(bool on, bool sharpHalf = false);
    unsigned Id();  // of the graphics library; waits for a picture that is still being unpacked
    bool Opaque() const { return opaque; }
    static std::size_t BytesInMemory();  // of the pictures from files
    ~Texture();

    struct File;

private:
    friend struct File;
    void Upload(const void* pixels);
    void Wrap();
    std::unique_ptr<File> file;  // none for pictures that the game makes
    unsigned id = 0;
    bool opaque = false, stencil = false, mipmaps = false, sharpHalf = false, repeatAcross = false, repeatUp = false;
};

// One picture of an atlas: where it lies on the page, and how it stretches.
struct AtlasSprite {
    RECORD(AtlasSprite)
    FIELD(std::vector<float>, rect);     // x, y, width, height in pixels, y down
    FIELD(std::vector<float>, border);   // left, bottom, right, top that do not stretch
    FIELD(std::vector<float>, padding);  // left, bottom, right, top that lie outside the widget
};

class Atlas : public Asset {
    RECORD(Atlas, Asset)
    FIELD(std::string, page);
    FIELD(float, scale) = 1;  // pixels of the page for one interface unit
    FIELD(OrderedMap<AtlasSprite>, sprites);
    Ref<Texture> texture;
    bool Holds(std::string_view sprite) const { return sprites.Find(sprite); }
    void MarkAsChanged() { ++version; }
    int version = 0;
};

extern template const Type* TypeOf<Texture>();
extern template const Type* TypeOf<Atlas>();
extern template const Type* TypeOf<Ref<Atlas>>();

}
