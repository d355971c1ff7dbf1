/*
 * Gathers textured triangles into batches and draws them with OpenGL ES. Begin notes the camera
 * and empties the lists; Add and Quads append corners and let Fitting choose a batch, which also
 * tells Changes what will be seen where. Clips and fades are recorded as indices and batches among
 * the rest, so that End can upload everything at once and replay it in order. End draws only
 * within the areas set by DrawOnlyIn. The view matrix, the GL buffers and the fade picture are
 * shared by all canvases.
 */
#include "engine/render/drawing.h"
#include "engine/render/screen.h"
#include "engine/render/shaders.h"
#include <array>
#include <bit>
#include <optional>

namespace engine {

namespace {

GLuint vertexArray = 0, buffers[2];
Ref<Material> plainMaterial;
Ref<Texture> white;
float viewMatrix[16];  // of the camera that looks through a canvas just now
// At first the whole screen is due. An empty list makes End draw nothing, though it still lets go
// of the materials and textures it held.
std::vector<PixelArea> areas{everywhere};
GLuint fadePicture = 0, fadeTexture = 0;  // as large as the screen
int fadeWidth = 0, fadeHeight = 0;

void Prepare() {
    // The array's name tells whether the setup is done; ForgetCanvas sets it to zero, so that the
    // next End does it again.
    if (vertexArray) return;
    glGenVertexArrays(1, &vertexArray);
    glBindVertexArray(vertexArray);
    glGenBuffers(2, buffers);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    // The vertex array remembers this binding, so Upload needs to bind only the array itself to
    // reach the index buffer.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex),
                          reinterpret_cast<void*>(offsetof(Vertex, position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), reinterpret_cast<void*>(offsetof(Vertex, uv)));
    // Normalised: a byte of 255 reaches the shader as 1.
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex),
                          reinterpret_cast<void*>(offsetof(Vertex, color)));
    for (int parts :
         {0, int(Plain), Plain | Whole, int(Grey), int(Flash), int(Rim), int(Glow), int(Hole), int(RingOnly),
          OfModel | Plain, int(OfModel), OfModel | Flash, OfModel | Rim, OfModel | Flash | Rim})
        ProgramFor(parts);  // no pause at the first hit
}

// Leaves the fade picture bound, so that what End draws next lands there. Its storage is made anew
// only when the screen has another size.
void PrepareFade() {
    if (!fadePicture) {
        glGenFramebuffers(1, &fadePicture);
        glGenTextures(1, &fadeTexture);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, fadePicture);
    if (fadeWidth == Screen::Width() && fadeHeight == Screen::Height()) return;
    fadeWidth = Screen::Width();
    fadeHeight = Screen::Height();
    glBindTexture(GL_TEXTURE_2D, fadeTexture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, fadeWidth, fadeHeight, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    for (GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, fadeTexture, 0);
}

}

// The areas hold for every End until the next call.
void DrawOnlyIn(std::vector<PixelArea> places) { areas = std::move(places); }

void ForgetCanvas() {
    // The names are dropped without being deleted. Prepare and PrepareFade make new objects when
    // they find zeros here.
    vertexArray = fadePicture = fadeTexture = 0;
    fadeWidth = fadeHeight = 0;
    ForgetPrograms();
    plainMaterial = nullptr;
    white = nullptr;
}

// Fills the matrix column by column, as GL takes it. A point gets its distance from the eye along
// right and up, divided by half of what is shown: with a half height of 360, a point 180 above the
// eye lands at 0.5. The fourth component is the depth for a perspective camera, by which GL
// divides, and 1 for an orthographic one.
static void SetView(const Matrix& eye, float halfWidth, float halfHeight, bool deep) {
    auto column = [&](int i, float x, float y, float w) {
        float* to = viewMatrix + i * 4;
        to[0] = x / halfWidth;
        to[1] = y / halfHeight;
        // Every point gets the same z, so the order of drawing alone decides what covers what.
        to[2] = 0;
        to[3] = w;
    };
    const Vector3 &r = eye.right, &u = eye.up, &f = eye.forward;
    column(0, r.x, u.x, deep ? f.x : 0);
    column(1, r.y, u.y, deep ? f.y : 0);
    column(2, r.z, u.z, deep ? f.z : 0);
    column(3, -Dot(r, eye.origin), -Dot(u, eye.origin), deep ? -Dot(f, eye.origin) : 1);
}

