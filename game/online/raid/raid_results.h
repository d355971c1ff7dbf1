#pragma once
#include "game/battle/board/battle_mode_logic.h"
#include "game/dungeon/results/run_results.h"
#include "game/online/backend/http_request.h"
#include "game/online/raid/raid_signals.h"

namespace dungeon {
class DungeonDataManager;
}

// How a raid battle ends. The server counts it first; then the player sees the result, whatever it has answered.
namespace online {

class RaidDropRewardLogic;

struct RaidWinRankInfo {
    int rank = 1;  // among the contributors
    int level = 0;
    std::string name;
    float damage = 0;
};

class RaidWinParameter : public dungeon::DungeonWinParameter {
public:
    RaidWinParameter(const dungeon::DungeonDataManager& run, const Ref<RaidRoom>& room,
                     std::vector<RaidWinRankInfo> rankInfos, player_data::ItemList rewards);

    Ref<RaidRoom> room;
    RaidDifficulty difficulty;
    std::vector<RaidWinRankInfo> rankInfos;
};

// ---- The run's signals
class ShowRaidWinSignal : public Signal<Ref<dungeon::DungeonWinParameter>, Ref<dungeon::DungeonWinCinematicData>> {};
class ShowRaidWinPopupSignal : public Signal<Ref<RaidWinParameter>> {};

class OnRaidBossWinLogic : public battle::IOnBattleWinLogic {
public:
    OnRaidBossWinLogic(Ref<RaidRoom> room, Ref<RaidTeamData> team);
    void OnExecute() override;

private:
    void Prepare();
    player_data::ItemList GenerateRewards() const;
    static std::vector<RaidWinRankInfo> GetRankInfos();
    void ValidateRewardForDisplay();
    void DisplayResult();

    Ref<RaidRoom> roomInfo;
    Ref<RaidTeamData> teamData;
    Ref<RaidDropRewardLogic> dropRewardLogic;
    Ref<RaidWinParameter> parameter;
};

class OnRaidBossLoseLogic : public battle::IOnBattleLoseLogic {
public:
    OnRaidBossLoseLogic(Ref<RaidRoom> room, Ref<RaidTeamData> team)
        : roomInfo(std::move(room)), teamData(std::move(team)) {}
    void OnExecute(battle::DungeonLoseReason reason) override;

private:
    Ref<RaidRoom> roomInfo;
    Ref<RaidTeamData> teamData;
};

void SendEnterRaid(const RaidRoom& room, const RaidTeamData& team);  // once the boss is known

// Keeps the result, tells the server and goes on: at its answer, or without it after a few seconds.
void ReportRaidBattle(const RaidRoom& room, bool isBossKilled, Callback<> then);

// Why the server can't be asked, or that the player's last result is kept until it can.
void ShowRaidTooltip(StatusCode status);

// Tells the server of a battle that it hasn't confirmed, if there is one. It must know before it is asked for the next
// party, for it remembers only one battle.
void TellLastRaid(Callback<> then, Callback<StatusCode> onNoAnswer);
void EndRaid(const RaidRoom& room);  // won, lost or given up; saves, so that it is never taken for one cut short

}
