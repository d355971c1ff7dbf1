/*
 * Runs the same physics queries on the engine's own physics and on Box2D. Both worlds are built
 * from the same blocks and fighters and offer the same five calls, Move, Circle, Ray, Fall and
 * Strike, which the template Step makes in the same order. Each call returns what it found as a
 * number, and the sum is reported, so the two can be checked for doing equal work.
 */
#include "engine/scene/physics.h"
#include "engine/scene/scenes.h"
#include <benchmark/benchmark.h>
#include <box2d/b2_distance.h>
#include <box2d/box2d.h>

using namespace engine;

namespace {

// One step of forty fighters in a crowd: each moves, is pushed out of what it stands in, looks for the ground and
// strikes once.
constexpr int fighters = 40;
struct Block {
    Layer layer;
    Vector2 center, half;
};
// Centres and half sizes: the first block reaches from y = -2 to 0, so its top is the ground.
const Block blocks[] = {{Layer::HardBlock, {16, -1}, {60, 1}},        {Layer::HardBlock, {-3, 5}, {1, 10}},
                        {Layer::HardBlock, {33, 5}, {1, 10}},         {Layer::Gate, {30.5f, 4}, {0.5f, 4}},
                        {Layer::SoftBlock, {6, 1.5f}, {1, 0.2f}},     {Layer::SoftBlock, {11, 2}, {2, 0.2f}},
                        {Layer::HardBlock, {18, 0.5f}, {0.5f, 0.5f}}, {Layer::HardBlock, {23, 0.5f}, {0.5f, 0.5f}}};
// Fighters are on NormalEntity, which isn't in this mask, so circles, rays and falls meet only the
// blocks.
const LayerMask walkable = Mask(Layer::Default, Layer::HardBlock, Layer::SoftBlock, Layer::Gate);
// Fighters stand 0.7 apart and drift by 0.02 a step, starting over after fifty steps. Every third
// one hangs 0.3 above the ground. Fighter 4 in step 60 is at (2.8 + 0.2, 0).
Vector2 Place(int fighter, int step) {
    return {float(fighter) * 0.7f + 0.02f * float(step % 50), fighter % 3 ? 0 : 0.3f};
}

struct Ours {
    Region region;
    // Has to be declared after the region and is set before the constructor's body runs, so the
    // boxes are made in this region and not in the previous one.
    Region* before = std::exchange(Region::Current(), &region);
    std::vector<Ref<GameObject>> bodies;
    Ours() {
        for (auto& b : blocks) Box(b.layer, b.half)->SetLocalPosition(b.center);
        for (int i = 0; i < fighters; ++i) {
            bodies.push_back(Box(Layer::NormalEntity, {0.4f, 0.9f}));
            // Lifts the box by half its height, so that the object's position is at the fighter's
            // feet.
            bodies.back()->Get<BoxCollider>()->SetCenter({0, 0.9f, 0});
        }
    }
    ~Ours() {
        for (auto& root : std::vector(Scenes::Roots())) root->Destroy();
        Region::Current() = before;
    }
    static Ref<GameObject> Box(Layer layer, Vector2 half) {
        auto object = GameObject::New("");
        object->layer = layer;
        object->Add<BoxCollider>()->SetSize({half.x * 2, half.y * 2, 1});
        return object;
    }
    void Move(int i, Vector2 to) { bodies[std::size_t(i)]->SetPosition(to); }
    // Finds the blocks that touch the circle, then casts a tiny sphere from its centre to the
    // closest point of each. A block counts 10 if the cast hits it and 1 if it doesn't, so the sum
    // also shows how the casts went.
    int Circle(Vector2 at, float radius) {
        int found = 0;
        for (auto& c : Physics::OverlapSphere(at, radius, walkable)) {
            auto way = c->ClosestPoint(at) - Vector3(at);
            // For the length of one cast the block is alone on this layer, so no other block can
            // be hit in its place. Its own layer must be back before the next query looks for it.
            auto layer = std::exchange(c->gameObject->layer, Layer::TempCast);
            found += Physics::SphereCast(at, 0.01f, way, way.Length() + 0.01f, Mask(Layer::TempCast)) ? 10 : 1;
            c->gameObject->layer = layer;
        }
        return found;
    }
    int Ray(Vector2 from, Vector2 way) { return bool(Physics::Raycast(from, way, way.Length(), walkable)); }
    int Fall(Vector2 from, float radius) { return bool(Physics::SphereCast(from, radius, {0, -1, 0}, 50, walkable)); }
    int Strike(Vector2 at, Vector2 half) { return int(Physics::OverlapBox(at, {half.x, half.y, 1}).size()); }
};

struct Peer {
    b2World world{{0, 0}};
    std::vector<b2Body*> bodies;
    Peer() {
        for (auto& b : blocks) Box(b.layer, b.half, {0, 0})->SetTransform({b.center.x, b.center.y}, 0);
        for (int i = 0; i < fighters; ++i) bodies.push_back(Box(Layer::NormalEntity, {0.4f, 0.9f}, {0, 0.9f}));
        // No further steps are taken while measuring: SetTransform already updates the places that
        // queries search.
        world.Step(0.02f, 0, 0);
    }
    b2Body* Box(Layer layer, Vector2 half, b2Vec2 center) {
        b2BodyDef def;
        def.type = b2_kinematicBody;
        auto* body = world.CreateBody(&def);
        b2PolygonShape shape;
        shape.SetAsBox(half.x, half.y, center, 0);
        b2FixtureDef fixture;
        fixture.shape = &shape;
        fixture.isSensor = true;
        // The category has sixteen bits, so a layer needs a number below 16 to keep its bit.
        fixture.filter.categoryBits = std::uint16_t(1 << int(layer));
        body->CreateFixture(&fixture);
        return body;
    }
    void Move(int i, Vector2 to) { bodies[std::size_t(i)]->SetTransform({to.x, to.y}, 0); }

