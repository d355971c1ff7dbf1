#pragma once
#include "engine/render/render.h"

namespace engine {

// A joint of a model. Effects and other objects may hang on its object; what is said here concerns only the surfaces
// bound to it.
class Bone : public Component {
    RECORD(Bone, Component)
    FIELD(Vector2, stretch) = {1, 1};
    FIELD(float, opacity) = 1;
    FIELD(int, order) = 0;  // lower ones are drawn first, over all surfaces of a model
};

// Textured shapes, each bound to one bone.
class Mesh : public Asset {
    RECORD(Mesh, Asset)
    struct Part {
        int bone;
        bool light;                 // shines on what lies behind
        int first, count;           // of its corners; they enclose a convex shape
        Vector2 right, up, origin;  // the bone at rest
    };
    std::vector<Part> parts;
    std::vector<Vector2> corners, uv;  // in the bone's space, in the picture
    std::vector<std::string> bones;
    Ref<Texture> page;
    Ref<Material> material;  // for renderers that have none of their own
    Bounds bounds;           // at rest

    // A mesh made by code. Each three of `triangles` name corners.
    static Ref<Mesh> New(std::string name, std::span<const Vector2> corners, std::span<const Vector2> uv,
                         std::span<const int> triangles);
    static Ref<Mesh> Quad(std::string name, float halfWidth, float halfHeight);
};

// Shows a mesh in its resting pose.
class MeshRenderer : public Renderer {
    RECORD(MeshRenderer, Renderer)
    FIELD(Ref<Mesh>, mesh);
    const Ref<Mesh>& OwnMesh();  // from now on changing it affects this renderer alone
    void Draw(Canvas& canvas) override;
    Bounds WorldBounds() const override;

private:
    Ref<Mesh> own;
};

// A mesh that follows the bones of a model: its "body", "head" or "weapon".
// Surfaces that lie side by side in the tree are drawn together, in the order of their bones.
class Surface : public Renderer {
    RECORD(Surface, Renderer)
    FIELD(Ref<Mesh>, mesh);
    FIELD(std::vector<Ref<GameObject>>, bones);  // as the mesh names them; parts of a missing one aren't drawn
    FIELD(Ref<GameObject>, rootBone);
    float haze = 0;         // that lies before it, from 0 to 1; a flash or an edge of light shines through
    Ref<Material> outline;  // round the whole model: a "Ring"
    void BindTo(const Ref<GameObject>& model);  // takes the bones of the same names there
    void Draw(Canvas& canvas) override;
    Bounds WorldBounds() const override;
    Bounds StillBounds() const;                     // without the room for a swung weapon
    Bounds Extent(const Matrix& space = {}) const;  // of what is seen in this pose

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    struct Shown;
    void Group(std::vector<const Surface*>& found) const;
    static void DrawAll(Canvas& canvas, const std::vector<Shown>& shown, bool isSolid);
    void DrawOutline(Canvas& canvas, const std::vector<const Surface*>& group, const std::vector<Shown>& shown,
                     float alpha) const;
    Bounds BoundsOfModel(float grown) const;
};

}