namespace {

// A material's properties as its shader takes them.
struct Paint {
    int parts = 0;
    Color color, flash, rim, hole{0, 0, 0, 0};
    float values[4]{};
};

Paint PaintOf(const Material& m, bool fading) {
    Paint p;
    p.color = m.GetColor("_Color");
    // Within a fade the material's own alpha is left out: the group is drawn at full strength, and
    // the quad from EndFade brings the alpha for all of it.
    p.color.a = fading ? 1 : p.color.a * m.GetFloat("_Alpha");
    p.flash = m.GetColor("_flashColor");
    p.flash.a = std::clamp(m.GetFloat("_flashValue"), 0.0f, 2.0f);
    p.rim = m.GetColor("_rimlightcolor");
    p.rim.a = m.GetFloat("_rimlightscale");
    p.parts = (p.flash.a > 0 ? Flash : 0) | (p.rim.a > 0 ? Rim : 0);
    if (m.shader == "Grey") {
        p.parts |= Grey;
        p.values[0] = m.GetFloat("_Grey");
    } else if (m.shader == "Additive") {
        p.parts |= Glow;
        p.values[1] = m.GetFloat("_Glow");
    } else if (m.shader == "Screen") p.parts |= OnScreen;
    else if (m.shader == "Mask") {
        p.parts |= Hole;
        Color center = m.GetColor("_HoleCenter"), size = m.GetColor("_HoleSize");
        p.hole = {center.r, center.g, size.r, size.g};
        // The rounding can't exceed either size of the hole: 50 with sizes 40 and 20 becomes 20.
        p.values[2] = std::min({m.GetFloat("_HoleRound"), size.r, size.g});
        p.values[3] = std::max(m.GetFloat("_HoleSoft"), 0.01f);
    } else if (m.shader == "Ring") {
        // Replaces the parts instead of adding to them, since a ring uses the fields of flash and
        // rim for its outer and inner colours.
        p.parts = RingOnly;
        p.flash = m.GetColor("_Outer");
        p.rim = m.GetColor("_Inner");
        p.values[0] = m.GetFloat("_Breadth");
    }
    return p;
}

// Adds all of a plain value to a sum.
template <class T>
std::uint64_t Mixed(std::uint64_t sum, const T& value) {
    // Compiles only for types whose size is a multiple of four bytes, as bit_cast demands equal
    // sizes.
    for (auto word : std::bit_cast<std::array<std::uint32_t, sizeof(T) / 4>>(value)) sum = Changes::Mix(sum, word);
    return sum;
}

// Does on the CPU what the matrix and the viewport do in GL, so viewMatrix must already be that of
// the right camera. With the whole screen as viewport and a width of 1280, a point at 0.5 lands on
// pixel (0.5 + 1) / 2 * 1280 = 960.
Vector2 PixelOf(const Vector3& p, const Rect& viewport) {
    const auto* m = viewMatrix;
    const float depth = m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15];
    const Vector2 at{(m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12]) / depth,
                     (m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13]) / depth};
    return {(viewport.x + (at.x + 1) / 2 * viewport.width) * float(Screen::Width()),
            (viewport.y + (at.y + 1) / 2 * viewport.height) * float(Screen::Height())};
}

