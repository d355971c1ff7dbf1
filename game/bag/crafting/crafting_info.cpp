/*
 * Fills the panel of the chosen recipe: what may come of it, what it costs and how far a running
 * craft has come. The container keeps the chosen item, lets the rune view or the equipment view
 * describe it, and then reads costs, owned powder and progress from the rules and the current
 * hero. UpdateData can be called again by itself when that data changes. The buttons alter no data
 * themselves but check the powder and send signals to the crafting commands. The progress bar
 * holds its own copy of the running craft and refreshes itself on a timer.
 */
#include "game/bag/crafting/crafting_info.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/equipment_roll.h"
#include "game/ui_services/common_popups.h"

namespace items {
using app::LocalizationText;
using app::SignalManager;
using app::TimeUtils;
using player_data::CurrentHero;

static const Registered<CraftableEquipmentDetailView, CraftableEquipmentView, CraftableRuneView, CraftItemProgressBar,
                        CraftingInfoContainerView>
    registered;

// ---- What may come of it

void CraftableEquipmentDetailView::Show(const std::string& title, const std::vector<std::string>& values,
                                        const std::string& suffix) {
    if (values.empty()) return Hide();
    gameObject->SetActive(true);
    lb_title->text = title;
    lb_value->color = {};
    // The bracketed code at the front colours the text, one colour for a fixed value and another
    // for a span. Values "0" and "2" with no suffix read "0 - 2".
    if (values.size() == 1) lb_value->text = "[B8B1A6FF]" + values[0] + suffix;
    else lb_value->text = "[A2CB27FF]" + values[0] + suffix + " - " + values[1] + suffix;
}

void CraftableEquipmentView::Show(const EquipmentCollectData& item) {
    gameObject->SetActive(true);
    const auto type = item.configId->EquipmentType;
    const auto rarity = item.Rarity();
    // Which ancient will come is not told: the title is a general text in the colours of the
    // rarity.
    if (type == EquipmentType::ANCIENT)
        Utils::GetEquipmentName(LocalizationText::GetString("CRAFT_UNKNOWN_ANCIENT"), rarity, lb_title);
    else Utils::GetEquipmentName(item.configId, CurrentHero()->groupId, lb_title);
    Utils::GetEquipmentRarityTitle(rarity, lb_rarityTitle);
    ShowMainStat(type, rarity);

    // The first and last members are taken as the bounds, so the enumeration has to run from the
    // lowest tier to the highest.
    const auto tiers = EnumMembers<EquipmentTier>();
    detailViews.at(0)->Show(
        LocalizationText::GetString("CRAFT_PREDICTION_TIER"),
        {Utils::GetEquipmentTierTitle(tiers.front(), true), Utils::GetEquipmentTierTitle(tiers.back(), true)});
    ShowCount(1, "CRAFT_PREDICTION_SUB_STATS", CraftUtils::GetSubStatCountRange(type, rarity));
    // Sockets start from none: a maximum of 2 reads "0 - 2", and a maximum of 0 hides the line.
    ShowCount(2, "CRAFT_PREDICTION_SOCKET", {0, CraftUtils::GetMaxSocket(type, rarity)});
    ShowCount(3, "CRAFT_PREDICTION_SKILLS", CraftUtils::GetSkillCountRange(item));
}

// Joins the ranges of all tiers into one, as the tier is not known before the roll. Tiers giving
// 10 to 14 and 12 to 20 show as 10 to 20. A tier without a range is passed over, and if none has
// one the value is "?".
void CraftableEquipmentView::ShowMainStat(EquipmentType type, Rarity rarity) {
    const StatType stat = EquipmentTools::GetStatType(type);
    std::optional<StatsConfig> span;
    for (EquipmentTier tier : EnumMembers<EquipmentTier>()) {
        const auto range = CraftUtils::GetMainStat(type, rarity, tier);
        if (!range) continue;
        // Begins with the first range found and not with zeros, which would pull the least down to
        // 0.
        if (!span) span = range;
        span->least = std::min(span->least, range->least);
        span->most = std::max(span->most, range->most);
    }
    lb_mainStatTitle->text = Utils::GetStatTypeLocalize(stat);
    lb_mainStatValue->text =
        span ? Utils::SubstatValueFormat(stat, span->least) + " - " + Utils::SubstatValueFormat(stat, span->most) : "?";
}

// The range must not be empty, as its last value is read first. That value is the most there can
// be, so {0, 0} hides the line, {0, 1} reads "0 - 1" and {1} reads "1".
void CraftableEquipmentView::ShowCount(std::size_t line, const char* titleKey, const std::vector<int>& range) {
    if (range.back() < 1) return detailViews.at(line)->Hide();
    std::vector<std::string> values;
    for (int count : range) values.push_back(ToText(count));
    detailViews.at(line)->Show(LocalizationText::GetString(titleKey), values);
}

void CraftableRuneView::Show(const Rune& rune) {
    gameObject->SetActive(true);
    Utils::GetRuneName(rune.type, rune.rarity, lbName);
    lbDesc->text = LocalizationText::GetString("RUNE_INFO_" + ToText(rune.type));
}

// ---- A running craft

void CraftItemProgressBar::OnCreate() {
    OnClick(btn_progress).Add(this, &CraftItemProgressBar::TellRemainingTime);
    OnClick(btn_receive).Add(this, &CraftItemProgressBar::Receive);
}

void CraftItemProgressBar::Show(const CraftItemProgress& shown) {
    gameObject->SetActive(true);
    progress = shown;
    // Drawn at once, or the bar would show old values until the next timed update.
    UpdateProgress();
}

void CraftItemProgressBar::Hide() {
    gameObject->SetActive(false);
    // An empty progress is the sign for the timer and both buttons to do nothing.
    progress.reset();
}

void CraftItemProgressBar::OnFrame() {
    if (!progress) return;
    time += Time::Delta();
    if (time < delay) return;
    // Keeps what is left over, so the updates don't drift: with a delay of 1, a time of 1.2 goes
    // on from 0.2. A long frame gives one update, not several. The delay must be above 0.
    time = std::fmod(time, delay);
    UpdateProgress();
}

// Needs progress to be set; callers check that or have just set it.
const CraftRecipe& CraftItemProgressBar::Recipe() const {
    return *CraftUtils::GetConfig()->GetCraftRecipe(progress->recipeId);
}

void CraftItemProgressBar::UpdateProgress() {
    const int whole = Recipe().craftTime;
    const int remaining = CraftUtils::GetRemainingTime(*progress, Recipe());
    // With 50 of 200 seconds remaining this is 1 - 0.25, shown as 75%. A recipe that takes no time
    // counts as full, which also avoids dividing by 0. If more remains than the whole, as 260 of
    // 200, the result is held at 0.
    const float fraction = whole == 0 ? 1 : std::max(0.0f, 1 - float(remaining) / float(whole));  // clocks go back
    ProgressBar->SetValue(fraction);
    lb_progress->text = ToText(ToWhole(fraction * 100)) + "%";
    sp_fg->sprite = remaining > 0 ? "fill_xp" : "fill_health";
    // Remaining time shows the first button and exactly 0 the second, so one of them is there as
    // long as the time is not negative.
    btn_progress->SetActive(remaining > 0);
    btn_receive->SetActive(remaining == 0);
    lb_button->text = TimeUtils::TimeToString(remaining, true);
}

void CraftItemProgressBar::TellRemainingTime() {
    if (!progress) return;
    auto remaining =
        TimeUtils::InWords(TimeUtils::TimeToStringHmFormat(CraftUtils::GetRemainingTime(*progress, Recipe()), true));
    ui_services::ShowFact(LocalizationText::Format("ITEM_IN_PROCESS_OF_CRAFT", remaining));
}

void CraftItemProgressBar::Receive() {
    if (progress) SignalManager::Get<ReceiveCraftItemSignal>()->Dispatch({*progress, {}});
}

// ---- The panel

static void TellOfLackingPowder() { ui_services::Refuse("NOT_ENOUGH_CRAFTING_MATERIALS"); }

void CraftingInfoContainerView::OnCreate() {
    OnClick(btn_close).Add([] { CraftChoice()->ClearCraftable(); });  // which hides it
    OnClick(btnStart).Add(this, &CraftingInfoContainerView::StartCraft);
    OnClick(btnCraft).Add(this, &CraftingInfoContainerView::CraftAtOnce);
}

void CraftingInfoContainerView::Show(const Ref<CraftableItem>& item) {
    craftableItem = item;
    gameObject->SetActive(true);
    previewItemView->Show(*item);
    // The made-up item decides which of the two views is shown, and the other is hidden, since it
    // may still hold the last recipe.
    if (auto rune = Cast<Rune>(item->CollectData)) {
        craftableEquipmentView->Hide();
        craftableRuneView->Show(*rune);
    } else if (auto equipment = Cast<EquipmentCollectData>(item->CollectData)) {
        craftableRuneView->Hide();
        craftableEquipmentView->Show(*equipment);
    }
    UpdateData();
}

void CraftingInfoContainerView::UpdateData() {
    btnCraft->SetActive(bool(craftableItem));
    // Before a recipe is chosen there is nothing to price, so the material rows are just hidden.
    if (!craftableItem) return ShowMaterials({});
    auto logic = CraftUtils::GetCraftingLogic(craftableItem);
    ShowMaterials(logic->GetRequiredMaterials());
    const int cost = logic->GetSoulCost();
    lbSoulCost->text = cost < 1 ? LocalizationText::GetString("FREE_PRICE") : Utils::NumberQuantityFormat(cost);
    // Laid out again after the price is written, as the new text may be wider or narrower.
    costTable->Reposition();
    ShowProgress();
}

void CraftingInfoContainerView::ShowMaterials(const Powders& required) {
    auto inventory = CurrentHero()->inventoryData;
    for (std::size_t i = 0; i < materialViews.size(); ++i) {
        if (i >= required.size()) {
            materialViews[i]->Hide();
            continue;
        }
        const Rarity rarity = required[i]->rarity;
        // The view gets a stack made for showing, with the owned amount in it, beside the amount
        // needed: 3 owned of 5 arrives as a stack of 3 and the number 5.
        materialViews[i]->Show(CraftUtils::Powder(rarity, inventory->GetMaterialCount(rarity)), required[i]->quantity);
    }
}

void CraftingInfoContainerView::ShowProgress() {
    const auto progress = CraftUtils::FindProgress(*craftableItem);
    // A running craft has already taken its powder, so what the bag holds now no longer matters
    // for it.
    const bool hasPowder = progress || CraftUtils::IsEnoughMaterials(craftableItem);
    // Only the look changes. A click still arrives, and its handler tells the player what is
    // lacking.
    for (auto& button : {btnStart, btnCraft}) button->Get<Button>()->LookUsable(hasPowder);
    btnStart->SetActive(!progress);
    lb_time->gameObject->SetActive(!progress);
    if (progress) return ProgressBar->Show(*progress);
    ProgressBar->Hide();
    const int seconds = CraftUtils::GetConfig()->GetCraftRecipe(craftableItem->RecipeID)->craftTime;
    lb_time->text = "(" + LocalizationText::GetString("TIME") + ": " + TimeUtils::TimeToString(seconds, true) + ")";
}

void CraftingInfoContainerView::StartCraft() {
    if (!CraftUtils::IsEnoughMaterials(craftableItem)) return TellOfLackingPowder();
    SignalManager::Get<CraftItemSignal>()->Dispatch({craftableItem});
}

void CraftingInfoContainerView::CraftAtOnce() {
    // A Ref of its own, because the signals below may lead to another choice and so change the
    // member.
    const auto item = craftableItem;
    // A craft that is already running was paid for at its start, so it is only received.
    const bool isPaid = CraftUtils::FindProgress(*item).has_value();
    if (!isPaid && !CraftUtils::IsEnoughMaterials(item)) {
        onSuccessCraft(false);
        return TellOfLackingPowder();
    }
    if (!isPaid) SignalManager::Get<CraftItemSignal>()->Dispatch({item});
    // Looked up again because the payment may not have gone through; without a running craft there
    // is nothing to receive.
    const auto progress = CraftUtils::FindProgress(*item);
    if (!progress) return;
    SignalManager::Get<ReceiveCraftItemSignal>()->Dispatch({*progress, {}});
    onSuccessCraft(true);
}

}
