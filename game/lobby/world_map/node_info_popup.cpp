/*
 * Shows a dungeon node before it is entered: its name, possible drops, boost items, stamina cost
 * and star rules. ShowNodeInfoPopupSignal opens the popup through its command, and
 * NodeInfoPopup::Show fills it and its containers. The views don't hold which boost items are
 * chosen: a click sends a signal, and UpdateData then reads the switches and the stock afresh.
 * Enter only dispatches CheckEnterNodeSignal, so checks and payment lie outside the popup.
 */
#include "game/lobby/world_map/node_info_popup.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/signals.h"
#include "game/bag/rewards/granting.h"
#include "game/config/game_constants.h"
#include "game/doors/arrival.h"
#include "game/doors/boost_items.h"
#include "game/doors/resource_bar.h"
#include "game/doors/shop_signals.h"
#include "game/dungeon/popups/win_popup.h"
#include "game/dungeon/results/run_results.h"
#include "game/items/display/item_cell.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/place_texts.h"
#include "game/lobby/world_map/node_rewards.h"
#include "game/lobby/world_map/world_map_popup.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/items/equipment.h"
#include "game/tutorial/anchors.h"
#include "game/ui_services/common_popups.h"

namespace lobby {
namespace {

namespace Utils = items::Utils;
using app::LocalizationText;
using app::SignalManager;
using items::BoostItemType;
using player_data::CurrentHero;
using player_data::ItemType;
using tutorial::TutorialKey;

// What a boost item needs on this screen: its icon and the message for an empty stock.
struct BoostItem {
    BoostItemType type;
    ItemType icon;
    const char* lack;
};
// The order matters twice. BoostItemView picks a row by the number of its BoostItemType, so rows
// must stand in the order of that enum, and boostItemViews is built and updated in the same order.
constexpr BoostItem boostItems[] = {
    {BoostItemType::HpPotion, ItemType::CommonHpPotion, "NOT_ENOUGH_HP_POTION"},
    {BoostItemType::BonusExpGainTicket, ItemType::ExpTicket, "NOT_ENOUGH_EXP_TICKET"},
    {BoostItemType::BonusSoulGainTicket, ItemType::SoulTicket, "NOT_ENOUGH_SOUL_TICKET"},
    {BoostItemType::AutoTicket, ItemType::AutoTicket, "NOT_ENOUGH_AUTO_TICKET"},
};
// The number of cells made in advance; rewards beyond the sixth are not shown.
constexpr int mostRewards = 6;

// A hero who has all experience has no use for more.
bool IsUseful(BoostItemType type) {
    return type != BoostItemType::BonusExpGainTicket || dungeon::CanGainExp(*CurrentHero());
}

// Stricter than the stored switch: an item that is switched on still counts as not selected while
// the stock is empty or the hero can't use it.
bool IsSelected(BoostItemType type) {
    const auto inventory = CurrentHero()->inventoryData;
    return IsUseful(type) && inventory->GetQuantityOfBoostItem(type) > 0 &&
           dungeon::IsUsedBoostItem(type, battle::BattleMode::Adventure);
}

std::string EffectOf(BoostItemType type) {
    const auto& constants = config::GetConfig<config::GameConfigConstant>()->config;
    // Rounds instead of cutting off: 0.29 * 100 is slightly below 29 in floating point, and a
    // plain cast would show 28.
    auto percent = [](double share) { return int(std::lround(share * 100)); };
    switch (type) {
        case BoostItemType::HpPotion:
            return LocalizationText::Format("HP_POTION_DESCRIPTION_IN_NODE_INFO", percent(constants.hpPotionValue),
                                            float(constants.hpPotionCooldown));
        case BoostItemType::BonusExpGainTicket:
            return LocalizationText::Format("BONUS_EXP_TICKET_DESCRIPTION_IN_NODE_INFO",
                                            percent(constants.bonusExpGainTicketValue));
        case BoostItemType::BonusSoulGainTicket:
            return LocalizationText::Format("BONUS_SOUL_TICKET_DESCRIPTION_IN_NODE_INFO",
                                            percent(constants.bonusSoulGainTicketvalue));
        // AutoTicket has no line here. UpdateText drops the empty string, and OnSelectItem tells
        // the effect instead.
        default: return "";
    }
}

// For a player who goes from door to door and never comes home. Without a weapon he reads of that instead.
std::string Advice() {
    const auto hero = CurrentHero();
    if (!items::EquipmentTools::GetEquipmentEquippedInSlot(*hero, items::EquipmentType::WEAPON)) return "";
    // A full bag comes before unspent skill points, since it keeps the hero from entering at all.
    // Only one piece of advice is given at a time.
    if (items::EquipmentTools::IsBagFull()) return LocalizationText::GetString("NODE_INFO_BAG_FULL");
    const int points = items::SkillDataUtils::GetSkillPointRemaining(*hero, items::SkillPreset::PVE);
    return points > 0 ? LocalizationText::Format("NODE_INFO_SKILL_POINTS", points) : "";
}

Ref<Texture> ViewOf(const config::Dungeon& dungeon) {
    // The file is found by name: a mapId of 2 and a terrainId printed as 5 load
    // "Pictures/Places/Map2/5".
    return Assets::Load<Texture>(fmt::format("Pictures/Places/Map{}/{}", dungeon.mapId, dungeon.terrainId));
}

class ShowNodeInfoPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<int> nodeId;
    Inject<bool> backToWorldMapWhenClose;
    void Execute() override {
        GetInstance<NodeInfoPopup>("GUIPrefabs/WorldMap/NodeInfoPopup", ui_services::PopupCamera::UI_2)
            ->Show(nodeId, backToWorldMapWhenClose);
    }
};

// Brings the boost items up to date after a purchase in the shop, which can be opened from this
// popup through btn_buy.
class NodeInfoPopupMediator : public MediatorOf<NodeInfoPopup> {
    RECORD(NodeInfoPopupMediator, Mediator)
    void OnRegister() override { Listen<shop::OnBuySpecialItemSuccessSignal>(this, &NodeInfoPopupMediator::Refresh); }
    void Refresh() {
        // A hidden popup needs no refresh, because Show reads the stock again anyway.
        if (view->gameObject->Active()) view->UpdateBoostItem();
    }
};

void BindNodeInfo(Context& context) {
    context.commandBinder->Bind<ShowNodeInfoPopupSignal>().To<ShowNodeInfoPopupCmd>();
    context.mediationBinder->Bind<NodeInfoPopup>().To<NodeInfoPopupMediator>();
}

const Registered<BoostItemView, NodeBoostItemContainer, NodeRewardContainer, NodeInfoPopup> views;
const app::Feature feature("node info", BindNodeInfo);

}

