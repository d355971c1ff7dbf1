#pragma once
#include "engine/ui/lists.h"
#include "game/records/items/item.h"
#include "game/ui_services/popup.h"

// What can be done with the whole bag.
namespace items {

class IAutoEquipEquipmentParameter;
namespace EquipmentTools {
struct Promise;
}

// A box to tick, for one kind or one rarity.
class SellAllEquipmentBox : public Component {
    RECORD(SellAllEquipmentBox, Component)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_count);
    FIELD(Ref<Sprite>, sp_tick);
    FIELD(Ref<GameObject>, btn_hitBox);

    void ClickObject();
    void Clear() { ActiveSpriteTick(isTick = false); }
    CallbackList<bool> onChange;  // by a click, with whether it is ticked now

protected:
    void OnCreate() override;

private:
    void ActiveSpriteTick(bool on) { sp_tick->gameObject->SetActive(on); }
    bool isTick = false;
};

// Sells all of the ticked kinds and rarities that is neither locked nor in use.
class SellAllEquipmentPopup : public ui_services::BasePopup {
    RECORD(SellAllEquipmentPopup, ui_services::BasePopup)
    FIELD(Ref<Table>, table_category);
    FIELD(Ref<Table>, table_rarity);
    FIELD(Ref<Label>, lb_count);
    FIELD(Ref<Label>, lb_price);
    FIELD(Ref<Table>, table_price);
    FIELD(Ref<GameObject>, btn_sell);
    FIELD(Ref<GameObject>, btn_close);

    void Show(EquipmentCombinedType defaultCategory);  // it and DAMAGED are ticked
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;

private:
    template <class Value>
    Ref<SellAllEquipmentBox> AddBox(const Ref<Table>& table, Value value, std::vector<Value>& ticked);
    void Clear();
    std::vector<Ref<IItem>> Sellable(const std::vector<Rarity>& ofRarities) const;  // of the ticked kinds
    void UpdateListEquipmentCanSell();
    void Sell();

    std::map<EquipmentCombinedType, Ref<SellAllEquipmentBox>> categoryBoxes;
    std::map<Rarity, Ref<SellAllEquipmentBox>> rarityBoxes;
    std::vector<EquipmentCombinedType> categories;
    std::vector<Rarity> rarities;
    std::vector<Ref<IItem>> list;
    int currentPrice = 0;
};

// Buys more room, by levels. It stays open after a purchase.
class InventoryExpandPopup : public ui_services::BasePopup {
    RECORD(InventoryExpandPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_expandLevel);
    FIELD(Ref<Label>, lb_places);
    FIELD(Ref<Label>, lb_currentValue);
    FIELD(Ref<Slider>, scrollBar);
    FIELD(Ref<GameObject>, btn_minus);
    FIELD(Ref<GameObject>, btn_plus);
    FIELD(Ref<Label>, lb_cost);
    FIELD(Ref<Table>, table_cost);
    FIELD(Ref<GameObject>, btn_expand);
    FIELD(Ref<GameObject>, btn_close);

    void Show();
    void UpdateData();  // nothing is chosen again
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;

private:
    void OnChangeScrollBar();
    void ClickMinus();
    void ClickPlus();
    void Expand();
    int currentExpandIncrease = 0;
};

// What wearing the best of everything would do, before it is done.
class AutoEquipEquipmentPopup : public ui_services::BasePopup {
    RECORD(AutoEquipEquipmentPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_attack_before);
    FIELD(Ref<Label>, lb_attack_after);
    FIELD(Ref<Label>, lb_attack_diff);  // a gain's parent also holds a pale chip behind it
    FIELD(Ref<Label>, lb_defense_before);
    FIELD(Ref<Label>, lb_defense_after);
    FIELD(Ref<Label>, lb_defense_diff);
    FIELD(Ref<Label>, lb_hp_before);
    FIELD(Ref<Label>, lb_hp_after);
    FIELD(Ref<Label>, lb_hp_diff);
    FIELD(Ref<GameObject>, btn_ok);
    FIELD(Ref<Label>, lb_nothingBetter);  // in its place
    FIELD(Ref<Label>, lb_passesOver);     // what will be stronger, once enhanced
    FIELD(Ref<Label>, lb_otherPet);       // in its place: whose place another pet takes
    FIELD(Ref<GameObject>, btn_close);

    void Show(const Ref<IAutoEquipEquipmentParameter>& proposal);
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Hide(); }

protected:
    void OnCreate() override;

private:
    bool ShowOtherPet();
    void ShowPassedOver(const EquipmentTools::Promise& promise);
    void ClickAccept();
    Ref<IAutoEquipEquipmentParameter> parameter;
};

}
