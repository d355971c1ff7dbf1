#pragma once
#include "engine/ui/lists.h"
#include "game/records/items/equipment.h"

namespace items {

// The title of an ancient's skill and what it does (GUIPrefabs/Equipment/AncientSkillView).
class AncientSkillView : public Component {
    RECORD(AncientSkillView, Component)
    FIELD(Ref<Label>, lbName);
    FIELD(Ref<Label>, lbDesc);

    using Info = std::optional<EquipmentSkillInfo>;
    void Show(const Info& info, int exp, Rarity rarity);  // any other skill, or none, hides it
    void ShowMinMaxStat(const Info& info, Rarity rarity, EquipmentTier min, EquipmentTier max);
    void UpdateData(const ChargedAncientSkill& skill);
    void Hide() { gameObject->SetActive(false); }

private:
    void Write(std::string title, std::string description);
};

}
