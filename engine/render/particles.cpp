/*
 * Simulates and draws small short-lived pictures. Enabled systems stand in one list, and the loop
 * advances each of them: Move ages and shifts the living particles, Run counts how many are due
 * from bursts, time and distance, and Birth rolls their values. Only the Playing state advances;
 * Stopped is reached again once nothing is emitted and the last particle has gone. Draw works from
 * the particles alone and builds a convex shape for each, batched by where they lie.
 */
#include "engine/render/particles.h"
#include "engine/core/random.h"
#include "engine/scene/loop.h"
#include "engine/scene/stillness.h"
#include "engine/render/camera.h"
#include "engine/render/world_renderers.h"

namespace engine {

static Random dice{1};  // that only the eye sees; the same in every run
static float Roll() { return dice.Value(); }
// A constant takes no number from the dice, so widening a range shifts all later rolls.
static float Draw(const Range& range) { return range.min == range.max ? range.min : dice.Range(range.min, range.max); }
// Turns against the clock: (1, 0) by 90 degrees gives (0, 1).
static Vector2 Turned(Vector2 v, float degrees) {
    float c = std::cos(degrees * toRadians), s = std::sin(degrees * toRadians);
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}

struct Particles {
    static inline std::vector<ParticleSystem*> shown;
    static void Advance() {
        for (std::size_t i = 0; i < shown.size(); ++i) shown[i]->Advance(Time::Delta());
    }
};
static Loop::Part advance(Loop::Animations, 40, Particles::Advance);
static Registered<ParticleSystem> registered;

namespace {

// What shows of an atlas's sprites: x, y of each corner of a convex shape, in pixels from the sprite's left top.
class Outlines : public Asset {
    RECORD(Outlines, Asset)
    FIELD(OrderedMap<std::vector<float>>, sprites);
};
Registered<Outlines> outlines;
Assets::Kind outlinesKind(".outlines.json", &TypeOf<Outlines>,
                          [](const std::string&, std::string&& bytes) -> Ref<Object> {
                              auto read = Make<Outlines>();
                              json::Into(*read, bytes);
                              return read;
                          });

}

// Serves the const IsAlive as well as the calls that change a system, hence the cast; a caller
// that is const must only read.
template <class F>
static void EachBelow(const ParticleSystem* system, bool withChildren, F&& call) {
    if (!withChildren) {
        call(const_cast<ParticleSystem*>(system));
        return;
    }
    for (auto& s : system->gameObject->AllBelow<ParticleSystem>()) call(s.Raw());
}

void ParticleSystem::OnCreate() {
    // The glow picks the material once, at creation, and only if none was set.
    if (!SharedMaterial()) SetMaterial(GlowMaterial(glow));
    Renderer::OnCreate();
}
void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    Particles::shown.push_back(this);
    // Set before Begin, which leaves the system stopped when motion isn't to be seen.
    state = Stopped;
    if (playOnEnable) Begin();
}
void ParticleSystem::OnDisable() {
    std::erase(Particles::shown, this);
    particles.clear();
    state = Stopped;
    Renderer::OnDisable();
}

// Starts the clock anew but keeps particles that still live. `fresh` makes the next Advance take
// no time and note where the object is; `begun` lets the first Run include bursts at time 0.
void ParticleSystem::Begin() {
    if (!isMotionSeen) return;
    state = Playing;
    emitting = fresh = true;
    begun = false;
    time = waited = due = 0;
}
// A paused system goes on where it was, one that no longer emits begins anew, and one that is
// emitting is left alone.
void ParticleSystem::Play(bool withChildren) {
    EachBelow(this, withChildren, [](ParticleSystem* s) {
        if (s->state == Paused) s->state = Playing;
        else if (s->state == Stopped || !s->emitting) s->Begin();
    });
}
void ParticleSystem::Pause(bool withChildren) {
    EachBelow(this, withChildren, [](ParticleSystem* s) {
        if (s->state == Playing) s->state = Paused;
    });
}
// With particles left the state stays as it is, so that they can live out their time; Advance
// stops the system after the last.
void ParticleSystem::Stop(bool withChildren) {
    EachBelow(this, withChildren, [](ParticleSystem* s) {
        s->emitting = false;
        if (s->particles.empty()) s->state = Stopped;
    });
}
void ParticleSystem::Clear(bool withChildren) {
    EachBelow(this, withChildren, [](ParticleSystem* s) { s->particles.clear(); });
}
// Wakes a stopped system so that its particles move, without turning on its own emission. A paused
// one gets them too, but they stand still until Play.
void ParticleSystem::Emit(int count) {
    if (!isMotionSeen) return;
    if (state == Stopped) state = Playing;
    Birth(count);
}
bool ParticleSystem::IsEmitting() const { return state != Stopped && emitting; }
// A system that emits counts even while it has no particles, as during its start delay.
bool ParticleSystem::IsAlive(bool withChildren) const {
    bool alive = false;
    EachBelow(this, withChildren, [&](const ParticleSystem* s) { alive |= !s->particles.empty() || s->IsEmitting(); });
    return alive;
}

