/*
 * Lets the player switch the world map between difficulties. CurrentDifficultyView finds the
 * buttons below it, tells each whether it is in play, and listens to their onSelect. A click
 * passes the button's own refusals and then the death penalty's question before it reaches Choose,
 * which announces the change by signal and repaints the row.
 */
#include "game/lobby/world_map/difficulty_views.h"
#include "game/app/signals.h"
#include "game/config/dungeon_config.h"
#include "game/doors/world_map_signals.h"
#include "game/items/display/place_texts.h"
#include "game/lobby/world_map/death_penalty.h"
#include "game/lobby/world_map/star_chests.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/world_map_utils.h"
#include "game/ui_services/common_popups.h"

namespace lobby {

using app::LocalizationText;
using app::SignalManager;
using config::ScenarioDifficulty;

static const Registered<DifficultySelectionView, DifficultyNotify, CurrentDifficultyView> views;

void DifficultySelectionView::OnCreate() {
    lb_text->text = items::Utils::GetDifficultyName(Difficulty);
    OnClick(btn_click).Add(this, &DifficultySelectionView::Click);
}

void DifficultySelectionView::UpdateCurSelect(ScenarioDifficulty current) {
    const bool isChosen = current == Difficulty;
    btn_mask->SetActive(isChosen);
    // Three colours: chosen, open to choose, and refused. Refusal is asked only for a button that
    // isn't chosen.
    lb_text->color = Color::Hex(isChosen ? 0x4a2238 : Refusal().empty() ? 0xfff1d6 : 0x8f8bb0);
}

// The first reason found wins. With a requirement of 30 stars, 29 are refused and 30 go on to the
// lock check; a null highest node counts as not locked.
std::string DifficultySelectionView::Refusal() const {
    if (disable) return LocalizationText::GetString("COMING_SOON");
    auto dungeons = config::Dungeons();
    auto map = player_data::CurrentHero()->worldMapData;
    const int requireStar = dungeons->GetDifficultyInfo(Difficulty)->requireStar;
    if (map->GetTotalStarCollected() < requireStar)
        return LocalizationText::Format("NOT_ENOUGH_STAR_OPEN_DIFFICULTY", requireStar);
    auto highest = WorldMapUtils::GetHighestPlayableNode(*map, *dungeons, Difficulty);
    return highest && highest->status == NodeStatus::LOCKED ? LocalizationText::GetString("DIFFICULTY_LOCK") : "";
}

void DifficultySelectionView::Click() {
    if (const std::string refusal = Refusal(); !refusal.empty()) return ui_services::ShowTooltip(refusal);
    // onSelect fires only after AcceptDeathPenalty goes on, so a cancelled warning leaves the
    // difficulty as it was.
    AcceptDeathPenalty(Difficulty, {this, [this] { onSelect(Difficulty); }});
}

bool DifficultyNotify::IsNotify() {
    const ScenarioDifficulty own = Get<DifficultySelectionView>()->Difficulty;
    return HasStarChestToOpen([own](auto& chest) { return chest.GetDifficulty() == own; });
}

void CurrentDifficultyView::OnCreate() {
    difficultySelectionViews = gameObject->AllBelow<DifficultySelectionView>(true);
    const auto highest = WorldMapUtils::GetHighestDifficultyPlayable(*config::Dungeons());
    for (auto& view : difficultySelectionViews) {
        // Must be set before Init below, which repaints the buttons and thereby reads disable
        // through Refusal.
        view->disable = view->Difficulty > highest;
        view->onSelect.Add(this, &CurrentDifficultyView::Choose);
    }
    Init(ScenarioDifficulty::NORMAL);
    // With NORMAL as the highest there is nothing to choose between, so the row is hidden.
    if (highest == ScenarioDifficulty::NORMAL) gameObject->SetActive(false);
}

void CurrentDifficultyView::Select(ScenarioDifficulty difficulty, bool isInit) {
    // Compares with the old Difficulty, so the member is updated last. Neither Init nor a click on
    // the current difficulty sends a signal.
    if (difficulty != Difficulty && !isInit) SignalManager::Get<ChangeScenarioDifficultySignal>()->Dispatch(difficulty);
    for (auto& view : difficultySelectionViews) view->UpdateCurSelect(difficulty);
    Difficulty = difficulty;
}

}
