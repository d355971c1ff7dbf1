/*
 * Leads through the greeting pages by a list of member functions, of which Next runs one at each
 * press of a button or of back. Begin builds that list and shows the first page. Season pages and
 * rank pages share the labels and switch between two containers, while names, emblems and ranks
 * come from the derived class.
 */
#include "game/online/season_pages.h"
#include "engine/io/backend.h"
#include "engine/ui/touch.h"
#include "game/app/service.h"
#include "game/battle/effects/effect_table.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/utils.h"

namespace online {

using namespace ui_services;
using battle::EffectPathIndex;

void SeasonPagesPopup::OnCreate() {
    BasePopup::OnCreate();
    for (auto& button : {btn_close, btn_start}) OnClick(button).Add(this, &SeasonPagesPopup::Next);
    fxRankUp = battle::InstantiateUIFx(EffectPathIndex::ArenaWinRankupFx, fxContainer, 3, true);
}

void SeasonPagesPopup::Begin(int previousSeason) {
    previous = previousSeason;
    SetActive(true);
    if (fxRankUp) fxRankUp->SetActive(false);  // or the last greeting's plays again
    SetButton("BTN_NEXT");
    actionList = {&SeasonPagesPopup::ShowNewSeason, &SeasonPagesPopup::ShowNewRank};
    // The old season's pages go in front: with 0 there are two pages, otherwise four, ending with
    // the new rank either way.
    if (previous)
        actionList.insert(actionList.begin(), {&SeasonPagesPopup::ShowOldSeason, &SeasonPagesPopup::ShowOldRank});
    index = 0;
    Next();
}

void SeasonPagesPopup::Next() {
    // The index moves on before its page runs. After four pages it is 4, so the fifth call hides
    // the popup.
    if (index >= actionList.size()) return Hide();
    (this->*actionList[index++])();
}

// Leaves the button alone, as this can only be the first page and Begin has just set it.
void SeasonPagesPopup::ShowOldSeason() {
    lb_seasonname->text = SeasonName(previous);
    ShowSeasonPage("END_SEASON_TIP_1_FORMAT", Which::Previous);
}
void SeasonPagesPopup::ShowOldRank() {
    ShowRankPage("START_NEW_SEASON_RANK_FROM_LAST_SEASON", Which::Previous);
    SetButton("BTN_NEXT");
}
void SeasonPagesPopup::ShowNewSeason() {
    lb_seasonname->text = LocalizationText::GetString("ARENA_START_NEW_SEASON_WELCOME");
    ShowSeasonPage("START_NEW_SEASON_TIP_1_FORMAT", Which::Current);
    // Added after ShowSeasonPage, which overwrites the label.
    if (!backend::IsInside()) lb_welcome->text += "\n" + LocalizationText::GetString("START_NEW_SEASON_FRIENDS");
    SetButton("BTN_NEXT");
    // Without a previous season this is the opening page, and it stays quiet.
    if (previous) Celebrate();
}
void SeasonPagesPopup::ShowNewRank() {
    lb_seasonname->text = SeasonName(SeasonOf(Which::Current));
    ShowRankPage("START_NEW_SEASON_NEWRANK", Which::Current);
    SetButton("BTN_DONE");
}

// `words` is the key of a text with a place for the season's name; ShowRankPage takes one without.
void SeasonPagesPopup::ShowSeasonPage(const char* words, Which season) {
    wgSeason->SetActive(true);
    wgTier->SetActive(false);
    lb_welcome->text = LocalizationText::Format(words, SeasonName(SeasonOf(season)));
    ShowSeason(SeasonOf(season));
}
void SeasonPagesPopup::ShowRankPage(const char* words, Which season) {
    wgSeason->SetActive(false);
    wgTier->SetActive(true);
    lb_welcome->text = LocalizationText::GetString(words);
    ShowRank(season);
    Celebrate();
}

void SeasonPagesPopup::SetButton(const char* key) { lb_button->text = LocalizationText::GetString(key); }
void SeasonPagesPopup::Celebrate() {
    // The effect may be missing; the sound plays all the same.
    if (fxRankUp) Utils::PlayEffect(fxRankUp);
    app::Service::Get<SoundManager>()->PlaySfx(UISfx::ARENA_WIN_NEW_STAR_APPEAR);
}

}
