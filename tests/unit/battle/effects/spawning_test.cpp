/*
 * Tests how an effect is spawned through a proxy, recycled and used again, and how spawning thins
 * out healing effects. NewEffect puts a small template among the assets, and SpawnEffect returns
 * the proxy at once. A new effect becomes the proxy's child within a Frame, which is also when the
 * callback reports success.
 */
#include "game/battle/effects/spawning.h"
#include "game/battle/effects/effect_table.h"
#include "tests/unit/battle/arena.h"

namespace battle {
namespace {

struct SpawnedEffects : Arena {
    // The table is reached through a shared instance, so an entry left changed would carry over
    // into later tests.
    ~SpawnedEffects() override {
        HackToolsForEffector::Get()->UpdateEffectEditorInfo(EffectPathIndex::LifeSteal, shipped);
    }
    static std::string NewEffect(std::string path) {
        Assets::Put(path, ".template.json", R"({"name": "Puff", "components": {"EffectGameObjectItem": {}}})");
        return path;
    }
    EffectEditorInfo shipped = HackToolsForEffector::Get()->GetEffectEditorInfo(EffectPathIndex::LifeSteal);
};

TEST_F(SpawnedEffects, AnEffectJoinsItsProxyUnlessThatHasGone) {
    std::string path = NewEffect("Test/Puff");
    int arrivals = 0;
    auto count = [&](bool success, const Ref<GameObject>&) { arrivals += success; };
    auto proxy = SpawnEffect(path, {3, 4}, count);
    Recycle(SpawnEffect(path, {}, count));
    Frame();
    EXPECT_EQ(arrivals, 1);
    auto effect = proxy->Child(0);
    EXPECT_EQ(effect->Position(), Vector3(3, 4));
    effect->SetLocalEulerAngles({0, 0, 180});
    Recycle(effect);
    proxy->Destroy();
    EXPECT_FALSE(effect->Active());
    // No Frame runs before this: the recycled effect is attached at once, with its turn of 180
    // degrees undone.
    EXPECT_EQ(SpawnEffect(path, {})->Child(0), effect);
    EXPECT_EQ(effect->LocalEulerAngles(), Vector3());
}

TEST_F(SpawnedEffects, HealingEffectsStartThreeTimesInASecondAndAHalf) {
    std::string path = NewEffect("Sip");
    HackToolsForEffector::Get()->UpdateEffectEditorInfo(EffectPathIndex::LifeSteal, {.path = path});
    int arrivals = 0;
    auto spawnFiveAfter = [&](double seconds) {
        Run(seconds);
        for (int i = 0; i < 5; ++i) SpawnEffect(path, {}, [&] { ++arrivals; });
        Frame();
        return arrivals;
    };
    // Three of five arrive. 1.4 seconds later the total is still 3, and another 0.1 makes room for
    // three more.
    EXPECT_EQ(spawnFiveAfter(2), 3);
    EXPECT_FALSE(Scenes::Find("Proxy-Sip")) << "nothing stays of those that were left out";
    EXPECT_EQ(spawnFiveAfter(1.4), 3);
    EXPECT_EQ(spawnFiveAfter(0.1), 6);
}

}
}
