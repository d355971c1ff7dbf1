// What a duel leaves behind, and how its end is shown. The server says what it was worth.
#include "engine/core/document.h"
#include "engine/core/guard.h"
#include "engine/render/clips.h"
#include "game/analytics/arena_events.h"
#include "game/app/coroutiner.h"
#include "game/app/signals.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/input/input_log.h"
#include "game/battle/models/fighter_model.h"
#include "game/doors/deeds.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/popups/popup_helpers.h"
#include "game/dungeon/results/win_effect.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/live/campaign/campaign_logic.h"
#include "game/live/seasons/anniversary.h"
#include "game/live/seasons/winter.h"
#include "game/online/arena/arena_cache.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/arena/duel_rules.h"
#include "game/online/duel/duel_interface.h"
#include "game/online/duel/duel_mode.h"
#include "game/online/duel/duel_report.h"
#include "game/online/duel/duel_signals.h"
#include "game/online/request_notices.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/after_fight.h"
#include "game/ui_services/common_popups.h"

namespace online {
namespace {

using app::LocalizationText;
using app::Service;
using app::SignalManager;
using app::VORNCoroutiner;
using battle::DungeonService;
using battle::RunSignal;
using player_data::CurrentHero;
using services::MetricName;

// A victory has a sound of its own that goes on until the next screen.
void EndMusic(bool won) {
    // The two ends differ: a win stops the music outright, a defeat leaves it to RestAfterFight.
    if (won) Service::Get<ui_services::SoundManager>()->stopMusic();
    else ui_services::RestAfterFight();
}

void PlayVictory() {
    auto hero = DungeonService::MainCharacter();
    // The hero may be missing or may have fallen together with his opponent; then no clips are
    // looked up and nothing is played.
    const bool stands = hero && hero->GetComponent<battle::HealthComponent>()->IsAlive();
    auto clips = stands ? ClipsOf(hero) : nullptr;
    if (clips && clips->Find("Victory")) clips->Play("Victory");
}

// ---- Both ends of a duel that counts

class DuelEndCmd : public Command {
protected:
    Inject<ArenaModeParameter> Parameter;
    virtual bool IsWin() const = 0;
    // Shows the result and counts it. What can't be counted must not cost the popup.
    virtual void Finish(const Ref<ArenaResultData>& result) = 0;

    void NoteEnd() {
        // A deep copy, so that nothing counted for the duel later changes the hero whom the replay
        // will show. Replay reads it, which is why both Execute methods call NoteEnd before
        // anything else.
        saveData = DeepCopy(CurrentHero());
        ArenaUtilities::GetDuelArenaData()->AddToPlayTime(dungeon::RunData()->GetTimePlayed());
        ArenaCache()->KeepLastResult(IsWin());  // whatever becomes of the game now
    }

    void SendRequest() {
        // The answer comes back to OnAnswer, after ReportDuel has already updated the cache.
        ReportDuel(Parameter->duelId, Parameter->OpponentId, IsWin() ? DuelResult::Win : DuelResult::Lose,
                   {this, &DuelEndCmd::OnAnswer});
    }

    void AddRecord(const Ref<ArenaResultData>& result) { KeepRecord(IsWin(), Replay(result)); }

    // Gathers what is needed to fight the duel again: the rules, the random seed, both heroes, the
    // runes and the recorded inputs. It must be called while the run still exists, because the
    // input log is read from the living run's main character.
    Ref<ArenaReplayData> Replay(const Ref<ArenaResultData>& result) const {
        auto handedOver = Service::Get<DuelArenaStaticData>();
        auto replay = Make<ArenaReplayData>();
        replay->rules = RulesOfDuels();
        replay->randomSeed = handedOver->battleRandomSeed;
        replay->mainCharacterData = saveData;
        replay->opponentData = handedOver->GetArenaOpponentInfo()->MainCharacterData;
        replay->inputs = DungeonService::MainCharacter()->GetComponent<battle::InputLogDataComponent>()->GetInputLog();
        replay->arenaResultData = result;
        // Null when no rune was given out in this duel; the opening of a replay checks for that.
        replay->SelectArenaRuneParameter = handedOver->selectArenaRuneParameter;
        return replay;
    }

    static void CountForAnniversary() {
        if (live::FirstAnniversaryEventUtilities::IsEnableQuestEvent())
            SignalManager::Get<live::UpdateFirstAnniversaryQuestProgressSignal>()->Dispatch(
                live::QuestType::FIGHT_ARENA, 1);
    }

