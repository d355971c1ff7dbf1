#pragma once
#include "engine/scene/scene.h"
#include "game/battle/terms/damage_terms.h"
#include "game/battle/world/entity.h"

namespace battle {

class CachingComponent;

ENUM(HpBarType, NONE = 0, SMALL, MEDIUM)
ENUM(HUDTextType, DMG = 0, CRIT_DMG, DMG_ON_CHARACTER, EQUIPMENT_NAME_DAMAGED, EQUIPMENT_NAME_COMMON,
     EQUIPMENT_NAME_MAGIC, EQUIPMENT_NAME_RARE, EQUIPMENT_NAME_LEGENDARY, IMMUNE, HEAL, NOTIFY_OBTAIN_EQUIPMENT,
     DMG_MAGICAL, DMG_PURE, IGNORE_DEF, IGNORE_DEF_CRIT, DODGE, BLOCK_ON_CHARACTER, BLOCK_ON_MOB, MISS, CORPSE_NAME,
     ARENA_TIER_BRONZE, ARENA_TIER_SILVER, ARENA_TIER_GOLD, ARENA_TIER_PLATINUM, ARENA_TIER_DIAMOND,
     ARENA_TIER_CHAMPION, ARCANE_FORM_DURATION_DEDUCT, EQUIPMENT_NAME_ULTIMATE)

struct ChangeHpParameter {
    DamageType damageType = DamageType::Physical;
    float healthChangeAmount = 0, curHp = 0, maxHp = 0;
    bool isCritical = false, isHealer = false, isIgnoreDef = false, isBlock = false, isMiss = false;
    bool displayText = true;  // else only the bar changes
    float beHitVfxOffsetOnXAxis = 0;
};

// What stands over a fighter's head: his health bar, his name and the combat text.
// TODO(dungeon): the view that shows them
class HUDMediatorComponent : public IComponent {
public:
    HUDMediatorComponent(float maxHealth, float curHealth, Ref<GameObject> pivot, HpBarType hpBarType, bool isAlly);

    void ChangeHp(const ChangeHpParameter& change);
    void UpdateHpBar(float curHp, float maxHp) { hpFraction = maxHp > 0 ? curHp / maxHp : 0; }
    void ShowEffectText(const std::string& text, HUDTextType style) { onEffectText(text, style); }
    void SetIsAlly(bool on) { isAlly = on; }
    void SetDisplayHp(bool on) { displayHp = on; }
    void DisplayName(std::string text) { name = std::move(text); }
    void ChangeTargetTo(const Ref<CachingComponent>& caching);
    void Remove() { isRemoved = true; }

    // What there is to show.
    CallbackList<ChangeHpParameter> onChangeHp;
    CallbackList<std::string, HUDTextType> onEffectText;
    Ref<GameObject> pivot;
    HpBarType hpBarType;
    float hpFraction;
    std::string name;
    bool isAlly, displayHp = true, isRemoved = false;
};

// The pointer to a monster or item beyond the edge of the screen.
// TODO(dungeon): its marker and DungeonNavigationSystem
class MonsterNavigatorComponent : public IComponent {
public:
    explicit MonsterNavigatorComponent(bool disableWhenClearStage) : disableWhenClearStage(disableWhenClearStage) {}
    void Remove() { isRemoved = true; }
    const bool disableWhenClearStage;
    bool isRemoved = false;
};

}
