/*
 * Turns mesh files into Mesh assets and draws them in two ways: at rest under one object, or posed
 * by the bones of a model. ReadMesh and Mesh::New lay out parts as runs of corners; both renderers
 * pass those parts to Shapes, which fans them into triangles and hands each run of equal material
 * and texture to the canvas. Sibling surfaces with the same layer and order form a group, and its
 * first one draws the parts of all. The lists that gather vertices are static, so one Shapes must
 * be gone before the next begins.
 */
#include "engine/render/model.h"
#include "engine/core/json.h"
#include "engine/render/drawing.h"
#include "engine/render/screen.h"

namespace engine {

namespace {

struct PartRow {
    RECORD(PartRow)
    FIELD(int, bone) = 0;
    FIELD(bool, light) = false;
    FIELD(std::vector<int>, rest);     // x, y and angle of the bone within the model
    FIELD(std::vector<int>, corners);  // x, y, and the place in the picture in texels
};
struct MeshFile {
    RECORD(MeshFile)
    FIELD(std::string, surface);
    // With 1000, a corner at 2500 lies 2.5 units out. The angle in `rest` is divided by 100
    // whatever stands here.
    FIELD(float, unit) = 1000;  // whole numbers to a unit of the world; angles count hundredths
    FIELD(std::string, page);
    FIELD(std::vector<std::string>, bones);
    FIELD(std::vector<PartRow>, parts);
};

Ref<Object> ReadMesh(const std::string& path, std::string&& text) {
    auto file = json::To<MeshFile>(text, path);
    auto mesh = Make<Mesh>();
    // The names move out of `file` here, so the check of each row's bone below has to ask the
    // mesh.
    mesh->bones = std::move(file.bones);
    mesh->page = Assets::Load<Texture>(file.page);
    // The page's width and height turn texels into texture coordinates below, so there is no
    // reading on without it.
    if (!mesh->page) Raise(ErrorKind::BadData, "its page " + file.page + " is missing");
    mesh->page->SetMipmaps(true, true);
    mesh->material = Material::New("Model");
    mesh->material->name = file.surface;
    mesh->material->SetTexture("_MainTex", mesh->page);
    float width = float(mesh->page->width), height = float(mesh->page->height);
    for (auto& row : file.parts) {
        // Corners come in fours of numbers, and a shape needs three corners, hence at least twelve
        // numbers.
        if (row.bone < 0 || row.bone >= int(mesh->bones.size()) || row.rest.size() != 3 || row.corners.size() % 4 ||
            row.corners.size() < 12)
            Raise(ErrorKind::BadData, "a part has no shape or no bone");
        // An angle of 9000 is 90 degrees: right becomes (0, 1) and up (-1, 0).
        float angle = float(row.rest[2]) / 100 * toRadians;
        Vector2 right{std::cos(angle), std::sin(angle)}, up{-right.y, right.x},
            origin{float(row.rest[0]) / file.unit, float(row.rest[1]) / file.unit};
        // Must come before the loop that adds the corners, as the count so far is the index of
        // this part's first one.
        mesh->parts.push_back(
            {row.bone, row.light, int(mesh->corners.size()), int(row.corners.size() / 4), right, up, origin});
        for (std::size_t i = 0; i < row.corners.size(); i += 4) {
            Vector2 corner{float(row.corners[i]) / file.unit, float(row.corners[i + 1]) / file.unit};
            mesh->corners.push_back(corner);
            mesh->uv.push_back({float(row.corners[i + 2]) / width, float(row.corners[i + 3]) / height});
            // Corners stay in the bone's space, but the bounds are the model's, so each corner
            // goes through the resting pose first.
            mesh->bounds.Add(Vector3(right * corner.x + up * corner.y + origin));
        }
    }
    return mesh;
}
Assets::Kind kind(".mesh.json", &TypeOf<Mesh>, &ReadMesh);
Registered<Bone, Mesh, MeshRenderer, Surface> registered;

// Gathers shapes of one material and hands them on together.
class Shapes {
public:
    explicit Shapes(Canvas& canvas) : canvas(canvas) {}
    // The last batch goes out here, so the canvas must outlive this object.
    ~Shapes() { Flush(); }

