#pragma once
#include "engine/scene/tween.h"
#include "game/battle/terms/damage_terms.h"

namespace battle {
using namespace engine;

struct FlashInfo {
    RECORD(FlashInfo)
    FIELD(FlashType, type) = FlashType::Damage_Physical;
    FIELD(Curve, curve);  // its strength, over a time from 0 to 1
    FIELD(float, duration) = 0.2f;
    FIELD(Color, color);
};

// How fighters flash.
// TODO(dungeon): the styles of the combat text
class HUDConfig : public Object {
    RECORD(HUDConfig)
    FIELD(std::vector<FlashInfo>, setFlash);
    const FlashInfo* GetFlashInfoByType(FlashType type) const;  // may be none
};

}
