// The buttons of an item's panel, for equipment and pets alike. Only their templates name them.
#include "game/app/signals.h"
#include "game/bag/ancients/ancient_enhancement.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/bag/equipment/item_info_container.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/items/display/item_icons.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/player_data/current_hero.h"
#include "game/tutorial/anchors.h"
#include "game/ui_services/common_popups.h"

namespace items {
namespace {

using app::LocalizationText;
using app::SignalManager;
using player_data::CurrentHero;
using ui_services::Refuse;
using Item = const Ref<IItem>&;

// Compared for equality in CanGoOn, not as an upper bound.
constexpr int lastEnhanceLevel = 20;

// The logic is chosen by the kind of item, which lets the same buttons serve pets and equipment.
// The two helpers below ask the current hero anew at each call and keep nothing.
Ref<IItemLogic> LogicOf(Item item) { return GetIItemLogic(item->EnhanceItemType()); }
bool IsEquipped(Item item) { return LogicOf(item)->IsEquipped(*CurrentHero(), item); }
bool IsLocked(Item item) { return LogicOf(item)->IsLocked(*CurrentHero(), item); }

bool IsAncient(Item item) {
    // The cast gives none for a pet, so a pet counts as not ancient and the config is read for
    // equipment only.
    auto equipment = Cast<EquipmentCollectData>(item);
    return equipment && EquipmentTypeMethods::IsAncient(equipment->configId->EquipmentType);
}

// Keeps the item that it was last shown for.
class ItemButton : public AbsEquipmentInfoButton {
    RECORD(ItemButton, AbsEquipmentInfoButton)
protected:
    virtual void Fill() {}
    virtual void Click() = 0;
    // May hold a pet too, in spite of its name. It keeps the last item that passed IsValid, even
    // after the button was hidden.
    Ref<IItem> equipmentCollectData;

private:
    // Runs only after IsValid has agreed, so during IsValid the field still holds the item of the
    // time before; the enhance button relies on this. The field is set before Fill because Fill
    // reads it.
    void OnShow(Item item) final {
        equipmentCollectData = item;
        Fill();
    }
    void OnClickButton(Ref<GameObject>) final { Click(); }
};

// ---- For soul

class EquipmentInfoSellButton : public ItemButton {
    RECORD(EquipmentInfoSellButton, ItemButton)
    FIELD(Ref<Label>, lb_value);
    FIELD(Ref<Table>, table);

    // Worn or locked items can't be sold. Locking an item in the open panel makes the container
    // show its buttons again, and this one then goes away.
    bool IsValid(Item item) override { return !IsEquipped(item) && !IsLocked(item); }

    void Fill() override {
        // Kept for Click, so that the question names the same price as the button.
        price = LogicOf(equipmentCollectData)->GetSellPrice(equipmentCollectData);
        lb_value->text = fmt::format("[b]+{}[/b]", Utils::NumberQuantityFormat(price));
        table->Reposition();
    }

    void Click() override {
        // A copy, captured by value below: the popup answers later, when the button may already
        // have been filled for another item.
        const auto item = equipmentCollectData;
        const auto question =
            LocalizationText::Format("DO_YOU_WANT_SELL_EQUIPMENT", LogicOf(item)->GetName(*CurrentHero(), item),
                                     Utils::NumberQuantityFormat(price));
        auto sell = [item] { SignalManager::Get<SellOneEquipmentSignal>()->Dispatch(item); };
        SignalManager::Get<ui_services::ShowConfirmPopupSignal>()->Dispatch(
            {.content = question,
             .btnLeftText = LocalizationText::BTN_CANCEL,
             .btnRightText = LocalizationText::BTN_SELL,
             .BtnRightAction = sell,
             .enableBack = true});
    }

    int price = 0;
};

class EquipmentInfoEnhanceButton : public ItemButton {
    RECORD(EquipmentInfoEnhanceButton, ItemButton)
    FIELD(Ref<Label>, lb_soul);
    FIELD(Ref<Table>, table);

    // After the last time it keeps its place, or the next quick tap would take the piece off.
    bool IsValid(Item item) override {
        // The second half holds only for the very item shown last and only while the button is
        // still visible. Once something hides it, a finished item no longer brings it back;
        // OfferAwakening in the container uses just that.
        return CanGoOn(item) || (item == equipmentCollectData && gameObject->ActiveSelf());
    }

