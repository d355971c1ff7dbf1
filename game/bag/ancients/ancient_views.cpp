// The screen on which an ancient is enhanced, the popup that shows what came of it, and the words on its skill.
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/level_text.h"
#include "game/app/signals.h"
#include "game/bag/ancients/ancient_enhancement.h"
#include "game/bag/ancients/ancient_skill_view.h"
#include "game/bag/awakening/awakening.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/bag/equipment/equipment_lists.h"
#include "game/bag/equipment/equipment_popup.h"
#include "game/bag/equipment/item_info_container.h"
#include "game/doors/resource_bar.h"
#include "game/doors/shop_signals.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/items/display/item_cell.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/number_texts.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/news.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_popup.h"

namespace items {

// ---- The words on a skill

static std::optional<ChargedAncientSkill> SkillOf(const AncientSkillView::Info& info, int exp, Rarity rarity) {
    // The type is tested before the id is read, because skillId is taken as an ancient skill's
    // configuration id from here on.
    if (!info || info->SkillType != EquipmentSkillType::AncientSkill) return {};
    return ChargedAncientSkill{{AncientSkillConfigId(info->skillId).skillId, info->lv}, 0, exp, rarity};
}

// Cells and panels can pass whatever skill an item has: one that is not an ancient's turns into an
// empty optional, and the view hides itself.
void AncientSkillView::Show(const Info& info, int exp, Rarity rarity) {
    if (auto skill = SkillOf(info, exp, rarity)) UpdateData(*skill);
    else Hide();
}

void AncientSkillView::ShowMinMaxStat(const Info& info, Rarity rarity, EquipmentTier min, EquipmentTier max) {
    if (auto skill = SkillOf(info, 0, rarity))
        Write(AncientUtils::GetSkillFullTitleMinMaxTierAtLevel1(*skill, min, max),
              AncientUtils::GetSkillMinMaxTierAtLevel1Desc(*skill, min, max));
}

void AncientSkillView::UpdateData(const ChargedAncientSkill& skill) {
    Write(AncientUtils::GetSkillFullTitle(skill), AncientUtils::GetSkillDesc(skill));
}

// Both ways of showing a skill end here. The view is switched on again because an earlier Hide may
// have left it inactive, and the table is laid out last, once both labels have their new text.
void AncientSkillView::Write(std::string title, std::string description) {
    gameObject->SetActive(true);
    lbName->text = std::move(title);
    lbDesc->text = std::move(description);
    Get<Table>()->Reposition();
}

namespace {

using app::LocalizationText;
using app::SignalManager;
using config::SkillExtraStatType;
using player_data::CurrentHero;
using ui_services::BasePopup;
using ui_services::PopupCamera;
using Ancient = Ref<EquipmentCollectData>;

// ---- Choosing materials

class AncientEnhanceInventoryItemView : public BaseInventoryItemView {
    RECORD(AncientEnhanceInventoryItemView, BaseInventoryItemView)

protected:
    // The mark is worked out from the shared choice and not kept in the cell, so refreshing the
    // list is enough to bring it up to date after a change.
    std::vector<items::Overlay> Overlay() override {
        return {{Cell()->wg_inUse, AncientChoice()->IsMaterial(Cast<EquipmentCollectData>(collectData)), 1}};
    }
    void Click() override {
        auto item = Cast<EquipmentCollectData>(collectData);
        // Removal is tried before the refusal is looked up. With 20 of 20 chosen, a click on a
        // chosen ancient must still take it out, while a click on another one gets the reason why
        // it cannot join.
        if (AncientChoice()->IsMaterial(item)) SignalManager::Get<RemoveEnhanceAncientMaterialSignal>()->Dispatch(item);
        else if (auto* refusal = AncientChoice()->FindRefusal()) ui_services::Refuse(refusal);
        else SignalManager::Get<AddEnhanceAncientMaterialSignal>()->Dispatch(item);
    }
};

// A cell of the strip stands for an ancient that is already chosen, so a click has one meaning
// here, unlike in the inventory list.
class AncientEnhanceMaterialView : public BaseInventoryItemView {
    RECORD(AncientEnhanceMaterialView, BaseInventoryItemView)

protected:
    void Click() override {
        SignalManager::Get<RemoveEnhanceAncientMaterialSignal>()->Dispatch(Cast<EquipmentCollectData>(collectData));
    }
};

// The ancient with the level that it would reach, the strip of chosen materials and their price.
class AncientEnhanceMaterialContainer : public Component {
    RECORD(AncientEnhanceMaterialContainer, Component)
    FIELD(Ref<ItemCell>, equipmentView);
    FIELD(Ref<Label>, lb_lv);
    FIELD(Ref<Label>, lb_percent);
    FIELD(Ref<engine::ProgressBar>, ProgressBar);
    FIELD(Ref<ListView>, grid);
    FIELD(Ref<GameObject>, hint);  // while the strip is empty
    FIELD(Ref<Label>, lb_materialCount);
    FIELD(Ref<GameObject>, btn_enhance);
    FIELD(Ref<Label>, lb_price);
    FIELD(Ref<Table>, table_price);

