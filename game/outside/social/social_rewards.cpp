/*
 * Pays for deeds on the social network. Four commands, each bound to its signal at the bottom,
 * check the record from PaidDeeds(), note the deed there and then give the reward.
 * FacebookButtonNotify reads the same record to tell whether anything is left to earn, so its
 * limits have to agree with those of the commands.
 */
#include "game/outside/social/social_rewards.h"
#include "game/analytics/social_events.h"
#include "game/app/feature.h"
#include "game/app/time_utils.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/records/social_data.h"
#include "game/ui_services/common_popups.h"

namespace services {
namespace {

using player_data::ItemInfo;
using player_data::RewardReason;
using ui_services::Refuse;

class SendLikeFacebookCmd : public Command {
    Inject<ItemInfo> reward;
    void Execute() override {
        // Tests and sets the mark in one step, before the reward is given. A second like ends
        // silently, while a second joining below tells the player.
        if (std::exchange(PaidDeeds()->hasLike, true)) return;
        player_data::GiveRewards({*reward}, RewardReason::FacebookLike);
    }
};

class SendJoinFacebookCmd : public Command {
    Inject<ItemInfo> reward;
    void Execute() override {
        if (std::exchange(PaidDeeds()->hasJoinGroup, true)) return Refuse("YOU_RECEIVED_THIS_REWARD");
        player_data::GiveRewards({*reward}, RewardReason::FacebookJoin);
    }
};

class SendInviteFacebookCmd : public Command {
    Inject<FacebookInviteRewardInfo> row;
    Inject<std::vector<std::string>> ids;
    void Execute() override {
        auto& invited = PaidDeeds()->facebookIdInvited;
        // The record can hold more friends than the limit, since unpaid ones are kept too; max
        // turns the negative rest into 0.
        const int allowance = std::max(0, row->maxInvite - int(invited.size()));
        // With a limit of 50, 48 friends invited and 5 new ones, 2 are paid.
        const int paid = std::min(allowance, int(ids->size()));
        if (paid == 0) {
            // An empty list means that nobody was invited, which is no reason for a message about
            // the limit.
            if (!ids->empty()) Refuse("YOU_HAVE_REACHED_LIMIT");
            return;
        }
        invited.insert(invited.end(), ids->begin(), ids->end());
        auto reward = row->GetItemInfo();
        reward->value *= paid;
        player_data::GiveRewards({reward}, RewardReason::FacebookInvite);
    }
};

class ShareFacebookSuccessCmd : public Command {
    void Execute() override {
        auto paid = PaidDeeds();
        // The share being paid is not counted yet, hence the + 1: after two shares today this
        // looks up the third. A refusal leaves the count and the time unchanged.
        auto* row = config::GetConfig<FacebookRewardConfig>()->GetShareRewardInfo(paid->todayShareCount + 1);
        if (!row) return Refuse("YOU_HAVE_REACHED_LIMIT");
        paid->lastTimeShare = app::TimeUtils::CurrentTimeInSecond();
        ++paid->todayShareCount;
        player_data::GiveRewards({row->GetItemInfo()}, RewardReason::FacebookShare);
        SendSocialShare(SocialData(), SharingSource::Link);
    }
};

const Registered<FacebookButtonNotify> registered;

}

// Asks the current hero at each call, so nothing here holds on to the record of an earlier one.
// The commands write straight into what it returns.
Ref<FacebookRewardData> PaidDeeds() { return player_data::CurrentHero()->GetFacebookRewardData(); }

bool FacebookButtonNotify::IsNotify() {
    const auto paid = PaidDeeds();
    const auto rewards = config::GetConfig<FacebookRewardConfig>();
    const auto* invite = rewards->GetFacebookInviteRewardInfo();
    const auto& shares = rewards->GetListFacebookShareRewardInfos();
    const bool canInvite = invite && int(paid->facebookIdInvited.size()) < invite->maxInvite;
    // The same limit as in ShareFacebookSuccessCmd: with a last row of 5, a fifth share is still
    // paid after four, and after five nothing is left. A missing invite row or an empty share list
    // counts as nothing to earn.
    const bool canShare = !shares.empty() && paid->todayShareCount < shares.back().times;
    return !paid->hasLoginFacebook || !paid->hasLike || !paid->hasJoinGroup || canInvite || canShare;
}

static void BindSocialRewards(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<SendLikeFacebookSignal>().To<SendLikeFacebookCmd>();
    commands.Bind<SendInvitedFacebookSignal>().To<SendInviteFacebookCmd>();
    commands.Bind<SendJoinFacebookSignal>().To<SendJoinFacebookCmd>();
    commands.Bind<ShareFacebookSuccessSignal>().To<ShareFacebookSuccessCmd>();
}
static const app::Feature feature("social rewards", BindSocialRewards);

}
