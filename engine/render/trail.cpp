#include "engine/render/trail.h"
#include "engine/scene/loop.h"
#include "engine/core/time.h"
#include "engine/render/world_renderers.h"

namespace engine {

static Registered<Polyline, Trail> registered;

// A strip of quads. Each row goes across it, each column along it.
struct Strip {
    std::vector<Vertex> corners;
    std::vector<std::uint16_t> triangles;
    void Draw(Canvas& canvas, const Ref<Material>& material, int columns) {
        int rows = int(corners.size()) / columns;
        triangles.clear();
        for (int r = 0; r + 1 < rows; ++r)
            for (int c = 0; c + 1 < columns; ++c) {
                auto a = std::uint16_t(r * columns + c), b = std::uint16_t(a + columns);
                triangles.insert(triangles.end(),
                                 {a, std::uint16_t(a + 1), std::uint16_t(b + 1), a, std::uint16_t(b + 1), b});
            }
        canvas.Add(material, {}, corners, triangles);
        corners.clear();
    }
};
static Strip strip;

float Polyline::Length() const {
    float length = 0;
    for (std::size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
    return length;
}

void Polyline::Draw(Canvas& canvas) {
    float whole = Length(), drawn = whole * std::clamp(shown, 0.0f, 1.0f);
    if (points.size() < 2 || drawn <= 0) return;
    auto& place = gameObject->World();
    float scale = inWorld ? 1 : Vector2(place.up).Length(),
          soft = 1 / canvas.camera->PixelsPerUnit(inWorld ? points[0] : place.origin);
    bool textured = SharedMaterial() && SharedMaterial()->GetTexture();
    if (textured && tile > 0) SharedMaterial()->GetTexture()->SetRepeat(true, false);
    float gone = 0;
    for (std::size_t i = 0; i < points.size() && gone <= drawn; ++i) {
        Vector3 point = points[i];
        if (i > 0) {
            float step = Distance(points[i - 1], points[i]);
            if (gone + step > drawn) point = Lerp(points[i - 1], points[i], (drawn - gone) / step);
            gone += step;
        }
        Vector2 before = i > 0 ? (Vector2(points[i]) - Vector2(points[i - 1])).Normalized() : Vector2{},
                after = i + 1 < points.size() ? (Vector2(points[i + 1]) - Vector2(points[i])).Normalized() : Vector2{};
        Vector2 along = (before + after).Normalized();
        if (along == Vector2{}) along = before;
        Vector2 side{-along.y, along.x};
        float bend = i > 0 && i + 1 < points.size() ? std::max(std::abs(along.x * before.x + along.y * before.y), 0.4f)
                                                    : 1;  // corners keep the width
        float part = std::min(gone, drawn) / whole, half = width * scale * widthOverLength.At(part) / 2 / bend;
        std::uint32_t c = Pack(color * (colors.keys.empty() ? Color{} : colors.At(part))), clear = c & 0xffffff;
        if (!inWorld) {
            point = place.Point(point);
            side = Vector2(place.Direction(side)).Normalized();
        }
        float u = tile > 0 ? std::min(gone, drawn) / tile : part;
        auto add = [&](float far, float v, std::uint32_t shade) {
            strip.corners.push_back({point + Vector3(side * far), {u, v}, shade});
        };
        if (textured) {
            add(-half, 1, c);
            add(half, 0, c);
        } else {
            add(-half - soft / 2, 1, clear);
            add(std::min(-half + soft / 2, 0.0f), 1, c);
            add(std::max(half - soft / 2, 0.0f), 0, c);
            add(half + soft / 2, 0, clear);
        }
    }
    strip.Draw(canvas, SharedMaterial(), textured ? 2 : 4);
}

struct Trails {
    static inline std::vector<Trail*> shown;
    static void Take() {
        for (auto* t : shown) t->Take();
    }
};
static Loop::Part take(Loop::Draw, -1, Trails::Take);

void Trail::OnCreate() {
    if (!SharedMaterial()) SetMaterial(GlowMaterial(glow));
    Renderer::OnCreate();
}
void Trail::OnEnable() {
    Renderer::OnEnable();
    places.clear();
    Trails::shown.push_back(this);
}
void Trail::OnDisable() {
    std::erase(Trails::shown, this);
    places.clear();
    Renderer::OnDisable();
}

void Trail::Take() {
    float now = Time::Now();
    std::erase_if(places, [&](auto& p) { return p.when < now - time; });
    if (!emitting) return;
    auto& world = gameObject->World();
    Place place{world.Point(from), world.Point(to), now};
    if (!places.empty() && (places.back().when == now || (Distance(place.to, places.back().to) < 0.001f &&
                                                          Distance(place.from, places.back().from) < 0.001f)))
        places.back() = place;
    else places.push_back(place);
}

static Vector3 Smooth(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d, float t) {
    return b + ((c - a) + ((a * 2 - b * 5 + c * 4 - d) + (b * 3 - a - c * 3 + d) * t) * t) * (t / 2);
}

// A blade turns: its tip draws arcs, however few frames saw it.
static Vector3 Swept(const Vector3 (&from)[4], const Vector3 (&to)[4], const Vector3& inner, float t) {
    float angle[4], length[4];
    for (int i : {1, 0, 2, 3}) {
        Vector3 way = to[i] - from[i];
        angle[i] = std::atan2(way.y, way.x);
        if (i != 1) {
            float near = angle[i == 3 ? 2 : 1];
            angle[i] = near + std::remainder(angle[i] - near, 2 * pi);
        }
        length[i] = Vector2(way).Length();
    }
    Vector3 turned =
        Smooth({angle[0], length[0]}, {angle[1], length[1]}, {angle[2], length[2]}, {angle[3], length[3]}, t);
    return inner + Vector3{std::cos(turned.x), std::sin(turned.x)} * turned.y;
}

void Trail::Draw(Canvas& canvas) {
    if (places.size() < 2) return;
    bool blade = !(from == to);
    float now = Time::Now(), soft = 1 / canvas.camera->PixelsPerUnit(places.back().to),
          scale = Vector2(gameObject->World().up).Length();
    static const std::vector<Color> plain(1);
    auto& bands = across.empty() ? plain : across;
    auto at = [&](std::size_t i, std::ptrdiff_t shift) -> const Place& {
        return places[std::size_t(
            std::clamp<std::ptrdiff_t>(std::ptrdiff_t(i) + shift, 0, std::ptrdiff_t(places.size()) - 1))];
    };
    int columns = int(bands.size()) * 2 + 2;
    auto row = [&](std::size_t i, float t) {
        const Place &a = at(i, -1), &b = at(i, 0), &c = at(i, 1), &d = at(i, 2);
        float age = std::clamp((now - b.when - (c.when - b.when) * t) / time, 0.0f, 1.0f),
              wide = widthOverLength.At(age);
        Vector3 outer = Smooth(a.to, b.to, c.to, d.to, t), inner = Smooth(a.from, b.from, c.from, d.from, t);
        if (blade) {
            outer = Swept({a.from, b.from, c.from, d.from}, {a.to, b.to, c.to, d.to}, inner, t);
            inner = outer + (inner - outer) * wide;
        } else {
            Vector2 along =
                        Vector2(Smooth(a.to, b.to, c.to, d.to, t + 0.01f) - Smooth(a.to, b.to, c.to, d.to, t - 0.01f))
                            .Normalized(),
                    side{-along.y, along.x};
            Vector3 half = Vector3(side * (width * scale * wide / 2));
            inner = outer - half;
            outer = outer + half;
        }
        Color length = colors.keys.empty() ? Color{1, 1, 1, 1 - age} : colors.At(age);
        Vector3 ahead = outer - inner;
        float blur = std::min(soft / 2 / std::max(ahead.Length(), 0.00001f),
                              0.1f / float(bands.size()));  // each edge is a pixel wide
        auto add = [&](float v, const Color& c) {
            strip.corners.push_back({inner + ahead * v, {age, 1 - v}, Pack(c)});
        };
        add(-blur, (bands.front() * length).WithAlpha(0));
        for (std::size_t k = 0; k < bands.size(); ++k) {
            Color c = bands[k] * length;
            add(float(k) / float(bands.size()) + blur, c);
            add(float(k + 1) / float(bands.size()) - blur, c);
        }
        add(1 + blur, (bands.back() * length).WithAlpha(0));
    };
    std::size_t steps = places.size() > 40 ? 2 : 6;
    for (std::size_t i = 0; i + 1 < places.size(); ++i)
        for (std::size_t s = 0; s < steps; ++s) row(i, float(s) / float(steps));
    row(places.size() - 2, 1);
    strip.Draw(canvas, SharedMaterial(), columns);
}

}
