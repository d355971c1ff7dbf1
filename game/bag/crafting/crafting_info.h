#pragma once
#include "game/bag/crafting/crafting_views.h"

// The panel of the chosen recipe.
namespace items {

// A line with one value, or with the least and the most.
class CraftableEquipmentDetailView : public Component {
    RECORD(CraftableEquipmentDetailView, Component)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_value);
    void Show(const std::string& title, const std::vector<std::string>& values, const std::string& suffix = "");
    void Hide() { gameObject->SetActive(false); }
};

// Between which bounds a piece will be rolled.
class CraftableEquipmentView : public Component {
    RECORD(CraftableEquipmentView, Component)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_rarityTitle);
    FIELD(Ref<Label>, lb_mainStatTitle);
    FIELD(Ref<Label>, lb_mainStatValue);
    FIELD(std::vector<Ref<CraftableEquipmentDetailView>>, detailViews);  // tier, bonus stats, sockets, skills
    void Show(const EquipmentCollectData& item);
    void Hide() { gameObject->SetActive(false); }

private:
    void ShowMainStat(EquipmentType type, Rarity rarity);
    void ShowCount(std::size_t line, const char* titleKey, const std::vector<int>& range);
};

class CraftableRuneView : public Component {
    RECORD(CraftableRuneView, Component)
    FIELD(Ref<Label>, lbName);
    FIELD(Ref<Label>, lbDesc);
    void Show(const Rune& rune);
    void Hide() { gameObject->SetActive(false); }
};

// Counts a craft down, then offers its item.
class CraftItemProgressBar : public Component {
    RECORD(CraftItemProgressBar, Component)
    FIELD(float, delay) = 1;  // seconds between updates
    FIELD(Ref<engine::ProgressBar>, ProgressBar);
    FIELD(Ref<Sprite>, sp_fg);
    FIELD(Ref<Label>, lb_progress);
    FIELD(Ref<Label>, lb_button);
    FIELD(Ref<GameObject>, btn_receive);
    FIELD(Ref<GameObject>, btn_progress);

    void Show(const CraftItemProgress& shown);
    void Hide();

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    const CraftRecipe& Recipe() const;
    void UpdateProgress();
    void TellRemainingTime();
    void Receive();
    std::optional<CraftItemProgress> progress;
    float time = 0;
};

// What a recipe gives and costs, and the buttons that craft it (GUIPrefabs/Crafting/CraftingInfoContainer).
class CraftingInfoContainerView : public Component {
    RECORD(CraftingInfoContainerView, Component)
    FIELD(Ref<CraftingPreviewItemView>, previewItemView);
    FIELD(Ref<CraftableEquipmentView>, craftableEquipmentView);
    FIELD(Ref<CraftableRuneView>, craftableRuneView);
    FIELD(Ref<GameObject>, btn_close);

    FIELD(std::vector<Ref<CraftingMaterialView>>, materialViews);
    FIELD(Ref<Label>, lbSoulCost);
    FIELD(Ref<Table>, costTable);

    FIELD(Ref<GameObject>, btnCraft);  // at once
    FIELD(Ref<GameObject>, btnStart);  // in its time
    FIELD(Ref<Label>, lb_time);
    FIELD(Ref<CraftItemProgressBar>, ProgressBar);

    void Show(const Ref<CraftableItem>& item);
    void UpdateData();
    void Hide() { gameObject->SetActive(false); }
    CallbackList<bool> onSuccessCraft;  // of a craft at once

protected:
    void OnCreate() override;

private:
    void ShowMaterials(const Powders& required);
    void ShowProgress();
    void StartCraft();
    void CraftAtOnce();
    Ref<CraftableItem> craftableItem;
};

}