    // The world's query offers whatever has a bounding box near the area. This keeps those on a
    // wanted layer whose shapes really overlap, and returns true so that the search goes on.
    struct Found : b2QueryCallback {
        const b2Shape* shape;
        b2Transform place;
        unsigned layers;
        std::vector<b2Fixture*> all;
        bool ReportFixture(b2Fixture* f) override {
            if (f->GetFilterData().categoryBits & layers &&
                b2TestOverlap(shape, 0, f->GetShape(), 0, place, f->GetBody()->GetTransform()))
                all.push_back(f);
            return true;
        }
    };
    std::vector<b2Fixture*> Overlap(const b2Shape& shape, Vector2 at, unsigned layers) {
        Found found;
        found.shape = &shape;
        found.layers = layers;
        found.place.Set({at.x, at.y}, 0);
        b2AABB area;
        shape.ComputeAABB(&area, found.place, 0);
        world.QueryAABB(&found, area);
        return std::move(found.all);
    }
    struct Nearest : b2RayCastCallback {
        unsigned layers;
        b2Fixture* only = nullptr;
        bool hit = false;
        float ReportFixture(b2Fixture* f, const b2Vec2&, const b2Vec2&, float part) override {
            // With -1 Box2D passes over the fixture and leaves the ray as it is. Returning the
            // fraction below cuts the ray there, so only nearer hits can follow. When one fixture
            // is asked for, the layers aren't looked at.
            if (only ? f != only : !(f->GetFilterData().categoryBits & layers)) return -1;
            hit = true;
            return part;
        }
    };
    int Circle(Vector2 at, float radius) {
        b2CircleShape circle;
        circle.m_radius = radius;
        int found = 0;
        for (auto* f : Overlap(circle, at, walkable)) {
            b2DistanceInput input;
            b2CircleShape point;
            input.proxyA.Set(f->GetShape(), 0);
            input.proxyB.Set(&point, 0);
            input.transformA = f->GetBody()->GetTransform();
            input.transformB.Set({at.x, at.y}, 0);
            input.useRadii = false;
            b2SimplexCache cache{};
            b2DistanceOutput output;
            b2Distance(&output, &cache, &input);
            // The centre lies inside the block, so there is no direction to cast in, and the
            // division below would be by zero.
            if (output.distance == 0) {
                ++found;
                continue;
            }
            Nearest nearest;
            nearest.only = f;
            // The ray ends 0.01 behind the surface, so that it crosses it. From (0, 1) to a
            // closest point (0, 0) it goes on to (0, -0.01).
            world.RayCast(&nearest, {at.x, at.y},
                          output.pointA + 0.01f / output.distance * (output.pointA - output.pointB));
            found += nearest.hit ? 10 : 1;
        }
        return found;
    }
    int Ray(Vector2 from, Vector2 way) {
        Nearest nearest;
        nearest.layers = walkable;
        world.RayCast(&nearest, {from.x, from.y}, {from.x + way.x, from.y + way.y});
        return nearest.hit;
    }
    struct Swept : b2QueryCallback {
        b2ShapeCastInput input;
        unsigned layers;
        // A hit gives a part of the way between 0 and 1, so 2 means that nothing was hit.
        float least = 2;
        bool ReportFixture(b2Fixture* f) override {
            if (!(f->GetFilterData().categoryBits & layers)) return true;
            input.proxyA.Set(f->GetShape(), 0);
            input.transformA = f->GetBody()->GetTransform();
            b2ShapeCastOutput output;
            if (b2ShapeCast(&output, &input)) least = std::min(least, output.lambda);
            return true;
        }
    };
    int Fall(Vector2 from, float radius) {
        b2CircleShape circle;
        circle.m_radius = radius;
        Swept swept;
        swept.layers = walkable;
        swept.input.proxyB.Set(&circle, 0);
        swept.input.transformB.Set({from.x, from.y}, 0);
        swept.input.translationB = {0, -50};
        // The area covers the whole way down. From y = 0.55 with a radius of 0.4975 it reaches
        // from -49.9475 to 1.0475.
        world.QueryAABB(&swept, {{from.x - radius, from.y - 50 - radius}, {from.x + radius, from.y + radius}});
        return swept.least <= 1;
    }
    int Strike(Vector2 at, Vector2 half) {
        b2PolygonShape box;
        box.SetAsBox(half.x, half.y);
        return int(Overlap(box, at, ~0u).size());
    }
};

// Each fighter makes nine circle queries, one fall, four rays and one strike, so a step has six
// hundred queries besides the moves. Odd fighters look and strike to the right, even ones to the
// left.
template <class World>
void Step(benchmark::State& state) {
    World world;
    int step = 0, found = 0;
    for (auto _ : state) {
        ++step;
        for (int i = 0; i < fighters; ++i) {
            Vector2 at = Place(i, step);
            world.Move(i, at);
            for (int pass = 0; pass < 3; ++pass)
                for (float y : {0.45f, 1.0f, 1.5f}) found += world.Circle(at + Vector2{0, y}, 0.5f);
            found += world.Fall(at + Vector2{0, 0.55f}, 0.4975f);
            for (float x : {-0.1f, 0.0f, 0.1f}) found += world.Ray(at + Vector2{x, 0.2f}, {0, -50});
            found += world.Ray(at + Vector2{0, 1}, {i % 2 ? 1.5f : -1.5f, 0});
            found += world.Strike(at + Vector2{i % 2 ? 1.0f : -1.0f, 1}, {1, 0.8f});
        }
    }
    state.counters["found"] = double(found) / double(state.iterations());
}

BENCHMARK(Step<Ours>)->Name("queries_of_forty_fighters/ours")->Unit(benchmark::kMicrosecond);
BENCHMARK(Step<Peer>)->Name("queries_of_forty_fighters/peer")->Unit(benchmark::kMicrosecond);

}
