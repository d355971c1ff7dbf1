// From the raid's screen into a battle.
#include "engine/core/log.h"
#include "game/analytics/ancient_events.h"
#include "game/analytics/metric.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/doors/deeds.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/online/arena/arena_state.h"
#include "game/online/raid/raid_entries.h"
#include "game/online/raid/raid_functions.h"
#include "game/online/raid/raid_heroes.h"
#include "game/online/raid/raid_mode.h"
#include "game/online/raid/raid_results.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/request_notices.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/common_popups.h"

namespace online {
namespace {

using app::LocalizationText;
using app::SignalManager;
using player_data::CurrentHero;

// Asked before the search and again at the start, because an offline start comes without a search.
bool HasKeyOrTells() {
    if (ArenaUtilities::IsValidArenaKey()) return true;
    ui_services::Refuse("NOT_ENOUGH_ARENA_KEY");
    return false;
}

// ---- The search for a companion

class FindRaidPartyCmd : public Command {
    Inject<FindPartyParameter> Parameter;

    // The wait begun here lasts through all the callbacks below. Each way that ends the search has
    // to call EndWaitForServer, or the player would be left waiting.
    void Execute() override {
        if (!HasKeyOrTells()) return;
        WaitForServer();
        auto season = SeasonOfRaid();
        if (season->IsUnderProcess() || season->IsOutdatedSeason()) {
            EndWaitForServer();
            return RaidUtils::KickOut(StatusCode::ERROR_SEASON_UNDER_TRANSITION);
        }
        // The search begins only when TellLastRaid calls Search back; its other callback ends the
        // wait and shows the status.
        TellLastRaid({this, &FindRaidPartyCmd::Search}, [](StatusCode status) {
            EndWaitForServer();
            ShowRequestTooltip(status);
        });
    }

    // Also runs again after a companion failed to load, so the hero's power is worked out afresh
    // for each request.
    void Search() {
        const auto difficulty = RaidTypeExtends::ConvertToRaidDifficulty(Parameter->room->GetDifficulty());
        auto hero = CurrentHero();
        Make<raid::FindParty>(RaidUtils::GetHttpEndPoints(), difficulty, hero->groupId, RaidUtils::GetPower(*hero),
                              RaidUtils::GetUserId(*hero), Parameter->isSingleMode,
                              config::GetConfigManager()->Version())
            ->Find({this, &FindRaidPartyCmd::OnFound});
    }

    void OnFound(bool success, StatusCode status, const std::string&, const Ref<raid::FindPartyResult>& party) {
        if (!success) {
            EndWaitForServer();
            // The hero isn't in the season that runs now, so the progress held here no longer
            // counts as loaded.
            if (status == StatusCode::ERROR_NOT_JOIN_CURRENT_SEASON)
                RaidUtils::GetRaidData()->hasLoadSeasonProgress = false;
            return ShowRequestTooltip(status);
        }
        // Even a lone hero asks the server first; only the party in its answer is ignored.
        if (Parameter->isSingleMode) return StartAlone();
        // A successful answer can still name nobody, which shows in a userId that is no
        // character's.
        if (!IsCharacterId(party->userId)) return TellNobodyFound();
        Make<RaidMainCharacterDataStorage>(RealtimeDatabase::At())
            ->Read(party->userId, {this, &FindRaidPartyCmd::OnLoaded}, party->power);
    }

    void OnLoaded(bool success, const std::string& message, const Ref<MainCharacterData>& companion) {
        Log("Load companion: {} {} {}", success, message, success ? companion->displayName : "");
        // Counts only companions that failed to load, not failed requests. If mostSearches were 3,
        // the first two failures would search again and the third would give up.
        if (!success && --searches > 0) return Search();  // the next one is another
        if (!success) {
            ui_services::ShowTooltip(WordsFor(message));
            return TellNobodyFound();
        }
        EndWaitForServer();
        SignalManager::Get<ShowRaidFindPartyPopupSignal>()->Dispatch({companion, Parameter->room});
        // Kept for the start, where CheckEnterRaidOnlineCmd builds the team from the cached
        // companions.
        RaidState()->CacheCompanions({Make<RaidUserInfo>(companion)});
    }

