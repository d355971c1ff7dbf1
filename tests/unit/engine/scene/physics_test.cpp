#include "engine/scene/physics.h"
#include "engine/core/random.h"
#include "tests/unit/stage.h"

using namespace engine;

namespace {

struct PhysicsTest : Stage {
    Ref<BoxCollider> Wall(Vector3 place, Vector3 size, Layer layer = Layer::HardBlock, const char* name = "wall") {
        auto object = GameObject::New(name, root);
        object->layer = layer;
        object->SetLocalPosition(place);
        auto box = object->Add<BoxCollider>();
        box->SetSize(size);
        return box;
    }
    static std::string Names(const std::vector<Ref<Collider>>& found) {
        std::string names;
        for (auto& c : found) names += c->gameObject->name + " ";
        return names;
    }
};

}

TEST_F(PhysicsTest, CastsTellWhatTheyMeetFirst) {
    Wall({0, -1, 0}, {100, 2, 2}, Layer::HardBlock, "bottom");
    Wall({5, 2, 0}, {1, 4, 2}, Layer::Gate, "gate");
    auto ground = Physics::SphereCast({0, 0.55f, 0}, 0.4975f, {0, -1, 0});
    EXPECT_EQ(ground.collider->gameObject->name, "bottom");
    EXPECT_NEAR(ground.distance, 0.0525f, 1e-5f);
    EXPECT_EQ(ground.normal, Vector3(0, 1, 0));
    EXPECT_NEAR(ground.point.y, 0, 1e-5f);

    auto ahead =
        Physics::Raycast({0, 0, 0}, {3, 0, 0}, 4.6f, Mask(Layer::Gate, Layer::HardBlock));  // from feet on the floor
    EXPECT_EQ(ahead.collider->gameObject->name, "gate");
    EXPECT_FLOAT_EQ(ahead.distance, 4.5f);
    EXPECT_EQ(ahead.normal, Vector3(-1, 0, 0));
    EXPECT_FALSE(Physics::Raycast({0, 0, 0}, {3, 0, 0}, 4.4f));
    EXPECT_FALSE(Physics::Raycast({0, 1, 0}, {1, 0, 0}, Physics::endless, Mask(Layer::HardBlock)));
    EXPECT_FALSE(Physics::Raycast({0, 1, 1.5f}, {1, 0, 0}));  // passes beside the gate
    EXPECT_FALSE(Physics::Raycast({0, 1, 0}, {}));
    EXPECT_FALSE(Physics::Raycast({0, 0.00001f, 0}, {1, -1, 0}, 2)) << "it starts on the floor";
    EXPECT_FALSE(Physics::SphereCast({0, -0.3f, 0}, 0.01f, {0, 1, 0})) << "it starts inside";
}

TEST_F(PhysicsTest, QueriesSeeEveryChangeAtOnce) {
    auto box = Wall({0, 0, 0}, {2, 2, 2});
    auto object = box->gameObject;
    auto at = [](float x, float y) { return !Physics::OverlapSphere({x, y, 0}, 0.1f, Mask(Layer::HardBlock)).empty(); };
    EXPECT_TRUE(at(0.9f, 0));
    box->SetCenter({3, 0, 0});
    EXPECT_TRUE(at(3, 0) && !at(0, 0));
    object->SetLocalEulerAngles({0, 180, 0});
    EXPECT_TRUE(at(-3, 0) && !at(3, 0));
    object->SetLocalEulerAngles({});
    object->SetLocalScale({-2, 1, 1});
    EXPECT_TRUE(at(-7.9f, 0) && !at(-7.9f, 1.2f));
    object->SetLocalScale({1, 1, 1});
    object->SetLocalEulerAngles({0, 0, 90});
    EXPECT_TRUE(at(0, 3));
    root->SetLocalPosition({10, 0, 0});
    EXPECT_TRUE(at(10, 3));
    EXPECT_FLOAT_EQ(box->WorldBounds().most.y, 4);
    box->SetSize({6, 2, 2});
    EXPECT_TRUE(at(10, 5.9f));
    object->SetParent(GameObject::New("elsewhere"), false);
    EXPECT_TRUE(at(0, 3) && !at(10, 3));
    object->SetParent(root, false);

    object->layer = Layer::TempCast;
    EXPECT_FALSE(at(10, 3));
    object->layer = Layer::HardBlock;
    box->SetEnabled(false);
    EXPECT_FALSE(at(10, 3));
    root->SetLocalPosition({20, 0, 0});
    box->SetEnabled(true);
    EXPECT_TRUE(at(20, 3) && !at(10, 3));
    root->SetActive(false);
    EXPECT_FALSE(at(20, 3));
    root->SetActive(true);
    EXPECT_TRUE(at(20, 3));
    object->Destroy();
    EXPECT_FALSE(at(20, 3));
}

