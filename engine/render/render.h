#pragma once
#include "engine/render/material.h"
#include <cfloat>
#include <climits>
#include <span>

namespace engine {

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
    // The corners are left bottom, left top, right top, right bottom.
    void Quad(const Ref<Material>& material, const Ref<Texture>& texture, const Vertex (&corners)[4]);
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
    struct Cover {  // on the screen
        float least[2] = {FLT_MAX, FLT_MAX}, most[2] = {-FLT_MAX, -FLT_MAX};
        std::uint32_t colors = 0xffffffff;  // the bits that all corners have
        void Add(const Vertex& corner);
        void Add(const Cover& other);
        bool Touches(const Cover& other) const;
    };
    struct Batch {
        Step step;
        const Material* material;
        Texture* texture;
        Ref<Material> keepMaterial;
        Ref<Texture> keepTexture;
        int clip;
        std::vector<std::uint32_t> triangles;
        Cover cover;
    };
    Batch& Fitting(const Ref<Material>& material, const Ref<Texture>& texture, std::span<const Vertex> corners);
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

extern template const Type* TypeOf<Renderer>();

}
