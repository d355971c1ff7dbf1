/*
 * Shows a hero's masteries beside his rune inventory and lets the player put runes aside for
 * training. The cells, the tabs and the training container share MasteryChoice, which holds the
 * chosen mastery and the runes put aside. A cell doesn't change it directly: it sends a signal,
 * and the answer comes back through UpdateMaterials, which redraws cells and training together.
 * Choosing a mastery swaps the list for the training container; leaving the training resets the
 * choice. For another player's hero the rune side is hidden, and his stats and model are shown
 * instead.
 */
#include "game/heroes/masteries/mastery_popup.h"
#include "game/app/signals.h"
#include "game/bag/equipment/equipment_popup.h"
#include "game/bag/pets/pet_preview.h"
#include "game/bag/rewards/chest_popup.h"
#include "game/bag/runes/rune_lists.h"
#include "game/battle/models/dressed_models.h"
#include "game/doors/arrival.h"
#include "game/doors/home_button.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/mastery_signals.h"
#include "game/doors/resource_bar.h"
#include "game/heroes/skills/skill_manager.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/records/items/inventory.h"
#include "game/ui_services/badge.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/screens.h"
#include "game/ui_services/utils.h"

namespace lobby {

using namespace ui_services;
using app::SignalManager;
using Tab = items::RuneInventoryTabType;
using tutorial::TutorialKey;

namespace {

// The order matters: OnCreate gives the tab at each index to the view at the same index in
// RuneInventoryTabViews, so the layout needs at least four views in this order.
constexpr std::array tabs{Tab::OFFENSE, Tab::DEFENSE, Tab::SURVIVAL, Tab::TACTIC};

// A rune type that belongs to none of the tabs falls back to OFFENSE, so the caller gets a tab
// that exists.
Tab TabOf(items::RuneType type) {
    auto found = std::ranges::find_if(tabs, [&](Tab tab) { return items::IsOnRuneTab(type, tab); });
    return found == tabs.end() ? Tab::OFFENSE : *found;
}

class MainSceneButtonMasteryNotify : public AbsButtonNotify {
    RECORD(MainSceneButtonMasteryNotify, AbsButtonNotify)
    bool IsNotify() override { return false; }
};

const Registered<MasteryPopup, MasteryPopupInventoryItemView, TrainMasterySuccessPopup, MainSceneButtonMasteryNotify>
    registered;

const HomeButton homeButton({.place = "Belongings/Mastery",
                             .open = Sending<ShowMasteryPopupSignal>(),
                             .feature = app::FeatureName::Mastery,
                             .anchor = tutorial::TutAnchorObject::BTN_OPEN_MASTERY});

const Screens screens([](PopupManager& popups) {
    popups.AddFullScreen<MasteryPopup>();
    popups.SetAutoBack<MasteryPopup>(Screens::By<ShowMainScenePopupSignal>());
    // Coming back by ShowMasteryPopupSignal runs the full Show for the current hero, which resets
    // MasteryChoice. Runes put aside before the detour are therefore no longer chosen.
    popups.AddToBackPrePopupSystem<SkillManagerPopup, MasteryPopup>(Screens::By<ShowMasteryPopupSignal>());
    popups.AddToBackPrePopupSystem<items::ChestPopup, MasteryPopup>(Screens::By<ShowMasteryPopupSignal>());
    popups.AddToBackPrePopupSystem<items::EquipmentPopup, MasteryPopup>(Screens::By<ShowMasteryPopupSignal>());
});

}

// ---- A stack of runes

Ref<items::Rune> MasteryPopupInventoryItemView::GetRune() const { return Cast<items::Rune>(collectData); }

// Runes put aside stay in the inventory until the training is paid for, so they are subtracted
// here: 5 owned with 2 aside gives 3. The floor of zero keeps a negative number off the cell if
// more are aside than owned.
int MasteryPopupInventoryItemView::CountLeft() const {
    auto rune = GetRune();
    return std::max(0, rune->count() - MasteryChoice()->MaterialCountOfRarity(rune->type, rune->rarity));
}

void MasteryPopupInventoryItemView::OnShow(const Ref<items::ICollectData>&) {
    Cell()->ShowRune(GetRune()->type, GetRune()->rarity, CountLeft());
}

// The veil lies over a cell only while a mastery is chosen, and for one of two reasons: the rune
// is of another type, or none of it is left. PutAside relies on the veil as its test for both, so
// a change here also changes what can be put aside.
std::vector<items::Overlay> MasteryPopupInventoryItemView::Overlay() {
    auto mastery = MasteryChoice()->GetMasteryInfo();
    auto veil = Cell()->wg_overlayText;
    const bool fits = mastery && mastery->GetRuneType() == GetRune()->type;
    veil->GetBelow<Label>(true)->text = LocalizationText::GetString(fits ? "OUT_OF_STOCK" : "RUNE_NOT_MATCH");
    return {{veil, mastery && (!fits || CountLeft() == 0), 1}};
}

void MasteryPopupInventoryItemView::OnCreate() {
    BaseInventoryItemView::OnCreate();
    TouchArea::Of(gameObject)->onPress.Add(this, [this](Ref<GameObject>, bool down) {
        if (held) held->Stop();
        if (!down) return;
        // Cleared at the next press and not at the release, because Click still has to learn
        // whether the finger that just left was repeating.
        hasRepeated = false;
        held = StartTask(WhileHeld(GetRune()));
    });
}

// A touch that has turned into a drag no longer counts, so scrolling the list from a cell doesn't
// put runes aside.
static bool IsHeld(const Ref<TouchArea>& area) {
    return std::ranges::any_of(Touches::All(), [&](auto& touch) { return touch.area == area && !touch.dragged; });
}

// After the first wait it puts one rune aside at each step: a finger held for 0.7 seconds gives
// three, at about 0.45, 0.55 and 0.65. The rune is remembered from the press, since redrawing the
// inventory may give this cell another stack; the loop then ends instead of going on with the
// wrong runes.
Routine MasteryPopupInventoryItemView::WhileHeld(Ref<items::Rune> rune) {
    constexpr float patience = 0.45f, pace = 0.1f;
    co_yield Seconds{patience};
    while (IsHeld(Get<TouchArea>()) && GetRune() == rune) {
        // Set before the attempt, so that even a refused one swallows the click that follows and
        // the player isn't refused twice.
        hasRepeated = true;
        if (!PutAside()) co_return;
        co_yield Seconds{pace};
    }
}

// A tap shorter than the wait leaves hasRepeated false and puts one rune aside. After a long hold
// the click is dropped and the flag is cleared.
void MasteryPopupInventoryItemView::Click() {
    if (!std::exchange(hasRepeated, false)) PutAside();
}

bool MasteryPopupInventoryItemView::PutAside() {
    auto mastery = MasteryChoice()->GetMasteryInfo();
    if (!mastery || Cell()->wg_overlayText->ActiveSelf()) return false;
    // Judged by the level that the runes already aside would reach, soul link included, so that no
    // more are added once they suffice. The fraction is cut off: with a top level of 10, 9.9 still
    // accepts a rune and 10.0 refuses.
    if (MasteryUtils::IsMaxLevel(int(MasteryChoice()->GetLevelProgressWithMaterialAndSoulLink()), *mastery)) {
        Refuse("TRAIN_MASTERY_REACH_MAX_LEVEL");
        return false;
    }
    SignalManager::Get<AddMaterialToTrainMasterySignal>()->Dispatch(GetRune()->type, GetRune()->rarity);
    return true;
}

// ---- The screen

void MasteryPopup::OnCreate() {
    BasePopup::OnCreate();
    for (std::size_t i = 0; i < tabs.size(); ++i)
        RuneInventoryTabViews.at(i)->Init(tabs[i], {this, &MasteryPopup::ShowInventoryWithTab});
    userResourcesView = InstantiateUserResourcesView(
        {resourcesContainer,
         UserResourcesLeftCornerType::Back,
         {this, &BasePopup::BackPopup},
         Utils::FirstLetterUpcase(LocalizationText::GetString("MAIN_SCENE_BUTTON_MASTERY"))});
    shortCutFindItem = items::Utils::InstantiateShortCutFindItem(InventoryView->inventoryRect);
    shortCutFindItem->Hide();
}

void MasteryPopup::onEnable() {
    BasePopup::onEnable();
    TellTutorial(TutorialKey::SHOW_MASTERY);
}

void MasteryPopup::OnDisable() {
    BasePopup::OnDisable();
    // A model is loaded only for another player's hero, so the shared root is left alone when the
    // player's own was on show.
    if (!allowEdit) battle::ClearModel(battle::GetCharacterModelRoot2());
}

// The popup is activated and both hero and allowEdit are stored before HideTrainMasteryContainer,
// because that call refreshes the inventory, which does nothing while inactive, and passes both
// values to the table.
void MasteryPopup::Show(const Ref<MasteryUtils::Hero>& hero, bool isEditable) {
    SetActive(true);
    mainCharacterData = hero;
    allowEdit = isEditable;
    userResourcesView->resourcesContainer->gameObject->SetActive(allowEdit);
    userResourcesView->btn_setting->SetActive(allowEdit);
    for (auto& part : runeSide) part->SetActive(allowEdit);
    owner->gameObject->SetActive(!allowEdit);
    if (!allowEdit) ShowOwner();
    HideTrainMasteryContainer();
    ShowTab();
}

void MasteryPopup::ShowOwner() {
    owner->UpdateData(*mainCharacterData);
    battle::ClearModel(battle::GetCharacterModelRoot2());
    battle::LoadModelReview(*mainCharacterData, {this, &MasteryPopup::OnModelLoaded},
                            Make<battle::UiLoadModelLogic>(modelRoot));
}

// Loading may finish after the popup has closed; the model is then destroyed rather than left in
// the scene. The pet waits for this callback because it is placed by the hero's position and
// angles.
void MasteryPopup::OnModelLoaded(Ref<GameObject> model) {
    if (!ActiveAndEnabled()) return model->Destroy();  // it came too late
    items::PetUtilities::LoadPetPreview(*mainCharacterData, Make<battle::UiLoadModelLogic>(modelRoot),
                                        model->LocalPosition(), model->LocalEulerAngles());
}

void MasteryPopup::ShowTab() {
    for (auto& view : RuneInventoryTabViews) view->OnChangeTab(curTab);
}

void MasteryPopup::ShowInventoryWithTab(Tab tab) {
    curTab = tab;
    UpdateInventory();
}

void MasteryPopup::UpdateInventory() {
    if (!gameObject->Active() || !allowEdit) return;
    lb_advice->text =
        LocalizationText::GetString(MasteryChoice()->GetMasteryInfo() ? "MASTERY_RUNES_HINT" : "MASTERY_FIRST_HINT");
    SignalManager::Get<items::ShowInventorySignal>()->Dispatch({InventoryView, items::InventoryType::RUNE,
                                                                items::GetRuneWithTypeRule(curTab), items::RuneComparer,
                                                                int(curTab)});
    // The view's data is read straight after the dispatch, so the signal's handler has to fill it
    // before returning. An empty tab offers the shortcut for finding runes.
    if (InventoryView->collectdata.empty()) shortCutFindItem->Show(items::ShortCutFindItem::FindItemType::RUNE);
    else shortCutFindItem->Hide();
}

void MasteryPopup::SelectMasteryToTrain(Ref<MasteryInfo> mastery) {
    if (!allowEdit) return;
    if (MasteryUtils::IsMaxLevel(MasteryUtils::GetMasteryLevel(*mastery, *mainCharacterData), *mastery))
        return Refuse("TRAIN_MASTERY_REACH_MAX_LEVEL");
    // The choice comes first: the training container takes its runes, price and progress from
    // MasteryChoice, not from the mastery passed to Show.
    MasteryChoice()->SelectMastery(mastery);
    curTab = TabOf(mastery->GetRuneType());
    ShowTab();
    MasterTableView->Hide();
    TrainMasteryContainer->Show(*mastery);
    TellTutorial(TutorialKey::SHOW_TRAIN_MASTERY_LAYOUT);
}

void MasteryPopup::UpdateMaterials() {
    UpdateInventory();
    TrainMasteryContainer->UpdateData();
}

// ClearMaterial empties the runes but keeps the mastery selected, so the training stays open on
// it. The progress sent to the result popup is the one stored after the experience was added.
void MasteryPopup::TrainSuccess() {
    auto mastery = MasteryChoice()->GetMasteryInfo();
    UpdateInventory();
    TrainMasteryContainer->Show(*mastery);
    SignalManager::Get<ShowTrainMasterySuccessPopupSignal>()->Dispatch(mastery, MasteryChoice()->GetLevelProgress(0));
}

void MasteryPopup::HideTrainMasteryContainer() {
    // Reset has to precede the refresh, or the cells would keep their veils and reduced counts.
    // Showing the table again also brings its levels up to date after a training.
    MasteryChoice()->Reset();
    UpdateInventory();
    MasterTableView->Show(mainCharacterData, allowEdit);
    TrainMasteryContainer->Hide();
}

void MasteryPopup::ExecuteBack() {
    if (TrainMasteryContainer->gameObject->ActiveSelf()) HideTrainMasteryContainer();
    else BackPopup();
}

// ---- The result

void TrainMasterySuccessPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btnClick).Add(this, &TrainMasterySuccessPopup::Hide);
}

void TrainMasterySuccessPopup::Show(const MasteryInfo& mastery, float levelProgress) {
    SetActive(true);
    lb_name->text = LocalizationText::GetString(mastery.localizeName);
    ShowMasteryIcon(mastery, sp_icon);
    ShowMasteryProgress(mastery, levelProgress, *lb_lv, *lb_progress, *progress);
    substatView->Show({mastery.GetStatType(), float(MasteryUtils::GetStat(int(levelProgress), mastery))});
}

}
