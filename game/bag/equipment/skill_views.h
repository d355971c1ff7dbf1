#pragma once
#include "game/records/items/equipment.h"
#include "game/ui_services/popup.h"

namespace items {

struct ShowSkillInfoParameter;

// One skill of an item. A tap tells more of it.
class EquipmentSkillView : public Component {
    RECORD(EquipmentSkillView, Component)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_lv);
    FIELD(Ref<GameObject>, btn_click);

    void Show(const std::optional<EquipmentSkillInfo>& skill, int heroGroup);  // hides what the tables don't know
    void Hide() { gameObject->SetActive(false); }
    EquipmentSkillInfo skillInfo;

protected:
    void OnCreate() override;

private:
    void ActiveSkillInfo(const EquipmentSkillInfo& skill);
    void PassiveSkillInfo(const EquipmentSkillInfo& skill);
    void Click(Ref<GameObject> tapped);
    int groupId = 0;
};

// The note on a skill. It lies beside what was tapped, towards the middle of the screen, until the next tap.
class EquipmentSkillInfoPopup : public ui_services::BasePopup {
    RECORD(EquipmentSkillInfoPopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, container);  // at the note's left top corner
    FIELD(Ref<Widget>, bg);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_lv);
    FIELD(Ref<Label>, lb_desc);
    FIELD(Ref<Widget>, mask);

    void Show(const EquipmentSkillInfo& skill, const Ref<GameObject>& tapped, Vector2 offset, int groupId);
    void Show(const ShowSkillInfoParameter& parameter);
    void UpdateDesc(std::string text) { lb_desc->text = std::move(text); }
    void UpdateSize();
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    void UpdatePosition();
    void KeepOnScreen();

    Ref<GameObject> tapped;
    Vector2 offset;  // of the note from there
};

}
