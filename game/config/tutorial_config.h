#pragma once
#include "engine/core/describe.h"

namespace config {
using namespace engine;

// Settings/TutorialConfig. Buffs are percents, delays and durations seconds.
class TutorialConfig : public Object {
    RECORD(TutorialConfig)
    FIELD(float, blaskMaskAlpha) = 0.8f;  // behind a dialog

    // What the hero wears in the first dungeon; a set below 2 is none.
    FIELD(int, cosmeticSetId) = 10004;
    FIELD(int, wingVisualId) = 200022;

    FIELD(int, attackOverride) = 200;
    FIELD(float, chacterHpBuff) = 10;
    FIELD(float, bossHpBuff) = 0.5f;
    FIELD(float, treantHpBuff) = -50;
    FIELD(float, spierHpEnableUltimate) = 0.95f;  // the share of her health at which the boss calls her brood
    FIELD(float, delaySpawnBossAfterClearStage) = 2;
    FIELD(float, delayShowDialogAfterSpiderAppear) = 0.8f;
    FIELD(float, delayShowSkill23) = 1;
    FIELD(float, bossAppearFadeInDuration) = 2;
    FIELD(float, bossAppearFadeOutDuration) = 2;
};

}
