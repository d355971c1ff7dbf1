/*
 * Shows items in detail, either two side by side or one with a button to act on it. Both popups
 * draw through ItemPanels, which holds an equipment panel and a pet panel in the same place and
 * picks one by the item's kind. In the comparer, success signals reach the mediator, which drops a
 * side or shows the request again, and CheckHide closes the popup once neither side is shown. The
 * preview takes a request that can build an item nobody owns, and answers through the callbacks in
 * it.
 */
#include "game/bag/equipment/comparer_popup.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/bag/equipment/item_info_container.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/player_data/current_hero.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/show_popup.h"

namespace items {

using player_data::CurrentHero;
using ui_services::PopupCamera;

// ---- A place for an item

void ItemPanels::Create(const Ref<GameObject>& holder, const Callback<>& onClose) {
    using ui_services::Utils::InstantiatePrefab;
    equipment = InstantiatePrefab<AbsItemInfoContainer>("GUIPrefabs/Equipment/EquipmentInfoContainer", holder);
    pet = InstantiatePrefab<AbsItemInfoContainer>("GUIPrefabs/Pet/PetInfoContainer", holder);
    // Both panels get the same callback, so the owner needn't know which of them was closed.
    for (auto& panel : All()) {
        panel->Init();
        panel->onClose.Add(onClose);
    }
}

ItemPanels::Panel ItemPanels::PickItemInfoContainer(EnhanceItemType kind) const {
    // Whatever isn't equipment goes to the pet panel. This doesn't hide the other panel, so
    // callers run Hide first when the kind may change.
    return kind == EnhanceItemType::EQUIPMENT ? equipment : pet;
}

bool ItemPanels::IsShown() const {
    return std::ranges::any_of(All(), [](auto& panel) { return panel->isShow; });
}

void ItemPanels::Hide() {
    for (auto& panel : All()) panel->Hide();
}

// ---- Two items

// What one wears beside the other tells nothing about its worth.
static bool TakeOnePlace(const Ref<IItem>& left, const Ref<IItem>& right) {
    // Two pieces of equipment match by EquipmentType. Otherwise the kind decides: two pets match,
    // a pet and a weapon don't.
    const auto worn = Cast<EquipmentCollectData>(left), picked = Cast<EquipmentCollectData>(right);
    if (worn && picked) return worn->configId->EquipmentType == picked->configId->EquipmentType;
    return left->EnhanceItemType() == right->EnhanceItemType();
}

static ComparerItemResult Compare(const Ref<IItem>& left, const Ref<IItem>& right) {
    auto logic = GetIItemLogic((left ? left : right)->EnhanceItemType());
    // Items of different places are each compared with nothing, and the result takes the left
    // lines from one and the right lines from the other. Those inner calls have one side missing,
    // so they end here without going deeper. At least one item must be given, or the line above
    // has no kind to ask.
    if (!left || !right || TakeOnePlace(left, right)) return logic->CompareItem(left, right);
    const auto ofLeft = Compare(left, {}), ofRight = Compare({}, right);
    return {ofLeft.mainLeft, ofRight.mainRight, ofLeft.subLeft, ofRight.subRight};
}

void EquipmentComparerPopup::OnCreate() {
    BasePopup::OnCreate();
    leftPanels.Create(leftContainer, [this] {
        RemoveLeft();
        CheckHide();
    });
    rightPanels.Create(rightContainer, [this] {
        RemoveRight();
        CheckHide();
    });
}

void EquipmentComparerPopup::onEnable() {
    BasePopup::onEnable();
    TellTutorial(tutorial::TutorialKey::SHOW_EQUIPMENT_INFO_POPUP);
}

void EquipmentComparerPopup::OnDisable() {
    BasePopup::OnDisable();
    // Show keeps the former item of a side that a request leaves out, so without this an old item
    // would come back at the next opening.
    left = right = nullptr;
    for (auto& side : {leftPanels, rightPanels})
        for (auto& panel : side.All()) panel->HideButtons();
}

void EquipmentComparerPopup::Show(ShowItemComparerParameter request) {
    // Leaving here also makes sure that Compare below gets at least one item.
    if (!request.LeftCollectData && !request.rightCollectData) return Hide();
    SetActive(true);
    // The new item may be of the other kind, and its panel would then join the old one in the same
    // place.
    leftPanels.Hide();
    rightPanels.Hide();
    parameter = request;
    const bool wantsLeft = IsShowLeft();
    if (request.LeftCollectData && request.showLeft) left = request.LeftCollectData;
    if (request.rightCollectData) right = request.rightCollectData;

    // With showLeft off, the request's left item isn't kept in left, yet the right one is still
    // measured against it.
    const Ref<IItem> compared = left ? left : request.LeftCollectData;
    const auto lines = Compare(compared, right);
    if (compared && wantsLeft)
        leftPanels.PickItemInfoContainer(compared->EnhanceItemType())
            ->Show(compared, lines.mainLeft, lines.subLeft, {.updateButtons = true, .wearer = request.wearer});
    if (right)
        rightPanels.PickItemInfoContainer(right->EnhanceItemType())
            ->Show(right, lines.mainRight, lines.subRight, {.updateButtons = true, .wearer = request.wearer});
    CheckHide();
}

void EquipmentComparerPopup::Reshow() {
    // Show would open a closed popup, so a success signal must not get through while it is
    // inactive.
    if (gameObject->Active()) Show(parameter);
}

void EquipmentComparerPopup::OnEquip() {
    if (!gameObject->Active()) return;
    RemoveRight();
    RemoveLeft();
    CheckHide();
}

void EquipmentComparerPopup::OnUnequip() {
    if (!gameObject->Active()) return;
    RemoveLeft();
    // The right item is shown again by itself, because its lines were still compared with what has
    // just been taken off. If it wasn't shown, CheckHide closes the popup.
    if (right && rightPanels.IsShown()) Show({.rightCollectData = right, .wearer = parameter.wearer});
    CheckHide();
}

void EquipmentComparerPopup::OnSell() {
    if (!gameObject->Active()) return;
    RemoveRight();
    DropWhatIsSold();
}

static bool IsSold(const Ref<IItem>& item) {
    auto hero = CurrentHero();
    // An item counts as sold when the hero no longer has its collect ID. A missing item doesn't
    // count.
    return item && !GetIItemLogic(item->EnhanceItemType())->GetItem(*hero, item->GetCollectID());
}

void EquipmentComparerPopup::DropWhatIsSold() {
    if (!gameObject->Active()) return;
    // The left item may be known from the request alone, when it was compared but not shown.
    if (IsSold(left ? left : parameter.LeftCollectData)) RemoveLeft();
    if (IsSold(right)) RemoveRight();
    CheckHide();
}

void EquipmentComparerPopup::RemoveLeft() {
    // The request is cleared too, or Reshow would bring the item back.
    left = parameter.LeftCollectData = nullptr;
    leftPanels.Hide();
}

void EquipmentComparerPopup::RemoveRight() {
    right = parameter.rightCollectData = nullptr;
    rightPanels.Hide();
}

void EquipmentComparerPopup::CheckHide() {
    leftVeil->SetActive(leftPanels.IsShown());
    // With a wearer and no left panel, petVeil stands in for rightVeil, so those two are never on
    // together. The panels have to be changed before this runs, as it goes by what they show now.
    const bool besidePet = parameter.wearer && !leftPanels.IsShown();
    rightVeil->SetActive(rightPanels.IsShown() && !besidePet);
    petVeil->SetActive(rightPanels.IsShown() && besidePet);
    if (!leftPanels.IsShown() && !rightPanels.IsShown()) Hide();
}

// ---- One item

using Preview = ShowEquipmentPreviewParameter;

// Builds a fresh item for a preview, so the panels can draw it like an owned one.
template <class Item, class Definition>
static Ref<IItem> Unowned(const Ref<Definition>& definition, int enhanceLv, int awakenExp) {
    auto item = Make<Item>(definition, 0);
    item->SetEnhanceLevel(enhanceLv);
    item->SetAwakenExp(awakenExp);
    return item;
}

// A missing hero is settled when the request is made, not when it is shown.
Preview::ShowEquipmentPreviewParameter(Ref<IItem> item, Callback<> onClickOk, Callback<> onClickClose, Hero hero)
    : item(std::move(item)),
      onClickOk(std::move(onClickOk)),
      onClickClose(std::move(onClickClose)),
      MainCharacterData(hero ? hero : CurrentHero()) {}

Preview::ShowEquipmentPreviewParameter(const Ref<EquipmentConfigId>& equipment, int enhanceLv, int awakenExp,
                                       Callback<> onClickOk, Callback<> onClickClose, Hero hero)
    : Preview(Unowned<EquipmentCollectData>(equipment, enhanceLv, awakenExp), onClickOk, onClickClose, hero) {}

Preview::ShowEquipmentPreviewParameter(const Ref<PetConfigId>& pet, int enhanceLv, int awakenExp, Callback<> onClickOk,
                                       Callback<> onClickClose, Hero hero)
    : Preview(Unowned<PetCollectData>(pet, enhanceLv, awakenExp), onClickOk, onClickClose, hero) {}

Preview& Preview::SetRune(std::vector<RuneSlot> runeSlots) {
    // The cast gives null for a pet, which is then left alone. The runes go into the item itself,
    // not into a copy kept by the request.
    if (auto equipment = Cast<EquipmentCollectData>(item)) equipment->runeSlots = std::move(runeSlots);
    return *this;
}

Preview& Preview::SetReforgeCount(int count) {
    if (auto equipment = Cast<EquipmentCollectData>(item)) equipment->reforgeCount = count;
    return *this;
}

Preview& Preview::SetOwnerName(std::optional<std::string> name) {
    if (auto equipment = Cast<EquipmentCollectData>(item)) equipment->ownerName = std::move(name);
    return *this;
}

Preview& Preview::SetCompareWith(Ref<IItem> targetItem) {
    targetCompare = std::move(targetItem);
    return *this;
}

Preview& Preview::Offer(const char* textKey) {
    // Keeps the pointer and not the text, so the key must outlive the request, as a string literal
    // does.
    deed = textKey;
    return *this;
}

void EquipmentPreviewPopup::OnCreate() {
    BasePopup::OnCreate();
    panels.Create(container, {this, &EquipmentPreviewPopup::Close});
    OnClick(btnClick).Add(this, &EquipmentPreviewPopup::ClickOk);
}

void EquipmentPreviewPopup::Show(const Preview& request) {
    SetActive(true);
    parameter = request;
    if (!request.item) return Hide();
    btnClick->GetBelow<Label>()->text = app::LocalizationText::GetString(request.deed ? request.deed : "BTN_OK");
    const EnhanceItemType kind = request.item->EnhanceItemType();
    // The target takes the left side and may be missing. Its own lines are dropped, since one item
    // is shown here.
    const auto lines = GetIItemLogic(kind)->CompareItem(request.targetCompare, request.item);
    panels.Hide();
    panels.PickItemInfoContainer(kind)->Show(request.item, lines.mainRight, lines.subRight,
                                             {.hero = request.MainCharacterData, .isPreview = true});
}

void EquipmentPreviewPopup::ClickOk() {
    Hide();
    // Runs a copy, because the callback may open another preview in this popup, which would
    // overwrite parameter while its callback is still running. Hiding comes first, so that such a
    // preview isn't closed again.
    Callback<>{parameter.onClickOk}();
}

void EquipmentPreviewPopup::Close() {
    Hide();
    Callback<>{parameter.onClickClose}();
}

namespace {

class EquipmentComparerPopupMediator : public MediatorOf<EquipmentComparerPopup> {
    RECORD(EquipmentComparerPopupMediator, Mediator)
    void OnRegister() override {
        Listen<OnEquipEquipmentSuccessSignal>(&EquipmentComparerPopup::OnEquip);
        Listen<OnUnequipEquipmentSuccessSignal>(&EquipmentComparerPopup::OnUnequip);
        Listen<OnSellOneEquipmentSuccessSignal>(&EquipmentComparerPopup::OnSell);
        // Selling many may take either side or neither, so both are looked up, while OnSell drops
        // the right one without asking.
        Listen<OnSellAllEquipmentSuccessSignal>(&EquipmentComparerPopup::DropWhatIsSold);
        Listen<OnEnhanceEquipmentSuccessSignal, OnAutoEquipEquipmentSuccessSignal, OnLockEquipmentSuccessSignal,
               OnUnlockEquipmentSuccessSignal>(&EquipmentComparerPopup::Reshow);
        Listen<HideEquipmentComparerPopupSignal>(&EquipmentComparerPopup::Hide);
    }
};

using ShowItemComparerPopupCmd =
    ui_services::ShowPopupCmd<EquipmentComparerPopup, "GUIPrefabs/Equipment/EquipmentComparerPopup", PopupCamera::UI_2,
                              ShowItemComparerParameter>;

constexpr const char* previewPath = "GUIPrefabs/Equipment/EquipmentPreviewPopup";

class ShowEquipmentPreviewPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<Preview> parameter;
    void Execute() override { GetInstance<EquipmentPreviewPopup>(previewPath, PopupCamera::UI_2)->Show(parameter); }
};

class ShowEquipmentPreviewPopupInShopCmd : public ui_services::BaseShowPopupCmd {
    Inject<Preview> parameter;
    void Execute() override {
        // The same prefab under a name of its own, so this preview doesn't take over the request
        // of the ordinary one.
        GetInstance<EquipmentPreviewPopup>(previewPath, PopupCamera::UI_4, "equipmentPreviewInShop")->Show(parameter);
    }
};

void BindComparer(Context& context) {
    context.commandBinder->Bind<ShowItemComparerPopupSignal>().To<ShowItemComparerPopupCmd>();
    context.commandBinder->Bind<ShowEquipmentPreviewPopupSignal>().To<ShowEquipmentPreviewPopupCmd>();
    context.commandBinder->Bind<ShowPreviewPopupInShopSignal>().To<ShowEquipmentPreviewPopupInShopCmd>();
    // The preview has no mediator: it shows what its request held and doesn't follow later
    // changes.
    context.mediationBinder->Bind<EquipmentComparerPopup>().To<EquipmentComparerPopupMediator>();
}

const Registered<EquipmentComparerPopup, EquipmentPreviewPopup> popups;
const app::Feature feature("comparer", BindComparer);

}
}
