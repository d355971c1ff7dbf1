#pragma once
#include "engine/ui/lists.h"
#include "game/bag/awakening/awaken_views.h"
#include "game/items/masteries/mastery_rules.h"

// The two faces of the mastery screen: the list of all, and the training of one.
namespace lobby {

void ShowMasteryIcon(const MasteryInfo& mastery, const Ref<Sprite>& sprite);
// The level, how much of the next is done, and a bar of that; at the top the bar is full.
void ShowMasteryProgress(const MasteryInfo& mastery, float progress, Label& level, Label& percent, ProgressBar& bar);

class MasteryItemView : public Component {
    RECORD(MasteryItemView, Component)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_level);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_statType);
    FIELD(Ref<Label>, lb_statValue);
    FIELD(Ref<GameObject>, wgInfo);
    FIELD(Ref<GameObject>, wgCommingSoon);

    void Show(const Ref<MasteryInfo>& mastery, const MasteryUtils::Hero& hero);
    Callback<Ref<MasteryInfo>> onClickAction;

protected:
    void OnCreate() override;

private:
    void Click();
    Ref<MasteryInfo> masteryInfo;
};

class MasterTableView : public Component {
    RECORD(MasterTableView, Component)
    FIELD(Ref<Label>, lb_totalLevel);
    FIELD(std::vector<Ref<MasteryItemView>>, masteryItemViews);

    void Show(const Ref<MasteryUtils::Hero>& hero, bool allowEdit);
    void UpdateData();
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    void SelectMastery(Ref<MasteryInfo> mastery);
    Ref<MasteryUtils::Hero> mainCharacterData;
    bool allowEdit = false;
};

// Runes of one rarity that are put aside; a tap takes one back. It stands beside an ItemCell.
class TrainMasteryMaterialView : public Component {
    RECORD(TrainMasteryMaterialView, Component)
    void Show(items::RuneType type, const MaterialData& runes);

protected:
    void OnCreate() override;

private:
    void Click();
    items::RuneType runeType{};
    items::RuneRarity runeRarity{};
};

// The level that the chosen runes would reach, these runes, and their price.
class TrainMasteryMaterialContainer : public Component {
    RECORD(TrainMasteryMaterialContainer, Component)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_masteryname);
    FIELD(Ref<Label>, lb_lv);
    FIELD(Ref<Label>, lb_percent);
    FIELD(Ref<engine::ProgressBar>, ProgressBar);
    FIELD(Ref<engine::ProgressBar>, ExtraProgressBar);  // behind it, with the soul link's share
    FIELD(Ref<Label>, lbDesc);
    FIELD(std::vector<Ref<TrainMasteryMaterialView>>, materialViews);
    FIELD(Ref<GameObject>, hint);  // while no rune is chosen
    FIELD(Ref<Label>, lb_materialCount);
    FIELD(Ref<GameObject>, btn_awaken);
    FIELD(Ref<Label>, lb_price);
    FIELD(Ref<Table>, table_price);
    FIELD(std::vector<Ref<GameObject>>, belowTheTop);  // what only a mastery shows that can still be trained
    FIELD(Ref<GameObject>, atTheTop);
    FIELD(Ref<Sprite>, sp_top);

    void Show(const MasteryInfo& mastery);
    void ShowMaterial();
    void UpdateData();

protected:
    void OnCreate() override;
};

// The stat as it is, and as the chosen runes would make it.
class TrainMasteryStartContainer : public Component {
    RECORD(TrainMasteryStartContainer, Component)
    FIELD(Ref<items::AwakenStatRowView>, awakenStatRowView);
    void UpdateData();
};

class TrainMasteryContainer : public Component {
    RECORD(TrainMasteryContainer, Component)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<TrainMasteryStartContainer>, StartContainer);
    FIELD(Ref<TrainMasteryMaterialContainer>, MaterialContainer);

    void Show(const MasteryInfo& mastery);
    void UpdateData();
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;
};

// What the next step of a mastery asks and brings. No screen has it yet.
class MasteryLevelUpView : public Component {
    RECORD(MasteryLevelUpView, Component)
    FIELD(Ref<Label>, lb_current);
    FIELD(Ref<Label>, lb_next);
    FIELD(Ref<Label>, lb_price);
    FIELD(Ref<Sprite>, sp_rune);
    FIELD(Ref<Label>, lb_runeRequire);
    FIELD(Ref<GameObject>, btn_train);
    FIELD(Ref<GameObject>, btn_trainAll);
    FIELD(Ref<GameObject>, btn_gotoShop);

    void UpdateData(const Ref<MasteryInfo>& mastery);

protected:
    void OnCreate() override;

private:
    void ShowRunes(const MasteryLevelUpInfo& step);
    Ref<MasteryInfo> masteryInfo;
};

}