// Moves before it emits, so that particles born in this step are first drawn where they began.
void ParticleSystem::Advance(float seconds) {
    if (state != Playing) return;
    // Only a looping emitter is held still; one that has been stopped lets its last particles
    // finish.
    if (loop && emitting && IsStill(*gameObject)) seconds = 0;
    if (std::exchange(fresh, false)) {
        seconds = 0;
        before = gameObject->Position();
        // Plays one whole run in steps of a tenth of a second, so that a duration of 1 takes about
        // ten. Small steps give the particles different ages.
        if (prewarm && loop)
            for (float t = 0; t < duration; t += 0.1f) {
                Run(0.1f);
                Move(0.1f);
            }
    }
    Move(seconds);
    if (emitting) {
        // Only the time past the delay counts: with a delay of 0.5, 0.49 waited and a step of
        // 0.02, Run gets 0.01. Without a delay the first step runs for 0 seconds, which is enough
        // for a burst at time 0.
        float late = waited + seconds - startDelay;
        waited += seconds;
        if (late >= 0) Run(std::min(late, seconds));
    }
    // Noted after Run, since Run and Birth measure the way from the last place. It is noted during
    // the delay too, so that way isn't made up for later.
    if (ratePerUnit > 0) before = gameObject->Position();  // which costs much while the object moves
    if (!emitting && particles.empty()) state = Stopped;
}

// Walks from the last time to the new one and cuts the step where a run ends. A step from 0.98 to
// 1.02 in a loop of 1 second covers 0.98 to 1, then 0 to 0.02 of the next run.
void ParticleSystem::Run(float seconds) {
    // The least length keeps the loop below from going round forever on a duration of 0.
    float from = time, to = time + seconds, length = std::max(duration, 0.001f);
    bool first = !std::exchange(begun, true);
    for (;;) {
        float end = std::min(to, length);
        for (auto& burst : bursts)
            for (int i = 0; i < burst.cycles; ++i) {
                float at = burst.time + burst.interval * float(i);
                // The start of a step is excluded and its end included, so that a burst on the
                // border of two steps comes once. Time 0 has no step before it, so `first` lets it
                // in. Adding 0.5 rounds the count to the nearest whole number.
                if (at <= end && (at > from || (first && at <= 0))) Birth(int(engine::Draw(burst.count) + 0.5f));
            }
        // Fractions add up over steps: a rate of 30 at 60 steps a second adds 0.5, so one comes
        // every second step.
        due += rate * (end - from);
        if (to < length) break;
        if (!loop) {
            emitting = false;
            break;
        }
        to -= length;
        from = 0;
        first = true;
    }
    time = to;
    // Uses the whole way since the last step, even when that step crossed into a new run.
    if (ratePerUnit > 0) due += ratePerUnit * (Vector2(gameObject->Position()) - before).Length();
    if (due < 1) return;
    int count = int(due);
    due -= float(count);
    Birth(count);
}