    void Fill() override {
        // The next price is asked for only while there is a next level. At the end it is 0, so the
        // payable test passes with any soul count from 0 up.
        const bool canGoOn = CanGoOn(equipmentCollectData);
        price = canGoOn ? NextPrice() : 0;
        gameObject->Get<Button>()->SetUsable(canGoOn);
        ShowWhetherPayable();
        // At the end only the label stays, now with the words for the highest level; the other
        // parts of the price are switched off, and come back when the button is filled for an item
        // that can go on.
        for (auto& part : table->gameObject->Children())
            if (part != lb_soul->gameObject) part->SetActive(canGoOn);
        lb_soul->text = canGoOn ? fmt::format("[b]-{}[/b]", Utils::NumberQuantityFormat(price))
                                : LocalizationText::GetString("LEVEL_MAX");
        table->Reposition();
        tutorial::TutorialTools::SetAnchorObj(tutorial::TutAnchorObject::BTN_UPGRADE_EQUIPMENT, gameObject);
    }

    void OnFrame() override { ShowWhetherPayable(); }  // souls come and go while the panel stands open
    void ShowWhetherPayable() { gameObject->Get<Button>()->LookUsable(price <= CurrentHero()->GetSoul()); }

    int NextPrice() const {
        // The price belongs to the level to be reached: at level 7 it is that of level 8.
        auto& item = equipmentCollectData;
        return LogicOf(item)->GetEnhanceEquipmentPrice(item, item->enhanceLevel() + 1);
    }

    static bool CanGoOn(Item item) {
        const int level = item->enhanceLevel();
        // Two limits work together. With a maximum of 15, level 14 goes on and 15 stops. With a
        // maximum of 30, level 20 stops all the same, yet 21 goes on, because only the exact level
        // 20 is barred. Ancients have their own button below.
        return level != lastEnhanceLevel && !IsAncient(item) && level < LogicOf(item)->GetMaxEnhanceLevel(item);
    }

    void Click() override { SignalManager::Get<EnhanceEquipmentSignal>()->Dispatch(equipmentCollectData); }

    int price = 0;
};

class EquipmentInfoAncientEnhanceButton : public ItemButton {
    RECORD(EquipmentInfoAncientEnhanceButton, ItemButton)
    bool IsValid(Item item) override {
        // Has to come first: it proves that the item is equipment, so the cast in the next line
        // can be dereferenced.
        if (!IsAncient(item)) return false;
        auto& ancient = *Cast<EquipmentCollectData>(item);
        return AncientUtils::GetSkillPowerLevel(ancient) < AncientUtils::GetMaxSkillPowerLevel(ancient);
    }

    void Click() override {
        // The comparer is told to close before the next popup is asked for.
        SignalManager::Get<HideEquipmentComparerPopupSignal>()->Dispatch();
        SignalManager::Get<ShowEnhanceAncientPopupSignal>()->Dispatch(Cast<EquipmentCollectData>(equipmentCollectData));
    }
};

// ---- Wearing

// A pet goes out with the hero. Equipment is for the wearer, if that is a pet, else for the hero.
template <class Logic, class OfPet, class OnPet, class OnHero>
Ref<Logic> LogicFor(Item item, const Ref<PetCollectData>& wearer) {
    // The pet test comes first, so a pet goes to the hero even if a wearer is set. A sword with a
    // wearer gets the OnPet logic, and without one the OnHero logic. The caller names the three
    // classes in this order: OfPet, OnPet, OnHero.
    if (auto pet = Cast<PetCollectData>(item)) return Make<OfPet>(pet, CurrentHero());
    auto equipment = Cast<EquipmentCollectData>(item);
    if (wearer) return Make<OnPet>(equipment, wearer);
    return Make<OnHero>(equipment, CurrentHero());
}

class EquipmentInfoEquipButton : public ItemButton {
    // Ancients are left out because they need a choice of slot, which the EquipSlot buttons offer.
    // Taking off needs no such choice, so the remove button takes ancients too.
    RECORD(EquipmentInfoEquipButton, ItemButton)
    bool IsValid(Item item) override { return !IsEquipped(item) && !IsAncient(item); }
    void Fill() override { tutorial::TutorialTools::SetAnchorObj(tutorial::TutAnchorObject::BTN_EQUIP, gameObject); }

    void Click() override {
        SignalManager::Get<EquipEquipmentSignal>()->Dispatch(
            LogicFor<AbsEquipItemLogic, CharacterEquipPetLogic, PetEquipEquipmentLogic, CharacterEquipEquipmentLogic>(
                equipmentCollectData, wearer));
    }
};

class EquipmentInfoRemoveButton : public ItemButton {
    RECORD(EquipmentInfoRemoveButton, ItemButton)
    bool IsValid(Item item) override { return IsEquipped(item); }

