#pragma once
#include "engine/ui/lists.h"
#include "game/lobby/world_map/node_views.h"
#include "game/records/items/inventory.h"
#include "game/ui_services/popup.h"

namespace config {
class Dungeon;
}
namespace items {
class ItemCell;
}

namespace lobby {
using namespace engine;

// A potion or ticket that can be taken along.
class BoostItemView : public Component {
    RECORD(BoostItemView, Component)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_quantity);
    FIELD(Ref<GameObject>, btn_buy);
    FIELD(Ref<GameObject>, btn_select);
    FIELD(Ref<GameObject>, btn_unselect);
    FIELD(Ref<GameObject>, wg_lock);  // while none is owned
    FIELD(Ref<GameObject>, wg_select);

    void Show(const items::BoostItemCollectData& stack, bool selected);
    CallbackList<items::BoostItemType> OnSelect, OnUnSelect;

protected:
    void OnCreate() override;

private:
    void Select() { OnSelect(boostItemCollectData.BoostItemType); }
    void UnSelect() { OnUnSelect(boostItemCollectData.BoostItemType); }
    void TellOfLack();
    items::BoostItemCollectData boostItemCollectData;
    Color usual;  // of the count, which is red where a potion is missed
};

// The four of them, and what the chosen ones do.
class NodeBoostItemContainer : public Component {
    RECORD(NodeBoostItemContainer, Component)
    FIELD(Ref<Table>, table);
    FIELD(Ref<Label>, lb_text);
    void Show(int mostPotionsInABattle);  // below 1: no limit
    void UpdateData();

protected:
    void OnCreate() override;

private:
    void UpdateText();
    bool LeavesPotionsBehind() const;
    void OnSelectItem(items::BoostItemType type);
    void OnUnSelectItem(items::BoostItemType type);
    std::vector<Ref<BoostItemView>> boostItemViews;
    int mostPotions = 0;
};

// The kinds and ranks of equipment that can drop.
class NodeRewardContainer : public Component {
    RECORD(NodeRewardContainer, Component)
    FIELD(Ref<Table>, table);
    void Show(int nodeId);

protected:
    void OnCreate() override;

private:
    std::vector<Ref<items::ItemCell>> rewardItemViews;
};

// What a player learns and chooses before he enters a node.
class NodeInfoPopup : public ui_services::BasePopup {
    RECORD(NodeInfoPopup, ui_services::BasePopup)
    FIELD(Ref<Picture>, bg);
    FIELD(Ref<Label>, lb_nodeName);
    FIELD(Ref<Label>, lb_difficulty);
    FIELD(Ref<Label>, lb_nodeDescription);
    FIELD(Ref<NodeRewardContainer>, nodeRewardContainer);
    FIELD(Ref<NodeBonusRewardView>, bonus);  // as on the map
    FIELD(Ref<NodeBoostItemContainer>, nodeBoostItemContainer);
    FIELD(Ref<GameObject>, resourceContainer);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_enter);
    FIELD(Ref<Label>, lb_keyRequire);
    FIELD(std::vector<Ref<Label>>, lb_starRules);

    void Show(int nodeId, bool backToWorldMapWhenClose);
    void UpdateBoostItem() { nodeBoostItemContainer->UpdateData(); }
    void Hide() override;
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;
    void onEnable() override;

private:
    void ShowStarRules(const config::Dungeon& dungeon);
    void Enter();
    void OnHidePopup(Ref<BasePopup> popup, bool showAnotherPopup);
    int nodeId = 0;
    bool backToWorldMapWhenClose = false;
};

}
