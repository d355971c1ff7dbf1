#include "game/lobby/challenge/result_popup.h"
#include "game/analytics/challenge_events.h"
#include "game/app/feature.h"
#include "game/app/time_utils.h"
#include "game/doors/event_window.h"
#include "game/dungeon/popups/popup_helpers.h"
#include "game/dungeon/results/win_effect.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/lobby/challenge/challenge_signals.h"
#include "game/lobby/challenge/challenge_utils.h"
#include "game/player_data/current_hero.h"
#include "game/records/event_data.h"
#include "game/ui_services/show_popup.h"

namespace live {
using app::LocalizationText;

static const Registered<ChallengeWinButtonContainer, ChallengeWinPopup> registered;

// ---- The way on

void ChallengeWinButtonContainer::OnCreate() {
    OnClick(btnChallenge).Add([] { app::SignalManager::Get<ShowDailyChallengePopupSignal>()->Dispatch(); });
}

void ChallengeWinButtonContainer::SetActiveButton(bool active) {
    btnChallenge->SetActive(active);
    table->Reposition();
}

// ---- The popup

void ChallengeWinPopup::Show(const Ref<ChallengeEndParameters>& end) {
    SetActive(true);
    lb_title->text = LocalizationText::GetString(end->IsWin ? "DUNGEON_WIN_VICTORY" : "DAILY_CHALLENGE_LOSE_TITLE");
    wg_rays->SetActive(end->IsWin);
    lb_battleTime->text = app::TimeUtils::TimeToString(end->battleTime);
    lb_rounds->text = fmt::format("{} {}", LocalizationText::GetString("ROUND"), end->RoundOrder);
    auto field = DailyChallengeUtils::GetConfig()->FindDungeonById(end->dungeonId);
    lb_stageName->text = field ? LocalizationText::GetString("DIFFICULTY_" + field->difficulty) : "";
    DungeonWinRewardContainer->Show(*end, false);
    SetActiveButton(true);
}

// ---- From the end of the run to the popup

namespace {

class UpdateChallengeResultCmd : public Command {
    Inject<ChallengeEndParameters> endParameters;

    void Execute() override {
        const ChallengeEndParameters& end = **endParameters;
        const DailyChallengeRecord record{end.RoundOrder, end.EnemiesKilled, end.battleTime};
        auto data = player_data::CurrentHero()->GetDailyChallengeData();
        data->AddLocalResult(end.Difficulty, record);
        services::SendEventWarEndChallenge(services::BaseData(), end.Difficulty, end.IsWin,
                                           data->GetProgress(end.Difficulty).battleCount, record);
    }
};

class ShowChallengeWinCmd : public dungeon::ShowDungeonWinEffectCmd {
    void ShowWinPopup(const Ref<dungeon::DungeonWinParameter>& parameter) override {
        auto signal = battle::RunSignal<ShowChallengeWinPopupSignal>();
        signal->Dispatch(Cast<ChallengeEndParameters>(parameter));
    }
};

using ShowChallengeWinPopupCmd = ui_services::ShowPopupCmd<ChallengeWinPopup, "GUIPrefabs/Challenge/ChallengeWinPopup",
                                                           ui_services::PopupCamera::UI_2, ChallengeEndParameters>;

const app::Feature feature("daily challenge result", [](Context& context) {
    context.commandBinder->Bind<UpdateChallengeResultSignal>().To<UpdateChallengeResultCmd>();
});
const dungeon::Bindings bindings("daily challenge result", [](Context& context) {
    context.commandBinder->Bind<ShowChallengeWinSignal>().To<ShowChallengeWinCmd>();
    context.commandBinder->Bind<ShowChallengeWinPopupSignal>().To<ShowChallengeWinPopupCmd>();
});

}
}
