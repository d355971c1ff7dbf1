// Greets a season that the hero has just joined.
#include "game/app/feature.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/raid/screens/raid_views.h"
#include "game/online/season_pages.h"
#include "game/ui_services/show_popup.h"

namespace online {
namespace {

using namespace ui_services;

// The base class runs the pages and calls the private overrides below for whatever is particular
// to the raid: the season's number, name and pictures, and the rank of each page.
class RaidStartNewSeasonPopup : public SeasonPagesPopup {
    RECORD(RaidStartNewSeasonPopup, SeasonPagesPopup)
    FIELD(Ref<Label>, lb_end);  // the difficulty of the best rank
    FIELD(Ref<RaidRankEmblem>, emblem);

    void Show(const ShowRaidStartNewSeasonParameter& shown) {
        // Stored before Begin, because ShowRank reads the ranks from here once the base class asks
        // for a page.
        parameter = shown;
        // Seasons count from 1, so 0 stands for a hero without a previous rank.
        Begin(parameter.previousRank ? parameter.previousRank->GetHighestRank().season : 0);
    }

private:
    int CurrentSeason() const override { return RaidUtils::CurrentSeason(); }
    std::string SeasonName(int season) const override { return RaidUtils::GetCurrentSeasonName(season); }
    void ShowSeason(int season) override {
        RaidUtils::GetSeasonIcon(sp_season, season);
        RaidUtils::GetSeasonBg(sp_seasonBg, season);
    }
    void ShowRank(Which season) override {
        auto& ranks = season == Which::Previous ? parameter.previousRank : parameter.currentRank;
        // A missing rank is replaced by a default record, so the label and the emblem are still
        // set and don't keep what another page showed.
        const RaidLeagueRankData best = ranks ? ranks->GetHighestRank() : RaidLeagueRankData();
        lb_end->text = NameOf(best.difficulty);
        emblem->Show(best.rank);
    }

    ShowRaidStartNewSeasonParameter parameter;
};

using ShowRaidStartNewSeasonPopupCmd = ShowPopupCmd<RaidStartNewSeasonPopup, "GUIPrefabs/Raid/RaidStartNewSeasonPopup",
                                                    PopupCamera::UI_2, ShowRaidStartNewSeasonParameter>;

const Registered<RaidStartNewSeasonPopup> registered;
const app::Feature feature("raid new season", [](Context& context) {
    context.commandBinder->Bind<ShowRaidStartNewSeasonPopupSignal>().To<ShowRaidStartNewSeasonPopupCmd>();
});

}
}
