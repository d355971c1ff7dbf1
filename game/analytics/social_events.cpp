/*
 * Reports social actions, rating requests and the promotion page. Social and rating events start
 * from the Purse fields of the player's data, not from Common as the run and shop events do, and
 * add a source or a dungeon where one applies. Promotion events start from an empty event, so they
 * carry no data about the hero. Small static helpers keep the fields of related events alike.
 */
#include "game/analytics/social_events.h"
#include "game/analytics/metric.h"

namespace services {

// ---- The social network

static void SendSocial(MetricName name, const SocialData& socialData) {
    Metric::Send(name, [&] { return socialData.Purse(); });
}

void SendSocialLogin(const SocialData& socialData) { SendSocial(MetricName::SocialLogin, socialData); }
void SendSocialLike(const SocialData& socialData) { SendSocial(MetricName::SocialLike, socialData); }
void SendSocialInvite(const SocialData& socialData) { SendSocial(MetricName::SocialInvite, socialData); }
void SendSocialJoinGroup(const SocialData& socialData) { SendSocial(MetricName::SocialJoinGroup, socialData); }

// The source is sent as the enumerator's text, so renaming a SharingSource value changes what is
// reported.
void SendSocialShare(const SocialData& socialData, SharingSource sharingSource) {
    Metric::Send(MetricName::SocialShare, [&] { return socialData.Purse().AddSource(ToText(sharingSource)); });
}

// ---- The rating

static void SendRating(MetricName name, const SocialData& socialData, int dungeonId) {
    // The dungeon goes into the node id field, which takes text: dungeon 12 is reported as "12".
    Metric::Send(name, [&] { return socialData.Purse().AddNodeId(std::to_string(dungeonId)); });
}

void SendSocialAskForRateShow(const SocialData& socialData, int dungeonId) {
    SendRating(MetricName::SocialAskForRateShow, socialData, dungeonId);
}
void SendSocialAskForRateRate5Star(const SocialData& socialData, int dungeonId) {
    SendRating(MetricName::SocialAskForRateRate5Star, socialData, dungeonId);
}

// ---- The promotion

void SendCrossPromotionOpen() {
    // Takes nothing from the player, so it can be sent where no hero data is at hand.
    Metric::Send(MetricName::CrossPromotionOpen, [] { return CustomEventData(); });
}

// Choosing a promoted game and claiming its reward report the same four fields, so the two events
// can be matched by name and reward. A field added here reaches both.
static void SendPromotion(MetricName name, const std::string& promotionName, const std::string& rewardType,
                          int rewardValue, const std::string& url) {
    Metric::Send(name, [&] {
        return CustomEventData()
            .AddCrossPromotionName(promotionName)
            .AddCrossPromotionRewardType(rewardType)
            .AddCrossPromotionRewardValue(rewardValue)
            .AddCrossPromotionUrl(url);
    });
}

void SendCrossPromotionInteract(const std::string& promotionName, const std::string& rewardType, int rewardValue,
                                const std::string& url) {
    SendPromotion(MetricName::CrossPromotionInteract, promotionName, rewardType, rewardValue, url);
}
void SendCrossPromotionReceive(const std::string& promotionName, const std::string& rewardType, int rewardValue,
                               const std::string& url) {
    SendPromotion(MetricName::CrossPromotionReceive, promotionName, rewardType, rewardValue, url);
}

}
