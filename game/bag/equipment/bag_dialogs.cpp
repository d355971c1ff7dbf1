/*
 * Offers three popups on the whole bag: selling many items at once, buying room, and putting on
 * the best gear. Signals open them through the commands bound at the end. They read the current
 * hero or a proposal, show what would happen and send a request signal on a click, without
 * changing the inventory themselves. Mediators bring back the answer: a finished sale closes its
 * popup, and a finished expansion resets the slider for another purchase.
 */
#include "game/bag/equipment/bag_dialogs.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/config/items/equipment_config.h"
#include "game/items/display/item_texts.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/items/pets/pet_utilities.h"
#include "game/player_data/current_hero.h"
#include "game/records/saturated.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_popup.h"

namespace items {

using app::LocalizationText;
using app::SignalManager;
using player_data::CurrentHero;
using ui_services::PopupCamera;

// ---- Selling

void SellAllEquipmentBox::OnCreate() { OnClick(btn_hitBox).Add(this, &SellAllEquipmentBox::ClickObject); }

// Listeners get the new state as an argument, because isTick itself flips after they have run.
// Show also calls this to tick a box as a click would.
void SellAllEquipmentBox::ClickObject() {
    onChange(!isTick);
    ActiveSpriteTick(isTick = !isTick);
}

// Makes a box whose clicks keep ticked in step. The callback holds a reference to ticked, so it
// has to be a member of the popup, as in OnCreate, and not a local vector.
template <class Value>
Ref<SellAllEquipmentBox> SellAllEquipmentPopup::AddBox(const Ref<Table>& table, Value value,
                                                       std::vector<Value>& ticked) {
    auto box =
        Utils::InstantiatePrefab<SellAllEquipmentBox>("GUIPrefabs/Equipment/SellAllEquipmentBox", table->gameObject);
    box->gameObject->name = ToText(value);
    box->onChange.Add([this, value, &ticked](bool isTicked) {
        // Erasing first serves both ways: an unticked value is gone, and a ticked one is in the
        // list once.
        std::erase(ticked, value);
        if (isTicked) ticked.push_back(value);
        UpdateListEquipmentCanSell();
    });
    return box;
}

void SellAllEquipmentPopup::OnCreate() {
    BasePopup::OnCreate();
    using enum Rarity;
    for (Rarity rarity : {ULTIMATE, LEGENDARY, RARE, MAGIC, COMMON, DAMAGED}) {
        rarityBoxes[rarity] = AddBox(table_rarity, rarity, rarities);
        Utils::GetEquipmentRarityTitle(rarity, rarityBoxes[rarity]->lb_title);
    }
    for (int i = int(EquipmentCombinedType::WEAPON); i <= int(EquipmentCombinedType::ANCIENT); ++i) {
        const auto category = EquipmentCombinedType(i);
        categoryBoxes[category] = AddBox(table_category, category, categories);
        categoryBoxes[category]->lb_title->text = Utils::GetEquipmentCombinedTypeTitle(category);
    }
    OnClick(btn_close).Add(this, &SellAllEquipmentPopup::Hide);
    OnClick(btn_sell).Add(this, &SellAllEquipmentPopup::Sell);
}

void SellAllEquipmentPopup::Show(EquipmentCombinedType defaultCategory) {
    SetActive(true);
    // Has to come first, because ClickObject toggles: a box still ticked from the last visit would
    // be unticked by it.
    Clear();
    if (categoryBoxes.contains(defaultCategory)) categoryBoxes[defaultCategory]->ClickObject();
    // This click also runs UpdateListEquipmentCanSell, which refreshes the counts and the price
    // that Clear leaves as they were.
    rarityBoxes[Rarity::DAMAGED]->ClickObject();
}

void SellAllEquipmentPopup::Clear() {
    categories.clear();
    rarities.clear();
    for (auto& [category, box] : categoryBoxes) box->Clear();
    for (auto& [rarity, box] : rarityBoxes) box->Clear();
}

// Filters by the ticked categories but by the rarities passed in, so the same query serves the
// count of one box and the whole offer.
std::vector<Ref<IItem>> SellAllEquipmentPopup::Sellable(const std::vector<Rarity>& ofRarities) const {
    auto offered = CurrentHero()->inventoryData->EquipmentList(GetAllEquipmentCanSellRule(categories, ofRarities));
    for (auto& pet : CurrentHero()->inventoryData->GetPetList(GetAllPetCanSellRule(categories, ofRarities)))
        offered.push_back(pet);
    std::vector<Ref<IItem>> items;
    for (auto& listed : offered) items.push_back(Cast<IItem>(listed));
    return items;
}

void SellAllEquipmentPopup::UpdateListEquipmentCanSell() {
    // The counts don't depend on which rarities are ticked: with weapons ticked, a rarity's box
    // tells how many weapons of that rarity could be sold.
    for (auto& [rarity, box] : rarityBoxes) {
        const auto count = Sellable({rarity}).size();
        box->lb_count->text = count > 0 ? ToText(int(count)) : "";
    }
    list = Sellable(rarities);
    // Summed in 64 bits, as two items at 1,500,000,000 already make 3,000,000,000, more than a
    // 32-bit int holds.
    std::int64_t price = 0;
    for (auto& item : list) price += GetIItemLogic(item->EnhanceItemType())->GetSellPrice(item);
    currentPrice = player_data::Saturated(price);
    lb_count->text = LocalizationText::Format("SELL_ALL_TOTAL_OF_UNITS", int(list.size()));
    lb_price->text = fmt::format("[b]{}[/b]", Utils::NumberQuantityFormat(currentPrice));
    table_price->Reposition();
}

void SellAllEquipmentPopup::Sell() {
    const auto question = LocalizationText::Format("DO_YOU_WANT_SELL_LIST_EQUIPMENT", int(list.size()),
                                                   Utils::NumberQuantityFormat(currentPrice));
    // The list is copied into the action, so a later change of the ticks can't alter what the
    // player agrees to sell.
    auto sell = [sold = list] { SignalManager::Get<SellAllEquipmentSignal>()->Dispatch(sold); };
    SignalManager::Get<ui_services::ShowConfirmPopupSignal>()->Dispatch({.content = question,
                                                                         .btnLeftText = LocalizationText::BTN_CANCEL,
                                                                         .btnRightText = LocalizationText::BTN_SELL,
                                                                         .BtnRightAction = sell,
                                                                         .enableBack = true});
}

// ---- More room

static int Headroom() {
    // Never negative, even for a level above the maximum: OnChangeScrollBar uses it as the upper
    // bound of std::clamp, which must not lie below the lower one.
    return std::max(
        EquipmentTools::GetMaxInventoryExpandLevel() - CurrentHero()->inventoryData->GetInventoryExpandLevel(), 0);
}

// With no levels chosen it tells the present places, in other words once no level is left to buy.
// Otherwise it tells the growth: with 50 places and 5 more per level, 3 levels give 50 and 65.
static std::string PlacesText(int levels) {
    const int places = EquipmentTools::GetCurrentInventorySlot(*CurrentHero());
    if (levels == 0) return LocalizationText::Format(Headroom() > 0 ? "BAG_PLACES" : "BAG_PLACES_MOST", places);
    const int perLevel = config::GetConfig<config::InventoryExpandConfig>()->constant.slotIncreasePerLevel;
    return LocalizationText::Format("BAG_PLACES_GROW", places, places + levels * perLevel);
}

void InventoryExpandPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_close).Add(this, &InventoryExpandPopup::Hide);
    OnClick(btn_minus).Add(this, &InventoryExpandPopup::ClickMinus);
    OnClick(btn_plus).Add(this, &InventoryExpandPopup::ClickPlus);
    OnClick(btn_expand).Add(this, &InventoryExpandPopup::Expand);
    // The slider alone decides the chosen number. The minus and plus buttons just move it, and
    // this callback works out the rest.
    scrollBar->onChange.Add(this, &InventoryExpandPopup::OnChangeScrollBar);
}

