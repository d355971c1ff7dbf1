#include "game/battle/battle_utils.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/terms/pet_rank.h"
#include "tests/unit/battle/arena.h"

namespace battle {
namespace {

struct BattleTools : Arena {
    ~BattleTools() override {
        HackToolsForEffector::Get()->UpdateEffectEditorInfo(EffectPathIndex::LifeSteal, shipped);
    }
    static std::string NewEffect(std::string path) {
        Assets::Put(path, ".template.json", R"({"name": "Puff", "components": {"EffectGameObjectItem": {}}})");
        return path;
    }
    EffectEditorInfo shipped = HackToolsForEffector::Get()->GetEffectEditorInfo(EffectPathIndex::LifeSteal);
};

TEST_F(BattleTools, ADrawDependsOnTheSeedAndItsNumberAlone) {
    BattleUtils::InitRandomSeed(40);
    BattleUtils::InsideUnitSphere();
    gameRandom.Value();
    EXPECT_EQ(BattleUtils::RandomRange(0.0f, 1.0f), Random(42).Value());
}

TEST_F(BattleTools, OnlyPlacesOverTheGroundFallOntoIt) {
    EXPECT_EQ(BattleUtils::ClampPositionToGround({5, 7, 1}), Vector3(5, 0, 1));
    EXPECT_EQ(BattleUtils::ClampPositionToGround({500, 7, 1}), Vector3(500, 7, 1));
}

TEST_F(BattleTools, AnEffectJoinsItsProxyUnlessThatHasGone) {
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
    EXPECT_EQ(SpawnEffect(path, {})->Child(0), effect);
    EXPECT_EQ(effect->LocalEulerAngles(), Vector3());
}

TEST_F(BattleTools, HealingEffectsStartThreeTimesInASecondAndAHalf) {
    std::string path = NewEffect("Test/Sip");
    HackToolsForEffector::Get()->UpdateEffectEditorInfo(EffectPathIndex::LifeSteal, {.path = path});
    int arrivals = 0;
    auto spawnFiveAfter = [&](double seconds) {
        Run(seconds);
        for (int i = 0; i < 5; ++i) SpawnEffect(path, {}, [&] { ++arrivals; });
        Frame();
        return arrivals;
    };
    EXPECT_EQ(spawnFiveAfter(2), 3);
    EXPECT_EQ(spawnFiveAfter(1.4), 3);
    EXPECT_EQ(spawnFiveAfter(0.1), 6);
}

TEST(PetRanks, AreThreeTiersOfEachRarity) {
    EXPECT_EQ(PetRankConverter(3).ShowRarity(), items::Rarity::DAMAGED);
    EXPECT_EQ(PetRankConverter(3).ShowTier(), items::EquipmentTier::THREE);
    EXPECT_EQ(PetRankConverter(4).ShowRarity(), items::Rarity::COMMON);
    EXPECT_EQ(PetRankConverter(4).ShowTier(), items::EquipmentTier::ONE);
    EXPECT_THROW(PetRankConverter(0), Error);
}

}
}
