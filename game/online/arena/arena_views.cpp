/*
 * Fills the arena's leaderboards, the hero's card, the season's time left and the day's duels from
 * data the game already holds. What a tap asks for mostly leaves as a signal, so claims, lookups
 * of players and the start of a replay are carried out elsewhere. A list goes from the cache to
 * the container, which hands each row view its data and its click handler; a tap comes back from
 * the row to the container, which shows the player or offers the replay. The overrides tell the
 * base classes which season, claim and words apply here.
 */
#include "game/online/arena/arena_views.h"
#include "game/app/signals.h"
#include "game/config/dungeons/arena_config.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/arena/duel_rules.h"
#include "game/online/duel/duel_mode.h"
#include "game/online/backend/character_storage.h"
#include "game/online/request_notices.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/badge.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/utils.h"

namespace online {

using namespace ui_services;
using app::SignalManager;
using player_data::CurrentHero;
using player_data::UserDataUtils;

namespace {

// Whether a reward waits.
class ArenaPromotionRewardNotification : public Component {
    RECORD(ArenaPromotionRewardNotification, Component)
    FIELD(bool, isPromotionReward) = false;
    FIELD(Ref<GameObject>, sprite_Go);

protected:
    void OnEnable() override {
        // This is looked up only when the component is enabled, so a reward claimed while it shows
        // changes the sprite at the next enabling.
        sprite_Go->SetActive(isPromotionReward ? ArenaUtilities::GetDuelArenaData()->canClaimedPromotionReward
                                               : ArenaUtilities::HasSeasonalReward());
    }
};

const Registered<ArenaRankEmblem, ArenaLeaderboardRowView, ArenaLeaderboardContainer, ArenaPersonalInfoView,
                 ArenaSeasonTimeLeftView, ArenaTodayParticipationView, ArenaPromotionRewardNotification>
    registered;

}

// ---- Ranks

void ArenaRankEmblem::Show(std::int64_t rawStars, int rank) {
    // Raw stars hold tier, division and star in one number, so they are split before each part of
    // the emblem is set.
    const StarRank place = StarRank::ParseFromRawStars(rawStars);
    ArenaUtilities::GetArenaTierIcon(place.tier, sp_division);
    ArenaUtilities::UpdateDivision(lb_divisionPoint, place.tier, place.division, rank);
    ShowStars(place.tier, place.star);
}

// This form is for a rank as such, not for a player's progress, so no star is lit.
void ArenaRankEmblem::Show(const RankData& rank) {
    ArenaUtilities::GetArenaTierIcon(rank.ArenaTier, sp_division);
    ArenaUtilities::UpdateDivision(lb_divisionPoint, rank.ArenaTier, rank.Division, rank.rank);
    ShowStars(rank.ArenaTier, 0);
}

// Lights the first `lit` stars by counting down: with 2 of five, the values met are 2, 1, 0, -1
// and -2, so two turn gold and three stay dim. Champions have no stars, so theirs are hidden.
void ArenaRankEmblem::ShowStars(ArenaTier tier, int lit) {
    for (auto& star : stars) {
        star->gameObject->SetActive(tier != ArenaTier::CHAMPION);
        star->color = lit-- > 0 ? Color::Hex(0xffd76a) : Color::Hex(0, 0.4f);
    }
}

// ---- Leaderboards

void ArenaLeaderboardRowView::OnCreate() {
    engine::OnClick(gameObject).Add([this] { OnClick(rowData); });
}

void ArenaLeaderboardRowView::Show(int index, const Ref<ArenaLeaderboardRowData>& row, bool isRecord) {
    rowData = row;
    ShowPlayer(index, row->displayName, row->level, row->power, row->characterId, row->countryCode);
    emblem->Show(row->stars, row->rank);
    ArenaUtilities::GetTierName(StarRank::ParseFromRawStars(row->stars).tier, lb_league);
    // Size and outline are set after GetTierName, so that they win over any style it gives the
    // label.
    lb_league->fontSize = 22;
    lb_league->outline = 0;
    // In a record the result is written over the league's name, so this has to come after
    // GetTierName. The hero's own row is marked only in the other lists.
    if (isRecord) ShowResult(row->isWin);
    else if (row->userId == ArenaLeaderBoardCacheData::UserId()) MarkAsOwn();
}

// The opponent's league is left to his emblem.
void ArenaLeaderboardRowView::ShowResult(bool isWon) {
    sp_bg->color = isWon ? Gold() : Dark();
    lb_league->text = LocalizationText::GetString(isWon ? "DUEL_RECORD_WON" : "DUEL_RECORD_LOST");
    lb_league->color = Color::Hex(isWon ? 0xffd76a : 0xff8a8a);
}

Ref<LeaderboardCache> ArenaLeaderboardContainer::Cache() const { return ArenaCache(); }

const char* ArenaLeaderboardContainer::WordsForNone(int tab) const {
    switch (ArenaPreparationTabType(tab)) {
        case ArenaPreparationTabType::PREVIOUS: return "ARENA_PREVIOUS_EMPTY";
        case ArenaPreparationTabType::RECORD: return "ARENA_RECORD_EMPTY";
        default: return "ARENA_LIST_EMPTY";
    }
}

// The server's copy of the hero may be an hour old; the card beside the list is not.
static void Renew(ArenaLeaderboardRowData& own) {
    // Only level, power and stars are renewed. The row keeps the rank and the place in the list
    // that the server gave it.
    auto hero = CurrentHero();
    own.level = UserDataUtils::GetCharacterLevel(*hero);
    own.power = UserDataUtils::GetCharacterTotalPower(*hero);
    own.stars = int(hero->duelArenaData->newSeasonProgress->s);
}

void ArenaLeaderboardContainer::Show(ArenaPreparationTabType tab) {
    auto cache = ArenaCache();
    const bool isRecord = tab == ArenaPreparationTabType::RECORD;
    const bool isCurrent = tab != ArenaPreparationTabType::PREVIOUS;
    const std::string hero = ArenaLeaderBoardCacheData::UserId();
    auto fill = [=, this](ArenaLeaderboardRowView& view, int index) {
        // The list is read anew at each call instead of being captured, so a row shows what the
        // cache holds at that moment.
        const ArenaRows rows = cache->GetRowDatas(tab);
        view.OnClick = {this, &ArenaLeaderboardContainer::Click};
        // The list may have become shorter since its rows were counted below; such a view then
        // keeps its former content.
        if (index >= int(rows.size())) return;
        const auto& row = rows[std::size_t(index)];
        // The previous season's rows are left alone, as their stars belong to a season that is
        // over. The row is shared through its Ref, so the change is made in the list's own object.
        if (isCurrent && row->userId == hero) Renew(*row);
        view.Show(index, row, isRecord);
    };
    const ArenaRows rows = cache->GetRowDatas(tab);
    // Whether the list is there is asked first, so one that has arrived is shown even while
    // another part of the download is still awaited.
    const Download download = !cache->IsMissing(tab) ? Download::Done
                              : cache->IsAwaited()   ? Download::Awaited
                                                     : Download::Missing;
    ShowRows<ArenaLeaderboardRowView>(int(tab), rows.size(), PlaceOf(hero, rows), download, fill);
}

static void PlayReplay(const ArenaLeaderboardRowData& row) {
    // Without an id there is no opponent to name to the duel, so the player gets a notice and
    // nothing is loaded.
    if (row.userId.empty()) return ShowRequestTooltip(StatusCode::ERROR_MAIN_CHARACTER_DATA_NOT_EXISTED);
    const auto& replay = row.ArenaReplayData;
    // The braces copy the Refs and not the heroes, so a change made through them reaches the
    // replay's own data, from which the duel is built next.
    for (auto& hero : {replay->mainCharacterData, replay->opponentData}) BringUpToDate(hero);
    const StarRank stars = StarRank::ParseFromRawStars(row.stars);
    auto duel = Make<ArenaModeParameter>(replay->mainCharacterData, replay->opponentData, stars.tier, stars.division,
                                         row.rank, row.userId);
    // The recorded result goes along with the replay.
    SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<ArenaModeLogic>(duel->Replay(replay, row.isWin)));
}

