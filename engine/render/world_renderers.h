#pragma once
#include "engine/render/render.h"

namespace engine {

// A picture in the world.
class SpriteRenderer : public Renderer {
    RECORD(SpriteRenderer, Renderer)
    FIELD(Ref<Atlas>, atlas);
    FIELD(std::string, sprite);
    FIELD(Ref<Texture>, texture);  // in place of an atlas
    FIELD(Color, color);
    FIELD(float, pixelsPerUnit) = 100;     // of the picture, for textures; an atlas counts its own units
    FIELD(Vector2, size);                  // 0: the picture's own
    FIELD(Vector2, pivot) = {0.5f, 0.5f};  // the point that lies at the object's place, from the left bottom corner
    FIELD(bool, flipX) = false;
    FIELD(bool, flipY) = false;

    Vector2 Size() const;
    void Draw(Canvas& canvas) override;
    Bounds WorldBounds() const override;

protected:
    struct Shown {
        Ref<Texture> texture;
        float left, top, right, bottom;
        Vector2 size;
    };
    Shown Find() const;
};

// What shines alike shares a material and is drawn together.
const Ref<Material>& GlowMaterial(float glow);

}