// ---- Potions and tickets

void BoostItemView::OnCreate() {
    // Remembered before any Show can turn the label red, so that the colour can be put back once
    // there is stock.
    usual = lb_quantity->color;
    OnClick(btn_select).Add(this, &BoostItemView::Select);
    OnClick(btn_unselect).Add(this, &BoostItemView::UnSelect);
    OnClick(wg_lock).Add(this, &BoostItemView::TellOfLack);
    OnClick(btn_buy).Add([] { SignalManager::Get<shop::ShowShopPopupSignal>()->Dispatch(shop::ShopTabType::Special); });
}

// Sets every part on each call, so a view can go from any state to any other. An empty potion
// stack shows a red 0, the lock and the buy button. An experience ticket that the hero can't use
// shows none of lock, select and buy, even if he owns some.
void BoostItemView::Show(const items::BoostItemCollectData& stack, bool selected) {
    boostItemCollectData = stack;
    const bool isOwned = stack.quantity > 0, isUseful = IsUseful(stack.BoostItemType);
    // Only potions are marked red when they run out; an empty ticket stack keeps the usual colour.
    const bool isMissed = !isOwned && stack.BoostItemType == BoostItemType::HpPotion;
    lb_quantity->text = ToText(std::max(stack.quantity, 0));
    lb_quantity->color = isMissed ? Color::Hex(0xff6a6a) : usual;
    // The lock takes the clicks when the stock is empty and answers with TellOfLack, while
    // btn_select is shown only with stock.
    wg_lock->SetActive(!isOwned && isUseful);
    wg_select->SetActive(selected);
    btn_select->SetActive(isOwned && !selected && isUseful);
    btn_buy->SetActive(isUseful);
    Utils::GetIconResources(boostItems[int(stack.BoostItemType)].icon, sp_icon);
    Utils::ResizeBaseOn(sp_icon, Aspect::HeightLeads, 66);
}

void BoostItemView::TellOfLack() { ui_services::Refuse(boostItems[int(boostItemCollectData.BoostItemType)].lack); }

