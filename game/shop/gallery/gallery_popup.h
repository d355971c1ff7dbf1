#pragma once
#include "game/bag/equipment/hero_view.h"
#include "game/shop/gallery/gallery_data.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/tab_view.h"

namespace battle {
struct DisplayCharacterInfo;
}

namespace items {

// One look that is tried on, with the eye that hides it. It stands beside an ItemCell.
class CosmeticGalleryEquipmentSlotView : public Component {
    RECORD(CosmeticGalleryEquipmentSlotView, Component)
    FIELD(Ref<Sprite>, sp_changeVisualEnableLeft);
    FIELD(Ref<Sprite>, sp_changeVisualEnableRight);

    void Init(EquipmentType slot, bool isLeft);             // a left slot takes the right eye
    void Show(const ICosmeticGalleryItemData::Look& look);  // none: empty
    EquipmentType type = EquipmentType::COSMETIC_WEAPON;

private:
    void OnClickBtnEnableVisual();
    Ref<Sprite> eye;
};

// The current hero in what is tried on.
class CosmeticGalleryCharacterView : public Component {
    RECORD(CosmeticGalleryCharacterView, Component)
    FIELD(Ref<items::CharacterSimpleStatView>, CharacterSimpleStatView);
    FIELD(Ref<GameObject>, modelRoot);
    FIELD(std::vector<Ref<GameObject>>, slot);
    FIELD(Ref<GameObject>, btn_reset);
    FIELD(Ref<GameObject>, btn_test);  // starts a short battle in these looks

    void Show();
    static battle::DisplayCharacterInfo GetCosmeticTestData(const player_data::MainCharacterData& hero);

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    void UpdateCosmeticSlot();
    void ShowModelPreview();
    void OnModelLoaded(Ref<GameObject> model);
    void Test();
    std::vector<Ref<CosmeticGalleryEquipmentSlotView>> slotViews;
};

// One entry, to try on or to buy.
class CosmeticGalleryInventoryItemView : public Component {
    RECORD(CosmeticGalleryInventoryItemView, Component)
    FIELD(Ref<Sprite>, sp_rarity);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Sprite>, sp_itemType);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_setName);
    FIELD(Ref<GameObject>, wg_select);
    FIELD(Ref<GameObject>, btn_try);
    FIELD(Ref<GameObject>, btn_buy);

    void Show(const GalleryEntry& entry);

protected:
    void OnCreate() override;

private:
    void CheckIsSelect();
    void Try();
    void Buy();
    GalleryEntry itemInfo;
};

// A tab of any of the gallery's rows. It stands for its place in the row.
class CosmeticGalleryTabView : public ui_services::AbsTabView<int> {
    RECORD(CosmeticGalleryTabView, ui_services::TabView)
    std::string GetTabName(int) override;
    std::string valueName;
};

// The gallery: the hero on the left, and on the right the entries below two rows of tabs.
class CosmeticGalleryPopup : public ui_services::BasePopup {
    RECORD(CosmeticGalleryPopup, ui_services::BasePopup)
    FIELD(Ref<CosmeticGalleryCharacterView>, characterView);
    FIELD(Ref<GameObject>, tabContainer);
    FIELD(std::vector<Ref<GameObject>>, subTabContainers);  // in the order of CosmeticGalleryTabType
    FIELD(Ref<ListView>, inventoryView);
    FIELD(Ref<GameObject>, emptyNote);
    FIELD(Ref<GameObject>, shelf);  // fills what a single line leaves free
    FIELD(Ref<GameObject>, resourcesContainer);

    void Show();  // on what is new
    void ShowInventory(const ICosmeticGalleryValidator& validator, const ICosmeticGalleryComparer& comparer);
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDisable() override;

private:
    // A row of tabs. It comes back on its first.
    struct TabInfo {
        void ActiveTab();
        void DeactiveTab() { container->SetActive(false); }
        Ref<GameObject> container;
        std::vector<Ref<CosmeticGalleryTabView>> tabViews;
    };
    template <class Tab>
    static TabInfo MakeRow(const Ref<GameObject>& container, const Callback<int>& onSelect);
    template <class SubTab>
    void AddSubRow(ICosmeticGalleryValidator (*validator)(SubTab));
    void OnChangeTab(int tab);

    TabInfo mainTab;
    std::vector<TabInfo> subTabs;
};

}
