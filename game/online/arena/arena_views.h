#pragma once
#include "game/online/arena/arena_cache.h"
#include "game/online/season_screen.h"

// The pieces of the arena's screens.
namespace online {
using namespace engine;

// A tier's emblem with the division on it, or a champion's rank (GUIPrefabs/Arena/RankEmblem).
class ArenaRankEmblem : public Component {
    RECORD(ArenaRankEmblem, Component)
    FIELD(Ref<Sprite>, sp_division);
    FIELD(Ref<Label>, lb_divisionPoint);
    FIELD(std::vector<Ref<Sprite>>, stars);  // may be empty
    void Show(std::int64_t rawStars, int rank);
    void Show(const RankData& rank);

private:
    void ShowStars(ArenaTier tier, int lit);
};

// One player of a leaderboard, or a duel that was fought.
class ArenaLeaderboardRowView : public PlayerRowView {
    RECORD(ArenaLeaderboardRowView, PlayerRowView)
    FIELD(Ref<Label>, lb_league);
    FIELD(Ref<ArenaRankEmblem>, emblem);

    void Show(int index, const Ref<ArenaLeaderboardRowData>& row, bool isRecord);
    Callback<Ref<ArenaLeaderboardRowData>> OnClick;

protected:
    void OnCreate() override;

private:
    void ShowResult(bool isWon);

    Ref<ArenaLeaderboardRowData> rowData;
};

// A tap on a recorded duel can also play it again.
class ArenaLeaderboardContainer : public LeaderboardView {
    RECORD(ArenaLeaderboardContainer, LeaderboardView)
    void Show(ArenaPreparationTabType tab);

private:
    Ref<LeaderboardCache> Cache() const override;
    const char* WordsForNone(int tab) const override;
    void Click(Ref<ArenaLeaderboardRowData> row);
    static void ViewUser(const ArenaLeaderboardRowData& row);
};

// The hero in this season.
class ArenaPersonalInfoView : public PersonalInfoView {
    RECORD(ArenaPersonalInfoView, PersonalInfoView)
    FIELD(Ref<Label>, lb_participations);
    FIELD(Ref<Label>, lb_win);
    FIELD(Ref<Label>, lb_winningStreaks);
    FIELD(Ref<Label>, lb_tierDivision);
    FIELD(Ref<ArenaRankEmblem>, emblem);
    void Show();
};

class ArenaSeasonTimeLeftView : public SeasonTimeLeftView {
    RECORD(ArenaSeasonTimeLeftView, SeasonTimeLeftView)
    FIELD(Ref<GameObject>, btn_previousReward);  // for testers

protected:
    void OnCreate() override;
    Ref<ServerSeason> ShownSeason() const override;
    bool CanClaim() const override;
    void ClickReward() override;
};

void AskWhichRewards();  // to show and claim: those of promotions, or those of seasons

// The day's duels, on the way to the next reward for them.
class ArenaTodayParticipationView : public View {
    RECORD(ArenaTodayParticipationView, View)
    FIELD(Ref<Label>, lb_text);
    FIELD(Ref<Label>, lb_progress);
    FIELD(Ref<engine::ProgressBar>, ProgressBar);
    FIELD(Ref<GameObject>, btn_claim);
    void UpdateData();

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void Click();

    RewardButton rewardButton;
};

}