    // Starts a new batch only when material or texture differs from the part before. Parts keep
    // their order, so those that alternate between two materials make a batch each.
    void Add(const Mesh& mesh, const Mesh::Part& part, const Ref<Material>& look, const Vector3& right,
             const Vector3& up, const Vector3& origin, const Color& tint) {
        const Ref<Material>& with = part.light ? Light() : look;
        // A material with a texture of its own goes without the mesh's page; light parts and
        // materials without a texture take the page.
        const Ref<Texture> none, &page = !part.light && look && look->GetTexture() ? none : mesh.page;
        if (with.Raw() != material.Raw() || page.Raw() != texture.Raw()) {
            Flush();
            material = with;
            texture = page;
        }
        auto color = Pack(tint);
        // Indices count from the start of the batch, because Flush empties the vertices.
        auto first = std::uint16_t(vertices.size());
        for (int i = part.first; i < part.first + part.count; ++i) {
            Vector2 c = mesh.corners[std::size_t(i)];
            vertices.push_back({right * c.x + up * c.y + origin, mesh.uv[std::size_t(i)], color});
        }
        // A fan round the first corner, which fills the shape only because it is convex: four
        // corners give 0 1 2 and 0 2 3.
        for (int i = 2; i < part.count; ++i)
            triangles.insert(triangles.end(), {first, std::uint16_t(first + i - 1), std::uint16_t(first + i)});
    }

private:
    // Made at the first light part and then shared, so that light parts of different meshes can
    // fall into one batch if their page is the same.
    static const Ref<Material>& Light() {
        static Ref<Material> light = [] {
            auto m = Material::New("Additive");
            m->SetFloat("_Glow", 0.55f);
            return m;
        }();
        return light;
    }
    void Flush() {
        if (!triangles.empty()) canvas.Add(material, texture, vertices, triangles);
        vertices.clear();
        triangles.clear();
    }
    Canvas& canvas;
    Ref<Material> material;
    Ref<Texture> texture;
    // Shared by all Shapes to keep their memory between drawings; two alive at once would mix
    // their corners.
    static inline std::vector<Vertex> vertices;
    static inline std::vector<std::uint16_t> triangles;
};

// Grows the box by a share of its size on each side, then moves all four corners, since a turned
// box can reach furthest with any of them. With 0.6, a box 2 wide becomes 2 + 2 * 1.2 = 4.4 wide.
// Empty bounds stay empty.
Bounds Placed(const Bounds& bounds, const Matrix& place, float grown) {
    Bounds all;
    if (!bounds.any) return all;
    Vector3 more = bounds.Size() * grown, least = bounds.least - more, most = bounds.most + more;
    for (float x : {least.x, most.x})
        for (float y : {least.y, most.y}) all.Add(place.Point({x, y, 0}));
    return all;
}

}

// Makes each triangle a part of its own with copied corners, so six indices give two parts and six
// corners even where they share some. One or two indices left over at the end are ignored.
Ref<Mesh> Mesh::New(std::string name, std::span<const Vector2> corners, std::span<const Vector2> uv,
                    std::span<const int> triangles) {
    auto mesh = Make<Mesh>();
    mesh->name = std::move(name);
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
        mesh->parts.push_back({0, false, int(i), 3, {1, 0}, {0, 1}, {}});
        for (std::size_t k = i; k < i + 3; ++k) {
            // A negative index becomes a huge number here, so the one comparison below catches it
            // too.
            auto corner = std::size_t(triangles[k]);
            if (corner >= corners.size() || corner >= uv.size())
                Raise(ErrorKind::Index, "mesh " + mesh->name + " has no corner " + std::to_string(corner));
            mesh->corners.push_back(corners[corner]);
            mesh->uv.push_back(uv[corner]);
            mesh->bounds.Add(Vector3(corners[corner]));
        }
    }
    return mesh;
}
Ref<Mesh> Mesh::Quad(std::string name, float w, float h) {
    // The texture's v runs downwards: the lower corners get 1, the upper ones 0.
    const Vector2 corners[] = {{-w, -h}, {-w, h}, {w, h}, {w, -h}}, uv[] = {{0, 1}, {0, 0}, {1, 0}, {1, 1}};
    const int triangles[] = {0, 1, 2, 0, 2, 3};
    return New(std::move(name), corners, uv, triangles);
}

