/*
 * Draws the parts of the raid's screens from shared state: the raid data, the leaderboard cache,
 * the season and the current hero. A view's Show keeps the difficulty it is given, so that later
 * signals can redraw it without naming one. Drawing and asking are kept apart: UpdateData and
 * UpdateRewardBonus only read what is already loaded, while the global progress view's Show and
 * its frame timer send requests. Clicks on rows and buttons go out as signals, and claims first
 * make sure that the season is open.
 */
#include "game/online/raid/screens/raid_views.h"
#include "engine/core/time.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/items/display/place_texts.h"
#include "game/online/raid/raid_entries.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/request_notices.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/utils.h"

namespace online {

using namespace ui_services;
using app::SignalManager;
using player_data::CurrentHero;
using player_data::UserDataUtils;

static const Registered<RaidPreparationTabView, RaidRankEmblem, RaidLeaderboardRowView, RaidLeaderboardContainer,
                        RaidPersonalInfoView, RaidSeasonTimeLeftView, RaidGlobalMilestoneView, RaidGlobalProgressView>
    registered;

// On false the player has already been told through KickOut, so callers simply return. Call it on
// a click, not while drawing.
bool IsSeasonOpenOrTells() {
    if (!SeasonOfRaid()->IsUnderProcess()) return true;
    RaidUtils::KickOut(StatusCode::ERROR_SEASON_UNDER_TRANSITION);
    return false;
}

// ---- Tabs

std::string NameOf(RaidDifficulty difficulty) {
    // Raids have their own difficulty type, while the names belong to scenario difficulties, hence
    // the conversion.
    return items::Utils::GetDifficultyName(RaidTypeExtends::ConvertToScenarioDifficulty(difficulty));
}

std::string RaidPreparationTabView::GetTabName(RaidDifficulty difficulty) { return NameOf(difficulty); }

// Tab i stands for the i-th open difficulty. With three tabs and two open difficulties, the first
// two are set up and the third is hidden.
void InitTabs(const RaidTabs& tabs, const Callback<RaidDifficulty>& onSelect) {
    const auto open = RaidUtils::GetAvailableDifficulties();
    for (std::size_t i = 0; i < tabs.size(); ++i)
        if (i < open.size()) tabs[i]->Init(open[i], onSelect);
        else tabs[i]->Hide();
}

// Every tab in use is told the same choice, so that the others can let go of theirs. The choice is
// capped at the last open difficulty, which relies on the list running from low to high. With none
// open the loop doesn't run, so back() is not called on an empty list.
void SelectTab(const RaidTabs& tabs, RaidDifficulty difficulty) {
    const auto open = RaidUtils::GetAvailableDifficulties();
    for (std::size_t i = 0; i < std::min(tabs.size(), open.size()); ++i)
        tabs[i]->OnChangeTab(std::min(difficulty, open.back()));
}

// ---- Ranks

void RaidRankEmblem::Show(int rank) {
    RaidUtils::GetRaidRankIcon(rank, sp_division);
    RaidUtils::GetRaidRankName(rank, lb_divisionPoint);
}

void RaidLeaderboardRowView::OnCreate() {
    // The outer call needs engine:: because the member OnClick hides the free function; the inner
    // one is that member. The lambda reads rowData at the click, so a row view that was filled
    // again reports its newest row.
    engine::OnClick(gameObject).Add([this] { OnClick(rowData); });
}

void RaidLeaderboardRowView::Show(int index, const Ref<RaidLeaderboardRowData>& row) {
    rowData = row;
    ShowPlayer(index, row->displayName, row->level, row->power, row->groupId, row->countryCode);
    lb_kill->text = LocalizationText::Format("RAID_LEADERBOARD_KILL", Utils::NumberQuantityFormat(row->bossKill));
    emblem->Show(row->rank);
    if (row->userId == RaidUtils::GetDefaultUserId()) MarkAsOwn();
}

Ref<LeaderboardCache> RaidLeaderboardContainer::Cache() const { return RaidLeaderboards(); }

// The server's copy of the hero may be an hour old; the card beside the list is not.
static void Renew(RaidLeaderboardRowData& own, RaidDifficulty difficulty) {
    // Writes into the row object itself, not into a copy, so the fresh values stay with it. The
    // rank is left alone, as is the row's place in the list.
    auto hero = CurrentHero();
    own.level = UserDataUtils::GetCharacterLevel(*hero);
    own.power = RaidUtils::GetPower(*hero);
    own.bossKill = hero->raidData->GetProgress(difficulty).bossKilled;
}

void RaidLeaderboardContainer::Show(RaidDifficulty difficulty) {
    auto cache = RaidLeaderboards();
    const std::string hero = RaidUtils::GetDefaultUserId();
    auto fill = [=, this](RaidLeaderboardRowView& view, int index) {
        // Rows are fetched anew on each fill, since the list may call this long after Show, when
        // the cache holds other rows. The check below covers a list that has become shorter since
        // then.
        const RaidRows rows = cache->GetRowDatas(difficulty);
        view.OnClick = {this, &RaidLeaderboardContainer::Click};
        if (index >= int(rows.size())) return;
        const auto& row = rows[std::size_t(index)];
        if (row->userId == hero) Renew(*row, difficulty);
        view.Show(index, row);
    };
    const RaidRows rows = cache->GetRowDatas(difficulty);
    // Waiting is tested first, so a difficulty that is requested again counts as awaited even if
    // older rows were loaded. Missing means neither awaited nor received.
    const Download download = cache->IsAwaited(difficulty)                         ? Download::Awaited
                              : cache->HasGetLeaderboardDataFromServer(difficulty) ? Download::Done
                                                                                   : Download::Missing;
    ShowRows<RaidLeaderboardRowView>(int(difficulty), rows.size(), PlaceOf(hero, rows), download, fill);
    boss->color = rows.empty() ? Color{1, 1, 1, 1} : Color{0.5f, 0.5f, 0.6f, 0.5f};
}

void RaidLeaderboardContainer::Click(Ref<RaidLeaderboardRowData> row) {
    // A row without a user id has nobody to look up, so a tooltip answers instead of the request.
    if (row->userId.empty()) return ShowRequestTooltip(StatusCode::ERROR_MAIN_CHARACTER_DATA_NOT_EXISTED);
    SignalManager::Get<ShowRaidUserInfoSignal>()->Dispatch(
        {row->userId, row->battleCount, row->bossKill, row->totalPlayTime});
}

// ---- The hero in this season

static constexpr double enoughPower = 0.75;  // of what is suggested: a weaker hero seldom wins

void RaidPersonalInfoView::Show(RaidDifficulty difficulty) {
    curDifficulty = difficulty;
    auto hero = CurrentHero();
    ShowHero(*hero);
    lb_difficulty->text = NameOf(difficulty);
    const int suggested = RaidUtils::GetPowerRecommend(difficulty);
    // For a suggested 10000 the limit is 7500: a hero with 7499 gets the warning colour, one with
    // 7500 doesn't.
    const bool comesTooEarly = RaidUtils::GetPower(*hero) < enoughPower * suggested;
    lb_powerRecommend->text = Utils::NumberQuantityFormat(suggested);
    const int allowed = RaidUtils::GetMaxPotion(difficulty);
    // Counts what the hero can take along, not what he owns. With 3 allowed, owning 5 gives "3/3"
    // and owning none gives "0/3" in the warning colour.
    const int taken = std::min(allowed, hero->inventoryData->GetQuantityOfBoostItem(items::BoostItemType::HpPotion));
    lb_potions->text = allowed > 0 ? fmt::format("{}/{}", taken, allowed) : "0";
    // The normal colour is borrowed from a label that is never tinted here. It has to be set again
    // each time, as the same labels may still carry a warning from the last difficulty.
    auto color = [&](bool isHard) { return isHard ? Color::Hex(0xff8a8a) : lb_battleCount->color; };
    lb_powerRecommend->color = color(comesTooEarly);
    lb_potions->color = color(taken == 0);

    const RaidProgress& progress = hero->raidData->GetProgress(difficulty);
    lb_battleCount->text = ToText(progress.battleCount);
    lb_bossKill->text = ToText(progress.bossKilled);
    // Play time is kept in thousandths of a second: 5400000 becomes 5400 seconds before it is put
    // into words.
    lb_playedTime->text =
        app::TimeUtils::InWords(app::TimeUtils::TimeToHoursFormat(int(progress.totalPlayTime / 1000)));
    emblem->Show(progress.rank);
    UpdateRewardBonus();
    ShowEntries();
    // Comes last because ShowEntries may have switched the entry container on or off.
    table->Reposition();
}

// Entries count only when both switches are on. Otherwise the container is hidden and its label
// isn't touched.
void RaidPersonalInfoView::ShowEntries() {
    const bool isCounted = RaidUtils::IsEnableLimitedEntries() && RaidUtils::IsEnableDifficultyEntry();
    entryContainer->SetActive(isCounted);
    if (!isCounted) return;
    const int left = int(GetEntryData(*RaidUtils::GetRaidData(), curDifficulty).CurrentKeyNow());
    lb_entryCount->text = fmt::format("{}/{}", left, RaidUtils::GetMaxEntryCount(curDifficulty));
}

void RaidPersonalInfoView::UpdateRewardBonus() {
    const double scale =
        RaidUtils::GetRewardScale(curDifficulty, RaidUtils::GetRaidData()->GetGlobalKill(curDifficulty));
    // The scale is a factor and the label shows what it adds: 1.25 gives 25%, and 1 gives 0%.
    lb_rewardBonus->text = Format("{0:P0}", scale - 1);
}

// ---- The season

void RaidSeasonTimeLeftView::Show(RaidDifficulty difficulty) {
    curDifficulty = difficulty;
    UpdateData();
}

Ref<ServerSeason> RaidSeasonTimeLeftView::ShownSeason() const { return SeasonOfRaid(); }
bool RaidSeasonTimeLeftView::CanClaim() const { return RaidUtils::GetUnpaidRank(); }

void RaidSeasonTimeLeftView::ClickReward() {
    auto* unpaid = RaidUtils::GetUnpaidRank(curDifficulty);
    // Only a claim needs an open season. With nothing unpaid at this difficulty, the list of
    // rewards opens even between seasons.
    if (unpaid && !IsSeasonOpenOrTells()) return;
    if (unpaid) SignalManager::Get<ClaimRaidEndSeasonRewardSignal>()->Dispatch(*unpaid);
    else SignalManager::Get<ShowRaidSeasonalRewardPopupSignal>()->Dispatch(RaidUtils::CurrentSeason());
}

// ---- The milestones of all players

void RaidGlobalMilestoneView::Show(const config::RaidBossConfig::GlobalReward& milestone, int baseKill) {
    // Undoes an earlier Hide, as the same view serves difficulties with more or fewer milestones.
    lbThreshold->gameObject->SetActive(true);
    lbThreshold->text = RaidUtils::GlobalKillFormat(milestone, baseKill);
}
void RaidGlobalMilestoneView::Hide() { lbThreshold->gameObject->SetActive(false); }

void RaidGlobalProgressView::OnCreate() {
    // Makes one view per place, in the same order. ShowMilestones relies on both vectors sharing
    // their indexes.
    for (auto& place : milestones)
        milestoneViews.push_back(Utils::InstantiatePrefab<RaidGlobalMilestoneView>(
            "GUIPrefabs/Raid/RaidGlobalMilestoneView", place->gameObject));
    OnClick(btn_reward).Add([] {
        if (IsSeasonOpenOrTells())
            SignalManager::Get<ShowRaidGlobalRewardPopupSignal>()->Dispatch(RaidUtils::CurrentSeason());
    });
    rewardButton = RewardButton(btn_reward);
}

void RaidGlobalProgressView::Show(RaidDifficulty difficulty) {
    curDifficulty = difficulty;
    // Must be set before RequestProgress, which starts the cooldown from it. UpdateData first
    // draws what is already known; the answers redraw it later.
    defaultRefreshTime = RaidUtils::GetConstants().cooldownRefreshGlobalProgress;
    UpdateData();
    RequestProgress();
    if (!RaidUtils::GetRaidData()->IsLoadedGlobalRewardStatus(difficulty))
        SignalManager::Get<LoadRaidGlobalRewardStatusSignal>()->Dispatch({difficulty, {}});
}

void RaidGlobalProgressView::RequestProgress() {
    // The cooldown starts with the request, not the answer, so a lost answer doesn't stop the next
    // try.
    refreshCooldown = defaultRefreshTime;
    SignalManager::Get<LoadRaidGlobalProgressSignal>()->Dispatch({curDifficulty, {}, {}});
}

void RaidGlobalProgressView::OnFrame() {
    // Zero or less means that the timer is off, as before the first Show or with a configured
    // cooldown of 0. From 30, with frames of 0.5, the 60th frame sends a request, which starts the
    // count again.
    if (refreshCooldown <= 0) return;
    refreshCooldown -= Time::Delta();
    if (refreshCooldown <= 0) RequestProgress();
}

void RaidGlobalProgressView::UpdateData() {
    const int baseKill = RaidUtils::GetBaseKill(curDifficulty),
              globalKill = RaidUtils::GetRaidData()->GetGlobalKill(curDifficulty);
    lb_globalKill->text = LocalizationText::Format("RAID_GLOBAL_KILL", baseKill + globalKill);
    const Milestones checkpoints = RaidUtils::GetAvailableCheckpointRewards(curDifficulty);
    ShowMilestones(checkpoints, baseKill);
    progressBar->SetValue(Share(checkpoints, milestoneValues, baseKill, globalKill));
    rewardButton.Beckon(CanClaim(checkpoints));
}

void RaidGlobalProgressView::ShowMilestones(const Milestones& checkpoints, int baseKill) {
    for (std::size_t i = 0; i < milestoneViews.size(); ++i) {
        // A milestone needs both a reward and a place on the bar; views without either are hidden.
        if (i >= checkpoints.size() || i >= milestoneValues.size()) {
            milestoneViews[i]->Hide();
            continue;
        }
        // Moves the place, and the view inside it moves along: 0.25 puts its left edge a quarter
        // of the way.
        milestones[i]->left.relative = milestoneValues[i];
        milestoneViews[i]->Show(checkpoints[i], baseKill);
    }
}

float RaidGlobalProgressView::Share(const Milestones& checkpoints, const std::vector<float>& places, int baseKill,
                                    int globalKill) {
    // Take thresholds 100 and 200 at places 0.25 and 0.5, a base of 50 and 150 kills. The first is
    // passed, leaving place 0.25 and kills 150. The second ends at 250, so the bar reaches 0.25 +
    // 0.25 * (200 - 150) / 100 = 0.375.
    float place = 0, kills = 0;
    for (std::size_t i = 0; i < std::min(checkpoints.size(), places.size()); ++i) {
        const float next = float(checkpoints[i].killThreshold + baseKill);
        // Reaching a threshold exactly puts the bar on that milestone's place. The max keeps the
        // division from meeting zero when two milestones have the same threshold.
        if (checkpoints[i].killThreshold >= globalKill)
            return place +
                   (places[i] - place) * ((float(baseKill + globalKill) - kills) / std::max(next - kills, 1.0f));
        place = places[i];
        kills = next;
    }
    // Past the last milestone, or with none at all, the bar is full.
    return 1;
}

bool RaidGlobalProgressView::CanClaim(const Milestones& checkpoints) const {
    auto data = RaidUtils::GetRaidData();
    // One milestone that is reached and not yet claimed is enough to make the button beckon.
    return std::ranges::any_of(checkpoints, [&](auto& checkpoint) {
        return RaidUtils::IsReached(checkpoint) && !data->IsGlobalRewardClaimed(curDifficulty, checkpoint.rewardId);
    });
}

}
