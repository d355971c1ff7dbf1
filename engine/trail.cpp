/*
 * Builds flat bands of triangles from points in the world and hands them to the canvas.
 * Polyline::Band turns a row of points into pairs of corners, one on either side of the way, and
 * Ribbon joins the pairs. Trail gathers the places where it was drawn, rounds them into a curve
 * and passes that to Band. WeaponTrail records the angle and reach of a weapon and sweeps arcs
 * between the records. They build in the same two static lists, so one band must be handed over
 * before the next is begun.
 */
#include "engine/trail.h"
#include "engine/clips.h"
#include "engine/model.h"
#include "engine/time.h"

namespace engine {

static Registered<Polyline, Trail, WeaponTrail> registered;

static std::vector<Vertex> corners;
static std::vector<std::uint16_t> triangles;

// Each pair of corners after the first adds two triangles that join it to the pair before: corners
// 0 to 3 give 0, 1, 3 and 0, 3, 2.
static void Ribbon(Canvas& canvas, const Ref<Material>& material) {
    triangles.clear();
    for (std::size_t i = 2; i + 1 < corners.size(); i += 2) {
        auto n = std::uint16_t(i);
        triangles.insert(triangles.end(), {std::uint16_t(n - 2), std::uint16_t(n - 1), std::uint16_t(n + 1), std::uint16_t(n - 2), std::uint16_t(n + 1), n});
    }
    canvas.Add(material, {}, corners, triangles);
}

void Polyline::Draw(Canvas& canvas) { Band(canvas, points); }

void Polyline::Band(Canvas& canvas, std::span<const Vector3> along) const {
    float whole = 0;
    for (std::size_t i = 1; i < along.size(); ++i) whole += Distance(along[i - 1], along[i]);
    float end = whole * std::clamp(part, 0.0f, 1.0f), gone = 0;
    // No points, a single one or several in one place have no length and end here, so the
    // divisions by whole below never meet a zero.
    if (end <= 0) return;
    corners.clear();
    // Indices have 16 bits, so the corners stop at 60000.
    for (std::size_t i = 0; i < along.size() && corners.size() < 60000; ++i) {
        Vector3 at = along[i], before = along[i ? i - 1 : 0], after = along[std::min(i + 1, along.size() - 1)];
        float step = i ? Distance(before, at) : 0;
        bool last = gone + step >= end;
        // Cuts the band inside the step that reaches its end. With points at 0, 1 and 3 and a part
        // of 0.5 the end is 1.5, a quarter into the second step.
        if (last && step > 0) { at = Lerp(before, at, (end - gone) / step); after = at; }
        gone = std::min(gone + step, end);
        Vector2 way = Vector2(after - before).Normalized();
        Vector3 side = Vector2{-way.y, way.x} * (width / 2 * widthOverLength.At(gone / whole));
        auto tint = Pack(color.At(gone / whole));
        float u = pictureLength > 0 ? gone / pictureLength : gone / whole;
        corners.push_back({at + side, {u, 0}, tint});
        corners.push_back({at - side, {u, 1}, tint});
        if (last) break;
    }
    Ribbon(canvas, SharedMaterial());
}

void Trail::Draw(Canvas& canvas) {
    float now = Time::Now();
    std::erase_if(marks, [&](auto& m) { return m.born + time < now; });
    Vector3 here = gameObject->Position();
    if (emitting && (marks.empty() || Distance(marks.back().place, here) >= shortest)) marks.push_back({here, now});
    if (marks.empty()) return;
    // Round corners through what was seen, the youngest first.
    auto mark = [&](std::ptrdiff_t i) { return i < 0 ? here : marks[std::size_t(std::clamp<std::ptrdiff_t>(std::ptrdiff_t(marks.size()) - 1 - i, 0, std::ptrdiff_t(marks.size()) - 1))].place; };
    static std::vector<Vector3> way;
    way.clear();
    // Index -1 is the object itself, 0 the youngest mark, and indices past the oldest repeat it,
    // so the curve has neighbours at both ends.
    for (std::ptrdiff_t i = -1; i + 1 < std::ptrdiff_t(marks.size()); ++i)
        for (int step = 0; step < 3; ++step) {
            float t = float(step) / 3;
            Vector3 a = mark(i - 1), b = mark(i), c = mark(i + 1), d = mark(i + 2);
            // A Catmull-Rom curve from b at t = 0 towards c at t = 1, so it passes through the
            // marks themselves.
            way.push_back((b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f);
        }
    // The steps stop at t = 2/3, so the oldest mark has to be added.
    way.push_back(marks.front().place);
    Band(canvas, way);
}

void WeaponTrail::Remember() {
    if (std::exchange(frame, Time::Frame()) == Time::Frame()) return;
    // Runs before the player is asked, so old marks also go once the swing is over.
    std::erase_if(marks, [&](auto& m) { return m.born + time < Time::Now(); });
    auto player = GetAbove<PosePlayer>();
    if (!player || !player->Swings()) return;
    auto& place = gameObject->World();
    auto bone = Get<Bone>();
    Vector2 stretch = bone ? bone->stretch : Vector2{1, 1};
    Vector3 from = place.Direction({hilt.x * stretch.x, hilt.y * stretch.y, 0}), to = place.Direction({tip.x * stretch.x, tip.y * stretch.y, 0});
    float angle = std::atan2(to.y, to.x);
    // Takes the shortest turn from the last angle, so crossing pi makes no jump: after 3.0, an
    // angle of -3.1 is stored as about 3.18.
    if (!marks.empty()) angle = marks.back().angle + std::remainder(angle - marks.back().angle, 2 * pi);
    marks.push_back({place.origin, angle, from.Length(), to.Length(), Time::Now()});
}

void WeaponTrail::Draw(Canvas& canvas) {
    Remember();
    if (marks.size() < 2) return;
    constexpr int steps = 10;                                    // of the arc between two frames
    constexpr float depth[] = {0.95f, 0.55f, 0.16f}, strength[] = {0.4f, 0.6f, 0.9f};
    float count = float((marks.size() - 1) * steps), fading = std::clamp(1 - (Time::Now() - marks.back().born) / time, 0.0f, 1.0f);
    for (std::size_t band = 0; band < std::min<std::size_t>(colors.size(), 3); ++band) {
        corners.clear();
        for (std::size_t i = 0; i + 1 < marks.size(); ++i) {
            auto &a = marks[i], &b = marks[i + 1];
            // Drops what was swept so far; the band begins anew after the jump.
            if (std::fabs(a.angle - b.angle) > 2.6f) { corners.clear(); continue; }      // the fighter turned round
            // Only the last arc includes its end, since each other end is the start of the next.
            for (int step = 0; step <= (i + 2 == marks.size() ? steps : steps - 1); ++step) {
                float t = float(step) / steps, young = (float(i) * steps + float(step)) / count;
                float angle = a.angle + (b.angle - a.angle) * t, outer = Lerp(a.tip, b.tip, t);
                // Young runs from 0 at the oldest mark to 1 at the youngest, so the band tapers to
                // nothing at its tail.
                float inner = outer + (Lerp(a.hilt, b.hilt, t) - outer) * depth[band] * std::pow(young, 0.7f);
                Vector3 origin = Lerp(a.origin, b.origin, t), way{std::cos(angle), std::sin(angle), 0};
                auto color = Pack(colors[band].WithAlpha(colors[band].a * strength[band] * fading * young));
                corners.push_back({origin + way * outer, {0, 0}, color});
                corners.push_back({origin + way * inner, {0, 0}, color});
            }
        }
        Ribbon(canvas, SharedMaterial());
    }
}

}
