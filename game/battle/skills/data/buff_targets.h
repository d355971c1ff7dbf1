#pragma once
#include "engine/core/math.h"
#include "game/battle/skills/core/skill_terms.h"
#include "game/battle/skills/data/authored_terms.h"

namespace battle {

// Whom a buff reaches. The class must be the one that `targetMode` names.
struct BuffTargetModeInfoConfig : Object {
    RECORD(BuffTargetModeInfoConfig)
    FIELD(std::string, targetMode, NameOf<BuffTargetMode>{});
    BuffTargetMode ShowTargetMode() const { return ToEnum<BuffTargetMode>(targetMode); }
};
struct SelfBuffTargetModeInfoConfig : BuffTargetModeInfoConfig {
    RECORD(SelfBuffTargetModeInfoConfig, BuffTargetModeInfoConfig)
    static constexpr BuffTargetMode kind = BuffTargetMode::Self;
    SelfBuffTargetModeInfoConfig() { targetMode = "Self"; }
};
struct AoeBuffTargetModeInfoConfig : BuffTargetModeInfoConfig {
    RECORD(AoeBuffTargetModeInfoConfig, BuffTargetModeInfoConfig)
    static constexpr BuffTargetMode kind = BuffTargetMode::Aoe;
    FIELD(Vector2, relativePositionToCaster);
    FIELD(float, radius) = 0;
};
struct AllyBuffTargetModeInfoConfig : BuffTargetModeInfoConfig {
    RECORD(AllyBuffTargetModeInfoConfig, BuffTargetModeInfoConfig)
    static constexpr BuffTargetMode kind = BuffTargetMode::Ally;
    FIELD(Vector2, relativePositionToCaster);
    FIELD(float, radius) = 0;
};
struct AllyBoxBuffTargetModeInfoConfig : BuffTargetModeInfoConfig {
    RECORD(AllyBoxBuffTargetModeInfoConfig, BuffTargetModeInfoConfig)
    static constexpr BuffTargetMode kind = BuffTargetMode::AllyBox;
    FIELD(Vector2, relativePositionToCaster);
    FIELD(Vector2, size);
};
struct EnemyBuffTargetModeInfoConfig : BuffTargetModeInfoConfig {
    RECORD(EnemyBuffTargetModeInfoConfig, BuffTargetModeInfoConfig)
    static constexpr BuffTargetMode kind = BuffTargetMode::Enemy;
    FIELD(Vector2, relativePositionToCaster);
    FIELD(float, radius) = 0;
};
struct EnemyBoxBuffTargetModeInfoConfig : BuffTargetModeInfoConfig {
    RECORD(EnemyBoxBuffTargetModeInfoConfig, BuffTargetModeInfoConfig)
    static constexpr BuffTargetMode kind = BuffTargetMode::EnemyBox;
    FIELD(Vector2, relativePositionToCaster);
    FIELD(Vector2, size);
};

template <class Mode>
Ref<Mode> MakeTargetModeConfig() {
    auto mode = Make<Mode>();
    mode->targetMode = ToText(Mode::kind);
    return mode;
}

}