// Makes one view for each row of boostItems, once. UpdateData later fills them by position, so
// views must not be added or reordered elsewhere.
void NodeBoostItemContainer::OnCreate() {
    for (auto& item : boostItems) {
        auto view = Utils::InstantiatePrefab<BoostItemView>("GUIPrefabs/WorldMap/BoostItemView", table->gameObject);
        view->gameObject->name = ToText(item.type);
        view->OnSelect.Add(this, &NodeBoostItemContainer::OnSelectItem);
        view->OnUnSelect.Add(this, &NodeBoostItemContainer::OnUnSelectItem);
        boostItemViews.push_back(view);
    }
}

// The limit is kept because UpdateData also runs after clicks and purchases, when no dungeon is at
// hand.
void NodeBoostItemContainer::Show(int mostPotionsInABattle) {
    mostPotions = mostPotionsInABattle;
    UpdateData();
}

// Run after every change of stock or choice. It first clears the switches of tickets that have run
// out, then repaints the views, and writes the text last, so that all of them agree.
void NodeBoostItemContainer::UpdateData() {
    auto inventory = CurrentHero()->inventoryData;
    for (std::size_t index = 0; auto& item : boostItems) {
        const auto& stack = inventory->GetBoostItemCollectData(item.type);
        // Potions stay chosen: other modes take them along too, and only this screen has the switch.
        if (stack.quantity == 0 && item.type != BoostItemType::HpPotion) dungeon::SetUseBoostItem(item.type, false);
        boostItemViews[index++]->Show(stack, IsSelected(item.type));
    }
    UpdateText();
}

// Joins the effects of the selected items in one colour and puts the advice below them, outside
// the colour tags. With nothing selected and no advice the label becomes empty.
void NodeBoostItemContainer::UpdateText() {
    std::vector<std::string> lines;
    for (auto& item : boostItems) {
        if (!IsSelected(item.type)) continue;
        lines.push_back(EffectOf(item.type));
        if (item.type == BoostItemType::HpPotion && LeavesPotionsBehind())
            lines.push_back(LocalizationText::Format("HP_POTION_LIMIT_IN_NODE_INFO", mostPotions));
    }
    // Removed before the test below; otherwise a lone AutoTicket, whose effect is empty, would
    // yield a pair of colour tags around nothing.
    std::erase(lines, "");
    if (!lines.empty()) lines = {fmt::format("[{}]{}[-]", app::BBcodeColor::STAT_STRONGER, Join(lines, "\n"))};
    if (const auto advice = Advice(); !advice.empty()) lines.push_back(advice);
    lb_text->text = Join(lines, "\n");
}

// A limit of 0 or less means that no limit is told. With a limit of 3, a stock of 5 adds the extra
// line and a stock of 3 doesn't.
bool NodeBoostItemContainer::LeavesPotionsBehind() const {
    const auto inventory = CurrentHero()->inventoryData;
    return mostPotions > 0 && inventory->GetQuantityOfBoostItem(BoostItemType::HpPotion) > mostPotions;
}

void NodeBoostItemContainer::OnSelectItem(BoostItemType type) {
    // The signal goes first, since UpdateData reads the switch it is meant to change.
    SignalManager::Get<items::UseBoostItemSignal>()->Dispatch(type);
    UpdateData();
    if (type == BoostItemType::AutoTicket) ui_services::ShowFact(LocalizationText::GetString("AUTO_TICKET_EFFECT"));
}

void NodeBoostItemContainer::OnUnSelectItem(BoostItemType type) {
    SignalManager::Get<items::UnUseBoostItemSignal>()->Dispatch(type);
    UpdateData();
}

// ---- What can drop

void NodeRewardContainer::OnCreate() {
    for (int count = 0; count < mostRewards; ++count)
        rewardItemViews.push_back(Utils::InstantiatePrefab<items::ItemCell>("Theme/ItemCell", table->gameObject));
}

// Reuses the cells made in OnCreate. With 2 rewards, cells 0 and 1 are filled and the other four
// are switched off.
void NodeRewardContainer::Show(int nodeId) {
    auto& rewards = GetListRewardCanReceive(nodeId);
    for (std::size_t index = 0; index < rewardItemViews.size(); ++index) {
        auto& cell = rewardItemViews[index];
        cell->gameObject->SetActive(index < rewards.size());
        // Keeps the loop from reading past the end of rewards; the spare cells are already hidden
        // by then.
        if (index >= rewards.size()) continue;
        auto& reward = rewards[index];
        cell->ShowEquipment(Make<items::EquipmentCollectData>(reward, 0));
        // The drop isn't rolled yet, so the cell shows a question mark for the tier and the plain
        // icon of the slot. Both are set after ShowEquipment, so they have the last word.
        cell->lb_tier->text = "?";
        Utils::GetEquipmentSlotIconDefault(reward->EquipmentType, cell->sp_icon);
    }
}