    void Show(const Ancient& ancient) {
        mainAncient = ancient;
        equipmentView->ShowEquipment(ancient);
        // The strip starts with no rows and only learns how to fill them; UpdateData then copies
        // the choice into shown and sets the real count. The callback indexes shown, so the count
        // given to the grid must match its size.
        grid->Show<AncientEnhanceMaterialView>(0,
                                               [this](auto& cell, int index) { cell.Show(shown[std::size_t(index)]); });
        UpdateData();
    }
    void UpdateData() {
        // The old size tells an addition from a removal. New materials go to the end of the list,
        // so growing from 3 to 4 scrolls to index 3, while a removal leaves the strip where it is.
        const std::size_t before = shown.size();
        shown = AncientChoice()->GetMaterials();
        const int count = int(shown.size());
        grid->Refresh(count);
        if (shown.size() > before) grid->ScrollTo(count - 1);
        hint->SetActive(shown.empty());
        lb_materialCount->text = Format("{0}/{1}", count, AncientEnhanceMaterialData::maxMaterials);

        const float progress = AncientChoice()->GetProgressWithMaterial();
        ShowLevel(progress);
        // The price depends on the whole level that would be reached and on the number of
        // materials. When there is no price, 0 is displayed; the refusal itself comes from the
        // command once the button is pressed.
        const auto price = AncientUtils::GetEnhanceSoulCost(*mainAncient, int(progress), count);
        lb_price->text = Utils::NumberQuantityFormat(price.value_or(0));
        table_price->Reposition();
    }

protected:
    void OnCreate() override { OnClick(btn_enhance).Add(this, &AncientEnhanceMaterialContainer::Enhance); }

private:
    // Splits progress into a whole level and the way to the next: 12.5 gives level 12, "50 %" and
    // a half-filled bar. At the top level there is no next one, so the bar is full and the text
    // says so, whatever the fraction.
    void ShowLevel(float progress) {
        const int level = int(progress);
        const float way = progress - float(level);
        const bool isTop = level >= AncientUtils::GetMaxSkillPowerLevel(*mainAncient);
        lb_lv->text = app::LevelText(level);
        lb_percent->text = isTop ? LocalizationText::GetString("LEVEL_MAX") : Format("{0} %", int(way * 100));
        ProgressBar->SetValue(isTop ? 1 : way);
    }
    // Sends the choice as it is now, by value, so the order keeps its materials even when the
    // choice is cleared later.
    void Enhance() {
        SignalManager::Get<EnhanceAncientSignal>()->Dispatch(
            EnhanceAncientParams{mainAncient, AncientChoice()->GetMaterials()});
    }