// Copies the mesh at the first call and returns that copy later. If another mesh has been set
// since, that one is copied anew. Page and material are still the same objects as the original's,
// so changes to them aren't private.
const Ref<Mesh>& MeshRenderer::OwnMesh() {
    if (mesh && (!own || own != mesh)) {
        own = Make<Mesh>();
        own->name = mesh->name;
        own->parts = mesh->parts;
        own->corners = mesh->corners;
        own->uv = mesh->uv;
        own->bones = mesh->bones;
        own->page = mesh->page;
        own->material = mesh->material;
        own->bounds = mesh->bounds;
        mesh = own;
    }
    return mesh;
}

void MeshRenderer::Draw(Canvas& canvas) {
    if (!mesh) return;
    auto& place = gameObject->World();
    // Hands over its last batch when Draw returns.
    Shapes shapes(canvas);
    for (auto& part : mesh->parts)
        shapes.Add(*mesh, part, SharedMaterial(), place.Direction(part.right), place.Direction(part.up),
                   place.Point(part.origin), {1, 1, 1});
}
Bounds MeshRenderer::WorldBounds() const { return mesh ? Placed(mesh->bounds, gameObject->World(), 0) : Bounds(); }

void Surface::OnCreate() {
    // Done before the base's OnCreate, so that it already finds the mesh's material in the list.
    if (materials.empty() && mesh) materials = {mesh->material};
    Renderer::OnCreate();
}

void Surface::OnEnable() {
    Renderer::OnEnable();
    if (auto model = gameObject->Parent()) model->SetFlat(true);
}

// Replaces the bones in place, so that the indices in the mesh's parts still fit. Empty entries
// stay empty.
void Surface::BindTo(const Ref<GameObject>& model) {
    if (rootBone) rootBone = model->FindDeep(rootBone->name);
    for (auto& bone : bones)
        if (bone) bone = model->FindDeep(bone->name);
}

// Collects in the order of the parent's children, which settles who draws. A surface that isn't
// active is left out of its own group; one without a parent is a group by itself.
void Surface::Group(std::vector<const Surface*>& found) const {
    found.clear();
    auto parent = gameObject->Parent();
    if (!parent) {
        found.push_back(this);
        return;
    }
    for (auto& child : parent->Children())
        if (auto surface = child->Get<Surface>();
            surface && surface->ActiveAndEnabled() && child->layer == gameObject->layer && surface->Order() == Order())
            found.push_back(surface.Raw());
}

// One part to be drawn, with plain pointers into the scene that serve only during one Draw.
struct Surface::Shown {
    int order;
    const Surface* surface;
    const Mesh::Part* part;
    const GameObject* bone;
    const Bone* look;
    Vector2 Stretch() const { return look ? look->stretch : Vector2{1, 1}; }
};

// Uses the bones as they stand now, not the resting pose kept in the parts. With isSolid, light
// parts and those of half-clear bones are left out, which is how the outline gets its body.
void Surface::DrawAll(Canvas& canvas, const std::vector<Shown>& shown, bool isSolid) {
    Shapes shapes(canvas);
    for (auto& s : shown) {
        const bool isSeenThrough = s.part->light || (s.look && s.look->opacity < 1);
        if (isSolid && isSeenThrough) continue;
        auto& place = s.bone->World();
        const float clear = 1 - s.surface->haze;
        // Stretching the axes gives the same as stretching the corners, as Extent does, and leaves
        // the bone's own matrix alone.
        shapes.Add(*s.surface->mesh, *s.part, s.surface->SharedMaterial(), place.right * s.Stretch().x,
                   place.up * s.Stretch().y, place.origin, {clear, clear, clear, s.look ? s.look->opacity : 1});
    }
}