// ---- The popup

void NodeInfoPopup::OnCreate() {
    BasePopup::OnCreate();
    InstantiateUserResourcesView(
        {resourceContainer, UserResourcesLeftCornerType::Back, {this, &NodeInfoPopup::Hide}, ""});
    OnClick(btn_close).Add(this, &NodeInfoPopup::Hide);
    OnClick(btn_enter).Add(this, &NodeInfoPopup::Enter);
    tutorial::TutAnchorView::Mark(btn_enter, tutorial::TutAnchorObject::BTN_NODE_START);
    // Listens for other popups being hidden, because this one may come into view again without
    // being enabled anew.
    app::Service::Get<ui_services::PopupManager>()->onHidePopup.Add(this, &NodeInfoPopup::OnHidePopup);
}

void NodeInfoPopup::onEnable() {
    BasePopup::onEnable();
    // The popup can be opened inside a dungeon as well as on the world map, and the arrival is
    // announced under the matching scene.
    const bool isInDungeon = app::Session()->GetCurrentScene() == "Dungeon";
    AnnounceArrival(isInDungeon ? "Dungeon" : "worldMap", TutorialKey::SHOW_NODE_INFO);
}

// Tells the tutorial that the player sees this popup again. That holds only if hiding the other
// popup really uncovered it and the other wasn't a mere interlude; the world map and the win popup
// never count.
void NodeInfoPopup::OnHidePopup(Ref<BasePopup> popup, bool showAnotherPopup) {
    if (Cast<WorldmapPopup>(popup) || Cast<dungeon::DungeonWinPopup>(popup)) return;
    if (!IsUncovered(Ref(this), popup, showAnotherPopup) || IsInterlude(popup)) return;
    TellTutorial(TutorialKey::SHOW_NODE_INFO);
}

// Fills the whole popup for one node. nodeId and backToWorldMapWhenClose stay behind as members
// because Enter and Hide need them later.
void NodeInfoPopup::Show(int node, bool backToWorldMap) {
    SetActive(true);
    nodeId = node;
    backToWorldMapWhenClose = backToWorldMap;
    auto dungeons = config::Dungeons();
    auto dungeon = dungeons->GetDungeonInfo(nodeId);
    lb_nodeName->text = Utils::GetNodeName(*dungeon);
    lb_difficulty->text = Utils::GetDifficultyName(dungeon->GetDifficulty());
    lb_nodeDescription->text = Utils::GetNodeDescription(*dungeon);
    nodeRewardContainer->Show(nodeId);
    bonus->Show(dungeon->GetNodeBonusRewardType());
    // maxPotion becomes the limit that LeavesPotionsBehind compares with the stock.
    nodeBoostItemContainer->Show(dungeon->maxPotion);
    bg->texture = ViewOf(*dungeon);
    lb_keyRequire->text = fmt::format("-{}", WorldMapUtils::GetStaminaRequireToEnterNode(nodeId, *dungeons));
    ShowStarRules(*dungeon);
}

// The rules are built here only for their descriptions. The labels must be at least three and in
// this order: objectives, time, damage taken.
void NodeInfoPopup::ShowStarRules(const config::Dungeon& node) {
    const double allowedLoss = config::Dungeons()->GetDungeonConfigConstant().ruleStarHpThreshold;
    lb_starRules.at(0)->text = dungeon::CompleteAllObjectiveStarRule().Description();
    lb_starRules.at(1)->text = dungeon::ClearWithinTimeStarRule(float(node.averageTime), 0).Description();
    lb_starRules.at(2)->text = dungeon::DamageTakenStarRule(float(allowedLoss), 0).Description();
}

void NodeInfoPopup::Enter() { SignalManager::Get<CheckEnterNodeSignal>()->Dispatch(nodeId); }

// Reached from both the close button and the back button of the resource bar. The popup is hidden
// first, and then the world map opens at the node just looked at, if the caller of Show asked for
// that.
void NodeInfoPopup::Hide() {
    BasePopup::Hide();
    if (!backToWorldMapWhenClose) return;
    SignalManager::Get<ShowWorldmapPopupSignal>()->Dispatch(
        {ShowWorldMapType::SpecificNode, {.specificNodeId = nodeId, .enableInterstitialAds = true}});
}

}
