#pragma once
#include "engine/render/render.h"
#include "engine/scene/tween.h"

namespace engine {

// A value that every particle draws for itself; a constant when both ends are equal.
struct Range {
    RECORD(Range)
    FIELD(float, min) = 0;
    FIELD(float, max) = 0;
    Range operator*(float n) const { return {min * n, max * n}; }
    bool operator==(const Range&) const = default;
};

// So many particles at once, at a time since the start.
struct Burst {
    RECORD(Burst)
    FIELD(float, time) = 0;
    FIELD(Range, count) = Range{1, 1};
    FIELD(int, cycles) = 1;
    FIELD(float, interval) = 0.1f;
};

ENUM(Emitter, Point = 0, Circle, Ring, Box)
ENUM(Scaling, Hierarchy = 0, Local, Shape)  // particles grow with all parents; with their own object; never
ENUM(ParticleKind, Plain = 0, Stretched,
     Mesh)  // Stretched: lies along its flight. Mesh: turned and mirrored with the object

// Many small pictures that live briefly: sparks, smoke, leaves, shards. Lengths are units of the object's space, angles
// degrees (0 is to the right, 90 up), times seconds of game time. Whatever an effect shows is a tree of these; its own
// object's first child holds them. It clears itself when its object is hidden, so that a reused effect begins anew.
class ParticleSystem : public Renderer {
    RECORD(ParticleSystem, Renderer)
    // When they come.
    FIELD(float, duration) = 1;  // of one run; bursts and rate belong to it
    FIELD(bool, loop) = false;
    FIELD(float, startDelay) = 0;
    FIELD(bool, playOnEnable) = true;
    FIELD(bool, prewarm) = false;   // a looping one begins as if it had run before
    FIELD(float, rate) = 0;         // a second
    FIELD(float, ratePerUnit) = 0;  // for each unit that the object moves
    FIELD(std::vector<Burst>, bursts);
    FIELD(int, maxParticles) = 200;

    // Where they begin, and where they fly.
    FIELD(Emitter, emitter) = Emitter::Point;
    FIELD(float, radius) = 10;         // of a circle or ring
    FIELD(Vector2, box) = {100, 100};  // width and height of a box
    FIELD(Vector2, offset);
    FIELD(float, shapeScale) = 1;
    FIELD(float, angle) = 90;      // they fly this way,
    FIELD(float, spread) = 360;    // up to half of this to either side
    FIELD(float, outward) = 0;     // 1: straight away from the middle of the emitter instead, -1: towards it
    FIELD(bool, inWorld) = false;  // once born, they stay behind when the object moves

    // What a particle is born with.
    FIELD(Range, startLifetime) = Range{1, 1};
    FIELD(Range, startSpeed) = Range{0, 0};
    FIELD(Range, startSize) = Range{20, 20};    // its height
    FIELD(Range, startRotation) = Range{0, 0};  // about z
    FIELD(Range, startRotationX) = Range{0, 0};
    FIELD(Range, startRotationY) = Range{0, 0};
    FIELD(Range, spin) = Range{0, 0};    // degrees a second
    FIELD(Range, tumble) = Range{0, 0};  // degrees a second about its own upright axis, as paper falls
    FIELD(Color, startColor);
    FIELD(Color, startColorTo) = Color{0, 0, 0, 0};  // unless it is clear, each draws one between the two

    // What becomes of it.
    FIELD(Vector2, gravity);  // units a second, each second
    FIELD(float, gravityScale) = 1;
    FIELD(float, drag) = 0;     // the part of its speed that it loses in a second
    FIELD(float, pull) = 0;     // towards the middle, units a second, each second
    FIELD(float, swirl) = 0;    // degrees a second round the middle
    FIELD(float, flutter) = 0;  // how far it strays from its way
    FIELD(float, flutterSpeed) = 1;
    FIELD(Curve, sizeOverLife) = Curve::Linear(0, 1, 1, 1);
    FIELD(Curve, alphaOverLife) = Curve::Linear(0, 1, 1, 1);
    FIELD(Gradient, colorOverLife);

    // How it looks.
    FIELD(ParticleKind, kind) = ParticleKind::Plain;
    FIELD(Ref<Atlas>, atlas);                  // none: the material's texture
    FIELD(std::vector<std::string>, sprites);  // each draws one of these,
    FIELD(float, frames) = 0;                  // or shows them in turn, so many a second
    FIELD(float, aspect) = 0;                  // width for one of height; 0: as the picture is
    FIELD(float, stretch) = 0;                 // a stretched one grows longer by this for each unit a second
    FIELD(float, glow) = 0;                    // 0 covers what lies behind, 1 only adds light
    FIELD(Vector2, pivot);  // the point that lies at its place, from the middle, in parts of its size
    FIELD(Scaling, scaling) = Scaling::Hierarchy;
    FIELD(Ref<ParticleSystem>, onDeath);  // emits its first burst where one of these ends

    float opacity = 1;

    void Play(bool withChildren = true);  // begins, or goes on after a pause
    void Pause(bool withChildren = true);
    void Stop(bool withChildren = true);  // no new ones come; those that live go on
    void Clear(bool withChildren = true);
    void Emit(int count);
    bool IsAlive(bool withChildren = true) const;  // something can still be seen or come
    bool IsPlaying() const { return state == Playing; }
    bool IsPaused() const { return state == Paused; }
    bool IsEmitting() const;
    float PlaybackTime() const { return time; }
    int Count() const { return int(particles.size()); }

    void Draw(Canvas& canvas) override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Particles;
    struct Particle {
        Vector2 place, speed;  // in the object's space or the world
        float age, life, size, turn, spin, tilt, tumble, side, phase;
        std::uint32_t color;
        std::uint16_t sprite;
        bool mirrored;
    };
    void Advance(float seconds);
    void Begin();
    void Run(float seconds);
    void Move(float seconds);
    void Birth(int count, const Vector2* at = nullptr);  // all round the emitter, or in one place
    struct Cell;
    struct Stand;
    std::vector<Cell> Cells() const;
    Vector3 PlaceOf(const Particle& p, const Stand& stand) const;
    std::array<Vector2, 2> AxesOf(const Particle& p, const Stand& stand) const;
    std::uint32_t ColorOf(const Particle& p) const;
    void PlaceCorners(const Particle& p, const Vector3& middle, const Stand& stand, const Cell& cell,
                      std::vector<Vertex>& corners) const;
    std::vector<Particle> particles;
    enum { Stopped, Playing, Paused } state = Stopped;
    bool emitting = false, fresh = false, begun = false;
    float time = 0, waited = 0, due = 0;
    Vector2 before;  // where the object was
};

}
