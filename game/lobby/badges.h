#pragma once
#include "game/doors/skill_signals.h"
#include "game/records/items/item_types.h"
#include "game/ui_services/badge.h"

// The red dots of the main screen's buttons, and of the tabs that they lead to.
namespace lobby {
using namespace engine;
using ui_services::AbsButtonNotify;

class MainSceneBtnQuestNotify : public AbsButtonNotify {
    RECORD(MainSceneBtnQuestNotify, AbsButtonNotify)
    bool IsNotify() override;
};

class MainSceneDailyLoginButtonNotify : public AbsButtonNotify {
    RECORD(MainSceneDailyLoginButtonNotify, AbsButtonNotify)
    bool IsNotify() override;
};

class MainSceneButtonEquipmentNotify : public AbsButtonNotify {
    RECORD(MainSceneButtonEquipmentNotify, AbsButtonNotify)
    bool IsNotify() override;
};

// Beside a button that leads into battle: the hero has no weapon in his hand.
class UnarmedNotify : public AbsButtonNotify {
    RECORD(UnarmedNotify, AbsButtonNotify)
    bool IsNotify() override;
};

// A star chest can be opened, on any map.
class AdventureNotify : public AbsButtonNotify {
    RECORD(AdventureNotify, AbsButtonNotify)
    bool IsNotify() override;
};

class EquipmentTabNotify : public AbsButtonNotify {
    RECORD(EquipmentTabNotify, AbsButtonNotify)
    FIELD(items::EquipmentCategory, Category) = items::EquipmentCategory::UNDEFINED;
    bool IsNotify() override;
};

class MainSceneButtonSkillNotify : public AbsButtonNotify {
    RECORD(MainSceneButtonSkillNotify, AbsButtonNotify)
    FIELD(Ref<Label>, lb_points);  // on a badge that covers the dot while there are some to spend
    bool IsNotify() override;
    void CheckIconNotify() override;
};

class SkillPopupTabNotify : public AbsButtonNotify {
    RECORD(SkillPopupTabNotify, AbsButtonNotify)
    FIELD(SkillTabType, type) = SkillTabType::ActiveSkill;
    bool IsNotify() override;
};

class ShopVendorNotify : public AbsButtonNotify {
    RECORD(ShopVendorNotify, AbsButtonNotify)
    bool IsNotify() override;
};

// The vendor's, on the sale that has taken his place.
class SaleNotify : public ShopVendorNotify {
    RECORD(SaleNotify, ShopVendorNotify)
    bool IsNotify() override;
};

// Never shows: another hero is an offer, not a task.
class MainSceneSwitchCharacterButtonNotify : public AbsButtonNotify {
    RECORD(MainSceneSwitchCharacterButtonNotify, AbsButtonNotify)
    bool IsNotify() override { return false; }
};

}
