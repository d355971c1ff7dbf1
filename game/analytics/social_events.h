#pragma once
#include "game/analytics/coreloop_data.h"

// The social network, the request for a rating in the store, and the page that promotes other games.
namespace services {

using SocialData = CoreloopData;

void SendSocialLogin(const SocialData& socialData);
void SendSocialLike(const SocialData& socialData);
void SendSocialInvite(const SocialData& socialData);
void SendSocialJoinGroup(const SocialData& socialData);

ENUM(SharingSource, Link = 0, ItemDetail, Open10, HeroDetail, LevelUp)
void SendSocialShare(const SocialData& socialData, SharingSource sharingSource);

// Each tells the campaign's dungeon after which the player was asked.
void SendSocialAskForRateShow(const SocialData& socialData, int dungeonId);
void SendSocialAskForRateRate5Star(const SocialData& socialData, int dungeonId);

// The page was opened; a promoted game was chosen there; its reward was claimed.
void SendCrossPromotionOpen();
void SendCrossPromotionInteract(const std::string& promotionName, const std::string& rewardType, int rewardValue,
                                const std::string& url);
void SendCrossPromotionReceive(const std::string& promotionName, const std::string& rewardType, int rewardValue,
                               const std::string& url);

}