// What the corners of a shape cover, and a sum of how they look.
class Reach {
public:
    Reach(const Rect& viewport, std::uint64_t sum) : viewport(viewport), sum(sum) {}
    void Add(const Vertex& corner) {
        const Vector2 pixel = PixelOf(corner.position, viewport);
        least = {std::min(least.x, pixel.x), std::min(least.y, pixel.y)};
        most = {std::max(most.x, pixel.x), std::max(most.y, pixel.y)};
        sum = Mixed(Mixed(Mixed(sum, corner.color), corner.uv), pixel);
    }
    PixelArea Area() const {
        // The clamp keeps the conversion to int defined for corners far outside.
        const auto whole = [](float v) { return int(std::floor(std::clamp(v, -30000.0f, 30000.0f))); };
        const int x = whole(least.x), y = whole(least.y);
        // Counts each pixel that is touched: from 10.2 to 12.7 gives x = 10 and a width of 12 + 1
        // - 10 = 3. Without any corner the width is negative and the area counts as empty.
        return {x, y, whole(most.x) + 1 - x, whole(most.y) + 1 - y};
    }
    std::uint64_t Sum() const { return sum; }

private:
    // Only referred to, so the viewport must outlive this object.
    const Rect& viewport;
    std::uint64_t sum;
    Vector2 least{FLT_MAX, FLT_MAX}, most{-FLT_MAX, -FLT_MAX};
};

PixelArea AreaOf(const float (&least)[2], const float (&most)[2], const Rect& viewport) {
    Reach reach(viewport, 0);
    // All four corners are needed, as a camera rolled about its forward axis turns the rectangle
    // on the screen. A z of 0 will do because End asks only for flat views, where depth doesn't
    // move a pixel.
    for (float x : {least[0], most[0]})
        for (float y : {least[1], most[1]}) reach.Add({{x, y, 0}, {}});
    return reach.Area();
}

void TellChanges(const Material& m, const auto* main, Texture* texture, std::span<const Vertex> corners,
                 const Camera& camera, const PixelArea& clip) {
    // The same choice as in Use: the given texture, then the material's, then white. If they
    // differed, the sum would describe another picture than the one drawn.
    Texture& shown = texture ? *texture : main && main->texture ? *main->texture : *white;
    std::uint64_t sum = Mixed(LookOfPixels(shown.Id()), PaintOf(m, false));
    if (main) sum = Mixed(sum, std::array{main->offset, main->scale});
    Reach reach(camera.viewport, sum);
    for (auto& corner : corners) reach.Add(corner);
    // Only then do the projected corners tell what is covered. Otherwise the whole clip counts as
    // touched, which draws more than needed but misses nothing.
    const bool isBounded = camera.orthographic && m.shader != "Screen";
    Changes::Add((isBounded ? reach.Area() : everywhere).Within(clip), reach.Sum());
}

// How many pixels of a picture lie beside each other on one of the screen; 0 for a triangle without area.
float Density(const Vertex& a, const Vertex& b, const Vertex& c, Vector2 size, const Rect& viewport) {
    const auto shown = [&](const Vertex& to) {
        return Vector2{(to.uv.x - a.uv.x) * size.x, (to.uv.y - a.uv.y) * size.y};
    };
    const Vector2 corner = PixelOf(a.position, viewport), first = PixelOf(b.position, viewport) - corner,
                  second = PixelOf(c.position, viewport) - corner;
    // Solves for how far the picture moves per screen pixel, not yet divided by the area. A
    // triangle with legs of 100 pixels that shows 200 picture pixels along each gives lengths of
    // 20000 and an area of 10000, so a density of 2.
    const Vector2 across = shown(b) * second.y - shown(c) * first.y, up = shown(c) * first.x - shown(b) * second.x;
    const float area = std::abs(first.x * second.y - first.y * second.x);
    return area > 0 ? std::max(across.Length(), up.Length()) / area : 0;
}