    Ancient mainAncient;
    // The strip's own copy of the choice, which its cells read by index; UpdateData replaces it
    // before it refreshes the grid.
    Equipments shown;
};

// ---- The skill's figures as they are, and as the chosen materials would make them

struct StatContainer {
    SkillExtraStatType type;
    double statBefore, statAfter;
    bool isUp;
};

// Gives a line for each figure that changes with level and leaves out those that are constant.
// Power is listed if its maximum is above its minimum; cooldown is tested the other way round,
// because it gets shorter as the level rises. The flag isUp compares levels and not figures, so a
// shorter cooldown counts as an improvement too.
std::vector<StatContainer> GetStatContainers(const AncientUtils::SkillRow& row, int cur, int next) {
    using namespace AncientUtils;
    const bool isUp = cur < next;
    std::vector<StatContainer> stats;
    if (row.maxScalePower > row.minScalePower)
        stats.push_back(
            {SkillExtraStatType::scalePower, GetAncientSkillPower(row, cur), GetAncientSkillPower(row, next), isUp});
    const auto before = GetAncientSkillExtraStats(row, cur);
    const auto after = GetAncientSkillExtraStats(row, next);
    // One index serves four lists: the figures before and after, and the row's minimum and
    // maximum. They must keep the same order and length, or a figure would be paired with another
    // one's type.
    for (std::size_t i = 0; i < before.size(); ++i)
        if (row.MinExtraStats[i].Value != row.MaxExtraStats[i].Value)
            stats.push_back({before[i].Type, before[i].Value, after[i].Value, isUp});
    if (row.minCooldown > row.maxCooldown)
        stats.push_back({SkillExtraStatType::cooldown, GetCooldown(row, cur), GetCooldown(row, next), isUp});
    return stats;
}

class AncientEnhanceStatRow : public Component {
    RECORD(AncientEnhanceStatRow, Component)
    FIELD(Ref<Label>, lbDesc);
    FIELD(Ref<Label>, lbBefore);
    FIELD(Ref<Label>, lbAfter);

    void Show(const StatContainer& stat) {
        auto form = AncientUtils::GetSkillExtraStatConfig(stat.type);
        lbDesc->text = LocalizationText::GetString(form->localizeName);
        lbBefore->text = AncientUtils::FormatStatValue(*form, stat.statBefore, true);
        // The opening tag picks the colour by whether the level rises, and "[-]" ends it, so the
        // tags have to stay in pairs around the value.
        lbAfter->text = (stat.isUp ? "[A2CB27FF]" : "[E3DBB4FF]") +
                        AncientUtils::FormatStatValue(*form, stat.statAfter, true) + "[-]";
    }
};

class AncientEnhanceStatContainer : public Component {
    RECORD(AncientEnhanceStatContainer, Component)
    FIELD(Ref<ListView>, statRows);

    void Show(const Ancient& ancient) {
        equipmentCollectData = ancient;
        UpdateData();
    }
    void UpdateData() {
        // An ancient without skills has no first entry, and reading index 0 below would go out of
        // bounds.
        if (equipmentCollectData->configId->ancientSkills.empty()) return;
        auto& row = AncientUtils::RowOf(equipmentCollectData->configId->ancientSkills[0]);
        const int cur = AncientUtils::GetSkillPowerLevel(*equipmentCollectData);
        // Only whole levels count. If materials bring an ancient from level 3 to 3.8, next is
        // still 3: both columns then show the same figures and isUp is false.
        stats = GetStatContainers(row, cur, int(AncientChoice()->GetProgressWithMaterial()));
        statRows->Show<AncientEnhanceStatRow>(int(stats.size()),
                                              [this](auto& line, int index) { line.Show(stats[std::size_t(index)]); });
    }

private:
    Ancient equipmentCollectData;
    // Kept as a field because the list's callback captures this and reads the lines by index when
    // it fills a row.
    std::vector<StatContainer> stats;
};

// ---- The screen

class EnhanceAncientPopup : public BasePopup {
    RECORD(EnhanceAncientPopup, BasePopup)
    FIELD(Ref<EquipmentInventoryTabView>, tabView);
    FIELD(Ref<AbstractInventoryView>, inventoryView);
    FIELD(Ref<Label>, lb_slotcount);
    FIELD(Ref<GameObject>, btn_buyslot);
    FIELD(Ref<AncientEnhanceMaterialContainer>, materialContainer);
    FIELD(Ref<AncientEnhanceStatContainer>, statContainer);
    FIELD(Ref<GameObject>, resourcesContainer);
    FIELD(Ref<GameObject>, btn_close);