    void Report() {
        const int season = ArenaUtilities::CurrentSeason();
        services::SendCoreLoopArena(IsWin() ? MetricName::CoreloopWinAMatch : MetricName::CoreloopLoseAMatch,
                                    services::CoreloopData(CurrentHero()), season);
        // The left side is the player's own hero and the right side the opponent, as the spawn
        // commands place them.
        services::SendCoreLoopMatchup(Parameter->leftData->groupId, Parameter->rightData->groupId, IsWin(), season);
    }

private:
    void OnAnswer(bool success, StatusCode status, const Ref<UpdateDuelResultData>& progress) {
        // Comes before the branches, because each of them goes on to show a popup, and the cover
        // from ReportDuel must not lie over it.
        EndWaitForServer();
        if (success) return Success(progress);
        if (IsUncounted(status)) {
            // Guarded, so that a replay which can't be kept doesn't stop the player from being
            // told about the duel.
            Guard(LogLevel::Error, [&] { KeepReplay(); });
            return TellThatDuelIsKept(IsWin());
        }
        auto leave = [] { SignalManager::Get<CheckShowArenaPopupSignal>()->Dispatch(); };
        // Only a real verdict of the server gets here. The button's callback asks for the arena
        // popup, so the player goes back there and not to the map.
        SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Dispatch(
            {WhyDuelIsRefused(status), LocalizationText::GetString("BTN_ARENA"), leave});
    }

    void KeepReplay() const {
        // The server has given no figures yet, so the battle time is the only thing filled in.
        auto result = Make<ArenaResultData>();
        result->battleTime = dungeon::RunData()->GetTimePlayed();
        ArenaCache()->KeepReplay(Replay(result));
    }

    void Success(const Ref<UpdateDuelResultData>& progress) {
        // Read before KeepDuel stores the new progress. If there was none, the new progress stands
        // in for it: unless the server sent its own starting count, both sides are then equal and
        // the change shown is 0.
        auto before = ArenaUtilities::GetDuelArenaData()->newSeasonProgress;
        auto result = Compare(IsWin(), before ? *before : *progress, *progress);
        result->battleTime = dungeon::RunData()->GetTimePlayed();
        // Has to precede Finish, whose quests and highest rank are worked out from the stored
        // progress.
        KeepDuel(progress);
        Finish(result);
        // KeepDuel has saved once already; this second save takes in what Finish has changed
        // since, such as the highest rank and its reward.
        player_data::SaveNow();  // with what it counted for
    }

    Ref<MainCharacterData> saveData;  // the hero as he fought
};

class OnWinArenaCmd : public DuelEndCmd {
    void Execute() override {
        NoteEnd();
        // The request waits for the slow motion: PlayArenaWinEffectCmd calls SendRequest when the
        // effect is over. Until then the win is held by what NoteEnd has kept.
        RunSignal<PlayArenaWinEffectSignal>()->Dispatch({this, &OnWinArenaCmd::SendRequest});
    }
    bool IsWin() const override { return true; }

    void Finish(const Ref<ArenaResultData>& result) override {
        // Each step has a guard of its own, so a failure in one is logged and the next ones still
        // run, above all the popup.
        Guard(LogLevel::Error, [&] { AddRecord(result); });
        Guard(LogLevel::Error, [&] { CountForAnniversary(); });
        Guard(LogLevel::Error, [&] { CountForQuests(*result); });
        Guard(LogLevel::Error, [&] { RunSignal<ShowDuelArenaWinPopupSignal>()->Dispatch(result); });
        EndMusic(true);
        Guard(LogLevel::Error, [&] { Report(); });
        PlayVictory();
        NoteHighestRank(result->rankAfter);
    }

    static void CountForQuests(const ArenaResultData& result) {
        // The stored progress is already the one after this duel. A ws of 1 is no streak yet, 2 is
        // one.
        const bool isStreak = ArenaUtilities::GetDuelArenaData()->newSeasonProgress->ws > 1;
        live::XmasEventUtilities::UpdateWarWinQuest(battle::BattleMode::Arena, isStreak,
                                                    config::ScenarioDifficulty::NORMAL);
        live::ArenaRankListener{Service::Get<live::CampaignLogic>()}.OnUpdateRank(
            result.TierAfter, result.DivisionAfter, result.rankAfter);
    }

