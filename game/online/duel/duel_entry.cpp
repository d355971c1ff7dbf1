// From the arena's start button into a duel: the price, an opponent, his hero.
#include "engine/core/log.h"
#include "engine/io/realtime_database.h"
#include "game/analytics/arena_events.h"
#include "game/analytics/marketing_events.h"
#include "game/analytics/metric.h"
#include "game/app/feature.h"
#include "game/app/of_hero.h"
#include "game/app/signals.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/online/arena/arena_cache.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/arena/season_check.h"
#include "game/online/backend/character_storage.h"
#include "game/online/duel/duel_mode.h"
#include "game/online/duel/duel_signals.h"
#include "game/online/request_notices.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/common_popups.h"

namespace online {
namespace {

using app::LocalizationText;
using app::Service;
using app::SignalManager;
using items::SkillPreset;
using player_data::CurrentHero;
using player_data::UserDataUtils;

constexpr int levelOfFirstOpponent = 10;

// Checks the price, then looks for an opponent through a chain of answers: Search, OnFound, Enter,
// AskRank, HandOver. Nothing is paid here; EnterDuelArenaCmd takes the price once an opponent is
// ready. The wait that Execute begins spans all steps and searches, so every way out has to end
// it: OnFound on a refusal, SearchAgain when it gives up, HandOver on success.
class CheckEnterDuelArenaCmd : public Command {
    void Execute() override {
        if (ArenaUtilities::StaminaRequire() > int(hero->stamina.CurrentKeyNow()))
            return ui_services::Refuse("NOT_ENOUGH_STAMINA");
        if (!ArenaUtilities::IsValidArenaKey()) return ui_services::Refuse("NOT_ENOUGH_ARENA_KEY");
        WaitForServer();
        Search();
    }

    void Search() {
        Make<FindOpponent>(endPoints, GetCharacterId(*hero).Obtain(), config::GetConfigManager()->Version())
            ->Find({this, &CheckEnterDuelArenaCmd::OnFound});
    }

    // A failed request isn't tried again; further searches are for opponents whose hero couldn't
    // be used. A season that hasn't been joined gets a popup whose button leads on to the arena,
    // other refusals a tooltip.
    void OnFound(bool success, StatusCode status, const std::string&, const Ref<FindOpponentResult>& found) {
        if (success) return Enter(found);
        EndWaitForServer();
        if (status != StatusCode::ERROR_NOT_JOIN_CURRENT_SEASON) return ShowRequestTooltip(status);
        NoteRefusal(status);
        auto join = [] { SignalManager::Get<CheckShowArenaPopupSignal>()->Dispatch(); };
        SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Dispatch(
            {GetArenaErrorMessage(status), LocalizationText::BTN_OK, join});
    }

    // What comes from others may hold anything: it can cost the duel, not the game.
    void Enter(const Ref<FindOpponentResult>& found) {
        auto onRead = [this, found](bool success, const std::string& message, const Ref<MainCharacterData>& opponent) {
            if (!success) return SearchAgain(WordsFor(message));
            // Hero data that reads well can still raise once it is worked with, so both calls
            // stand inside the try; the error then costs one search.
            try {
                ModifyOpponentByTut(*opponent);
                AskRank(found, opponent);
            } catch (const std::exception& error) {
                LogRoutineError("{} can't fight: {}", found->userId, error.what());
                SearchAgain(GetArenaErrorMessage(StatusCode::ERROR_MAIN_CHARACTER_DATA_NOT_EXISTED));
            }
        };
        Make<MainCharacterDataStorage>(RealtimeDatabase::At())->Read(found->userId, {this, onRead}, found->p);
    }

    void SearchAgain(const std::string& reason) {  // the next one is another
        // The first search counts too: were mostSearches 3, the third failure would bring the
        // counter to 0, end the wait and show the last reason.
        if (--searches > 0) return Search();
        EndWaitForServer();
        ui_services::ShowTooltip(reason);
    }

    // The lesson's duel can be won.
    static void ModifyOpponentByTut(MainCharacterData& opponent) {
        // The exchange reads the lesson's flag and clears it in one go, so one opponent is altered
        // and the next is met as he is.
        if (!std::exchange(app::OfPlay<ArenaLesson>()->isInTutorialArena, false)) return;
        // Experience comes first, since the skills equipped further down go by the level it gives.
        // The lists are emptied before they are filled, or the other player's own choice could
        // remain.
        opponent.SetExp(UserDataUtils::GetExpNeedToUpToLevel(opponent.groupId, opponent.subId, levelOfFirstOpponent));
        opponent.characterSkillData->ResetListSkillEquipped();
        items::SkillDataUtils::GetSkillEquippedData(opponent, SkillPreset::PVP)->ResetListSkillEquipped();
        items::SkillDataUtils::AutoGenerateActiveSkillEquippedWithCurrentLevel(opponent, SkillPreset::PVP);
        opponent.petEquippedData->UnEquipPet();
    }