// Which copy of a picture of that size all triangles show. To look for it in each pixel costs as much as all the rest
// of that pixel.
int CopyShownBy(std::span<const std::uint32_t> triangles, const std::vector<Vertex>& vertices, Vector2 size,
                float crisp, const Rect& viewport) {
    std::optional<int> common;
    for (std::size_t i = 0; i < triangles.size(); i += 3) {
        const float density =
            Density(vertices[triangles[i]], vertices[triangles[i + 1]], vertices[triangles[i + 2]], size, viewport);
        // A triangle without area shows nothing and has no say.
        if (density == 0) continue;
        // Rounds to the nearest halving: with a crisp of 0, a density of 3 has a logarithm of
        // about 1.58 and gives 2. Enlarged pictures stay at copy 0.
        const int halvings = int(std::min(16.0f, std::max(0.0f, std::ceil(std::log2(density) - crisp - 0.5f))));
        // One triangle that needs another copy is enough to leave the choice to each pixel.
        if (common.value_or(halvings) != halvings) return eachPixelsOwn;
        common = halvings;
    }
    return common.value_or(0);
}

PixelArea AreaOf(const auto& clips, int clip) {
    // An index of -1 means that no clip is set.
    if (clip < 0) return everywhere;
    auto& a = clips[std::size_t(clip)];
    return {a.x, a.y, a.width, a.height};
}

}

void Canvas::Begin(const Camera& seenBy) {
    // Only the address is kept, so the camera must live until End.
    camera = &seenBy;
    vertices.clear();
    // The batches themselves stay, so that their triangle lists keep their memory for the next
    // picture.
    used = 0;
    clips.clear();
    clipStack.clear();
    clip = -1;
    if (!plainMaterial) {
        plainMaterial = Material::New("Sprite");
        white = Texture::FromPixels(1, 1, "\xff\xff\xff\xff");
    }
    auto& place = seenBy.gameObject->World();
    // Looking straight along z, an object's depth doesn't change where it appears, so x and y
    // alone tell whether two shapes overlap.
    flat = seenBy.orthographic && place.forward.x == 0 && place.forward.y == 0;
    auto eye = seenBy.Look();
    // Needed this early because TellChanges projects corners while they are being added.
    SetView({eye.right, eye.up, eye.forward, eye.origin}, eye.halfWidth, eye.halfHeight, !seenBy.orthographic);
}

// Sets only the step, the clip and the triangles. A reused batch keeps its other fields from last
// time, so Fitting fills them for drawing and End for closing a fade. The reference holds only
// until the next call, which may move the batches.
Canvas::Batch& Canvas::NewBatch(Step step) {
    if (used == batches.size()) batches.emplace_back();
    auto& b = batches[used++];
    b.step = step;
    b.clip = clip;
    b.triangles.clear();
    return b;
}

void Canvas::Cover::Add(const Vertex& corner) {
    Add(Cover{{corner.position.x, corner.position.y}, {corner.position.x, corner.position.y}, corner.color});
}
void Canvas::Cover::Add(const Cover& other) {
    for (int i : {0, 1}) {
        least[i] = std::min(least[i], other.least[i]);
        most[i] = std::max(most[i], other.most[i]);
    }
    // Stays 0xffffffff only if every corner is opaque white, which Use checks before it takes the
    // plain shader.
    colors &= other.colors;
}
bool Canvas::Cover::Touches(const Cover& other) const {
    // Strict, so shapes that merely share an edge don't count as touching and neighbours can still
    // be reordered.
    return least[0] < other.most[0] && most[0] > other.least[0] && least[1] < other.most[1] && most[1] > other.least[1];
}

