#pragma once
#include "game/config/dungeons/raid_config.h"
#include "game/online/season_screen.h"
#include "game/online/raid/season/raid_leaderboards.h"
#include "game/ui_services/tab_view.h"

// The pieces of the raid's screens. Each shows one difficulty.
namespace online {
using namespace engine;

// ---- Tabs

class RaidPreparationTabView : public ui_services::AbsTabView<RaidDifficulty> {
    RECORD(RaidPreparationTabView, TabView)
    std::string GetTabName(RaidDifficulty difficulty) override;
    void Hide() { gameObject->SetActive(false); }
};
using RaidTabs = std::vector<Ref<RaidPreparationTabView>>;
void InitTabs(const RaidTabs& tabs, const Callback<RaidDifficulty>& onSelect);  // hides those that aren't open yet
void SelectTab(const RaidTabs& tabs, RaidDifficulty difficulty);
std::string NameOf(RaidDifficulty difficulty);

// ---- Ranks

// A rank's emblem with its number (GUIPrefabs/Raid/RankEmblem).
class RaidRankEmblem : public Component {
    RECORD(RaidRankEmblem, Component)
    FIELD(Ref<Sprite>, sp_division);
    FIELD(Ref<Label>, lb_divisionPoint);
    void Show(int rank);
};

class RaidLeaderboardRowView : public PlayerRowView {
    RECORD(RaidLeaderboardRowView, PlayerRowView)
    FIELD(Ref<Label>, lb_kill);
    FIELD(Ref<RaidRankEmblem>, emblem);

    void Show(int index, const Ref<RaidLeaderboardRowData>& row);
    Callback<Ref<RaidLeaderboardRowData>> OnClick;

protected:
    void OnCreate() override;

private:
    Ref<RaidLeaderboardRowData> rowData;
};

class RaidLeaderboardContainer : public LeaderboardView {
    RECORD(RaidLeaderboardContainer, LeaderboardView)
    FIELD(Ref<Picture>, boss);  // who waits there; she steps back behind names
    void Show(RaidDifficulty difficulty);

private:
    Ref<LeaderboardCache> Cache() const override;
    const char* WordsForNone(int /*tab*/) const override { return "RAID_LIST_EMPTY"; }
    void Click(Ref<RaidLeaderboardRowData> row);
};

// ---- The hero in this season

class RaidPersonalInfoView : public PersonalInfoView {
    RECORD(RaidPersonalInfoView, PersonalInfoView)
    FIELD(Ref<RaidRankEmblem>, emblem);
    FIELD(Ref<Label>, lb_difficulty);
    FIELD(Ref<Label>, lb_battleCount);
    FIELD(Ref<Label>, lb_bossKill);
    FIELD(Ref<Label>, lb_playedTime);
    FIELD(Ref<Label>, lb_powerRecommend);
    FIELD(Ref<Label>, lb_potions);
    FIELD(Ref<Label>, lb_entryCount);
    FIELD(Ref<Label>, lb_rewardBonus);
    FIELD(Ref<GameObject>, entryContainer);
    FIELD(Ref<Table>, table);

    void Show(RaidDifficulty difficulty);
    void Refresh() { Show(curDifficulty); }
    void UpdateRewardBonus();

private:
    void ShowEntries();
    RaidDifficulty curDifficulty = RaidDifficulty::Normal;
};

// ---- The season

// Its button claims what past seasons owe, one difficulty after the other, else it lists this season's rewards.
class RaidSeasonTimeLeftView : public SeasonTimeLeftView {
    RECORD(RaidSeasonTimeLeftView, SeasonTimeLeftView)
    void Show(RaidDifficulty difficulty);

protected:
    Ref<ServerSeason> ShownSeason() const override;
    bool CanClaim() const override;
    void ClickReward() override;

private:
    RaidDifficulty curDifficulty = RaidDifficulty::Normal;
};

// ---- The bosses that all players have felled, on the way from milestone to milestone

class RaidGlobalMilestoneView : public Component {
    RECORD(RaidGlobalMilestoneView, Component)
    FIELD(Ref<Label>, lbThreshold);
    void Show(const config::RaidBossConfig::GlobalReward& milestone, int baseKill);
    void Hide();
};

class RaidGlobalProgressView : public View {
    RECORD(RaidGlobalProgressView, View)
    FIELD(Ref<Label>, lb_globalKill);
    FIELD(Ref<ProgressBar>, progressBar);
    FIELD(Ref<GameObject>, btn_reward);
    FIELD(std::vector<Ref<Widget>>, milestones);
    FIELD(std::vector<float>, milestoneValues);  // their places along the bar, from 0 to 1

    void Show(RaidDifficulty difficulty);
    void UpdateData();

    // How far the bar reaches: evenly from each milestone's place to the next, whatever lies between them.
    using Milestones = std::vector<config::RaidBossConfig::GlobalReward>;
    static float Share(const Milestones& checkpoints, const std::vector<float>& places, int baseKill, int globalKill);

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void RequestProgress();
    void ShowMilestones(const Milestones& checkpoints, int baseKill);
    bool CanClaim(const Milestones& checkpoints) const;

    std::vector<Ref<RaidGlobalMilestoneView>> milestoneViews;
    RewardButton rewardButton;
    RaidDifficulty curDifficulty = RaidDifficulty::Normal;
    float defaultRefreshTime = 0, refreshCooldown = 0;
};

// Between two seasons nothing can be claimed: it says so, and the player leaves.
bool IsSeasonOpenOrTells();

}
