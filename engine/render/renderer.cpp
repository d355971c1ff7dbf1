#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/render/camera_blur.h"
#include "engine/render/drawing.h"
#include "engine/render/screen.h"
#include <GLES3/gl3.h>

namespace engine {

void Bounds::Add(const Vector3& p) {
    least = {std::min(least.x, p.x), std::min(least.y, p.y), std::min(least.z, p.z)};
    most = {std::max(most.x, p.x), std::max(most.y, p.y), std::max(most.z, p.z)};
    any = true;
}

static std::vector<Renderer*> renderers;  // in the order in which they were enabled

// The copy of an object gets copies of the materials that belong to the original.
void Renderer::OnCreate() {
    for (std::size_t i = 0; i < materials.size(); ++i)
        if (materials[i] && materials[i]->owner) OwnMaterial(int(i));
}
void Renderer::OnEnable() { renderers.push_back(this); }
void Renderer::OnDisable() { std::erase(renderers, this); }
int Renderer::Order() const {
    return !materials.empty() && materials[0] && materials[0]->drawOrder ? materials[0]->drawOrder : drawOrder;
}

const Ref<Material>& Renderer::SharedMaterial(int slot) const {
    static const Ref<Material> none;
    return std::size_t(slot) < materials.size() ? materials[std::size_t(slot)] : none;
}
const Ref<Material>& Renderer::OwnMaterial(int slot) {
    auto i = std::size_t(slot);
    if (i >= materials.size()) materials.resize(i + 1);
    auto& material = materials[i];
    if (!material || material->owner != number) {
        material = material ? Material::CopyOf(material) : Material::New("Sprite");
        material->owner = number;
    }
    return material;
}
void Renderer::SetMaterial(const Ref<Material>& material, int slot) {
    auto i = std::size_t(slot);
    if (i >= materials.size()) materials.resize(i + 1);
    materials[i] = material;
}
bool Renderer::Seen() const {
    auto bounds = WorldBounds();
    for (auto& camera : Camera::Enabled())
        if (camera->Draws(gameObject->layer) && camera->Sees(bounds)) return true;
    return false;
}

// ---- What cameras draw of them

struct Once {
    int frame;
    Layer layer;
    std::function<void(Canvas&)> draw;
    Ref<Camera> onlyFor;
    bool forAll;
};
static std::vector<Once> once;

void Screen::DrawOnce(Layer layer, std::function<void(Canvas&)> draw, const Ref<Camera>& onlyFor) {
    std::erase_if(once, [](auto& o) { return o.frame != Time::Frame(); });
    once.push_back({Time::Frame(), layer, std::move(draw), onlyFor, !onlyFor});
}

static void Fill(const PixelArea& place, const Color& c) {
    glEnable(GL_SCISSOR_TEST);
    glScissor(place.x, place.y, place.width, place.height);
    glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
}

static PixelArea ViewportOf(const Camera& camera) {
    auto& part = camera.viewport;
    const float width = float(Screen::Width()), height = float(Screen::Height());
    return {int(part.x * width), int(part.y * height), int(part.width * width), int(part.height * height)};
}

struct Turn {
    int order;
    float distance;
    std::uint32_t turn;
    Renderer* renderer;
};
// What a camera sees, in the order in which it is drawn.
static const std::vector<Turn>& SeenBy(const Camera& camera) {
    static std::vector<Turn> seen;
    seen.clear();
    Vector3 forward = camera.gameObject->Forward(), origin = camera.gameObject->Position();
    for (auto* r : renderers) {
        if (!camera.Draws(r->gameObject->layer)) continue;
        if (auto bounds = r->WorldBounds(); bounds.any && !camera.Sees(bounds)) continue;
        seen.push_back({r->Order(), Dot(r->gameObject->World().origin - origin, forward), 0, r});
    }
    for (std::uint32_t i = 0; i < seen.size(); ++i) seen[i].turn = i;
    auto earlier = [](const Turn& a, const Turn& b) {
        return a.order != b.order         ? a.order < b.order
               : a.distance != b.distance ? a.distance > b.distance
                                          : a.turn < b.turn;
    };
    if (!std::is_sorted(seen.begin(), seen.end(), earlier)) std::sort(seen.begin(), seen.end(), earlier);
    return seen;
}

static void Gather(const Camera& camera, Canvas& canvas) {
    canvas.Begin(camera);
    for (auto& turn : SeenBy(camera)) Guard([&] { turn.renderer->Draw(canvas); });
    for (auto& o : once)
        if (o.frame == Time::Frame() && camera.Draws(o.layer) && (o.forAll || o.onlyFor.Raw() == &camera))
            Guard([&] { o.draw(canvas); });
}

static Ref<CameraBlur> BlurOf(const Camera& camera) {
    auto blur = camera.Get<CameraBlur>();
    return blur && blur->ActiveAndEnabled() ? blur : nullptr;
}

static void Show(const Camera& camera, Canvas& canvas, const std::vector<PixelArea>& areas) {
    if (camera.clear == ClearMode::Color)
        for (auto& area : areas) Fill(area.Within(ViewportOf(camera)), camera.background);
    canvas.End();
    if (auto blur = BlurOf(camera); blur && !areas.empty()) blur->ApplyToScreen();
}

// First all is gathered: a new letter would have to wait until what is being drawn with its page is done.
bool DrawCameras() {
    static std::vector<Canvas> canvases;
    const PixelArea screen{0, 0, Screen::Width(), Screen::Height()};
    const auto cameras = Camera::Enabled();
    canvases.resize(std::max(canvases.size(), cameras.size()));
    Changes::Begin(screen.width, screen.height);
    bool isBlurred = false;
    for (std::size_t i = 0; i < cameras.size(); ++i) {
        auto& camera = *cameras[i];
        if (camera.clear == ClearMode::Color) Changes::Add(ViewportOf(camera), Pack(camera.background));
        Gather(camera, canvases[i]);
        if (auto blur = BlurOf(camera)) {
            Changes::Add(screen, std::uint64_t(blur->size));
            isBlurred = true;
        }
    }
    auto areas = Changes::End();
    if (isBlurred && !areas.empty()) areas = {screen};  // what lies beside a change is blurred with it
    for (auto& area : areas) Fill(area, {0, 0, 0, 1});
    DrawOnlyIn(areas);
    for (std::size_t i = 0; i < cameras.size(); ++i) Show(*cameras[i], canvases[i], areas);
    DrawOnlyIn({everywhere});
    return !areas.empty();
}

template const Type* TypeOf<Renderer>();

}
