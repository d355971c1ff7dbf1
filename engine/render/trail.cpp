#include "engine/render/trail.h"
#include "engine/scene/loop.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/world_renderers.h"

namespace engine {

static Registered<Polyline, Trail> registered;

// A strip of quads. Each row goes across it, each column along it.
struct Strip {
    std::vector<Vertex> corners;
    std::vector<std::uint16_t> triangles;

    // A row of two corners, and one of four whose outermost pixel fades out.
    void AddEdges(const Vector3& middle, Vector2 half, float u, std::uint32_t color) {
        corners.push_back({middle - Vector3(half), {u, 1}, color});
        corners.push_back({middle + Vector3(half), {u, 0}, color});
    }
    void AddSoftEdges(const Vector3& middle, Vector2 side, float half, float pixel, float u, std::uint32_t color) {
        auto add = [&](float far, float v, std::uint32_t shade) {
            corners.push_back({middle + Vector3(side * far), {u, v}, shade});
        };
        const std::uint32_t clear = color & 0xffffff;
        add(-half - pixel / 2, 1, clear);
        add(std::min(-half + pixel / 2, 0.0f), 1, color);
        add(std::max(half - pixel / 2, 0.0f), 0, color);
        add(half + pixel / 2, 0, clear);
    }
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

// The way across a line at one of its points, and how much a corner there narrows it.
struct Crossing {
    Vector2 side;
    float narrowing;
};
static Crossing CrossingAt(const std::vector<Vector3>& points, std::size_t i) {
    bool isFirst = i == 0, isLast = i + 1 == points.size();
    Vector2 before = isFirst ? Vector2{} : (Vector2(points[i]) - Vector2(points[i - 1])).Normalized(),
            after = isLast ? Vector2{} : (Vector2(points[i + 1]) - Vector2(points[i])).Normalized();
    Vector2 along = (before + after).Normalized();
    if (along == Vector2{}) along = before;
    float turned = std::abs(along.x * before.x + along.y * before.y);
    return {{-along.y, along.x}, isFirst || isLast ? 1 : std::max(turned, 0.4f)};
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
        auto [side, narrowing] = CrossingAt(points, i);
        if (!inWorld) {
            point = place.Point(point);
            side = Vector2(place.Direction(side)).Normalized();
        }
        float part = std::min(gone, drawn) / whole;
        float half = width * scale * widthOverLength.At(part) / 2 / narrowing;
        float u = tile > 0 ? std::min(gone, drawn) / tile : part;
        auto shade = Pack(color * (colors.keys.empty() ? Color{} : colors.At(part)));
        if (textured) strip.AddEdges(point, side * half, u, shade);
        else strip.AddSoftEdges(point, side, half, soft, u, shade);
    }
    strip.Draw(canvas, SharedMaterial(), textured ? 2 : 4);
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

struct Trails {
    static inline std::vector<Trail*> shown;
    static void Take() {
        for (auto* t : shown) t->Take();
    }

    struct Edges {
        Vector3 inner, outer;
    };
    // The edges on the way from b to c; the four places stand in a row.
    static Edges Between(const Trail& trail, const Trail::Place& a, const Trail::Place& b, const Trail::Place& c,
                         const Trail::Place& d, float t, float wide) {
        if (!(trail.from == trail.to)) {  // a blade
            Vector3 inner = Smooth(a.from, b.from, c.from, d.from, t);
            Vector3 outer = Swept({a.from, b.from, c.from, d.from}, {a.to, b.to, c.to, d.to}, inner, t);
            return {outer + (inner - outer) * wide, outer};
        }
        auto middle = [&](float at) { return Smooth(a.to, b.to, c.to, d.to, at); };
        Vector2 along = Vector2(middle(t + 0.01f) - middle(t - 0.01f)).Normalized(), side{-along.y, along.x};
        float scale = Vector2(trail.gameObject->World().up).Length();
        Vector3 half = Vector3(side * (trail.width * scale * wide / 2));
        return {middle(t) - half, middle(t) + half};
    }

    // Each edge of a band is a pixel wide.
    static void AddRow(const Edges& edges, const std::vector<Color>& bands, const Color& length, float age,
                       float soft) {
        Vector3 ahead = edges.outer - edges.inner;
        float bandWidth = 1 / float(bands.size());
        float blur = std::min(soft / 2 / std::max(ahead.Length(), 0.00001f), 0.1f * bandWidth);
        auto add = [&](float v, const Color& c) {
            strip.corners.push_back({edges.inner + ahead * v, {age, 1 - v}, Pack(c)});
        };
        add(-blur, (bands.front() * length).WithAlpha(0));
        for (std::size_t k = 0; k < bands.size(); ++k) {
            add(float(k) * bandWidth + blur, bands[k] * length);
            add(float(k + 1) * bandWidth - blur, bands[k] * length);
        }
        add(1 + blur, (bands.back() * length).WithAlpha(0));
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
    const double now = Time::NowExact();
    std::erase_if(places, [&](auto& p) { return p.when < now - time; });
    if (!emitting) return;
    auto& world = gameObject->World();
    Place place{world.Point(from), world.Point(to), now};
    if (!places.empty() && (places.back().when == now || (Distance(place.to, places.back().to) < 0.001f &&
                                                          Distance(place.from, places.back().from) < 0.001f)))
        places.back() = place;
    else places.push_back(place);
}

void Trail::Draw(Canvas& canvas) {
    if (places.size() < 2) return;
    const double now = Time::NowExact();
    float soft = 1 / canvas.camera->PixelsPerUnit(places.back().to);
    static const std::vector<Color> plain(1);
    auto& bands = across.empty() ? plain : across;
    auto at = [&](std::size_t i, std::ptrdiff_t shift) -> const Place& {
        return places[std::size_t(
            std::clamp<std::ptrdiff_t>(std::ptrdiff_t(i) + shift, 0, std::ptrdiff_t(places.size()) - 1))];
    };
    float oldest = std::min(time, float(now - places.front().when));
    auto row = [&](std::size_t i, float t) {
        const Place &place = at(i, 0), &next = at(i, 1);
        float since = float(now - place.when) - float(next.when - place.when) * t;
        float age = std::clamp(since / time, 0.0f, 1.0f), part = std::clamp(since / oldest, 0.0f, 1.0f);
        auto edges = Trails::Between(*this, at(i, -1), place, next, at(i, 2), t, widthOverLength.At(part));
        Color length = colors.keys.empty() ? Color{1, 1, 1, 1 - age} : colors.At(age);
        Trails::AddRow(edges, bands, length, age, soft);
    };
    std::size_t steps = places.size() > 40 ? 2 : 6;
    for (std::size_t i = 0; i + 1 < places.size(); ++i)
        for (std::size_t s = 0; s < steps; ++s) row(i, float(s) / float(steps));
    row(places.size() - 2, 1);
    strip.Draw(canvas, SharedMaterial(), int(bands.size()) * 2 + 2);
}

}