// Triangles may join an earlier batch when nothing that was drawn since lies below them: texts and pictures of a screen
// alternate.
Canvas::Batch& Canvas::Fitting(const Ref<Material>& m, const Ref<Texture>& texture, std::span<const Vertex> corners) {
    const Ref<Material>& material = m ? m : plainMaterial;
    Texture* picture = texture ? texture.Raw() : nullptr;
    Cover cover;
    for (auto& corner : corners) cover.Add(corner);
    // Its corners don't tell what it covers, so it counts as touching everything and later
    // triangles can't slip below it.
    if (material->shader == "Screen") cover.Add(Cover{{-FLT_MAX, -FLT_MAX}, {FLT_MAX, FLT_MAX}});
    TellChanges(*material, material->Find("_MainTex"), picture, corners, *camera, AreaOf(clips, clip));
    // Walks back from the newest batch. Picture, text, picture: the second picture joins the first
    // if it doesn't touch the text; if it does, it would end up below the text and gets a batch of
    // its own. The limit of 12 bounds the cost of each call.
    for (std::size_t back = 0; back < std::min<std::size_t>(used, 12); ++back) {
        auto& b = batches[used - 1 - back];
        // Nothing may cross the start or end of a fade, or it would change sides between the group
        // and the screen.
        if (b.step != Draw) break;
        if (b.material == material.Raw() && b.texture == picture && b.clip == clip) {
            b.cover.Add(cover);
            return b;
        }
        // Without a flat view overlap can't be judged, so only the newest batch can be joined.
        if (!flat || cover.Touches(b.cover)) break;
    }
    auto& b = NewBatch(Draw);
    b.material = material.Raw();
    // Keeps the material and texture alive until End has drawn them; comparing and drawing use the
    // raw pointers.
    b.keepMaterial = material;
    b.texture = picture;
    b.keepTexture = texture;
    b.cover = cover;
    return b;
}

void Canvas::Add(const Ref<Material>& material, const Ref<Texture>& texture, std::span<const Vertex> corners,
                 std::span<const std::uint16_t> triangles) {
    // Returns before Fitting, so that no empty batch arises and no change is told. Otherwise the
    // indices must come in threes, as CopyShownBy reads them.
    if (triangles.empty()) return;
    auto& to = Fitting(material, texture, corners).triangles;
    auto first = std::uint32_t(vertices.size());
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    std::size_t place = to.size();
    to.resize(place + triangles.size());
    // The given indices count from the shape's own first corner; here they come to count from the
    // start of all vertices.
    for (auto corner : triangles) to[place++] = first + corner;
}

void Canvas::Quads(const Ref<Material>& material, const Ref<Texture>& texture, std::span<const Vertex> corners) {
    if (corners.empty()) return;
    auto& to = Fitting(material, texture, corners).triangles;
    auto first = std::uint32_t(vertices.size());
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    std::size_t place = to.size();
    // Six indices for every four corners: 8 corners give 12. The corners of each quad must follow
    // one another round its edge, as both triangles share the diagonal from the first to the
    // third.
    to.resize(place + corners.size() / 4 * 6);
    for (; place < to.size(); first += 4, place += 6) {
        auto* t = &to[place];
        t[0] = first;
        t[1] = first + 1;
        t[2] = first + 2;
        t[3] = first;
        t[4] = first + 2;
        t[5] = first + 3;
    }
}
void Canvas::Quad(const Ref<Material>& material, const Ref<Texture>& texture, const Vertex (&corners)[4]) {
    Quads(material, texture, corners);
}

void Canvas::PushClip(const Matrix& place, const Rect& area) {
    float left = FLT_MAX, bottom = FLT_MAX, right = -FLT_MAX, top = -FLT_MAX;
    // The scissor test knows only upright rectangles, so a turned area is clipped to the box
    // around its four corners.
    for (float x : {area.x, area.Right()})
        for (float y : {area.y, area.Top()}) {
            Vector3 pixel = camera->WorldToScreen(place.Point({x, y, 0}));
            left = std::min(left, pixel.x);
            right = std::max(right, pixel.x);
            bottom = std::min(bottom, pixel.y);
            top = std::max(top, pixel.y);
        }
    Clip(left, bottom, right, top);
}