TEST_F(PhysicsTest, OverlapsReachIntoTheDepthAndKeepTheirOrder) {
    Wall({3, 0, 0}, {2.4f, 1, 0.2f}, Layer::Corpse, "c");
    Wall({1, 0, 0}, {1, 1, 0.2f}, Layer::NormalEntity, "a")->isTrigger = true;
    Wall({0, 0, 1.5f}, {1, 1, 1.2f}, Layer::NormalEntity, "b");
    Wall({0, 0, 3}, {1, 1, 1}, Layer::NormalEntity, "far");
    EXPECT_EQ(Names(Physics::OverlapBox({0, 0, 0}, {2, 1, 1})), "c a b ");
    EXPECT_EQ(Names(Physics::OverlapBox({0, 0, 0}, {1.7f, 1, 1})), "a b ");
    EXPECT_EQ(Names(Physics::OverlapBox({0, 0, 0}, {3, 0.1f, 1}, Quaternion::Euler({0, 0, 90}),
                                        Mask(Layer::Corpse, Layer::NormalEntity))),
              "b ");
    EXPECT_EQ(Names(Physics::OverlapSphere({0, 0, 0}, 0.6f)), "a ");
}

// Casts, overlaps and closest points are computed in different ways and have to agree about shapes of all kinds.
TEST_F(PhysicsTest, ASphereStopsWhereItTouches) {
    Random random(7);
    auto draw = [&](float from, float to) { return random.Range(from, to); };
    int hits = 0;
    for (int round = 0; round < 600; ++round) {
        auto object = GameObject::New("shape", root);
        object->SetLocalEulerAngles({0, round % 4 == 0 ? 180.0f : 0.0f, draw(0, 360)});
        object->SetLocalScale({draw(0.5f, 2), draw(0.5f, 2), 1});
        if (round % 3 == 0) object->Add<BoxCollider>()->SetSize({draw(0.2f, 4), draw(0.2f, 4), 1});
        else if (round % 3 == 1) object->Add<SphereCollider>()->SetRadius(draw(0.2f, 2));
        else object->Add<CapsuleCollider>()->SetShape(0.5f, draw(0.5f, 5), round % 2);
        auto shape = object->Get<Collider>();
        Vector3 from{draw(-8, 8), draw(-8, 8), 0}, way = (Vector3{draw(-3, 3), draw(-3, 3), 0} - from).Normalized();
        float radius = round % 5 ? draw(0.05f, 1) : 0;
        bool touching = !Physics::OverlapSphere(from, radius + 0.001f).empty();
        auto hit = Physics::SphereCast(from, radius, way);
        if (touching) EXPECT_FALSE(hit && hit.distance < 0.001f);
        else if (hit) {
            ++hits;
            EXPECT_TRUE(Physics::OverlapSphere(from + way * (hit.distance - 0.01f), radius).empty() ||
                        std::abs(Dot(way, hit.normal)) < 0.1f)
                << round;
            EXPECT_FALSE(Physics::OverlapSphere(from + way * hit.distance, radius + 0.001f).empty()) << round;
            EXPECT_NEAR(Distance(shape->ClosestPoint(from + way * hit.distance), hit.point), 0, 0.01f) << round;
            EXPECT_NEAR(hit.normal.Length(), 1, 0.001f);
        } else
            for (float gone = 0; gone < 20; gone += 0.05f)
                EXPECT_TRUE(Physics::OverlapSphere(from + way * gone, std::max(radius - 0.001f, 0.0f)).empty())
                    << round;
        object->Destroy();
    }
    EXPECT_GT(hits, 200);
}
