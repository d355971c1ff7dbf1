#pragma once
#include "engine/scene/context.h"
#include "engine/ui/lists.h"
#include "game/records/items/item_types.h"

namespace battle {
enum class EffectPathIndex : int;
}
namespace player_data {
class MainCharacterData;
}

namespace items {

class IItem;
class PetCollectData;
struct ShowSubStatParameter;

// One thing that can be done with the item of a panel. It shows itself only for items that allow it.
class AbsEquipmentInfoButton : public View {
    RECORD(AbsEquipmentInfoButton, View)
    virtual void Init(SlotType) {}  // of the buttons that equip into one of two slots
    void Show(const Ref<IItem>& item, const Ref<PetCollectData>& wearer);
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;
    virtual void OnShow(const Ref<IItem>& item) = 0;
    virtual void OnClickButton(Ref<GameObject> source) = 0;
    virtual bool IsValid(const Ref<IItem>& item) = 0;
    Ref<PetCollectData> wearer;  // the pet that equipment is for; none: the hero
};

struct ItemPanelOptions {
    bool updateButtons = false;                  // else it stays without
    Ref<PetCollectData> wearer{};                // the pet for which the buttons equip; none: the hero
    Ref<player_data::MainCharacterData> hero{};  // none: the current one
    bool isPreview = false;
};

// A panel with one item, its stats and a row of buttons. Equipment and pets fill it in their own ways.
class AbsItemInfoContainer : public View {
    RECORD(AbsItemInfoContainer, View)
    FIELD(Ref<AbsEquipmentInfoButton>, LockButton);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, baseInfoContainer);  // where the effect of an enhancement plays
    FIELD(Ref<Table>, table_button);
    FIELD(Ref<Widget>, widgetBottom);
    FIELD(bool, IsHideAllButton) = false;
    using StatLines = std::vector<ShowSubStatParameter>;
    using Hero = Ref<player_data::MainCharacterData>;  // none: the current one

    void Init();  // once; an owner may call it before the panel wakes
    void Show(const Ref<IItem>& item, bool updateButtons, const Hero& hero = {});
    void Show(const Ref<IItem>& item, const StatLines& mainStats, const StatLines& subStats,
              const ItemPanelOptions& options = {});
    void UpdateButton(const Ref<IItem>& item);
    void HideButtons();  // when its popup closes: until then some keep their places for quick taps
    void Hide();

    // For the mediator. They act only on the item that is shown.
    void OnLockEquipment(Ref<IItem> item);
    void OnUnlockEquipment(Ref<IItem> item);
    void OnEnhanceEquipment(Ref<IItem> item);

    CallbackList<> onClose;  // by its close button
    Ref<IItem> collectData;
    bool isShow = false;
    Ref<AbsEquipmentInfoButton> removeButton, enhanceButton, equipButton, sellButton, runeButton, awakenButton,
        equipSlot1Button, equipSlot2Button, ancientEnhanceButton;

protected:
    void OnCreate() override;
    virtual void OnInit() = 0;
    virtual void OnShow(const Ref<IItem>& item, const StatLines& mainStats, const StatLines& subStats, const Hero& hero,
                        bool isPreview) = 0;
    virtual battle::EffectPathIndex UpgradeEffectPathIndex() = 0;

private:
    void AddUpgradeEffect();
    void AddButtons();
    std::vector<Ref<AbsEquipmentInfoButton>> Buttons() const;
    bool Shows(const Ref<IItem>& item) const;
    Routine OfferAwakening(Ref<IItem> item);
    void ClickClose();
    Ref<GameObject> fx;
    bool isInit = true;  // still to be done
    bool hasButtons = false;
    Ref<PetCollectData> wearer;
};

// Stands in an empty list: says what the hero lacks, and leads to where it is found.
class ShortCutFindItem : public Component {
    RECORD(ShortCutFindItem, Component)
    FIELD(Ref<Widget>, container);
    FIELD(Ref<Label>, lb_shortCut);
    FIELD(Ref<GameObject>, btn_shortCut);
    enum class FindItemType { WEAPON, ARMOR, ACCESSORY, COSMETIC, PET, RUNE, ORE_RUNE, CRAFTING_MATERIAL, ANCIENT };

    void Anchor(const Ref<Widget>& widget);
    void Show(FindItemType kind, const char* words = nullptr);  // words: a key, where the list leaves out some he has
    void Explain(std::string words);                            // nothing can ever be in this list
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    void ShortCut();
    FindItemType findItemType = FindItemType::WEAPON;
};

// A button with what it costs or brings (Theme/PriceButton).
class ButtonSellView : public Component {
    RECORD(ButtonSellView, Component)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_value);
    FIELD(Ref<Table>, table);

    void ListenerOnClick(Callback<> action) { onC.push_back(std::move(action)); }
    void UpdateTitle(std::string text) { lb_title->text = std::move(text); }
    void UpdateValue(int value, std::string_view prefix = "");

protected:
    void OnCreate() override;

private:
    void Click();
    std::vector<Callback<>> onC;
};

namespace Utils {
Ref<ShortCutFindItem> InstantiateShortCutFindItem(const Ref<Widget>& widget);  // as large as the widget
}

}