void Canvas::Clip(float left, float bottom, float right, float top) {
    auto whole = [](float v) { return int(std::lround(std::clamp(v, -30000.0f, 30000.0f))); };
    Area a{whole(left), whole(bottom), whole(right) - whole(left), whole(top) - whole(bottom)};
    // A clip can only narrow the one around it. With 0 to 100 outside and 50 to 150 asked for, 50
    // to 100 remains; without any overlap the size becomes 0, not negative.
    Area outer = clip >= 0 ? clips[std::size_t(clip)] : Area{0, 0, Screen::Width(), Screen::Height()};
    int x = std::max(a.x, outer.x), y = std::max(a.y, outer.y);
    a = {x, y, std::max(std::min(a.x + a.width, outer.x + outer.width) - x, 0),
         std::max(std::min(a.y + a.height, outer.y + outer.height) - y, 0)};
    clipStack.push_back(clip);
    // Equal areas share one index, so that Fitting can join batches by comparing indices, even if
    // the clip was popped and pushed again in between.
    auto same = std::find(clips.begin(), clips.end(), a);
    clip = int(same - clips.begin());
    if (same == clips.end()) clips.push_back(a);
}
void Canvas::PopClip() {
    // Each call needs a clip pushed before it, as the stack must not be empty.
    clip = clipStack.back();
    clipStack.pop_back();
}

// Pushes a clip that EndFade reads and pops, so clips pushed in between must be popped before it.
// There is one alpha and one flag for fading, so one fade has to end before the next begins.
void Canvas::BeginFade(const Bounds& area, float alpha) {
    Bounds pixels;
    for (int i = 0; i < 8; ++i)
        pixels.Add(camera->WorldToScreen({i & 1 ? area.most.x : area.least.x, i & 2 ? area.most.y : area.least.y,
                                          i & 4 ? area.most.z : area.least.z}));
    // Rounded outwards, so that pixels covered only in part belong to the fade too.
    Clip(std::floor(pixels.least.x), std::floor(pixels.least.y), std::ceil(pixels.most.x), std::ceil(pixels.most.y));
    NewBatch(OpenFade);
    fade = alpha;
    static std::uint64_t rings = 0;  // each is drawn anew, as it depends on what lies beside it
    Changes::Add(AreaOf(clips, clip), alpha == ringOnly ? ++rings : std::bit_cast<std::uint32_t>(alpha));
}

void Canvas::EndFade() {
    auto& a = clips[std::size_t(clip)];
    auto first = std::uint32_t(vertices.size());
    float width = float(Screen::Width()), height = float(Screen::Height());
    // Bit 1 stands for right and bit 0 for top, so this goes round from the left bottom over left
    // top and right top to right bottom. The picture's coordinates are shares of the screen
    // because the fade picture is as large as it.
    for (int i : {0, 1, 3, 2}) {
        Vector2 pixel{float(a.x + (i & 2 ? a.width : 0)), float(a.y + (i & 1 ? a.height : 0))};
        vertices.push_back(
            {camera->ScreenToWorld(pixel, 1), {pixel.x / width, pixel.y / height}, Pack({1, 1, 1, fade})});
    }
    NewBatch(CloseFade).triangles = {first, first + 1, first + 2, first, first + 2, first + 3};
    // Mixing in even a 0 alters the sum, so a shape that moves from inside the fade to after it is
    // noticed.
    Changes::Add(AreaOf(clips, clip), 0);
    PopClip();
}

static void SetViewport(const Rect& part) {
    float width = float(Screen::Width()), height = float(Screen::Height());
    glViewport(int(part.x * width), int(part.y * height), int(part.width * width), int(part.height * height));
}

// The triangles of all batches lie one after another.
static void Upload(const std::vector<Vertex>& vertices, const auto& batches) {
    std::size_t corners = 0, first = 0;
    for (auto& b : batches) corners += b.triangles.size();
    glBindVertexArray(vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Vertex)), vertices.data(), GL_STREAM_DRAW);
    // Reserves room for all indices, then each batch fills its stretch. End steps through the
    // batches in the same order to find them again.
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(corners * 4), nullptr, GL_STREAM_DRAW);
    for (auto& b : batches) {
        glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, GLintptr(first * 4), GLsizeiptr(b.triangles.size() * 4),
                        b.triangles.data());
        first += b.triangles.size();
    }
}

