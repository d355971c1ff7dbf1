// Greets a season that the hero has just joined.
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/doors/arrival.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/arena/arena_views.h"
#include "game/online/season_pages.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/show_popup.h"

namespace online {
namespace {

using namespace ui_services;
using tutorial::TutorialKey;

// Greets a hero with his rank in the season just joined and, if he has one, his rank in the season
// before. The ranks arrive in a ShowStartNewSeasonParameter, Show keeps them, and the base class
// then asks the overrides here for what belongs on the season it is showing. The mediator moves
// the popup on with Next once the claim of the old season's reward has been answered.
class StartNewSeasonPopup : public SeasonPagesPopup {
    RECORD(StartNewSeasonPopup, SeasonPagesPopup)
    FIELD(Ref<Label>, lb_end);  // the tier's name
    FIELD(Ref<ArenaRankEmblem>, emblem);

    void Show(const ShowStartNewSeasonParameter& shown) {
        parameter = shown;
        // PreviousRank is null for a hero without an earlier season, and 0 is then passed as the
        // season. The parameter is stored first because ShowRank reads it.
        Begin(parameter.PreviousRank ? parameter.PreviousRank->season : 0);
    }

protected:
    void onEnable() override {
        SeasonPagesPopup::onEnable();
        TellTutorial(TutorialKey::SHOW_ARENA_JOIN_SEASON_POPUP);
    }
    void OnDisable() override {
        SeasonPagesPopup::OnDisable();
        TellTutorial(TutorialKey::HIDE_JOIN_SEASON_POPUP);
    }

private:
    int CurrentSeason() const override { return ArenaUtilities::CurrentSeason(); }
    std::string SeasonName(int season) const override { return ArenaUtilities::GetCurrentSeasonName(season); }
    void ShowSeason(int season) override {
        ArenaUtilities::GetSeasonIcon(sp_season, season);
        ArenaUtilities::GetSeasonBg(sp_seasonBg, season);
    }
    void ShowRank(Which season) override {
        // The chosen rank is dereferenced unchecked, so Which::Previous may be asked for just when
        // Show received a PreviousRank.
        const RankData& rank = *(season == Which::Current ? parameter.CurrentRank : parameter.PreviousRank);
        lb_end->text = ArenaUtilities::GetTierName(rank.ArenaTier);
        ArenaUtilities::UpdateTierTextColor(lb_end, rank.ArenaTier, false);
        emblem->Show(rank);
    }

    ShowStartNewSeasonParameter parameter;
};

class StartNewSeasonPopupMediator : public MediatorOf<StartNewSeasonPopup> {
    RECORD(StartNewSeasonPopupMediator, Mediator)
    void OnRegister() override {
        // A refused claim moves the popup on just as a paid one does, so a failure doesn't hold
        // the hero on that page.
        Listen<OnClaimEndSeasonRewardSuccessSignal, OnClaimEndSeasonRewardFailedSignal>(
            this, &StartNewSeasonPopupMediator::GoOn);
    }
    void GoOn() {
        // The same claim can be sent from the arena's reward choice while this popup is hidden,
        // and its answer must not turn a page here.
        if (view->gameObject->Active()) view->Next();
    }
};

using ShowStartNewSeasonPopupCmd = ShowPopupCmd<StartNewSeasonPopup, "GUIPrefabs/Arena/StartNewSeasonPopup",
                                                PopupCamera::UI_2, ShowStartNewSeasonParameter>;

const Registered<StartNewSeasonPopup> registered;
const app::Feature feature("arena new season", [](Context& context) {
    context.commandBinder->Bind<ShowStartNewSeasonPopupSignal>().To<ShowStartNewSeasonPopupCmd>();
    context.mediationBinder->Bind<StartNewSeasonPopup>().To<StartNewSeasonPopupMediator>();
});

}
}