    static void NoteHighestRank(int mmrRank) {
        auto arena = ArenaUtilities::GetDuelArenaData();
        // Two records are kept side by side: the rank data, whose rise is reported to analytics,
        // and the rank ID, which decides about the promotion and its reward.
        auto rank = RankData::ParseToRankData(*arena->newSeasonProgress, mmrRank);
        if (arena->TrySetHighestRankData(rank))
            services::SendCoreLoopArenaRankup(services::CoreloopData(CurrentHero()));
        const int id = rank->ConvertToRankID();
        // Only a higher ID goes on. With 7 as the highest so far, another 7 ends here, while 8 is
        // announced and makes the reward claimable.
        if (arena->highestRankID >= id) return;
        VORNCoroutiner::StartCoroutine(TellOfPromotion());
        arena->highestRankID = id;
        arena->canClaimedPromotionReward = true;
    }

    static Routine TellOfPromotion() {
        // Runs as a coroutine of its own, so Finish and the save after it don't wait for these two
        // seconds.
        co_yield Seconds{2};
        ui_services::ShowGoodNews(LocalizationText::GetString("ARENA_PROMOTION_NEW_RANK_POPUP"), 3);
    }
};

class OnLoseArenaCmd : public DuelEndCmd {
    void Execute() override {
        NoteEnd();
        // A defeat has no effect to wait for, so the request goes out at once.
        SendRequest();
    }
    bool IsWin() const override { return false; }
    void Finish(const Ref<ArenaResultData>& result) override {
        EndMusic(false);
        // Here the popup comes before the counting, unlike after a win; the guards keep the steps
        // independent all the same.
        Guard(LogLevel::Error, [&] { RunSignal<ShowArenaLosePopupSignal>()->Dispatch(result); });
        Guard(LogLevel::Error, [&] { CountForAnniversary(); });
        Guard(LogLevel::Error, [&] { AddRecord(result); });
        Guard(LogLevel::Error, [&] { Report(); });
    }
};

// ---- The last blow

void HideInterface() { ArenaInterfaceView::OfRun()->Get<Panel>()->alpha = 0; }

class PlayArenaWinEffectCmd : public Command {
    Inject<Callback<>> onFinish;
    // The callback is passed by value, so the coroutine holds its own copy and doesn't depend on
    // this command while it waits.
    void Execute() override { VORNCoroutiner::StartCoroutine(Effect(*onFinish)); }

    static Routine Effect(Callback<> finish) {
        HideInterface();
        // Input and AI stop before the slow motion, so that neither fighter acts during it.
        RunSignal<battle::DisableInputAndAISignal>()->Dispatch(true);
        co_yield dungeon::WinSlowMotion();
        finish();
    }
};

// ---- A replay shows what its duel has brought, whichever hero falls in it now, and changes nothing

Routine ShowWinLater(Ref<ArenaResultData> result) {
    // The result is a parameter by value, which keeps it alive over the wait.
    co_yield Seconds{0.5f};
    RunSignal<ShowDuelArenaWinPopupSignal>()->Dispatch(result);
}

class OnReplayEndCmd : public Command {
    Inject<ArenaModeParameter> Parameter;
    void Execute() override {
        // The result comes from the recorded duel and not from this run; no request is sent, and
        // nothing is saved or counted.
        const auto& result = Parameter->ArenaReplayData->arenaResultData;
        EndMusic(Parameter->wasWon);
        // A recorded defeat ends here. A recorded win goes on to hide the interface, and its popup
        // follows half a second later, while the hero already celebrates.
        if (!Parameter->wasWon) return RunSignal<ShowArenaLosePopupSignal>()->Dispatch(result);
        HideInterface();
        VORNCoroutiner::StartCoroutine(ShowWinLater(result));
        PlayVictory();
    }
};

const dungeon::Bindings bindings("duel results", [](Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<OnWinArenaSignal>().To<OnWinArenaCmd>();
    commands.Bind<OnLoseArenaSignal>().To<OnLoseArenaCmd>();
    commands.Bind<PlayArenaWinEffectSignal>().To<PlayArenaWinEffectCmd>();
    // Both replay signals lead to the same command, since wasWon and not the signal picks the
    // popup.
    commands.Bind<OnWinArenaInReplayModeSignal>().To<OnReplayEndCmd>();
    commands.Bind<OnLoseArenaInReplayModeSignal>().To<OnReplayEndCmd>();
});

}
}