void ArenaLeaderboardContainer::Click(Ref<ArenaLeaderboardRowData> row) {
    // Rows of the two season lists and the league carry no replay and lead straight to the player.
    if (!row->ArenaReplayData) return ViewUser(*row);
    // The rules must match to the letter, and they include the config's version, so a new config
    // outdates a replay just as new fight rules do. A record that doesn't know its rules never
    // matches. The right button then only closes the popup, while the left one still shows the
    // player.
    const bool isTrue = row->ArenaReplayData->rules == RulesOfDuels();
    SignalManager::Get<ShowConfirmPopupSignal>()->Dispatch(
        {.content = LocalizationText::GetString(isTrue ? "VIEW_REPLAY_NOTI" : "REPLAY_OUTDATED"),
         .btnLeftText = LocalizationText::GetString("VIEW_USER_INFO"),
         .btnRightText = isTrue ? LocalizationText::GetString("VIEW_REPLAY") : LocalizationText::BTN_CLOSE,
         .BtnLeftAction = [row] { ViewUser(*row); },
         .BtnRightAction = isTrue ? Callback<>([row] { PlayReplay(*row); }) : Callback<>(),
         .enableClose = true});
}

void ArenaLeaderboardContainer::ViewUser(const ArenaLeaderboardRowData& row) {
    if (row.userId.empty()) return ShowRequestTooltip(StatusCode::ERROR_MAIN_CHARACTER_DATA_NOT_EXISTED);
    SignalManager::Get<ViewArenaUserInfoSignal>()->Dispatch(row.userId);
}

