/*
 * Holds the shipped effect table against the templates it names. Each test reads records by their
 * place in EffectPathIndex and loads the real assets, so a renamed template or a forgotten field
 * shows up here and not in a battle.
 */
#include "engine/render/particles.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/effect_table.h"
#include "tests/unit/stage.h"

namespace battle {
namespace {

using enum EffectPathIndex;

struct EffectTable : Stage {
    static const EffectEditorInfo& Info(EffectPathIndex index) {
        return HackToolsForEffector::Get()->GetEffectEditorInfo(index);
    }
};

TEST_F(EffectTable, EveryPlaceHasATemplateThatCanBePooled) {
    for (auto index : EnumMembers<EffectPathIndex>()) {
        auto source = Assets::Load<GameObject>(Info(index).path);
        EXPECT_TRUE(source && source->Get<EffectGameObjectItem>()) << ToText(index) << ": " << Info(index).path;
    }
}

// These are effects that no other code takes away. The copy is hung on a holder, which must be
// gone as well within three seconds; otherwise such objects would pile up during a battle.
TEST_F(EffectTable, WhatNobodyEndsEndsByItself) {
    for (auto index : {BeingHitPath, BeingHitMonsterPath, BeHitImmune, Dodge, DamageBlock, HpLoop, HpPerHit, HpPerKill,
                       LifeSteal, HpPerSecond, KnockdownModifierBegin, InstantDeathFx, WeaknessFx, BlastWave,
                       Resurrection, LevelUpInDungeon, SoulHit, Char_1_SpawnFx}) {
        auto holder = GameObject::New("Holder");
        Copy(Assets::Load<GameObject>(Info(index).path), holder);
        Run(3);
        EXPECT_FALSE(holder) << ToText(index);
    }
}

TEST_F(EffectTable, WhatIsPlayedByFramesHasADuration) {
    // Pairs are first and last place, both included, and go by the enum's numbers. A place
    // inserted between the two is therefore checked too, and one moved out of the range no longer
    // is.
    for (auto [first, last] : {std::pair{HolyStartup, HolyRecovery},
                               {WarcryStartup, BleedRecovery},
                               {CcImmune, CcImmune},
                               {InnateFighterFx, BestFriendFx},
                               {SilentFx, SilentFx},
                               {KillIndicator, KillIndicator},
                               {CcImmuneStartup, DamageReductionDown}})
        for (int place = int(first); place <= int(last); ++place)
            EXPECT_GT(Info(EffectPathIndex(place)).durationInFrames, 0) << Info(EffectPathIndex(place)).name;
}

}
}
