#pragma once
#include "game/doors/skill_signals.h"
#include "game/records/items/item_types.h"
#include "game/ui_services/badge.h"

// The red dots of the main screen's buttons, and of the tabs that they lead to.
namespace lobby {
using namespace engine;
using ui_services::AbsButtonNofity;

class MainSceneBtnQuestNotify : public AbsButtonNofity {
    RECORD(MainSceneBtnQuestNotify, AbsButtonNofity)
    bool IsNotify() override;
};

class MainSceneDailyLoginButtonNotify : public AbsButtonNofity {
    RECORD(MainSceneDailyLoginButtonNotify, AbsButtonNofity)
    bool IsNotify() override;
};

class MainSceneButtonEquipmentNotify : public AbsButtonNofity {
    RECORD(MainSceneButtonEquipmentNotify, AbsButtonNofity)
    bool IsNotify() override;
};

// Beside a button that leads into battle: the hero has no weapon in his hand.
class UnarmedNotify : public AbsButtonNofity {
    RECORD(UnarmedNotify, AbsButtonNofity)
    bool IsNotify() override;
};

// A star chest can be opened, on any map.
class AdventureNotify : public AbsButtonNofity {
    RECORD(AdventureNotify, AbsButtonNofity)
    bool IsNotify() override;
};

class EquipmentTabNotify : public AbsButtonNofity {
    RECORD(EquipmentTabNotify, AbsButtonNofity)
    FIELD(items::EquipmentCategory, Category) = items::EquipmentCategory::UNDIFINED;
    bool IsNotify() override;
};

class MainSceneButtonSkillNotify : public AbsButtonNofity {
    RECORD(MainSceneButtonSkillNotify, AbsButtonNofity)
    FIELD(Ref<Label>, lb_points);  // on a badge that covers the dot while there are some to spend
    bool IsNotify() override;
    void CheckIconNotify() override;
};

class SkillPopupTabNotify : public AbsButtonNofity {
    RECORD(SkillPopupTabNotify, AbsButtonNofity)
    FIELD(SkillTabType, type) = SkillTabType::ActiveSkill;
    bool IsNotify() override;
};

class ShopVendorNotify : public AbsButtonNofity {
    RECORD(ShopVendorNotify, AbsButtonNofity)
    bool IsNotify() override;
};

// The vendor's, on the sale that has taken his place.
class SaleNotify : public ShopVendorNotify {
    RECORD(SaleNotify, ShopVendorNotify)
    bool IsNotify() override;
};

// Never shows: another hero is an offer, not a task.
class MainSceneSwitchCharacterButtonNotify : public AbsButtonNofity {
    RECORD(MainSceneSwitchCharacterButtonNotify, AbsButtonNofity)
    bool IsNotify() override { return false; }
};

}