// ---- The hero

void ArenaPersonalInfoView::Show() {
    auto hero = CurrentHero();
    const auto& arena = *hero->duelArenaData;
    const auto& progress = *arena.newSeasonProgress;
    ShowHero(*hero);
    // Duels are not counted separately: 7 won and 3 lost make 10.
    lb_participations->text = LocalizationText::Format("ARENA_SEASON_PARTICIPATION_FORMAT", progress.w + progress.l);
    lb_win->text = LocalizationText::Format("ARENA_SEASON_WIN_FORMAT", progress.w);
    lb_winningStreaks->text = LocalizationText::Format("ARENA_CURRENT_WINNING_STREAK_FORMAT", progress.ws);

    const StarRank place = StarRank::ParseFromRawStars(progress.s);
    emblem->Show(progress.s, arena.mmrRank);
    ArenaUtilities::GetTierName(place.tier, lb_tierDivision);
    lb_tierDivision->fontSize = 25;
    // A champion has a rank in place of a division, so his tier's name stands alone.
    if (place.tier != ArenaTier::CHAMPION)
        lb_tierDivision->text = fmt::format("{} {}", lb_tierDivision->text, int(place.division));
}

// ---- The season

void ArenaSeasonTimeLeftView::OnCreate() {
    SeasonTimeLeftView::OnCreate();
    engine::OnClick(btn_previousReward).Add([] {
        // The season is worked out at the tap, so the button follows a season that changes while
        // the screen is open.
        SignalManager::Get<ShowArenaRewardListPopupSignal>()->Dispatch(ArenaUtilities::CurrentSeason() - 1);
    });
    btn_previousReward->SetActive(Utils::IsTester());
}

void ArenaSeasonTimeLeftView::ClickReward() { AskWhichRewards(); }

// Either kind of reward is enough, as AskWhichRewards lets the player choose between them.
bool ArenaSeasonTimeLeftView::CanClaim() const { return ArenaUtilities::HasReward(); }

Ref<ServerSeason> ArenaSeasonTimeLeftView::ShownSeason() const { return SeasonOfArena(); }

// ---- The day

void ArenaTodayParticipationView::OnCreate() {
    engine::OnClick(btn_claim).Add(this, &ArenaTodayParticipationView::Click);
    // UpdateData uses this button, so it has to be made before the view is first enabled.
    rewardButton = RewardButton(btn_claim);
}
void ArenaTodayParticipationView::OnEnable() {
    View::OnEnable();
    UpdateData();
}

void ArenaTodayParticipationView::UpdateData() {
    const int duels = ArenaUtilities::GetDuelArenaData()->todayData.participate;
    const int wanted = ArenaUtilities::DuelsForDailyReward();
    const bool canClaim = ArenaUtilities::HasDailyReward();
    // If 3 duels of an earlier day are still unclaimed and today has seen 1, wanted is 3 and the
    // bar shows a full 3/3, while the text below still says 1.
    const int counted = canClaim ? std::max(duels, wanted) : duels;  // also those of an earlier day
    // An empty material takes the grey off again once there is something to claim.
    const auto material = canClaim ? Ref<Material>() : Assets::Load<Material>("Materials/UI/GrayScale");
    for (auto& sprite : btn_claim->AllBelow<Sprite>(true)) sprite->material = material;
    rewardButton.Beckon(canClaim);
    lb_progress->text = fmt::format("{}/{}", counted, wanted);
    ProgressBar->SetValue(float(counted) / float(wanted));
    lb_text->text = LocalizationText::Format("ARENA_TODAY_DUEAL_PARTICIPATION", duels);
}

void ArenaTodayParticipationView::Click() {
    // With nothing to claim, a tap shows the list of daily rewards instead. Otherwise the number
    // sent is the one UpdateData showed as wanted, an earlier day's before today's.
    if (!ArenaUtilities::HasDailyReward()) return SignalManager::Get<ShowArenaDailyRewardPopupSignal>()->Dispatch();
    SignalManager::Get<ClaimDuelArenaParticipateRewardSignal>()->Dispatch(ArenaUtilities::DuelsForDailyReward());
}

}