    void TellNobodyFound() {
        EndWaitForServer();
        // Holds the parameter itself, since the button may be pressed long after this method has
        // returned.
        auto searchAgain = [parameter = Parameter.Get()] {
            SignalManager::Get<FindRaidPartySignal>()->Dispatch(parameter);
        };
        SignalManager::Get<ui_services::ShowConfirmPopupSignal>()->Dispatch(
            {.content = LocalizationText::GetString("RAID_COMPANION_NOT_FOUND"),
             .btnLeftText = LocalizationText::GetString("RAID_FIND_PARTY_BTN_FIND_AGAIN"),
             .btnRightText = LocalizationText::GetString("RAID_FIND_PARTY_BTN_START"),
             .BtnLeftAction = searchAgain,
             .BtnRightAction = {this, &FindRaidPartyCmd::StartAlone},
             .enableClose = true});
    }

    void StartAlone() {
        EndWaitForServer();
        // Must come before the dispatch: the online start takes whoever is cached, and a companion
        // of an earlier search would join.
        RaidState()->ResetCompanions();
        SignalManager::Get<CheckEnterRaidOnlineSignal>()->Dispatch(Parameter->room);
    }

    int searches = mostSearches;
};

// ---- The start

class AbsCheckEnterRaidCmd : public Command {
protected:
    // The only difference between the two starts; the key check and the dispatch are the same for
    // both.
    virtual Ref<RaidTeamData> GetTeamData() const = 0;

private:
    void Execute() override {
        if (!HasKeyOrTells()) return;
        RaidState()->SetStartBattleInfo(true);
        SignalManager::Get<EnterRaidBossSignal>()->Dispatch(Room.Get(), GetTeamData());
    }
    Inject<RaidRoom> Room;
};

class CheckEnterRaidOnlineCmd : public AbsCheckEnterRaidCmd {
    Ref<RaidTeamData> GetTeamData() const override {
        return Make<RaidTeamData>(CurrentHero(), RaidState()->GetCompanions());
    }
};
class CheckEnterRaidOfflineCmd : public AbsCheckEnterRaidCmd {
    // Leaves the cached companions out of the team without clearing them.
    Ref<RaidTeamData> GetTeamData() const override { return Make<RaidTeamData>(CurrentHero()); }
};

class EnterRaidBossCmd : public Command {
    Inject<RaidRoom> Room;
    Inject<RaidTeamData> TeamData;
    Inject<dungeon::LoadDungeonSignal> loadDungeon;

    // Pays stamina and entries first, then prepares the mode, asks for a save and loads the
    // dungeon. The key was checked by the command that dispatched this one.
    void Execute() override {
        auto hero = CurrentHero();
        hero->stamina.CurrentKeyNow();  // which refills it until now
        hero->stamina.ConsumeKey(Room->staminaRequire);
        // Also marks the hero as in battle, so it belongs before the save below.
        OnEnterRaid(*hero->raidData, RaidTypeExtends::ConvertToRaidDifficulty(Room->GetDifficulty()));
        hero->duelArenaData->OnEnterRaid();

        auto mode = Make<RaidBossModeLogic>(Room.Get(), TeamData.Get());
        // Set before the dungeon loads, since the server is told only once the boss has its data.
        // The lambda holds room and team itself, because this method will have ended by then.
        mode->SetOnBossHasDataCallback([room = Room.Get(), team = TeamData.Get()] { SendEnterRaid(*room, *team); });
        player_data::SaveSoon();
        player_data::DailyQuest::Report(player_data::DailyQuest::ENTER_RAID, 1);
        loadDungeon->Dispatch(mode);
        services::Metric::Try([&] { services::SendAncientsEnterRaid(TeamData->MainCharacterData); });
    }
};

void BindRaidEntry(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<FindRaidPartySignal>().To<FindRaidPartyCmd>();
    commands.Bind<CheckEnterRaidOnlineSignal>().To<CheckEnterRaidOnlineCmd>();
    commands.Bind<CheckEnterRaidOfflineSignal>().To<CheckEnterRaidOfflineCmd>();
    commands.Bind<EnterRaidBossSignal>().To<EnterRaidBossCmd>();
    // The new level isn't used: CheckUnlockRaid looks for itself, so a level and a won adventure
    // can share the same check.
    context.injectionBinder->Get<player_data::LevelReachedSignal>()->Add([](int) { RaidUtils::CheckUnlockRaid(); });
    context.injectionBinder->Get<live::OnAdventureWonSignal>()->Add([](int) { RaidUtils::CheckUnlockRaid(); });
}
const app::Feature feature("raid entry", BindRaidEntry);

}
}
