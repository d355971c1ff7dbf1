#pragma once
#include "engine/scene/assets.h"
#include <cfloat>
#include <climits>
#include <span>

struct SDL_Window;

namespace engine {

// A picture in video memory. Everywhere in the game colours are multiplied by their alpha; tools that draw need not
// care.
// Pictures from files that haven't been drawn for long make room for others; they come back when they are drawn again.
class Texture : public Asset {
    RECORD(Texture, Asset)
    int width = 0, height = 0;
    static Ref<Texture> FromPixels(int width, int height, const void* rgba,
                                   std::string name = "");  // multiplied by alpha
    static Ref<Texture> Stencil(int width, int height);     // alpha alone, one byte a pixel, empty at first
    void Replace(int x, int y, int width, int height, const void* pixels);
    void SetRepeat(bool across, bool up);  // beyond its edges the picture begins anew; else the edge goes on
    void SetMipmaps(bool on,
                    bool sharpHalf =
                        false);  // for pictures that are drawn turned, at half their size or less; mostly at half of it
    unsigned Id();               // of the graphics library; waits for a picture that is still being unpacked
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

// How triangles are coloured: a shader by name and its values. Renderers that share a material are drawn together.
//   "Sprite"    the picture as it is
//   "Additive"  light; "_Glow" from 0 (covers what lies behind) to 1 (only adds to it)
//   "Grey"      without colours; "_Grey" from 0 to 1
//   "Mask"      leaves a hole: "_HoleCenter" and "_HoleSize" (half of it) in the world, "_HoleRound" and "_HoleSoft" in
//   world units "Screen"    lies over the camera's whole view: its corners go from (-1, -1) to (1, 1), wherever the
//   object is
// All of them know "_MainTex" (or "_basetexture"), "_Color" (or "_MainColor"), "_Alpha", the flash that covers the
// picture
// ("_flashColor", "_flashValue") and the light along its edge ("_rimlightcolor", "_rimlightscale"). "Model" is "Sprite"
// for fighters.
class Material : public Asset {
    RECORD(Material, Asset)
    static Ref<Material> New(std::string_view shader);
    static Ref<Material> CopyOf(const Ref<Material>& other);  // keeps the name

    FIELD(std::string, shader) = "Sprite";
    FIELD(int, drawOrder) = 0;      // other than 0: takes the place of the renderer's
    FIELD(bool, cullBack) = false;  // nothing is drawn of what is turned away
    bool Has(std::string_view property) const;
    float GetFloat(std::string_view property) const;
    void SetFloat(std::string_view property, float value);
    Color GetColor(std::string_view property) const;  // a vector is a colour, x in r
    void SetColor(std::string_view property, const Color& value);
    Ref<Texture> GetTexture(std::string_view property = "_MainTex") const;
    void SetTexture(std::string_view property, const Ref<Texture>& texture);
    void SetTextureOffset(std::string_view property, Vector2 offset);  // from the bottom
    void SetTextureScale(std::string_view property, Vector2 scale);
    Vector2 GetTextureOffset(std::string_view property) const;
    Vector2 GetTextureScale(std::string_view property) const;
    static void SetGlobalColor(std::string_view property,
                               const Color& value);  // for all materials that have no value of their own
    static Color GetGlobalColor(std::string_view property);

private:
    friend class Canvas;
    friend class Renderer;
    std::uint32_t owner = 0;  // the renderer that alone may write to it
    struct Value {
        std::string name;
        Color color;
        Ref<Texture> texture;
        Vector2 offset, scale{1, 1};
    };
    const Value* Find(std::string_view property) const;
    Value& Own(std::string_view property);
    std::vector<Value> values;
};

struct Vertex {
    Vector3 position;                  // in the world
    Vector2 uv;                        // y down
    std::uint32_t color = 0xffffffff;  // red in the lowest byte; not multiplied by alpha
};
inline std::uint32_t Pack(const Color& c) {
    auto byte = [](float v) { return std::uint32_t(std::clamp(v, 0.0f, 1.0f) * 255 + 0.5f); };
    return byte(c.r) | byte(c.g) << 8 | byte(c.b) << 16 | byte(c.a) << 24;
}

struct Bounds {
    Vector3 least{FLT_MAX, FLT_MAX, FLT_MAX}, most{-FLT_MAX, -FLT_MAX, -FLT_MAX};
    bool any = false;
    void Add(const Vector3& p);
    void Add(const Bounds& other) {
        if (other.any) {
            Add(other.least);
            Add(other.most);
        }
    }
    Vector3 Center() const { return any ? (least + most) / 2 : Vector3(); }
    Vector3 Size() const { return any ? most - least : Vector3(); }
};

// Takes the triangles of everything that one camera sees, in order, and draws those of one material and texture at
// once.
class Canvas {
public:
    // Without a texture the material's is drawn, without a material plain pictures.
    void Add(const Ref<Material>& material, const Ref<Texture>& texture, std::span<const Vertex> vertices,
             std::span<const std::uint16_t> triangles);
    void Quad(const Ref<Material>& material, const Ref<Texture>& texture,
              const Vertex (&corners)[4]);  // left bottom, left top, right top, right bottom
    void Quads(const Ref<Material>& material, const Ref<Texture>& texture, std::span<const Vertex> corners);
    void PushClip(const Matrix& place, const Rect& area);  // nothing outside it is drawn until PopClip
    void PopClip();
    // While one lives, all that is drawn is seen through as one picture: the limbs behind a fading body stay hidden.
    // It takes the place of the materials' own alpha; 1 does nothing.
    class Fade {
    public:
        Fade(Canvas& canvas, const Bounds& area, float alpha) : canvas(alpha < 1 ? &canvas : nullptr) {
            if (alpha < 1) canvas.BeginFade(area, alpha);
        }
        ~Fade() {
            if (canvas) canvas->EndFade();
        }

