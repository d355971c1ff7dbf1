#pragma once
#include "game/heroes/skills/active_tab.h"
#include "game/heroes/skills/row_tabs.h"
#include "game/ui_services/badge.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/tab_view.h"

namespace lobby {

class UserResourcesView;

class SkillManagerTabView : public Component {
    RECORD(SkillManagerTabView, Component)
    FIELD(SkillTabType, type) = SkillTabType::ActiveSkill;
    FIELD(Ref<GameObject>, wg_active);
    void HideTab() { gameObject->SetActive(false); }
};

// The first press on the arena's tab explains what it is for.
class SkillManagerPresetTabView : public ui_services::AbsTabView<SkillPreset> {
    RECORD(SkillManagerPresetTabView, ui_services::TabView)
    std::string GetTabName(SkillPreset) override { return {}; }
    void Select() override;
};

// Covers the arena's tab until there is an arena.
class PvpSkillPresetTabMask : public Component {
    RECORD(PvpSkillPresetTabMask, Component)
    FIELD(Ref<GameObject>, mask);

protected:
    void OnCreate() override;
    void OnEnable() override;
};

class SkillPresetTabNotify : public ui_services::AbsButtonNotify {
    RECORD(SkillPresetTabNotify, ui_services::AbsButtonNotify)
    FIELD(SkillPreset, tabtype) = SkillPreset::PVE;
    bool IsNotify() override;
};

class ActiveSkillPointContainer : public Component {
    RECORD(ActiveSkillPointContainer, Component)
    FIELD(Ref<Label>, lb_currentPoint);
    FIELD(Ref<Label>, lb_normalPoint);
    FIELD(Ref<Label>, lb_purchasePoint);
    void Show(const MainCharacterData& hero, SkillPreset preset);
};

// Where skill points are spent, or another player's are looked at. It edits a working copy of the hero and saves after
// each change; only a reset waits for the next, so that the back key takes it back.
class SkillManagerPopup : public ui_services::BasePopup {
    RECORD(SkillManagerPopup, ui_services::BasePopup)
    FIELD(std::vector<Ref<SkillManagerTabView>>, TabViews);
    FIELD(std::vector<Ref<SkillManagerPresetTabView>>, PresetTabViews);  // by SkillPreset
    FIELD(Ref<lobby::ActiveSkillContainer>, ActiveSkillContainer);
    FIELD(Ref<lobby::SignatureSkillContainer>, SignatureSkillContainer);
    FIELD(Ref<lobby::PassiveSkillContainer>, PassiveSkillContainer);
    FIELD(Ref<lobby::ActiveSkillPointContainer>, ActiveSkillPointContainer);
    FIELD(Ref<GameObject>, btn_swapSkill);
    FIELD(Ref<GameObject>, btn_reset);
    FIELD(Ref<GameObject>, btn_purchase);
    FIELD(Ref<GameObject>, resourcesContainer);

    void Show(Ref<MainCharacterData> hero, bool allowEdit, SkillPreset preset, bool isEnable);  // false: in a lesson
    const Ref<MainCharacterData>& GetCurrentCharacterData() const { return shown.hero; }
    void ClickTab(SkillTabType tab);
    void ForceEnableSwap() { timeEnable = 0; }
    bool EnableBack() override { return true; }

    // ---- Buttons
    void SwapSkill();
    void ResetSkill();
    void PurchaseSkill();
    void TestSkill();

protected:
    void OnCreate() override;
    void onEnable() override;
    void OnDisable() override;
    void OnFrame() override { timeEnable -= Time::Delta(); }

private:
    void ListenToInvestments();
    void ListenToPoints();
    void ShowDots(bool isOwnHero);
    void ClickPresetTab(SkillPreset preset);
    void RefreshData() { ClickTab(curTab); }
    void SaveSkill();
    void SaveAndRefresh();
    void Back();
    items::SkillEquippedData& Loadout(SkillPreset preset) const;
    int Affordable(int levels, SkillPreset preset) const;

    Ref<MainCharacterData> targetMainCharacterData;
    SkillsShown shown{.allowEdit = true};
    SkillTabType curTab = SkillTabType::ActiveSkill;
    float timeEnable = 0;  // until the swap button answers
    Ref<UserResourcesView> userResourcesView;
};

// A battle with a working copy of the hero. It leads back to the swapping of skills, where the tried ones stand as they
// were.
void TrySkills(const Ref<MainCharacterData>& copy, SkillPreset preset);

}
