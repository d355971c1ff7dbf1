#include "game/battle/hud/hud_mediator.h"
#include "game/battle/hud/caching_component.h"

namespace battle {

HUDMediatorComponent::HUDMediatorComponent(float maxHealth, float curHealth, Ref<GameObject> pivot, HpBarType hpBarType,
                                           bool isAlly)
    : pivot(std::move(pivot)), hpBarType(hpBarType), isAlly(isAlly) {
    UpdateHpBar(curHealth, maxHealth);
}

void HUDMediatorComponent::ChangeHp(const ChangeHpParameter& change) {
    displayHp = true;
    UpdateHpBar(change.curHp, change.maxHp);
    onChangeHp(change);
}

void HUDMediatorComponent::ChangeTargetTo(const Ref<CachingComponent>& caching) { pivot = caching->GetHeadPivot(); }

}