void InventoryExpandPopup::Show() {
    SetActive(true);
    UpdateData();
}

// Reads the level afresh, as a purchase has changed it. The places and the cost are written by
// OnChangeScrollBar, not here.
void InventoryExpandPopup::UpdateData() {
    scrollBar->SetValue(0);
    lb_expandLevel->text =
        LocalizationText::Format("INVENTORY_EXPAND_LEVEL", CurrentHero()->inventoryData->GetInventoryExpandLevel(),
                                 EquipmentTools::GetMaxInventoryExpandLevel());
}

void InventoryExpandPopup::OnChangeScrollBar() {
    // Turns the slider's fraction into whole levels: with 7 levels left, 0.5 gives 3.5, which
    // lround takes to 4. With none left the result is 0 and btn_expand becomes unusable.
    currentExpandIncrease = std::clamp(int(std::lround(scrollBar->value * float(Headroom()))), 0, Headroom());
    const std::int64_t perLevel = config::GetConfig<config::InventoryExpandConfig>()->constant.crystalPerLevel;
    lb_currentValue->text = ToText(currentExpandIncrease);
    lb_places->text = PlacesText(currentExpandIncrease);
    lb_cost->text = fmt::format("[b]{}[/b]", currentExpandIncrease * perLevel);
    table_cost->Reposition();
    btn_expand->Get<Button>()->SetUsable(currentExpandIncrease > 0);
}