// Gives no more than there is room for: with 195 alive of 200, at most 5 are born and the rest are
// dropped. `at` is a place in the world.
void ParticleSystem::Birth(int count, const Vector2* at) {
    count = std::min(count, maxParticles - int(particles.size()));
    if (count <= 0) return;
    auto& world = gameObject->World();
    // The way of the last step, along which the new ones are strewn below, so that a fast object
    // leaves a trail without gaps.
    Vector2 way = inWorld && ratePerUnit > 0 ? Vector2(gameObject->Position()) - before : Vector2{};
    for (int i = 0; i < count; ++i) {
        Particle p{};
        float around = Roll() * 360;
        Vector2 from;
        // The root spreads them evenly over the area; without it they would crowd in the middle. A
        // roll of 0.25 lands at half the radius.
        if (emitter == Emitter::Circle) from = Turned({radius * std::sqrt(Roll()), 0}, around);
        else if (emitter == Emitter::Ring) from = Turned({radius, 0}, around);
        else if (emitter == Emitter::Box) from = {box.x * (Roll() - 0.5f), box.y * (Roll() - 0.5f)};
        from = from * shapeScale;
        // An angle of 90 with a spread of 20 gives headings from 80 to 100.
        Vector2 heading = Turned({1, 0}, angle + spread * (Roll() - 0.5f));
        if (outward != 0) {
            // A point has no edge to fly away from, so it uses the random direction.
            Vector2 away = emitter == Emitter::Point ? Turned({1, 0}, around) : from.Normalized();
            heading = (heading * (1 - std::abs(outward)) + away * outward).Normalized();
        }
        p.place = from + offset;
        p.speed = heading * engine::Draw(startSpeed);
        // Place and speed take on the object's matrix once, at birth; what the object does later
        // no longer turns them.
        if (inWorld) {
            p.place = world.Point(p.place);
            p.speed = world.Direction(p.speed);
            p.place -= way * Roll();
        }
        if (at) p.place = inWorld ? *at : Vector2(world.Inverse().Point(*at));
        // Never 0, because the age is divided by it for size and colour.
        p.life = std::max(engine::Draw(startLifetime), 0.001f);
        p.size = engine::Draw(startSize);
        p.turn = engine::Draw(startRotation);
        p.spin = engine::Draw(spin);
        p.side = engine::Draw(startRotationX);
        p.tilt = engine::Draw(startRotationY);
        p.tumble = engine::Draw(tumble);
        p.phase = Roll();
        p.color = Pack(startColorTo.a > 0 ? Lerp(startColor, startColorTo, Roll()) : startColor);
        p.sprite = sprites.empty() ? 0 : std::uint16_t(Roll() * float(sprites.size()));
        // True when right and up have changed their sense, as with a scale of -1 in x. World
        // particles keep what held at their birth.
        p.mirrored = world.right.x * world.up.y < world.right.y * world.up.x;
        particles.push_back(p);
    }
}

// Moves the living and closes the gaps of the dead in one pass. Survivors keep their order, and
// with it the order of drawing.
void ParticleSystem::Move(float seconds) {
    if (particles.empty()) return;
    Vector2 middle = inWorld ? Vector2(gameObject->Position()) : Vector2{}, fall = gravity * (gravityScale * seconds);
    // A drag of 3 over 0.1 seconds keeps 0.7 of the speed. The limit at 0 stops a long step from
    // turning the flight round.
    float keep = std::max(1 - drag * seconds, 0.0f), round = swirl * seconds;
    std::size_t kept = 0;
    for (std::size_t i = 0; i < particles.size(); ++i) {
        auto& p = particles[i];
        p.age += seconds;
        if (p.age >= p.life) {
            if (onDeath && !onDeath->bursts.empty()) {
                Vector2 at = inWorld ? p.place : Vector2(gameObject->World().Point(p.place));
                // Makes the other system move what it gets; as it doesn't emit by itself, it stops
                // again when they have died.
                if (onDeath->state == Stopped) onDeath->state = Playing;
                onDeath->Birth(int(engine::Draw(onDeath->bursts[0].count) + 0.5f), &at);
            }
            continue;
        }
        p.speed = p.speed * keep + fall;
        // The pull is equally strong at any distance, as only its direction comes from the place.
        if (pull != 0) p.speed += (middle - p.place).Normalized() * (pull * seconds);
        p.place += p.speed * seconds;
        // Turns the place but not the speed, so the swirl adds no momentum.
        if (round != 0) p.place = middle + Turned(p.place - middle, round);
        p.turn += p.spin * seconds;
        p.tilt += p.tumble * seconds;
        if (kept != i) particles[kept] = p;
        ++kept;
    }
    particles.resize(kept);
}

// Corners from the left bottom one of a picture, in parts of its size.
static const std::vector<Vector2> wholePicture{{0, 0}, {0, 1}, {1, 1}, {1, 0}};

