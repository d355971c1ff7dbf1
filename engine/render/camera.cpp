#include "engine/render/screen.h"

namespace engine {

static std::vector<Ref<Camera>> cameras;
static Registered<Camera> registered;

const std::vector<Ref<Camera>>& Camera::Enabled() {
    auto earlier = [](auto& a, auto& b) { return a->order < b->order; };
    if (!std::is_sorted(cameras.begin(), cameras.end(), earlier))
        std::stable_sort(cameras.begin(), cameras.end(), earlier);
    return cameras;
}
void Camera::OnEnable() { cameras.push_back(Ref(this)); }
void Camera::OnDisable() { std::erase(cameras, Ref(this)); }

Ref<Camera> Camera::Main() {
    for (auto& c : Enabled())
        if (c->gameObject->tag == "MainCamera") return c;
    return {};
}
Ref<Camera> Camera::For(Layer layer) {
    auto& all = Enabled();
    for (auto c = all.rbegin(); c != all.rend(); ++c)
        if ((*c)->Draws(layer)) return *c;
    return {};
}

Camera::Eye Camera::Look() const {
    auto& place = gameObject->World();
    float half = orthographic ? size : std::tan(fieldOfView / 2 * toRadians);
    float aspect = float(Screen::Width()) * viewport.width / std::max(float(Screen::Height()) * viewport.height, 1.0f);
    if (orthographic && half * aspect < leastWidth) half = leastWidth / aspect;
    return {
        place.right.Normalized(), place.up.Normalized(), place.forward.Normalized(), place.origin, half * aspect, half};
}

Vector3 Camera::WorldToViewport(const Vector3& point) const {
    Eye eye = Look();
    Vector3 to = point - eye.origin;
    float distance = Dot(to, eye.forward), depth = orthographic ? 1 : distance == 0 ? 0.000001f : distance;
    return {0.5f + Dot(to, eye.right) / (eye.halfWidth * depth * 2),
            0.5f + Dot(to, eye.up) / (eye.halfHeight * depth * 2), distance};
}
Vector3 Camera::ViewportToWorld(const Vector3& point) const {
    Eye eye = Look();
    float depth = orthographic ? 1 : point.z;
    return eye.origin + eye.right * ((point.x - 0.5f) * 2 * eye.halfWidth * depth) +
           eye.up * ((point.y - 0.5f) * 2 * eye.halfHeight * depth) + eye.forward * point.z;
}
Vector3 Camera::WorldToScreen(const Vector3& point) const {
    Vector3 at = WorldToViewport(point);
    return {(viewport.x + at.x * viewport.width) * float(Screen::Width()),
            (viewport.y + at.y * viewport.height) * float(Screen::Height()), at.z};
}
Vector3 Camera::ScreenToWorld(Vector2 pixel, float distance) const {
    return ViewportToWorld({(pixel.x / float(Screen::Width()) - viewport.x) / viewport.width,
                            (pixel.y / float(Screen::Height()) - viewport.y) / viewport.height, distance});
}
Bounds Camera::View(float distance) const {
    Bounds view;
    for (float x : {0.0f, 1.0f})
        for (float y : {0.0f, 1.0f}) view.Add(ViewportToWorld({x, y, distance}));
    return view;
}
float Camera::PixelsPerUnit(const Vector3& point) const {
    Eye eye = Look();
    float depth = orthographic ? 1 : std::max(Dot(point - eye.origin, eye.forward), 0.0001f);
    return float(Screen::Height()) * viewport.height / (eye.halfHeight * depth * 2);
}

bool Camera::Sees(const Bounds& bounds) const {
    if (!bounds.any) return true;
    Eye eye = Look();
    int out[4]{}, behind = 0;
    for (int i = 0; i < 8; ++i) {
        Vector3 to = Vector3(i & 1 ? bounds.most.x : bounds.least.x, i & 2 ? bounds.most.y : bounds.least.y,
                             i & 4 ? bounds.most.z : bounds.least.z) -
                     eye.origin;
        float distance = Dot(to, eye.forward), depth = orthographic ? 1 : distance, x = Dot(to, eye.right),
              y = Dot(to, eye.up);
        behind += !orthographic && distance <= 0;
        out[0] += x < -eye.halfWidth * depth;
        out[1] += x > eye.halfWidth * depth;
        out[2] += y < -eye.halfHeight * depth;
        out[3] += y > eye.halfHeight * depth;
    }
    return behind < 8 && std::all_of(out, out + 4, [](int corners) { return corners < 8; });
}

template const Type* TypeOf<Camera>();

}