// Draws within each part of the clip that is due.
static void InEachArea(const PixelArea& clip, auto&& draw) {
    for (auto& area : areas) {
        const PixelArea part = area.Within(clip);
        // Since each area is drawn separately, they must not overlap: a translucent shape would be
        // blended twice there.
        if (part.IsEmpty()) continue;
        glScissor(part.x, part.y, part.width, part.height);
        draw();
    }
}

// Whether they begin with an upright rectangle, as those of sheets and widgets do.
static bool AreUpright(std::span<const std::uint32_t> triangles, const std::vector<Vertex>& vertices) {
    // The batch that opens a fade has no triangles, so it ends the run of rectangles.
    if (triangles.empty()) return false;
    const Vector3 &low = vertices[triangles[0]].position, &high = vertices[triangles[1]].position,
                  &beside = vertices[triangles[2]].position;
    return low.x == high.x && high.y == beside.y;
}

void Canvas::End() {
    if (!used || !Screen::IsOpen()) return;
    Prepare();
    auto eye = camera->Look();
    // Set again, because another canvas may have begun since and put its own camera into the
    // shared matrix.
    SetView({eye.right, eye.up, eye.forward, eye.origin}, eye.halfWidth, eye.halfHeight, !camera->orthographic);
    SetViewport(camera->viewport);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glFrontFace(GL_CW);
    std::span filled(batches.data(), used);
    if (!areas.empty()) Upload(vertices, filled);
    glEnable(GL_SCISSOR_TEST);
    std::size_t first = 0;
    GLint screen = 0;
    // Remembered because a fade binds its own picture, and its end must return to whatever was
    // bound here.
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &screen);
    // A software rasteriser fills upright rectangles with whole pictures at a third of the cost, but only where nothing
    // else comes between two flushes.
    const Batch* others = nullptr;
    if (!areas.empty()) {
        glFlush();
        // If all batches are upright this points past the last one, and the second flush never
        // comes.
        others = std::to_address(
            std::ranges::find_if_not(filled, [&](auto& b) { return AreUpright(b.triangles, vertices); }));
    }
    for (auto& b : filled) {
        if (&b == others) glFlush();
        if (b.step == OpenFade) {
            fading = true;
            PrepareFade();
            glClearColor(0, 0, 0, 0);
            // Clearing heeds the scissor test, so only the due parts of the clip are emptied.
            InEachArea(AreaOf(clips, b.clip), [] { glClear(GL_COLOR_BUFFER_BIT); });
            continue;
        }
        if (b.step == CloseFade) {
            fading = false;
            glBindFramebuffer(GL_FRAMEBUFFER, GLuint(screen));
            b.material = plainMaterial.Raw();
            b.texture = nullptr;
            // Keeps Use from taking the quad for a plain one, which could switch off the blending
            // and lose the alpha in its corners.
            b.cover.colors = 0;
        }
        // Narrowed to what the batch covers, so that due areas it doesn't reach cost no draw call.
        PixelArea place = AreaOf(clips, b.clip);
        if (flat && b.step == Draw && b.material->shader != "Screen")
            place = place.Within(AreaOf(b.cover.least, b.cover.most, camera->viewport));
        bool isReady = false;
        InEachArea(place, [&] {
            // The state is set once for all areas, and not at all if none is due.
            if (!std::exchange(isReady, true)) Use(b);
            // Use has bound the white picture, so the fade's own must replace it afterwards.
            if (b.step == CloseFade) glBindTexture(GL_TEXTURE_2D, fadeTexture);
            glDrawElements(GL_TRIANGLES, GLsizei(b.triangles.size()), GL_UNSIGNED_INT,
                           reinterpret_cast<void*>(first * 4));
            ++drawCalls;
        });
        // Counts on even when nothing was drawn, to stay in step with the offsets of Upload.
        first += b.triangles.size();
        b.keepMaterial = nullptr;
        b.keepTexture = nullptr;
    }
    glDisable(GL_SCISSOR_TEST);
}

