#pragma once
#include "engine/ui/lists.h"
#include "game/config/shop/flash_sale_config.h"

namespace items {
class SimpleRewardView;
}

namespace shop {
using namespace engine;

class FlashSaleEventEquipmentView : public Component {
    RECORD(FlashSaleEventEquipmentView, Component)
    FIELD(Ref<items::SimpleRewardView>, reward);
    FIELD(Ref<Label>, lb_price);
    FIELD(Ref<Label>, lb_priceBase);  // struck through
    FIELD(Ref<Label>, lb_sale);
    FIELD(Ref<GameObject>, wg_soldOut);
    FIELD(Ref<GameObject>, btn_purchase);

    void Show(const Ref<config::FlashSaleItemInfo>& item);

protected:
    void OnCreate() override;

private:
    void Buy();
    Ref<config::FlashSaleItemInfo> item;
};

// The merchant's side of the vendor's screen. To look at it draws the next sale, once the last one has ended.
class FlashSaleEventPopup : public View {
    RECORD(FlashSaleEventPopup, View)
    FIELD(Ref<ListView>, list);
    FIELD(Ref<Label>, lb_time);
    FIELD(Ref<GameObject>, wg_end);
    FIELD(Ref<GameObject>, wg_duration);

    void Show();
    void Hide() { gameObject->SetActive(false); }
    void UpdateData();

protected:
    void OnFrame() override;

private:
    void UpdateTime();
    config::FlashSaleEventConfig::Items offered;
    float timer = 0;
};

}