    void Click() override {
        SignalManager::Get<UnEquipEquipmentSignal>()->Dispatch(
            LogicFor<AbsUnEquipItemLogic, CharacterUnEquipPetLogic, PetUnEquipEquipmentLogic,
                     CharacterUnEquipEquipmentLogic>(equipmentCollectData, wearer));
    }
};

class EquipmentInfoEquipSlotButton : public ItemButton {
    RECORD(EquipmentInfoEquipSlotButton, ItemButton)
    FIELD(Ref<app::LocalizedLabel>, label);
    FIELD(Ref<Label>, lb_gain);
    FIELD(Ref<GameObject>, icon);
    FIELD(Ref<Table>, table);

    void Init(SlotType slot) override {
        slotType = slot;
        // Both slot buttons come from the same prefab, so the name and the label's key are what
        // tells them apart.
        gameObject->name = "Equip" + ToText(int(slot) + 1);
        label->key = "EQUIP_" + ToText(slot);
    }

    bool IsValid(Item item) override { return IsAncient(item) && !IsEquipped(item); }

    // What he would gain in this slot; the panel's arrow tells of one of the two only.
    void Fill() override {
        // The same ancient skill may not be worn in both slots. The button only looks unusable, so
        // that a tap still reaches Click, which tells the reason.
        const bool isRefused = OtherSlotHoldsSkillOf(equipmentCollectData);
        gameObject->Get<Button>()->LookUsable(!isRefused);
        icon->SetActive(!isRefused);
        lb_gain->text = isRefused ? LocalizationText::GetString("EQUIP_SLOT_SAME_SKILL") : GainText();
        lb_gain->color = label->Get<Label>()->color;
        table->Reposition();
    }

    std::string GainText() const {
        const int gain = EquipmentTools::GainOver(WornIn(slotType), *Cast<EquipmentCollectData>(equipmentCollectData));
        // Only a gain needs its sign added, since a negative number brings its own: 120 gives
        // "+120", -35 gives "-35" and 0 gives "0".
        return (gain > 0 ? "+" : "") + ToText(gain);
    }

    void Click() override {
        auto ancient = Cast<EquipmentCollectData>(equipmentCollectData);
        // Ancients are for the hero alone, so a pet as wearer is refused here, though IsValid lets
        // the button appear.
        if (!IsAncient(ancient) || wearer) return Refuse("CANT_EQUIP");
        // Asked again at the tap rather than taken from Fill, as the other slot may have changed
        // since.
        if (OtherSlotHoldsSkillOf(ancient)) return Refuse("CANT_EQUIP_SAME_ANCIENT_SKILL");
        SignalManager::Get<EquipEquipmentSignal>()->Dispatch(
            Make<CharacterEquipEquipmentLogic>(ancient, CurrentHero(), slotType));
    }

    bool OtherSlotHoldsSkillOf(Item ancient) const {
        // Looks at the slot across: the button for SLOT_1 checks SLOT_2 and the other way round.
        // The same skill in its own slot is no obstacle, since that piece would be replaced.
        const SlotType other = slotType == SlotType::SLOT_1 ? SlotType::SLOT_2 : SlotType::SLOT_1;
        return AncientUtils::IsSameAncientSkill(ancient, WornIn(other));
    }

    static Ref<EquipmentCollectData> WornIn(SlotType slot) {
        return EquipmentTools::GetEquipmentEquippedInSlot(*CurrentHero(), EquipmentType::ANCIENT, slot);
    }

    SlotType slotType = SlotType::SLOT_1;
};

// ---- Keeping

class EquipmentInfoLockButton : public ItemButton {
    RECORD(EquipmentInfoLockButton, ItemButton)
    FIELD(Ref<Sprite>, sp_icon);

    bool IsValid(Item) override { return true; }

    void Fill() override {
        // Click goes by this stored state, so a tap does the opposite of what the icon shows. The
        // icon turns when the container hears of the change and shows its buttons again.
        isLock = IsLocked(equipmentCollectData);
        Utils::UpdateIcon(sp_icon, isLock ? "icon_lock" : "icon_unlock", AtlasName::ICON_ATLAS);
    }

    void Click() override {
        if (isLock) SignalManager::Get<UnlockEquipmentSignal>()->Dispatch(equipmentCollectData);
        else SignalManager::Get<LockEquipmentSignal>()->Dispatch(equipmentCollectData);
    }

    bool isLock = false;
};

// The classes lie in an unnamed namespace, so no other source can name them; this object is what
// makes them known outside. A new button has to be added to the list.
const Registered<EquipmentInfoSellButton, EquipmentInfoEnhanceButton, EquipmentInfoAncientEnhanceButton,
                 EquipmentInfoEquipButton, EquipmentInfoRemoveButton, EquipmentInfoEquipSlotButton,
                 EquipmentInfoLockButton>
    buttons;

}
}
