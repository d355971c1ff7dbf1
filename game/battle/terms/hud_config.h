#pragma once
#include "engine/scene/tween.h"
#include "game/battle/terms/damage_terms.h"

namespace engine {
class Label;
}

namespace battle {
using namespace engine;

struct FlashInfo {
    RECORD(FlashInfo)
    FIELD(FlashType, type) = FlashType::Damage_Physical;
    FIELD(Curve, curve);  // its strength, over a time from 0 to 1
    FIELD(float, duration) = 0.2f;
    FIELD(Color, color);
};

ENUM(HUDTextType, DMG = 0, CRIT_DMG, DMG_ON_CHARACTER, EQUIPMENT_NAME_DAMAGED, EQUIPMENT_NAME_COMMON,
     EQUIPMENT_NAME_MAGIC, EQUIPMENT_NAME_RARE, EQUIPMENT_NAME_LEGENDARY, IMMUNE, HEAL, NOTIFY_OBTAIN_EQUIPMENT,
     DMG_MAGICAL, DMG_PURE, IGNORE_DEF, IGNORE_DEF_CRIT, DODGE, BLOCK_ON_CHARACTER, BLOCK_ON_MOB, MISS, CORPSE_NAME,
     ARENA_TIER_BRONZE, ARENA_TIER_SILVER, ARENA_TIER_GOLD, ARENA_TIER_PLATINUM, ARENA_TIER_DIAMOND,
     ARENA_TIER_CHAMPION, ARCANE_FORM_DURATION_DEDUCT, EQUIPMENT_NAME_ULTIMATE)
ENUM(HUDTextGroupType, NONE = 0, HP, BUFF, DEBUFF, EQUIPMENT, ARENA)

struct HUDTextInfo {
    RECORD(HUDTextInfo)
    FIELD(HUDTextType, type) = HUDTextType::DMG;
    FIELD(HUDTextGroupType, groupType) = HUDTextGroupType::NONE;
    FIELD(Color, color);
    FIELD(Color, outlineColor) = Color{0, 0, 0, 1};
    FIELD(Color, gradientTop);
    FIELD(Color, gradientBot) = Color{0, 0, 0, 1};
    FIELD(int, size) = 14;
    FIELD(int, outlineSize) = 1;
    FIELD(float, opacity) = 1;
    void ApplyTo(Label& label) const;
};

// How fighters flash, and how names and numbers are written.
class HUDConfig : public Object {
    RECORD(HUDConfig)
    FIELD(std::vector<FlashInfo>, setFlash);
    FIELD(std::vector<HUDTextInfo>, sets);
    const HUDTextInfo* GetHUDTextInfo(HUDTextType type) const;  // may be none
    const FlashInfo* GetFlashInfoByType(FlashType type) const;  // may be none

    // For editors. Each adds the default, unless that type is there.
    bool HasType(HUDTextType type) const { return GetHUDTextInfo(type); }
    void AddNewHUDTextInfo(HUDTextType type, HUDTextGroupType group);
    void AddNewFlashInfo(FlashType type);
};

}
