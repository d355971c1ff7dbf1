#pragma once
#include "game/heroes/skills/skill_cells.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/quantity_picker.h"

// The windows over the skill manager.
namespace lobby {

// Two picked cells change places. It works on a copy of its own, and only Confirm passes that on.
class SwapSkillPopup : public ui_services::BasePopup {
    RECORD(SwapSkillPopup, ui_services::BasePopup)
    FIELD(std::vector<Ref<GameObject>>, slots);
    FIELD(Ref<Table>, table_skill);
    FIELD(Ref<Label>, lb_none);  // in its place, as long as all skills are in use
    FIELD(Ref<GameObject>, btn_confirm);
    FIELD(Ref<GameObject>, btn_cancel);  // tries the skills
    FIELD(Ref<GameObject>, btn_exit);

    void Show(const Ref<MainCharacterData>& hero, SkillPreset preset);
    void UpdateActiveSkillSelected(const std::vector<int>& equipped);
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;

private:
    Ref<SkillItemView> AddCell(const Ref<GameObject>& parent);
    void ShowSlots();
    void ShowCandidates();
    void UpdateData();
    void ClearSelect();
    void ClickIconSkill(const Ref<SkillItemView>& cell);
    void SelectSlot(const Ref<SkillItemView>& cell);
    void Swap(int first, int second);
    int SlotOf(int skillId) const;  // from 0; -1 when it is not equipped
    void Confirm();
    void Test();

    std::vector<Ref<SkillItemView>> cells;  // the slots', then the candidates'
    Ref<SkillItemView> picked;
    Ref<MainCharacterData> mainCharacterData;
    SkillsShown copy;
};

class PurchaseSkillPointPopup : public ui_services::BasePopup {
    RECORD(PurchaseSkillPointPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_bought);
    FIELD(Ref<Label>, lb_cost);
    FIELD(Ref<Table>, table_cost);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_buy);
    FIELD(Ref<ui_services::CurrencyModifierContainer>, currencyModifierContainer);

    void Show();
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;

private:
    void OnChangeValue(int value);
    void Expand();
    void OnPurchaseSuccess(int) { Hide(); }

    int currentExpandIncrease = 0;
};

class PvpSkillGuidePopup : public ui_services::BasePopup {
    RECORD(PvpSkillGuidePopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, btn_done);

    void Show() { SetActive(true); }
    bool EnableBack() override { return true; }
    Ref<GameObject> BackButton() override { return btn_done; }

protected:
    void OnCreate() override;
};

}