// Goes through the slider: at 3 of 8 levels it sets 2 / 8 = 0.25, which OnChangeScrollBar turns
// back into 2.
void InventoryExpandPopup::ClickMinus() {
    if (currentExpandIncrease > 0) scrollBar->SetValue(float(currentExpandIncrease - 1) / float(Headroom()));
}

// The test also keeps the divisor above zero, since being below Headroom() means at least one
// level is left.
void InventoryExpandPopup::ClickPlus() {
    if (currentExpandIncrease < Headroom()) scrollBar->SetValue(float(currentExpandIncrease + 1) / float(Headroom()));
}

void InventoryExpandPopup::Expand() {
    SignalManager::Get<ExpandInventorySignal>()->Dispatch(int(currentExpandIncrease));
}

// ---- The best of everything

static void SetText(Label& before, Label& after, Label& gain, double from, double to) {
    // Rounds before subtracting, so that the gain matches the two numbers on screen: 10.4 and 10.6
    // show as 10, 11 and (+1), while 10.6 and 11.4 both show as 11 with no gain. A loss colours
    // the after value instead.
    const auto shownBefore = std::int64_t(RoundToEven(from, 0)), shownAfter = std::int64_t(RoundToEven(to, 0));
    const auto more = shownAfter - shownBefore;
    before.text = ToText(shownBefore);
    after.text = more < 0 ? fmt::format("[{}]{}[-]", app::BBcodeColor::STAT_WEAKER, shownAfter) : ToText(shownAfter);
    gain.text = more < 1 ? "" : fmt::format("[{}] (+{})[-]", app::BBcodeColor::STAT_STRONGER, more);
    gain.gameObject->Parent()->SetActive(more >= 1);
}

void AutoEquipEquipmentPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_close).Add(this, &AutoEquipEquipmentPopup::Hide);
    OnClick(btn_ok).Add(this, &AutoEquipEquipmentPopup::ClickAccept);
}

static std::string NothingBetterText(const Ref<EquipmentCollectData>& ancient) {
    if (!ancient) return LocalizationText::NO_EQUIPMENT_TO_AUTO_EQUIP;
    const int group = CurrentHero()->groupId;
    return LocalizationText::Format("BAG_STRONGER_ANCIENT", Utils::GetEquipmentName(ancient->configId, group));
}

void AutoEquipEquipmentPopup::Show(const Ref<IAutoEquipEquipmentParameter>& proposal) {
    SetActive(true);
    parameter = proposal;
    // A new pet is offered even if the hero doesn't get stronger. If neither holds, after is the
    // same as before, so the three rows show no change and the note replaces the button.
    const bool isBetter = proposal->BringsPet() || proposal->MakesStronger();
    const auto before = proposal->EntityAbilitiesBefore(), after = isBetter ? proposal->EntityAbilitiesAfter() : before;
    SetText(*lb_attack_before, *lb_attack_after, *lb_attack_diff, before->FinalAttack(), after->FinalAttack());
    SetText(*lb_defense_before, *lb_defense_after, *lb_defense_diff, before->FinalDef(), after->FinalDef());
    SetText(*lb_hp_before, *lb_hp_after, *lb_hp_diff, before->FinalHp(), after->FinalHp());
    btn_ok->SetActive(isBetter);
    lb_nothingBetter->gameObject->SetActive(!isBetter);
    lb_nothingBetter->text = NothingBetterText(proposal->LeavesToPlayer());
    // The note on a replaced pet goes before the one on a stronger piece: an empty Promise hides
    // lb_passesOver. ShowOtherPet reads parameter, so that has to be set by now.
    ShowPassedOver(ShowOtherPet() ? EquipmentTools::Promise() : proposal->PassesOver());
}

static std::string PetTitle(const PetCollectData& pet) {
    return fmt::format("{} {}", Utils::GetPetName(pet.PetConfigId), Utils::GetEquipmentTierTitle(pet.Tier(), false));
}