namespace {

void Switch(GLenum what, bool on) {
    if (on) glEnable(what);
    else glDisable(what);
}

void Pass(GLint place, const Color& c) { glUniform4f(place, c.r, c.g, c.b, c.a); }

}

static void PassPaint(const ShaderProgram& p, int parts, const Paint& paint, const Texture& texture,
                      const Rect& viewport) {
    Pass(p.mainColor, paint.color);
    if (parts & (Flash | RingOnly)) Pass(p.flash, paint.flash);
    if (parts & (Rim | RingOnly)) Pass(p.rim, paint.rim);
    // Three pixels of the picture as a share of its size: 0.01 for a width of 300.
    if (parts & Rim) glUniform2f(p.texel, 3.0f / float(texture.width), 3.0f / float(texture.height));
    if (parts & RingOnly) {
        // Halved because the view spans 2, from -1 to 1, while picture coordinates span 1. A
        // breadth of 20 with a half width of 640 gives 10 / 640, the same as 20 of 1280 units.
        const float breadth = paint.values[0] / 2;
        glUniform2f(p.texel, breadth * viewMatrix[0] * viewport.width, breadth * viewMatrix[5] * viewport.height);
    }
    if (parts & Hole) Pass(p.hole, paint.hole);
    if (parts & (Grey | Glow | Hole)) glUniform4fv(p.values, 1, paint.values);
}

void Canvas::Use(const Batch& b) {
    auto& m = *b.material;
    const Paint paint = PaintOf(m, fading);
    // Nothing would tint the picture: no effect, all corners opaque white, and the material's
    // colour the default.
    const bool plain = !paint.parts && b.cover.colors == 0xffffffff && paint.color == Color{};
    auto* main = m.Find("_MainTex");
    Texture* texture = b.texture ? b.texture : main && main->texture ? main->texture.Raw() : white.Raw();
    // An offset or scale can lead beyond the picture's edge, where it has to start over.
    if (main && !(main->offset == Vector2{} && main->scale == Vector2{1, 1})) texture->SetRepeat(true, true);
    int parts = (plain ? int(Plain) : paint.parts) | (m.shader == "Model" ? OfModel : 0);
    // A ring is made from what was drawn into the fade picture, not from a texture of its own.
    glBindTexture(GL_TEXTURE_2D, parts & RingOnly ? fadeTexture : texture->Id());
    int copy = 0;
    if (HasCopies(*texture)) {
        const Vector2 scale = main ? main->scale : Vector2{1, 1};
        // A scale of 2 shows the picture twice over the same stretch, so twice as many of its
        // pixels fall on one of the screen.
        const Vector2 size{float(texture->width) * scale.x, float(texture->height) * scale.y};
        const float crisp = m.shader == "Model" ? crispModel : crispPicture;
        const bool isInWorld = m.shader != "Screen";
        copy = isInWorld ? CopyShownBy(b.triangles, vertices, size, crisp, camera->viewport) : eachPixelsOwn;
        UseCopy(copy);
    }
    if (parts == Plain && copy == 0) parts |= Whole;
    auto& p = ProgramFor(parts);
    glUseProgram(p.id);
    // Without blending the pixels are simply replaced, which is right only if neither the picture
    // nor a tint lets anything through.
    Switch(GL_BLEND, !(plain && (texture->Opaque() || m.shader == "Solid")));
    Switch(GL_CULL_FACE, m.cullBack);

    glUniformMatrix4fv(p.view, 1, GL_FALSE, viewMatrix);
    if (main) glUniform4f(p.picturePlace, main->scale.x, main->scale.y, main->offset.x, main->offset.y);
    else glUniform4f(p.picturePlace, 1, 1, 0, 0);
    PassPaint(p, parts, paint, *texture, camera->viewport);
}

}