    private:
        Canvas* canvas;
    };
    const class Camera* camera = nullptr;

    void Begin(const Camera& seenBy);
    void End();         // now it is drawn
    int drawCalls = 0;  // since the program began

private:
    struct Area {
        int x, y, width, height;
        bool operator==(const Area&) const = default;
    };
    enum Step { Draw, OpenFade, CloseFade };
    struct Batch {
        Step step;
        const Material* material;
        Texture* texture;
        Ref<Material> keepMaterial;
        Ref<Texture> keepTexture;
        int clip;
        std::uint32_t colors;
        std::vector<std::uint32_t> triangles;
        float least[2], most[2];
    };
    Batch& Fitting(const Ref<Material>& material, const Ref<Texture>& texture, const Vertex* vertices,
                   std::size_t count);
    Batch& NewBatch(Step step);
    void BeginFade(const Bounds& area, float alpha);
    void EndFade();
    void Use(const Batch& batch);
    void Clip(float left, float bottom, float right, float top);
    std::vector<Vertex> vertices;
    std::vector<Batch> batches;
    std::size_t used = 0;
    std::vector<Area> clips;
    std::vector<int> clipStack;
    int clip = 0;
    bool flat = false, fading = false;
    float fade = 1;
};

// Anything that is drawn. Lower orders first, then what lies farther away, then what was enabled earlier.
class Renderer : public Component {
    RECORD(Renderer, Component)
    FIELD(int, drawOrder) = 0;
    FIELD(std::vector<Ref<Material>>, materials);  // slots; several renderers may share one
    virtual void Draw(Canvas& canvas) = 0;
    virtual Bounds WorldBounds() const { return {}; }         // none: always drawn
    const Ref<Material>& OwnMaterial(int slot = 0);           // from now on writing to it affects this renderer alone
    const Ref<Material>& SharedMaterial(int slot = 0) const;  // may be none
    void SetMaterial(const Ref<Material>& material, int slot = 0);
    virtual int Order() const;
    bool Seen() const;  // by any camera

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    static inline std::uint32_t count = 0;
    std::uint32_t number = ++count;
};

ENUM(ClearMode, Nothing = 0, Depth, Color)

// Draws the objects of its layers. Lower orders first. It looks along its object's forward axis; an object's scale
// doesn't matter. Screen and viewport points count from the left bottom corner; z is the distance in front of the
// camera.
class Camera : public Component {
    RECORD(Camera, Component)
    FIELD(int, layers) = int(allLayers & ~Mask(Layer::UI0, Layer::UI, Layer::UI2, Layer::UI3, Layer::UI4,
                                               Layer::ShopDraw3d, Layer::Ghost));  // the world
    FIELD(int, order) = 0;
    FIELD(bool, orthographic) = true;
    FIELD(float, size) = 360;      // half the height it shows, in world units
    FIELD(float, leastWidth) = 0;  // half the width it shows at least: on a taller screen it sees more above and below
    FIELD(float, fieldOfView) = 60;  // degrees, when not orthographic
    FIELD(ClearMode, clear) = ClearMode::Nothing;
    FIELD(Color, background);
    FIELD(Rect, viewport) = Rect{0, 0, 1, 1};

    static Ref<Camera> Main();                         // the enabled camera tagged "MainCamera"
    static Ref<Camera> For(Layer layer);               // the enabled camera that draws this layer, topmost first
    static const std::vector<Ref<Camera>>& Enabled();  // in drawing order
    bool Draws(Layer layer) const { return layers >> int(layer) & 1; }
    Vector3 WorldToViewport(const Vector3& point) const;  // 0 to 1
    Vector3 ViewportToWorld(const Vector3& point) const;
    Vector3 WorldToScreen(const Vector3& point) const;  // pixels
    Vector3 ScreenToWorld(Vector2 pixel, float distance = 0) const;
    Bounds View(float distance = 0) const;  // the corners of what it shows
    float PixelsPerUnit(const Vector3& point) const;
    bool Sees(const Bounds& bounds) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Canvas;
    struct Eye {
        Vector3 right, up, forward, origin;
        float halfWidth, halfHeight;
    };  // half sizes at distance 1, or everywhere
    Eye Look() const;
};

// The window or, without a screen, a picture of its size.
class Screen {
public:
    static void Open(int width, int height, bool offscreen, const char* title);
    static void Close();
    static bool IsOpen();
    static int Width();
    static int Height();
    static constexpr float interfaceHeight = 720, leastInterfaceWidth = 960;  // a screen too tall for both is higher
    static float InterfaceUnit() {
        return std::min(float(Height()) / interfaceHeight, float(Width()) / leastInterfaceWidth);
    }  // in pixels
    static void Resize(int width, int height);
    static void Draw();  // once a frame, by the loop
    static void DrawOnce(Layer layer, std::function<void(Canvas&)> draw,
                         const Ref<Camera>& onlyFor = {});  // in this frame, over what is there
    static void Save(const std::string& pngFile);           // the scene as it is now
    static std::vector<std::uint8_t> Pixels();  // the same as red, green, blue and alpha, from the lowest row up
    static void Save(const std::string& pngFile, const std::vector<std::uint8_t>& pixels);  // as many as the screen has
    static inline bool drawFrames = true;  // off: only Save draws, for runs that nobody watches
    static ::SDL_Window* Window();
};

extern template const Type* TypeOf<Material>();
extern template const Type* TypeOf<Ref<Material>>();
extern template const Type* TypeOf<Texture>();
extern template const Type* TypeOf<Atlas>();
extern template const Type* TypeOf<Ref<Atlas>>();
extern template const Type* TypeOf<Renderer>();
extern template const Type* TypeOf<Camera>();

}
