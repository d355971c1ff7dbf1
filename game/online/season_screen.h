#pragma once
#include "engine/ui/lists.h"
#include "game/online/leaderboard_cache.h"
#include "game/online/reward_views.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/text_loading.h"

namespace player_data {
class MainCharacterData;
}

// The screen of a season (GUIPrefabs/Online/SeasonScreen), which arena and raid fill with their own.
namespace online {

class ServerSeason;

// The player's own hero, above what he has reached.
class PersonalInfoView : public View {
    RECORD(PersonalInfoView, View)
    FIELD(Ref<Label>, lb_lvText);
    FIELD(Ref<Label>, lb_lv);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_attackpower);
    FIELD(Ref<Sprite>, sp_avatar);

protected:
    void ShowHero(const player_data::MainCharacterData& hero);
};

// What each row tells of a player.
class PlayerRowView : public View {
    RECORD(PlayerRowView, View)
    FIELD(Ref<Label>, lb_index);
    FIELD(Ref<Label>, lb_lv);
    FIELD(Ref<Label>, lb_textLv);
    FIELD(Ref<Label>, lb_userName);
    FIELD(Ref<Label>, lb_attack);
    FIELD(Ref<Sprite>, sp_bg);
    FIELD(Ref<Sprite>, sp_avatar);
    FIELD(Ref<Sprite>, sp_country);

protected:
    static Color Gold() { return Color::Hex(0x95621c, 0.85f); }
    static Color Dark() { return Color::Hex(0x12162b, 0.45f); }
    void MarkAsOwn() { sp_bg->color = Color::Hex(0x2f7d8c, 0.9f); }
    void ShowPlayer(int index, const std::string& name, int level, std::int64_t power, int groupId,
                    const std::string& countryCode);
};

enum class Download { Done, Awaited, Missing };

// The list under the tabs. A tap opens a player's page.
class LeaderboardView : public View {
    RECORD(LeaderboardView, View)
    FIELD(Ref<ListView>, list);
    FIELD(Ref<GameObject>, loadingFx);
    FIELD(Ref<GameObject>, text_notAvailable);
    FIELD(int, maxRow) = 50;

    void Init();  // waits for a download

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    virtual Ref<LeaderboardCache> Cache() const = 0;
    virtual const char* WordsForNone(int tab) const = 0;

    // Begins where the player's own row is, with the next one in sight. A list that is shown again keeps
    // its place, for instance when the player comes back from a page.
    template <class Row, class Fill>
    void ShowRows(int tab, std::size_t rows, std::optional<int> own, Download download, Fill fill) {
        TellWhyEmpty(rows == 0, tab, download);
        const int count = std::min(int(rows), maxRow);
        if (shownTab == tab && list->Count() == count) return list->Refresh();
        shownTab = tab;
        list->Show<Row>(count, std::move(fill));
        if (!own || *own >= count) return;
        list->ScrollTo(std::min(*own + 1, count - 1));
        list->ScrollTo(*own);
    }

private:
    void TellWhyEmpty(bool isEmpty, int tab, Download download);
    std::optional<int> shownTab;
};

// The place of a player among rows, or none.
template <class Rows>
std::optional<int> PlaceOf(const std::string& userId, const Rows& rows) {
    auto found = std::ranges::find_if(rows, [&](const auto& row) { return row->userId == userId; });
    return found == rows.end() ? std::nullopt : std::optional(int(found - rows.begin()));
}

// How long the season lasts, and the button of its rewards.
class SeasonTimeLeftView : public View {
    RECORD(SeasonTimeLeftView, View)
    FIELD(Ref<Label>, lb_progress);
    FIELD(Ref<engine::ProgressBar>, ProgressBar);
    FIELD(Ref<GameObject>, btn_reward);
    FIELD(float, DELAY) = 1;

    void UpdateData();
    void UpdateSeasonTimeProgress();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    virtual Ref<ServerSeason> ShownSeason() const = 0;
    virtual bool CanClaim() const = 0;
    virtual void ClickReward() = 0;

private:
    ui_services::TextLoading textLoading;
    RewardButton rewardButton;
    bool wait = false;
    float time = 0;
};

// The screen itself: the season's name and emblem, and the time until its leaderboards are renewed, or a video point.
class SeasonScreenPopup : public ui_services::BasePopup {
    RECORD(SeasonScreenPopup, BasePopup)
    FIELD(Ref<Label>, lb_seasonName);
    FIELD(Ref<Sprite>, sp_season);
    FIELD(Ref<Sprite>, sp_seasonBg);
    FIELD(Ref<Label>, lb_refreshLeaderboard);
    FIELD(Ref<GameObject>, btn_refresh);
    FIELD(Ref<GameObject>, paidRefresh);  // what its button shows
    FIELD(Ref<GameObject>, freeRefresh);  // while there is nobody to renew
    FIELD(Ref<GameObject>, resources_container);
    FIELD(float, delay) = 1;  // between two looks at the clocks
    bool EnableBack() override { return true; }

protected:
    void Open(const std::string& seasonName, int season);
    void OnCreate() override;
    void onEnable() override;
    void OnFrame() override;
    virtual const char* TitleKey() const = 0;
    virtual Ref<LeaderboardCache> Cache() const = 0;
    virtual bool HasLeaderboard() const = 0;  // there is one to renew, which costs a point
    virtual void RenewLeaderboard() = 0;
    virtual void ShowClocks();

private:
    void PayForRefresh();
    void RefreshForPoint();
    void Refresh(Callback<> payBack);
    void TellItIsRenewed();
    float time = 0;
};

}
