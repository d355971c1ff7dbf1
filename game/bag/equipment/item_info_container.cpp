/*
 * Runs the panel that shows one item with its stats and the buttons for it, and two smaller parts:
 * the hint in an empty list and a button with a price. Show sets up the panel once, keeps the
 * item, lets the derived panel draw it through OnShow and then offers it to each button, which
 * shows or hides itself by its own IsValid. Signals about locking and enhancing act only if the
 * panel shows that very item. Hide drops the item, so later signals no longer match.
 */
#include "game/bag/equipment/item_info_container.h"
#include "engine/core/time.h"
#include "engine/render/particles.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/bag/crafting/crafting_signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/config/shop/shop_products.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/shop_signals.h"
#include "game/items/display/item_icons.h"
#include "game/items/equipment/item_logic.h"
#include "game/player_data/current_hero.h"
#include "game/ui_services/utils_screens.h"

namespace items {

using app::LocalizationText;
using app::SignalManager;

static const Registered<ShortCutFindItem, ButtonSellView> components;

// ---- A button of the panel

void AbsEquipmentInfoButton::OnCreate() {
    View::OnCreate();
    OnClick(gameObject).Add(this, &AbsEquipmentInfoButton::OnClickButton);
}

void AbsEquipmentInfoButton::Show(const Ref<IItem>& item, const Ref<PetCollectData>& petThatWears) {
    // Set before IsValid and OnShow, so that both can rely on it. If the item is refused, OnShow
    // isn't called and the button keeps its earlier item.
    wearer = petThatWears;
    if (!IsValid(item)) return Hide();
    gameObject->SetActive(true);
    OnShow(item);
}

// ---- The panel

static bool IsShown(const Ref<AbsEquipmentInfoButton>& button) { return button && button->gameObject->ActiveSelf(); }

void AbsItemInfoContainer::OnCreate() {
    View::OnCreate();
    Init();
}

void AbsItemInfoContainer::Init() {
    // The flag reads the other way round: true means that the setup is still to be done. OnCreate
    // and Show both call Init, and whichever comes first does the work; a second run would add the
    // buttons and click handlers twice.
    if (!std::exchange(isInit, false)) return;
    AddUpgradeEffect();
    if (btn_close) OnClick(btn_close).Add(this, &AbsItemInfoContainer::ClickClose);
    AddButtons();
    HideButtons();
    table_button->Reposition();
    OnInit();
}

// Outside the panel, the effect plays on while the panel is filled anew.
static Routine MoveOut(Ref<GameObject> effect, Ref<GameObject> panel) {
    // One frame passes before the move, and either object may be gone by then, hence the test.
    co_yield NextFrame{};
    if (effect && panel) effect->SetParent(panel->Parent(), true);
}

void AbsItemInfoContainer::AddUpgradeEffect() {
    fx = battle::InstantiateUIFx(UpgradeEffectPathIndex(), baseInfoContainer, 1, true);
    if (!fx) return;
    for (auto& particles : fx->AllBelow<ParticleSystem>(true)) {
        // The effect must stay silent until OnEnhanceEquipment plays it: it may not start by
        // itself, and what it has already emitted is cleared.
        particles->playOnEnable = false;
        particles->Stop();
        particles->Clear();
    }
    app::VORNCoroutiner::StartCoroutine(MoveOut(fx, gameObject));
}

void AbsItemInfoContainer::AddButtons() {
    // "Rune" gives GUIPrefabs/Equipment/EquipmentInfoRuneButton. A button may come out as none, so
    // it is tested before use, here and in Buttons.
    auto add = [&](std::string_view kind) {
        const std::string path = fmt::format("GUIPrefabs/Equipment/EquipmentInfo{}Button", kind);
        return Utils::InstantiatePrefab<AbsEquipmentInfoButton>(path, table_button->gameObject);
    };
    runeButton = add("Rune");
    sellButton = add("Sell");
    enhanceButton = add("Enhance");
    awakenButton = add("Awaken");
    ancientEnhanceButton = add("AncientEnhance");
    equipButton = add("Equip");
    removeButton = add("Remove");
    equipSlot1Button = add("EquipSlot");
    equipSlot2Button = add("EquipSlot");
    if (equipSlot1Button) equipSlot1Button->Init(SlotType::SLOT_1);
    if (equipSlot2Button) equipSlot2Button->Init(SlotType::SLOT_2);
}

std::vector<Ref<AbsEquipmentInfoButton>> AbsItemInfoContainer::Buttons() const {
    // LockButton is not made in AddButtons. Whatever is none is dropped, so callers can use each
    // entry without a test.
    std::vector buttons{sellButton, enhanceButton, equipButton,      removeButton,     LockButton,
                        runeButton, awakenButton,  equipSlot1Button, equipSlot2Button, ancientEnhanceButton};
    std::erase_if(buttons, [](auto& button) { return !button; });
    return buttons;
}

void AbsItemInfoContainer::Show(const Ref<IItem>& item, bool updateButtons, const Hero& hero) {
    if (!item) return Hide();
    // Compared with nothing, so only the left side, the item's own lines, is used.
    const auto lines = GetIItemLogic(item->EnhanceItemType())->CompareItem(item, {});
    Show(item, lines.mainLeft, lines.subLeft, {.updateButtons = updateButtons, .hero = hero});
}

void AbsItemInfoContainer::Show(const Ref<IItem>& item, const StatLines& mainStats, const StatLines& subStats,
                                const ItemPanelOptions& options) {
    if (!item) return Hide();
    gameObject->SetActive(true);
    Init();
    isShow = true;
    collectData = item;
    Log("show collectData: {}", item->GetCollectID());
    OnShow(item, mainStats, subStats, options.hero ? options.hero : player_data::CurrentHero(), options.isPreview);
    hasButtons = options.updateButtons;
    // Must be set before UpdateButton, which passes it on to the buttons.
    wearer = options.wearer;
    if (hasButtons) UpdateButton(item);
}

void AbsItemInfoContainer::UpdateButton(const Ref<IItem>& item) {
    for (auto& button : Buttons()) button->Show(item, wearer);
    // Read after all buttons have decided for themselves and before one of them is hidden again.
    // The awaken button gives way for now, and the wait starts once the table is in order.
    const bool hasBoth = IsShown(enhanceButton) && IsShown(awakenButton);
    if (hasBoth) awakenButton->Hide();
    table_button->Reposition();
    if (hasBoth) app::VORNCoroutiner::StartCoroutine(OfferAwakening(item));
}

// After the last enhancement its button still stands there, until quick taps have ended.
Routine AbsItemInfoContainer::OfferAwakening(Ref<IItem> item) {
    constexpr float rest = 1;
    const Ref self(this);
    // Counts the time without a press. If 0.6 seconds have passed and the button is pressed, the
    // count falls back to 0 and a full second is needed again.
    for (float quiet = 0; quiet < rest; quiet += Time::RealDelta()) {
        co_yield NextFrame{};
        // During a wait the panel may be destroyed, closed or filled with another item; then the
        // offer is dropped.
        if (!self || !Shows(item) || !IsShown(enhanceButton)) co_return;
        if (enhanceButton->Get<TouchArea>()->Pressed()) quiet = 0;
    }
    // Has to come before UpdateButton: while the enhance button is visible, its IsValid lets a
    // finished item keep it, both buttons would count as shown and the wait would begin again.
    enhanceButton->Hide();
    UpdateButton(item);
}

void AbsItemInfoContainer::HideButtons() {
    for (auto& button : Buttons()) button->Hide();
}

void AbsItemInfoContainer::Hide() {
    gameObject->SetActive(false);
    collectData = nullptr;
    isShow = false;
    Log("hide collectData: ");
}

// Compares ids, not objects, so another object for the same item matches as well. The item must
// not be none.
bool AbsItemInfoContainer::Shows(const Ref<IItem>& item) const {
    return gameObject->Active() && collectData && item->GetCollectID() == collectData->GetCollectID() &&
           item->EnhanceItemType() == collectData->EnhanceItemType();  // a pet and a sword may have the same id
}

void AbsItemInfoContainer::OnLockEquipment(Ref<IItem> item) {
    // Passes on the panel's own object, the one the buttons were given, since the enhance button
    // compares with == to keep its place.
    if (Shows(item) && hasButtons) UpdateButton(collectData);
}

// The same work serves both, as the buttons read the lock state anew.
void AbsItemInfoContainer::OnUnlockEquipment(Ref<IItem> item) { OnLockEquipment(std::move(item)); }

void AbsItemInfoContainer::OnEnhanceEquipment(Ref<IItem> item) {
    if (!Shows(item) || !fx) return;
    for (auto& particles : fx->AllBelow<ParticleSystem>(true)) particles->Play(false);
}

void AbsItemInfoContainer::ClickClose() {
    // Hidden first, so that the callback already finds the panel closed and without an item.
    Hide();
    onClose();
}

// ---- The way out of an empty list

namespace {
struct Source {
    const char* lack;
    config::ShopTreasureType treasure;  // UNDEFINED: it comes from salvaging
};
}

static const Source& SourceOf(ShortCutFindItem::FindItemType kind) {
    using enum config::ShopTreasureType;
    // Found by position, so the rows must keep the order of FindItemType.
    static constexpr Source sources[] = {{"NO_WEAPON_IN_INVENTORY", WEAPON},
                                         {"NO_ARMOR_IN_INVENTORY", ARMOR},
                                         {"NO_ACCESSORY_IN_INVENTORY", ACCESSORY},
                                         {"NO_COSMETIC_IN_INVENTORY", COSMETIC},
                                         {"NO_PET_IN_INVENTORY", PET},
                                         {"NO_RUNE_IN_INVENTORY", RUNE},
                                         {"NO_ORE_RUNE_IN_INVENTORY", RUNE},
                                         {"NO_CRAFTING_MATERIAL_IN_INVENTORY", UNDEFINED},
                                         {"NO_ANCIENT_IN_INVENTORY", ANCIENT}};
    // The cast to an unsigned type turns a negative kind into a huge number, so one test covers
    // both ends. With nine rows, 8 finds the ancients, while 9 and -1 fall back to row 0, the
    // weapons.
    return sources[std::size_t(kind) < std::size(sources) ? int(kind) : 0];
}

void ShortCutFindItem::OnCreate() { OnClick(btn_shortCut).Add(this, &ShortCutFindItem::ShortCut); }

void ShortCutFindItem::Anchor(const Ref<Widget>& widget) {
    container->SetAnchor(widget->gameObject);
    container->UpdateAnchors();
}

void ShortCutFindItem::Show(FindItemType kind, const char* words) {
    // Explain also hides the button, so it must run before the button is switched on below. Words
    // from the caller are a text key and replace the usual one.
    Explain(LocalizationText::GetString(words ? words : SourceOf(kind).lack));
    findItemType = kind;
    btn_shortCut->SetActive(true);
    btn_shortCut->GetBelow<Label>(true)->text =
        LocalizationText::GetString(kind == FindItemType::CRAFTING_MATERIAL ? "SALVAGE" : "MAIN_SCENE_SHOP_CARD");
    // Salvaging is not tied to the card shop's level; each other kind looks usable only once that
    // level is reached.
    btn_shortCut->Get<Button>()->LookUsable(kind == FindItemType::CRAFTING_MATERIAL ||
                                            lobby::FeatureUtils::IsEnoughLevel(app::FeatureName::CardShop));
}

void ShortCutFindItem::Explain(std::string words) {
    gameObject->SetActive(true);
    lb_shortCut->text = std::move(words);
    btn_shortCut->SetActive(false);
}

void ShortCutFindItem::ShortCut() {
    // Crafting material must be caught here, since its row names no treasure to open.
    if (findItemType == FindItemType::CRAFTING_MATERIAL)
        SignalManager::Get<ShowCraftingPopupSignal>()->Dispatch(CraftingTabType::Salvage);
    else SignalManager::Get<shop::ShowShopTreasurePopupSignal>()->Dispatch(SourceOf(findItemType).treasure);
}

Ref<ShortCutFindItem> Utils::InstantiateShortCutFindItem(const Ref<Widget>& widget) {
    auto shortCut = InstantiatePrefab<ShortCutFindItem>("GUIPrefabs/ShortCutFindItem", widget->gameObject);
    shortCut->Anchor(widget);
    return shortCut;
}

// ---- A button with a price

void ButtonSellView::OnCreate() { OnClick(gameObject).Add(this, &ButtonSellView::Click); }

void ButtonSellView::Click() {
    // Goes through a copy, so an action may add or remove actions without upsetting the loop; such
    // changes count from the next click.
    for (auto& action : std::vector(onC)) action();
}

void ButtonSellView::UpdateValue(int value, std::string_view prefix) {
    lb_value->text = fmt::format("[b]{}{}[/b]", prefix, Utils::NumberQuantityFormat(value));
    // The new number may be wider or narrower, so the row is laid out again.
    table->Reposition();
}

}
