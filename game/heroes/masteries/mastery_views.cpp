/*
 * Draws the mastery list, the training panel and the view of the next level, and turns clicks into
 * signals. The training views hold little state of their own: they read the mastery, the runes and
 * the expected progress from MasteryChoice, so one has to be selected before they are shown or
 * updated. Progress travels as one float, the level in its whole part and the share of the next
 * level in its fraction. Clicks don't redraw anything here; the popup calls UpdateData once the
 * choice has changed.
 */
#include "game/heroes/masteries/mastery_views.h"
#include "game/app/level_text.h"
#include "game/app/signals.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/mastery_signals.h"
#include "game/doors/shop_signals.h"
#include "game/items/display/item_icons.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/records/items/inventory.h"
#include "game/tutorial/anchors.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_each.h"

namespace lobby {

using app::LocalizationText;
using app::SignalManager;
using player_data::CurrentHero;
using ui_services::Refuse;

static const Registered<MasteryItemView, MasterTableView, TrainMasteryMaterialView, TrainMasteryMaterialContainer,
                        TrainMasteryStartContainer, TrainMasteryContainer, MasteryLevelUpView>
    registered;

void ShowMasteryIcon(const MasteryInfo& mastery, const Ref<Sprite>& sprite) {
    items::Utils::UpdateIcon(sprite, mastery.icon, items::AtlasName::ICON_ATLAS);
}

// For 7.25 below the top it shows level 7, 25% and a quarter of the bar. The percentage is cut and
// not rounded, so 99.9 reads 99% and a level doesn't look complete too early. At the top the
// fraction is ignored and the bar is full.
void ShowMasteryProgress(const MasteryInfo& mastery, float progress, Label& level, Label& percent, ProgressBar& bar) {
    const int whole = int(progress);
    const float part = progress - float(whole);
    const bool isTop = MasteryUtils::IsMaxLevel(whole, mastery);
    level.text = app::LevelText(whole);
    percent.text = isTop ? LocalizationText::GetString("LEVEL_MAX") : fmt::format("{}%", int(part * 100));
    bar.SetValue(isTop ? 1 : part);
}

// ---- The list

void MasteryItemView::OnCreate() { OnClick(gameObject).Add(this, &MasteryItemView::Click); }

// A mastery that isn't enabled is filled in like the others, but its info is hidden behind the
// coming-soon part. It stays clickable, and Click answers with a refusal.
void MasteryItemView::Show(const Ref<MasteryInfo>& mastery, const MasteryUtils::Hero& hero) {
    masteryInfo = mastery;
    const int level = MasteryUtils::GetMasteryLevel(*mastery, hero);
    const auto stat = MasteryUtils::GetMasteryStatDesc(level, *mastery);
    ShowMasteryIcon(*mastery, sp_icon);
    lb_name->text = LocalizationText::GetString(mastery->localizeName);
    lb_level->text = fmt::format("{}: {}", LocalizationText::GetString("LV"), level);
    lb_statType->text = stat.statType;
    lb_statValue->text = stat.value;
    wgInfo->SetActive(mastery->enable);
    wgCommingSoon->SetActive(!mastery->enable);
}

void MasteryItemView::Click() {
    if (masteryInfo->enable) onClickAction(masteryInfo);
    else Refuse("COMING_SOON");
}

void MasterTableView::OnCreate() {
    // The tutorial's anchor is the first item, so the layout must have at least one.
    tutorial::TutAnchorView::Mark(masteryItemViews.front()->gameObject, tutorial::TutAnchorObject::BTN_SELECT_MASTERY);
    for (auto& item : masteryItemViews) item->onClickAction = {this, &MasterTableView::SelectMastery};
}

void MasterTableView::Show(const Ref<MasteryUtils::Hero>& hero, bool isEditable) {
    gameObject->SetActive(true);
    mainCharacterData = hero;
    allowEdit = isEditable;
    UpdateData();
}

void MasterTableView::UpdateData() {
    auto& masteries = MasteryUtils::GetMasteryInfos();
    ui_services::ShowEach(masteryItemViews, masteries, *mainCharacterData);
    lb_totalLevel->text = MasteryUtils::GetTotalLevelText(*mainCharacterData);
}

// For another player's hero a click does nothing. A mastery at its top level is refused here,
// before the signal; MasteryPopup repeats both checks because the signal may also come from
// elsewhere.
void MasterTableView::SelectMastery(Ref<MasteryInfo> mastery) {
    if (!allowEdit) return;
    if (MasteryUtils::IsMaxLevel(MasteryUtils::GetMasteryLevel(*mastery, *mainCharacterData), *mastery))
        return Refuse("MASTERY_REACH_MAX_LEVEL");
    SignalManager::Get<SelectMasteryToTrainSignal>()->Dispatch(mastery);
}

// ---- The training

void TrainMasteryMaterialView::OnCreate() { OnClick(gameObject).Add(this, &TrainMasteryMaterialView::Click); }

// MaterialData carries rarity and count but no type, so the type comes from the caller. Both are
// kept because Click must name the stack it takes a rune from.
void TrainMasteryMaterialView::Show(items::RuneType type, const MaterialData& runes) {
    runeType = type;
    runeRarity = runes.RuneRarity;
    Get<items::ItemCell>()->ShowRune(runeType, runeRarity, runes.Count);
}

// The view leaves its own count alone. The command changes MasteryChoice, and the signal that
// follows leads through UpdateMaterials back to ShowMaterial.
void TrainMasteryMaterialView::Click() {
    SignalManager::Get<RemoveMaterialToTrainMasterySignal>()->Dispatch(runeType, runeRarity);
}

// Goes by the level already stored on the hero and ignores runes put aside. UpdateData depends on
// that difference: runes that would reach the top must not hide the button that trains with them.
static bool IsAtTheTop(const MasteryInfo& mastery) {
    return MasteryUtils::IsMaxLevel(MasteryUtils::GetMasteryLevel(mastery, *CurrentHero()), mastery);
}

void TrainMasteryMaterialContainer::OnCreate() {
    tutorial::TutAnchorView::Mark(btn_awaken, tutorial::TutAnchorObject::BTN_TRAIN_MASTERY);
    OnClick(btn_awaken).Add([] {
        // The mastery is read at the click and not when the button is set up, since the selection
        // changes while this view lives on.
        SignalManager::Get<TrainMasterySignal>()->Dispatch(MasteryChoice()->GetMasteryInfo());
    });
}

void TrainMasteryMaterialContainer::Show(const MasteryInfo& mastery) {
    lb_masteryname->text = LocalizationText::GetString(mastery.localizeName);
    ShowMasteryIcon(mastery, sp_icon);
    ShowMasteryIcon(mastery, sp_top);
    lbDesc->text = SoulLinkUtils::Describe("MASTERY_SOUL_LINK_BONUS_DESC", BonusType::INCREASE_MASTERY_EXP);
}

// The views are a fixed set, filled from the front: with 3 stacks and 5 views the first three are
// shown and the other two hidden, so that none keeps an earlier stack. The hint appears when
// nothing is put aside and the hero can still train.
void TrainMasteryMaterialContainer::ShowMaterial() {
    const auto runes = MasteryChoice()->GetMaterialDatas();
    for (std::size_t i = 0; i < materialViews.size(); ++i) {
        materialViews[i]->gameObject->SetActive(i < runes.size());
        if (i < runes.size()) materialViews[i]->Show(MasteryChoice()->GetMasteryInfo()->GetRuneType(), runes[i]);
    }
    hint->SetActive(runes.empty() && !IsAtTheTop(*MasteryChoice()->GetMasteryInfo()));
}

// Two bars are measured from the same whole level, one without the soul link's bonus and one with
// it. If the runes alone reach 3.4 and the bonus lifts that to 3.6, the main bar stands at 0.4 and
// the extra one at 0.6, and the gap between them is the bonus.
void TrainMasteryMaterialContainer::UpdateData() {
    auto& mastery = *MasteryChoice()->GetMasteryInfo();
    const float reached = MasteryChoice()->GetLevelProgressWithMaterialAndSoulLink();
    const float level = std::trunc(reached);
    ShowMasteryProgress(mastery, reached, *lb_lv, *lb_percent, *ProgressBar);
    // Overwrites the value that ShowMasteryProgress has just set, so it must come after it. At the
    // top level it is skipped, and the main bar stays full.
    if (!MasteryUtils::IsMaxLevel(int(level), mastery))
        ProgressBar->SetValue(MasteryChoice()->GetLevelProgressWithMaterial() - level);
    ExtraProgressBar->SetValue(reached - level);
    lb_materialCount->text = fmt::format("{}/20", MasteryChoice()->GetMaterialDatas().size());
    lb_price->text = items::Utils::NumberQuantityFormat(MasteryChoice()->GetSoulRequire());
    // Laid out again after the price is written, because the new text may be wider or narrower.
    table_price->Reposition();
    const bool isAtTheTop = IsAtTheTop(mastery);
    btn_awaken->SetActive(!isAtTheTop);
    for (auto& part : belowTheTop) part->SetActive(!isAtTheTop);
    atTheTop->SetActive(isAtTheTop);
}

// Compares the stat now with the one after training, by whole levels. Going from 3.4 to 3.9 gives
// the same number twice, as both count as level 3; going to 4.1 gives the stat of level 4.
void TrainMasteryStartContainer::UpdateData() {
    auto& mastery = *MasteryChoice()->GetMasteryInfo();
    auto statAt = [&](float progress) { return float(MasteryUtils::GetStat(int(progress), mastery)); };
    awakenStatRowView->Show({mastery.GetStatType(), statAt(MasteryChoice()->GetLevelProgress(0)),
                             statAt(MasteryChoice()->GetLevelProgressWithMaterialAndSoulLink()), true});
}

void TrainMasteryContainer::OnCreate() {
    // Closing goes through the signal so that the popup can reset the choice and bring back the
    // list; hiding the panel here alone would leave runes put aside.
    OnClick(btn_close).Add([] { SignalManager::Get<HideTrainMasteryContainerSignal>()->Dispatch(); });
}

// Name, icons and description are set once for each showing; what depends on the runes is left to
// UpdateData, which the popup also calls by itself after each rune.
void TrainMasteryContainer::Show(const MasteryInfo& mastery) {
    gameObject->SetActive(true);
    MaterialContainer->Show(mastery);
    UpdateData();
}

void TrainMasteryContainer::UpdateData() {
    MaterialContainer->ShowMaterial();
    MaterialContainer->UpdateData();
    StartContainer->UpdateData();
}

// ---- The next step

void MasteryLevelUpView::OnCreate() {
    OnClick(btn_train).Add([this] { SignalManager::Get<TrainMasterySignal>()->Dispatch(masteryInfo); });
    OnClick(btn_trainAll).Add([this] { SignalManager::Get<TrainAllMasterySignal>()->Dispatch(masteryInfo); });
    OnClick(btn_gotoShop).Add([] {
        SignalManager::Get<shop::ShowShopTreasurePopupSignal>()->Dispatch(config::ShopTreasureType::RUNE);
    });
}

// At the top level there is no next step: the label says so, the price is blank, and the runes of
// the current level are shown instead. If level 5 is the top, the lookup for 6 finds nothing and
// ShowRunes gets step 5. At level 0 the current text says that nothing is invested yet.
void MasteryLevelUpView::UpdateData(const Ref<MasteryInfo>& mastery) {
    masteryInfo = mastery;
    const int level = MasteryUtils::GetMasteryLevel(*mastery, *CurrentHero());
    auto next = MasteryUtils::GetMasteryLevelUpInfo(level + 1, *mastery);
    lb_current->text = level > 0 ? MasteryUtils::GetMasteryStatDescWithCharacterLevel(level, *mastery)
                                 : LocalizationText::GetString("UNINVESTED_SKILL");
    lb_next->text = next ? MasteryUtils::GetMasteryStatDescWithCharacterLevel(level + 1, *mastery)
                         : LocalizationText::GetString("RUNE_MAX_LEVEL");
    lb_price->text = next ? items::Utils::NumberQuantityFormat(next->soulRequire) : "";
    if (auto step = next ? next : MasteryUtils::GetMasteryLevelUpInfo(level, *mastery)) ShowRunes(*step);
}

// Takes the rune type from masteryInfo, so UpdateData must have stored it first.
void MasteryLevelUpView::ShowRunes(const MasteryLevelUpInfo& step) {
    const auto type = masteryInfo->GetRuneType();
    const int owned = CurrentHero()->inventoryData->GetRuneCount(type, step.GetRuneRarity());
    items::Utils::GetRuneIcon(type, step.GetRuneRarity(), sp_rune);
    items::Utils::ResizeBaseOn(sp_rune, Aspect::WidthLeads, 80);
    // The required number stands before the owned one, and the owned one is coloured when it falls
    // short: 10 required with 4 owned reads 10/4 with the 4 in colour. Owning exactly 10 leaves it
    // plain.
    lb_runeRequire->text =
        Format(owned < step.runeRequire ? "{0}/[FF5C01FF]{1}[-]" : "{0}/{1}", step.runeRequire, owned);
}

}
