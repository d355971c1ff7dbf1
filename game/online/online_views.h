#pragma once
#include "engine/ui/lists.h"
#include "engine/ui/touch.h"
#include "engine/ui/widgets.h"
#include "game/records/item_info.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/text_loading.h"

// What the screens of arena and raid have in common.
namespace online {
using namespace engine;
class ServerSeason;

void ShowAvatar(const Ref<Sprite>& sprite, int groupId, int height);  // of a hero's class

// A button of rewards, which beckons while one waits: its tweens run, and it sparkles.
class RewardButton {
public:
    RewardButton() = default;
    explicit RewardButton(Ref<GameObject> button);
    void Beckon(bool on);

private:
    Ref<GameObject> button, fx;
};

// ---- Lists of rewards (GUIPrefabs/Arena/RewardListItemView)

class RewardListItemView : public Component {
    RECORD(RewardListItemView, Component)
    FIELD(Ref<Label>, lb_number);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_name);
    FIELD(int, box) = 66;              // of the icon
    FIELD(std::string, beforeAmount);  // a card is named instead
    void Show(const player_data::ItemInfo& item);
};
void ShowRewards(const player_data::ItemList& rewards, const Ref<Table>& row);  // in the item views below that row
Color ColourOfPlace(int place);                                                 // from 0: the best three stand out

// ---- Leaderboards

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
    static Color Gold() { return Color::Hex(0xffb454, 0.3f); }
    static Color Dark() { return Color::Hex(0x12162b, 0.45f); }
    void ShowPlayer(int index, const std::string& name, int level, std::int64_t power, int groupId,
                    const std::string& countryCode);
};

// ---- Seasons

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

// Pages that greet a new season: first the old one and its rank, if the hero had one, then the new.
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

    void Begin(bool hasPreviousRank);
    void OnCreate() override;
    virtual std::string SeasonName(Which season) = 0;
    virtual void ShowSeason(Which season) = 0;  // its emblem and ground
    virtual void ShowRank(Which season) = 0;    // the hero's

private:
    void ShowOldSeason();
    void ShowOldRank();
    void ShowNewSeason();
    void ShowNewRank();
    void ShowSeasonPage(const char* words, Which season);
    void ShowRankPage(const char* words, Which season);
    void SetButton(const char* key);
    void Celebrate();

    std::vector<void (SeasonPagesPopup::*)()> actionList;
    std::size_t index = 0;
    bool hasPrevious = false;
    Ref<GameObject> fxRankUp;
};

}
