#pragma once
#include "engine/ui/widgets.h"
#include "game/ui_services/popup.h"

namespace online {
using namespace engine;

// Pages that greet a new season: first the hero's last one and his rank there, if its reward waits, then the new.
class SeasonPagesPopup : public ui_services::BasePopup {
    RECORD(SeasonPagesPopup, BasePopup)
    FIELD(Ref<Label>, lb_seasonname);
    FIELD(Ref<Label>, lb_welcome);
    FIELD(Ref<Sprite>, sp_season);
    FIELD(Ref<Sprite>, sp_seasonBg);
    FIELD(Ref<GameObject>, wgSeason);
    FIELD(Ref<GameObject>, wgTier);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_start);
    FIELD(Ref<Label>, lb_button);
    FIELD(Ref<GameObject>, fxContainer);

    void Next();  // after the last page it closes
    bool EnableBack() override { return true; }
    void BackPopup() override { Next(); }

protected:
    enum class Which { Previous, Current };

    void Begin(int previousSeason);  // 0: none is told of
    void OnCreate() override;
    virtual int CurrentSeason() const = 0;
    virtual std::string SeasonName(int season) const = 0;
    virtual void ShowSeason(int season) = 0;  // its emblem and ground
    virtual void ShowRank(Which season) = 0;  // the hero's

private:
    void ShowOldSeason();
    void ShowOldRank();
    void ShowNewSeason();
    void ShowNewRank();
    void ShowSeasonPage(const char* words, Which season);
    void ShowRankPage(const char* words, Which season);
    int SeasonOf(Which which) const { return which == Which::Previous ? previous : CurrentSeason(); }
    void SetButton(const char* key);
    void Celebrate();

    std::vector<void (SeasonPagesPopup::*)()> actionList;
    std::size_t index = 0;
    int previous = 0;
    Ref<GameObject> fxRankUp;
};

}