    void AskRank(const Ref<FindOpponentResult>& found, const Ref<MainCharacterData>& opponent) {
        // Outside CHAMPION no rank is asked for: the duel is handed over at once with 0, which
        // ArenaModeParameter takes as none.
        if (StarRank::ParseFromRawStars(found->s).tier != ArenaTier::CHAMPION) return HandOver(found, opponent, 0);
        auto onRank = [this, found, opponent](bool success, StatusCode, const std::string&,
                                              const Ref<GetUserMmrRankResult>& result) {
            // A failed rank request doesn't stop the duel: a random rank between 1000 and 3000
            // stands in.
            HandOver(found, opponent, success ? result->rank : Random().Range(1000, 3000));
        };
        Make<GetUserMmrRank>(endPoints, found->userId)->Get({this, onRank});
    }

    // Starts the duel by signal and notes the opponent twice: in DuelArenaStaticData and, with the
    // duel's id, in the arena cache, where ForgetDuelCmd looks for the last opponent.
    void HandOver(const Ref<FindOpponentResult>& found, const Ref<MainCharacterData>& opponent, int rank) {
        EndWaitForServer();
        const auto stars = StarRank::ParseFromRawStars(found->s);
        SignalManager::Get<EnterDuelArenaSignal>()->Dispatch(
            {opponent, stars.tier, stars.division, rank, found->userId, found->duelId});

        auto info = Make<ArenaOpponentInfo>();
        info->opponentId = found->userId;
        info->MainCharacterData = opponent;
        info->UserSeasonProgress = Make<online::UserSeasonProgress>();
        CopyFields(*info->UserSeasonProgress, *found);
        info->rank = rank;
        Service::Get<DuelArenaStaticData>()->SetOpponent(info);
        ArenaCache()->SetOpponentInfo(info, found->duelId);
        services::SendCoreLoopArena(services::MetricName::CoreloopEnterAMatch, services::CoreloopData(hero),
                                    ArenaUtilities::CurrentSeason());
    }

    const Ref<HttpEndPoints> endPoints = ConstantConfigHttpEndPoints();
    // Taken once when the command is made, so the price check and every search concern the same
    // hero.
    const Ref<MainCharacterData> hero = CurrentHero();
    int searches = mostSearches;
};

// Pays and starts the duel. The price is taken here, after an opponent was found, so a search that
// fails costs nothing; the save is asked for after both changes, so that it holds them.
class EnterDuelArenaCmd : public Command {
    Inject<EnterDuelArenaParameter> Parameter;

    void Execute() override {
        auto hero = CurrentHero();
        hero->stamina.ConsumeKey(ArenaUtilities::StaminaRequire());
        ArenaUtilities::GetDuelArenaData()->OnEnterArena();
        player_data::SaveSoon();
        const EnterDuelArenaParameter& opponent = *Parameter;
        auto duel = Make<ArenaModeParameter>(hero, opponent.OpponentData, opponent.Tier, opponent.Division,
                                             opponent.rank, opponent.OpponentId);
        duel->duelId = opponent.duelId;
        player_data::DailyQuest::Report(player_data::DailyQuest::ENTER_ARENA, 1);
        SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<ArenaModeLogic>(duel));
        services::Metric::Try([&] { services::SendAncientsEnterPvP(hero); });
        services::Metric::Try([&] { ReportMilestone(hero); });
    }

    static void ReportMilestone(const Ref<MainCharacterData>& hero) {
        using namespace services;
        const int battles = hero->duelArenaData->totalBattle;
        if (MarketingMetricManager::IsReached(MarketingMetricType::PvP_Battle, battles))
            SendMarketingPvPBattle(BaseData(hero), battles);
    }
};

// A duel that the game couldn't go on with costs nothing, and isn't lost.
class ForgetDuelCmd : public Command {
    void Execute() override {
        const auto cache = ArenaCache();
        const auto duel = cache->GetLastOpponentInfo();
        const auto mode = Cast<ArenaModeLogic>(battle::RunningMode());
        // A replay took no price and a decided duel has had its outcome, so neither gets anything
        // back; with no duel running or none in the cache there is nothing to return.
        if (!mode || mode->IsReplay() || !duel || duel->isDecided) return;
        cache->RemoveLastOpponent();
        // Mirrors what EnterDuelArenaCmd took: StaminaRequire is asked in both places, so a change
        // to the price there has to be made here as well.
        CurrentHero()->stamina.AddKey(ArenaUtilities::StaminaRequire());
        ArenaUtilities::GetDuelArenaData()->AddKey(1);
        player_data::SaveNow();  // in a dungeon no save is due
    }
};

const app::Feature feature("duel", [](Context& context) {
    context.commandBinder->Bind<CheckEnterDuelArenaSignal>().To<CheckEnterDuelArenaCmd>();
    context.commandBinder->Bind<EnterDuelArenaSignal>().To<EnterDuelArenaCmd>();
    context.commandBinder->Bind<dungeon::RunAbandonedSignal>().To<ForgetDuelCmd>();
});

}
}
