#pragma once
#include "engine/core/signal.h"
#include "game/outside/social/social_reward_table.h"
#include "game/records/item_info.h"
#include "game/ui_services/badge.h"

// Pays a hero for what he does on the social network, each deed once or up to its limit.
namespace services {

class FacebookRewardData;
Ref<FacebookRewardData> PaidDeeds();  // of the selected hero

class SendLikeFacebookSignal : public Signal<Ref<player_data::ItemInfo>> {};
class SendJoinFacebookSignal : public Signal<Ref<player_data::ItemInfo>> {};
// It brings the ids of the friends, too.
class SendInvitedFacebookSignal : public Signal<FacebookInviteRewardInfo, std::vector<std::string>> {};
class ShareFacebookSuccessSignal : public Signal<> {};

// The screens show their rewards anew.
class OnLikedFacebookSuccessSignal : public Signal<> {};
class OnJoinFacebookSuccessSignal : public Signal<> {};
class OnInviteFacebookSuccessSignal : public Signal<> {};
class OnShareFacebookSuccessSignal : public Signal<> {};

// There is still something to earn.
class FacebookButtonNotify : public ui_services::AbsButtonNotify {
    RECORD(FacebookButtonNotify, ui_services::AbsButtonNotify)
    bool IsNotify() override;
};

}
