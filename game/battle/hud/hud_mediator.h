#pragma once
#include "game/battle/terms/hud_config.h"
#include "game/battle/world/entity.h"

namespace battle {

class CachingComponent;
class HUDView;
class MonsterNavigatorView;

ENUM(HpBarType, NONE = 0, SMALL, MEDIUM)

struct ChangeHpParameter {
    DamageType damageType = DamageType::Physical;
    float healthChangeAmount = 0, curHp = 0, maxHp = 0;
    bool isCritical = false, isHealer = false, isIgnoreDef = false, isBlock = false, isMiss = false;
    bool displayText = true;  // else only the bar changes
    bool isByHelper = false;  // not by the player's hero: less is made of it
    float beHitVfxOffsetOnXAxis = 0;
};

// The battle's way to what stands over a fighter's head: his health bar, his name and the combat text.
// In a battle without a HUDConfigInScene nothing is shown.
class HUDMediatorComponent : public IComponent {
public:
    HUDMediatorComponent(float maxHealth, float curHealth, Ref<GameObject> pivot, HpBarType hpBarType, bool isAlly);

    void SetIsAlly(bool on);
    void DisplayName(std::string text);
    void ChangeTargetTo(const Ref<CachingComponent>& caching);

    void ChangeHp(const ChangeHpParameter& change);
    void UpdateHpBar(float curHp, float maxHp);
    void SetDisplayHp(bool on);
    void ShowEffectText(const std::string& text, HUDTextType style);
    void AddObjectOnHead(const std::vector<Ref<GameObject>>& objects, const std::string& text);  // a speech bubble
    void RemoveBarAndName();  // of a fighter who falls
    void Remove();

    // What it was told.
    CallbackList<ChangeHpParameter> onChangeHp;
    CallbackList<std::string, HUDTextType> onEffectText;
    Ref<GameObject> pivot;
    std::string name;
    bool isAlly;

    Ref<HUDView> view;  // may be none
};

// The arrow at the edge of the screen towards a monster or item beyond it.
class MonsterNavigatorComponent : public IComponent {
public:
    explicit MonsterNavigatorComponent(bool disableWhenClearStage);
    const bool disableWhenClearStage;

    void Show(float outOfViewX);  // in widths of the screen; negative on the left
    void Hide();
    void Remove();

private:
    Ref<MonsterNavigatorView> view;
};

}