    void Show(Ancient ancient) {
        // Stored before the null test, so that after a call with nothing a later Refresh hides the
        // popup as well.
        mainAncient = ancient;
        if (!ancient) return Hide();
        // The list begins anew only when the popup was hidden. A Refresh of an open popup passes
        // here too and skips it.
        if (!gameObject->ActiveSelf()) inventoryView->BeginAnew();
        // The popup has to be active before the tab changes at the end, because the tab's handler
        // runs UpdateInventory, which does nothing on an inactive popup.
        SetActive(true);
        materialContainer->Show(ancient);
        statContainer->Show(ancient);
        tabView->OnChangeTab(InventoryType::ANCIENT);
    }
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Hide(); }

    // Choosing changes neither the main ancient nor which ancients are on offer, so the panels
    // reread the choice and the list redraws its cells without being built again. The argument is
    // ignored, which lets adding and removing share this handler.
    void ShowChoice(Ancient) {
        materialContainer->UpdateData();
        statContainer->UpdateData();
        inventoryView->list->Refresh();
    }
    // Only opens the result here; the screen itself is brought up to date by Refresh, when that
    // popup is closed.
    void EnhanceSuccess(Ancient ancient) {
        SignalManager::Get<ShowEnhanceAncientSuccessPopupSignal>()->Dispatch(ancient);
    }
    void Refresh() { Show(mainAncient); }

    void UpdateInventory() {
        // A purchase can be announced while the screen is hidden, perhaps before it was ever
        // shown, when mainAncient is still null and is dereferenced below.
        if (!gameObject->Active()) return;
        auto locks = CurrentHero()->equipmentLockData;
        auto rule = GetAwakenEquipmentWithTypeRule(mainAncient, InventoryType::ANCIENT, locks);
        SignalManager::Get<ShowInventorySignal>()->Dispatch(ShowInventoryParameter{
            inventoryView, InventoryType::ANCIENT, rule, EquipmentPowerComparer(), mainAncient->GetCollectID()});
        UpdateSlotCount();
        // Tested after the signal above, which is expected to have filled collectdata; an empty
        // result puts the shortcut in place of the list.
        if (!inventoryView->collectdata.empty()) shortCutFindItem->Hide();
        else shortCutFindItem->Show(ShortCutFindItem::FindItemType::ANCIENT, "AWAKEN_NOTHING_SPARE");
    }
    void UpdateSlotCount() { lb_slotcount->text = SlotCountText(); }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        tabView->Init(InventoryType::ANCIENT, {this, &EnhanceAncientPopup::ShowInventoryWithTab});
        lobby::InstantiateUserResourcesView({resourcesContainer,
                                             lobby::UserResourcesLeftCornerType::Back,
                                             {this, &BasePopup::Hide},
                                             LocalizationText::INVENTORY});
        shortCutFindItem = Utils::InstantiateShortCutFindItem(inventoryView->inventoryRect);
        shortCutFindItem->Hide();
        OnClick(btn_close).Add(this, &BasePopup::Hide);
        OnClick(btn_buyslot).Add([] { SignalManager::Get<ShowInventoryExpandPopupSignal>()->Dispatch(); });
    }

private:
    // There is a single tab, so its type carries no news. Opening it marks ancients as seen and
    // then builds the list.
    void ShowInventoryWithTab(InventoryType) {
        player_data::NewItems()->SetSeen(EquipmentCategory::ANCIENT);
        UpdateInventory();
    }

    Ancient mainAncient;
    Ref<ShortCutFindItem> shortCutFindItem;
};

class EnhanceAncientPopupMediator : public MediatorOf<EnhanceAncientPopup> {
    RECORD(EnhanceAncientPopupMediator, Mediator)
    using Popup = EnhanceAncientPopup;