void Surface::DrawOutline(Canvas& canvas, const std::vector<const Surface*>& group, const std::vector<Shown>& shown,
                          float alpha) const {
    Bounds body;
    for (auto* surface : group) {
        const Bounds extent = surface->Extent();
        if (!extent.any) continue;
        body.Add(extent.least);
        body.Add(extent.most);
    }
    if (!body.any) return;
    // A breadth of 10 gives a margin of 11 for the quad and 22 for the hidden drawing.
    const float breadth = outline->GetFloat("_Breadth") * 1.1f;
    const Vector3 more{breadth, breadth, 0};
    Bounds seen = body;  // the ring's outermost pixels look as far again
    seen.Add(body.least - more * 2);
    seen.Add(body.most + more * 2);
    {
        // The block ends this fade before the quad is drawn with the outline's material.
        Canvas::Fade hidden(canvas, seen, ringOnly);
        DrawAll(canvas, shown, true);
    }
    const Vector3 least = body.least - more, most = body.most + more;
    // The texture coordinates say where on the screen a corner lies, from 0 to 1, not where in a
    // picture: pixel 480 of 960 gives 0.5.
    const auto corner = [&](float x, float y) {
        const Vector3 place{x, y, least.z}, pixel = canvas.camera->WorldToScreen(place);
        return Vertex{
            place, {pixel.x / float(Screen::Width()), pixel.y / float(Screen::Height())}, Pack({1, 1, 1, alpha})};
    };
    canvas.Quad(outline, {},
                {corner(least.x, least.y), corner(least.x, most.y), corner(most.x, most.y), corner(most.x, least.y)});
}

void Surface::Draw(Canvas& canvas) {
    static std::vector<const Surface*> group;
    static std::vector<Shown> shown;
    Group(group);
    // Only the first of the group goes on, so its material, outline and alpha count for the whole
    // model.
    if (group.empty() || group[0] != this) return;
    shown.clear();
    for (auto* surface : group) {
        if (!surface->mesh) continue;
        for (auto& part : surface->mesh->parts) {
            if (std::size_t(part.bone) >= surface->bones.size() || !surface->bones[std::size_t(part.bone)]) continue;
            auto& bone = surface->bones[std::size_t(part.bone)];
            auto look = bone->Get<Bone>();
            if (look && (look->opacity <= 0 || look->stretch.x == 0 || look->stretch.y == 0)) continue;
            shown.push_back({look ? look->order : 0, surface, &part, bone.Raw(), look ? look.Raw() : nullptr});
        }
    }
    // Stable, so that parts of equal order stay as surfaces and meshes list them: orders 0, 2, 0
    // draw as first, third, second.
    std::stable_sort(shown.begin(), shown.end(), [](auto& a, auto& b) { return a.order < b.order; });
    auto& look = SharedMaterial();
    // An _Alpha of 0.5 and a colour with 0.8 give 0.4, which the fade takes for the model as a
    // whole; the parts' tints don't hold it.
    const float alpha = look ? look->GetFloat("_Alpha") * look->GetColor("_Color").a : 1;
    // Comes first, so that the model is drawn over its outline.
    if (outline) DrawOutline(canvas, group, shown, alpha);
    Canvas::Fade fade(canvas, WorldBounds(), alpha);
    DrawAll(canvas, shown, false);
}

// Wide enough for a swung weapon.
Bounds Surface::WorldBounds() const { return BoundsOfModel(0.6f); }
Bounds Surface::StillBounds() const { return BoundsOfModel(0); }

// Measures the corners as the bones hold them now and carries them into `space`. Only parts whose
// bone has a Bone component that isn't clear count, and light ones don't; with none of these the
// result is empty.
Bounds Surface::Extent(const Matrix& space) const {
    Bounds extent;
    if (!mesh) return extent;
    for (auto& part : mesh->parts) {
        const auto bone = std::size_t(part.bone) < bones.size() ? bones[std::size_t(part.bone)] : nullptr;
        const auto look = bone ? bone->Get<Bone>() : nullptr;
        if (!look || look->opacity <= 0 || part.light) continue;
        for (Vector2 corner : std::span(mesh->corners).subspan(std::size_t(part.first), std::size_t(part.count))) {
            const Vector3 stretched{corner.x * look->stretch.x, corner.y * look->stretch.y, 0};
            extent.Add(space.Point(bone->World().Point(stretched)));
        }
    }
    return extent;
}

// The same for all surfaces of a model, as one of them draws all.
Bounds Surface::BoundsOfModel(float grown) const {
    // A list apart from the one in Draw, which calls this through WorldBounds.
    static std::vector<const Surface*> group;
    Group(group);
    Bounds bounds;
    for (auto* surface : group)
        if (surface->mesh) bounds.Add(surface->mesh->bounds);
    auto parent = gameObject->Parent();
    // The meshes' bounds are those of the model at rest, so the parent's matrix places them, not
    // the surface's own.
    return Placed(bounds, (parent ? parent : gameObject)->World(), grown);
}

}
