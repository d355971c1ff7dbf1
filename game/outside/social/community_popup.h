#pragma once
#include "game/outside/social/social_rewards.h"
#include "game/player_data/cloud/facebook_social.h"
#include "game/ui_services/popup.h"

// The game's page and group on the social network, with what they earn. No screen leads here while there is no network.
namespace services {

using player_data::FacebookSocial;

// A box for a deed that is paid once, or up to a limit: its reward, or a mark once that was received.
class SocialRewardBox : public View {
    RECORD(SocialRewardBox, View)
    FIELD(Ref<GameObject>, wg_received);
    FIELD(Ref<Label>, lb_quantiy);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<GameObject>, table);

protected:
    void ShowReward(const Ref<player_data::ItemInfo>& reward, bool isReceived);
};

class FacebookLikeContainer : public SocialRewardBox {
    RECORD(FacebookLikeContainer, SocialRewardBox)
    FIELD(Ref<GameObject>, btn_like);
    void UpdateData();

protected:
    void OnCreate() override;
};

class FacebookLoginContainer : public SocialRewardBox {  // joins the group
    RECORD(FacebookLoginContainer, SocialRewardBox)
    FIELD(Ref<GameObject>, btn_login);
    void UpdateData();

protected:
    void OnCreate() override;
};

class FacebookInviteContainer : public SocialRewardBox {
    RECORD(FacebookInviteContainer, SocialRewardBox)
    FIELD(Ref<GameObject>, btn_invite);
    FIELD(Ref<Sprite>, sp_maxicon);
    FIELD(Ref<Label>, lb_desc);  // the most that all invitations earn
    void UpdateData();

protected:
    void OnCreate() override;
};

// The shares of a day that earn the same.
class FacebookShareRewardRow : public Component {
    RECORD(FacebookShareRewardRow, Component)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_quantity);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<GameObject>, wg_received);

    void Show(int lower, int upper, int current, const Ref<player_data::ItemInfo>& reward);
    static std::string GetLbTitle(int lower, int upper);
};

class FacebookShareContainer : public View {
    RECORD(FacebookShareContainer, View)
    FIELD(Ref<GameObject>, btn_share);
    void UpdateData();

protected:
    void OnCreate() override;

private:
    std::vector<Ref<FacebookShareRewardRow>> rewardRows;
};

class FacebookCommunityPopup : public ui_services::BasePopup {
    RECORD(FacebookCommunityPopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<services::FacebookLikeContainer>, FacebookLikeContainer);
    FIELD(Ref<services::FacebookInviteContainer>, FacebookInviteContainer);
    FIELD(Ref<services::FacebookShareContainer>, FacebookShareContainer);
    FIELD(Ref<services::FacebookLoginContainer>, FacebookLoginContainer);

    void Show();
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;
};

}
