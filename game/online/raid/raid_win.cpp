/*
 * Leads a won raid to its result popup and lists the damage of each contributor. ShowRaidWinSignal
 * starts a command derived from the dungeon's win effect; its popup step clears the space before
 * the hero and dispatches ShowRaidWinPopupSignal, which opens RaidWinPopup with the same
 * parameter. While the battle runs, a second list polls the shared battle data. Both lists make
 * their rows once in OnCreate and afterwards only fill or hide them.
 */
#include "game/online/raid/raid_win.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "game/app/localization.h"
#include "game/app/time_utils.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/status/pet_list.h"
#include "game/battle/world/entity_world.h"
#include "game/doors/feature_unlock.h"
#include "game/dungeon/popups/popup_helpers.h"
#include "game/dungeon/results/win_effect.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/online/raid/raid_utils.h"
#include "game/ui_services/show_popup.h"
#include "game/ui_services/utils.h"

namespace online {

using app::LocalizationText;
using battle::BattleUtils;
using battle::CharacterMediatorComponent;
using battle::DungeonService;
using battle::Entity;
using battle::PetListComponent;
using ui_services::Utils::InstantiatePrefab;
using Rows = std::vector<Ref<RaidBattleContributeStatView>>;

static const Registered<RaidBattleContributeStatView, RaidBattleContributeView, RaidWinRankView, RaidWinPopup>
    registered;

// ---- The contributors

void RaidBattleContributeStatView::Show(int rank, int level, const std::string& name, float damage) {
    gameObject->SetActive(true);
    // A level below 1 means that it isn't known or wanted, as in the two-argument Show, which
    // passes 0. The text is still set but stays unseen.
    lbRank->gameObject->SetActive(level >= 1);
    lbRank->text = fmt::format("{}. {}", std::string(LocalizationText::LV), level);
    lbName->text = name;
    lbDmg->text = ui_services::Utils::NumberQuantityFormat(ToWhole(double(damage)));
    // Rank 1 gets the first colour, and so does rank 0, which the two-argument Show passes for its
    // rows.
    lbDmg->color = rank < 2 ? firstColor : baseColor;
}

static Rows MakeRows(const std::string& path, int count, const Ref<Table>& table) {
    Rows rows;
    for (int i = 0; i < count; ++i) {
        rows.push_back(InstantiatePrefab<RaidBattleContributeStatView>(path, table->gameObject));
        // Rows start hidden so that an unfilled one isn't seen before the first ShowRows.
        rows.back()->Hide();
    }
    return rows;
}

// Rows beyond the list are hidden, and what is beyond the rows isn't shown.
template <class List, class Fill>
static void ShowRows(const Rows& rows, const List& list, const Ref<Table>& table, Fill fill) {
    for (std::size_t i = 0; i < rows.size(); ++i)
        if (i < list.size()) fill(*rows[i], list[i]);
        else rows[i]->Hide();
    // The table is laid out last, when it is settled which rows are visible.
    table->Reposition();
}

void RaidBattleContributeView::OnCreate() {
    statViews = MakeRows("GUIPrefabs/Raid/RaidBattleContributeStatView", MAX_CONTRIBUTOR, container);
}

void RaidBattleContributeView::OnFrame() {
    delayCountdown -= Time::Delta();
    if (delayCountdown >= 0) return;
    // The countdown restarts from the full interval and drops any overshoot, so refreshes are at
    // least half a second apart.
    delayCountdown = UPDATE_INTERVAL;
    Refresh();
}

void RaidBattleContributeView::Refresh() {
    using battle::DungeonBlackBoardName;
    auto battle = battle::DungeonService::GetEntry<RaidBattleData>(DungeonBlackBoardName::RAID_BATTLE_DATA);
    if (!battle) return;  // the run has ended
    ShowRows(statViews, battle->GetContributorRecords(), container,
             [](auto& row, auto& contributor) { row.Show(contributor.name, contributor.totalDamage); });
}

void RaidWinRankView::OnCreate() {
    // The number of rows is read from the config once, here; contributors beyond it don't appear
    // in the popup.
    statViews = MakeRows("GUIPrefabs/Raid/RaidWinRankRowView", RaidUtils::MaxContributor(), container);
}

void RaidWinRankView::Show(const RaidWinParameter& parameter) {
    ShowRows(statViews, parameter.rankInfos, container,
             [](auto& row, auto& info) { row.Show(info.rank, info.level, info.name, info.damage); });
}

// ---- The popup

void RaidWinPopup::Show(const Ref<RaidWinParameter>& parameter) {
    SetActive(true);
    // The rank comes from the hero's stored progress and not from the parameter, so the progress
    // must be up to date before the popup is shown.
    const int rank = RaidUtils::GetRaidData()->GetProgress(parameter->difficulty).rank;
    RaidUtils::GetRaidRankIcon(rank, sp_rankBg);
    RaidUtils::GetRaidRankName(rank, lb_rank);
    lb_battleTime->text = app::TimeUtils::TimeToString(parameter->battleTime);
    lb_stageName->text = RaidUtils::GetRaidBossRoomName(*parameter->room);
    DungeonWinRewardContainer->Show(*parameter, false);
    RaidWinRankView->Show(*parameter);
    SetActiveButton(true);
}

void RaidWinPopup::DisableAnotherView() {
    DungeonWinRewardContainer->Hide();
    SetActiveButton(false);
}

// ---- From the boss's death to the popup

namespace {

void MoveAside(const Ref<Entity>& companion, const Ref<Entity>& hero) {
    constexpr float room = 1.5f;
    // The lead is signed along x. With the hero at 4 and a companion at 4.5 it is 0.5, and the
    // move of -1.5 - 0.5 = -2 puts the companion at 2.5, exactly 1.5 to the hero's side. One
    // already that far off, on either side, stays.
    const float lead = battle::ModelOf(companion)->Position().x - battle::ModelOf(hero)->Position().x;
    if (std::abs(lead) >= room) return;
    // Pets move by the same distance as their owner, so the group keeps its formation.
    std::vector<Ref<Entity>> all = companion->GetComponent<PetListComponent>()->GetPets();
    all.push_back(companion);
    for (auto& fighter : all)
        if (battle::ModelOf(fighter)) fighter->GetComponent<CharacterMediatorComponent>()->Move({-room - lead, 0, 0});
}

// The picture closes in on the hero, so his companions mustn't stand before him.
void ShowHeroAmongCompanions() {
    auto hero = DungeonService::MainCharacter();
    // MoveAside uses the companion's model and pet list without testing them, so allies lacking
    // either must be left out here.
    for (const Ref<Entity>& ally : DungeonService::World()->groupManager->GetEntities(BattleUtils::ALLIANCE_GROUP))
        if (ally != hero && battle::ModelOf(ally) && ally->GetComponent<PetListComponent>()) MoveAside(ally, hero);
}

class ShowRaidWinCmd : public dungeon::ShowDungeonWinEffectCmd {
    void ShowWinPopup(const Ref<dungeon::DungeonWinParameter>& parameter) override {
        ShowHeroAmongCompanions();
        // The popup takes a RaidWinParameter, so the object behind this base reference must have
        // been created as one.
        battle::RunSignal<ShowRaidWinPopupSignal>()->Dispatch(Cast<RaidWinParameter>(parameter));
    }
};

using ShowRaidWinPopupCmd = ui_services::ShowPopupCmd<RaidWinPopup, "GUIPrefabs/Raid/RaidWinPopup",
                                                      ui_services::PopupCamera::UI_2, RaidWinParameter>;

// Both links are needed: without the second the win effect would play, but no popup would follow.
const dungeon::Bindings bindings("raid victory", [](Context& context) {
    context.commandBinder->Bind<ShowRaidWinSignal>().To<ShowRaidWinCmd>();
    context.commandBinder->Bind<ShowRaidWinPopupSignal>().To<ShowRaidWinPopupCmd>();
});

}
}