static std::string OtherPetText(const PetCollectData& other, const PetCollectData& current) {
    const auto title = PetTitle(other), before = PetTitle(current);
    const auto shown = Utils::InRarityColor(title, other.Rarity());
    // Titles are compared without their colour, so two pets of the same name and tier count as
    // alike even if their rarities differ. Naming both would then tell the player nothing.
    if (title == before) return LocalizationText::Format("BAG_OTHER_PET_ALIKE", shown);
    return LocalizationText::Format("BAG_OTHER_PET", shown, Utils::InRarityColor(before, current.Rarity()));
}

// A pet's own gear doesn't count when the best is chosen, so the player may want to keep the one he has dressed.
bool AutoEquipEquipmentPopup::ShowOtherPet() {
    // Both pets are needed: the first pet for a hero without one replaces nothing, and Show may
    // then use the place for ShowPassedOver.
    const auto current = PetUtilities::GetCurrentPetEquipped(*CurrentHero());
    const auto other = parameter->BringsPet();
    const bool isReplaced = current && other;
    lb_otherPet->gameObject->SetActive(isReplaced);
    if (isReplaced) lb_otherPet->text = OtherPetText(*other, *current);
    return isReplaced;
}

void AutoEquipEquipmentPopup::ShowPassedOver(const EquipmentTools::Promise& promise) {
    lb_passesOver->gameObject->SetActive(bool(promise.item));
    if (!promise.item) return;
    auto& piece = promise.item->configId;
    const auto name = Utils::GetEquipmentName(piece, CurrentHero()->groupId);
    lb_passesOver->text = LocalizationText::Format("BAG_STRONGER_ONCE_ENHANCED", name,
                                                   Utils::SubstatValueFormat(piece->MainStat.type, promise.gain));
}

void AutoEquipEquipmentPopup::ClickAccept() {
    // Closes at once instead of waiting for an answer, and so has no mediator below.
    Hide();
    SignalManager::Get<AutoEquipEquipmentSignal>()->Dispatch(parameter);
}

namespace {

// The popup stays open until the sale has succeeded, so cancelling the question keeps the ticks.
class SellAllEquipmentPopupMediator : public MediatorOf<SellAllEquipmentPopup> {
    RECORD(SellAllEquipmentPopupMediator, Mediator)
    void OnRegister() override { Listen<OnSellAllEquipmentSuccessSignal>(&SellAllEquipmentPopup::Hide); }
};

class InventoryExpandPopupMediator : public MediatorOf<InventoryExpandPopup> {
    RECORD(InventoryExpandPopupMediator, Mediator)
    void OnRegister() override { Listen<OnExpandInventorySuccessSignal>(&InventoryExpandPopup::UpdateData); }
};

using ShowSellAllEquipmentPopupCmd =
    ui_services::ShowPopupCmd<SellAllEquipmentPopup, "GUIPrefabs/Equipment/SellAllEquipmentPopup", PopupCamera::UI_2,
                              EquipmentCombinedType>;
using ShowInventoryExpandPopupCmd =
    ui_services::ShowPopupCmd<InventoryExpandPopup, "GUIPrefabs/Equipment/InventoryExpandPopup", PopupCamera::UI_2>;
using ShowAutoEquipEquipmentPopupCmd =
    ui_services::ShowPopupCmd<AutoEquipEquipmentPopup, "GUIPrefabs/Equipment/AutoEquipEquipmentPopup",
                              PopupCamera::UI_2, IAutoEquipEquipmentParameter>;

void BindBagDialogs(Context& context) {
    context.commandBinder->Bind<ShowSellAllEquipmentPopupSignal>().To<ShowSellAllEquipmentPopupCmd>();
    context.commandBinder->Bind<ShowInventoryExpandPopupSignal>().To<ShowInventoryExpandPopupCmd>();
    context.commandBinder->Bind<ShowAutoEquipEquipmentPopupSignal>().To<ShowAutoEquipEquipmentPopupCmd>();
    context.mediationBinder->Bind<SellAllEquipmentPopup>().To<SellAllEquipmentPopupMediator>();
    context.mediationBinder->Bind<InventoryExpandPopup>().To<InventoryExpandPopupMediator>();
}

const Registered<SellAllEquipmentBox, SellAllEquipmentPopup, InventoryExpandPopup, AutoEquipEquipmentPopup> views;
// Hands over BindBagDialogs while the program's statics are set up; nothing here calls it
// directly.
const app::Feature feature("bag dialogs", BindBagDialogs);

}
}
