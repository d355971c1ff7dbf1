/*
 * Draws a login calendar: the popup asks its kind for rows, title and rule, and fills one tile for
 * each row. A tile leaves the question of what is claimed or can be claimed to its rule, and draws
 * the reward itself. Init has to come before Show, because Show hands the row to the rule at once.
 */
#include "game/live/seasons/login_day.h"
#include "game/battle/effects/effect_table.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/live/event_utilities.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/equipment_generation.h"

namespace live {

using app::LocalizationText;
using player_data::ItemType;
namespace Utils = items::Utils;

static const Registered<FirstAnniversaryLoginDayView> views;

// ---- A day

void SeasonLoginDayLogic::TestClaim() { GrantEventReward(reward.ParseToItemInfo(), reason); }

static constexpr int iconBox = 75;

void FirstAnniversaryLoginDayView::OnCreate() {
    View::OnCreate();
    OnClick(wg_canClaim).Add(this, &FirstAnniversaryLoginDayView::ClickClaim);
}

void FirstAnniversaryLoginDayView::Show(const LoginRewardInfo& row) {
    // The rule must know the row first: HasClaimed below asks about the day in it.
    loginDayLogic->Init(row);
    gameObject->SetActive(true);
    wg_canClaim->SetActive(CanClaim());
    wg_claimed->SetActive(HasClaimed());
    sp_bg->sprite = row.highlight ? "bg-event" : "bg_7";
    lb_day->text = "[b]" + LocalizationText::Format("SUBSCRIPTION_DAILY", row.day) + "[/b]";
    ShowReward(row);
    Shine();
}

void FirstAnniversaryLoginDayView::ShowReward(const LoginRewardInfo& row) {
    // Name and icon are first set as if the id were an amount, then the kinds where it is a real
    // id write over them. An amount of 500 stays as "500".
    const int id = row.configId;
    const ItemType type = row.ParseToItemInfo()->type;
    Utils::ClearRarityStyle(lb_name);
    lb_name->text = "[b]" + Utils::NumberQuantityFormat(id) + "[/b]";
    Utils::GetIconResources(type, sp_icon, id);
    Utils::ResizeIconResources(type, iconBox, sp_icon);
    if (type == ItemType::Equipment) {
        auto hero = player_data::CurrentHero();
        // A sample piece is made just for its name and icon, which depend on the hero's group. It
        // is not given to him.
        auto sample = items::EquipmentTools::GenerateEquipmentLogic(hero->groupId)->Generate(id);
        Utils::GetEquipmentName(sample, hero->groupId, lb_name);
        Utils::GetEquipmentIcon(hero->groupId, hero->subId, sample, sp_icon);
        Utils::ResizeBaseOn(sp_icon, Aspect::HeightLeads, iconBox);
    }
    if (type == ItemType::RandomEquipment) Utils::GetRandomEquipmentCardName(id, lb_name);
    if (type == ItemType::RandomRune) Utils::GetRandomRuneCardName(id, lb_name);
    if (type == ItemType::RandomPet) Utils::GetRandomPetCardName(id, lb_name);
    if (type == ItemType::CraftingMaterial) Utils::GetMaterialName(id, lb_name);
    // Has to come last, since the lines above replace the whole name.
    if (row.quantity > 1) lb_name->text += fmt::format("\n(x{})", row.quantity);
}

void FirstAnniversaryLoginDayView::ClickClaim() {
    if (CanClaim()) loginDayLogic->Claim();
}

void FirstAnniversaryLoginDayView::OnEnable() {
    View::OnEnable();
    StartTask(ShineWhenClaimable());
}

Routine FirstAnniversaryLoginDayView::ShineWhenClaimable() {
    // Waits about 0.5 to 1 second before the effect is first made, and 0.1 to 0.3 once it exists.
    // The random part keeps the tiles from all starting in the same frame.
    co_yield Seconds{float(effect ? Utils::RandomRange(10, 30) : Utils::RandomRange(50, 100)) / 100};
    if (!effect) effect = battle::InstantiateUIFx(battle::EffectPathIndex::AnniversaryLoginFx, gameObject, 7, true);
    Shine();
}

void FirstAnniversaryLoginDayView::Shine() {
    // Show gets here before the effect exists, and then nothing happens; the task above calls
    // again once it has made one.
    if (effect) effect->SetActive(CanClaim() && !HasClaimed());
}

// ---- The calendar

void LoginCalendarPopup::Show() {
    SetActive(true);
    UpdateTime();
    UpdateData();
}

void LoginCalendarPopup::UpdateData() {
    int rewardLv = 0;
    const auto rows = Rows(rewardLv);
    // Comes after Rows, which fills in `rewardLv`.
    lb_title->text = LocalizationText::Format(TitleKey(), rewardLv);
    dayContainer->Show<FirstAnniversaryLoginDayView>(int(rows.size()),
                                                     [this, rows](FirstAnniversaryLoginDayView& tile, int index) {
                                                         // A rule holds the row of one day, so each tile
                                                         // needs its own.
                                                         tile.Init(MakeRule());
                                                         tile.Show(rows[std::size_t(index)]);
                                                     });
}

}
