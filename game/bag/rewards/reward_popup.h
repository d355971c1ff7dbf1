#pragma once
#include "game/records/item_info.h"
#include "game/ui_services/popup.h"
#include <deque>

namespace config {
class ISkillStat;
}

namespace items {

struct ShowNotifyUnlockNewFeatureParameter {
    Callback<> OnHide;
    std::string IconName;
    std::string FeatureName;  // in the player's language
    std::string WhereToFindIt;
};

// These only announce; AddRewardFromItemInfoSignal grants. The callback runs when the player has seen it all.
class ShowRewardReceivePopupSignal : public Signal<Ref<player_data::ItemInfo>, Callback<>> {};
class ShowMultiRewardReceivePopupSignal : public Signal<player_data::ItemList, Callback<>> {};
class ShowNotifyUnlockNewFeatureSignal : public Signal<ShowNotifyUnlockNewFeatureParameter> {};

// Runes and pets may come before the main screen leads to them. Empty for others, and once it does.
std::string TellWhereToFind(const player_data::ItemInfo& item);

// Announces one item, skill or feature, until the player taps. Another announcement replaces it with its callback.
class RewardReceivePopup : public ui_services::BasePopup {
    RECORD(RewardReceivePopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_desc);
    FIELD(Ref<Label>, lb_about);
    FIELD(Ref<Label>, lb_tier);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Sprite>, sp_quality);
    FIELD(Ref<Sprite>, sp_bg);
    FIELD(Ref<Sprite>, bg_iconSkill);
    FIELD(Ref<Sprite>, sp_iconSkill);
    FIELD(Ref<engine::PlayTween>, PlayTween);
    FIELD(Ref<GameObject>, wgItemReward);
    FIELD(Ref<GameObject>, wgSkillUnlock);
    FIELD(Ref<GameObject>, wg_tier);
    FIELD(Ref<GameObject>, btn_mask);
    FIELD(std::vector<Ref<GameObject>>, fanfare);  // a skill comes without: its level has just had one
    static constexpr const char* assetPath = "GUIPrefabs/Popups/RewardReceivePopup";

    void Show(const Ref<player_data::ItemInfo>& item, Callback<> onHide);
    void ShowUnlockSkill(const Ref<config::ISkillStat>& skill, const std::string& whatItDoes, Callback<> onHide);
    void NotifyUnlockBloodyTower(const ShowNotifyUnlockNewFeatureParameter& parameter);  // any feature
    void HidePopup();
    bool EnableBack() override { return true; }
    void ExecuteBack() override { HidePopup(); }
    bool MoreFollows() const override { return true; }

protected:
    void OnCreate() override;

private:
    enum class News { Item, Skill, Feature };
    void Begin(News news, Callback<> whenHidden);
    Callback<> onHide;
};

// Announces items one after another, however they arrive.
class ShowRewardReceiveQueueManager : public Object {
public:
    void AddToQueue(const Ref<player_data::ItemInfo>& item);

private:
    void Next();
    std::deque<Ref<player_data::ItemInfo>> queue;
    bool isStartQueue = false;
};

}
