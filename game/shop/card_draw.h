#pragma once
#include "game/records/item_info.h"
#include "game/ui_services/popup.h"

namespace items {
class SimpleRewardView;
}

namespace shop {
using namespace engine;

struct ShowShopTreasureChestFxParameter {
    player_data::ItemList ItemInfos;  // equipment, runes or pets, granted already
    Callback<> OnFinish;
    bool DisableWhenFinish = true;  // else it stays for the next card
    // TODO(shop): the product, which can be bought again from here
};
class ShowShopTreasureChestFxPopupSignal : public Signal<ShowShopTreasureChestFxParameter> {};

// Deals a card face down and turns it over. A precious one trembles first.
// TODO(shop): packs of up to eleven cards, and the button to an item's details
class DrawShopBoughtPopup : public ui_services::BasePopup {
    RECORD(DrawShopBoughtPopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, card);
    FIELD(Ref<GameObject>, back);
    FIELD(Ref<Sprite>, backIcon);
    FIELD(Ref<GameObject>, front);
    FIELD(Ref<items::SimpleRewardView>, itemView);
    FIELD(Ref<Label>, lb_rarity);
    FIELD(Ref<Tweener>, deal);
    FIELD(Ref<Tweener>, tremble);
    FIELD(Ref<GameObject>, rays);  // take the colour of the rank
    FIELD(Ref<GameObject>, sparks);
    FIELD(Ref<GameObject>, closeBtnLarge);  // appears once the card lies open
    FIELD(float, fxCardHighDuration) = 0.7f;
    FIELD(float, turnDuration) = 0.3f;
    FIELD(float, delaySetToDone) = 0.2f;

    void Show(const ShowShopTreasureChestFxParameter& parameter);
    bool EnableBack() override { return closeBtnLarge->ActiveSelf(); }
    void ExecuteBack() override { Close(); }

protected:
    void OnCreate() override;

private:
    Routine Present(Ref<player_data::ItemInfo> item, int ofShow);
    void LayFaceDown(const player_data::ItemInfo& item);
    void Turn(float width);
    void Close();
    ShowShopTreasureChestFxParameter parameter;
    int shows = 0;
};

}