// A part of the texture: its width for one of height, its height in pixels, and the corners of what shows there.
struct ParticleSystem::Cell {
    // The edges are parts of the texture from 0 to 1, with `top` the smaller. `pixels` stays 0
    // without an atlas.
    float left, top, right, bottom, aspect, pixels = 0;
    std::vector<Vector2> outline = wholePicture;
};

// Without an atlas the whole texture is the one cell. Names that the atlas lacks are left out, so
// there can be fewer cells than sprites, or none.
std::vector<ParticleSystem::Cell> ParticleSystem::Cells() const {
    if (!atlas) {
        auto texture = SharedMaterial() ? SharedMaterial()->GetTexture() : Ref<Texture>();
        return {{0, 0, 1, 1, texture ? float(texture->width) / float(texture->height) : 1}};
    }
    std::vector<Cell> cells;
    float width = float(atlas->texture->width), height = float(atlas->texture->height);
    const auto shapes = Assets::Load<Outlines>(atlas->path + "Outlines");
    for (auto& name : sprites) {
        auto* s = atlas->sprites.Find(name);
        if (!s) continue;
        auto& cell = cells.emplace_back(s->rect[0] / width, s->rect[1] / height, (s->rect[0] + s->rect[2]) / width,
                                        (s->rect[1] + s->rect[3]) / height, s->rect[2] / s->rect[3], s->rect[3]);
        auto* shape = shapes ? shapes->sprites.Find(name) : nullptr;
        if (!shape) continue;
        cell.outline.clear();
        // The file counts down from the top, the outline up from the bottom: 8 pixels down in a
        // height of 32 is 0.75.
        for (std::size_t i = 1; i < shape->size(); i += 2)
            cell.outline.push_back({(*shape)[i - 1] / s->rect[2], 1 - (*shape)[i] / s->rect[3]});
    }
    return cells;
}

// How the object stands while its particles are drawn.
struct ParticleSystem::Stand {
    // Comes first because the members below are worked out from it; it refers to the object's
    // matrix and must not outlive the drawing.
    const Matrix& world;
    float size, pixelsPerUnit;
    Vector2 right = Vector2(world.right).Normalized(), up = Vector2(world.up).Normalized();
    bool isMirrored = world.right.x * world.up.y < world.right.y * world.up.x;
};

Vector3 ParticleSystem::PlaceOf(const Particle& p, const Stand& stand) const {
    Vector2 place = p.place;
    // Added only to what is drawn, so the particle strays about its way without leaving it. Its
    // phase keeps neighbours from swaying in step.
    if (flutter != 0) {
        float wave = (p.phase + p.age * flutterSpeed) * 2 * pi;
        place += Vector2{std::sin(wave), std::sin(wave * 0.7f + p.phase * 9) * 0.5f} * flutter;
    }
    return inWorld ? Vector3(place.x, place.y, stand.world.origin.z) : stand.world.Point(place);
}

// Where its width and its height point.
std::array<Vector2, 2> ParticleSystem::AxesOf(const Particle& p, const Stand& stand) const {
    Vector2 x = Turned({1, 0}, p.turn);
    // Lies along its flight in the world and ignores its turn; one that doesn't move points to the
    // right.
    if (kind == ParticleKind::Stretched) {
        x = (inWorld ? p.speed : Vector2(stand.world.Direction(p.speed))).Normalized();
        if (x == Vector2{}) x = {1, 0};
    }
    Vector2 y{-x.y, x.x};
    if (kind == ParticleKind::Mesh) return {stand.right * x.x + stand.up * x.y, stand.right * y.x + stand.up * y.y};
    // Negating x in both axes mirrors the finished picture, its turn included. Plain ones take
    // nothing else of the object's turning.
    if (kind == ParticleKind::Plain && (inWorld ? p.mirrored : stand.isMirrored)) {
        x.x = -x.x;
        y.x = -y.x;
    }
    return {x, y};
}

std::uint32_t ParticleSystem::ColorOf(const Particle& p) const {
    float part = p.age / p.life, alpha = alphaOverLife.At(part) * opacity;
    std::uint32_t c = p.color;
    if (!colorOverLife.keys.empty())
        return Pack(Color{float(c & 255) / 255, float(c >> 8 & 255) / 255, float(c >> 16 & 255) / 255,
                          float(c >> 24) / 255 * alpha} *
                    colorOverLife.At(part));
    // Without a gradient only the top byte, the alpha, changes: 200 at half alpha becomes 100.
    if (alpha == 1) return c;
    return (c & 0xffffff) | std::uint32_t(float(c >> 24) * std::clamp(alpha, 0.0f, 1.0f) + 0.5f) << 24;
}

