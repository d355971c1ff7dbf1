#pragma once
#include "engine/ui/lists.h"
#include "game/doors/payment.h"
#include "game/doors/shop_signals.h"

namespace shop {

// What a usual card of the shop says.
struct ShopCard {
    std::string title;
    std::string icon;  // of the atlas "ShopIcon"
    std::string cost;
    Currency currency = Currency::Cash;  // whose icon stands beside the cost; none for cash
    std::string bonus;                   // on the corner; empty hides it
    Callback<Ref<GameObject>> onBuy;     // with the icon, as the confirmation shows it
};

// One product of a tab.
class AbsShopCardView : public Component {
    RECORD(AbsShopCardView, Component)
};

class ShopCardView : public AbsShopCardView {
    RECORD(ShopCardView, AbsShopCardView)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_cost);
    FIELD(Ref<Label>, lb_bonus);
    FIELD(Ref<GameObject>, wg_bonus);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Sprite>, sp_currency);

    void Show(const ShopCard& card);

protected:
    void OnCreate() override;

private:
    void Buy();
    Callback<Ref<GameObject>> onBuy;
};

// A tab of the shop with its cards. Its template uses GUIPrefabs/Shop/ShopContainer, names its tab, and stands as a
// child in that of the popup.
//     class ShopTreasureContainer : public AbsShopContainer {
//         RECORD(ShopTreasureContainer, AbsShopContainer)
//         void OnShow() override { ShowCards<ShopTreasureCardView>(products); }
//     };
class AbsShopContainer : public Component {
    RECORD(AbsShopContainer, Component)
    FIELD(ShopTabType, tab) = ShopTabType::Crystal;
    FIELD(Ref<ListView>, list);
    FIELD(Ref<GameObject>, emptyNote);  // while there is nothing to buy

    void Show();
    void Hide();

protected:
    virtual void OnShow() = 0;
    virtual void OnHide() {}

    // Shows them from the first one on. The list's cell is a Card, whose Show takes a row.
    template <class Card, class Row>
    void ShowCards(const std::vector<Row>& rows) {
        emptyNote->SetActive(rows.empty());
        list->Show<Card>(int(rows.size()), [rows](Card& card, int index) { card.Show(rows[std::size_t(index)]); });
    }
};

}