    void OnRegister() override {
        // The success signal is kept apart from the update signal: the first opens the result
        // popup, the second, sent when that popup closes, rebuilds this screen.
        Listen<OnAddEnhanceAncientMaterialSignal, OnRemoveEnhanceAncientMaterialSignal>(&Popup::ShowChoice);
        Listen<OnEnhanceAncientSuccessSignal>(&Popup::EnhanceSuccess);
        Listen<UpdateEnhanceAncientPopupSignal>(&Popup::Refresh);
        Listen<OnExpandInventorySuccessSignal>(&Popup::UpdateSlotCount);
        Listen<shop::OnBuyTreasureSuccessSignal>(&Popup::UpdateInventory);
    }
};

class EnhanceAncientSuccessPopup : public BasePopup {
    RECORD(EnhanceAncientSuccessPopup, BasePopup)
    FIELD(Ref<GameObject>, detailContainer);
    FIELD(Ref<GameObject>, btnOk);

    void Show(const Ancient& ancient) {
        SetActive(true);
        // The ancient is put on the left side of a comparison with nothing on the right, so the
        // left columns hold its own lines and are the ones to show.
        const auto lines = GetIItemLogic(ancient->EnhanceItemType())->CompareItem(ancient, {});
        equipmentInfoContainer->Show(ancient, lines.mainLeft, lines.subLeft);
    }
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Close(); }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        equipmentInfoContainer = Utils::InstantiatePrefab<AbsItemInfoContainer>(
            "GUIPrefabs/Equipment/EquipmentInfoContainer", detailContainer);
        equipmentInfoContainer->Init();
        equipmentInfoContainer->LockButton->Hide();
        equipmentInfoContainer->onClose.Add(this, &EnhanceAncientSuccessPopup::Close);
        // The button belongs to this popup but sits in the footer of the panel made above. Its
        // position is reset after the move, since it is measured from the new parent.
        btnOk->SetParent(equipmentInfoContainer->widgetBottom->gameObject, false);
        btnOk->SetLocalPosition({});
        OnClick(btnOk).Add(this, &EnhanceAncientSuccessPopup::Close);
    }

private:
    // The OK button, the panel's own closing and the back action all come through here, because
    // the signal is what makes the enhancement screen reread the ancient and drop the used
    // materials. A plain Hide would leave it out of date.
    void Close() {
        Hide();
        SignalManager::Get<UpdateEnhanceAncientPopupSignal>()->Dispatch();
    }

    Ref<AbsItemInfoContainer> equipmentInfoContainer;
};

class ShowEnhanceAncientPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<EquipmentCollectData> ancient;

    void Execute() override {
        // The choice is shared, so it may still hold materials picked for another ancient. It has
        // to be emptied and given its new main ancient before Show, which computes progress from
        // both at once.
        AncientChoice()->Clear();
        AncientChoice()->SetMainAncient(ancient);
        GetInstance<EnhanceAncientPopup>("GUIPrefabs/Equipment/EnhanceAncientPopup", PopupCamera::UI_2)->Show(ancient);
        SignalManager::Get<ui_services::ShowBackgroundPopupSignal>()->Dispatch("GUITextures/BG/BGinventory");
    }
};

using ShowEnhanceAncientSuccessPopupCmd =
    ui_services::ShowPopupCmd<EnhanceAncientSuccessPopup, "GUIPrefabs/Equipment/EnhanceAncientSuccessPopup",
                              PopupCamera::UI_2, EquipmentCollectData>;

void BindAncientScreens(Context& context) {
    context.commandBinder->Bind<ShowEnhanceAncientPopupSignal>().To<ShowEnhanceAncientPopupCmd>();
    context.commandBinder->Bind<ShowEnhanceAncientSuccessPopupSignal>().To<ShowEnhanceAncientSuccessPopupCmd>();
    context.mediationBinder->Bind<EnhanceAncientPopup>().To<EnhanceAncientPopupMediator>();
}
const app::Feature feature("ancient screens", BindAncientScreens);
// Lists the component classes of this file, the cell and row types among them; a new component
// belongs here as well.
const Registered<AncientSkillView, AncientEnhanceInventoryItemView, AncientEnhanceMaterialView,
                 AncientEnhanceMaterialContainer, AncientEnhanceStatRow, AncientEnhanceStatContainer,
                 EnhanceAncientPopup, EnhanceAncientSuccessPopup>
    registered;

}
}
