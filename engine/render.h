#pragma once
#include "engine/assets.h"
#include <span>

namespace engine {

// A picture in video memory.
class Texture : public Asset { RECORD(Texture, Asset)
    int width = 0, height = 0;
    static Ref<Texture> FromPixels(int width, int height, const void* rgba, std::string name = "");
    void Replace(int x, int y, int width, int height, const void* rgba);
    ~Texture();
    unsigned id = 0;
};

// One picture of an atlas: where it lies on the page, and how it stretches.
struct AtlasSprite { RECORD(AtlasSprite)
    FIELD(std::vector<float>, rect);                             // x, y, width, height in pixels, y down
    FIELD(std::vector<float>, border);                           // left, bottom, right, top that do not stretch
    FIELD(std::vector<float>, padding);                          // left, bottom, right, top that lie outside the widget
};

class Atlas : public Asset { RECORD(Atlas, Asset)
    FIELD(std::string, page);
    FIELD(float, scale) = 1;                                     // pixels of the page for one interface unit
    FIELD(OrderedMap<AtlasSprite>, sprites);
    Ref<Texture> texture;
    bool Holds(std::string_view sprite) const { return sprites.Find(sprite); }
    void MarkAsChanged() { ++version; }
    int version = 0;
};

// How triangles are coloured: a shader by name and its values. Renderers that share a material are drawn together.
class Material : public Asset { RECORD(Material, Asset)
    static Ref<Material> New(std::string_view shader);           // "Sprite", "Additive", "Model", "Grey", "Mask" …
    static Ref<Material> CopyOf(const Ref<Material>& other);

    std::string shader = "Sprite";
    int drawOrder = 0;
    bool Has(std::string_view property) const;
    float GetFloat(std::string_view property) const;
    void SetFloat(std::string_view property, float value);       // "_Alpha", "_flashValue", "_rimlightscale" …
    Color GetColor(std::string_view property) const;
    void SetColor(std::string_view property, const Color& value);            // "_Color", "_flashColor", "_rimlightcolor" …
    Ref<Texture> GetTexture(std::string_view property = "_MainTex") const;
    void SetTexture(std::string_view property, const Ref<Texture>& texture);
    void SetTextureOffset(std::string_view property, Vector2 offset);        // from the bottom
    void SetTextureScale(std::string_view property, Vector2 scale);
};

struct Vertex {
    Vector3 position;                                            // in the world
    Vector2 uv;                                                  // y down
    std::uint32_t color = 0xffffffff;                            // red in the lowest byte
};
std::uint32_t Pack(const Color& color);

// Takes the triangles of everything that one camera sees, in order, and draws neighbours of one material and texture at once.
class Canvas {
public:
    void Add(const Ref<Material>& material, const Ref<Texture>& texture, std::span<const Vertex> vertices, std::span<const std::uint16_t> triangles);
    void Quad(const Ref<Material>& material, const Ref<Texture>& texture, const Vertex (&corners)[4]);      // left bottom, left top, right top, right bottom
    void PushClip(const Matrix& place, const Rect& area);        // nothing outside it is drawn until PopClip
    void PopClip();
    class Camera* camera = nullptr;
};

struct Bounds { Vector3 least, most; bool any = false; void Add(const Vector3& point); void Add(const Bounds& other); };

// Anything that is drawn. Lower orders first, then what lies farther away, then what was enabled earlier.
class Renderer : public Component { RECORD(Renderer, Component)
    FIELD(int, drawOrder) = 0;
    virtual void Draw(Canvas& canvas) = 0;
    virtual Bounds WorldBounds() const { return {}; }            // none: always drawn
    std::vector<Ref<Material>> materials;                        // slots; writing through a renderer affects it alone
    const Ref<Material>& OwnMaterial(int slot = 0);
protected:
    void OnEnable() override;
    void OnDisable() override;
};

ENUM(ClearMode, Nothing = 0, Depth, Color)

// Draws the objects of its layers. Lower orders first.
class Camera : public Component { RECORD(Camera, Component)
    FIELD(unsigned, layers) = allLayers & ~Mask(Layer::Ghost);
    FIELD(int, order) = 0;
    FIELD(bool, orthographic) = true;
    FIELD(float, size) = 360;                                    // half the height it shows, in world units
    FIELD(float, fieldOfView) = 60;                              // degrees, when not orthographic
    FIELD(ClearMode, clear) = ClearMode::Nothing;
    FIELD(Color, background);
    FIELD(Rect, viewport) = Rect{0, 0, 1, 1};

    static Ref<Camera> Main();                                   // the enabled camera tagged "MainCamera"
    static Ref<Camera> For(Layer layer);                         // the enabled camera that draws this layer, topmost first
    static const std::vector<Ref<Camera>>& Enabled();            // in drawing order
    Vector3 WorldToViewport(const Vector3& point) const;         // 0 to 1, z is the distance in front of the camera
    Vector3 ViewportToWorld(const Vector3& point) const;
    Vector3 ScreenToWorld(Vector2 pixel, float distance = 0) const;
    Bounds View(float distance = 0) const;                       // the corners of what it shows
    bool Sees(const Bounds& bounds) const;
protected:
    void OnEnable() override;
    void OnDisable() override;
};

// The window or, without a screen, a picture of its size.
class Screen {
public:
    static void Open(int width, int height, bool offscreen, const char* title);
    static int Width();
    static int Height();
    static constexpr float interfaceHeight = 720;
    static float InterfaceWidth() { return interfaceHeight * float(Width()) / float(Height()); }
    static void Save(const std::string& pngFile);                // what was drawn last
    static void Resize(int width, int height);
};

}