void ParticleSystem::PlaceCorners(const Particle& p, const Vector3& middle, const Stand& stand, const Cell& cell,
                                  std::vector<Vertex>& corners) const {
    float height = p.size * stand.size * sizeOverLife.At(p.age / p.life);
    float width = height * (aspect > 0 ? aspect : cell.aspect);
    // At 100 units a second, a stretch of 0.1 makes it 10 units longer.
    if (kind == ParticleKind::Stretched)
        width += (inWorld ? p.speed : Vector2(stand.world.Direction(p.speed))).Length() * stretch;
    // Seen from the front, a tilt of 60 degrees halves the width; past 90 the width is negative
    // and the picture shows its back.
    if (p.tilt != 0) width *= std::cos(p.tilt * toRadians);
    if (p.side != 0) height *= std::cos(p.side * toRadians);
    auto [x, y] = AxesOf(p, stand);
    x = x * width;
    y = y * height;
    // The left bottom corner: a pivot of 0 centres the picture, and -0.5 in y sets its lower edge
    // on the place.
    Vector2 corner = Vector2(middle) - x * (0.5f + pivot.x) - y * (0.5f + pivot.y);
    std::uint32_t color = ColorOf(p);
    // Below a quarter of its size a picture blurs beyond its outline.
    const float shown = std::min(std::abs(width / cell.aspect), std::abs(height)) * stand.pixelsPerUnit;
    // A sprite 64 pixels high gives up its outline when drawn less than 16 high or as narrow in
    // proportion.
    const bool isSmall = shown < cell.pixels / 4;
    for (auto [across, above] : isSmall ? wholePicture : cell.outline) {
        Vector2 place = corner + x * across + y * above;
        Vector2 uv{cell.left + (cell.right - cell.left) * across, cell.bottom + (cell.top - cell.bottom) * above};
        corners.push_back({{place.x, place.y, middle.z}, uv, color});
    }
}

void ParticleSystem::Draw(Canvas& canvas) {
    if (particles.empty()) return;
    auto cells = Cells();
    if (cells.empty()) return;
    auto& world = gameObject->World();
    const Stand stand{.world = world,
                      .size = scaling == Scaling::Hierarchy ? Vector2(world.up).Length()
                              : scaling == Scaling::Local   ? std::abs(gameObject->LocalScale().y)
                                                            : 1,
                      .pixelsPerUnit = canvas.camera->PixelsPerUnit(world.origin)};
    static std::vector<Vertex> corners;
    static std::vector<std::uint16_t> triangles;
    corners.clear();
    triangles.clear();
    // Those that lie apart are drawn apart: the screen between them stays as it was.
    const float apart = 64 / stand.pixelsPerUnit;
    Vector2 begin;
    const auto flush = [&] {
        canvas.Add(SharedMaterial(), atlas ? atlas->texture : Ref<Texture>(), corners, triangles);
        corners.clear();
        triangles.clear();
    };
    for (auto& p : particles) {
        const Vector3 middle = PlaceOf(p, stand);
        // Measured from the first particle of the batch, not from the one before, so a long chain
        // is cut as well.
        if ((Vector2(middle) - begin).Length() > apart) flush();
        if (corners.empty()) begin = Vector2(middle);
        // At 12 frames a second and an age of 0.5, frame 6 of 4 cells is cell 2. A drawn sprite is
        // held to the last cell, as names may be missing.
        auto& cell = cells[frames > 0 ? std::size_t(p.age * frames) % cells.size()
                                      : std::min<std::size_t>(p.sprite, cells.size() - 1)];
        // Read after a possible flush, since the indices count from the start of the batch.
        const std::size_t first = corners.size();
        PlaceCorners(p, middle, stand, cell, corners);
        for (std::size_t i = first + 2; i < corners.size(); ++i)
            triangles.insert(triangles.end(), {std::uint16_t(first), std::uint16_t(i - 1), std::uint16_t(i)});
    }
    flush();
}

}
